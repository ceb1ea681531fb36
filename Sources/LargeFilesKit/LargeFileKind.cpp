/*
 * Sorts files into kinds by their extension and gives each kind its title and symbol. The system
 * is asked for the extension's type first, and the type is held against a table of general types.
 * Only when the system knows no type does a second table of plain extensions decide. Whatever
 * neither table covers is "other".
 */
#include "LargeFileKind.h"

#include <Files/FileType.h>
#include <Files/Path.h>
#include <Text/Compare.h>
#include <Text/Localized.h>

#include <algorithm>

namespace norvale {
namespace {

struct Appearance {
    std::string_view title, symbol;
};

// Keeps title and symbol of a kind side by side. The title is the untranslated text, which title()
// localizes.
Appearance appearance(LargeFileKind kind) {
    switch (kind) {
    case LargeFileKind::videos: return {"Videos", "film"};
    case LargeFileKind::pictures: return {"Pictures", "photo"};
    case LargeFileKind::audio: return {"Audio", "music.note"};
    case LargeFileKind::documents: return {"Documents", "doc.text"};
    case LargeFileKind::archives: return {"Archives", "archivebox"};
    case LargeFileKind::other: break;
    }
    // Serves other, and also a value outside the enum.
    return {"Other", "doc"};
}

// A row of either table below: the name is a type identifier in the first and a lowercase
// extension in the second.
struct KindOf {
    std::string_view name;
    LargeFileKind kind;
};

/// The first type that a file's own conforms to decides.
constexpr KindOf types[] = {
    {"public.movie", LargeFileKind::videos},
    {"public.video", LargeFileKind::videos},
    {"public.audio", LargeFileKind::audio},
    {"public.image", LargeFileKind::pictures},
    {"com.adobe.pdf", LargeFileKind::documents},
    {"public.text", LargeFileKind::documents},
    {"public.presentation", LargeFileKind::documents},
    {"public.spreadsheet", LargeFileKind::documents},
    {"public.composite-content", LargeFileKind::documents},
    {"org.idpf.epub-container", LargeFileKind::documents},
    {"public.archive", LargeFileKind::archives},
    {"public.disk-image", LargeFileKind::archives},
    {"com.apple.installer-package-archive", LargeFileKind::archives},
};

/// Extensions that a system without the right apps doesn't know.
constexpr KindOf unknownExtensions[] = {
    {"mkv", LargeFileKind::videos}, {"webm", LargeFileKind::videos}, {"flv", LargeFileKind::videos},
    {"wmv", LargeFileKind::videos}, {"avi", LargeFileKind::videos},  {"ts", LargeFileKind::videos},
    {"flac", LargeFileKind::audio}, {"ogg", LargeFileKind::audio},   {"opus", LargeFileKind::audio},
    {"wma", LargeFileKind::audio},
};

// Takes the kind of the first row that fits, so the order of rows matters when a type conforms to
// several. The test sees just the row's name.
template <class Rows, class Test>
LargeFileKind firstKind(const Rows& rows, Test fits) {
    auto found = std::ranges::find_if(rows, fits, &KindOf::name);
    return found == std::end(rows) ? LargeFileKind::other : found->kind;
}

} // namespace

std::string title(LargeFileKind kind) { return mac::localized(appearance(kind).title); }
std::string_view symbol(LargeFileKind kind) { return appearance(kind).symbol; }

// "Clip.MKV" becomes "mkv". If the system has a type for it, the type table decides; otherwise the
// second table gives videos, without an identifier.
FileClass classify(std::string_view fileName) {
    // The extension table is in lower case and compared exactly, so capitals have to go first.
    auto extension = mac::lowercased(mac::extension(fileName));
    // Without an extension there is nothing to go by: the kind is other, with no identifier.
    if (extension.empty()) return {};
    // A type that fits no row gives other but keeps its identifier. The table of extensions isn't
    // consulted then.
    if (auto type = mac::FileType::ofFiles(extension))
        return {firstKind(types, [&](auto name) { return type->conformsTo(name); }), std::string(type->identifier())};
    return {firstKind(unknownExtensions, [&](auto name) { return name == extension; }), {}};
}

} // namespace norvale
