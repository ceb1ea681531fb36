#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Geometry.h"

class QWidget;

namespace mac {

class Element;

/// What a control is to assistive technology and to tests.
enum class Role {
    none,
    group,
    button,
    checkBox,
    radioButton,
    text,
    heading,
    image,
    link,
    progress,
    slider,
    textField,
    list,
    row,
    cell,
    table,
    columnHeader,
    outline,
    menu,
    menuItem,
    tab,
    tabList,
    dialog,
    alert,
    scrollArea,
    splitter,
    canvas
};

/// What an element says about itself; missing parts are taken from what is inside.
struct Accessibility {
    Role role = Role::none;
    std::optional<std::string> label, value, hint, identifier;
    std::optional<bool> isSelected, isChecked, isExpanded;
    bool isMixed = false;
    bool isEnabled = true;
    /// Pressing it opens a menu.
    bool opensMenu = false;
    /// Nothing from here inwards is offered.
    bool isHidden = false;
    /// One element: what is inside only lends it its texts.
    bool isWhole = false;
    /// Holds what is inside even when that is a single element; otherwise these words describe that one.
    bool isContainer = false;
    /// The controls inside act on what the first text inside names, as in a row: "Quit…" alone says too little.
    bool ownsControls = false;
    /// The texts inside bring news: screen readers speak them by themselves, once they have rested for a moment.
    bool bringsNews = false;
    /// As `bringsNews`, but what stands there from the start, such as an instruction, is none.
    bool bringsChanges = false;
    /// As `bringsNews`, also inside of what `bringsChanges`: what came of something that the user did.
    bool bringsResult = false;
    /// What is inside is spoken only the first time, however often it comes back.
    bool isToldOnce = false;
    std::function<void()> press;
    std::vector<std::pair<std::string, std::function<void()>>> actions;
    /// For sliders, progress and text fields that can be set from outside.
    std::optional<double> number, minimum, maximum;
    std::function<void(double)> setNumber;
};

/// What assistive technology and tests find in a window.
struct AccessibleNode {
    Accessibility words;
    /// In points of the window's content.
    Rect frame;
    std::uint64_t identity = 0;
    /// A control that is a window of its own and speaks for itself.
    QWidget* widget = nullptr;
    std::vector<AccessibleNode> children;
    /// For a text that is news only when it changes: what `bringsChanges` around it.
    std::uint64_t changesOf = 0;
};

/// What an element and those inside offer.
std::vector<AccessibleNode> accessibleNodes(const Element& element);

} // namespace mac
