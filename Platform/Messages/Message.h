#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace mac {

/// What a message or a reply carries: texts or bytes, each possibly absent. Numbers travel as decimal texts.
using MessageValues = std::vector<std::optional<std::string>>;

/// One message or reply on its way.
struct Message {
    enum class Kind : std::uint8_t { request, reply };

    Kind kind = Kind::request;
    /// Joins a reply to its request; 0 for a request that wants none.
    std::uint64_t id = 0;
    /// The name of what is asked for; empty in a reply.
    std::string selector;
    MessageValues values;

    std::string encode() const;
    /// Nothing when the bytes are no message.
    static std::optional<Message> decode(std::string_view bytes);
};

} // namespace mac
