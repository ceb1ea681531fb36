/*
 * Puts file names through the classifier and compares both results, the broad kind and the type
 * identifier, then checks the title and symbol of one kind.
 */
#include <LargeFilesKit/LargeFileKind.h>

#include <gtest/gtest.h>

namespace norvale {
namespace {

TEST(LargeFileKind, ClassifiesByExtension) {
    using enum LargeFileKind;
    struct Case {
        const char* name;
        LargeFileKind kind;
        std::optional<std::string> type;
    };
    // Upper case makes no difference (MOVIE.Mp4, Old.WMA), and the last extension decides:
    // archive.tar.gz is typed by its gz. A known type need not lead to a kind, as settings.plist
    // shows, and names without a known extension have no type.
    for (const auto& [name, kind, type] : {
             Case{"MOVIE.Mp4", videos, "public.mpeg-4"},
             Case{"a.jpg", pictures, "public.jpeg"},
             Case{"song.m4a", audio, "com.apple.m4a-audio"},
             Case{"report.pdf", documents, "com.adobe.pdf"},
             Case{"book.epub", documents, "org.idpf.epub-container"},
             Case{"archive.tar.gz", archives, "org.gnu.gnu-zip-archive"},
             Case{"Install.dmg", archives, "com.apple.disk-image-udif"},
             Case{"Install.pkg", archives, "com.apple.installer-package-archive"},
             Case{"Old.WMA", audio, "com.microsoft.windows-media-wma"},
             Case{"settings.plist", other, "com.apple.property-list"},
             Case{"notes.azw3", other, {}},
             Case{"README", other, {}},
         })
        EXPECT_EQ(classify(name), (FileClass{kind, type})) << name;
    EXPECT_EQ(title(archives), "Archives");
    EXPECT_EQ(symbol(archives), "archivebox");
}

} // namespace
} // namespace norvale
