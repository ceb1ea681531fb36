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
        const auto count = session.markedLeftoverGroups().size();
        const std::string selected =
            count == 0 ? localized("Select leftovers to remove")
                       : localized("%lld selected · %@", count, ByteText::string(session.markedLeftoverBytes()));
        const View notice = when(session.leftoverNotice().has_value(), [&] {
            return View(SymbolNote{"info.circle", *session.leftoverNotice(), true}).lineLimit(2);
        });
        const bool isReady =
            count > 0 && !session.isAnalyzing() && !session.isMeasuringLeftovers() && !session.isCheckingLeftovers();
        return selectionBar(selected, notice, session,
                            Button(localized("Remove…"), [&owner = session] { owner.beginLeftoverRemoval(); })
                                .buttonStyle(VividButtonStyle{PillSize::large})
                                .disabled(!isReady));
    }
};

} // namespace

View LeftoversView::body(Context&) const {
    const Binding<bool> isSheetUp{[&owner = session] { return owner.leftoverStage() != LeftoverStage::none; },
                                  [&owner = session](bool isUp) {
                                      if (!isUp) owner.dismissLeftoverConfirmation();
                                  }};
    const View content =
        session.leftoversReady()
            ? View(TableAndDetail{LeftoverTable{session}, LeftoverDetail{session}, LeftoverBar{session}})
            : busyView(localized("Looking for leftovers…"));
    return content.modifier(ModuleSheet{isSheetUp, [&owner = session] { return LeftoverFlowView{owner}; }});
}

} // namespace norvale
