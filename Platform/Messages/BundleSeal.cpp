/*
 * Seals a bundle with a signed list of its contents, and checks a bundle against such a list. Both
 * ways walk the folders with the same function, which fills a JSON object from path to kind and
 * hash. Sealing signs that object and stores it; checking verifies the signature of the stored one
 * first, then walks the bundle and compares. The first failure ends either and comes back as a
 * sentence.
 */
#include "BundleSeal.h"

#include "Hash.h"
#include "SigningKey.h"

#include <Data/Base64.h>
#include <Data/Json.h>
#include <Files/AtomicWrite.h>
#include <Files/ErrorCodes.h>
#include <Files/Listing.h>
#include <Files/Path.h>

#include <sys/stat.h>

namespace mac {
namespace {

constexpr const char* sealFolder = "Contents/_CodeSignature";
constexpr const char* sealFile = "Contents/_CodeSignature/CodeResources";
// In bytes: 1 MiB for the seal and 1 GiB for each single file of the bundle.
constexpr std::size_t largestSeal = 1 << 20, largestProgram = 1 << 30;

std::unexpected<std::string> fault(const std::string& path, const std::string& what) {
    return std::unexpected(repairText(path) + " " + what);
}

/// Adds what the folder holds: {"Contents": "folder", "Contents/Info.plist": "file 3fa9…", …}. Only a "program" may be
/// run.
std::expected<void, std::string> list(const std::string& bundle, const std::string& folder, Json& contents) {
    // Paths in the list are relative to the bundle, and the walk begins with the folder "".
    auto entries = listFolder(joined(bundle, folder));
    if (!entries) return fault(joined(bundle, folder), "can't be read: " + errorText(entries.error()));
    for (const auto& [name, status] : *entries) {
        std::string path = joined(folder, name);
        // The seal can't hold its own hash. Only a file is passed over here: a folder in its place
        // is listed like others.
        if (path == sealFile && status.isFile()) continue;
        if (!isValidText(name)) return fault(path, "has a name that is no text");
        if (status.isFolder()) {
            contents[path] = "folder";
            if (auto listed = list(bundle, path, contents); !listed) return listed;
        } else if (status.isFile()) {
            auto bytes = readFile(joined(bundle, path), largestProgram);
            if (!bytes) return fault(path, "can't be read: " + errorText(bytes.error()));
            // Any one of the three execute bits makes it a "program", so a changed bit shows in
            // the comparison even when the bytes are the same.
            contents[path] = ((status.permissions & 0111) != 0 ? "program " : "file ") + hashOf(*bytes);
        } else {
            // Ends the walk instead of skipping the entry, so that nothing in a bundle goes
            // unmentioned.
            return fault(path, "is neither a file nor a folder");
        }
    }
    return {};
}

/// The first thing that is not as it was sealed.
std::expected<void, std::string> compare(const Json& found, const Json& sealed) {
    // The first loop finds what is missing or different, but goes by the sealed paths alone. A new
    // file passes it and is found by the second loop.
    for (const auto& [path, what] : sealed.items()) {
        if (!found.contains(path)) return fault(path, "is missing");
        if (found[path] != what) return fault(path, "was changed");
    }
    for (const auto& [path, what] : found.items())
        if (!sealed.contains(path)) return fault(path, "was added");
    return {};
}

} // namespace

std::expected<void, std::string> sealBundle(const std::string& bundle, const SigningKey& key) {
    ::mkdir(joined(bundle, sealFolder).c_str(), 0755); // is itself in the list
    Json contents = Json::object();
    if (auto listed = list(bundle, "", contents); !listed) return listed;
    // The signature covers the compact form, though the file is written in the pretty one.
    // checkSeal encodes the list compactly again, so the layout of the file doesn't matter.
    auto signature = encodeBase64(key.sign(encodeCompact(contents)));
    auto written =
        replaceFile(joined(bundle, sealFile), encodePretty({{"contents", contents}, {"signature", signature}}));
    if (!written) return fault(sealFile, "can't be written: " + errorText(written.error()));
    return {};
}

std::expected<void, std::string> checkSeal(const std::string& bundle, std::string_view publicKey) {
    auto bytes = readFile(joined(bundle, sealFile), largestSeal);
    if (!bytes) return fault(sealFile, "can't be read: " + errorText(bytes.error()));
    auto seal = decode(*bytes);
    if (!seal) return fault(sealFile, "can't be read: " + seal.error());
    JsonFields fields(*seal);
    auto sealed = fields.required<Json>("contents");
    auto signature = decodeBase64(fields.required<std::string>("signature"));
    // The list must be an object before its entries are compared. Nothing in it is used until the
    // signature fits.
    if (!fields.result(true) || !sealed.is_object() ||
        !SigningKey::isSignedBy(publicKey, encodeCompact(sealed), signature))
        return fault(sealFile, "is not signed with the right key");

    Json found = Json::object();
    if (auto listed = list(bundle, "", found); !listed) return listed;
    return compare(found, sealed);
}

} // namespace mac
