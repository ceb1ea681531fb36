/*
 * Turns kinds, readings, locks and removal outcomes into the sentences the user reads. One table
 * holds the symbol, count format and help text of each kind, and the public functions pick from it
 * and localize what they pick. Functions that may have nothing to say return an empty optional, so
 * callers can leave out the line.
 */
#include "PrivacyTexts.h"

#include <Text/Bytes.h>
#include <Text/Localized.h>

#include <fmt/format.h>
#include <fmt/ranges.h>

namespace norvale {

using mac::localized;

namespace {

// Holds views of string literals, which last as long as the program. That is why symbol() can
// return one from a temporary. Text built at run time must not go in here.
struct KindTexts {
    std::string_view symbol, count, help;
};

// Returns keys that are not localized yet; help() and reading() do that. The count needs its %lld,
// since reading() passes the amount to it.
KindTexts textsOf(PrivacyTraceKind kind) {
    switch (kind) {
    case PrivacyTraceKind::history:
        return {"clock", "%lld pages",
                "Forgets the pages you visited and your searches. Bookmark icons come back as you visit the sites."};
    case PrivacyTraceKind::searches:
        return {"magnifyingglass", "%lld searches",
                "Forgets search suggestions. Search pages stay in Browsing History."};
    case PrivacyTraceKind::downloads:
        return {"arrow.down.circle", "%lld items", "Clears the list only. Downloaded files stay on your Mac."};
    case PrivacyTraceKind::cookies: return {"person.badge.key", "%lld cookies", "Signs you out of websites."};
    case PrivacyTraceKind::formEntries:
        return {"character.cursor.ibeam", "%lld entries",
                "Forgets text you typed into forms. Passwords, cards and addresses stay."};
    case PrivacyTraceKind::recentTabs:
        return {"rectangle.on.rectangle", "%lld tabs",
                "Tabs that are open now or were closed recently will not come back."};
    case PrivacyTraceKind::siteData:
        return {"internaldrive", "%lld items", "Websites lose settings and offline content, and some sign you out."};
    case PrivacyTraceKind::recentApplications:
        return {"app.badge", "%lld apps", "Clears the list in the Apple menu. Nothing else is removed."};
    case PrivacyTraceKind::recentDocuments:
        return {"doc", "%lld items", "Clears the list in the Apple menu. Nothing else is removed."};
    case PrivacyTraceKind::recentServers:
        return {"server.rack", "%lld servers", "Clears the list in the Apple menu. You can still connect by address."};
    // The last kind leaves the switch and is answered below, so the function returns a value on
    // each path. Without a default label, the compiler can warn when a new kind has no case.
    case PrivacyTraceKind::appRecentDocuments: break;
    }
    return {"filemenu.and.selection", "%lld apps", "Clears File > Open Recent in your apps. Your files stay."};
}

std::string reason(PrivacyRemovalFailure failure) {
    switch (failure) {
    case PrivacyRemovalFailure::appOpen: return localized("not removed because the app is open.");
    case PrivacyRemovalFailure::unknownFormat:
        return localized("stored in a format Norvale does not support. Nothing was changed.");
    case PrivacyRemovalFailure::damaged: return localized("the data is damaged, so it was left as it was.");
    case PrivacyRemovalFailure::notAllowed: return localized("not removed because it is locked or already gone.");
    case PrivacyRemovalFailure::notWritable: break;
    }
    // The answer for notWritable, and for a value that no case covers.
    return localized("macOS did not allow the change, or the disk is full.");
}

} // namespace

std::string_view PrivacyTexts::symbol(PrivacyTraceKind kind) { return textsOf(kind).symbol; }
std::string PrivacyTexts::help(PrivacyTraceKind kind) { return localized(textsOf(kind).help); }

std::optional<std::string> PrivacyTexts::reading(const PrivacyTrace& trace) {
    const TraceReading& reading = trace.reading;
    // Tested before the amount, so that data that couldn't be read isn't reported as "None".
    if (reading.kind == TraceReading::Kind::unavailable) return std::nullopt;
    // Holds for bytes as well as for counts: an amount of 0 reads "None" and not as a size of
    // zero.
    if (reading.amount == 0) return localized("None");
    if (reading.kind == TraceReading::Kind::bytes) return mac::byteCount(reading.amount);
    // With cookies and an amount of 12, the format "%lld cookies" gives "12 cookies".
    return localized(textsOf(trace.kind).count, reading.amount);
}

std::string PrivacyTexts::lock(const TraceLock& lock) {
    switch (lock.kind) {
    case TraceLock::Kind::synced:
        return localized("Synced with your Google Account. Clear it in Chrome, or it may come back.");
    case TraceLock::Kind::notSupported: return localized("Norvale does not remove this. Clear it in the browser.");
    case TraceLock::Kind::unreadable: break;
    }
    // Only an unreadable trace gets here, and only then does the failure say why. For the other
    // locks, the kind alone decides the text.
    switch (lock.failure) {
    case TraceFailure::noAccess: return localized("Norvale has no access to this data.");
    case TraceFailure::unknownFormat:
        return localized("This browser version stores it in a format Norvale does not support.");
    case TraceFailure::inUse: break;
    }
    return localized("The browser is using this data right now.");
}

std::optional<std::string> PrivacyTexts::problem(const PrivacyRemovalOutcome& outcome) {
    const PrivacyRemovalResult& result = outcome.result;
    if (result == PrivacyRemovalResult::removed) return std::nullopt;
    // A partial removal tells how many are left and doesn't look at the failure, which is used
    // only when the removal failed altogether.
    const auto why = result.kind == PrivacyRemovalResult::partly
                         ? localized("%lld left. Quit the apps that are open and try again.", result.left)
                         : reason(result.failure);
    // With 3 cookies left in a source named Safari, the line starts "Safari, Cookies: 3 left."
    return fmt::format("{}, {}: {}", outcome.sourceName, title(outcome.id.kind), why);
}

std::optional<std::string> PrivacyTexts::removed(const std::vector<PrivacyRemovalOutcome>& outcomes) {
    std::vector<std::string> titles;
    // Partial removals don't count as removed here; problem() reports them.
    for (const PrivacyRemovalOutcome& outcome : outcomes)
        if (outcome.result == PrivacyRemovalResult::removed) titles.push_back(title(outcome.id.kind));
    if (titles.empty()) return std::nullopt;
    return localized("Removed: %@", fmt::format("{}", fmt::join(titles, ", ")));
}

// With nothing checked, the text becomes a prompt and not "0 checked".
std::string PrivacyTexts::checked(std::size_t count) {
    return count == 0 ? localized("Check the traces to remove") : localized("%lld checked", count);
}

std::string PrivacyTexts::confirmation(const std::vector<std::string>& appsToQuit, bool asksUser, bool closesTabs) {
    // The sentences follow a fixed order: the warning, one for each app, then the tabs. For Safari
    // alone, with asksUser false and closesTabs true, it reads: "This cannot be undone. Safari
    // will quit first. Tabs that are open now will not come back."
    std::vector<std::string> sentences{localized("This cannot be undone.")};
    for (const std::string& app : appsToQuit)
        sentences.push_back(asksUser ? localized("You will be asked to quit %@ first.", app)
                                     : localized("%@ will quit first.", app));
    if (closesTabs) sentences.push_back(localized("Tabs that are open now will not come back."));
    return fmt::format("{}", fmt::join(sentences, " "));
}

} // namespace norvale
