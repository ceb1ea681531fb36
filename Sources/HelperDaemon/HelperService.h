#pragma once

#include "HelperRequestHandler.h"

#include <memory>
#include <mutex>
#include <vector>

namespace norvale {

/// Makes the handler of each new connection.
class HelperService {
public:
    explicit HelperService(HelperFacts facts) : facts_(std::move(facts)) {}

    std::shared_ptr<mac::MessageHandler> accept(const mac::Sender& caller);

    /// Cancels the cleans of all connections.
    void stopSystemCleans(std::string_view reason);

private:
    const HelperFacts facts_;
    std::mutex mutex_;
    std::vector<std::weak_ptr<HelperRequestHandler>> handlers_;
};

} // namespace norvale
