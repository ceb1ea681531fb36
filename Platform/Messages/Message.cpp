/*
 * Turns a message into bytes and back. The layout is the kind, the id, the selector, the number of
 * values and then the values, each text preceded by its length; numbers are in the machine's own
 * byte order, so both sides must share it. `decode` reads in the order in which `encode` writes,
 * and `Reader` remembers a shortage so that it can be checked once, at the end.
 */
#include "Message.h"

#include <cstring>

namespace mac {
namespace {

// Stands in place of a length, which keeps an absent value apart from an empty one with length 0.
constexpr std::uint32_t absent = UINT32_MAX;
constexpr std::uint32_t mostValues = 16;

template <class Number>
void put(std::string& bytes, Number number) {
    bytes.append(reinterpret_cast<const char*>(&number), sizeof(number));
}

void putText(std::string& bytes, std::string_view text) {
    put(bytes, static_cast<std::uint32_t>(text.size()));
    bytes += text;
}

class Reader {
public:
    explicit Reader(std::string_view bytes) : rest_(bytes) {}

    template <class Number>
    Number number() {
        Number number{};
        auto bytes = take(sizeof(number));
        if (bytes.size() == sizeof(number)) std::memcpy(&number, bytes.data(), sizeof(number));
        return number;
    }
    std::optional<std::string> text() {
        auto length = number<std::uint32_t>();
        if (length == absent) return std::nullopt;
        return std::string(take(length));
    }
    bool isWhole() const { return !isBroken_ && rest_.empty(); }

private:
    std::string_view take(size_t count) {
        if (count > rest_.size()) {
            // Emptying the rest makes later numbers read as 0 and texts as empty, so reading can
            // go on without touching bytes outside the input.
            isBroken_ = true;
            rest_ = {};
        }
        auto taken = rest_.substr(0, count);
        rest_.remove_prefix(taken.size());
        return taken;
    }

    std::string_view rest_;
    bool isBroken_ = false;
};

} // namespace

std::string Message::encode() const {
    std::string bytes;
    put(bytes, kind);
    put(bytes, id);
    putText(bytes, selector);
    put(bytes, static_cast<std::uint32_t>(values.size()));
    for (const auto& value : values) {
        if (value)
            putText(bytes, *value);
        else
            put(bytes, absent);
    }
    return bytes;
}

std::optional<Message> Message::decode(std::string_view bytes) {
    Reader reader(bytes);
    Message message;
    message.kind = reader.number<Kind>();
    message.id = reader.number<std::uint64_t>();
    message.selector = reader.text().value_or("");
    auto count = reader.number<std::uint32_t>();
    // The count is checked before the loop, which would otherwise run up to four billion times on
    // a false number.
    if (message.kind > Kind::reply || count > mostValues) return std::nullopt;
    for (std::uint32_t i = 0; i < count; ++i)
        message.values.push_back(reader.text());
    if (!reader.isWhole()) return std::nullopt;
    return message;
}

} // namespace mac
