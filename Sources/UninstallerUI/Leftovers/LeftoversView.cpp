/*
 * Puts the leftovers page together: table, detail and the bar with the remove button, or a waiting
 * view until the scan has its leftovers ready. The button asks the session to begin a removal, and
 * the sheet then follows the flow's stage without a flag of its own.
 */
#include "LeftoversView.h"

#include "LeftoverDetail.h"
#include "LeftoverFlowView.h"
#include "LeftoverTable.h"
#include "Notes.h"
#include "TableAndDetail.h"
#include "UninstallBar.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/ModuleSheet.h>
#include <CommonUI/PillButtons.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

struct LeftoverBar {
    UninstallerSession& session;

    View body(Context&) const {
        const LeftoverChoices& choices = session.leftoverChoices;
        // Counts the groups a removal would take, not the bare marks, so a marked group that got
        // locked neither shows up here nor enables the button.
        const auto count = choices.groups().size();
        const std::string selected = count == 0
                                         ? localized("Select leftovers to remove")
                                         : localized("%lld selected · %@", count, ByteText::string(choices.bytes()));
        const View notice = when(choices.notice().has_value(),
                                 [&] { return View(SymbolNote{"info.circle", *choices.notice(), true}).lineLimit(2); });
        return selectionBar(selected, notice, session,
                            Button(localized("Remove…"), [&owner = session] { owner.beginLeftoverRemoval(); })
                                .buttonStyle(VividButtonStyle{PillSize::large})
                                .disabled(count == 0 || session.isCheckingLeftovers()));
    }
};

} // namespace

View LeftoversView::body(Context&) const {
    const Binding<bool> isSheetUp{
        [&removal = session.leftoverRemoval] { return removal.stage() != LeftoverStage::none; },
        [&removal = session.leftoverRemoval](bool isUp) {
            // Closing by the system ends up in cancel(), which acts on the open question alone.
            // While a removal runs or its result is shown, the stage stays and so does the sheet.
            if (!isUp) removal.cancel();
        }};
    const View content =
        session.scan.leftoversReady()
            ? View(TableAndDetail{LeftoverTable{session}, LeftoverDetail{session}, LeftoverBar{session}})
            : busyView(localized("Looking for leftovers…"));
    return content.modifier(ModuleSheet{isSheetUp, [&owner = session] { return LeftoverFlowView{owner}; }});
}

} // namespace norvale
