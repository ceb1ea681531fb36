#include "HelperJob.h"

#include <HelperProtocol/Log.h>

#include <algorithm>
#include <atomic>
#include <fmt/format.h>

namespace norvale {
namespace {

/// A hundred thousand items have some 800,000.
constexpr std::ptrdiff_t mostValues = 3'000'000;

} // namespace

struct HelperJob::State {
    std::string_view name;
    std::shared_ptr<HelperActivity> activity;
    mac::MessageReply reply;
    std::atomic<bool> hasEnded = false;
};

std::optional<HelperJob> HelperJob::begin(std::string_view name, std::shared_ptr<HelperActivity> activity,
                                          mac::MessageReply reply) {
    if (!activity->begin()) {
        Log::helper.info(fmt::format("{}: refused, helper is exiting for update", name));
        reply(HelperDataReply{.error = std::string(HelperActivity::restartingText)}.values());
        return std::nullopt;
    }
    return HelperJob(std::make_shared<State>(name, std::move(activity), std::move(reply)));
}

void HelperJob::answer(const HelperDataReply& reply) const {
    if (state_->hasEnded.exchange(true)) return;
    // The reply is counted before the job is not: a helper that waits to exit never sees a moment without either.
    state_->activity->beginReply();
    state_->activity->end();
    state_->reply(reply.values());
    state_->activity->endReply();
}

std::mutex& HelperJob::reading() {
    static std::mutex mutex;
    return mutex;
}

/// Counts what stands before a value. However short the values are in the text, each takes its room once it is read.
bool HelperJob::hasTooManyValues(std::string_view json) {
    return std::ranges::count_if(json, [](char sign) { return sign == ',' || sign == '[' || sign == '{'; }) >
           mostValues;
}

void HelperJob::refuse(const std::string& fault) const {
    std::string shown =
        state_->name == "System clean" ? fmt::format(" ({})", fault) : ""; // the others' lines are fixed
    Log::helper.error(fmt::format("{}: request could not be decoded{}", state_->name, shown));
    answer(HelperDataReply{.error = "invalid request"});
}

} // namespace norvale
