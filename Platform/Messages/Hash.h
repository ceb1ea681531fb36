#pragma once

#include <memory>
#include <string>
#include <string_view>

struct evp_md_ctx_st;

namespace mac {

/// The SHA-256 of bytes that come piece by piece.
class RunningHash {
public:
    RunningHash();
    void add(std::string_view bytes);
    /// 64 hexadecimal digits.
    std::string finish();

private:
    std::unique_ptr<evp_md_ctx_st, void (*)(evp_md_ctx_st*)> context_;
};

std::string hashOf(std::string_view bytes);

/// Two digits for each byte.
std::string hexadecimal(std::string_view bytes);

} // namespace mac
