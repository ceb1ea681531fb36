/*
 * Finds an app's icon by reading the name in its property list, loading that file from the
 * bundle's resources and decoding it. An icon file is a chain of blocks, from which the largest
 * PNG is taken; other files go to the decoder whole. Results are kept in a map that a mutex
 * guards.
 */
#include "AppIcon.h"

#include <filesystem>
#include <fstream>
#include <map>
#include <mutex>
#include <span>

#include <Data/PropertyList.h>
#include <Files/Attributes.h>
#include <Files/Path.h>

namespace mac {

namespace {

std::string contentOf(const std::string& path) {
    constexpr std::uintmax_t limit = 32'000'000;
    std::error_code error;
    auto size = std::filesystem::file_size(path, error);
    if (error) return {};
    std::ifstream file(path, std::ios::binary);
    std::string content(std::min(size, limit), '\0');
    file.read(content.data(), std::streamsize(content.size()));
    // The file may have shrunk since its size was taken, so only the bytes really read are kept.
    content.resize(size_t(std::max<std::streamsize>(0, file.gcount())));
    return content;
}

Picture readAppIcon(const std::string& appPath) {
    auto info = PropertyList::parse(contentOf(joined(appPath, "Contents/Info.plist")));
    std::string name = info ? info->text("CFBundleIconFile").value_or("") : "";
    if (name.empty()) return {};
    // The name comes from the app: it stays inside the bundle.
    std::string fileName = lastComponent(name);
    if (extension(fileName).empty()) fileName += ".icns";
    std::string file = contentOf(joined(joined(appPath, "Contents/Resources"), fileName));
    std::string_view picture = file.starts_with("icns") ? pictureInIconFile(file) : std::string_view(file);
    constexpr int longestSide = 256;
    return Picture::fromData(std::as_bytes(std::span(picture)), longestSide);
}

size_t bigEndian(std::string_view bytes) {
    size_t value = 0;
    for (char byte : bytes.substr(0, 4))
        value = value << 8 | static_cast<unsigned char>(byte);
    // The bytes 00 00 01 00 give 256.
    return value;
}

} // namespace

std::string_view pictureInIconFile(std::string_view file) {
    constexpr size_t headSize = 8; // kind and length
    std::string_view largest;
    for (std::string_view rest = file.substr(std::min(headSize, file.size())); rest.size() > headSize;) {
        size_t length = bigEndian(rest.substr(4));
        // The length includes the block's own 8-byte head. A smaller one would never move the loop
        // on, and one past the end would read too far; the largest picture so far still counts.
        if (length <= headSize || length > rest.size()) break;
        std::string_view picture = rest.substr(headSize, length - headSize);
        // Compares bytes, not pixels; on a tie the first one stays.
        if (picture.starts_with("\x89PNG") && picture.size() > largest.size()) largest = picture;
        rest.remove_prefix(length);
    }
    return largest;
}

Picture appIcon(const std::string& appPath) {
    constexpr size_t limit = 500;
    static std::mutex mutex;
    static std::map<std::string, Picture> known;
    {
        std::lock_guard lock(mutex);
        if (auto found = known.find(appPath); found != known.end()) return found->second;
    }
    // Read without the lock, so a slow disk does not hold up other callers. Two threads may read
    // the same icon, and the later result replaces the earlier.
    Picture icon = readAppIcon(appPath);
    // An app that exists without a usable icon is remembered as empty; a missing one is not.
    if (!icon && !fileExists(appPath)) return {}; // it may come back
    std::lock_guard lock(mutex);
    if (known.size() >= limit) known.clear();
    return known[appPath] = icon;
}

} // namespace mac
