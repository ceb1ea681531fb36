#pragma once

#include "OpenedFolder.h"

namespace mac {

/// Copies an entry and all it holds, with the dates, rights, attributes and further names of each file, into a folder
/// that nobody else uses.
///
/// Another user's file (EPERM), a mount (EBUSY) and a special file (ENOTSUP) can't be copied as they are. After an
/// error a part of the copy is there.
std::expected<void, int> copyTree(const OpenedFolder& from, const std::string& name, const OpenedFolder& to);

/// What can be told of an entry, and of all it holds, without reading files: the same numbers as long as nobody changes
/// any of it.
std::expected<std::vector<std::int64_t>, int> stateOfTree(const OpenedFolder& folder, const std::string& name);

/// Whether the entries of this name hold the same names, kinds and sizes in both folders. Not every disk keeps rights
/// and exact dates.
bool isSameTree(const OpenedFolder& folder, const OpenedFolder& other, const std::string& name);

/// Removes an entry and all it holds, also from folders that nobody may write to.
std::expected<void, int> removeTree(const OpenedFolder& folder, const std::string& name);

} // namespace mac
