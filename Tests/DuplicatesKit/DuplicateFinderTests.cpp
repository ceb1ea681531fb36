/*
 * Runs the duplicate search over small trees in a temporary home and checks the groups, the
 * counters and the log. Files are built to differ at a chosen spot, so the number of compared
 * bytes shows how early each one was ruled out. Clones are imitated by extra attributes on
 * ordinary files. find() keeps its whole result in scan, which tests read only after calling it.
 */
#include <DuplicatesKit/DuplicateFinder.h>

#include <CoreKit/LogRecorder.h>
#include <Files/Attributes.h>
#include <Support/TestHome.h>
#include <Tasks/Cancellation.h>
#include <gmock/gmock.h>

namespace norvale {
namespace {

using namespace testing;

struct DuplicateFinderTest : Test {
    TestHome home;
    LogRecorder log;
    // The files here are small, so the lower limit is set to one byte to let them all take part.
    DuplicateFinder finder{.minimumSize = 1};

    /// As long as the others, and like them only where the same letter stands: at the start, in the middle, at the end.
    std::string file(const std::string& name, const std::string& letters, std::size_t bytes = 100'000) {
        // Needs three letters. "aXc" differs from "abc" only at byte 50,000 of 100,000, which a
        // look at both ends can't reveal.
        std::string text(bytes, '-');
        text[0] = letters[0];
        text[bytes / 2] = letters[1];
        text[bytes - 1] = letters[2];
        return home.write(name, text);
    }

    // Writes only the attributes; the files keep separate storage. A failed assertion leaves this
    // helper but not the test that called it.
    void markAsClones(const std::vector<std::string>& paths, std::uint64_t id, std::uint32_t count,
                      bool sharesAllBlocks = true) {
        for (const auto& path : paths)
            ASSERT_TRUE(mac::setExtraAttributes(
                path,
                {.clone = mac::CloneIdentity{.cloneID = id, .cloneCount = count, .sharesAllBlocks = sharesAllBlocks}}));
    }

    std::vector<std::vector<std::string>> find() {
        scan = finder.find(home.path(), home.path());
        std::vector<std::vector<std::string>> groups;
        for (const DuplicateGroup& group : scan->groups) {
            auto& paths = groups.emplace_back();
            for (const DuplicateFile* file : group.files())
                paths.push_back(file->path);
        }
        return groups;
    }
    std::expected<DuplicateScan, DuplicateSearchError> scan;
};

TEST_F(DuplicateFinderTest, FindsOnlyFilesWithTheSameContent) {
    const auto b = file("Documents/b", "abc"), a = file("Movies/a", "abc"), c = file("Pictures/c", "abc");
    const auto small = file("small", "xyz", 5000), same = file("same", "xyz", 5000);
    markAsClones({a, file("middle", "aXc")}, 7, 2, false); // one was changed since
    file("start", "Xbc");
    file("end", "abX");
    file("alone", "abc", 100'001);
    for (auto name : {"zeros", "more zeros"})
        home.write(name, std::string(60'000, '\0'));

    // The files of zeros are equal too, but form no group although they are read.
    EXPECT_THAT(find(), ElementsAre(ElementsAre(b, a, c), ElementsAre(same, small)));
    // Six files of 100,000 bytes, two of 5000 and two of 60,000. "alone" is one byte longer than
    // the six and has no partner of its size.
    EXPECT_EQ(scan->candidateCount, 6 + 2 + 2);
    // The four read whole are the three equal ones and "middle"; "start" and "end" drop out
    // earlier. The clone mark on "middle" doesn't spare it the comparison, because it no longer
    // shares all blocks.
    EXPECT_EQ(scan->comparedBytes, 4 * 100'000 + 2 * 5000 + 2 * 60'000) << "what differs at an end isn't read whole";
    EXPECT_EQ(scan->unreadableCount, 0);
    EXPECT_THAT(log.lines(), Contains(HasSubstr("Scan done: groups=2 files=5 ")));
    EXPECT_THAT(log.lines(), Contains(HasSubstr("Group: 100 kB x3 streams=3 locked=0 frees=")));
}

TEST_F(DuplicateFinderTest, LeavesOutWhatFreesNothing) {
    // Three reasons to free nothing: two names of one file, two clones that share all storage, and
    // two copies in the music library that are both locked.
    std::filesystem::create_hard_link(file("one name", "abc"), home / "other name");
    markAsClones({file("clone", "abc", 5000), file("other clone", "abc", 5000)}, 7, 2);
    file("Music/Music/Media.localized/a.mp3", "abc", 6000);
    file("Music/Music/Media.localized/b.mp3", "abc", 6000);
    EXPECT_THAT(find(), IsEmpty());
    EXPECT_EQ(scan->sharedGroupCount, 1);
    // All of this is settled from what is known about the files, without reading their content.
    EXPECT_EQ(scan->comparedBytes, 0);
}

TEST_F(DuplicateFinderTest, CountsSharedStorageOnce) {
    const auto song = file("Music/Music/Media.localized/a.mp3", "abc"), free = file("a.mp3", "abc");
    markAsClones({file("b", "abc", 9000), file("d", "abc", 9000)}, 7, 2);
    markAsClones({file("e", "abc", 9000)}, 8, 2); // its other half lies elsewhere
    const auto c = file("c", "abc", 9000);
    EXPECT_THAT(find(), ElementsAre(ElementsAre(song, free), ElementsAre(home / "b", home / "d", c, home / "e")));
    const auto& [locked, clones] = std::tie(scan->groups[0], scan->groups[1]);
    EXPECT_EQ(locked.extraCopyPaths(), std::set{free});
    // The clones b and d make one stream, which frees space when both go. c stands alone. e says
    // that it has two clones, but only one was found, so removing it frees 0.
    EXPECT_THAT(clones.streams,
                ElementsAre(Field(&DuplicateStream::freedBytes, Gt(0)), Field(&DuplicateStream::freedBytes, Gt(0)),
                            Field(&DuplicateStream::freedBytes, 0)));
}

TEST_F(DuplicateFinderTest, EndsWithoutAResultWhenItCant) {
    const auto missing = finder.find(home / "nowhere", home.path());
    EXPECT_FALSE(std::get<FileScanError>(missing.error()).isCancelled());

    file("a", "abc");
    file("b", "abc");
    // With no pause between reports, the callback is sure to be called during the comparison and
    // can cancel there.
    finder.hasher.progressInterval = {};
    auto task = std::make_shared<mac::RunningTask>();
    // The finder isn't handed the task; the scope is what lets it notice the cancellation.
    mac::RunningTask::Scope scope(task);
    const auto stopped = finder.find(home.path(), home.path(), [&](const DuplicateProgress& progress) {
        if (progress.isComparing) task->cancel();
    });
    // The type of the error tells the stage: the missing folder failed while scanning, this one
    // while contents were being compared.
    EXPECT_TRUE(std::get<ContentHashError>(stopped.error()).isCancelled());
    EXPECT_THAT(log.lines(), Not(Contains(HasSubstr("Scan done"))));
}

} // namespace
} // namespace norvale
