/*
 * Races real deletions, moves into the Trash and restores against a second process that works on
 * the same path. Each test prepares its folders and hands underAttack the folder to swap and a
 * piece of work that returns whether it succeeded. underAttack forks the other process, repeats
 * the work until the time is over, kills the process and compares the precious tree with what
 * SetUp made. Without root the tests are skipped.
 */
#include <SafeDelete/PathRules.h>
#include <SafeDelete/PutBack.h>
#include <SafeDelete/SafeDeleter.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace norvale;
using namespace std::chrono_literals;

namespace fs = std::filesystem;

/// While the system removes, moves and puts back, a process of the person at the Mac keeps swapping a folder in the
/// middle of the path for a link to a folder in which only the system may change anything.
namespace {

constexpr uid_t demo = 501;
const std::string trash = "/Users/demo/.Trash";
const std::string precious = "/Library/Precious";
constexpr auto attackTime = 2s;

void makeFile(const std::string& path) { ::close(::open(path.c_str(), O_CREAT | O_CLOEXEC, 0600)); }

void makeFolderOfDemo(const std::string& path) {
    fs::create_directories(path);
    ASSERT_EQ(::chown(path.c_str(), demo, 20), 0);
}

/// The other user's process. It ends with this value.
class Attacker {
public:
    /// Exchanges `folder` with a link to the precious one, over and over, and puts back what was removed.
    explicit Attacker(const std::string& folder) : process_(::fork()) {
        // Only the child sees 0 here and goes on. It stays in the loop below until it is killed,
        // so none of the test's own code runs in it.
        if (process_ != 0) return;
        // The group has to change first, because after setuid the process no longer has the right
        // to do so.
        if (::setgid(20) != 0 || ::setuid(demo) != 0) ::_exit(1);
        const auto link = folder + "-link", item = folder + "/item", inner = folder + "/inner";
        // Failing calls are expected. After the first exchange `folder` is the link, so in the
        // second round mkdir and symlink find their names taken, and the exchange alone brings the
        // real folder back.
        for (;;) {
            ::mkdir(folder.c_str(), 0700);
            ::mkdir(inner.c_str(), 0700);
            makeFile(item);
            makeFile(inner + "/item");
            [[maybe_unused]] int made = ::symlink(precious.c_str(), link.c_str());
            ::renameat2(AT_FDCWD, folder.c_str(), AT_FDCWD, link.c_str(), RENAME_EXCHANGE);
        }
    }
    // Waiting for the end of the process makes sure that no swap can happen any more once the
    // destructor is through.
    ~Attacker() {
        ::kill(process_, SIGKILL);
        ::waitpid(process_, nullptr, 0);
    }
    Attacker(const Attacker&) = delete;
    Attacker& operator=(const Attacker&) = delete;

private:
    pid_t process_;
};

class SwappedFolders : public testing::Test {
protected:
    void SetUp() override {
        if (::getuid() != 0) GTEST_SKIP() << "only the system can be led astray";
        // The names are the same as in the swapped folder, so a deletion that followed the link
        // would find something to remove here.
        fs::create_directories(precious + "/inner");
        makeFile(precious + "/item");
        makeFile(precious + "/inner/item");
        makeFolderOfDemo(trash);
    }

    /// Does `work` again and again during the attack. It tells whether it succeeded.
    void underAttack(const std::string& folder, const std::function<bool()>& work) {
        int successes = 0, refusals = 0;
        {
            // The inner block ends the other process before the cleanup, which could otherwise
            // meet folders that are just being made again.
            Attacker attacker(folder);
            for (auto end = std::chrono::steady_clock::now() + attackTime; std::chrono::steady_clock::now() < end;)
                ++(work() ? successes : refusals);
        }
        // Either name may be the link at this point. remove_all removes a link itself and does not
        // follow it.
        for (const auto& name : {folder, folder + "-link"})
            fs::remove_all(name);
        RecordProperty("successes", successes);
        RecordProperty("refusals", refusals);
        EXPECT_GT(successes, 0) << "nothing was ever done";
        EXPECT_GT(refusals, 0) << "no swap was ever noticed";

        // The order of the iterator is unspecified, hence the sorting. Comparing the whole list
        // also notices an entry that was added.
        std::vector<std::string> names;
        for (const auto& entry : fs::recursive_directory_iterator(precious))
            names.push_back(entry.path());
        std::ranges::sort(names);
        EXPECT_EQ(names, (std::vector{precious + "/inner", precious + "/inner/item", precious + "/item"}));
    }
};

SafeDeleter systemDeleter(bool keepsFolders) {
    SafeDeleter deleter(DeletionScope::System{}, {}, std::nullopt,
                        [](const mac::OpenedItem& item) { return UserTrash{trash, demo}.moveIn(item); });
    deleter.keepsFolders = keepsFolders;
    return deleter;
}

} // namespace

TEST_F(SwappedFolders, removingAnItem) {
    // Exchanging two names needs write permission in the folder that holds them, so the parent has
    // to belong to `demo`.
    makeFolderOfDemo("/Library/Caches/one");
    underAttack("/Library/Caches/one/folder", [deleter = systemDeleter(false)] {
        DeletionRequest request{
            .url = "/Library/Caches/one/folder/item", .root = "/Library/Caches", .mode = DeletionMode::remove};
        return deleter.deleteItems({request}, {.logs = false}).handledCount() == 1;
    });
}

TEST_F(SwappedFolders, removingAWholeFolder) {
    makeFolderOfDemo("/Library/Caches/whole");
    for (bool keepsFolders : {false, true})
        underAttack("/Library/Caches/whole/folder", [deleter = systemDeleter(keepsFolders)] {
            DeletionRequest request{
                .url = "/Library/Caches/whole/folder", .root = "/Library/Caches", .mode = DeletionMode::remove};
            return deleter.deleteItems({request}, {.logs = false}).handledCount() == 1;
        });
}

TEST_F(SwappedFolders, movingIntoTheTrash) {
    fs::create_directories("/Library/Caches/own");
    // Here the target is swapped and not the source, whose folder belongs to root.
    underAttack(trash, [deleter = systemDeleter(false)] {
        makeFile("/Library/Caches/own/new");
        DeletionRequest request{.url = "/Library/Caches/own/new", .root = "/Library/Caches"};
        return deleter.deleteItems({request}, {.logs = false}).handledCount() == 1;
    });
}

TEST_F(SwappedFolders, puttingBack) {
    makeFolderOfDemo("/Applications/Shared");
    auto isInApplications = [](const std::string& path) { return isStrictlyInside(path, "/Applications"); };
    for (const auto& swapped : {std::string("/Applications/Shared/folder"), trash}) {
        makeFolderOfDemo(trash);
        underAttack(swapped, [&] {
            // If the Trash itself is swapped, the other process supplies the item in it.
            if (swapped != trash) makeFile(trash + "/item");
            auto original = swapped == trash ? "/Applications/Shared/item" : swapped + "/new";
            fs::remove("/Applications/Shared/item");
            return !PutBack::restore({original, trash + "/item"}, {trash, demo}, isInApplications);
        });
    }
}
