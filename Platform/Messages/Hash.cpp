/*
 * Computes SHA-256 with OpenSSL, in one go or piece by piece, and writes bytes as lowercase
 * hexadecimal digits.
 */
#include "Hash.h"

#include <array>
#include <openssl/evp.h>

namespace mac {

RunningHash::RunningHash() : context_(EVP_MD_CTX_new(), &EVP_MD_CTX_free) {
    EVP_DigestInit_ex(context_.get(), EVP_sha256(), nullptr);
}

void RunningHash::add(std::string_view bytes) { EVP_DigestUpdate(context_.get(), bytes.data(), bytes.size()); }

std::string RunningHash::finish() {
    std::array<unsigned char, 32> digest;
    EVP_DigestFinal_ex(context_.get(), digest.data(), nullptr);
    return hexadecimal({reinterpret_cast<const char*>(digest.data()), digest.size()});
}

std::string hashOf(std::string_view bytes) {
    RunningHash hash;
    hash.add(bytes);
    return hash.finish();
}

std::string hexadecimal(std::string_view bytes) {
    constexpr std::string_view digits = "0123456789abcdef";
    std::string text;
    // As unsigned char, a byte above 127 can't become a negative index. The byte 175 gives 10 and
    // 15, written as "af".
    for (unsigned char byte : bytes)
        text += {digits[byte >> 4], digits[byte & 15]};
    return text;
}

} // namespace mac
