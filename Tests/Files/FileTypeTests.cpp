/*
 * Checks which types belong to file extensions, which wider types those conform to, and which
 * names mark a folder as a package. Extensions and identifiers are compared without regard to
 * case.
 */
#include <Files/FileType.h>
#include <Files/PackageTypes.h>
#include <gtest/gtest.h>

namespace mac {
namespace {

TEST(FileType, KnowsWhatTypesConformTo) {
    auto conforms = [](auto extension, auto identifier) {
        // value() throws for an extension without a type, so a gap in the table fails the test.
        return FileType::ofFiles(extension).value().conformsTo(identifier);
    };
    EXPECT_EQ(FileType::ofFiles("PDF")->identifier(), "com.adobe.pdf");
    EXPECT_TRUE(conforms("mp4", "public.movie"));
    EXPECT_TRUE(conforms("mp4", "public.MPEG-4"));
    EXPECT_TRUE(conforms("json", "public.text"));
    EXPECT_FALSE(conforms("plist", "public.text"));
    EXPECT_EQ(FileType::named("Public.JPEG")->usualExtension(), "jpeg");
    EXPECT_EQ(FileType::ofFiles("azw3"), std::nullopt);
    EXPECT_EQ(FileType::ofFiles("app"), FileType::ofFiles("APP"));
    EXPECT_NE(FileType::ofFiles("pages"), FileType::ofFolders("pages"));
}

TEST(FileType, TellsPackagesFromFolders) {
    for (auto name : {"Mail.app", "/a/Photos Library.photoslibrary", "Plan.PAGES", "Old.fcpbundle/"})
        EXPECT_TRUE(isPackage(name)) << name;
    // An extension alone does not make a package, and ".app" is a hidden name without one.
    for (auto name : {"Mail", "Kit.framework", "Notes 2.0", "Photos.pdf", ".app"})
        EXPECT_FALSE(isPackage(name)) << name;
}

} // namespace
} // namespace mac
