#pragma once

#include <Data/Json.h>
#include <Messages/Message.h>

#include <optional>
#include <string>
#include <string_view>

namespace norvale {

/// The messages that the app sends to its privileged helper. The helper never calls the app.
///
/// A message that carries work has its request as JSON and is answered with JSON or a text that says why not.
namespace HelperXPC {

using Selector = std::string_view;

/// Answers the helper's user id, its process id and its version.
inline constexpr Selector ping = "pingWithReply:";
/// Answers the helper's code hash.
inline constexpr Selector identity = "identityWithReply:";
/// Answers `yes` when the helper is busy, or when its program wasn't replaced. Otherwise it exits, and the connection
/// breaks.
inline constexpr Selector exitForUpdate = "exitForUpdateWithReply:";
/// SystemCleanRequest → DeletionReport
inline constexpr Selector cleanSystemItems = "cleanSystemItems:reply:";
/// No reply. Cancels the clean of this connection, the running one or the next.
inline constexpr Selector cancelSystemClean = "cancelSystemClean";
/// HelperTrashRequest → DeletionReport
inline constexpr Selector trashItems = "trashItems:reply:";
/// HelperPutBackRequest → HelperPutBackReply
inline constexpr Selector putBackItems = "putBackItems:reply:";
/// MaintenanceRequest → MaintenanceReport
inline constexpr Selector runMaintenance = "runMaintenance:reply:";
/// HelperServicesRequest → HelperServicesReply
inline constexpr Selector stopServices = "stopServices:reply:";
inline constexpr Selector startServices = "startServices:reply:";
/// HelperTrashEmptyRequest → DeletionReport
inline constexpr Selector emptyTrashItems = "emptyTrashItems:reply:";

inline constexpr std::string_view yes = "YES", no = "NO";

} // namespace HelperXPC

/// The answer to a message that carries work.
struct HelperDataReply {
    std::optional<std::string> data;
    std::optional<std::string> error;

    mac::MessageValues values() const { return {data, error}; }
    static HelperDataReply of(mac::MessageValues values) {
        values.resize(2);
        return {std::move(values[0]), std::move(values[1])};
    }
};

/// Reads the JSON of a request or reply. The error says what is wrong with it.
template <class T>
std::expected<T, std::string> decodePayload(std::string_view bytes) {
    auto json = mac::decode(bytes);
    if (!json) return std::unexpected(json.error());
    return mac::fromJson<T>(*json);
}

template <class T>
std::string encodePayload(const T& value) {
    return mac::encodeCompact(mac::toJson(value));
}

} // namespace norvale
