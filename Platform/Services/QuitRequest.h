#pragma once

#include "RunningApplications.h"

#include <Tasks/Task.h>

/// Quitting other apps. A program that took over an app's process number is never taken for the app.
namespace mac {

/// Whether the app is still open.
bool isRunning(const RunningApplication& application);

/// Asks the app to quit, as "Quit" in its menu does: it may save, ask the user, or stay open. Answers whether the app
/// got the request. A sandbox refuses it.
bool requestQuit(const RunningApplication& application);
/// The same when the person does it: only for Platform/, whose stand-ins for other apps no sandbox holds.
bool quitByPerson(const RunningApplication& application);

/// Waits until the app has ended, however long that takes. False when the waiting task was cancelled first, and when
/// the system refuses to tell.
Task<bool> waitForEnd(RunningApplication application);

} // namespace mac
