#pragma once

#include "PathRules.h"

#include <string>

namespace norvale {

/// What stays in a home folder, judged by where things really lie. A protected folder may itself be a link: then the
/// folder that it leads to stays like it. The links are read once, when the value is made.
class LinkedPaths {
public:
    explicit LinkedPaths(const std::string& home);

    bool isProtected(const std::string& realItem, const PathList& extraTrees) const;

private:
    std::string home_;
    PathList locations_, trees_; ///< where links lead; see ProtectedPaths
};

} // namespace norvale
