#pragma once

#include <Data/JsonForward.h>

#include <expected>
#include <string>
#include <utility>

namespace norvale {

/// The outcome of stopping or starting a job. Travels from the helper to the app.
struct LaunchdActionResult {
    enum class Kind {
        /// The job is now as wanted.
        done,
        /// It already was.
        unchanged,
        /// The loaded job belongs to someone else; nothing was done.
        notOurs,
        /// The job's label may not be touched; nothing was done.
        refused,
        failed,
    };

    Kind kind = Kind::unchanged;
    /// Why, for the last three kinds.
    std::string reason;

    static LaunchdActionResult done() { return {Kind::done, {}}; }
    static LaunchdActionResult unchanged() { return {Kind::unchanged, {}}; }
    static LaunchdActionResult notOurs(std::string reason) { return {Kind::notOurs, std::move(reason)}; }
    static LaunchdActionResult refused(std::string reason) { return {Kind::refused, std::move(reason)}; }
    static LaunchdActionResult failed(std::string reason) { return {Kind::failed, std::move(reason)}; }

    /// "done", "failed (still loaded)"
    std::string summary() const;

    bool operator==(const LaunchdActionResult&) const = default;

    mac::Json toJson() const;
    static std::expected<LaunchdActionResult, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
