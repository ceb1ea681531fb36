/*
 * Runs the test app as a chosen user, reads its JSON answer and controls the helper process behind
 * it. `ask` passes its words through `runAs` and `run`, and `SetUp` uses it to have the helper
 * installed, allowed and answering before a test begins.
 */
#include "HelperFixture.h"

#include <Data/Uuid.h>
#include <Files/AtomicWrite.h>
#include <Services/Process.h>

#include <csignal>
#include <fstream>
#include <thread>
#include <unistd.h>

namespace norvale {

using namespace std::chrono_literals;

std::string run(const std::string& path, const std::vector<std::string>& arguments) {
    // Error output is joined in, so when `ask` can't decode the text, its failure message shows
    // that too.
    auto result = mac::runProgram(path, arguments, {.timeLimit = 60s, .joinsErrorToOutput = true});
    return result ? result->output : result.error();
}

std::string runAs(uid_t user, const std::vector<std::string>& words) {
    // setpriv changes the ids but not the environment, so env sets HOME; it is the same folder for
    // every `user`.
    std::vector<std::string> all{"--reuid", std::to_string(user), "--regid", "20", "--init-groups",
                                 "env",     "HOME=/Users/demo"};
    all.insert(all.end(), words.begin(), words.end());
    return run("/usr/bin/setpriv", all);
}

mac::Json ask(const std::vector<std::string>& words, const std::string& bundle, uid_t user) {
    std::vector<std::string> command{bundle + "/Contents/MacOS/Norvale"};
    command.insert(command.end(), words.begin(), words.end());
    auto output = runAs(user, command);
    auto json = mac::decode(output);
    EXPECT_TRUE(json) << output;
    return json ? std::move(*json) : mac::Json();
}

std::string fileWith(const std::string& bytes) {
    std::string file = "/private/tmp/" + mac::Uuid::random().text();
    std::ofstream(file) << bytes;
    return file;
}

void write(const fs::path& path, const std::string& text, uid_t owner) {
    fs::create_directories(path.parent_path());
    std::ofstream(path) << text;
    EXPECT_EQ(chown(path.c_str(), owner, owner == 0 ? 0 : 20), 0) << path;
}

std::string helperLog(const std::string& name) { return mac::readFile("/Library/Logs/Norvale/" + name).value_or(""); }

pid_t helperProcess() {
    for (pid_t pid : mac::ProcessList::allPIDs())
        if (mac::ProcessList::executablePath(pid).value_or("").contains("/MacOS/NorvaleHelper")) return pid;
    return 0;
}

void signalHelper(int signal) {
    pid_t helper = helperProcess();
    // Without a helper the pid is 0, and `kill` would then signal the test's own process group.
    ASSERT_GT(helper, 0);
    kill(helper, signal);
}

bool isSoon(const std::function<bool()>& isTrue) {
    // Waits about 200 × 50 ms = 10 s at most, plus the time of the checks. `isTrue` is asked once
    // more at the end, so it must bear being repeated after success.
    for (int i = 0; i < 200 && !isTrue(); ++i)
        std::this_thread::sleep_for(50ms);
    return isTrue();
}

void Helper::SetUp() {
    // A helper that is already installed is used again; only a missing one goes through
    // installation and approval.
    if (ask({"status", "0"})["status"] == "notInstalled") ASSERT_EQ(ask({"install"})["status"], "waitingForApproval");
    run("/usr/libexec/mac/login-items", {"allow", helperLabel});
    ASSERT_EQ(ask({"status", "0"})["status"], "enabled");
    // After a helper that ended badly, launchd takes its time to start the next one.
    auto isAnswering = [] { return ask({"ping"}).value("lastResult", "").starts_with("Helper replied: "); };
    ASSERT_TRUE(isAnswering() || isAnswering());
}

} // namespace norvale
