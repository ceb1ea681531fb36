/*
 * Computes SHA-256 with one OpenSSL context that is set up once and reused for sequence after
 * sequence.
 */
#include "Sha256.h"

#include <new>
#include <openssl/evp.h>
#include <stdexcept>

namespace norvale {
namespace {

void check(int result) {
    // OpenSSL's digest calls return 1 for success.
    if (result != 1) throw std::runtime_error("SHA-256 is not available");
}

} // namespace

Sha256::Sha256() : context_(::EVP_MD_CTX_new(), &::EVP_MD_CTX_free) {
    if (!context_) throw std::bad_alloc();
    check(::EVP_DigestInit_ex(context_.get(), ::EVP_sha256(), nullptr));
}

void Sha256::add(std::span<const std::byte> bytes) {
    check(::EVP_DigestUpdate(context_.get(), bytes.data(), bytes.size()));
}

Sha256Digest Sha256::finish() {
    Sha256Digest digest;
    // A finished context takes no more data, so the restart has to follow before the next add().
    check(::EVP_DigestFinal_ex(context_.get(), digest.data(), nullptr));
    check(::EVP_DigestInit_ex(context_.get(), nullptr, nullptr)); // the same again: naming it would take a lock
    return digest;
}

} // namespace norvale
