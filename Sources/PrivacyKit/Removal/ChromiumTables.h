#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

/// Which tables of Chrome's databases hold a kind of trace. Each takes the tables of a database and answers those to
/// empty, or nothing when a newer Chrome keeps things there that we don't know.
namespace norvale::ChromiumTables {

using Names = std::set<std::string>;
using Choice = std::optional<std::vector<std::string>>;

// Of "History"
Choice history(const Names& present);
Choice searches(const Names& present);
Choice downloads(const Names& present);
// Of "Web Data", which also holds cards and addresses
Choice forms(const Names& present);

} // namespace norvale::ChromiumTables
