#pragma once

#include <LaunchdKit/LaunchdActionResult.h>
#include <SafeDelete/DeletionRequest.h>
#include <SafeDelete/PutBack.h>
#include <SafeDelete/RunningAppInfo.h>

#include <expected>
#include <optional>
#include <string>
#include <vector>

/// What the messages of HelperXPC carry as JSON. Keys are the names of the fields, and all are required.
namespace norvale {

struct SystemCleanRequest {
    std::vector<DeletionRequest> requests;
    bool dryRun = false;
    std::vector<RunningAppInfo> runningApps;

    bool operator==(const SystemCleanRequest&) const = default;
    mac::Json toJson() const;
    static std::expected<SystemCleanRequest, std::string> fromJson(const mac::Json& json);
};

/// An uninstalled app and its items, on their way to the user's Trash.
struct HelperTrashRequest {
    std::vector<DeletionRequest> requests;
    bool dryRun = false;
    std::vector<RunningAppInfo> runningApps;

    bool operator==(const HelperTrashRequest&) const = default;
    mac::Json toJson() const;
    static std::expected<HelperTrashRequest, std::string> fromJson(const mac::Json& json);
};

/// Items in the user's Trash.
struct HelperTrashEmptyRequest {
    std::vector<DeletionRequest> requests;
    bool dryRun = false;

    bool operator==(const HelperTrashEmptyRequest&) const = default;
    mac::Json toJson() const;
    static std::expected<HelperTrashEmptyRequest, std::string> fromJson(const mac::Json& json);
};

struct HelperPutBackRequest {
    std::vector<PutBackItem> items;

    bool operator==(const HelperPutBackRequest&) const = default;
    mac::Json toJson() const;
    static std::expected<HelperPutBackRequest, std::string> fromJson(const mac::Json& json);
};

/// One entry for each item: why it was not put back, or nothing.
struct HelperPutBackReply {
    std::vector<std::optional<std::string>> errors;

    bool operator==(const HelperPutBackReply&) const = default;
    mac::Json toJson() const;
    static std::expected<HelperPutBackReply, std::string> fromJson(const mac::Json& json);
};

/// Property lists of launchd's jobs.
struct HelperServicesRequest {
    std::vector<std::string> files;

    bool operator==(const HelperServicesRequest&) const = default;
    mac::Json toJson() const;
    static std::expected<HelperServicesRequest, std::string> fromJson(const mac::Json& json);
};

/// One result for each file.
struct HelperServicesReply {
    std::vector<LaunchdActionResult> results;

    bool operator==(const HelperServicesReply&) const = default;
    mac::Json toJson() const;
    static std::expected<HelperServicesReply, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
