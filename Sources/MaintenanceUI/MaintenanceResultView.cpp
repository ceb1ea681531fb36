/*
 * Shows how a run ended: the task's success text with a check mark, or the failed steps with a
 * warning sign each.
 */
#include "MaintenanceResultView.h"

#include "FailureTexts.h"

#include <CommonUI/Theme.h>

namespace norvale {

/// The symbol stands by the first line of a long text.
static View line(const std::string& text, const char* symbol) {
    return HStack{{.alignment = VerticalAlignment::firstTextBaseline, .spacing = 6}, Symbol(symbol), Text(text)};
}

View MaintenanceResultView::body(Context&) const {
    if (report.succeeded())
        return line(MaintenanceTexts::of(task).successText, "checkmark.circle.fill").foreground(Theme::success);
    std::vector<View> failures;
    // Steps that went well are left out, so five steps with one error give one line.
    for (const std::string& failure : FailureTexts::lines(report))
        failures.push_back(line(failure, "exclamationmark.triangle.fill"));
    // Colour and selection are set on the stack, and so hold for the failures together.
    return VStack({.alignment = HorizontalAlignment::leading, .spacing = 4}, std::move(failures))
        .foreground(Theme::caution)
        .textSelectable();
}

} // namespace norvale
