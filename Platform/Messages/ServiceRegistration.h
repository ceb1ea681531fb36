#pragma once

#include <expected>
#include <string>

#include "MessageConnection.h"

namespace mac {

/// A service that the app brings along in "Contents/Library/LaunchDaemons" and that launchd runs for it, once the user
/// allows it. The calls ask launchd each time.
class ServiceRegistration {
public:
    enum class Status { notRegistered, enabled, requiresApproval, notFound, unknown };

    /// `propertyList` is the name of the service's file in that folder.
    explicit ServiceRegistration(std::string propertyList) : propertyList_(std::move(propertyList)) {}

    Status status() const;
    std::expected<void, MessageError> registerService() const;
    std::expected<void, MessageError> unregisterService() const;

    /// What the user allows of a job whose file lies in one of launchd's own folders.
    static Status statusOfJobFile(const std::string& path);

private:
    std::string propertyList_;
};

} // namespace mac
