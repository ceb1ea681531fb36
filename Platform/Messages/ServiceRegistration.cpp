/*
 * Turns each call into one request to launchd over a Unix socket: a verb and a file go out as
 * JSON; a status, an output and an error come back. Queries read a case of the enum from the
 * output, while changes turn the status into success or an error. Each request opens its own
 * connection, and no answer is kept.
 */
#include "ServiceRegistration.h"

#include "ServiceSocket.h"

#include <Data/Json.h>

#include <sys/socket.h>

namespace mac {
namespace {

struct Answer {
    int status = 0;
    std::string output, error;
};

/// launchd finds out by itself which app asks.
std::optional<Answer> askLaunchd(std::string_view verb, const std::string& file) {
    Descriptor connection = connectToSocket("/private/var/run/launchd", SOCK_SEQPACKET);
    if (!connection.isOpen()) return std::nullopt;
    std::string bytes = encodeCompact({{"arguments", {verb, file}}});
    if (send(connection.get(), bytes.data(), bytes.size(), MSG_NOSIGNAL) < 0) return std::nullopt;
    // A packet socket keeps the bounds of messages, so a single recv takes the whole answer, as
    // long as it fits into these 65,536 bytes.
    bytes.assign(64 * 1024, '\0');
    ssize_t size = recv(connection.get(), bytes.data(), bytes.size(), 0);
    if (size <= 0) return std::nullopt;
    auto json = decode(std::string_view(bytes).substr(0, static_cast<size_t>(size)));
    if (!json) return std::nullopt;
    JsonFields fields(*json);
    Answer answer{fields.required<int>("status"), fields.required<std::string>("output"),
                  fields.required<std::string>("error")};
    return fields.result(true) ? std::optional(std::move(answer)) : std::nullopt;
}

std::expected<void, MessageError> change(std::string_view verb, const std::string& file) {
    auto answer = askLaunchd(verb, file);
    if (answer && answer->status == 0) return {};
    // A status of 3 from launchd becomes code 3 with its error text. Without a readable answer the
    // code is 1 and the text is fixed.
    return std::unexpected(MessageError{.domain = "SMAppServiceErrorDomain",
                                        .code = answer ? answer->status : 1,
                                        .description = answer ? answer->error : "Operation not permitted"});
}

ServiceRegistration::Status askStatus(std::string_view verb, const std::string& file) {
    using Status = ServiceRegistration::Status;
    auto answer = askLaunchd(verb, file);
    // No answer, a failed request and an output that names no case all come out as unknown.
    if (!answer || answer->status != 0) return Status::unknown;
    return caseNamed<Status>(answer->output).value_or(Status::unknown);
}

} // namespace

ServiceRegistration::Status ServiceRegistration::status() const { return askStatus("status", propertyList_); }

ServiceRegistration::Status ServiceRegistration::statusOfJobFile(const std::string& path) {
    return askStatus("file-status", path);
}

std::expected<void, MessageError> ServiceRegistration::registerService() const {
    return change("register", propertyList_);
}

std::expected<void, MessageError> ServiceRegistration::unregisterService() const {
    return change("unregister", propertyList_);
}

} // namespace mac
