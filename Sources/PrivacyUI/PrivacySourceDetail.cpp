/*
 * Lays out the traces of one source as a scrolling column of cards. Each row asks the source
 * whether its trace is locked, and that answer decides its colours, its text, the padlock and
 * whether a button leads to the browser. Checkboxes read and write the session's marks directly,
 * so the rows hold no state and follow the session's changes.
 */
#include "PrivacySourceDetail.h"

#include "BrowserCleanup.h"
#include "PrivacyTexts.h"

#include <CommonUI/ModuleCard.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/Theme.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

constexpr auto leading = HorizontalAlignment::leading;

struct TraceRow {
    PrivacySession& session;
    const PrivacySource& source;
    const PrivacyTrace& trace;

    View body(Context& context) const {
        const auto lock = source.lock(trace);
        const View symbol = Symbol(std::string(PrivacyTexts::symbol(trace.kind)))
                                .font(Font::title3)
                                .foreground(lock ? Theme::textSecondary : context[env::tint])
                                .frame({.width = 28});
        const View end = when(lock.has_value(), [] { return Symbol("lock.fill").foreground(Theme::textSecondary); });
        // Both layouts are built from the same parts, and the first that fits is shown. The narrow
        // one moves the amount and the button below the texts.
        const View wide = HStack{{.spacing = 12}, checkbox(), symbol, texts(lock), amount(), clearInBrowser(lock), end};
        const View amountBelow = HStack{{.spacing = 12}, amount(), clearInBrowser(lock)};
        const View narrow = HStack{
            {.spacing = 12},
            checkbox(),
            symbol,
            VStack{{.alignment = leading, .spacing = 8}, texts(lock), amountBelow},
            end,
        };
        return FirstThatFits({wide, narrow}).modifier(ModuleCard{}).accessibility({.ownsControls = true});
    }

private:
    View texts(const std::optional<TraceLock>& lock) const {
        // Minimum and ideal width are the same, so a long help text doesn't ask for the width of
        // its full line. It wraps instead, and the row can keep its wide layout down to this
        // width.
        constexpr double narrowest = 200;
        return VStack{
            {.alignment = leading, .spacing = 3},
            Text(title(trace.kind)).font(Font::body.weighing(Weight::medium)).foreground(Theme::textPrimary),
            Text(lock ? PrivacyTexts::lock(*lock) : PrivacyTexts::help(trace.kind))
                .font(Font::callout)
                .foreground(Theme::textSecondary)
                .fixedSize(false, true),
        }
            .frame({.minWidth = narrowest,
                    .idealWidth = narrowest,
                    .maxWidth = infinity,
                    .alignment = Alignment::leading});
    }

    // Empty if the trace couldn't be read; the lock text then says why. The amount stays on one
    // line at its full size.
    View amount() const {
        const auto reading = PrivacyTexts::reading(trace);
        if (!reading) return {};
        return Text(*reading).monospacedDigits().foreground(Theme::textSecondary).lineLimit(1).fixedSize();
    }

    View checkbox() const {
        const PrivacyTraceID id{source.id, trace.kind};
        // The identifier is captured by value and the session by reference, so the binding doesn't
        // depend on this row, which is gone after the layout pass.
        const Binding<bool> isOn([&shared = session, id] { return shared.marked->contains(id); },
                                 [&shared = session, id](bool on) { shared.setMarked(id, on); });
        // The box has no visible title, so the label and the amount are given to assistive tools
        // here. It is disabled during a removal: that works on a copy of the marks and clears them
        // all at its end, so a new check would be lost.
        return View(Toggle("", isOn))
            .accessibilityLabel(localized("Remove %@", title(trace.kind)))
            .accessibilityHint(PrivacyTexts::reading(trace).value_or(""))
            .disabled(!source.canRemove(trace) || session.activity());
    }

    // Offered only for a lock that the browser itself can get round, such as synced data. For data
    // that couldn't be read, or a browser without a guide, there is no button.
    View clearInBrowser(const std::optional<TraceLock>& lock) const {
        const auto guide = BrowserCleanup::of(source);
        if (!lock || lock->kind == TraceLock::Kind::unreadable || !guide) return {};
        // Copies the source, since a new scan can replace the original before the button is
        // pressed.
        return Button(localized("Clear in %@…", guide->browser),
                      [&shared = session, place = source] { shared.clearInBrowser(place); })
            .buttonStyle(PillButtonStyle{})
            .fixedSize();
    }
};

} // namespace

View PrivacySourceDetail::body(Context&) const {
    constexpr double widest = 760;
    const View isOpen = when(source.isRunning, [&] {
        return Label(localized("%@ is open, so these numbers may be slightly behind.", source.name), "info.circle")
            .foreground(Theme::textSecondary)
            .padding({.bottom = 4});
    });
    // Rows are told apart by kind, so a source may list each kind only once. The marks rely on the
    // same rule, as they consist of source and kind.
    const View rows = ForEach(source.traces, &PrivacyTrace::kind,
                              [this](const PrivacyTrace& trace) { return TraceRow{session, source, trace}; });
    // The inner frame stops the column at 760 and the outer one fills the pane: in a pane 1000
    // wide, the cards still end at 760.
    return ScrollArea(VStack{{.alignment = leading, .spacing = 8}, isOpen, rows}
                          .padding(20)
                          .frame({.maxWidth = widest, .alignment = Alignment::leading})
                          .frame({.maxWidth = infinity}));
}

} // namespace norvale
