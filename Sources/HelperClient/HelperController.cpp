/*
 * Tracks whether the helper is registered, allowed and running, and installs, removes and pings
 * it. refresh() compares the system's status with the stored one; when it turns to enabled, a ping
 * checks that the helper really starts, as being enabled doesn't prove that. Whatever needs the
 * helper's address goes through addressFor, which refuses a build without a team signature.
 * Results for the user go to lastResult_. The tasks capture `this`, so the controller must outlive
 * a ping that is under way.
 */
#include "HelperController.h"

#include "HelperUninstallOperations.h"
#include "HelperWork.h"

#include <Files/Attributes.h>
#include <HelperProtocol/Log.h>
#include <Services/Bundle.h>
#include <Services/Workspace.h>

#include <fmt/format.h>

namespace norvale {
namespace {

// An unsigned build falls back to its bundle identifier, so that the helper's name can be formed
// and its status read all the same.
std::string appIdentifier(const std::optional<HelperIdentity::Signing>& signing) {
    if (signing) return signing->identifier;
    return mac::Bundle::main().identifier().value_or("unknown");
}

} // namespace

// Each member is made from the one before it, so they must be declared in this order. The status
// is read in the body, when the service and the identifier exist.
HelperController::HelperController() :
    signing_(HelperIdentity::ownSigning()),
    helperIdentifier_(HelperIdentity::helperIdentifier(appIdentifier(signing_))),
    service_(HelperIdentity::plistName(helperIdentifier_)) {
    status_ = readStatus();
}

HelperController::Status HelperController::readStatus() const {
    using enum mac::ServiceRegistration::Status;
    switch (service_.status()) {
    case notRegistered: return Status::notInstalled;
    case enabled: return Status::enabled;
    case requiresApproval: return Status::waitingForApproval;
    case notFound: {
        // This status alone doesn't tell whether the app lacks the plist. If the file is there,
        // the helper can still be installed and counts as notInstalled.
        auto plist = mac::Bundle::main().path() + "/Contents/Library/LaunchDaemons/" +
                     HelperIdentity::plistName(helperIdentifier_);
        return mac::fileExists(plist) ? Status::notInstalled : Status::notFound;
    }
    case unknown: break;
    }
    // Also takes a value that is none of the cases.
    return Status::unknown;
}

void HelperController::logStatus() const {
    Log::helper.info(fmt::format("Helper status: {} helper={} team={}", mac::caseName(status()), helperIdentifier_,
                                 signing_ ? signing_->teamID : "none"));
}

void HelperController::refresh() {
    auto now = readStatus();
    if (now == status()) {
        // With the status unchanged, only a helper that failed to start is pinged again, so that
        // the flag can clear once it runs. Other refreshes cost no ping.
        if (isHelperNotStarted_) checkStart();
        return;
    }
    Log::helper.info(fmt::format("Helper status changed: {} -> {}", mac::caseName(status()), mac::caseName(now)));
    // Must come before checkStart, which does nothing unless the stored status is enabled.
    status_ = now;
    if (now == Status::enabled)
        checkStart();
    else
        isHelperNotStarted_ = false;
}

void HelperController::checkStart() {
    // One check at a time, however often refresh() is called.
    if (status() != Status::enabled || isCheckingStart_ || !signing_) return;
    isCheckingStart_ = true;
    // addressFor has a value here because signing_ was checked above; without that check the
    // dereference would be undefined.
    mac::start([this, helper = *addressFor("start check")]() -> mac::Task<void> {
        auto start = mac::ContinuousClock::now();
        auto answer = co_await HelperWork::ping(helper);
        finishStartCheck(answer ? std::nullopt : std::optional(answer.error()), start);
    });
}

void HelperController::finishStartCheck(const std::optional<HelperCallError>& error,
                                        mac::ContinuousClock::time_point start) {
    isCheckingStart_ = false;
    // An error other than the time limit doesn't show whether the helper starts, so the flag keeps
    // its value.
    if (error && !error->isNotStarted) return;
    if (!error) Log::helper.info("Helper start check: replied in " + HelperCalls::elapsedText(start));
    bool isNotStarted = error.has_value();
    if (isNotStarted == isHelperNotStarted_) return;
    Log::helper.info(fmt::format("Helper not started: {} -> {}", isHelperNotStarted(), isNotStarted));
    isHelperNotStarted_ = isNotStarted;
}

// A refusal sets lastResult_ and writes the log, so callers only have to return.
std::optional<HelperAddress> HelperController::addressFor(std::string_view action) {
    if (signing_)
        return HelperAddress{helperIdentifier_, HelperIdentity::requirement(helperIdentifier_, signing_->teamID)};
    lastResult_ = "This build is not signed with a team; the helper can't be used.";
    Log::helper.error(fmt::format("Helper {} refused: app not signed with a team", action));
    return std::nullopt;
}

void HelperController::install() {
    // Registering needs no address; the call only stops an unsigned build and tells the user why.
    if (!addressFor("install")) return;
    if (auto done = service_.registerService()) {
        lastResult_ = "Registered.";
    } else {
        lastResult_ = "Register: " + done.error().description;
        Log::helper.info("Helper register error: " + HelperCalls::errorText(done.error()));
    }
    // Runs after a failure, too, as the lines below go by the status and not by the outcome: an
    // error that leaves the helper waiting for approval still leads the user to the settings, and
    // its text is replaced.
    refresh();
    Log::helper.info(fmt::format("Helper install requested: status={}", mac::caseName(status())));
    if (status() != Status::waitingForApproval) return;
    lastResult_ = "Turn on Norvale in System Settings > General > Login Items & Extensions.";
    openLoginItemsSettings();
}

void HelperController::openLoginItemsSettings() { mac::openLoginItemsSettings(); }

// Doesn't ask addressFor, so an unsigned build can unregister as well.
void HelperController::uninstall() {
    if (auto done = service_.unregisterService()) {
        lastResult_ = "Unregistered.";
        Log::helper.info("Helper unregistered");
    } else {
        lastResult_ = "Unregister failed: " + done.error().description;
        Log::helper.error("Helper unregister failed: " + HelperCalls::errorText(done.error()));
    }
    refresh();
}

void HelperController::ping() {
    auto helper = addressFor("ping");
    // The address is asked for first, so an unsigned build gets its message in any case. A second
    // ping during the first is dropped.
    if (!helper || isPinging_) return;
    isPinging_ = true;
    mac::start([this, helper = *helper]() -> mac::Task<void> {
        auto start = mac::ContinuousClock::now();
        auto answer = co_await HelperWork::ping(helper);
        // Rounded down: 12.9 ms shows as 12 ms. The time includes the start check, as the ping
        // goes through the same call.
        auto elapsed = std::chrono::floor<std::chrono::milliseconds>(mac::ContinuousClock::now() - start);
        if (answer) *answer += fmt::format(" ({} ms)", elapsed.count());
        finishPing(answer);
    });
}

void HelperController::finishPing(const HelperCallOutcome<std::string>& answer) {
    isPinging_ = false;
    if (answer) {
        lastResult_ = "Helper replied: " + *answer;
        Log::helper.info("Helper ping reply: " + *answer);
    } else {
        lastResult_ = "Ping failed: " + answer.error().text;
        Log::helper.error("Helper ping failed: " + answer.error().text);
    }
}

HelperAccess HelperController::helperAccess() {
    // The answer rests on the status of this moment, not on the one last stored.
    refresh();
    return signing_ && isHelperReady() ? HelperAccess::enabled : HelperAccess::notInstalled;
}

std::shared_ptr<UninstallHelperOperations> HelperController::makeOperations() {
    auto helper = addressFor("uninstall");
    // Null means refused, with the reason already in lastResult_.
    return helper ? std::make_shared<HelperUninstallOperations>(std::move(*helper)) : nullptr;
}

} // namespace norvale
