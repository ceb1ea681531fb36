/*
 * Makes failed results and turns results into journal text and JSON. `kind` decides which other
 * fields count: `reason` for a skipped item, `code` and `message` for a failed one. The rest keep
 * their defaults and aren't written.
 */
#include "DeletionResult.h"

#include <Data/Json.h>
#include <Files/ErrorCodes.h>

namespace norvale {

DeletionResult DeletionResult::failure(std::int32_t code, std::string message) {
    DeletionResult result = failed;
    result.code = code;
    result.message = std::move(message);
    return result;
}

DeletionResult DeletionResult::failure(std::int32_t code) { return failure(code, mac::errorText(code)); }

std::string DeletionResult::journalWord() const {
    switch (kind) {
    case deleted: return "DELETED";
    case trashed: return "TRASHED";
    case wouldDelete: return "WOULD-DELETE";
    case skipped: return "SKIPPED (" + reason.journalText() + ")";
    case failed: return "FAILED (" + std::to_string(code) + " " + message + ")";
    }
    // Reached only by a value outside the enumeration, as the cases above all return.
    return "";
}

mac::Json DeletionResult::toJson() const {
    auto payload = mac::Json::object();
    if (kind == skipped) payload = {{"_0", reason.toJson()}};
    if (kind == failed) payload = {{"code", code}, {"message", message}};
    return mac::makeCase(mac::caseName(kind), payload);
}

std::expected<DeletionResult, std::string> DeletionResult::fromJson(const mac::Json& json) {
    auto found = mac::readCase<Kind>(json);
    if (!found) return std::unexpected(found.error());
    // The lookup isn't checked, so it relies on readCase having accepted only names that belong to
    // Kind. The payload is then read by the same rule as in toJson.
    DeletionResult result = *mac::caseNamed<Kind>(found->name);
    mac::JsonFields payload(found->payload);
    if (result.kind == skipped) result.reason = payload.required<SkipReason>("_0");
    if (result.kind == failed) {
        result.code = payload.required<std::int32_t>("code");
        result.message = payload.required<std::string>("message");
    }
    return payload.result(result);
}

} // namespace norvale
