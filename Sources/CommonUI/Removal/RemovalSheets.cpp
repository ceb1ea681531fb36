#include "RemovalSheets.h"

#include "ModuleSheet.h"
#include "TrashHistoryView.h"

namespace norvale {

View RemovalSheets::body(View screen, Context&) const {
    const Binding<bool> isUp(isRemoving, [close = closeRemoval](bool staysUp) {
        if (!staysUp) close();
    });
    const auto history = [&model = trash, shown = showsHistory] {
        return TrashHistoryView{model, [shown] { shown.set(false); }};
    };
    return screen.modifier(ModuleSheet{showsHistory, history}).modifier(ModuleSheet{isUp, removal});
}

} // namespace norvale
