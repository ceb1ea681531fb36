#pragma once

#include <string>
#include <vector>

namespace norvale {

/// File-name patterns such as "com.apple.*"; a star also stands for a dot at the beginning.
using NamePatterns = std::vector<std::string>;

enum class LetterCase { matters, isIgnored };

bool matchesAny(const NamePatterns& patterns, const std::string& name, LetterCase letterCase = LetterCase::matters);

} // namespace norvale
