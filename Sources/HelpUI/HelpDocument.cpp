/*
 * Finds a topic by linear search; the pointer goes into `topics` and holds only while that vector
 * is unchanged.
 */
#include "HelpDocument.h"

#include <algorithm>

namespace norvale {

const HelpTopic* HelpDocument::topic(std::string_view id) const {
    auto found = std::ranges::find(topics, id, &HelpTopic::id);
    return found == topics.end() ? nullptr : &*found;
}

} // namespace norvale
