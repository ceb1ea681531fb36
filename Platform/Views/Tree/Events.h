#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Geometry.h"

namespace mac {

struct Modifiers {
    bool shift = false, control = false, option = false, command = false;
    bool operator==(const Modifiers&) const = default;
};

enum class Key {
    character,
    returnKey,
    escape,
    tab,
    space,
    deleteBackward,
    deleteForward,
    up,
    down,
    left,
    right,
    home,
    end,
    pageUp,
    pageDown,
    /// Opens the context menu of what has the keyboard.
    menu
};

/// `{Key::escape}`, `{'f', {.command = true}}`. Letters are lower case.
struct KeyChord {
    Key key = Key::character;
    char32_t character = 0;
    Modifiers modifiers;
    bool operator==(const KeyChord&) const = default;

    KeyChord(Key special, Modifiers held = {}) : key(special), modifiers(held) {}
    KeyChord(char32_t letter, Modifiers held) : character(letter), modifiers(held) {}
};

struct KeyEvent {
    KeyChord chord;
    /// What the key types, if anything.
    std::string text;
};

struct PointerEvent {
    /// In the view that handles the event.
    Point location;
    /// In the window's content.
    Point windowLocation;
    int clicks = 1;
    Modifiers modifiers;
    /// A context menu that a key asked for, for what is selected.
    bool isByKeyboard = false;
};

struct DragValue {
    Point start, location;
    Modifiers modifiers;
    Point translation() const { return location - start; }
};

/// Begins once the pointer has moved by `minimumDistance` with the button held; a click inside is then no click.
struct DragGesture {
    std::function<void(const DragValue&)> changed;
    std::function<void(const DragValue&)> ended;
    double minimumDistance = 3;
};

enum class Cursor { arrow, pointingHand, text, resizeLeftRight, resizeUpDown, crosshair };

} // namespace mac
