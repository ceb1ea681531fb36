/*
 * Runs the helper as a launchd service: it checks its own signature, takes over the socket from
 * launchd, returns what an earlier run left in quarantine, and then listens for the app. The
 * Daemon object joins the service with the activity that counts its running work. The process ends
 * on SIGTERM, when its executable goes away, or when an update asks for it, and these ways out
 * wait a limited time for running work once the Daemon exists.
 */
#include "HelperDaemon.h"

#include "HelperPaths.h"
#include "HelperService.h"
#include "Quarantine.h"

#include <CoreKit/FileLogSink.h>
#include <CoreKit/LogFormat.h>
#include <Files/Attributes.h>
#include <HelperProtocol/HelperIdentity.h>
#include <HelperProtocol/HelperUpdateCheck.h>
#include <HelperProtocol/Log.h>
#include <Services/Bundle.h>
#include <Services/Process.h>
#include <Services/ProgramEnd.h>
#include <Services/ProgramMemory.h>

#include <atomic>
#include <cstdlib>
#include <fmt/format.h>
#include <unistd.h>

namespace norvale {
namespace {

using namespace std::chrono_literals;

// Shorter than longestEnd because the last job is over by then and just its reply may be
// outstanding.
constexpr auto longestReply = 3s;
constexpr auto longestEnd = 15s;

[[noreturn]] void exitNow(int status) {
    // _Exit runs no exit handlers and no destructors of static objects, so the log must be flushed
    // by hand first.
    FileLogSink::shared().flush();
    std::_Exit(status); // other threads may still be at work: nothing of theirs is taken down
}

// Asks whether this process still runs from the path it was started with. If that path is unknown,
// the answer is no, so an unreadable path alone doesn't count as a replacement.
bool isReplaced() {
    const auto& path = HelperPaths::ownExecutable();
    return path && !mac::ProcessList::isRunning(getpid(), *path);
}

/// What lives as long as the program.
struct Daemon {
    // The service keeps a callback with this object's address, so the object must not move or go
    // away; main makes it static.
    explicit Daemon(std::string version, std::string codeHash) :
        activity(std::make_shared<HelperActivity>()),
        service({.version = std::move(version),
                 .codeHash = std::move(codeHash),
                 .activity = activity,
                 .isReplaced = isReplaced,
                 .exitForUpdate = [this] { exitForUpdate(); }}) {}

    std::shared_ptr<HelperActivity> activity;
    HelperService service;
    std::atomic<bool> isEnding = false;

    /// The last job has ended, but its reply may still be on its way.
    void exitForUpdate() {
        // Waiting on a worker leaves the thread that asked for the exit free, so the reply can
        // still go out.
        mac::runOnWorker([this] {
            activity->waitUntilIdle(longestReply);
            Log::helper.info("Helper stop: exit for update");
            exitNow(0);
        });
    }

    /// Lets what runs come to its end: an item that was moved but not reported could never be put back.
    void end(std::string_view reason) {
        // SIGTERM and the loss of the executable may come close together. The first caller sets
        // the flag and does the work; a second one returns and leaves the exit to it.
        if (isEnding.exchange(true)) return;
        // Closed before the wait, so that new work can't keep prolonging it. System cleans are
        // then told to stop, which shortens the wait for what is left.
        activity->close();
        service.stopSystemCleans("helper is ending");
        activity->waitUntilIdle(longestEnd);
        Log::helper.info(fmt::format("Helper stop: {}", reason));
        exitNow(0);
    }
};

void watchOwnExecutable(const std::optional<std::string>& path, Daemon& daemon) {
    // Without a path the helper still serves; it just won't end by itself when its file is
    // replaced.
    if (!path) return Log::helper.error("Helper: own executable path unreadable, not watching it");
    auto watched = mac::onFileGone(*path, [&daemon] { daemon.end("own executable replaced or moved"); });
    if (!watched) Log::helper.error(fmt::format("Helper: cannot watch own executable (errno={})", watched.error()));
}

} // namespace

// Parts that can't be read appear as question marks, so the text can be built in any case. The
// build time is the executable's modification time.
std::string HelperDaemon::versionText(const std::optional<std::string>& executable) {
    const auto& bundle = mac::Bundle::main();
    auto file = executable ? mac::fileStatus(*executable) : std::unexpected(0);
    return fmt::format("version={} ({}) built={}", bundle.infoText("CFBundleShortVersionString").value_or("?"),
                       bundle.infoText("CFBundleVersion").value_or("?"),
                       file ? LogTimestamp::string(file->modified) : "?");
}

void HelperDaemon::main() {
    mac::ProgramMemory::useOnePlace();
    // Static, so that the handler below can reach it without a capture. It stays null until the
    // daemon exists; a SIGTERM before that ends the process at once, as there is no work to wait
    // for.
    static std::atomic<Daemon*> started = nullptr;
    mac::onTerminationRequest([] {
        if (Daemon* daemon = started) return daemon->end("SIGTERM");
        Log::helper.info("Helper stop: SIGTERM");
        exitNow(0);
    });
    const auto& path = HelperPaths::ownExecutable();
    auto version = versionText(path);
    auto codeHash = path ? HelperIdentity::codeHash(*path) : std::nullopt;
    Log::helper.info(fmt::format("Helper start: pid={} uid={} {} code={} path={}", getpid(), getuid(), version,
                                 HelperUpdateCheck::shortCode(codeHash), path.value_or("?")));

    auto signing = HelperIdentity::ownSigning();
    // The app's identifier is derived from the helper's own, so an unexpected signature leaves no
    // client to accept and the start is given up.
    auto app = signing ? HelperIdentity::appIdentifier(signing->identifier) : std::nullopt;
    if (!app) {
        Log::helper.error("Helper stop: own signature unreadable or identifier unexpected");
        exitNow(1);
    }
    auto socket = mac::MessageListener::handedOver(signing->identifier);
    if (!socket) {
        Log::helper.error("Helper stop: launchd gave no service named " + signing->identifier);
        exitNow(1);
    }

    // Done before the listener is resumed: no request can be using a quarantine folder yet, so
    // what lies there is left over.
    Quarantine::giveBackAll();
    static Daemon daemon(version, codeHash.value_or(std::string(HelperUpdateCheck::unknownCode)));
    // Set before the listener is resumed, so a SIGTERM during a call finds the daemon and waits
    // for the work.
    started = &daemon;
    // Callers are held to a requirement made of the app's identifier and this helper's own team;
    // the service then decides about the connection in accept.
    mac::MessageListener listener(std::move(*socket), HelperIdentity::requirement(*app, signing->teamID),
                                  [](const mac::Sender& caller) { return daemon.service.accept(caller); });
    listener.resume();
    watchOwnExecutable(path, daemon);
    Log::helper.info(
        fmt::format("Helper listening: service={} client={} team={}", signing->identifier, *app, signing->teamID));
    // pause returns after a handled signal, hence the loop. Leaving main would destroy the
    // listener, which is a local.
    for (;;)
        pause();
}

} // namespace norvale
