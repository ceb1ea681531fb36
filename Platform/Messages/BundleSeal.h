#pragma once

#include <expected>
#include <string>
#include <string_view>

namespace mac {

class SigningKey;

/// Keeps a bundle as its maker built it: "Contents/_CodeSignature/CodeResources" lists everything in it, with the hash
/// of each file, and is signed. An error is a sentence.
std::expected<void, std::string> sealBundle(const std::string& bundle, const SigningKey& key);

/// Whether the owner of this public key sealed the bundle, and nothing in it was changed, added or taken away since.
std::expected<void, std::string> checkSeal(const std::string& bundle, std::string_view publicKey);

} // namespace mac
