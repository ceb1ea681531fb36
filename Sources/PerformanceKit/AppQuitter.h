#pragma once

#include "OpenApp.h"

#include <Services/RunningApplications.h>
#include <Tasks/Task.h>

#include <optional>
#include <string_view>
#include <vector>

/// Quits apps as their users would, never by force, and opens them again. Main thread.
namespace norvale::AppQuitter {

enum class Outcome {
    quit,      ///< the app has ended
    notSent,   ///< it is no longer the same app, or it couldn't be asked
    cancelled, ///< the waiting task was cancelled first
};

/// The app itself; nothing when it has ended, also when its process number now belongs to another one.
std::optional<mac::RunningApplication> runningApplication(const OpenApp& app);

/// Answers whether the app got the request. It may still ask its user, or stay open.
bool requestQuit(const OpenApp& app);

/// Waits until the app has ended, without a time limit: cancel the task to stop waiting. Asks it to quit first, or
/// leaves that to the user.
mac::Task<Outcome> quitAndWait(OpenApp app, bool sendsQuit);

/// Opens the app, or brings it to the front when it is open. Answers whether that worked.
mac::Task<bool> reopen(OpenApp app);

/// The open instances of an app.
std::vector<OpenApp> runningApps(std::string_view bundleIdentifier);

} // namespace norvale::AppQuitter
