/*
 * Turns one login item on or off in the way that its control names: launch agents through launchd,
 * list entries through the editor of "Open at Login" on a worker. For list entries the store keeps
 * the way back: an app is noted there before it leaves the list, and the note goes only once the
 * app is listed again.
 */
#include "LoginItemSwitcher.h"

#include "Log.h"

#include <LaunchdKit/LaunchdPlist.h>

#include <algorithm>
#include <fmt/format.h>

namespace norvale {

mac::Task<LoginItemSwitchResult> LoginItemSwitcher::switchItem(LoginItem item, bool on) const {
    using Kind = LoginItemControl::Kind;
    // Stays so for a locked item, and for turning on an item that can only be removed.
    auto result = LoginItemSwitchResult::failed;
    const Kind kind = item.control.kind;
    if (kind == Kind::launchAgent)
        result = co_await switchAgent(item, on);
    else if (kind == Kind::openAtLogin || (kind == Kind::removeOnly && !on))
        result = co_await mac::onWorker([&] { return switchOpenAtLogin(item, on); }) ? LoginItemSwitchResult::done
                                                                                     : LoginItemSwitchResult::failed;
    Log::loginItems.info(fmt::format("Switch: {} \"{}\" on={} result={} label={}", mac::caseName(item.kind), item.name,
                                     on, mac::caseName(result), item.label.value_or("-")));
    co_return result;
}

mac::Task<LoginItemSwitchResult> LoginItemSwitcher::switchAgent(const LoginItem& item, bool on) const {
    if (!agents || !item.label || !LaunchdLabel::isValid(*item.label) || !item.url)
        co_return LoginItemSwitchResult::failed;
    if (on) co_return co_await agents->enableAgent(*item.label, *item.url);
    co_return co_await agents->disableAgent(*item.label);
}

bool LoginItemSwitcher::switchOpenAtLogin(const LoginItem& item, bool on) const {
    return item.url && (on ? turnOn(*item.url) : turnOff(item));
}

bool LoginItemSwitcher::turnOn(const std::string& path) const {
    if (!editor->add(path)) return false;
    // All notes for the path go, and only after the app was added; if adding fails they are still
    // there for another try.
    for (const RemovedLoginItem& record : recordsOf(path))
        store.remove(record.id);
    return true;
}

bool LoginItemSwitcher::turnOff(const LoginItem& item) const {
    auto records = recordsOf(*item.url); // in the file, too: only `addNow` adds any
    if (records.empty()) {
        records.push_back({mac::Uuid::random(), item.name, *item.url, mac::now()});
        // Without a stored note the app stays on the list, since nothing would remain from which
        // to add it again.
        if (!store.addNow(records.front())) return false;
    }
    if (editor->remove(*item.url)) return true;
    // The app may have left the list even so. It is forgotten only once it is surely listed.
    if (editor->add(*item.url)) store.remove(records.front().id);
    // The switch has failed either way. If adding failed as well, the note is kept.
    return false;
}

std::vector<RemovedLoginItem> LoginItemSwitcher::recordsOf(const std::string& path) const {
    auto records = store.load();
    std::erase_if(records, [&](const RemovedLoginItem& record) { return record.path != path; });
    return records;
}

} // namespace norvale
