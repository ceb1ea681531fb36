/*
 * Moves duplicates to the Trash in a temporary home and checks that at least one whole copy
 * outlives whatever happens during the removal. Most tests make copies, take a scan, change the
 * disk behind its back and then ask the remover to act on the outdated scan. Progress reports and
 * the deleter's callbacks serve as the moments at which another program interferes. What stayed is
 * read from the returned problems, and copiesLeft() counts what is really on the disk.
 */
#include <DuplicatesKit/DuplicateFinder.h>
#include <DuplicatesKit/DuplicateRemover.h>

#include <CoreKit/LogRecorder.h>
#include <Support/NextFileDate.h>
#include <Support/TestHome.h>
#include <Tasks/Cancellation.h>
#include <algorithm>
#include <gmock/gmock.h>

namespace norvale {
namespace {

using namespace testing;
namespace fs = std::filesystem;

struct DuplicateRemoverTest : Test {
    TestHome home;
    LogRecorder log;
    const std::string content = std::string(300'000, 'x');
    // One worker makes the order of reading predictable, and no pause between reports gives the
    // tests every moment to step in. The log lies in the home so that it can be read back.
    DuplicateRemover remover{{DeletionScope::UserFiles{{home.path()}, home.path()}, {}, home / "deletions.log"},
                             {.workerCount = 1, .progressInterval = {}}};

    // The paths come back in the order of the names, so paths[0] is the first name given.
    std::vector<std::string> copies(const std::vector<std::string>& names) {
        for (const auto& name : names)
            home.write(name, content);
        std::vector<std::string> paths;
        std::ranges::transform(names, std::back_inserter(paths), [&](auto& name) { return home / name; });
        return paths;
    }
    // A picture of the disk at the time of the call. Tests keep it while they change files, to see
    // that the remover doesn't rely on it blindly.
    DuplicateScan search() const { return *DuplicateFinder{.minimumSize = 1}.find(home.path(), home.path()); }

    /// Copies with the whole content outside of the Trash.
    int copiesLeft() const {
        int count = 0;
        // The Trash is inside the home, so moved copies have to be skipped. Comparing sizes first
        // avoids reading files that can't match.
        for (auto& entry : fs::recursive_directory_iterator(home.path()))
            if (!entry.path().native().contains("/.Trash/") && entry.is_regular_file() &&
                entry.file_size() == content.size())
                count += home.read(fs::relative(entry.path(), home.path()).native()) == content;
        return count;
    }
    // Keyed by name, so two problems with files of the same name in different folders would show
    // up as one.
    static std::map<std::string, std::string> reasons(const TrashRemoval& removal) {
        std::map<std::string, std::string> reasons;
        for (const auto& [name, reason] : removal.problems)
            reasons[name] = reason;
        return reasons;
    }
};

TEST_F(DuplicateRemoverTest, MovesCopiesAndTellsWhatStayed) {
    const auto paths = copies({"a", "b", "c", "d"});
    const auto song = home.write("Music/Music/Media.localized/song", std::string(5000, 's'));
    const auto free = home.write("song", std::string(5000, 's'));
    const auto scan = search();
    std::string changed = content;
    // One byte in the middle, with the size unchanged, so only the date or the content can give
    // the change away.
    changed[150'000] = '!';
    home.write("c", changed);

    // With true as the last argument nothing is moved: the paths are those that would go, and
    // there is no record. The three copies left are a, b and d, since c was changed above.
    const auto planned = remover.remove({paths[1], paths[2]}, scan, true);
    EXPECT_THAT(planned.handledPaths, ElementsAre(paths[1]));
    EXPECT_EQ(planned.record, std::nullopt);
    EXPECT_EQ(copiesLeft(), 3);

    std::vector<TrashRemovalProgress> reports;
    const auto removal = remover.remove({paths[1], paths[2], song, free}, scan, false,
                                        [&](const TrashRemovalProgress& now) { reports.push_back(now); });
    EXPECT_THAT(removal.handledPaths, UnorderedElementsAre(paths[1], free)) << "a locked copy is never moved";
    EXPECT_EQ(removal.record->files.size(), 2u);
    EXPECT_GE(removal.freedBytes, 300'000 + 5000);
    EXPECT_THAT(reasons(removal), ElementsAre(Pair("c", "changed since the search")));
    EXPECT_EQ(removal.notTriedCount, 0);
    EXPECT_TRUE(std::ranges::is_sorted(reports, {}, &TrashRemovalProgress::done));
    // Copies to keep are read as well: a, b and c with 300,000 bytes each, and both songs with
    // 5000. The last report has to reach the full total even though c was refused.
    EXPECT_EQ(reports.back(), (TrashRemovalProgress{3 * 300'000 + 2 * 5000, 3 * 300'000 + 2 * 5000}));
    EXPECT_THAT(home.read("deletions.log"), AllOf(HasSubstr("DUPLICATES 3 files in 2 groups from " + home.path()),
                                                  HasSubstr("DUPLICATE-KEPT (changed since the search) " + paths[2])));
}

TEST_F(DuplicateRemoverTest, TellsHowFarItIsWithManySmallCopies) {
    auto paths = copies({"a", "b", "c", "d"});
    paths.push_back(home.write("e", std::string(5000, 'e')));
    home.write("f", std::string(5000, 'e'));
    remover.hasher.progressInterval = std::chrono::hours(1); // all are read before it has anything to say
    std::set<std::int64_t> seen;
    remover.remove({paths.begin() + 1, paths.end()}, search(), false,
                   [&](const TrashRemovalProgress& now) { seen.insert(now.done); });
    // b, c, d and e are to go. With the hasher silent, these steps must come from the remover as
    // it finishes each copy.
    EXPECT_GE(seen.size(), 4u) << "one for each copy";
    EXPECT_EQ(*seen.rbegin(), 4 * 300'000 + 2 * 5000);
}

TEST_F(DuplicateRemoverTest, ComparesWithACopyThatStaysAndIsStillTheSame) {
    const auto paths = copies({"a", "b", "c", "d"});
    const auto scan = search();
    // Asked to remove all copies, it reports a reason for each of the four. Nothing has moved, so
    // the same scan can be used below.
    EXPECT_THAT(reasons(remover.remove({paths.begin(), paths.end()}, scan)),
                AllOf(SizeIs(4), Contains(Pair("a", "the last copy is always kept"))));

    // Of the copies that could stay, a is gone and b has other content, so d must be compared with
    // c instead.
    fs::remove(paths[0]);
    home.write("b", "something else");
    EXPECT_THAT(remover.remove({paths[3]}, scan).handledPaths, ElementsAre(paths[3])) << "c is like it";
    fs::remove(paths[2]);
    // Puts d back by hand. Now no other copy of the content is left, and d has to be refused
    // although the scan still lists four.
    fs::rename(home / ".Trash/d", paths[3]);
    EXPECT_THAT(reasons(remover.remove({paths[3]}, scan)),
                ElementsAre(Pair("d", "no longer the same as the copy to keep")));
    EXPECT_EQ(copiesLeft(), 1);
}

/// Whatever happens to the copy that is to stay, at whichever moment until the last one is moved, one copy is left.
TEST_F(DuplicateRemoverTest, LeavesACopyWhateverHappensMeanwhile) {
    using Mishap = std::function<void(const std::string& keeper, const std::string& other)>;
    // Each mishap gets the copy to keep and the one that is removed last.
    const std::vector<std::pair<std::string, Mishap>> mishaps{
        {"vanishes", [](auto& keeper, auto&) { fs::remove(keeper); }},
        {"is overwritten", [&](auto&, auto&) { home.write("a", std::string(300'000, 'y')); }},
        {"becomes a link",
         [](auto& keeper, auto& other) {
             fs::remove(keeper);
             fs::create_symlink(other, keeper);
         }},
        {"becomes another name",
         [](auto& keeper, auto& other) {
             fs::remove(keeper);
             // The other copy may have been moved already at a late moment, and then there is
             // nothing to link to.
             if (fs::exists(other)) fs::create_hard_link(other, keeper);
         }},
    };
    for (const auto& [what, mishap] : mishaps) {
        bool isOver = false;
        // Each round repeats the whole removal on fresh files and lets the mishap strike one
        // moment later. The loop ends with the first round that had no such moment, so all of them
        // have been tried.
        for (int moment = 0; !isOver; ++moment) {
            const auto paths = copies({"a", "b", "c"});
            const auto scan = search();
            // Gives a file overwritten later a date that differs from the one the search saw.
            waitForNextFileDate();
            int now = 0, moved = 0;
            const auto pass = [&] {
                // Counts each moment but acts at just one, so a round has at most one mishap.
                if (now++ == moment) mishap(paths[0], paths[2]);
            };
            remover.deleter.onOutcome = [&](auto&) {
                // Only the first move counts as a moment. Once both copies are in the Trash, the
                // one kept is the last, and a mishap to it would prove nothing about the remover.
                if (++moved == 1) pass();
            };
            // Moment 0 lies between the search and the removal.
            pass();
            remover.remove({paths[1], paths[2]}, scan, false, [&](auto&) { pass(); });
            isOver = now <= moment;
            EXPECT_GE(copiesLeft(), 1) << "the copy " << what << " at moment " << moment;
            // Some of these may be gone already, which remove() accepts. What is left would
            // otherwise spoil the next round's search.
            for (const auto& path : paths)
                fs::remove(path);
        }
    }
}

/// A copy is written anew after the comparison, when its removal begins.
TEST_F(DuplicateRemoverTest, MovesOnlyTheFileThatWasCompared) {
    const auto paths = copies({"a", "b"});
    const auto scan = search();
    // The deleter asks for the mount points when it starts, so this callback steps in after the
    // comparison and before the move.
    remover.deleter.mountPoints = [&] {
        home.write("b", "something new");
        return std::vector<std::string>{"/"};
    };
    EXPECT_THAT(reasons(remover.remove({paths[1]}, scan)), ElementsAre(Pair("b", "changed since the search")));
    // The refusal alone isn't enough: the newly written file must still be at its path.
    EXPECT_EQ(home.read("b"), "something new");
}

/// Another program exchanges the copy's folder, so that the copy lies at its path only while it is read.
TEST_F(DuplicateRemoverTest, MovesNoFileThatTookThePlaceOfACopy) {
    copies({"One/a", "Two/a"});
    const auto scan = search();
    // With one worker, the file of the highest number is read first.
    const DuplicateFile copy = *std::ranges::min(scan.groups[0].files(), {}, &DuplicateFile::fileID);
    const auto folder = fs::path(copy.path).parent_path();
    home.write("Other/a", "something else");
    // Swaps the folder with "Other" by way of a third name. Doing it twice restores the first
    // state.
    const auto exchange = [&] {
        fs::rename(folder, home / "aside");
        fs::rename(home / "Other", folder);
        fs::rename(home / "aside", home / "Other");
    };
    // The path now leads to the other file, so the copy isn't there when the removal starts.
    exchange();
    int reports = 0;
    const auto removal = remover.remove({copy.path}, scan, false, [&](auto&) {
        ++reports;
        // The first report comes while the file read first is in work and brings the copy back in
        // time for its own reading. The fourth, after the last of both files, swaps it away again
        // before the move.
        if (reports == 1 || reports == 4) exchange(); // two for each copy
    });
    EXPECT_THAT(reasons(removal), ElementsAre(Pair("a", "changed since the search")));
    // "something else" has 14 characters, so this size shows that the file at the path is the
    // other one.
    EXPECT_EQ(fs::file_size(copy.path), 14u) << "the other file is still there";
}

/// One file that is reached on two ways isn't two copies.
TEST_F(DuplicateRemoverTest, KnowsAFileUnderAnotherPath) {
    copies({"Folder/a", "b"});
    auto scan = search();
    fs::create_directory_symlink(home / "Folder", home / "Way");
    DuplicateFile other = scan.groups[0].streams[0].files[0];
    other.path = home / "Way/a";
    // The scan now lists one file in both streams under two paths. Going by paths alone, each
    // would seem to have a second copy, and removing it would take the only one.
    scan.groups[0].streams[1].files[0] = other;
    for (const auto& path : {home / "Folder/a", home / "Way/a"})
        EXPECT_THAT(reasons(remover.remove({path}, scan)), ElementsAre(Pair("a", "the last copy is always kept")));
    // These are Folder/a and b. The walk through the home doesn't follow the linked folder, so
    // Way/a isn't counted again.
    EXPECT_EQ(copiesLeft(), 2);
}

TEST_F(DuplicateRemoverTest, StopsBetweenGroups) {
    const auto paths = copies({"a", "b"});
    home.write("c", std::string(5000, 'y'));
    home.write("d", std::string(5000, 'y'));
    const auto scan = search();
    auto task = std::make_shared<mac::RunningTask>();
    mac::RunningTask::Scope scope(task);
    // Cancels as soon as the first copy has been dealt with. That move is finished and recorded,
    // while d, in the next group, is counted as not tried instead of as a problem.
    remover.deleter.onOutcome = [&](auto&) { task->cancel(); };
    const auto removal = remover.remove({paths[1], home / "d"}, scan);
    EXPECT_THAT(removal.handledPaths, ElementsAre(paths[1]));
    EXPECT_EQ(removal.record->files.size(), 1u);
    EXPECT_EQ(removal.notTriedCount, 1);
    EXPECT_THAT(log.lines(), Contains(HasSubstr("Remove stopped by user")));
}

} // namespace
} // namespace norvale
