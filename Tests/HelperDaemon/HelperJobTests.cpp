#include <CoreKit/LogRecorder.h>
#include <HelperDaemon/HelperJob.h>
#include <HelperProtocol/HelperPayloads.h>

#include <gtest/gtest.h>

using namespace norvale;

namespace {

/// What the helper answers to a request that it could read but for the values beside it; nothing when it reads it.
std::optional<std::string> refusal(int valuesBeside) {
    std::string json = R"({"files":[],"more":[0)";
    for (int i = 1; i < valuesBeside; ++i)
        json += ",0";
    std::optional<std::string> error;
    auto job = HelperJob::begin("Service stop", std::make_shared<HelperActivity>(),
                                [&](mac::MessageValues reply) { error = HelperDataReply::of(std::move(reply)).error; });
    EXPECT_EQ(job->request<HelperServicesRequest>({json + "]}"}).has_value(), !error);
    return error;
}

/// Each short value takes many times its size once it is read.
TEST(HelperJob, RefusesRequestsOfTooManyValues) {
    LogRecorder log;
    EXPECT_EQ(refusal(1'000'000), std::nullopt);
    EXPECT_EQ(refusal(3'000'000), "invalid request");
}

} // namespace
