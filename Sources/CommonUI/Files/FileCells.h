#pragma once

#include "Views.h"

#include <optional>
#include <string>

/// What the tables of found files have in common.
namespace norvale::FileCells {

/// The icon of the file's kind, its name, and perhaps a mark behind it.
View name(const std::optional<std::string>& typeIdentifier, const std::string& name, View mark = {});
/// A text that matters less than the name; "–" stands for nothing.
View secondary(const std::string& text);
/// In place of the box: the file can't be removed here, and why.
View lock(const std::string& why);
/// Removing the file frees less than its size, and why.
View sharedStorage(const std::string& why);

/// Keeps the first row of a list, and its highlight, off the line above the list.
inline constexpr double roomAboveList = 8;
/// A row of the list that narrows a table: what it shows, and how much or how many that is.
View filter(const std::string& title, std::string_view symbol, const std::string& amount);
/// Above some of them.
View filterHeader(const std::string& title);

} // namespace norvale::FileCells
