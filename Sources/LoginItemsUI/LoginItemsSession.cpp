/*
 * Holds the state behind the login items screen: the last scan, the rows derived from it, switches
 * under way and the ledger of known items. refresh starts a numbered scan and cancels the one
 * before; its result is cleaned up against pending switches and the removed-items store, then
 * published. A switch marks its item as pending, waits for the switcher and starts another scan,
 * whose number tells when the mark can go. Actions on rows go through targetRows, which works on
 * what is currently shown.
 */
#include "LoginItemsSession.h"

#include "LoginItemTexts.h"

#include <CommonUI/FileActions.h>
#include <CoreKit/AppEnvironment.h>
#include <Data/Json.h>
#include <LoginItemsKit/Log.h>
#include <LoginItemsKit/LoginItemsScanner.h>
#include <SectionKit/HistoryFile.h>
#include <SectionKit/TableExporter.h>
#include <Services/Pasteboard.h>
#include <Services/Settings.h>
#include <Services/Workspace.h>
#include <Text/Compare.h>
#include <Text/Dates.h>
#include <Text/Lists.h>
#include <Text/Localized.h>
#include <Views/SortRows.h>

#include <algorithm>

namespace norvale {

using mac::localized;

namespace {

// The ledger is found again under this key; with another one, the app would start with an empty
// ledger.
constexpr std::string_view ledgerKey = "LoginItems.ledger";
constexpr std::size_t mostRemovedItems = 200;
const std::string startupDisk = "/";

// Missing, unreadable or unexpected data gives an empty ledger, so a damaged setting can't keep
// the session from starting.
LoginItemLedger savedLedger() {
    const auto saved = mac::Settings::standard().data(ledgerKey);
    const auto json = saved ? mac::decode(*saved) : std::unexpected(std::string());
    return json ? LoginItemLedger::fromJson(*json).value_or(LoginItemLedger()) : LoginItemLedger();
}

// An entry that was taken off "Open at Login" and is still listed so that it can be added back.
bool isRemoved(const LoginItem& item) { return item.control.isListEntry() && item.state == LoginItemState::off; }

// Looks in name, developer and label. Kind, status and paths are not searched.
bool isMatch(const LoginItem& item, const mac::TextSearch& search) {
    return search.isIn(item.name) || search.isIn(item.developer.value_or("")) || search.isIn(item.label.value_or(""));
}

} // namespace

// switcher_ is given removedStore_, so the store has to stay declared before it in the class:
// members are initialized in the order of declaration, not of this list.
LoginItemsSession::LoginItemsSession(AccessStore& store, std::shared_ptr<LaunchAgentSwitching> agentSwitch,
                                     std::shared_ptr<OpenAtLoginEditing> openAtLogin) :
    access(store),
    removedStore_(historyFile("removed-login-items.json"), mostRemovedItems, Log::loginItems, "Removed login items"),
    switcher_{std::move(agentSwitch), removedStore_, std::move(openAtLogin)},
    ledger_(savedLedger()) {}

// The scan

void LoginItemsSession::refresh() {
    task_.cancel();
    isSearching_ = true;
    needsDiskAccess_ = !access.hasVolumeAccess(startupDisk);
    // The number is raised before the scan starts, so each scan has its own and a later one has a
    // higher one. performSwitch relies on that.
    task_ = mac::start(runScan(++scanNumber_));
}

// The search runs on a worker; everything after the co_await changes the session's state and is
// skipped if the scan was cancelled.
mac::Task<> LoginItemsSession::runScan(std::uint64_t number) {
    LoginItemsScanner scanner(access.homeDirectory);
    scanner.canSwitchAgents = switcher_.agents != nullptr;
    scanner.canAddToOpenAtLogin = !AppEnvironment::detectSandbox();
    // Still true after a first scan that was cancelled, because scan_ is set at the very end.
    const bool isFirst = !scan();
    // The store is copied into the lambda, so the worker doesn't reach into the session for it.
    // The scanner lives in the coroutine's frame and can be captured by reference.
    auto found = co_await mac::onWorker([&, store = removedStore_] {
        scanner.removed = store.load();
        return scanner.scan(isFirst);
    });
    // isSearching_ stays true on purpose, as the next scan is already running.
    if (mac::isCancelled()) co_return; // by the next scan, which says more

    // A switch that ended before scan 5 has shownBy 5 and is dropped when scan 5 ends, or scan 6
    // if that replaced it. Entries without shownBy belong to switches that still run, so they
    // stay.
    pendingStates_.edit([&](auto& pending) {
        std::erase_if(pending,
                      [&](const auto& entry) { return entry.second.shownBy && *entry.second.shownBy <= number; });
    });
    // Has to come after the pending states are cleaned up, because it passes over items that are
    // still pending.
    forgetRelistedEntries(found);
    recordInLedger(found);
    scan_ = std::move(found);
    isSearching_ = false;
    IDs selected;
    // Drops ids that no longer exist from the selection. It goes through all rows, not just those
    // shown, so a search doesn't cost hidden rows their selection.
    for (const LoginItemRow& row : allRows())
        if (selection->contains(row.id())) selected.insert(row.id());
    selection = std::move(selected);
}

/// An item that is being switched is left out: the scan may have read the list before the item was taken off it.
void LoginItemsSession::forgetRelistedEntries(const LoginItemsScan& scan) const {
    std::vector<std::string> names;
    for (const RemovedLoginItem& record : RemovedLoginItem::listedAgain(removedStore_.load(), scan.items)) {
        // A record holds a path, while pending states go by item id, so the id is built the same
        // way as for an item of that kind.
        if (pendingState(LoginItem::makeID(LoginItemKind::openAtLogin, record.path))) continue;
        removedStore_.remove(record.id);
        names.push_back('"' + record.name + '"');
    }
    if (!names.empty()) Log::loginItems.info("Added back to Open at Login: [" + mac::joinedTexts(names, ", ") + "]");
}

void LoginItemsSession::recordInLedger(const LoginItemsScan& scan) {
    // Works on a copy and compares, so that a scan without news neither writes the settings nor
    // touches the observed ledger.
    LoginItemLedger ledger = ledger_;
    ledger.update(scan, mac::now());
    if (ledger == *ledger_) return;
    mac::Settings::standard().setData(ledgerKey, mac::encodeCompact(ledger.toJson()));
    ledger_ = std::move(ledger);
}

void LoginItemsSession::grantHomeAccess() {
    access.grantHomeAccess();
    // Asks for the state afterwards, since the user may have declined.
    if (access.homeAccess() == HomeAccessState::granted) refresh();
}

void LoginItemsSession::grantDiskAccess() {
    if (access.grantVolumeAccess(startupDisk)) refresh();
}

// The list

LoginItemsSession::Rows LoginItemsSession::allRows() const {
    Rows all;
    std::map<std::string, std::size_t> counts;
    // Numbers items with the same id in scan order: three times "a" gives the copies 0, 1 and 2,
    // and so the row ids "a", "a #1" and "a #2".
    if (scan())
        for (const LoginItem& item : scan()->items)
            all.push_back({item, counts[item.id]++});
    return all;
}

// Computes one section for the derived rows: picks the group, applies the search and sorts.
LoginItemsSession::Rows LoginItemsSession::shownRows(bool background) const {
    Rows shown = allRows();
    const mac::TextSearch search(*searchText);
    std::erase_if(shown, [&](const LoginItemRow& row) {
        // Every kind except openAtLogin belongs to the background group.
        const bool isOfGroup = (row.item.kind != LoginItemKind::openAtLogin) == background;
        return !isOfGroup || !(searchText->empty() || isMatch(row.item, search));
    });
    // Names are sorted by their Finder key, the other columns by the text they show. The keys are
    // the ones that the table's columns use.
    mac::sortRows<LoginItemRow>(shown, *sortOrder,
                                {{"name", [](const LoginItemRow& row) { return mac::finderSortKey(row.name()); }},
                                 {"developer", &LoginItemRow::developer},
                                 {"type", &LoginItemRow::kindText},
                                 {"starts", &LoginItemRow::startsText},
                                 {"status", &LoginItemRow::statusText}});
    return shown;
}

// Looks at the whole scan rather than the rows shown, so the width of the table's first column
// doesn't jump during a search.
bool LoginItemsSession::hasRemoveOnlyItems() const {
    return scan() && std::ranges::any_of(scan()->items, [](const LoginItem& item) {
               return item.control.kind == LoginItemControl::Kind::removeOnly;
           });
}

bool LoginItemsSession::isNew(const LoginItem& item) const { return ledger_->isNew(item, mac::now()); }

// Switching

std::optional<bool> LoginItemsSession::pendingState(const std::string& id) const {
    // No value means that nothing is pending; false means that turning off is pending.
    const auto pending = pendingStates_->find(id);
    return pending == pendingStates_->end() ? std::nullopt : std::optional(pending->second.isOn);
}

void LoginItemsSession::switchItem(const LoginItem& item, bool on) {
    if (item.control.kind == LoginItemControl::Kind::locked || pendingState(item.id)) return;
    // Set before the task starts, so a second click finds the item pending and is ignored. No
    // shownBy yet: scans that end meanwhile must not clear it.
    pendingStates_.edit([&](auto& pending) { pending[item.id] = {on, std::nullopt}; });
    switchNotice_ = std::nullopt;
    mac::start(performSwitch(item, on));
}

// Takes the item by value, because the caller's reference may be gone by the time the switcher
// answers.
mac::Task<> LoginItemsSession::performSwitch(LoginItem item, bool on) {
    const LoginItemSwitchResult result = co_await switcher_.switchItem(item, on);
    changedIDs_.edit([&](IDs& ids) { ids.insert(item.id); });
    switchNotice_ = LoginItemTexts::switchNotice(item, on, result);
    switchProblem = LoginItemTexts::switchProblem(item, on, result);
    refresh();
    // Must follow refresh, which raises scanNumber_. Before it, the number would be that of a scan
    // that may have read the old state.
    pendingStates_.edit([&](auto& pending) { pending[item.id].shownBy = scanNumber_; });
}

// Changes nothing itself. It shows the app's file, if known, and opens the settings where the user
// adds it; a later scan then finds it.
void LoginItemsSession::addBackInSystemSettings(const LoginItem& item) const {
    if (item.url) FileActions::reveal({*item.url});
    openSystemSettings();
    Log::loginItems.info("Add back in System Settings: \"" + item.name + '"');
}

void LoginItemsSession::openSystemSettings() const { mac::openLoginItemsSettings(); }

// Actions on rows

LoginItemsSession::Rows LoginItemsSession::targetRows(const IDs& ids) const {
    // Starts from the rows shown, "Open at Login" first, so selected rows that the search hides
    // are left out of every action.
    Rows all = rows(false);
    all.insert(all.end(), rows(true).begin(), rows(true).end());
    if (!ids.empty()) std::erase_if(all, [&](const LoginItemRow& row) { return !ids.contains(row.id()); });
    return all;
}

void LoginItemsSession::exportAs(const IDs& ids, ExportFormat format) const {
    const std::string name = localized("Login Items");
    ExportTable table{name + " · " + mac::shortDateAndTime(mac::now()),
                      {localized("Name"), localized("Developer"), localized("Type"), localized("Starts"),
                       localized("Status"), localized("Label"), localized("File"), localized("Program")},
                      {}};
    for (const LoginItemRow& row : targetRows(ids)) {
        const LoginItem& item = row.item;
        // The cells follow the order of the eight headings above. An unknown developer is exported
        // as an empty cell, not as the dash in the table.
        table.rows.push_back({item.name, item.developer.value_or(""), row.kindText(), row.startsText(),
                              row.statusText(), item.label.value_or(""), item.url.value_or(""),
                              item.program.value_or("")});
    }
    TableExporter::exportTable(table, format, TableExporter::datedName(name));
}

void LoginItemsSession::copyPaths(const IDs& ids) const {
    std::vector<std::string> paths;
    // Rows without a file are skipped. Copies of an item each add their path, as this is a list
    // and not a set.
    for (const LoginItemRow& row : targetRows(ids))
        if (row.item.url) paths.push_back(*row.item.url);
    mac::Pasteboard::general().setText(mac::joinedTexts(paths, "\n"));
}

/// Of a helper inside an app the app is shown.
void LoginItemsSession::showInFinder(const IDs& ids) const {
    IDs paths;
    // Checked here because targetRows would take empty ids for all rows and reveal every file.
    if (ids.empty()) return;
    for (const LoginItemRow& row : targetRows(ids)) {
        const bool showsApp = row.item.kind == LoginItemKind::embedded && row.item.application;
        if (const auto& path = showsApp ? row.item.application : row.item.url) paths.insert(*path);
    }
    FileActions::reveal(paths);
}

LoginItemsSession::IDs LoginItemsSession::programPaths(const IDs& ids) const {
    IDs paths;
    if (ids.empty()) return paths;
    for (const LoginItemRow& row : targetRows(ids)) {
        // Apps opened at login and embedded helpers are left out, and so are broken items.
        const bool isJob = row.item.kind != LoginItemKind::openAtLogin && row.item.kind != LoginItemKind::embedded;
        if (isJob && row.item.program && !row.item.isBroken) paths.insert(*row.item.program);
    }
    return paths;
}

bool LoginItemsSession::canShowProgram(const IDs& ids) const { return !programPaths(ids).empty(); }
void LoginItemsSession::showProgramInFinder(const IDs& ids) const { FileActions::reveal(programPaths(ids)); }

// Collects the files of the rows that isRemoved accepts, so a mixed selection gives just its
// removed entries.
LoginItemsSession::IDs LoginItemsSession::removedPaths(const IDs& ids) const {
    IDs paths;
    if (ids.empty()) return paths;
    for (const LoginItemRow& row : targetRows(ids))
        if (isRemoved(row.item) && row.item.url) paths.insert(*row.item.url);
    return paths;
}

bool LoginItemsSession::canRemoveFromList(const IDs& ids) const { return !removedPaths(ids).empty(); }

void LoginItemsSession::removeFromList(const IDs& ids) {
    const IDs paths = removedPaths(ids);
    if (paths.empty()) return;
    // Rows and records are matched by path, so all records with that path go. The scan afterwards
    // reads the store again.
    for (const RemovedLoginItem& record : removedStore_.load())
        if (paths.contains(record.path)) removedStore_.remove(record.id);
    refresh();
}

} // namespace norvale
