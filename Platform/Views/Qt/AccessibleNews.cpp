/*
 * Compares the texts of each update with those known and tells what is new through a callback.
 * look() marks what it meets with the number of the current call, so an older mark shows what has
 * gone. Percentages go out at once, alerts only after they stayed the same for a while.
 */
#include "AccessibleNews.h"

#include <cmath>

#include <Tasks/MainQueue.h>

namespace mac {

void AccessibleNews::follow(const std::vector<AccessibleNode>& nodes) {
    ++now_;
    isBehindSheet_ = false;
    look(nodes);
    // What a sheet hid is no news when the sheet has gone.
    if (!isBehindSheet_) std::erase_if(known_, [this](auto& entry) { return entry.second.seen != now_; });
}

void AccessibleNews::look(const std::vector<AccessibleNode>& nodes) {
    for (auto& node : nodes) {
        auto& words = node.words;
        isBehindSheet_ |= words.role == Role::dialog;
        std::string text;
        if (words.role == Role::alert) text = words.label.value_or("");
        // Whole percents keep small steps quiet: 0.421 and 0.424 both give "42", 0.426 gives "43".
        if (words.number) text = std::to_string(std::lround(*words.number * 100));
        if (!text.empty()) {
            auto& known = known_[node.identity];
            known.seen = now_;
            const bool isThereFromTheStart = node.changesOf && hasJustCome(node.changesOf);
            if (std::exchange(known.text, text) != text) {
                known.changed = now_;
                if (words.role != Role::alert)
                    tell_(node.identity, words.role);
                else if (!isThereFromTheStart)
                    tellWhenRested(node.identity, words.isToldOnce);
            }
        }
        look(node.children);
    }
}

bool AccessibleNews::hasJustCome(std::uint64_t identity) {
    // An entry that exists keeps its number, so this is true only during the call in which it
    // came.
    auto& known = known_.try_emplace(identity, Known{.text = {}, .changed = now_}).first->second;
    known.seen = now_;
    return known.changed == now_;
}

void AccessibleNews::tellWhenRested(std::uint64_t identity, bool once) {
    constexpr auto rest = std::chrono::milliseconds(500);
    MainQueue::postAfter(rest, [this, life = std::weak_ptr(life_), identity, once, changed = now_] {
        if (life.expired()) return;
        auto found = known_.find(identity);
        // A later change has a call of its own waiting: if "1 file" becomes "2 files" within the
        // delay, only the second is told.
        if (found == known_.end() || found->second.changed != changed) return;
        if (found->second.seen != now_)
            known_.erase(found); // a sheet came before it was told
        else if (!once || toldOnce_.insert(found->second.text).second)
            tell_(identity, Role::alert);
    });
}

} // namespace mac
