/*
 * Looks after one loaded job: the sockets for its service names, the process of its program and
 * the notes on how that ended. The sockets last from construction to destruction, whether or not
 * the program runs, and each started process gets them from descriptor 3 up. start() forks, the
 * child turns itself into the program in becomeProgram(), and the parent keeps the process ID.
 * askToEnd() sets a deadline but doesn't enforce it. ended() has to be called once the process is
 * reaped, and decides whether and when the job may start again.
 */
#include "Job.h"

#include <Messages/CodeSignature.h>

#include <fcntl.h>
#include <fmt/format.h>
#include <grp.h>
#include <pwd.h>
#include <signal.h>
#include <sys/fsuid.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <sys/wait.h>
#include <unistd.h>

namespace mac::launchd {
namespace {

constexpr std::string_view servicesFolder = "/private/var/run/services";
constexpr int firstListener = 3;
constexpr int badConfiguration = 78;

/// The socket that stands for one service name. See README.md for how both sides use it.
int listenFor(const std::string& path, const Domain& domain) {
    sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
    // The path and its closing null must fit: with the 108 bytes of Linux, 107 characters is the
    // most.
    if (path.size() >= sizeof(address.sun_path)) return -1;
    path.copy(address.sun_path, path.size());
    // A socket file left at this path would make bind() fail.
    unlink(path.c_str());
    int descriptor = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (bind(descriptor, reinterpret_cast<sockaddr*>(&address), sizeof(address)) != 0 || listen(descriptor, 64) != 0) {
        close(descriptor);
        return -1;
    }
    // Everyone may speak to a system service, which decides itself whom it answers; a person's own are his.
    chmod(path.c_str(), domain.kind == Domain::Kind::system ? 0666 : 0600);
    if (chown(path.c_str(), domain.user, static_cast<gid_t>(-1)) != 0) return descriptor;
    return descriptor;
}

/// Where its disk can do that, nobody can write to the file as long as it is open here. Answers false if somebody has
/// it open for writing already. Only the file's owner may ask for it.
bool keepAsItIs(int file) {
    struct stat status{};
    if (fstat(file, &status) != 0) return false;
    setfsuid(status.st_uid);
    // EAGAIN is the answer for a file that is open for writing; another refusal, such as from a
    // disk without leases, doesn't count as that.
    const bool isBeingWritten = fcntl(file, F_SETLEASE, F_RDLCK) != 0 && errno == EAGAIN;
    setfsuid(geteuid());
    return !isBeingWritten;
}

// Takes waitpid's status: 78 * 256 gives "last exit code = 78: EX_CONFIG", and 15 gives "last
// terminating signal = Terminated".
std::string endText(int status) {
    if (WIFSIGNALED(status)) return fmt::format("last terminating signal = {}", strsignal(WTERMSIG(status)));
    int code = WEXITSTATUS(status);
    return fmt::format("last exit code = {}{}", code, code == badConfiguration ? ": EX_CONFIG" : "");
}

} // namespace

Job::Job(JobFile jobFile, Domain jobDomain, JobOrigin jobOrigin) :
    file(std::move(jobFile)), domain(jobDomain), origin(std::move(jobOrigin)) {
    std::string folder = fmt::format("{}/{}", servicesFolder, domain.target());
    // For "/private/var/run/services/gui/501" the loop makes "/private" and so on down to
    // "/private/var/run/services/gui", and the call after it makes the last folder. For those that
    // exist already, mkdir() just fails.
    for (size_t slash = folder.find('/', 1); slash != std::string::npos; slash = folder.find('/', slash + 1))
        mkdir(folder.substr(0, slash).c_str(), 0755);
    mkdir(folder.c_str(), 0755);
    for (const std::string& name : file.services) {
        std::string path = folder + "/" + name;
        // A name whose socket can't be made gets no listener, but the job loads all the same.
        if (int descriptor = listenFor(path, domain); descriptor >= 0) listeners.push_back({path, descriptor});
    }
    isWanted = file.startsAtLoad || file.keepAlive != JobFile::KeepAlive::no;
}

Job::~Job() {
    for (const Listener& listener : listeners) {
        unlink(listener.path.c_str());
        close(listener.descriptor);
    }
}

void Job::start() {
    isWanted = false;
    ++runs;
    // Taken before the fork; ended() counts the throttle from here.
    started = Clock::now();
    pid = fork();
    if (pid == 0) becomeProgram();
}

void Job::askToEnd() {
    // A deadline already set stays, so asking again doesn't postpone the kill.
    if (!isRunning() || killTime != Clock::time_point::max()) return;
    kill(pid, SIGTERM);
    killTime = Clock::now() + file.exitTime;
}

void Job::ended(int status) {
    // The process called setsid() in becomeProgram(), so its ID is also that of its process group.
    kill(-pid, SIGTERM); // what the program left behind
    pid = 0;
    lastStatus = status;
    killTime = Clock::time_point::max();
    // The status is 0 only for exit code 0, so an end by a signal counts as a failure, too. With a
    // throttle of 10 seconds, a job started at second 100 that fails at 103 may start again at
    // 110; one that fails at 115 may do so at once.
    bool hasFailed = status != 0;
    using enum JobFile::KeepAlive;
    if (file.keepAlive == always || (file.keepAlive == afterFailure && hasFailed)) isWanted = true;
    // A service that ended in good order may be started by the next message at once.
    earliestStart = hasFailed || file.keepAlive == always ? started + file.throttle : Clock::time_point{};
}

// Runs in the forked child and must end in exec or _exit(), so that no second launchd goes on from
// start().
void Job::becomeProgram() const {
    setsid();
    // A signal mask outlives fork and exec, so the program would inherit launchd's.
    sigset_t none;
    sigemptyset(&none);
    sigprocmask(SIG_SETMASK, &none, nullptr);
    umask(022);

    // The file's user name counts only in the system domain; elsewhere the domain's user is taken.
    const passwd* user = file.userName.empty() || domain.kind != Domain::Kind::system ? getpwuid(domain.user)
                                                                                      : getpwnam(file.userName.c_str());
    if (!user) _exit(badConfiguration);
    auto open = [](const std::string& path, int flags, int descriptor) {
        int opened = ::open(path.empty() ? "/dev/null" : path.c_str(), flags | O_CREAT | O_CLOEXEC, 0644);
        if (opened >= 0 && opened != descriptor) dup2(opened, descriptor);
    };

    // First out of the way of one another, then to the places where the program expects them.
    std::vector<int> copies;
    // With listeners at 4 and 3, a plain dup2(4, 3) would close the one that is still needed. The
    // copies start at 100 and close at exec, while what dup2() makes stays open.
    for (const Listener& listener : listeners)
        copies.push_back(fcntl(listener.descriptor, F_DUPFD_CLOEXEC, 100));
    for (size_t i = 0; i < copies.size(); ++i)
        dup2(copies[i], firstListener + static_cast<int>(i));

    // The user changes last, since the groups can't be set without user 0's rights.
    if (initgroups(user->pw_name, user->pw_gid) != 0 || setgid(user->pw_gid) != 0 || setuid(user->pw_uid) != 0)
        _exit(badConfiguration);
    // Done after the change of user, so that the output files are opened and made with that user's
    // rights.
    open("", O_RDONLY, 0);
    open(file.output, O_WRONLY | O_APPEND, 1);
    open(file.error, O_WRONLY | O_APPEND, 2);
    if (chdir(file.workingFolder.empty() ? "/" : file.workingFolder.c_str()) != 0) _exit(badConfiguration);

    clearenv();
    auto set = [](const char* name, const std::string& value) { setenv(name, value.c_str(), 1); };
    set("PATH", "/usr/bin:/bin:/usr/sbin:/sbin");
    set("HOME", user->pw_dir);
    set("USER", user->pw_name);
    set("LOGNAME", user->pw_name);
    set("SHELL", user->pw_shell);
    set("XPC_SERVICE_NAME", file.label);
    // Set after the usual variables, so that a job may replace those, but before the ones that
    // describe the listeners.
    for (const auto& [name, value] : file.environment)
        set(name.c_str(), value);
    if (!listeners.empty()) {
        // In the order of the descriptors, such as "com.example.a:com.example.b" for 3 and 4.
        std::string names;
        for (const Listener& listener : listeners)
            names += (names.empty() ? "" : ":") + listener.path.substr(listener.path.rfind('/') + 1);
        set("LISTEN_FDS", std::to_string(listeners.size()));
        set("LISTEN_FDNAMES", names);
        set("LISTEN_PID", std::to_string(getpid()));
    }

    // What was checked is what runs, whatever lies at the path by then.
    int program = ::open(file.program.c_str(), O_RDONLY | O_CLOEXEC);
    if (!origin.signer.empty()) {
        if (!keepAsItIs(program)) _exit(badConfiguration);
        auto signature = CodeSignature::verified(program);
        if (!signature || signature->key != origin.signer) _exit(badConfiguration);
        // The job's file isn't signed. For user 0 it may not name the app's other programs, which trust their bundle.
        if (domain.kind == Domain::Kind::system && signature->identifier != file.label) _exit(badConfiguration);
    }

    std::vector<char*> arguments;
    // The pointers lead into `file`, which stays until exec replaces the process.
    for (const std::string& argument : file.arguments)
        arguments.push_back(const_cast<char*>(argument.c_str()));
    arguments.push_back(nullptr);
    if (!origin.signer.empty())
        fexecve(program, arguments.data(), environ);
    else
        execv(file.program.c_str(), arguments.data());
    _exit(badConfiguration);
}

std::string Job::description() const {
    bool isRegistered = !origin.bundleIdentifier.empty();
    std::string text = fmt::format("{}/{} = {{\n", domain.target(), file.label);
    auto line = [&text](const std::string& content) { text += "\t" + content + "\n"; };
    line(fmt::format("active count = {}", isRunning() ? 1 : 0));
    line("path = " + (isRegistered ? "(submitted by smd)" : origin.file));
    line(fmt::format("type = {}", domain.kind == Domain::Kind::system ? "LaunchDaemon" : "LaunchAgent"));
    line(fmt::format("state = {}\n", isRunning() ? "running" : "not running"));
    if (isRegistered) line("parent bundle identifier = " + origin.bundleIdentifier);
    line("program = " + file.program);
    line("arguments = {");
    for (const std::string& argument : file.arguments)
        line("\t" + argument);
    line("}\n");
    line("domain = " + domain.target());
    line(fmt::format("runs = {}", runs));
    if (isRunning()) line(fmt::format("pid = {}", pid));
    // While the job runs again, this still tells how the run before ended.
    line(lastStatus ? endText(*lastStatus) : "last exit code = (never exited)");
    if (!listeners.empty()) {
        line("\n\tendpoints = {");
        for (const std::string& name : file.services)
            line(fmt::format("\t\"{}\" = {{\n\t\t\tactive = {}\n\t\t}}", name, isRunning() ? 1 : 0));
        line("}");
    }
    return text + "}\n";
}

} // namespace mac::launchd
