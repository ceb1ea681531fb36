#pragma once

#include <HelperProtocol/HelperPayloads.h>
#include <SafeDelete/DeletionReport.h>

#include <cstdint>

/// What the helper does in the Trash of the user who asks. Which Trash that is, only the user's id decides, never the
/// request. Each blocks and answers for every item. Only administrators may move things in and put them back.
namespace norvale::TrashOperations {

/// Deletes items that lie in the Trash.
DeletionReport empty(const HelperTrashEmptyRequest& request, std::uint32_t uid);

/// Moves an uninstalled app and its items into the Trash.
DeletionReport moveIn(const HelperTrashRequest& request, std::uint32_t uid);

/// Moves items from the Trash back to where the helper may have taken them from.
HelperPutBackReply putBack(const HelperPutBackRequest& request, std::uint32_t uid);

} // namespace norvale::TrashOperations
