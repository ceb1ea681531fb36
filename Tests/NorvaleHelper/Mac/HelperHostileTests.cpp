/*
 * Confronts the helper with broken, greedy and unentitled clients and checks both its answer and
 * what is left on the disk. Requests travel through the app by way of ask, some as raw payloads,
 * some from another account or another bundle. Where the helper has to outlast the ordeal,
 * expectAnswers pings it afterwards. The tests share one installed app and one disk, so they take
 * away again what they plant there.
 */
#include "HelperFixture.h"

#include <Files/AtomicWrite.h>
#include <Messages/CodeSignature.h>
#include <Messages/SigningKey.h>

#include <fstream>
#include <thread>
#include <unistd.h>

namespace norvale {
namespace {

// The second number in statm counts the pages held in memory: 10'000 pages of 4096 bytes are
// 40'960'000 bytes and give 40. The division drops the rest. Without such a process nothing can be
// read, and the result is 0.
long residentMegabytes(pid_t process) {
    std::ifstream sizes("/proc/" + std::to_string(process) + "/statm");
    long size = 0, resident = 0;
    sizes >> size >> resident;
    return resident * sysconf(_SC_PAGESIZE) / 1'000'000;
}

// An answer without lastResult yields an empty text and fails the check. Client threads below run
// this function as well.
void expectAnswers() { EXPECT_TRUE(ask({"ping"}).value("lastResult", "").starts_with("Helper replied: ")); }

TEST_F(Helper, SurvivesWhoeverBreaksTheRules) {
    // After a ping there is a process whose number can be noted. The end of the test compares it,
    // since a helper that crashed and was started anew would answer just as well.
    ask({"ping"});
    pid_t before = helperProcess();
    // This client has a thread of its own, so the others don't wait for it and are served while it
    // is still at work.
    std::thread deaf([] { EXPECT_EQ(ask({"break", "deaf"}), "deaf"); });
    for (const char* how : {"cut", "oversized", "nonsense"}) {
        EXPECT_EQ(ask({"break", how}), how);
        expectAnswers();
    }
    EXPECT_EQ(ask({"send", "format:disk:"})["failure"],
              "NSCocoaErrorDomain 4097: Couldn’t communicate with a helper application.");
    // A parser that calls itself for each bracket could run out of stack here. The empty payload
    // and the two bytes that aren't UTF-8 fail much earlier, yet all three must get the same
    // answer.
    const std::string nested(200'000, '[');
    for (const std::string& payload : {std::string(), std::string("\xff\xfe"), nested})
        EXPECT_EQ(ask({"send", std::string(HelperXPC::cleanSystemItems), "@" + fileWith(payload)})["error"],
                  "invalid request");
    // An empty object is valid JSON, so these requests are refused for what they lack and not for
    // their syntax.
    for (auto selector : {HelperXPC::trashItems, HelperXPC::putBackItems, HelperXPC::runMaintenance,
                          HelperXPC::stopServices, HelperXPC::emptyTrashItems})
        EXPECT_EQ(ask({"send", std::string(selector), "{}"})["error"], "invalid request");
    const std::string huge = "/Applications/Huge.app/Contents/Library/LaunchDaemons/job.plist";
    write(huge, "", person);
    // The file claims 2^40 bytes, about 1.1 million megabytes, but holds no data. A helper that
    // read it whole would run out of memory; the answer must be the one for a job without a label.
    fs::resize_file(huge, 1LL << 40);
    write("/Applications/Huge.app/Contents/Info.plist",
          "<plist><dict><key>CFBundleIdentifier</key><string>org.example</string></dict></plist>");
    EXPECT_EQ(ask<HelperServicesReply>("stop", HelperServicesRequest{{huge}}).results,
              std::vector{LaunchdActionResult::refused("no label")});
    fs::remove_all("/Applications/Huge.app");
    expectAnswers();
    deaf.join();
    EXPECT_EQ(helperProcess(), before);
}

TEST_F(Helper, ServesSeveralAndTakesLargeRequests) {
    SystemCleanRequest request;
    std::string missing = "/Library/Caches/";
    // Each name has 250 characters, below the usual limit of 255. The path comes to 16 + 4 * 251 =
    // 1020 characters, so 25'000 of them take at least 25'500'000 bytes.
    for (int depth = 0; depth < 4; ++depth)
        missing += std::string(250, 'x') + "/";
    for (int i = 0; i < 25'000; ++i)
        request.requests.push_back(
            {.url = missing + std::to_string(i), .root = "/Library/Caches", .mode = DeletionMode::remove});
    const std::string bytes = encodePayload(request);
    EXPECT_GT(bytes.size(), 25'000'000u) << "more than a hundred thousand items with ordinary names";
    std::vector<std::thread> clients;
    // These clients ping while the large request is made and sent, so it may not keep the helper
    // from answering others.
    for (int i = 0; i < 4; ++i)
        clients.emplace_back(expectAnswers);
    EXPECT_EQ(ask({"clean", "@" + fileWith(bytes), "counted"}), request.requests.size());
    for (auto& client : clients)
        client.join();
}

/// Short values take many times their size once they are read, and the helper then waits for weeks.
TEST_F(Helper, GivesMemoryBack) {
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
    GTEST_SKIP() << "sanitizers keep what was freed";
#endif
    std::string request = R"({"files":[")";
    for (int i = 0; i < 2'500'000; ++i)
        request += R"(",")";
    // The text becomes a list of 2'500'001 empty strings, at three bytes each about 7.5 megabytes.
    EXPECT_EQ(ask({"send", std::string(HelperXPC::stopServices), "@" + fileWith(request + "\"]}")})["error"],
              "invalid request");
    // Memory may go back a little after the answer, so the size is asked for repeatedly.
    EXPECT_TRUE(isSoon([] { return residentMegabytes(helperProcess()) < 50; }));
}

/// The helper knows the app by the signature of the very file that runs.
TEST_F(Helper, AdmitsOnlyTheAppAsItWasSigned) {
    const std::string copy = "/Applications/Copy.app", program = copy + "/Contents/MacOS/Norvale";
    struct Case {
        const char* what;
        std::function<void()> change;
        const char* answer;
    };
    // The exact copy comes first and shows that another place alone is no reason to be turned
    // away. The other cases differ from it by one change each.
    const Case cases[] = {
        {"an exact copy", [] {}, "admitted"},
        {"one byte changed", [&] { std::fstream(program, std::ios::in | std::ios::out).seekp(9) << 'x'; },
         "turned away"},
        {"signed again with another key",
         [&] { EXPECT_TRUE(mac::signProgram(program, mac::SigningKey::random(), "com.norvale.Norvale")); },
         "turned away"},
        {"without its signature", [&] { fs::resize_file(program, fs::file_size(program) - 1); }, "turned away"},
    };
    for (const Case& copied : cases) {
        // The copy must be gone before each round, because cp -R would put the app inside a folder
        // that exists.
        run("/bin/cp", {"-R", application, copy});
        copied.change();
        EXPECT_EQ(ask({"knock"}, copy), copied.answer) << copied.what;
        fs::remove_all(copy);
    }
}

/// Every account of the Mac may open the app.
TEST_F(Helper, ObeysOnlyAdministrators) {
    const std::string file = "/Library/LaunchDaemons/org.example.plist";
    write(file);
    // The typed ask speaks as the person, so this one passes the user itself and compares plain
    // JSON.
    auto answer = [](const char* action, const auto& request) {
        constexpr uid_t nobody = 65534;
        return ask({action, "@" + fileWith(encodePayload(request))}, application, nobody);
    };
    const HelperServicesReply refused{{LaunchdActionResult::refused("requires an administrator")}};
    EXPECT_EQ(answer("stop", HelperServicesRequest{{file}}), refused.toJson());
    EXPECT_EQ(answer("start", HelperServicesRequest{{file}}), refused.toJson());
    const HelperTrashRequest trash{.requests = {{.url = file, .root = "/Library/LaunchDaemons"}}};
    EXPECT_EQ(answer("trash", trash), DeletionReport::same(trash.requests, SkipReason::requiresAdmin, false).toJson());
    EXPECT_EQ(answer("put-back", HelperPutBackRequest{{{file, trashFolder + "/item"}}}),
              HelperPutBackReply{{"notAllowed"}}.toJson());
    EXPECT_TRUE(fs::exists(file));
    fs::remove(file);
}

/// The files beside the helper's program aren't signed, and administrators may exchange the whole app.
TEST_F(Helper, IsNotSteeredThroughTheFilesOfItsBundle) {
    const std::string contents = application + "/Contents/", elsewhere = "/private/var/root/elsewhere";
    const std::string jobFile = contents + "Library/LaunchDaemons/" + helperLabel + ".plist";
    const std::string job = mac::readFile(jobFile).value();
    write(contents + "Resources/en.lproj/InfoPlist.strings", "CFBundleDisplayName = \"../../.." + elsewhere + "\";");
    // The last closing tag belongs to the outermost dictionary, where launchd looks for the key.
    auto end = job.rfind("</dict>");
    write(jobFile,
          job.substr(0, end) + "<key>StandardOutPath</key><string>" + elsewhere + "</string>" + job.substr(end));

    run("/usr/libexec/mac/login-items", {"refuse", helperLabel});
    run("/usr/libexec/mac/login-items", {"allow", helperLabel});
    // With the old log gone, the ping found below can only have been written after the bundle was
    // changed.
    fs::remove("/Library/Logs/Norvale/helper.log");
    expectAnswers();
    EXPECT_TRUE(helperLog().contains("Helper: ping"));
    EXPECT_FALSE(fs::exists(elsewhere));
    fs::remove_all(contents + "Resources/en.lproj");
    // Later tests use the same app, so its job file gets back the text that was read at the start.
    write(jobFile, job);
}

} // namespace
} // namespace norvale
