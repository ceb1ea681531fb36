#include "UncoveredMove.h"

#include "Covers.h"
#include "ErrorCodes.h"

namespace mac {

static std::expected<OpenedFolder, int> openUncovered(const OpenedFolder& folder) {
    auto found = OpenedFolder::open(uncovered(pathOf(folder.descriptor())));
    if (!found) return found;
    const auto known = folder.status(), status = found->status();
    if (!known || !status || known->identity != status->identity) return std::unexpected(ErrorCode::accessDenied);
    if (folder.isReadOnly() && !found->isReadOnly()) return std::unexpected(ErrorCode::notPermitted);
    return found;
}

std::expected<void, int> moveUncovered(const OpenedFolder& from, const std::string& name, const OpenedFolder& to,
                                       const std::string& newName, const Descriptor* held) {
    const auto source = openUncovered(from), destination = openUncovered(to);
    if (!source) return std::unexpected(source.error());
    if (!destination) return std::unexpected(destination.error());
    return moveExclusively(*source, name, *destination, newName, held);
}

} // namespace mac
