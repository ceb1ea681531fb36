#pragma once

#include <optional>
#include <string>
#include <vector>

#include <Views/View.h>

namespace mac {

struct Alert {
    std::string title, message;
    /// The first is the main one, pressed by Return.
    std::vector<std::string> buttons = {"OK"};
    /// Escape presses this one, which is also the answer when the window is closed: the last, unless said otherwise.
    std::optional<int> cancel = {};
    /// Shows a warning sign, else the app's icon.
    bool isWarning = true;

    int cancelButton() const { return cancel.value_or(int(buttons.size()) - 1); }
};

/// The platform's plain alert, in a window of its own. Returns the number of the pressed button after the user has
/// answered.
int runAlert(const Alert& alert);

struct AlertView {
    Alert alert;
    std::function<void(int button)> answer;
    View body(Context& context) const;
};

} // namespace mac
