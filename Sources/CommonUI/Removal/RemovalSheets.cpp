/*
 * Puts two sheets on one screen, the history and the removal. The stage of the flow decides both
 * whether the removal's sheet is up and which page it holds, so going from one page to the next
 * doesn't close the sheet.
 */
#include "RemovalSheets.h"

#include "ModuleSheet.h"
#include "TrashHistoryView.h"
#include "TrashRemovalViews.h"

namespace norvale {

namespace {

// The question and the progress come from the section's callbacks; the result is built here from
// the flow and the noun.
View page(const RemovalSheets& sheets) {
    auto& removal = sheets.removal;
    switch (removal.stage().kind) {
    case TrashRemovalStage::none: return {};
    case TrashRemovalStage::confirming: return sheets.question();
    case TrashRemovalStage::running: return sheets.progress();
    case TrashRemovalStage::finished: break;
    }
    return TrashResultView{removal.result(), sheets.noun, removal.record(), removal.trash,
                           [&removal] { removal.close(); }};
}

} // namespace

View RemovalSheets::body(View screen, Context&) const {
    // There is no flag beside the stage that could disagree with it. Dismissing the sheet closes
    // the flow, while setting true is ignored, since only the flow can start a removal.
    const Binding<bool> isUp([&flow = removal] { return flow.stage() != TrashRemovalStage::none; },
                             [&flow = removal](bool staysUp) {
                                 if (!staysUp) flow.close();
                             });
    const auto history = [&model = removal.trash, shown = showsHistory] {
        return TrashHistoryView{model, [shown] { shown.set(false); }};
    };
    // The copied struct still refers to the same flow, so `page` finds the current stage whenever
    // it runs.
    const auto pages = [sheets = *this] { return page(sheets).padding(20).frame({.width = sheets.width}); };
    return screen.modifier(ModuleSheet{showsHistory, history}).modifier(ModuleSheet{isUp, pages});
}

} // namespace norvale
