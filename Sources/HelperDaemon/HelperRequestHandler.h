#pragma once

#include "HelperJob.h"

#include <HelperProtocol/HelperPayloads.h>
#include <Tasks/Workers.h>

#include <atomic>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <string>

namespace norvale {

/// What every connection is told about the helper, and what it may ask of it.
struct HelperFacts {
    std::string version;
    std::string codeHash;
    std::shared_ptr<HelperActivity> activity;
    /// Whether another program, or none, now lies where the helper was started from.
    std::function<bool()> isReplaced;
    /// Ends the helper, which has no work and takes no more.
    std::function<void()> exitForUpdate;
};

/// Serves the messages of one connection for the user who opened it.
class HelperRequestHandler : public mac::MessageHandler, public std::enable_shared_from_this<HelperRequestHandler> {
public:
    HelperRequestHandler(HelperFacts facts, std::uint32_t clientUID) :
        facts_(std::move(facts)), clientUID_(clientUID) {}

    bool receive(const std::string& selector, mac::MessageValues values, mac::MessageReply reply) override;
    void connectionClosed() override { stopSystemClean("connection closed"); }

    /// Cancels the clean that runs and every later one.
    void stopSystemClean(std::string_view reason);

private:
    using Reply = mac::MessageReply;
    using Values = mac::MessageValues;

    void ping(const Values&, const Reply& reply);
    void identity(const Values&, const Reply& reply);
    void exitForUpdate(const Values&, const Reply& reply);
    void cancelSystemClean(const Values&, const Reply&);
    void cleanSystemItems(const Values& values, const Reply& reply);
    void emptyTrashItems(const Values& values, const Reply& reply);
    void trashItems(const Values& values, const Reply& reply);
    void putBackItems(const Values& values, const Reply& reply);
    void runMaintenance(const Values& values, const Reply& reply);
    void stopServices(const Values& values, const Reply& reply);
    void startServices(const Values& values, const Reply& reply);

    std::optional<HelperJob> begin(std::string_view name, const Reply& reply) {
        return HelperJob::begin(name, facts_.activity, reply);
    }
    enum class Order { any, oneByOne };
    /// Runs work beside the messages that follow.
    void runAside(Order order, std::function<void()> work);

    const HelperFacts facts_;
    const std::uint32_t clientUID_;

    std::mutex mutex_;
    std::condition_variable workEnded_;
    int workAside_ = 0;

    mac::SerialQueue oneByOne_;
    std::atomic<int> runningCleans_ = 0;
    std::atomic<bool> isCancelRequested_ = false;
};

} // namespace norvale
