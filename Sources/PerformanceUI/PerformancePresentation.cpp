/*
 * Puts the findings of PerformanceAdvisor and the outcomes of quitting into words. The functions
 * read nothing but their arguments and change nothing, so views can call them on each drawing.
 * Durations and sizes go through durationText() and memoryText(), which keeps them alike across
 * the page. The QuitReport functions at the end give one sentence, and after a failure also a
 * notice with a title.
 */
#include "PerformancePresentation.h"

#include <CommonUI/ByteText.h>
#include <Data/Match.h>
#include <Text/Lists.h>
#include <Text/Localized.h>

#include <algorithm>

namespace norvale {

using mac::localized;
using PerformancePresentation::durationText, PerformancePresentation::memoryText;

namespace {

// "Most of the last" is true because of isBusy() in PerformanceAdvisor: the reason is given only
// when the average since the app started reaches half a processor. The advice depends on whether
// the app can be quit at all.
std::string busyText(const AppLoad& app) {
    return localized("It has been keeping the processor busy for most of the last %@.",
                     durationText(app.awakeSeconds)) +
           " " +
           (app.quittable ? localized("It may be stuck; try restarting it.")
                          : localized("If this continues, restart your Mac."));
}

// The placeholders are filled in this order: the helper's name, memory and running time, then the
// name of the app to restart.
std::string grownText(const ProcessLoad& helper, const AppLoad& app) {
    return localized(
        "Its helper “%@” alone uses %@ and has been running for %@. Restarting %@ usually gives that memory "
        "back.",
        helper.name(), memoryText(helper.memoryBytes), durationText(helper.awakeSeconds), app.name);
}

} // namespace

// The memory reason adds no sentence, as the card shows that figure already. With memory alone the
// text is the advice to quit; with memory, grownHelper and constantCPU it is two sentences, the
// helper's first.
std::string explanation(const HeavyApp& heavy) {
    std::vector<std::string> texts;
    for (const HeavyReason& reason : heavy.reasons) {
        if (reason.kind == HeavyReason::Kind::constantCPU) texts.push_back(busyText(heavy.app));
        if (reason.kind == HeavyReason::Kind::grownHelper) texts.push_back(grownText(reason.helper, heavy.app));
    }
    return texts.empty() ? localized("Quit it when you are not using it.") : mac::joinedTexts(texts, " ");
}

// True when at least one reason is something other than memory. With no reasons at all, all_of
// holds and the answer is no.
bool suggestsRestart(const HeavyApp& heavy) {
    return heavy.app.quittable && !std::ranges::all_of(heavy.reasons, [](const HeavyReason& reason) {
               return reason.kind == HeavyReason::Kind::memory;
           });
}

std::string title(SystemFeature feature) {
    switch (feature) {
    case SystemFeature::animatedWallpaper: return localized("Animated wallpaper");
    case SystemFeature::spotlight: return localized("Spotlight indexing");
    case SystemFeature::siriAndIntelligence: return localized("Siri & Apple Intelligence");
    case SystemFeature::photoAnalysis: break;
    }
    return localized("Photo analysis");
}

std::string advice(SystemFeature feature) {
    switch (feature) {
    case SystemFeature::animatedWallpaper: return localized("Choose a still picture to stop it.");
    case SystemFeature::spotlight:
        return localized("Exclude disks or folders you never search, such as build folders.");
    case SystemFeature::siriAndIntelligence: return localized("Turn it off if you do not use it.");
    case SystemFeature::photoAnalysis: break;
    }
    // Reached by photoAnalysis through break. notableFeatures() leaves that feature out for want
    // of a settings page, so its cards don't show this text.
    return localized("It stops by itself when your photos are done.");
}

// WarningsSection also uses the result to tell its rows apart, so equal warnings must give equal
// texts and different kinds different ones.
std::string message(const PerformanceWarning& warning) {
    return std::visit(
        mac::Match{
            [](const MemoryPressure& pressure) {
                // Any level but critical reads as getting short; warnings() passes on only warning
                // and critical.
                return pressure.level == SystemMemory::Pressure::critical
                           ? localized("Your Mac is out of free memory. Quit the apps you are not using.")
                           : localized("Your Mac is getting short on memory. Quit the apps you are not using.");
            },
            [](const LowDiskSpace& disk) {
                return localized("Only %@ is free on your startup disk. macOS slows down when it is nearly full.",
                                 ByteText::string(disk.freeBytes));
            },
            [](const LongUptime& uptime) {
                return localized("Your Mac has not been restarted for %lld days. A restart clears memory that apps did "
                                 "not give back.",
                                 uptime.days);
            },
            [](const KeepsAwake& awake) {
                // The number of names decides between "is" and "are". The list is not empty, since
                // warnings() adds KeepsAwake only when there is a blocker, and two assertions of
                // one program make a single name.
                return awake.names.size() == 1
                           ? localized("%@ is keeping your Mac from going to sleep.", awake.names.front())
                           : localized("%@ are keeping your Mac from going to sleep.", mac::listed(awake.names));
            },
        },
        warning);
}

namespace PerformancePresentation {

std::string durationText(double seconds) {
    struct Unit {
        double seconds;
        const char* text;
    };
    // The largest unit must come first, because the first one that fits at least once is used and
    // the remainder is dropped. 7300 seconds give 0 days, then 2 hours, and the 100 seconds left
    // over are not mentioned. For 59 seconds, zero or a negative number no unit fits.
    constexpr Unit units[] = {{86400, "%lld days"}, {3600, "%lld hours"}, {60, "%lld minutes"}};
    for (const Unit& unit : units)
        if (const auto count = static_cast<std::int64_t>(seconds / unit.seconds); count > 0)
            return localized(unit.text, count);
    return localized("Less than a minute");
}

std::string memoryText(std::int64_t bytes) { return mac::byteCount(bytes, mac::ByteStyle::memory); }

// An unknown pressure becomes the bare word "Memory", so that summary() can still go on with the
// sizes.
static std::string pressureText(std::optional<SystemMemory::Pressure> pressure) {
    if (!pressure) return localized("Memory");
    switch (*pressure) {
    case SystemMemory::Pressure::normal: return localized("Memory is fine");
    case SystemMemory::Pressure::warning: return localized("Memory is getting short");
    case SystemMemory::Pressure::critical: break;
    }
    return localized("Memory is full");
}

std::string summary(const std::optional<SystemMemory>& memory) {
    // The case before the first measurement, and when the memory figures could not be read.
    if (!memory) return localized("What slows your Mac down, and what you can do about it");
    return localized("%@ · %@ installed · %@ moved to disk", pressureText(memory->pressure),
                     memoryText(memory->totalBytes), memoryText(memory->swapUsedBytes));
}

QuitReport hasQuit(const std::string& app, bool wasRestarted, std::optional<std::int64_t> before,
                   std::optional<std::int64_t> after) {
    const auto sentence = wasRestarted ? localized("%@ was restarted.", app) : localized("%@ quit.", app);
    // A missing or zero figure from before makes the comparison pointless, and this check is also
    // what allows *before below. A figure of 0 afterwards is fine and is shown.
    if (!after || before.value_or(0) <= 0) return {sentence};
    return {sentence + " " + localized("Its memory went from %@ to %@.", memoryText(*before), memoryText(*after))};
}

// The same text serves as the report's sentence and as the body of the notice, where a title goes
// before it.
QuitReport couldNotQuit(const std::string& app) {
    const auto text = localized("Norvale could not quit %@. Quit it yourself, then measure again.", app);
    return {text, ModuleNoticeText{localized("%@ did not quit", app), text, {}}};
}

// For an outcome that is still open: unlike couldNotQuit(), it does not say that quitting failed,
// as the app may be waiting for an answer about unsaved changes.
QuitReport mayStillBeOpen(const std::string& app) {
    return {localized("%@ may still be open.", app),
            ModuleNoticeText{localized("%@ did not quit yet", app),
                             localized("%@ may still be open. It may be asking you to save your changes. Quit it "
                                       "yourself, then measure again.",
                                       app),
                             {}}};
}

// Here the quit itself worked, so the advice is to open the app by hand and not to quit it again.
QuitReport didNotOpenAgain(const std::string& app) {
    return {localized("%@ quit but could not be opened again.", app),
            ModuleNoticeText{localized("%@ did not open again", app),
                             localized("%@ quit, but Norvale could not open it again. Open it yourself from the "
                                       "Applications folder.",
                                       app),
                             {}}};
}

} // namespace PerformancePresentation

} // namespace norvale
