/*
 * Keeps photo analyses in a property list between searches and hands one out while the file's ID,
 * size and modification time still match. A search loads the map, asks it about its photos, then
 * updates and saves it. Coding turns entries into dictionaries and back; a value that is missing
 * or of the wrong kind is thrown as Damaged, which load catches to answer an empty cache. A cache
 * that can't be used thus costs new analyses, not the search.
 */
#include "SimilarImageCache.h"

#include "Log.h"

#include <Data/PropertyList.h>
#include <Data/ReferenceDate.h>
#include <Files/AtomicWrite.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>
#include <Services/Bundle.h>
#include <Services/System.h>
#include <Services/Users.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>

namespace norvale {

using mac::PropertyList;

namespace {

// Stores the object's own memory, so Values must hold its elements inline, as std::array does. For
// a std::vector, sizeof would count its header and not the elements.
template <class Values>
PropertyList bytes(const Values& values) {
    return PropertyList::Data{{reinterpret_cast<const char*>(values.data()), sizeof values}};
}

/// The file lacks a value, or has one of another kind: none of it is to be trusted.
struct Damaged {};

// Turns an empty optional into Damaged, so that a value of the wrong kind ends the decoding at
// once.
template <class Value>
Value required(const std::optional<Value>& value) {
    if (!value) throw Damaged();
    return *value;
}

// A missing key throws here; a wrong kind shows only in the accessor that is called on the result.
const PropertyList& member(const PropertyList& list, std::string_view key) {
    const PropertyList* value = list.find(key);
    if (!value) throw Damaged();
    return *value;
}

/// Answers whether the stored bytes are as many as they must be.
template <class Values>
bool read(const PropertyList& list, std::string_view key, Values& values) {
    const auto* stored = member(list, key).data();
    if (!stored) throw Damaged();
    // With fewer bytes, memcpy would read past their end; with more, it would cut them off
    // unnoticed.
    if (stored->bytes.size() != sizeof values) return false;
    std::memcpy(values.data(), stored->bytes.data(), sizeof values);
    return true;
}

// Only absence is allowed: a value that is there but isn't a real throws Damaged.
std::optional<double> optionalReal(const PropertyList& list, std::string_view key) {
    const PropertyList* value = list.find(key);
    if (!value) return {};
    return required(value->real());
}

} // namespace

struct SimilarImageCache::Coding {
    // Member by member: a dictionary that is written down at once copies all of them.

    static PropertyList list(const ImageAnalysis& analysis) {
        PropertyList::Dictionary list;
        list["digest"] = bytes(analysis.digest);
        list["pixelWidth"] = analysis.pixelWidth;
        list["pixelHeight"] = analysis.pixelHeight;
        // Left out when unknown, which optionalReal reads back as nothing.
        if (analysis.captureTime) list["captureTime"] = *analysis.captureTime;
        list["isDocument"] = analysis.isDocument;
        list["score"] = double(analysis.score);
        if (analysis.faceQuality) list["faceQuality"] = double(*analysis.faceQuality);
        list["print"] = bytes(analysis.print);
        list["gray"] = bytes(analysis.gray);
        return list;
    }

    static PropertyList list(const Entry& entry) {
        PropertyList::Dictionary list;
        list["fileID"] = entry.fileID;
        list["size"] = entry.size;
        list["modified"] = entry.modified;
        list["analysis"] = Coding::list(entry.analysis);
        return list;
    }

    /// Nothing when it was made in another way than today's: its parts have other lengths.
    static std::optional<ImageAnalysis> analysis(const PropertyList& list) {
        ImageAnalysis analysis{.pixelWidth = required(member(list, "pixelWidth").integer()),
                               .pixelHeight = required(member(list, "pixelHeight").integer()),
                               .captureTime = optionalReal(list, "captureTime"),
                               .isDocument = required(member(list, "isDocument").boolean()),
                               .score = float(required(member(list, "score").real()))};
        if (const auto quality = optionalReal(list, "faceQuality")) analysis.faceQuality = float(*quality);
        // Stops at the first part of another length, since the analysis is dropped anyway. A part
        // that is absent or isn't data throws instead, and that costs the whole cache.
        const bool isWhole = read(list, "digest", analysis.digest) && read(list, "print", analysis.print) &&
                             read(list, "gray", analysis.gray);
        // A missing time counts as 0 and passes; NaN or infinity drops the photo.
        if (!isWhole || !std::isfinite(analysis.captureTime.value_or(0))) return {};
        return analysis;
    }

    static std::unordered_map<std::string, Entry> entries(const PropertyList& list) {
        const auto* stored = member(list, "entries").dictionary();
        if (!stored) throw Damaged();
        // Filled apart from the cache, so that a Damaged thrown halfway leaves nothing half read
        // in it.
        std::unordered_map<std::string, Entry> entries;
        for (const auto& [path, value] : *stored) {
            Entry entry{required(member(value, "fileID").unsignedInteger()),
                        required(member(value, "size").integer()),
                        required(member(value, "modified").real()),
                        {}};
            // Parts of another length cost only this photo, which will be read again; the other
            // entries stay.
            if (auto analysis = Coding::analysis(member(value, "analysis"))) {
                entry.analysis = *analysis;
                entries.emplace(path, entry);
            }
        }
        return entries;
    }
};

std::string SimilarImageCache::defaultPath() {
    return mac::joined(mac::libraryFolder(),
                       "Caches/" + mac::Bundle::main().identifier().value_or("Norvale") + "/similar-images.plist");
}

SimilarImageCache SimilarImageCache::load(const std::string& path) {
    SimilarImageCache cache;
    const auto bytes = mac::readFile(path, mac::largestOwnFile);
    const auto list = bytes ? PropertyList::parse(*bytes) : std::unexpected(std::string());
    if (!list) return cache;
    try {
        // Compared before any entry is decoded. A value that isn't an integer is unequal and
        // leaves the cache empty, while a missing key throws.
        if (member(*list, "version").integer() == version &&
            member(*list, "systemVersion").integer() == mac::systemMajorVersion())
            cache.entries_ = Coding::entries(*list);
    } catch (Damaged) {
        cache.entries_.clear();
    }
    return cache;
}

void SimilarImageCache::save(const std::string& path) const {
    PropertyList::Dictionary entries;
    for (const auto& [photo, entry] : entries_)
        entries.emplace(photo, Coding::list(entry));
    PropertyList::Dictionary list;
    list["version"] = version;
    list["systemVersion"] = mac::systemMajorVersion();
    list["entries"] = std::move(entries);
    std::error_code error;
    // Takes the error so that nothing is thrown; what gets logged is the outcome of the write that
    // follows.
    std::filesystem::create_directories(mac::parent(path), error);
    if (const auto saved = mac::replaceFile(path, PropertyList(std::move(list)).binary()); !saved)
        Log::similarImages.error("Cache not saved: " + mac::errorText(saved.error()));
}

// The pointer leads into the map: copy the analysis before update erases or overwrites the entry.
const ImageAnalysis* SimilarImageCache::analysis(const SimilarImageFile& file) const {
    const auto found = entries_.find(file.path);
    if (found == entries_.end() || !file.modificationDate) return nullptr;
    const Entry& entry = found->second;
    // Both times come from secondsSince2001, so they are compared exactly, without a tolerance.
    const bool isSame = entry.fileID == file.fileID && entry.size == file.logicalSize &&
                        entry.modified == mac::secondsSince2001(*file.modificationDate);
    return isSame ? &entry.analysis : nullptr;
}

void SimilarImageCache::update(const std::string& root, const std::vector<std::string>& skippedFolders,
                               std::span<const AnalyzedFile> photos) {
    // Must come before the new photos are entered, or it would erase them too. After a search of
    // /P that skipped /P/X, the entry /P/a.jpg goes and returns only if it is among the photos;
    // /P/X/b.jpg and /Q/c.jpg stay.
    std::erase_if(entries_, [&](const auto& entry) {
        return mac::isInside(entry.first, root) &&
               std::ranges::none_of(skippedFolders, [&](auto& folder) { return mac::isInside(entry.first, folder); });
    });
    // Photos without a modification date aren't stored, as analysis could never match them.
    for (const auto& [file, analysis] : photos)
        if (file.modificationDate)
            entries_[file.path] = {file.fileID, file.logicalSize, mac::secondsSince2001(*file.modificationDate),
                                   analysis};
}

} // namespace norvale
