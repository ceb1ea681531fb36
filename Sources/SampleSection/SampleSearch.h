#pragma once

#include "SampleFindings.h"

#include <FileScanKit/FileFinder.h>
#include <SafeDelete/TrashTally.h>
#include <SectionKit/ProgressRelay.h>

#include <expected>
#include <set>

/// The blocking work behind the sample, for workers. A real section has a module of its own for it, without windows.
namespace norvale {

/// All files of a place that are the user's own. Reports how many files it has looked at.
std::expected<SampleFindings, FileScanError> findSampleFiles(const std::string& root, const std::string& home,
                                                             const std::set<std::string>& foldersToSkip,
                                                             const ProgressRelay<std::int64_t>& progress);

/// Moves files of a place to the Trash, one after another, until the task is cancelled.
TrashRemoval moveToTrash(const std::vector<SampleFile>& files, const std::string& root, const SafeDeleter& deleter,
                         const std::function<void(const TrashRemovalProgress&)>& progress);

} // namespace norvale
