#include "HelperPayloads.h"

#include <Data/FileURL.h>
#include <Data/Json.h>

namespace norvale {
namespace {

template <class Request>
std::expected<Request, std::string> readWithApps(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(Request{.requests = fields.required<std::vector<DeletionRequest>>("requests"),
                                 .dryRun = fields.required<bool>("dryRun"),
                                 .runningApps = fields.required<std::vector<RunningAppInfo>>("runningApps")});
}

template <class Request>
mac::Json writeWithApps(const Request& request) {
    return {{"requests", mac::toJson(request.requests)},
            {"dryRun", request.dryRun},
            {"runningApps", mac::toJson(request.runningApps)}};
}

} // namespace

mac::Json SystemCleanRequest::toJson() const { return writeWithApps(*this); }
std::expected<SystemCleanRequest, std::string> SystemCleanRequest::fromJson(const mac::Json& json) {
    return readWithApps<SystemCleanRequest>(json);
}

mac::Json HelperTrashRequest::toJson() const { return writeWithApps(*this); }
std::expected<HelperTrashRequest, std::string> HelperTrashRequest::fromJson(const mac::Json& json) {
    return readWithApps<HelperTrashRequest>(json);
}

mac::Json HelperTrashEmptyRequest::toJson() const { return {{"requests", mac::toJson(requests)}, {"dryRun", dryRun}}; }
std::expected<HelperTrashEmptyRequest, std::string> HelperTrashEmptyRequest::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(HelperTrashEmptyRequest{.requests = fields.required<std::vector<DeletionRequest>>("requests"),
                                                 .dryRun = fields.required<bool>("dryRun")});
}

mac::Json HelperPutBackRequest::toJson() const { return {{"items", mac::toJson(items)}}; }
std::expected<HelperPutBackRequest, std::string> HelperPutBackRequest::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(HelperPutBackRequest{fields.required<std::vector<PutBackItem>>("items")});
}

mac::Json HelperPutBackReply::toJson() const {
    mac::Json list = mac::Json::array();
    for (const auto& error : errors)
        list.push_back(error ? mac::Json(*error) : mac::Json());
    return {{"errors", std::move(list)}};
}

std::expected<HelperPutBackReply, std::string> HelperPutBackReply::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    HelperPutBackReply reply;
    for (const mac::Json& entry : fields.required<std::vector<mac::Json>>("errors")) {
        if (!entry.is_null() && !entry.is_string()) fields.fail("errors: neither a text nor null");
        reply.errors.push_back(entry.is_string() ? std::optional(entry.get<std::string>()) : std::nullopt);
    }
    return fields.result(std::move(reply));
}

mac::Json HelperServicesRequest::toJson() const {
    mac::Json list = mac::Json::array();
    for (const std::string& file : files)
        list.push_back(mac::fileURL(file));
    return {{"files", std::move(list)}};
}

std::expected<HelperServicesRequest, std::string> HelperServicesRequest::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    HelperServicesRequest request;
    for (const std::string& url : fields.required<std::vector<std::string>>("files")) {
        auto path = mac::pathFromURL(url);
        if (!path) fields.fail("files: \"" + url + "\" is no file");
        request.files.push_back(path.value_or(""));
    }
    return fields.result(std::move(request));
}

mac::Json HelperServicesReply::toJson() const { return {{"results", mac::toJson(results)}}; }
std::expected<HelperServicesReply, std::string> HelperServicesReply::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(HelperServicesReply{fields.required<std::vector<LaunchdActionResult>>("results")});
}

} // namespace norvale
