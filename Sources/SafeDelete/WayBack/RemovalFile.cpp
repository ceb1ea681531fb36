/*
 * Keeps a journal of one removal, so that a later start can complete the history after the program
 * was killed. While the removal runs, write appends one line of JSON for each step and holds a
 * lock on the file. Afterwards left gathers the files that no running program has locked, and
 * items joins the noted outcomes with what a search of the Trash finds. Lines that can't be
 * understood clear isUnderstood_, and from then on the file is no longer deleted.
 */
#include "RemovalFile.h"

#include "BirthDate.h"
#include "Log.h"

#include <Files/AtomicWrite.h>
#include <Files/Listing.h>
#include <Files/Path.h>

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <fmt/format.h>
#include <ranges>
#include <set>
#include <sys/file.h>

namespace norvale {
namespace {

constexpr const char* nameEnd = ".removal-";
constexpr const char* keptEnd = ".damaged"; // its entry is in the history: it isn't made again

} // namespace

// Random names keep removals of the same history apart. The start of the name is what left
// searches for.
RemovalFile::Pointer RemovalFile::beside(const std::string& history) {
    return std::make_shared<RemovalFile>(history + nameEnd + mac::Uuid::random().text());
}

void RemovalFile::begin(const mac::Json& record) { write(Line::record, record); }

std::optional<LeavingItem> RemovalFile::noteLeaving(const std::string& path, std::optional<std::int64_t> bytes) {
    // Reads the item from the disk, so it must still lie at the path. One without a birth date
    // isn't written down, as no search could recognise it.
    auto item = LeavingItem::at(path, bytes);
    if (item) write(Line::leaving, item->toJson());
    return item;
}

std::optional<TrashedItem> RemovalFile::noteOutcome(const DeletionOutcome& outcome) {
    const auto& [request, result, trashedTo] = outcome;
    if (!trashedTo) return std::nullopt;
    // The date is read at the new place, since nothing is left at the old one.
    TrashedItem item{request.url, *trashedTo, request.expectedBytes, birthDate(*trashedTo)};
    write(Line::trashed, item.toJson());
    return item;
}

void RemovalFile::remove() const {
    if (isUnderstood_) ::unlink(path_.c_str());
}

void RemovalFile::removeFinished() const {
    if (isUnderstood_) return remove();
    // left passes over this ending, so the next start doesn't make a second entry from the same
    // file.
    const auto kept = path_ + keptEnd;
    ::rename(path_.c_str(), kept.c_str());
    Log::deletion.error(fmt::format("Not all that a killed removal wrote down could be read: kept as {}", kept));
}

std::vector<RemovalFile::Pointer> RemovalFile::left(const std::string& history) {
    auto folder = mac::parent(history), start = mac::lastComponent(history) + nameEnd;
    // A folder that can't be listed counts as one without such files.
    auto entries = mac::listFolder(folder).value_or(std::vector<mac::FolderEntry>());
    std::erase_if(entries, [&](const mac::FolderEntry& entry) {
        return !entry.name.starts_with(start) || entry.name.ends_with(keptEnd);
    });
    std::ranges::sort(entries, {}, [](const mac::FolderEntry& entry) { return entry.status.modified; });
    std::vector<Pointer> files;
    for (const auto& entry : entries) {
        auto file = std::make_shared<RemovalFile>(mac::joined(folder, entry.name));
        // Fails for a file whose removal is still running. The lock stays with the object, so no
        // second program takes up the same file while the pointer lives.
        if (!file->open(O_RDONLY)) continue;
        auto text = mac::readFile(file->path_, mac::largestOwnFile);
        if (!text) continue;
        file->left_ = std::move(*text);
        files.push_back(std::move(file));
    }
    return files;
}

std::optional<std::vector<TrashedItem>> RemovalFile::items() {
    auto items = read<TrashedItem>(Line::trashed);
    std::set<std::string> places, originals;
    for (const auto& item : items) {
        places.insert(item.trashed);
        originals.insert(item.original);
    }
    const auto leaving = read<LeavingItem>(Line::leaving);
    bool isWhole = true;
    // Finds items that were moved just before the program was killed, after their leaving line but
    // before their outcome.
    auto found = LeavingItem::findInTrash(leaving, &isWhole);
    // An item is accounted for if its outcome was noted or if it never moved.
    auto isKnown = [&](const LeavingItem& item) { return originals.contains(item.original) || item.isInPlace(); };
    // A Trash that can't be read matters only if some item is unaccounted for. With nothing found
    // at all, the whole file waits for a later start.
    if (!isWhole && !std::ranges::all_of(leaving, isKnown)) {
        if (items.empty() && found.empty()) return std::nullopt;
        isUnderstood_ = false; // what is known gets its entry now, and the file is kept
    }
    // Items with a noted outcome are found by the search as well; comparing the places keeps them
    // from being listed twice.
    for (auto& item : found)
        if (!places.contains(item.trashed)) items.push_back(std::move(item));
    return items;
}

bool RemovalFile::open(int flags) {
    mac::Descriptor file(::open(path_.c_str(), flags | O_CLOEXEC, 0644));
    // Only a lock held by another counts as failure. On a disk that has no locks the file is used
    // without one.
    if (!file.isOpen() || (::flock(file.get(), LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)) return false;
    file_ = std::move(file);
    return true;
}

void RemovalFile::write(Line line, const mac::Json& value) {
    // The text is queued first and leaves the queue only once written. What a full disk refuses
    // goes ahead of the next line, so the order is kept: if 10 of 30 bytes were taken, the next
    // call starts with the other 20.
    unwritten_ += mac::encodeCompact(mac::makeCase(mac::caseName(line), value)) + '\n';
    if (!file_.isOpen()) {
        std::error_code error; // the next step fails, too
        std::filesystem::create_directories(mac::parent(path_), error);
        if (!open(O_WRONLY | O_APPEND | O_CREAT)) return;
    }
    while (!unwritten_.empty()) {
        auto count = ::write(file_.get(), unwritten_.data(), unwritten_.size());
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) return;
        unwritten_.erase(0, static_cast<std::size_t>(count));
    }
}

/// A line that was cut off is left out. Only the last one can be.
std::vector<mac::Json> RemovalFile::lines(Line line) {
    std::vector<mac::Json> values;
    for (auto text : std::views::split(left_, '\n')) {
        auto json = mac::decode(std::string_view(text));
        auto found = json ? mac::readCase<Line>(*json) : std::unexpected(json.error());
        // The piece after the last line break may be empty or cut off, and neither counts as
        // damage: "a\nb\n" splits into "a", "b" and an empty end. An unreadable piece before it
        // does.
        if (!found && text.end() != left_.end()) isUnderstood_ = false;
        if (found && found->name == mac::caseName(line)) values.push_back(std::move(found->payload));
    }
    return values;
}

} // namespace norvale
