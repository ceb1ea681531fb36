#include "MapMenu.h"

namespace norvale {

std::vector<MenuItem> mapMenu(const SpaceLensSession& session, std::vector<MenuItem> items) {
    if (!session.map()) return {};
    for (MenuItem& item : items) {
        item.items = mapMenu(session, std::move(item.items));
        if (!item.action) continue;
        item.action = [&session, number = session.map()->number(), action = std::move(item.action)] {
            if (session.map() && session.map()->number() == number) action();
        };
    }
    return items;
}

} // namespace norvale
