#include "LoginItemRow.h"

#include <Text/Lists.h>
#include <Text/Localized.h>

#include <vector>

namespace norvale {

using mac::localized;

namespace {

constexpr const char* noText = "–";

std::string triggerText(LaunchTrigger trigger, LoginItemKind kind) {
    switch (trigger) {
    case LaunchTrigger::atLogin:
        return kind == LoginItemKind::systemDaemon ? localized("At startup") : localized("At login");
    case LaunchTrigger::schedule: return localized("On a schedule");
    case LaunchTrigger::fileChange: return localized("When files change");
    case LaunchTrigger::onDemand: return localized("On demand");
    }
    return {};
}

std::string offHelp(LoginItemControl::Kind control) {
    switch (control) {
    case LoginItemControl::Kind::openAtLogin:
    case LoginItemControl::Kind::launchAgent: return localized("Turned off. You can turn it on again here.");
    case LoginItemControl::Kind::removeOnly:
        return localized("Removed from Open at Login. Add it back in System Settings.");
    case LoginItemControl::Kind::locked: return localized("Turned off in System Settings.");
    }
    return {};
}

} // namespace

std::string LoginItemRow::developer() const { return item.developer.value_or(noText); }

std::string LoginItemRow::kindText() const {
    switch (item.kind) {
    case LoginItemKind::openAtLogin: return localized("Application");
    case LoginItemKind::userAgent: return localized("Agent (this user)");
    case LoginItemKind::systemAgent: return localized("Agent (all users)");
    case LoginItemKind::systemDaemon: return localized("System daemon");
    case LoginItemKind::embedded: return localized("Inside the app");
    }
    return {};
}

std::string LoginItemRow::startsText() const {
    std::vector<std::string> texts;
    for (const LaunchTrigger trigger : item.triggers) // a set keeps them in the order of their declaration
        texts.push_back(triggerText(trigger, item.kind));
    return texts.empty() ? noText : mac::joinedTexts(texts, ", ");
}

std::string LoginItemRow::statusText() const {
    if (item.isBroken) return localized("Program missing");
    const std::string state = item.state == LoginItemState::on    ? localized("On")
                              : item.state == LoginItemState::off ? localized("Off")
                                                                  : localized("Unknown");
    return item.isRunning ? localized("%@ · Running", state) : state;
}

std::string LoginItemRow::statusHelp() const {
    if (item.isBroken) return localized("The program this item starts is no longer on your Mac.");
    switch (item.state) {
    case LoginItemState::on: return localized("Allowed to start by itself.");
    case LoginItemState::off: return offHelp(item.control.kind);
    case LoginItemState::unknown: return localized("macOS did not report whether this item is on or off.");
    }
    return {};
}

} // namespace norvale
