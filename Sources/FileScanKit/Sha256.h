#pragma once

#include "ContentHasher.h"

#include <cstddef>
#include <memory>
#include <span>

struct evp_md_ctx_st;

namespace norvale {

/// Digests one sequence of bytes after another.
class Sha256 {
public:
    Sha256();

    void add(std::span<const std::byte> bytes);
    /// The digest of what was added since the last call.
    Sha256Digest finish();

private:
    std::unique_ptr<evp_md_ctx_st, void (*)(evp_md_ctx_st*)> context_;
};

} // namespace norvale
