/*
 * Saves the chosen groups as a table. Formats without pictures are handed to the exporter at once;
 * a workbook is made in a task, as its pictures have to be read from the photos. That task and its
 * progress are single fields, so one workbook is made at a time, and the presence of progress is
 * what marks one as under way.
 */
#include "SimilarImagesSession.h"

#include <CoreKit/LogFormat.h>
#include <SectionKit/ProgressRelay.h>
#include <SectionKit/TableExporter.h>
#include <SimilarImagesKit/Log.h>

#include <algorithm>
#include <chrono>

#include <fmt/format.h>

namespace norvale {

void SimilarImagesSession::exportAs(ExportFormat format, const std::set<std::string>& ids) {
    const bool isWorkbook = format == ExportFormat::xlsx;
    if (isWorkbook && exportProgress()) return;
    SimilarGroups chosen;
    // Without ids all visible groups are taken; ids of hidden groups have no effect.
    std::ranges::copy_if(*visibleGroups, std::back_inserter(chosen),
                         [&](const auto& group) { return ids.empty() || ids.contains(group->id()); });
    const auto name = TableExporter::datedName("Similar Images");
    // Made before the panel opens: the searched disk may go meanwhile, and with it all that is shown.
    ExportTable table = tableOf(chosen, isWorkbook);
    if (!isWorkbook) return TableExporter::exportTable(table, format, name);
    // No destination means that nothing is started and no progress appears.
    if (const auto destination = TableExporter::chooseDestination(format, name))
        exportTask_ = mac::start(makeWorkbook(std::move(table), std::move(chosen), *destination));
}

ExportTable SimilarImagesSession::tableOf(const SimilarGroups& chosen, bool hasPictures) const {
    const ScanLocation* place = places.selected();
    return SimilarImagesExport{.groups = chosen,
                               .place = place ? place->name : "",
                               .level = level(),
                               .isChecked = [this](const SimilarImage& image) { return isMarked(image); }}
        .table(hasPictures);
}

mac::Task<> SimilarImagesSession::makeWorkbook(ExportTable table, SimilarGroups chosen, std::string destination) {
    const auto start = std::chrono::steady_clock::now();
    exportProgress_ = SimilarImageProgress{0, std::ssize(table.rows)};
    const ProgressRelay<SimilarImageProgress> progress([this](const auto& now) { exportProgress_.setSoon(now); });
    // The worker borrows the table and groups from this coroutine, which owns its own copies, so
    // the session's groups may change meanwhile.
    const auto workbook = co_await mac::onWorker(
        [&] { return SimilarImagesExport::workbook(table, chosen, [&](const auto& now) { progress.report(now); }); });
    // A cancelled export writes no file. It leaves the progress alone too, as that was cleared on
    // cancelling and may already belong to another export.
    if (mac::isCancelled()) co_return;
    TableExporter::exportWorkbook(destination, ExportFormat::xlsx, table.rows.size(), [&] { return workbook.bytes; });
    Log::similarImages.info(fmt::format("Excel export: groups={} photos={} thumbnails={} size={} duration={}",
                                        chosen.size(), table.rows.size(), workbook.pictureCount,
                                        LogFormat::bytes(workbook.bytes ? std::ssize(*workbook.bytes) : 0),
                                        LogFormat::duration(std::chrono::steady_clock::now() - start)));
    exportProgress_ = std::nullopt;
}

void SimilarImagesSession::cancelExport() {
    if (!exportProgress()) return;
    exportTask_.cancel();
    // Cleared here because the cancelled task returns before its own clearing; a new export can
    // start at once.
    exportProgress_ = std::nullopt;
    Log::similarImages.info("Excel export stopped by user");
}

} // namespace norvale
