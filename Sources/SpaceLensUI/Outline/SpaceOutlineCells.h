#pragma once

#include "SpaceLensSession.h"

#include <CommonUI/Views.h>

/// What the outline shows in its columns.
namespace norvale::SpaceOutlineCells {

/// The box that checks an item for removal, or why it can't be checked.
View mark(SpaceLensSession& session, const SpaceRow& row);
View name(const SpaceLensSession& session, const SpaceRow& row);
/// The size, with a bar for its share of the folder.
View size(const SpaceLensSession& session, const SpaceRow& row);
View files(const SpaceLensSession& session, const SpaceRow& row);

/// The icon of an item, in all the room that it gets.
View icon(const SpaceSelection& item, const DiskTree& tree);

} // namespace norvale::SpaceOutlineCells
