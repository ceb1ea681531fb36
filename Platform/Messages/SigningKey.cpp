/*
 * Makes, stores and uses Ed25519 keys through OpenSSL. `kept` reads a PEM file; if that gives no
 * key, it writes a new one to a draft, links the draft into place and reads the file again. Copies
 * of a SigningKey share one OpenSSL key, which is freed with the last of them.
 */
#include "SigningKey.h"

#include <Files/ErrorCodes.h>
#include <Files/Path.h>

#include <fcntl.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <sys/stat.h>
#include <unistd.h>

namespace mac {
namespace {

const unsigned char* octets(std::string_view bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }

evp_pkey_st* readKey(const std::string& path) {
    std::unique_ptr<FILE, int (*)(FILE*)> file(std::fopen(path.c_str(), "re"), &std::fclose);
    return file ? PEM_read_PrivateKey(file.get(), nullptr, nullptr, nullptr) : nullptr;
}

bool writeKey(const std::string& path, evp_pkey_st* key) {
    // The mode is given at creation, so the key is at no moment readable for others. O_EXCL
    // refuses a draft that is already there.
    int descriptor = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (descriptor < 0) return false;
    std::unique_ptr<FILE, int (*)(FILE*)> file(fdopen(descriptor, "w"), &std::fclose);
    bool isWritten = PEM_write_PrivateKey(file.get(), key, nullptr, nullptr, 0, nullptr, nullptr) == 1;
    // Without fsync, a power cut leaves an empty file, and no key can be made any more.
    return isWritten && std::fflush(file.get()) == 0 && fsync(descriptor) == 0;
}

// Climbs only while a parent is missing. For "/a/b/c" with just "/a" there, the first mkdir fails
// with ENOENT, the call for "/a/b" makes that folder, and then "c" is made.
void makeFolders(const std::string& path) {
    if (path.size() <= 1 || mkdir(path.c_str(), 0700) == 0 || errno != ENOENT) return;
    makeFolders(parent(path));
    mkdir(path.c_str(), 0700);
}

} // namespace

SigningKey::SigningKey(evp_pkey_st* key) : key_(key, &EVP_PKEY_free) {}

SigningKey SigningKey::random() { return SigningKey(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519")); }

std::expected<SigningKey, std::string> SigningKey::kept(const std::string& path) {
    if (evp_pkey_st* key = readKey(path)) return SigningKey(key);
    makeFolders(parent(path));
    // Builds that run at the same time must end up with one key: the first link wins.
    SigningKey made = random();
    std::string draft = path + "." + std::to_string(getpid());
    if (writeKey(draft, made.key_.get())) link(draft.c_str(), path.c_str());
    // Taken before unlink, which may set an error of its own.
    int error = errorCode();
    unlink(draft.c_str());
    // Reads the file rather than returning `made`: if another process linked first, the link here
    // failed and the file holds the other key.
    if (evp_pkey_st* key = readKey(path)) return SigningKey(key);
    return std::unexpected(path + " holds no key and can't be made: " + errorText(error));
}

std::string SigningKey::publicKey() const {
    std::string bytes(32, '\0');
    size_t size = bytes.size();
    EVP_PKEY_get_raw_public_key(key_.get(), reinterpret_cast<unsigned char*>(bytes.data()), &size);
    return bytes;
}

// Ed25519 hashes by itself, so no digest is named, and the signature has 64 bytes. The result is
// empty when OpenSSL fails.
std::string SigningKey::sign(std::string_view bytes) const {
    std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> context(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
    std::string signature(64, '\0');
    size_t size = signature.size();
    if (EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, key_.get()) != 1 ||
        EVP_DigestSign(context.get(), reinterpret_cast<unsigned char*>(signature.data()), &size, octets(bytes),
                       bytes.size()) != 1)
        return {};
    return signature;
}

bool SigningKey::isSignedBy(std::string_view publicKey, std::string_view bytes, std::string_view signature) {
    SigningKey key(EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, octets(publicKey), publicKey.size()));
    if (!key.key_) return false;
    std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> context(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
    // OpenSSL may answer with a negative number for an error, so only 1 counts as a match.
    return EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, key.key_.get()) == 1 &&
           EVP_DigestVerify(context.get(), octets(signature), signature.size(), octets(bytes), bytes.size()) == 1;
}

} // namespace mac
