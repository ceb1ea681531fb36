#pragma once

#include <expected>
#include <functional>
#include <string>

/// What tells a program without windows that it should end. The handlers run on threads of their own.
namespace mac {

/// Calls the handler each time the system asks the program to end (SIGTERM), which then no longer ends it. Called
/// before the program has started any thread.
void onTerminationRequest(std::function<void()> handler);

/// Calls the handler once the file was removed, moved away or replaced; writing into it doesn't count. When the file
/// can't be watched, answers macOS's error number.
std::expected<void, int> onFileGone(const std::string& path, std::function<void()> handler);

} // namespace mac
