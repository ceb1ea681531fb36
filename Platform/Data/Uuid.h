#pragma once

#include <compare>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace mac {

/// A universally unique identifier, written as "E621E1F8-C36C-495A-93FC-0C247A3E6E5F".
class Uuid {
public:
    /// The identifier of zeros; a new one comes from random().
    Uuid();
    static Uuid random();
    static std::optional<Uuid> parse(std::string_view text);

    const std::string& text() const { return text_; }
    auto operator<=>(const Uuid&) const = default;

private:
    std::string text_;
};

} // namespace mac

template <>
struct std::hash<mac::Uuid> {
    size_t operator()(const mac::Uuid& id) const { return std::hash<std::string>()(id.text()); }
};
