#pragma once

#include <string>

namespace mac {

/// What was copied last, in any program. The windowed application puts the real one in place when it starts; without
/// one, the text is only kept in the program.
class Pasteboard {
public:
    static Pasteboard& general();
    /// Replaces the general pasteboard until the next call; null takes it away.
    static void setGeneral(Pasteboard* pasteboard);

    virtual ~Pasteboard() = default;

    /// Takes the place of everything that was on it.
    virtual void setText(const std::string& text) = 0;
    /// Empty when something else was copied.
    virtual std::string text() const = 0;
};

} // namespace mac
