/*
 * Keeps the outline's rows in step with the map: which are selected, which are open, and in what
 * order their paths are read. Opening goes through setOpenRows, which has large groups ordered on
 * a worker and shows them when ready. Around a scan, rememberOutline stores the rows as paths and
 * restoreOutline finds them again in the new tree.
 */
#include "SpaceLensSession.h"

#include <CommonUI/FileActions.h>
#include <FileScanKit/Log.h>
#include <Services/Pasteboard.h>
#include <Text/Lists.h>
#include <algorithm>

// What is open, selected and scrolled to in the outline.
namespace norvale {

std::optional<SpaceSelection> SpaceLensSession::selection() const {
    if (selectedRows->size() != 1) return std::nullopt;
    // Still empty if the one row stands for a group or for unscanned space.
    return selectedRows->begin()->selection();
}

void SpaceLensSession::openWayTo(const SpaceSelection& item, std::set<SpaceRow>& open) const {
    const auto& folder = map()->folder(item.parent);
    // An item that is missing from its folder's rows sits in the group of smaller items, so that
    // group has to be open too.
    const bool isListed = std::ranges::count(*folder.rows, SpaceRow::of(item)) > 0;
    if (!isListed && folder.smaller) open.insert(SpaceRow::smallerItemsOf(item.parent));
}

void SpaceLensSession::select(const std::optional<SpaceSelection>& item) {
    // selection() is empty for several rows as well as for none. With three rows selected,
    // select(nullopt) must go on and clear them.
    if (item == selection() && (item || selectedRows->empty())) return;
    if (!item || !map()) {
        selectedRows = std::set<SpaceRow>();
        return;
    }
    auto open = *openRows_;
    openWayTo(*item, open);
    // Climbs from the item to the open folder. For A/B/C/x with A open, it opens C, then B, and
    // stops at A. If it passes the root instead, nothing is changed.
    for (auto inside = item->parent; inside != folder();) {
        const auto parent = map()->tree().parent(inside);
        if (!parent) return; // not in the open folder
        const SpaceSelection holder{inside, *parent};
        open.insert(SpaceRow::of(holder));
        openWayTo(holder, open);
        inside = *parent;
    }
    setOpenRows(std::move(open));
    selectedRows = std::set{SpaceRow::of(*item)};
}

void SpaceLensSession::setOpenRows(std::set<SpaceRow> rows) {
    if (!map()) return;
    // Compared with the old set, so a group that is already open isn't ordered again.
    for (const SpaceRow& row : rows)
        if (!openRows_->contains(row) && map()->needsWorker(row)) mac::start(orderRows(row));
    openRows_ = std::move(rows);
}

mac::Task<> SpaceLensSession::orderRows(SpaceRow smaller) {
    // Holds on to the map the row belongs to, even if another one is shown before the worker ends.
    // The rows are stored in that map, and observers are told only if it is still the one shown.
    const auto shown = map_.get();
    auto rows = co_await mac::onWorker(
        [&, items = *shown->folder(smaller.parent).smaller] { return SpaceMap::smallerRows(items, shown->tree()); });
    shown->setChildren(smaller, std::move(rows));
    if (map_.get() == shown) openRows_.edit([](auto&) {}); // the same rows, with more inside
}

void SpaceLensSession::activate(const SpaceRow& row) {
    if (!map()) return;
    if (row.kind == SpaceRow::Kind::smaller) {
        auto rows = *openRows_;
        // erase gives 0 for a closed group, which is then opened; otherwise it has just been
        // closed.
        if (rows.erase(row) == 0) rows.insert(row);
        setOpenRows(std::move(rows));
    } else if (row.kind == SpaceRow::Kind::directory && map()->canOpen(row)) {
        open({row.index});
    } else {
        FileActions::reveal(paths({row}));
    }
}

// Rows that stand for no item are left out. The set sorts by path, so orderedPaths is the one to
// use for the order on screen.
std::set<std::string> SpaceLensSession::paths(const std::set<SpaceRow>& rows) const {
    std::set<std::string> paths;
    for (const SpaceRow& row : rows)
        if (auto item = row.selection(); item && map()) paths.insert(item->path(map()->tree()));
    return paths;
}

void SpaceLensSession::copyPaths(const std::set<SpaceRow>& rows) const {
    mac::Pasteboard::general().setText(mac::joinedTexts(orderedPaths(rows, rows.size()), "\n"));
}

void SpaceLensSession::quickLook(const std::set<SpaceRow>& rows) {
    if (const auto first = orderedPaths(rows, 1); !first.empty()) quickLookPath = first.front();
}

std::vector<std::string> SpaceLensSession::orderedPaths(const std::set<SpaceRow>& rows, std::size_t count) const {
    std::vector<std::string> paths;
    // Walks the rows as they are shown, a row before its contents, and enters only open ones. With
    // A open over A1 and A2, then B, the selection {B, A2} gives A2, B. A count of 1 stops at the
    // first hit.
    const auto addFrom = [&](this const auto& self, const std::vector<SpaceRow>& list) -> void {
        for (const SpaceRow& row : list) {
            if (paths.size() == count) return;
            const auto item = row.selection();
            if (item && rows.contains(row)) paths.push_back(item->path(map()->tree()));
            if (const auto inside = openRows_->contains(row) ? map()->children(row) : nullptr) self(*inside);
        }
    };
    if (map()) addFrom(*map()->folder(folder()).rows);
    return paths;
}

std::optional<SpaceLensSession::OutlineMemory> SpaceLensSession::rememberOutline() const {
    OutlineMemory memory{.folder = map()->tree().directoryPath(folder()), .scrollPlace = scrollPlace};
    // Relies on a group row having the number of its folder in index.
    for (const SpaceRow& row : *openRows_)
        memory.openRows.emplace_back(row.kind, map()->tree().directoryPath({row.index}));
    return memory;
}

void SpaceLensSession::restoreOutline() {
    // The memory is used up even if it doesn't fit, so it can't turn up after a later scan.
    const auto memory = std::exchange(outlineMemory_, std::nullopt);
    const auto& tree = map()->tree();
    if (!memory || memory->folder != tree.directoryPath(folder())) return;
    std::set<SpaceRow> rows;
    for (const auto& [kind, path] : memory->openRows) {
        const auto directory = tree.directoryAtPath(path);
        if (!directory) continue;
        if (kind == SpaceRow::Kind::smaller)
            rows.insert(SpaceRow::smallerItemsOf(*directory));
        else if (auto parent = tree.parent(*directory))
            rows.insert(SpaceRow::of({*directory, *parent}));
    }
    // The new map may have no such group any more, and orderRows would dereference it.
    std::erase_if(rows, [&](const SpaceRow& row) {
        return row.kind == SpaceRow::Kind::smaller && !map()->folder(row.parent).smaller;
    });
    setOpenRows(std::move(rows));
    scrollPlace = memory->scrollPlace;
}

// The item is a copy, so it outlasts the search result it came from. Its folder is opened first,
// because select gives up on items outside the open folder.
void SpaceLensSession::showInList(SpaceSelection item) {
    search.setText("");
    open(item.parent);
    select(item);
    Log::diskAnatomy.info("Search: showing result in list");
}

} // namespace norvale
