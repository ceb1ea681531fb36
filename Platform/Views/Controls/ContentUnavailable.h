#pragma once

#include <string>

#include "View.h"

namespace mac {

/// What stands where content would be: a large symbol, a title, why there is nothing, and perhaps what to do about it.
struct ContentUnavailable : View {
    ContentUnavailable(std::string title, std::string symbol, std::string description = {}, View buttons = {});
    /// For a search without results; names the text unless it is empty.
    static ContentUnavailable search(const std::string& text = {});
};

} // namespace mac
