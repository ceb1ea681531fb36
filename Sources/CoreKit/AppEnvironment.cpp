/*
 * Collects what the program can tell about itself and writes it as one line for the log. of()
 * fills the fields from the bundle and the sandbox check, with fallback texts for missing bundle
 * entries. launchSummary() prints those fields and asks only then for the system version,
 * architecture, process id and language.
 */
#include "AppEnvironment.h"

#include "LogFormat.h"

#include <Data/CaseNames.h>
#include <Files/Attributes.h>
#include <Services/System.h>
#include <Services/Users.h>

#include <fmt/format.h>
#include <unistd.h>

namespace norvale {

namespace {

// A missing path and a file whose status can't be read both end as no date; the error value 0 is
// never looked at.
std::optional<mac::Date> modificationDate(const std::optional<std::string>& path) {
    auto status = path ? mac::fileStatus(*path) : std::unexpected(0);
    if (!status) return {};
    return status->modified;
}

} // namespace

AppEnvironment AppEnvironment::of(Edition edition, const mac::Bundle& bundle) {
    return {
        .edition = edition,
        .isSandboxed = detectSandbox(),
        .appName = appNameOf(bundle),
        .bundleIdentifier = bundle.identifier().value_or("unknown"),
        .version = bundle.infoText("CFBundleShortVersionString").value_or("?"),
        .build = bundle.infoText("CFBundleVersion").value_or("?"),
        .executableDate = modificationDate(bundle.executablePath()),
    };
}

std::string AppEnvironment::appNameOf(const mac::Bundle& bundle) {
    // The display name wins; CFBundleName is asked for only when there is none.
    if (auto name = bundle.localizedInfoText("CFBundleDisplayName")) return *name;
    return bundle.localizedInfoText("CFBundleName").value_or("Norvale");
}

bool AppEnvironment::detectSandbox() { return mac::isSandboxed(); }

std::string AppEnvironment::architecture() { return mac::isTranslatedProcess() ? "x86_64 (Rosetta)" : "x86_64"; }

std::string AppEnvironment::launchSummary() const {
    // Taken from the main bundle, even when of() was given another one. An empty list shows as "?"
    // below, and so does a missing date.
    auto languages = mac::Bundle::main().preferredLocalizations();
    return fmt::format(
        "Launch: {} {} ({}) edition={} sandboxed={} bundle={} built={} macOS={} arch={} pid={} language={}", appName,
        version, build, mac::caseName(edition), isSandboxed, bundleIdentifier,
        executableDate ? LogTimestamp::string(*executableDate) : "?", mac::systemVersionText(), architecture(),
        getpid(), languages.empty() ? "?" : languages.front());
}

} // namespace norvale
