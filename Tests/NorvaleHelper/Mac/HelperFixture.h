#pragma once

#include <Data/Json.h>
#include <HelperProtocol/HelperPayloads.h>
#include <HelperProtocol/HelperXPC.h>
#include <SafeDelete/DeletionReport.h>

#include <filesystem>
#include <functional>
#include <gtest/gtest.h>
#include <string>
#include <sys/types.h>
#include <vector>

/// The tests run as user 0 and arrange the disk. The app that speaks to the helper runs as the person at the Mac.
namespace norvale {

namespace fs = std::filesystem;

inline constexpr uid_t person = 501;
inline const std::string application = "/Applications/Norvale.app";
inline const std::string helperLabel = "com.norvale.Norvale.helper";
inline const std::string trashFolder = "/Users/demo/.Trash";

std::string run(const std::string& path, const std::vector<std::string>& arguments);
std::string runAs(uid_t user, const std::vector<std::string>& words);

/// What the app prints; its words are those at the head of Tests/NorvaleHelper/App/main.cpp.
mac::Json ask(const std::vector<std::string>& words, const std::string& bundle = application, uid_t user = person);

/// The same with a request and its result as values.
template <class Result, class Request>
Result ask(const std::string& action, const Request& request, const std::string& more = "");
std::string fileWith(const std::string& bytes);

void write(const fs::path& path, const std::string& text = "x", uid_t owner = 0);
std::string helperLog(const std::string& name = "helper.log");
pid_t helperProcess();
void signalHelper(int signal);
bool isSoon(const std::function<bool()>& isTrue);

/// The helper is registered, allowed and answers.
class Helper : public testing::Test {
protected:
    void SetUp() override;
};

template <class Result, class Request>
Result ask(const std::string& action, const Request& request, const std::string& more) {
    std::vector<std::string> words{action, "@" + fileWith(encodePayload(request))};
    if (!more.empty()) words.push_back(more);
    auto result = mac::fromJson<Result>(ask(words));
    if (result) return std::move(*result);
    ADD_FAILURE() << result.error();
    return Result();
}

} // namespace norvale
