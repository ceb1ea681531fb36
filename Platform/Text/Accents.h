#pragma once

#include <string>
#include <string_view>

namespace mac {

/// Writes the text without its accents to `plain`, if plain ASCII is left then: "Übersicht" gives "Ubersicht". Answers
/// whether it is; "Straße" and "写真" aren't. Many times faster than folding such texts by the rules of Unicode, and
/// nothing is allocated once `plain` is long enough.
bool removeAccents(std::string_view text, std::string& plain);

} // namespace mac
