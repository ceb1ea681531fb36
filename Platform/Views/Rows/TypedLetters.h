#pragma once

#include <chrono>
#include <cstddef>
#include <functional>
#include <optional>
#include <string>

#include "Events.h"

namespace mac {

/// Letters that are typed into a list go to the next row that begins with them. Those that follow each other quickly
/// belong together.
class TypedLetters {
public:
    struct Rows {
        std::size_t count = 0;
        std::function<std::string(std::size_t)> name;
        std::function<bool(std::size_t)> isSelectable;
    };

    /// Whether the key types a letter, and not the blank or a shortcut.
    static bool isLetter(const KeyEvent& event);
    /// The row to go to, from the one that is selected now.
    std::optional<std::size_t> type(const std::string& letter, const Rows& rows, std::optional<std::size_t> from);

private:
    std::string typed_;
    std::chrono::steady_clock::time_point last_;
};

} // namespace mac
