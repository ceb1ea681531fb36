/*
 * Lets an installed Chromium write a profile, removes traces from it with PrivacyCleaner and then
 * lets the browser use the same profile again. This shows that the emptied tables are the ones a
 * real browser fills, and that it accepts them afterwards. Browser runs the program as a child
 * process; the helpers after it wait for files, fill tables and count rows. Traces are removed
 * between the two runs, once quit() has waited for the process to end.
 */
#include <PrivacyKit/DatabaseEditor.h>
#include <PrivacyKit/PrivacyCleaner.h>

#include "Database.h"

#include <Support/TestHome.h>
#include <array>
#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <functional>
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace norvale;
using namespace testing;

/// A real browser writes the databases, and reads them again afterwards.
namespace {

constexpr const char* program = "/usr/bin/chromium";

/// Chromium without a screen, spoken to over the descriptors 3 and 4.
class Browser {
public:
    // `in` carries commands to the child and `out` its answers. The original pipe ends close by
    // themselves in execl, while the copies made by dup2 lack that flag and stay open as 3 and 4.
    Browser(const std::string& home, const std::string& data, const std::string& address) {
        std::array<int, 2> in{}, out{};
        if (::pipe2(in.data(), O_CLOEXEC) != 0 || ::pipe2(out.data(), O_CLOEXEC) != 0) std::abort();
        pid_ = ::fork();
        if (pid_ == 0) {
            // First out of the way: the numbers 3 and 4 may be taken.
            const int read = ::fcntl(in[0], F_DUPFD, 10), write = ::fcntl(out[1], F_DUPFD, 10);
            ::dup2(read, 3);
            ::dup2(write, 4);
            ::freopen("/dev/null", "w", stderr);
            ::setenv("HOME", home.c_str(), 1); // downloads go there
            ::execl(program, program, "--headless=new", "--no-sandbox", ("--user-data-dir=" + data).c_str(),
                    "--disable-background-networking", "--disable-component-update", "--remote-debugging-pipe",
                    address.c_str(), nullptr);
            ::_exit(1);
        }
        ::close(in[0]);
        ::close(out[1]);
        commands_ = in[1];
        answers_ = out[0];
    }
    ~Browser() {
        // After quit() the number is 0 and must be passed over, as kill with 0 would hit the
        // test's own process group.
        if (pid_ > 0) ::kill(pid_, SIGKILL), ::waitpid(pid_, nullptr, 0);
        ::close(commands_);
        ::close(answers_);
    }

    /// Unlike a signal, it lets the browser write down everything.
    void quit() {
        // Commands end with a zero byte. The length must be given to include it: 33 characters and
        // the zero make 34.
        constexpr std::string_view command("{\"id\":1,\"method\":\"Browser.close\"}\0", 34);
        ASSERT_EQ(::write(commands_, command.data(), command.size()), std::ssize(command));
        ::waitpid(pid_, nullptr, 0);
        pid_ = 0;
    }

private:
    pid_t pid_ = 0;
    int commands_ = -1, answers_ = -1;
};

// Tries up to 600 times with 50 ms between, about 30 seconds, and looks once more at the end.
bool waitFor(const std::function<bool()>& condition) {
    for (int tries = 0; tries < 600 && !condition(); ++tries)
        ::usleep(50'000);
    return condition();
}

/// Adds a row of ones, whatever columns this version of the browser has.
void addRow(const std::string& file, const std::string& table) {
    // A table of three columns gets “1, 1, 1”; the loop starts at 1 because the first value is
    // already there.
    const auto columns = database::read(file, "SELECT count(*) FROM pragma_table_info('" + table + "')");
    std::string values = "1";
    for (int column = 1; column < std::stoi(columns); ++column)
        values += ", 1";
    database::execute(file, "INSERT INTO " + table + " VALUES (" + values + ")");
}

std::string count(const std::string& file, const std::string& table) {
    return database::read(file, "SELECT count(*) FROM " + table);
}

} // namespace

TEST(Chromium, LosesOnlyWhatIsRemoved) {
    if (::access(program, X_OK) != 0) GTEST_SKIP() << "Chromium isn't installed";
    TestHome home;
    const auto data = home.makeFolder("Library/Application Support/Google/Chrome"), profile = data + "/Default/";
    // The script downloads the recipe just when the address ends in ?save, so the second visit
    // below adds no download.
    const auto page = "file://" + home.write("Soup.html", R"(<title>Soup</title>
        <a id="recipe" download="Recipe.txt" href="data:,Soup"></a>
        <script>if (location.search == "?save") recipe.click()</script>)");
    const auto history = profile + "History", webData = profile + "Web Data";
    // The cleaner is told that no app is running, whatever is open on the machine.
    const PrivacyCleaner cleaner{{home.path()},
                                 {DeletionScope::Home{home.path()}, {}, {}},
                                 [] { return std::vector<RunningAppInfo>(); },
                                 home / "T/PrivacyBackup"};
    const auto remove = [&](PrivacyTraceKind kind) {
        const auto outcomes = cleaner.remove({{"com.google.Chrome/Default", kind}}, {});
        return outcomes.size() == 1 ? outcomes[0].result.logText() : "not found";
    };
    // Runs one browser from its start to an orderly end and calls `meanwhile` while it is still
    // open.
    const auto browse = [&](const std::string& address, auto meanwhile) {
        std::error_code error;
        const std::filesystem::path tabs(profile + "Sessions_Encrypted");
        Browser browser(home.path(), data, address);
        ASSERT_TRUE(waitFor([&] { return std::filesystem::exists(tabs) && !std::filesystem::is_empty(tabs, error); }));
        ::sleep(3); // until the page is in the history
        meanwhile();
        browser.quit();
    };

    browse(page + "?save", [&] {
        EXPECT_TRUE(waitFor([&] { return home.has("Downloads/Recipe.txt"); }));
        const DatabaseEditor editor{home.makeFolder("Backups"), home / "Kept"};
        // The open browser holds the database, so the edit must fail with inUse and leave the
        // title and the download that are checked next.
        const auto edited = editor.edit(history, [](auto&) { return std::vector<std::string>{"urls"}; });
        EXPECT_TRUE(!edited && edited.error() == DatabaseEditFailure::inUse);
    });
    ASSERT_EQ(database::read(history, "SELECT title FROM urls"), "Soup");
    ASSERT_EQ(count(history, "downloads"), "1");
    // Rows the visit itself does not provide: some are to be removed, the others must stay.
    addRow(history, "keyword_search_terms");
    for (const char* table : {"autofill", "autocomplete", "addresses", "credit_cards", "local_ibans"})
        addRow(webData, table);
    database::execute(webData, "UPDATE credit_cards SET expiration_year = 2999"); // it forgets expired ones itself

    using Kind = PrivacyTraceKind;
    for (auto kind : {Kind::searches, Kind::downloads, Kind::formEntries, Kind::recentTabs, Kind::history})
        EXPECT_EQ(remove(kind), "removed") << mac::caseName(kind);
    for (const char* table : {"urls", "visits", "keyword_search_terms", "downloads", "downloads_url_chains"})
        EXPECT_EQ(count(history, table), "0") << table;

    // Taken after the removal and compared after the second run, to notice if the browser replaced
    // the file's settings.
    const auto settings = count(webData, "meta");
    browse(page, [] {});
    EXPECT_EQ(database::read(history, "SELECT title FROM urls"), "Soup") << "it goes on with the emptied history";
    EXPECT_EQ(count(history, "downloads"), "0") << "it doesn't know the list from elsewhere";
    // Counts are text, so + joins them: “00” means that both tables are empty, and “111” that each
    // of the next three kept its row.
    EXPECT_EQ(count(webData, "autofill") + count(webData, "autocomplete"), "00");
    EXPECT_EQ(count(webData, "addresses") + count(webData, "credit_cards") + count(webData, "local_ibans"), "111");
    EXPECT_EQ(count(webData, "meta"), settings);
}
