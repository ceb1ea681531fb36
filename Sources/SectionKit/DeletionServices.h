#pragma once

#include <AccessKit/AccessStore.h>
#include <SafeDelete/SafeDeleter.h>
#include <SafeDelete/TrashRestorer.h>

#include <string>
#include <vector>

/// The app's one configuration of safe deletion: all sections protect the same folders and write the same journal.
namespace norvale::DeletionServices {

SafeDeleter makeDeleter(DeletionScope scope);

/// For the user's own files below `root`.
SafeDeleter userFileDeleter(const std::string& root, const std::string& home);

/// Puts the record's files back from the Trash, with a line in the journal for each. Main thread only.
TrashRestorer userFileRestorer(AccessStore& access, const TrashRecord& record, LogChannel log);

/// The open apps, whose items a removal leaves alone. Ask just before it starts.
std::vector<RunningAppInfo> runningApps();

/// The app's own logs, caches and histories, which a scan for junk leaves out.
std::vector<std::string> ownFolders(const std::string& home);

} // namespace norvale::DeletionServices
