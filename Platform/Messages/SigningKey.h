#pragma once

#include <expected>
#include <memory>
#include <string>
#include <string_view>

struct evp_pkey_st;

namespace mac {

/// The private key of those who build programs.
class SigningKey {
public:
    static SigningKey random();

    /// The key in a file, which is made, readable for its owner only, when there is none. An error is a sentence.
    static std::expected<SigningKey, std::string> kept(const std::string& path);

    std::string publicKey() const;
    std::string sign(std::string_view bytes) const;

    static bool isSignedBy(std::string_view publicKey, std::string_view bytes, std::string_view signature);

private:
    explicit SigningKey(evp_pkey_st* key);
    std::shared_ptr<evp_pkey_st> key_;
};

} // namespace mac
