#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace norvale {

/// May hold inline Markdown.
struct HelpBlock {
    enum class Kind { paragraph, bullet };
    Kind kind;
    std::string text;
    bool operator==(const HelpBlock&) const = default;
};

struct HelpTopic {
    std::string id, title;
    /// Never empty.
    std::vector<HelpBlock> blocks;
    bool operator==(const HelpTopic&) const = default;
};

struct HelpDocument {
    std::vector<HelpBlock> intro;
    std::vector<HelpTopic> topics;
    bool operator==(const HelpDocument&) const = default;

    /// Null when there is no topic of that id.
    const HelpTopic* topic(std::string_view id) const;
};

} // namespace norvale
