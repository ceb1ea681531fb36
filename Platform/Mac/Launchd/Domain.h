#pragma once

#include <charconv>
#include <optional>
#include <string>
#include <string_view>
#include <sys/types.h>

namespace mac::launchd {

/// Where a job lives: "system", "gui/501" (a person's session) or "user/501" (a person, logged in or not).
struct Domain {
    enum class Kind { system, gui, user };
    Kind kind = Kind::system;
    uid_t user = 0;

    auto operator<=>(const Domain&) const = default;

    std::string target() const {
        if (kind == Kind::system) return "system";
        return (kind == Kind::gui ? "gui/" : "user/") + std::to_string(user);
    }

    /// As launchctl's own sentences name it: "system", "user gui: 501".
    std::string description() const {
        if (kind == Kind::system) return "system";
        return (kind == Kind::gui ? "user gui: " : "uid: ") + std::to_string(user);
    }
};

/// "gui/501/com.example.agent", or a domain alone, without a label.
struct Target {
    Domain domain;
    std::string label;

    static std::optional<Target> parse(std::string_view text) {
        auto next = [&text] {
            size_t end = std::min(text.find('/'), text.size());
            std::string_view piece = text.substr(0, end);
            text.remove_prefix(std::min(end + 1, text.size()));
            return piece;
        };
        Target target;
        std::string_view kind = next();
        if (kind == "gui" || kind == "user") {
            target.domain.kind = kind == "gui" ? Domain::Kind::gui : Domain::Kind::user;
            std::string_view user = next();
            auto [end, error] = std::from_chars(user.begin(), user.end(), target.domain.user);
            if (error != std::errc() || end != user.end()) return std::nullopt;
        } else if (kind != "system") {
            return std::nullopt;
        }
        target.label = text;
        return target;
    }
};

} // namespace mac::launchd
