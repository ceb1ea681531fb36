/*
 * Owns the help model and the window that shows it. The view in the window refers to the model, so
 * model_ must stay declared before window_: it is then built first and destroyed last.
 */
#include "HelpWindowController.h"

#include "HelpView.h"

#include <CoreKit/Log.h>
#include <Text/Localized.h>

namespace norvale {

HelpWindowController::HelpWindowController(Edition edition, const std::map<std::string, HelpTopicStyle>& styles) :
    model_(edition, styles),
    window_(HelpView{model_}, {.title = localized("Norvale Help"),
                               .size = Size{820, 560},
                               .minimumSize = Size{640, 420},
                               .titleBar = TitleBar::transparent,
                               .autosaveName = "HelpWindow"}) {}

void HelpWindowController::show(std::string_view topicID) {
    // An unknown id leaves the selection, so the window shows the topic it had.
    model_.select(topicID);
    auto* topic = model_.selectedTopic();
    Log::ui.info("Help: show topic=" + (topic ? topic->id : "none"));
    window_.show();
}

} // namespace norvale
