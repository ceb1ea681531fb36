#pragma once

#include <string>
#include <vector>

#include <Views/View.h>

namespace mac {

struct Alert {
    std::string title, message;
    /// The first is the main one, pressed by Return; the last of several is pressed by Escape.
    std::vector<std::string> buttons = {"OK"};
    /// Shows a warning sign, else the app's icon.
    bool isWarning = true;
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
