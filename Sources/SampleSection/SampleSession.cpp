#include "SampleSession.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/DeletionServices.h>
#include <CommonUI/TableExporter.h>
#include <Files/Path.h>
#include <SafeDelete/UserFileRules.h>
#include <TableExport/TableText.h>

#include <filesystem>

namespace norvale {

namespace {

constexpr LogChannel sampleLog{"sample"};

std::vector<SampleSession::File> filesBelow(const std::string& folder) {
    std::vector<SampleSession::File> files;
    std::error_code error;
    for (std::filesystem::recursive_directory_iterator item(folder, error), end; !error && item != end;
         item.increment(error)) {
        if (item->path().filename().native().starts_with('.') || item->path().filename() == "Library")
            item.disable_recursion_pending();
        else if (item->is_regular_file())
            files.push_back({item->path(), std::int64_t(item->file_size())});
    }
    std::ranges::sort(files, std::greater(), &SampleSession::File::bytes);
    return files;
}

std::int64_t totalBytes(const std::vector<SampleSession::File>& files) {
    std::int64_t total = 0;
    for (const auto& file : files)
        total += file.bytes;
    return total;
}

} // namespace

SampleSession::SampleSession(std::chrono::milliseconds pace) :
    places(access, "Choose a folder or disk to search.", sampleLog),
    trash("sample-history.json", sampleLog, TrashNoun::file, [this] { return restorer(); }),
    pace_(pace) {
    places.onChange = [this](auto) {
        scanTask_.cancel();
        phase = Phase::idle;
    };
    trash.onRestored = [this](auto& items) {
        files.edit([&](auto& list) {
            for (const TrashedItem& item : items)
                list.push_back({item.original, item.bytes});
            std::ranges::sort(list, std::greater(), &File::bytes);
        });
    };
}

TrashRestorer SampleSession::restorer() const {
    auto deleter = DeletionServices::makeDeleter(DeletionScope::UserFiles{{}, access.homeDirectory});
    return {.home = access.homeDirectory,
            .isAllowedDestination = UserFileRules::canRemove,
            .log = sampleLog,
            .note = [deleter](std::string_view line) { deleter.writeJournal(line); }};
}

void SampleSession::scan() {
    if (phase == Phase::scanning || !places.selected()) return;
    phase = Phase::scanning;
    progress = std::nullopt;
    checked = std::set<std::string>();
    scanTask_ = mac::start(runScan());
}

mac::Task<void> SampleSession::runScan() {
    auto found = co_await mac::onWorker([root = places.selected()->url] { return filesBelow(root); });
    files = std::vector<File>();
    for (const File& file : found) {
        co_await mac::sleepFor(pace_);
        if (mac::isCancelled()) break;
        files.edit([&](auto& list) { list.push_back(file); });
        progress = double(files->size()) / double(found.size());
    }
    phase = mac::isCancelled() ? Phase::idle : Phase::loaded;
}

void SampleSession::toggle(const std::string& path) {
    checked.edit([&](auto& paths) {
        if (paths.erase(path) == 0) paths.insert(path);
    });
}

std::vector<SampleSession::File> SampleSession::checkedFiles() const {
    std::vector<File> result;
    for (const File& file : *files)
        if (checked->contains(file.path)) result.push_back(file);
    return result;
}

std::int64_t SampleSession::checkedBytes() const { return totalBytes(checkedFiles()); }

void SampleSession::explain() {
    ModuleNoticeText text{"What these files take up", "These are the largest files of this place.", {}};
    for (const File& file : *files)
        text.rows.push_back({mac::lastComponent(file.path), ByteText::string(file.bytes)});
    notice = text;
}

void SampleSession::askToRemove() {
    removal_ = std::nullopt;
    trash.setNotice(std::nullopt);
    stage = TrashRemovalStage::confirming;
}

void SampleSession::remove() {
    stage = TrashRemovalStage::running;
    removalTask_ = mac::start(runRemoval());
}

mac::Task<void> SampleSession::runRemoval() {
    auto chosen = checkedFiles();
    auto root = places.selected()->url;
    auto deleter = DeletionServices::makeDeleter(DeletionScope::UserFiles{{root}, access.homeDirectory});
    TrashTally tally;
    std::int64_t total = totalBytes(chosen);
    for (const File& file : chosen) {
        co_await mac::sleepFor(pace_ * 4);
        if (mac::isCancelled()) break;
        ++tally.triedCount;
        auto handled =
            co_await mac::onWorker([&] { return tally.moveToTrash({{file.path, file.bytes}}, root, false, deleter); });
        if (!handled.empty()) tally.freedBytes += file.bytes;
        stage = TrashRemovalStage::runningWith(TrashRemovalProgress{tally.freedBytes, total});
    }
    removal_ = tally.finish(false, std::int64_t(chosen.size()));
    if (removal_->record) trash.add(*removal_->record);
    files.edit([&](auto& list) {
        std::erase_if(list, [&](const File& file) { return removal_->handledPaths.contains(file.path); });
    });
    checked = std::set<std::string>();
    stage = TrashRemovalStage::finished;
}

void SampleSession::endRemoval() {
    if (*stage == TrashRemovalStage::running)
        removalTask_.cancel();
    else
        stage = TrashRemovalStage::none;
}

void SampleSession::exportAs(ExportFormat format) const {
    ExportTable table{"Sample Files", {"Name", "Folder", bytesColumn("Size")}, {}};
    for (const File& file : *files)
        table.rows.push_back({mac::lastComponent(file.path), mac::parent(file.path), std::to_string(file.bytes)});
    TableExporter::exportTable(table, format, TableExporter::datedName(table.title));
}

} // namespace norvale
