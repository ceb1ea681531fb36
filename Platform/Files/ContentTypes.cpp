/*
 * Translates between extensions and type identifiers with one constant table, searched from the
 * top in both directions. The first match wins, so the order of the rows decides which extension a
 * type gets. The results point into string literals and stay valid for as long as the program
 * runs.
 */
#include "ContentTypes.h"

#include <algorithm>
#include <iterator>

namespace mac {

namespace {

struct Declared {
    std::string_view extension, identifier;
};

/// Of several extensions the usual one comes first.
constexpr Declared declaredTypes[] = {
    {"7z", "org.7-zip.7-zip-archive"},
    {"aiff", "public.aiff-audio"},
    {"aif", "public.aiff-audio"},
    {"avi", "public.avi"},
    {"bmp", "com.microsoft.bmp"},
    {"bz2", "public.bzip2-archive"},
    {"csv", "public.comma-separated-values-text"},
    {"dmg", "com.apple.disk-image-udif"},
    {"doc", "com.microsoft.word.doc"},
    {"docx", "org.openxmlformats.wordprocessingml.document"},
    {"flac", "org.xiph.flac"},
    {"gif", "com.compuserve.gif"},
    {"gz", "org.gnu.gnu-zip-archive"},
    {"heic", "public.heic"},
    {"iso", "public.iso-image"},
    {"jpeg", "public.jpeg"},
    {"jpg", "public.jpeg"},
    {"json", "public.json"},
    {"m4a", "com.apple.m4a-audio"},
    {"m4v", "com.apple.m4v-video"},
    {"mkv", "org.matroska.mkv"},
    {"mov", "com.apple.quicktime-movie"},
    {"mp3", "public.mp3"},
    {"mp4", "public.mpeg-4"},
    {"mpg", "public.mpeg"},
    {"mpeg", "public.mpeg"},
    {"pdf", "com.adobe.pdf"},
    {"pkg", "com.apple.installer-package-archive"},
    {"png", "public.png"},
    {"ppt", "com.microsoft.powerpoint.ppt"},
    {"pptx", "org.openxmlformats.presentationml.presentation"},
    {"psd", "com.adobe.photoshop-image"},
    {"rtf", "public.rtf"},
    {"tar", "public.tar-archive"},
    {"tiff", "public.tiff"},
    {"tif", "public.tiff"},
    {"txt", "public.plain-text"},
    {"wav", "com.microsoft.waveform-audio"},
    {"webp", "org.webmproject.webp"},
    {"xls", "com.microsoft.excel.xls"},
    {"xlsx", "org.openxmlformats.spreadsheetml.sheet"},
    {"zip", "public.zip-archive"},
};

} // namespace

// Compares exactly: neither "PDF" nor ".pdf" is found. Several extensions may share a type, as
// "jpg" and "jpeg" both give "public.jpeg".
std::optional<std::string_view> typeIdentifier(std::string_view extension) {
    auto found = std::ranges::find(declaredTypes, extension, &Declared::extension);
    if (found == std::end(declaredTypes)) return {};
    return found->identifier;
}

// Not a strict inverse: "public.jpeg" stands in two rows and gives "jpeg", the first, so "jpg"
// comes back as "jpeg". A new row for a known type must go below the usual one, or it changes this
// answer.
std::optional<std::string_view> usualExtension(std::string_view typeIdentifier) {
    auto found = std::ranges::find(declaredTypes, typeIdentifier, &Declared::identifier);
    if (found == std::end(declaredTypes)) return {};
    return found->extension;
}

} // namespace mac
