#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Element.h"
#include "Environment.h"
#include "State.h"
#include "View.h"

namespace mac {

class ViewTree;

/// The panel that shows what a file looks like inside, over the window's content. There is one for all views that ask
/// for it with `.filePreview(…)`.
class PreviewLayer : public std::enable_shared_from_this<PreviewLayer> {
public:
    /// A view's wish for the panel; lives as long as the view's place.
    struct Request {
        std::optional<Binding<std::optional<std::string>>> path;
        std::vector<std::string> among;
        Environment environment;
        std::weak_ptr<PreviewLayer> layer;
        ~Request();
    };

    void update(ViewTree& tree, const std::shared_ptr<Request>& request);
    View view();

    /// The next or previous of the files among which it was opened.
    void step(int by);
    void close();
    std::shared_ptr<Request> request() const { return request_.lock(); }
    std::shared_ptr<FocusTarget> keyboard() const { return keyboard_; }
    /// What had the keyboard before the panel opened.
    std::shared_ptr<FocusTarget> keyboardBefore() const { return before_.lock(); }

    std::function<void()> changed;

private:
    bool key(const KeyEvent& event);
    void hide();

    std::weak_ptr<Request> request_;
    std::weak_ptr<ViewTree> tree_;
    std::shared_ptr<FocusTarget> keyboard_;
    std::weak_ptr<FocusTarget> before_;
};

} // namespace mac
