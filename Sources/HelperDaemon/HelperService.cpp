#include "HelperService.h"

#include <HelperProtocol/Log.h>

#include <fmt/format.h>

namespace norvale {

std::shared_ptr<mac::MessageHandler> HelperService::accept(const mac::Sender& caller) {
    auto handler = std::make_shared<HelperRequestHandler>(facts_, caller.user);
    {
        std::lock_guard lock(mutex_);
        std::erase_if(handlers_, [](const auto& older) { return older.expired(); });
        handlers_.push_back(handler);
    }
    Log::helper.info(fmt::format("Helper: app connected pid={} uid={}", caller.process, caller.user));
    return handler;
}

void HelperService::stopSystemCleans(std::string_view reason) {
    std::unique_lock lock(mutex_);
    auto handlers = handlers_;
    lock.unlock();
    for (const auto& handler : handlers)
        if (auto open = handler.lock()) open->stopSystemClean(reason);
}

} // namespace norvale
