/*
 * Checks the cache that spares unchanged photos a second analysis. Analyses are stored by path in
 * a property list, and one is handed out only if the file's ID, size and date still match. The
 * tests save a cache, sometimes edit the stored file, and load it anew, so they see what really
 * reached the disk. Whatever does not fit leads to a new analysis and never to a wrong one.
 */
#include <SimilarImagesKit/SimilarImageCache.h>

#include <CoreKit/LogRecorder.h>
#include <Data/PropertyList.h>
#include <Support/TempFolder.h>
#include <gmock/gmock.h>

namespace norvale {
namespace {

using namespace testing;
using mac::PropertyList;

struct SimilarImageCacheTest : Test {
    TempFolder folder;
    // Uses the folder, which must therefore be declared before it. Nothing here creates "Caches",
    // so saving has to.
    const std::string path = folder / "Caches/photos.plist";
    ImageAnalysis analysis{.pixelWidth = 40, .captureTime = 12.5, .isDocument = true, .faceQuality = 0.5F};

    SimilarImageCacheTest() {
        // A negative value and a byte above 127 show whether signs survive being stored.
        analysis.print[7] = -300;
        analysis.gray[9] = 200;
    }
    static SimilarImageFile file(const std::string& photo) {
        // An eighth of a second is exact in binary, so the date can come back unchanged.
        return {
            .path = photo, .fileID = 5, .logicalSize = 100, .modificationDate = mac::dateFromUnix(1'700'000'000.125)};
    }
    void save(const std::vector<std::string>& photos) const {
        SimilarImageCache cache;
        std::vector<AnalyzedFile> all;
        for (const auto& photo : photos)
            all.push_back({file(photo), analysis});
        cache.update("/", {}, all);
        cache.save(path);
    }
    /// Changes the stored file.
    void edit(const std::function<void(PropertyList::Dictionary&)>& change) const {
        auto list = *PropertyList::parse(folder.read("Caches/photos.plist"));
        change(*list.dictionary());
        folder.write("Caches/photos.plist", list.binary());
    }
    static PropertyList::Dictionary& entry(PropertyList::Dictionary& list, const std::string& photo) {
        return *list.at("entries").dictionary()->at(photo).dictionary();
    }
    bool knows(const std::string& photo) const { return SimilarImageCache::load(path).analysis(file(photo)); }
};

TEST_F(SimilarImageCacheTest, KnowsPhotosThatDidNotChange) {
    // A missing file is loaded as an empty cache.
    EXPECT_FALSE(knows("/a"));
    save({"/a"});
    const auto cache = SimilarImageCache::load(path);
    ASSERT_TRUE(cache.analysis(file("/a")));
    EXPECT_EQ(*cache.analysis(file("/a")), analysis);
    // Each of these changes is enough by itself to make the stored analysis useless.
    for (auto change : std::vector<std::function<void(SimilarImageFile&)>>{
             [](auto& photo) { photo.path = "/b"; }, [](auto& photo) { photo.fileID = 6; },
             [](auto& photo) { photo.logicalSize = 101; }, [](auto& photo) { photo.modificationDate.reset(); },
             [](auto& photo) { *photo.modificationDate += std::chrono::seconds(1); }}) {
        auto changed = file("/a");
        change(changed);
        EXPECT_FALSE(cache.analysis(changed));
    }
}

TEST_F(SimilarImageCacheTest, TrustsNoFileOfAnotherForm) {
    save({"/a", "/b"});
    // A print of the wrong length costs this one entry, and the others stay usable.
    edit([](auto& list) { (*entry(list, "/a").at("analysis").dictionary())["print"] = PropertyList::Data{"short"}; });
    EXPECT_FALSE(knows("/a")) << "made in another way";
    EXPECT_TRUE(knows("/b"));
    // An entry without its size makes the whole file unusable, so "/b" is lost as well although
    // its own entry is intact.
    edit([](auto& list) { entry(list, "/a").erase("size"); });
    EXPECT_FALSE(knows("/b")) << "damaged";
    // Saved afresh before each edit, so that the version and the system version are each tested
    // alone.
    save({"/a"});
    edit([](auto& list) { list["version"] = 1; });
    EXPECT_FALSE(knows("/a"));
    save({"/a"});
    edit([](auto& list) { list["systemVersion"] = 3; });
    EXPECT_FALSE(knows("/a"));
}

TEST_F(SimilarImageCacheTest, ForgetsOnlyWhatWasBelowTheSearchedFolder) {
    save({"/home/Pic/old", "/home/Pictures/other", "/home/Pic/private/kept"});
    auto cache = SimilarImageCache::load(path);
    // Replaces what is known below the searched folder, except in the excluded one.
    // "/home/Pictures" merely starts with the same letters as "/home/Pic" and must not be taken
    // for a part of it.
    cache.update("/home/Pic", {"/home/Pic/private"}, std::vector<AnalyzedFile>{{file("/home/Pic/new"), analysis}});
    EXPECT_FALSE(cache.analysis(file("/home/Pic/old")));
    for (const char* known : {"/home/Pic/new", "/home/Pictures/other", "/home/Pic/private/kept"})
        EXPECT_TRUE(cache.analysis(file(known))) << known;
}

TEST_F(SimilarImageCacheTest, AFailedSaveIsLogged) {
    LogRecorder log;
    folder.write("file", "");
    // A plain file stands where the folder should be, so the save must fail. The recorder has to
    // exist before this call to catch the line.
    SimilarImageCache().save(folder / "file/photos.plist");
    EXPECT_THAT(log.lines(), Contains(HasSubstr("Cache not saved: ")));
}

} // namespace
} // namespace norvale
