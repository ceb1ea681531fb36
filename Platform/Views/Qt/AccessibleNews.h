#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "Accessibility.h"

namespace mac {

/// Notices what a window has to tell by itself, wherever the keyboard is: texts that bring news (`Role::alert`), and
/// how far tasks are.
class AccessibleNews {
public:
    /// Gets each text once it has rested for a moment, as counts may still grow, and each new percent of a task at
    /// once.
    using Tell = std::function<void(std::uint64_t identity, Role)>;
    explicit AccessibleNews(Tell tell) : tell_(std::move(tell)) {}

    /// To be called after each update with what the window shows.
    void follow(const std::vector<AccessibleNode>& nodes);

private:
    /// By the number of the call in which it changed last, and in which it was there last.
    struct Known {
        std::string text;
        int changed = 0, seen = 0;
    };

    void look(const std::vector<AccessibleNode>& nodes);
    /// Of what brings changes: its texts are no news yet.
    bool hasJustCome(std::uint64_t identity);
    void tellWhenRested(std::uint64_t identity, bool once);

    Tell tell_;
    std::unordered_map<std::uint64_t, Known> known_;
    std::set<std::string> toldOnce_;
    int now_ = 0;
    bool isBehindSheet_ = false;
    /// What waits for a text to rest ends with this.
    std::shared_ptr<char> life_ = std::make_shared<char>();
};

} // namespace mac
