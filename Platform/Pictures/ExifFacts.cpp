/*
 * Reads the few EXIF values that pictures need, either from a whole file or from a bare EXIF
 * block. Both ways prepare Exiv2 first, fill an ExifData and hand it to one function that picks
 * out the values. Whatever standard exception Exiv2 throws on the way ends in the default facts:
 * orientation 1, empty texts and no separate planes.
 */
#include "ExifFacts.h"

#include <exiv2/exiv2.hpp>

#include <mutex>

namespace mac {
namespace {

/// Exiv2's reader of XMP isn't made for several threads unless it is told how to lock.
void prepareOnce() {
    // Exiv2 keeps the address of the mutex and locks it in later calls, so it has to outlive this
    // function.
    static std::once_flag isPrepared;
    static std::recursive_mutex mutex;
    std::call_once(isPrepared, [] {
        Exiv2::LogMsg::setLevel(Exiv2::LogMsg::mute);
        Exiv2::XmpParser::initialize(
            [](void* lock, bool locks) {
                auto& held = *static_cast<std::recursive_mutex*>(lock);
                locks ? held.lock() : held.unlock();
            },
            &mutex);
    });
}

std::string text(const Exiv2::ExifData& exif, const char* key) {
    const auto found = exif.findKey(Exiv2::ExifKey(key));
    return found == exif.end() ? std::string() : found->toString();
}

int number(const Exiv2::ExifData& exif, const char* key, int usual) {
    const auto found = exif.findKey(Exiv2::ExifKey(key));
    // A tag that is there without a value counts as missing, too. Whole numbers become fractions
    // over 1, so an orientation of 6 arrives as 6/1 and the first part is the number.
    return found == exif.end() || found->count() == 0 ? usual : found->toRational().first;
}

ExifFacts factsOf(const Exiv2::ExifData& exif) {
    constexpr int separate = 2;
    return {.orientation = number(exif, "Exif.Image.Orientation", 1),
            .taken = text(exif, "Exif.Photo.DateTimeOriginal"),
            .takenFraction = text(exif, "Exif.Photo.SubSecTimeOriginal"),
            .hasSeparatePlanes = number(exif, "Exif.Image.PlanarConfiguration", 1) == separate};
}

const Exiv2::byte* bytesOf(std::span<const std::byte> data) {
    return reinterpret_cast<const Exiv2::byte*>(data.data());
}

} // namespace

// A picture without readable EXIF is a picture all the same.

ExifFacts ExifFacts::ofFile(std::span<const std::byte> data) try {
    prepareOnce();
    const auto file = Exiv2::ImageFactory::open(bytesOf(data), long(data.size()));
    // Until this has run, the EXIF data of the opened file is empty.
    file->readMetadata();
    return factsOf(file->exifData());
} catch (const std::exception&) {
    return {};
}

ExifFacts ExifFacts::ofBlock(std::span<const std::byte> data) try {
    prepareOnce();
    Exiv2::ExifData exif;
    Exiv2::ExifParser::decode(exif, bytesOf(data), std::uint32_t(data.size()));
    return factsOf(exif);
} catch (const std::exception&) {
    return {};
}

} // namespace mac
