/*
 * Writes job files, hands them to launchd through its command line tool, and checks exit statuses,
 * printed fields and the processes that result. Jobs start asynchronously, so tests poll until a
 * state is reached instead of looking once. The first part covers single jobs: loading, disabling,
 * restarting and starting on a connection. The second registers a daemon from an app bundle, whose
 * program is a copy of launchctl, and follows how signature and approval decide whether it is
 * loaded and run.
 */
#include <Data/PropertyList.h>
#include <Files/AtomicWrite.h>
#include <Services/Process.h>
#include <Services/Users.h>

#include <gmock/gmock.h>

#include <chrono>
#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <sys/socket.h>
#include <sys/un.h>
#include <thread>
#include <unistd.h>

// launchd and its tool in a private Mac, driven like the program drives them: once as the person, once as the system.

using mac::ProgramResult, mac::PropertyList;
using testing::HasSubstr;

namespace {

// Picks the domain and the matching folder for job files once for the whole run; a job file in one
// folder goes with its own domain.
const bool isSystem = getuid() == 0;
const std::string domain = isSystem ? "system" : "gui/501";
const std::string folder = isSystem ? "/Library/LaunchDaemons" : mac::homeFolder() + "/Library/LaunchAgents";

ProgramResult launchctl(const std::vector<std::string>& arguments) {
    // A tool that gives no result is reported as status -1, so checks for 0 fail instead of
    // reading an empty optional.
    return mac::runProgram("/bin/launchctl", arguments).value_or(ProgramResult{.status = -1});
}

ProgramResult print(const std::string& label) { return launchctl({"print", domain + "/" + label}); }

bool eventually(const std::function<bool()>& isTrue) {
    // Tries 500 times with 10 milliseconds between, so it gives up after about five seconds.
    for (int i = 0; i < 500; ++i, std::this_thread::sleep_for(std::chrono::milliseconds(10)))
        if (isTrue()) return true;
    return false;
}

/// The value of one line of "launchctl print", as the program reads it.
std::string valueOf(const std::string& label, const std::string& key) {
    // The newline and single tab tie the key to the start of a line at the first level: asking for
    // "pid" can't hit a longer key that ends in it, nor a line indented deeper.
    std::string output = print(label).output, line = "\n\t" + key + " = ";
    size_t start = output.find(line);
    if (start == std::string::npos) return "";
    start += line.size();
    return output.substr(start, output.find('\n', start) - start);
}

/// Writes a job file for a shell command.
std::string makeJob(const std::string& label, const std::string& command, PropertyList::Dictionary more = {}) {
    std::filesystem::create_directories(folder);
    // Label and arguments are set last and replace entries of the same name in the extra ones, so
    // the label always fits the file name.
    more.insert_or_assign("Label", label);
    more.insert_or_assign("ProgramArguments", PropertyList::Array{"/bin/sh", "-c", command});
    std::string path = folder + "/" + label + ".plist";
    EXPECT_TRUE(mac::replaceFile(path, PropertyList(std::move(more)).xml()));
    return path;
}

TEST(Launchctl, LoadsRunsAndUnloadsAJob) {
    std::string file = makeJob("org.example.sleeper", "exec sleep 100", {{"RunAtLoad", true}});
    // 113 is the answer for a job that isn't loaded, here before bootstrap and further down after
    // bootout.
    EXPECT_EQ(print("org.example.sleeper").status, 113);
    ASSERT_EQ(launchctl({"bootstrap", domain, file}).status, 0);
    EXPECT_EQ(valueOf("org.example.sleeper", "path"), file);
    ASSERT_TRUE(eventually([] { return valueOf("org.example.sleeper", "state") == "running"; }));
    pid_t pid = std::stoi(valueOf("org.example.sleeper", "pid"));
    // The shell replaces itself by exec, so the number stays the same while the executable changes
    // from sh to sleep; that may happen shortly after the state reads running.
    EXPECT_TRUE(eventually([&] { return mac::ProcessList::executablePath(pid) == "/usr/bin/sleep"; }));
    EXPECT_EQ(mac::ProcessList::userID(pid), getuid());

    ProgramResult again = launchctl({"bootstrap", domain, file});
    EXPECT_EQ(again.status, 5);
    EXPECT_EQ(again.error, "Bootstrap failed: 5: Input/output error\n");

    EXPECT_EQ(launchctl({"bootout", domain + "/org.example.sleeper"}).status, 0);
    // Signal 0 delivers nothing and just asks whether the process exists. It must be gone by the
    // time bootout returns.
    EXPECT_EQ(kill(pid, 0), -1);
    EXPECT_EQ(print("org.example.sleeper").status, 113);
    EXPECT_EQ(launchctl({"bootout", domain + "/org.example.sleeper"}).status, 3);
}

TEST(Launchctl, ADisabledJobStaysOffUntilItIsEnabled) {
    std::string file = makeJob("org.example.switched", "exec sleep 100");
    std::string target = domain + "/org.example.switched";
    // Disabling works by label, before the job was ever loaded, and makes the following bootstrap
    // fail.
    ASSERT_EQ(launchctl({"disable", target}).status, 0);
    EXPECT_EQ(launchctl({"bootstrap", domain, file}).status, 5);
    auto overrides = PropertyList::parse(
        mac::readFile("/private/var/db/com.apple.xpc.launchd/disabled" + std::string(isSystem ? "" : ".501") + ".plist")
            .value_or(""));
    ASSERT_TRUE(overrides && overrides->find("org.example.switched"));
    // The stored value means disabled, so true is the state that keeps the job off.
    EXPECT_EQ(overrides->find("org.example.switched")->boolean(), true);

    EXPECT_EQ(launchctl({"enable", target}).status, 0);
    EXPECT_EQ(launchctl({"bootstrap", domain, file}).status, 0);
}

TEST(Launchctl, KickstartRestartsTheDock) {
    if (isSystem) GTEST_SKIP() << "the Dock belongs to the person";
    std::string pid = valueOf("com.apple.Dock.agent", "pid");
    EXPECT_EQ(launchctl({"kickstart", "-k", "gui/501/com.apple.Dock.agent"}).status, 0);
    // With -k the running process is ended and replaced, which a new process number shows.
    EXPECT_NE(valueOf("com.apple.Dock.agent", "pid"), pid);
    EXPECT_EQ(launchctl({"kickstart", "-k", "gui/501/com.apple.nothing"}).status, 113);
}

TEST(Launchctl, OnlyTheSystemChangesTheSystemsJobs) {
    if (isSystem) GTEST_SKIP() << "user 0 may";
    std::string file = makeJob("org.example.intruder", "id");
    // The job file is an ordinary one; status 1 comes from asking for the system's domain as
    // another user.
    EXPECT_EQ(launchctl({"bootstrap", "system", file}).status, 1);
    EXPECT_EQ(launchctl({"bootout", "system/com.apple.mDNSResponder.reloaded"}).status, 1);
    EXPECT_EQ(launchctl({"disable", "system/com.apple.mDNSResponder.reloaded"}).status, 1);
}

TEST(Launchd, RefusesAJobFileThatOthersCanChange) {
    std::string file = makeJob("org.example.open", "id");
    // Write permission for others is added after the file was written, and is enough to have the
    // job refused with 122.
    std::filesystem::permissions(file, std::filesystem::perms::others_write, std::filesystem::perm_options::add);
    EXPECT_EQ(launchctl({"bootstrap", domain, file}).status, 122);
}

TEST(Launchd, KeepsAJobAlive) {
    // The interval of 0 matters: launchd usually leaves ten seconds between starts of a job,
    // longer than eventually waits.
    std::string file =
        makeJob("org.example.immortal", "exec sleep 100", {{"KeepAlive", true}, {"ThrottleInterval", 0}});
    ASSERT_EQ(launchctl({"bootstrap", domain, file}).status, 0);
    // Gives 0 while there is no process or while the shell hasn't yet become sleep, so a number
    // from it belongs to a job fully started.
    auto sleepingProcess = [] {
        std::string pid = valueOf("org.example.immortal", "pid");
        bool sleeps = !pid.empty() && mac::ProcessList::executablePath(std::stoi(pid)) == "/usr/bin/sleep";
        return sleeps ? std::stoi(pid) : 0;
    };
    ASSERT_TRUE(eventually([&] { return sleepingProcess() != 0; }));
    pid_t first = sleepingProcess();
    ASSERT_EQ(kill(first, SIGKILL), 0);
    EXPECT_TRUE(eventually([&] { return sleepingProcess() != 0 && sleepingProcess() != first; }));
}

TEST(Launchd, StartsAJobOnTheFirstConnectionToItsService) {
    std::string result = folder + "/result";
    // The shell writes the sockets it was given, their names, its own number and the number they
    // are meant for, then sleeps so that it can still be asked about.
    std::string file =
        makeJob("org.example.service", "echo $LISTEN_FDS $LISTEN_FDNAMES $$ $LISTEN_PID >'" + result + "'; sleep 100",
                {{"MachServices", PropertyList::Dictionary{{"org.example.a", true}, {"org.example.b", true}}}});
    ASSERT_EQ(launchctl({"bootstrap", domain, file}).status, 0);
    // Loading alone creates the sockets but starts nothing; the connection below does that.
    EXPECT_EQ(valueOf("org.example.service", "state"), "not running");

    sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
    ("/private/var/run/services/" + domain + "/org.example.b").copy(address.sun_path, sizeof(address.sun_path) - 1);
    int connection = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    ASSERT_EQ(connect(connection, reinterpret_cast<sockaddr*>(&address), sizeof(address)), 0);
    // The file exists as soon as the shell opens it, so the test waits for the newline that ends
    // the line.
    ASSERT_TRUE(eventually([&] { return mac::readFile(result).value_or("").ends_with('\n'); }));
    std::string pid = valueOf("org.example.service", "pid");
    // Both services are handed over though just one was connected to, and the two process numbers
    // must be the job's own.
    EXPECT_EQ(mac::readFile(result), "2 org.example.a:org.example.b " + pid + " " + pid + "\n");
    close(connection);
}

/// An app with a daemon in its bundle. Its program speaks to launchd as the tool does.
class RegisteredDaemon : public testing::Test {
protected:
    const std::string app = "/Applications/Example.app", plist = "org.example.app.helper.plist";

    void SetUp() override {
        std::filesystem::create_directories(app + "/Contents/MacOS");
        std::filesystem::create_directories(app + "/Contents/Library/LaunchDaemons");
        // Overwriting the program also removes the signature that an earlier test put on it.
        std::filesystem::copy_file("/bin/launchctl", app + "/Contents/MacOS/Example",
                                   std::filesystem::copy_options::overwrite_existing);
        write("/Contents/Info.plist", {{"CFBundleIdentifier", "org.example.app"}});
        write("/Contents/Library/LaunchDaemons/" + plist,
              {{"Label", "org.example.app.helper"},
               {"BundleProgram", "Contents/MacOS/Example"},
               {"MachServices", PropertyList::Dictionary{{"org.example.app.helper", true}}}});
    }

    void sign(const std::string& key, const std::string& identifier = "org.example.app.helper") {
        // Signs the program in place with a key named by the test, so signing again with another
        // key changes who it belongs to.
        auto signing = mac::runProgram("/usr/bin/codesign", {"--key", "/private/tmp/" + key, "--identifier", identifier,
                                                             app + "/Contents/MacOS/Example"});
        ASSERT_TRUE(signing && signing->status == 0) << signing->error;
    }

    void write(const std::string& path, PropertyList::Dictionary content) {
        ASSERT_TRUE(mac::replaceFile(app + path, PropertyList(std::move(content)).xml()));
    }

    // Runs the copy inside the bundle, so that launchd sees the request coming from the app
    // itself.
    std::string ask(const std::string& verb) {
        return mac::runProgram(app + "/Contents/MacOS/Example", {verb, plist}).value_or(ProgramResult{}).output;
    }

    // Allows or refuses the daemon in the place of the person who would do so in the settings.
    static int settings(const std::string& verb) {
        return mac::runProgram("/usr/libexec/mac/login-items", {verb, "org.example.app.helper"})->status;
    }
    static ProgramResult daemon() { return launchctl({"print", "system/org.example.app.helper"}); }
    // Starts the daemon, lets the caller act while it is starting, and waits until it has ended.
    // Calling it needs a loaded job, so the tests register and allow first.
    static std::string statusAfterStart(const std::function<void()>& meanwhile = [] {}) {
        EXPECT_EQ(launchctl({"kickstart", "system/org.example.app.helper"}).status, 0);
        meanwhile();
        EXPECT_TRUE(eventually([] { return daemon().output.contains("state = not running"); }));
        std::string output = daemon().output;
        // The text before the number has 17 characters, so 19 take in two more: "0" with its
        // newline, or "78".
        return output.substr(output.find("last exit code = "), 19);
    }
};

TEST_F(RegisteredDaemon, NeverRunsAProgramOfSomeoneElse) {
    if (!isSystem) GTEST_SKIP() << "only user 0 may start it";
    sign("developer");
    ask("register");
    settings("allow");
    EXPECT_EQ(statusAfterStart(), "last exit code = 0\n");
    // The program is signed anew while the daemon stays registered and allowed, so what was
    // approved no longer fits and the start ends with 78.
    sign("intruder");
    EXPECT_EQ(statusAfterStart(), "last exit code = 78");
    sign("developer", "org.example.app");
    EXPECT_EQ(statusAfterStart(), "last exit code = 78") << "another program of the app";
    // The first signature is put back before the app is asked to unregister its daemon.
    sign("developer");
    ask("unregister");
}

/// Whoever owns the file could write to the part that was read already.
TEST_F(RegisteredDaemon, NeverRunsWhatIsChangedWhileItIsChecked) {
    if (!isSystem) GTEST_SKIP() << "only user 0 may start it";
    const std::string program = app + "/Contents/MacOS/Example";
    // Done before signing, so that the signature covers the full 256 MiB.
    std::filesystem::resize_file(program, 256 << 20); // takes a while to read
    sign("developer");
    ask("register");
    settings("allow");
    // Opened before the start, so the write goes to the very file that is being checked.
    const int file = open(program.c_str(), O_WRONLY | O_CLOEXEC);
    auto change = [&] {
        // Gives the check time to begin and read past the first bytes, which are then changed
        // behind it.
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        constexpr off_t unused = 9; // in the first bytes of every program
        EXPECT_EQ(pwrite(file, "x", 1, unused), 1);
        close(file);
    };
    EXPECT_EQ(statusAfterStart(change), "last exit code = 78");
    sign("developer");
    ask("unregister");
}

TEST_F(RegisteredDaemon, IsLoadedOnlyWhileTheUserAllowsIt) {
    EXPECT_EQ(ask("status"), "notRegistered");
    // Registering needs a signature and leaves nothing behind without one; after signing the same
    // call is accepted.
    EXPECT_EQ(ask("register"), "") << "the app isn't signed";
    sign("developer");
    // Registered is not yet loaded: until the user allows it, launchd doesn't know the job and
    // answers 113.
    EXPECT_EQ(ask("register"), "requiresApproval");
    EXPECT_EQ(daemon().status, 113);

    EXPECT_EQ(settings("allow"), 0);
    EXPECT_EQ(ask("status"), "enabled");
    EXPECT_THAT(daemon().output, HasSubstr("\n\tpath = (submitted by smd)\n"));
    EXPECT_THAT(daemon().output, HasSubstr("\n\tparent bundle identifier = org.example.app\n"));

    EXPECT_EQ(settings("refuse"), 0);
    EXPECT_EQ(ask("status"), "requiresApproval");
    EXPECT_EQ(daemon().status, 113);

    EXPECT_EQ(ask("unregister"), "notRegistered");
    // Once it is unregistered, there is no entry left that could be allowed.
    EXPECT_EQ(settings("allow"), 113);
    std::filesystem::remove_all(app);
}

} // namespace
