// The app of the helper's tests: does one thing with the helper and prints what came of it as JSON.
//   install, status, ping
//   clean REQUEST [WHEN], empty REQUEST, trash REQUEST, put-back REQUEST, stop REQUEST, start REQUEST,
//   maintain REQUEST         REQUEST is the request's JSON, or "@" and a file that holds it
//                            WHEN: cancelled "at-once", or when the removal is "running"; "counted": not
//                            cancelled, and answers only how many items were skipped
//   send SELECTOR BYTES      one raw message
//   agent-off LABEL, agent-on LABEL FILE    switches a launch agent of the person
//   uninstall APP…           with all that belongs to them
//   put-back-apps            the latest of these
//   clear-icons              the one maintenance task that needs no helper
//   knock                    only sees whether the helper admits this program
//   break HOW                opens a connection properly, then "cut": ends in the middle of a message, "oversized":
//                            announces a message of 4 GB, "nonsense": sends what is no message, "deaf": asks for much
//                            and reads nothing for a while

#include "UninstallSteps.h"

#include <CoreKit/Log.h>
#include <Files/AtomicWrite.h>
#include <HelperClient/HelperController.h>
#include <HelperClient/LaunchctlAgentSwitch.h>
#include <HelperProtocol/HelperPayloads.h>
#include <MaintenanceKit/IconCache.h>
#include <Messages/Handshake.h>
#include <Messages/ServiceSocket.h>

#include <cstdio>
#include <sys/socket.h>
#include <unistd.h>

using namespace norvale;

namespace {

std::vector<std::string> words;

std::string word(std::size_t index) {
    std::string text = index < words.size() ? words[index] : "";
    return text.starts_with('@') ? mac::readFile(text.substr(1)).value_or("") : text;
}

template <class Request>
Request request() {
    auto request = decodePayload<Request>(word(1));
    if (request) return std::move(*request);
    std::fprintf(stderr, "%s\n", request.error().c_str());
    std::exit(2);
}

mac::Json described(HelperController& helper) {
    return {{"status", mac::caseName(helper.status())},
            {"isReady", helper.isHelperReady()},
            {"isNotStarted", helper.isHelperNotStarted()},
            {"lastResult", helper.lastResult().value_or("")}};
}

bool isHelperRemoving() {
    auto log = mac::readFile("/Library/Logs/Norvale/helper.log");
    return log && log->ends_with("[delete] Delete start: items=1 dryRun=false\n");
}

mac::Task<mac::Json> clean(HelperController& helper) {
    auto what = request<SystemCleanRequest>();
    auto task = mac::start(helper.cleanSystemItems(what.requests, what.runningApps));
    const std::string when = word(2);
    while (when == "running" && !isHelperRemoving())
        co_await mac::sleepFor(std::chrono::milliseconds(5));
    if (when == "running" || when == "at-once") task.cancel();
    auto report = co_await task;
    if (when == "counted") co_return report.skippedCount();
    co_return report.toJson();
}

mac::Task<mac::Json> send(HelperController& helper) {
    auto signing = HelperIdentity::ownSigning();
    HelperAddress address{helper.helperIdentifier(),
                          HelperIdentity::requirement(helper.helperIdentifier(), signing->teamID)};
    mac::MessageValues values{word(2)};
    std::string selector = word(1);
    auto reply = co_await HelperCalls::callHelper(address, selector, std::move(values));
    if (!reply) co_return mac::Json{{"failure", reply.error().text}};
    auto answer = HelperDataReply::of(std::move(*reply));
    co_return mac::Json{{"data", answer.data.value_or("")}, {"error", answer.error.value_or("")}};
}

mac::Json knock(HelperController& helper) {
    mac::Channel channel(
        mac::connectToSocket(mac::ServiceAddress::system(helper.helperIdentifier()).socket, SOCK_STREAM));
    return channel.receive(1000) ? "admitted" : "turned away";
}

mac::Json breakRules(HelperController& helper) {
    const std::string how = word(1);
    auto requirement = HelperIdentity::requirement(helper.helperIdentifier(), HelperIdentity::ownSigning()->teamID);
    auto address = mac::ServiceAddress::system(helper.helperIdentifier());
    mac::Descriptor socket = mac::connectToSocket(address.socket, SOCK_STREAM);
    int raw = socket.get();
    mac::Channel channel(std::move(socket));
    if (mac::handshake::greet(channel, mac::CodeRequirement(requirement), true) != mac::handshake::Greeting::accepted)
        return "not accepted";

    auto sendRaw = [&](std::uint32_t length, std::string_view bytes) {
        ::send(raw, &length, sizeof(length), MSG_NOSIGNAL);
        ::send(raw, bytes.data(), bytes.size(), MSG_NOSIGNAL); // the helper may have hung up already
    };
    if (how == "cut") sendRaw(1000, "half of it");
    if (how == "oversized") sendRaw(UINT32_MAX, "and more");
    if (how == "nonsense") channel.send("nonsense");
    if (how == "deaf") {
        std::string request = encodePayload(HelperServicesRequest{std::vector<std::string>(20'000, "/tmp/x.plist")});
        mac::Message message{.id = 1, .selector = std::string(HelperXPC::stopServices), .values = {request}};
        channel.send(message.encode());
        sleep(2);
    }
    return how;
}

mac::Task<mac::Json> perform(HelperController& helper) {
    const std::string action = word(0);
    if (action == "install") {
        helper.install();
        co_return described(helper);
    }
    if (action == "status") {
        helper.refresh();
        helper.checkStart();
        co_await mac::sleepFor(std::chrono::milliseconds(words.size() > 1 ? std::stoi(words[1]) : 500));
        co_return described(helper);
    }
    if (action == "ping") {
        helper.ping();
        while (helper.isPinging())
            co_await mac::sleepFor(std::chrono::milliseconds(10));
        co_return described(helper);
    }
    if (action == "clean") co_return co_await clean(helper);
    if (action == "send") co_return co_await send(helper);
    if (action == "agent-off") co_return mac::toJson(co_await LaunchctlAgentSwitch().disableAgent(word(1)));
    if (action == "agent-on") co_return mac::toJson(co_await LaunchctlAgentSwitch().enableAgent(word(1), word(2)));
    if (action == "clear-icons") {
        auto report = co_await IconCache::clear();
        co_return report.toJson();
    }
    if (action == "uninstall") co_return co_await UninstallSteps::uninstall(helper, {words.begin() + 1, words.end()});
    if (action == "put-back-apps") co_return co_await UninstallSteps::putBack(helper);
    if (action == "knock") co_return knock(helper);
    if (action == "break") co_return breakRules(helper);
    if (action == "maintain") {
        auto report = co_await helper.runMaintenance(request<MaintenanceRequest>());
        co_return report.toJson();
    }
    if (action == "empty") {
        auto report = co_await helper.emptyTrashItems(request<HelperTrashEmptyRequest>().requests);
        co_return report.toJson();
    }
    auto operations = helper.makeOperations();
    if (action == "trash") {
        auto what = request<HelperTrashRequest>();
        auto report = co_await operations->trashItems(what.requests, what.dryRun, what.runningApps);
        co_return report.toJson();
    }
    if (action == "put-back") {
        HelperPutBackReply reply{co_await operations->putBack(request<HelperPutBackRequest>().items)};
        co_return reply.toJson();
    }
    auto files = request<HelperServicesRequest>().files;
    HelperServicesReply reply;
    if (action == "stop") reply.results = co_await operations->stopServices(files);
    if (action == "start") reply.results = co_await operations->startServices(files);
    co_return reply.toJson();
}

} // namespace

int main(int count, char** values) {
    words.assign(values + 1, values + count);
    HelperController helper;
    mac::Json answer = mac::runToEnd(perform(helper));
    std::puts(mac::encodeCompact(answer).c_str());
    std::fflush(stdout);
    std::_Exit(0);
}
