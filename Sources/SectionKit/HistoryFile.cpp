/*
 * Builds a history's path below Application Support, with a fixed folder name when the bundle has
 * no identifier.
 */
#include "HistoryFile.h"

#include <Files/Path.h>
#include <Services/Bundle.h>
#include <Services/Users.h>

namespace norvale {

std::string historyFile(const std::string& fileName) {
    const std::string folder = "Application Support/" + mac::Bundle::main().identifier().value_or("Norvale");
    return mac::joined(mac::libraryFolder(), mac::joined(folder, fileName));
}

} // namespace norvale
