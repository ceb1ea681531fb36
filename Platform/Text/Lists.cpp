#include <Text/Lists.h>

namespace mac {

std::string listed(const std::vector<std::string>& names) {
    if (names.size() < 3) return joined(names, " and ");
    const std::vector<std::string> first(names.begin(), names.end() - 1);
    return joined(first, ", ") + ", and " + names.back();
}

std::string joined(const std::vector<std::string>& texts, std::string_view separator) {
    std::string all;
    for (const std::string& text : texts) {
        if (&text != &texts.front()) all += separator;
        all += text;
    }
    return all;
}

} // namespace mac
