/*
 * Writes a signature to the end of a program's file, reads it back and judges whether a program
 * meets a requirement. `signProgram` hashes the content and appends a seal; `readSeal` finds that
 * seal by working backwards from the end, and `readDescription` turns it into a `CodeSignature`
 * without proving anything. `verified` adds the proof by checking the signature and hashing the
 * content again. `CodeRequirement` builds on both: it compares the claims first and then has the
 * file verified, with the running program's own key as the measure.
 */
#include "CodeSignature.h"

#include "Hash.h"
#include "SigningKey.h"

#include <Data/Json.h>
#include <Files/Descriptor.h>
#include <Files/ErrorCodes.h>
#include <Services/Bundle.h>

#include <charconv>
#include <cstring>
#include <fcntl.h>
#include <sys/stat.h>

/// A signed file ends in: the description as JSON, its signature, the description's length, the mark.
/// The description holds the hash of everything before it.
namespace mac {
namespace {

constexpr std::string_view mark = "\nCodeSignature1\n";
constexpr size_t signatureSize = 64;
// 64 + 4 + 16 = 84 bytes of fixed size, so they can be read first; the length among them tells
// where the description starts.
constexpr size_t endSize = signatureSize + sizeof(std::uint32_t) + mark.size();
constexpr std::uint32_t longestDescription = 64 * 1024;

/// The first ten digits of the key's hash in base 32.
std::string teamOf(std::string_view key) {
    constexpr std::string_view digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZ234567";
    // 13 hexadecimal digits are 52 bits; dropping two leaves 50, ten groups of five. A hash that
    // starts with 08 has 00001 as its first group, so the team starts with B.
    auto bits = std::stoull(hashOf(key).substr(0, 13), nullptr, 16) >> 2;
    std::string team;
    for (int shift = 45; shift >= 0; shift -= 5)
        team += digits[(bits >> shift) & 31];
    return team;
}

// Gives all `size` bytes or nothing: a file that ends early counts as a failure. `pread` leaves
// the file's position alone, so callers that share the descriptor don't disturb each other.
std::optional<std::string> readAt(int file, off_t offset, size_t size) {
    std::string bytes(size, '\0');
    for (size_t done = 0; done < size;) {
        ssize_t count = pread(file, bytes.data() + done, size - done, offset + static_cast<off_t>(done));
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) return std::nullopt;
        done += static_cast<size_t>(count);
    }
    return bytes;
}

std::optional<std::string> contentHash(int file, off_t size) {
    constexpr off_t piece = 1 << 20;
    RunningHash hash;
    for (off_t offset = 0; offset < size; offset += piece) {
        auto bytes = readAt(file, offset, static_cast<size_t>(std::min(piece, size - offset)));
        if (!bytes) return std::nullopt;
        hash.add(*bytes);
    }
    return hash.finish();
}

struct Seal {
    std::string description;
    std::string signature;
    /// Of what was signed: everything before the description.
    off_t contentSize = 0;
};

off_t sizeOf(int file) {
    struct stat status;
    // Anything but a regular file counts as empty, so `readSeal` turns it away before reading.
    return fstat(file, &status) == 0 && S_ISREG(status.st_mode) ? status.st_size : 0;
}

std::optional<Seal> readSeal(int file) {
    off_t size = sizeOf(file) - static_cast<off_t>(endSize);
    if (size <= 0) return std::nullopt;
    auto end = readAt(file, size, endSize);
    if (!end || !end->ends_with(mark)) return std::nullopt;
    std::uint32_t length;
    std::memcpy(&length, end->data() + signatureSize, sizeof(length));
    // In a file of 1000 bytes with a description of 300, `size` is 916 here and the description
    // starts at 616, which is also the size of the content. A length above `size` would put that
    // start before the file's beginning.
    if (length > longestDescription || length > size) return std::nullopt;
    auto description = readAt(file, size - length, length);
    if (!description) return std::nullopt;
    return Seal{std::move(*description), end->substr(0, signatureSize), size - length};
}

std::optional<std::string> fromHexadecimal(std::string_view text) {
    std::string bytes;
    for (size_t i = 0; i + 1 < text.size(); i += 2) {
        unsigned value = 0;
        auto [end, error] = std::from_chars(text.data() + i, text.data() + i + 2, value, 16);
        // Both digits must be used up: of "4g" only the 4 would be read, and that is refused.
        if (error != std::errc() || end != text.data() + i + 2) return std::nullopt;
        bytes += static_cast<char>(value);
    }
    return bytes;
}

struct Description {
    CodeSignature signature;
    off_t contentSize = 0;
    std::string contentHash;
};

std::optional<Description> readDescription(const std::string& bytes) {
    auto json = decode(bytes);
    if (!json) return std::nullopt;
    JsonFields fields(*json);
    Description description{.signature = {.identifier = fields.required<std::string>("identifier"),
                                          .certificate = fields.required<std::string>("certificate"),
                                          .applicationGroups = fields.required<std::vector<std::string>>("groups")},
                            .contentSize = fields.required<off_t>("size"),
                            .contentHash = fields.required<std::string>("content")};
    auto key = fromHexadecimal(fields.required<std::string>("key"));
    if (!key || !fields.result(true)) return std::nullopt;
    description.signature.key = *key;
    description.signature.teamID = teamOf(*key);
    // The description holds the content's hash, so its own hash changes with the content, and the
    // program needn't be read for it.
    description.signature.codeHash = hashOf(bytes).substr(0, 40);
    return description;
}

std::optional<Description> readDescription(int file) {
    auto seal = readSeal(file);
    return seal ? readDescription(seal->description) : std::nullopt;
}

} // namespace

std::optional<CodeSignature> CodeSignature::read(const std::string& path) {
    struct stat status;
    bool isBundle = stat(path.c_str(), &status) == 0 && S_ISDIR(status.st_mode);
    auto program = isBundle ? Bundle(path).executablePath() : path;
    if (!program) return std::nullopt;
    // Without O_NONBLOCK, opening a named pipe would wait for a writer.
    Descriptor file(open(program->c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK));
    if (auto description = readDescription(file.get())) return std::move(description->signature);
    return std::nullopt;
}

std::optional<CodeSignature> CodeSignature::verified(int file) {
    auto seal = readSeal(file);
    if (!seal) return std::nullopt;
    auto description = readDescription(seal->description);
    // The cheap comparisons come first and the hash of the whole content last. Content that can't
    // be read gives an empty optional, which equals no text and so fails too.
    if (!description || description->contentSize != seal->contentSize ||
        !SigningKey::isSignedBy(description->signature.key, seal->description, seal->signature) ||
        contentHash(file, seal->contentSize) != description->contentHash)
        return std::nullopt;
    return std::move(description->signature);
}

const std::optional<CodeSignature>& CodeSignature::own() {
    static const auto signature = [] {
        // This link leads to the file that is being run, even when another has since taken its
        // path.
        Descriptor file(open("/proc/self/exe", O_RDONLY | O_CLOEXEC));
        return verified(file.get());
    }();
    return signature;
}

std::expected<void, std::string> signProgram(const std::string& path, const SigningKey& key,
                                             std::string_view identifier, std::string_view developer,
                                             const std::vector<std::string>& applicationGroups) {
    auto failure = [&](int error) { return std::unexpected(path + " can't be signed: " + errorText(error)); };
    Descriptor file(open(path.c_str(), O_RDWR | O_CLOEXEC));
    if (!file.isOpen()) return failure(errorCode());

    // Only what lies before an older seal is hashed and kept, so signing twice replaces the seal
    // and doesn't stack a second one on it.
    auto older = readSeal(file.get());
    off_t size = older ? older->contentSize : sizeOf(file.get());
    auto content = contentHash(file.get(), size);
    if (!content) return failure(ErrorCode::inputOutput);

    std::string certificate;
    if (!developer.empty())
        certificate = "Developer ID Application: " + std::string(developer) + " (" + teamOf(key.publicKey()) + ")";
    std::string seal = encodeCompact({{"identifier", identifier},
                                      {"certificate", certificate},
                                      {"groups", applicationGroups},
                                      {"size", size},
                                      {"content", *content},
                                      {"key", hexadecimal(key.publicKey())}});
    // The length is taken before the signature is appended, as `readSeal` counts the description
    // alone.
    auto length = static_cast<std::uint32_t>(seal.size());
    seal += key.sign(seal);
    seal.append(reinterpret_cast<const char*>(&length), sizeof(length)).append(mark);
    if (ftruncate(file.get(), size) != 0 ||
        pwrite(file.get(), seal.data(), seal.size(), size) != static_cast<ssize_t>(seal.size()))
        return failure(errorCode());
    return {};
}

namespace {

/// Takes `text` from the front of `rest`.
bool take(std::string_view& rest, std::string_view text) {
    if (!rest.starts_with(text)) return false;
    rest.remove_prefix(text.size());
    return true;
}

/// Takes a text and the quotes around it.
std::string takeQuoted(std::string_view& rest) {
    if (!take(rest, "\"")) return {};
    // Without a closing quote the text runs to the end, the last `take` fails and the result is
    // empty.
    std::string text(rest.substr(0, rest.find('"')));
    rest.remove_prefix(text.size());
    return take(rest, "\"") ? text : std::string();
}

} // namespace

CodeRequirement::CodeRequirement(std::string_view text) {
    if (!take(text, "anchor apple generic and identifier ")) return;
    std::string identifier = takeQuoted(text);
    if (!take(text, " and certificate leaf[subject.OU] = ")) return;
    std::string team = takeQuoted(text);
    // The members are set only after the whole text has matched. Otherwise they stay empty, which
    // `isMetBy` refuses.
    if (!text.empty() || team.empty()) return;
    identifier_ = std::move(identifier);
    teamID_ = std::move(team);
}

bool CodeRequirement::isMetBy(int file) const {
    // The file is read last: whoever may not connect anyway can't make this program hash a file of any size.
    const auto& own = CodeSignature::own();
    auto claimed = readDescription(file);
    // When the running program has no valid signature, `own` is empty and nobody meets the
    // requirement.
    return !identifier_.empty() && own && claimed && claimed->signature.key == own->key &&
           claimed->signature.teamID == teamID_ && claimed->signature.identifier == identifier_ &&
           CodeSignature::verified(file);
}

} // namespace mac
