#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Accessibility.h"
#include "Environment.h"
#include "View.h"

namespace mac {

class ViewTree;

/// A view on a screen that nobody sees, used as a person would: for tests and pictures.
///
///     Screen screen(StartView{session});
///     screen.press("Scan");
///     EXPECT_TRUE(screen.shows("Scanning…"));
class Screen {
public:
    explicit Screen(View root, Size size = {1180, 720}, Environment environment = {});
    ~Screen();

    /// Runs the main queue until nothing is left to do now, so that the last changes are shown.
    void settle();

    /// By label, else by identifier; null when nothing has it.
    const AccessibleNode* find(const std::string& name);
    bool shows(const std::string& text) { return find(text) != nullptr; }
    /// Every label from top to bottom.
    std::vector<std::string> labels();
    /// Presses the thing of that name through its accessible action. False when there is none or it is disabled.
    bool press(const std::string& name);
    /// A click of the mouse in the middle of it.
    bool click(const std::string& name, int clicks = 1);
    void key(KeyChord chord, const std::string& text = {});

    void savePicture(const std::string& path, double scale = 2);
    ViewTree& tree() const { return *tree_; }

private:
    std::shared_ptr<ViewTree> tree_;
    std::vector<AccessibleNode> nodes_;
};

} // namespace mac
