/*
 * Changes the environment that a view and its contents are built with. `transformEnvironment()`
 * keeps the view together with a function from the outer environment to the inner one, which runs
 * anew on each build and so starts from the current outer values. Where modifiers are chained, the
 * one nearest the content runs last and has the final say.
 */
#include "Describe.h"
#include "EnvironmentKeys.h"

namespace mac {
namespace {

/// Changes the values and adds no element, so that groups stay groups.
struct EnvironmentDescription final : Description {
    View content;
    std::function<Environment(const Environment&)> transform;

    EnvironmentDescription(View view, std::function<Environment(const Environment&)> change) :
        content(std::move(view)), transform(std::move(change)) {}

    // Answers for the content, so a container still sees a wrapped group as several neighbours and
    // not as one view. A view may have no description, hence the first test.
    bool isGroup() const override { return content.description() && content.description()->isGroup(); }
    std::unique_ptr<Element> build(Context& context) const override {
        return context.with(transform(context.environment())).build(content);
    }
    // The way taken for groups: the content adds its own elements straight to the container's
    // list, built with the changed values.
    void buildInto(Context& context, std::vector<std::unique_ptr<Element>>& elements) const override {
        context.with(transform(context.environment())).buildInto(content, 0, elements);
    }
};

} // namespace

View View::transformEnvironment(std::function<Environment(const Environment&)> transform) const {
    // Nothing stays nothing, so an empty view doesn't turn into one with a description just
    // because a value was set on it.
    if (isNothing()) return {};
    return View(std::make_shared<const EnvironmentDescription>(*this, std::move(transform)));
}

View View::foreground(Paint paint) const { return environment(env::foreground, std::move(paint)); }
View View::tint(Color color) const { return environment(env::tint, color); }
View View::font(Font font) const { return environment(env::font, font); }
View View::lineLimit(int lines) const { return environment(env::lineLimit, lines); }
View View::minimumScale(double scale) const { return environment(env::minimumScale, scale); }
View View::multilineAlignment(HorizontalAlignment alignment) const {
    return environment(env::multilineAlignment, alignment);
}
View View::lineSpacing(double points) const { return environment(env::lineSpacing, points); }
View View::monospacedDigits() const { return environment(env::monospacedDigits, true); }
View View::truncation(Truncation mode) const { return environment(env::truncation, mode); }
View View::textSelectable(bool isSelectable) const { return environment(env::isTextSelectable, isSelectable); }
View View::buttonStyle(ButtonStyle style) const { return environment(env::buttonStyle, std::move(style)); }
View View::toggleStyle(ToggleStyle style) const { return environment(env::toggleStyle, std::move(style)); }

View View::disabled(bool isDisabled) const {
    // What is disabled further out can't be enabled further in.
    return transformEnvironment(
        [isDisabled](const Environment& outer) { return isDisabled ? outer.with(env::isEnabled, false) : outer; });
}

} // namespace mac
