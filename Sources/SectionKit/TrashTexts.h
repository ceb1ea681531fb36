#pragma once

#include "TrashNoun.h"

#include <SafeDelete/TrashRestorer.h>

#include <cstdint>
#include <string>

/// The sentences about files in the Trash, worded for what a section removes.
namespace norvale::TrashTexts {

// The history
std::string emptyHistory(TrashNoun noun);
std::string historyFooter(TrashNoun noun);
std::string partlyGone(TrashNoun noun);
std::string putBackHelp(TrashNoun noun);
std::string putBackHelpWhenPartlyGone(TrashNoun noun);
/// "Report.pdf, Notes.txt, Plan.key and 2 more"
std::string removedNames(const TrashRecord& record);
/// How a put back of `total` files went.
std::string putBackOutcome(TrashNoun noun, const TrashRestoreReport& report, std::size_t total);

// The removal
std::string dryRun(TrashNoun noun, std::size_t count);
std::string moved(TrashNoun noun, std::size_t count);
std::string stopped(TrashNoun noun, std::int64_t count);
/// When the way back is written nowhere.
std::string unwritten();

} // namespace norvale::TrashTexts
