#pragma once

#include <SafeDelete/SafeDeleter.h>

#include <string>
#include <vector>

/// The app's one configuration of safe deletion: all sections protect the same folders and write the same journal.
namespace norvale::DeletionServices {

SafeDeleter makeDeleter(DeletionScope scope);

/// The open apps, whose items a removal leaves alone. Ask just before it starts.
std::vector<RunningAppInfo> runningApps();

/// The app's own logs, caches and histories, which a scan for junk leaves out.
std::vector<std::string> ownFolders(const std::string& home);

} // namespace norvale::DeletionServices
