#include <Data/Uuid.h>

#include <cctype>
#include <random>

namespace mac {

namespace {

constexpr std::string_view shape = "00000000-0000-0000-0000-000000000000";

} // namespace

Uuid::Uuid() : text_(shape) {}

Uuid Uuid::random() {
    thread_local std::random_device device;
    std::uniform_int_distribution<size_t> digit(0, 15);
    Uuid id;
    for (char& character : id.text_)
        if (character != '-') character = "0123456789ABCDEF"[digit(device)];
    // The version (4, random) and the variant stand at fixed places.
    id.text_[14] = '4';
    id.text_[19] = "89AB"[digit(device) % 4];
    return id;
}

std::optional<Uuid> Uuid::parse(std::string_view text) {
    if (text.size() != shape.size()) return std::nullopt;
    Uuid id;
    for (size_t index = 0; index < shape.size(); ++index) {
        const auto character = static_cast<unsigned char>(text[index]);
        if (shape[index] == '-' ? character != '-' : !std::isxdigit(character)) return std::nullopt;
        id.text_[index] = static_cast<char>(std::toupper(character));
    }
    return id;
}

} // namespace mac
