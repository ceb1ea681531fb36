/*
 * Loads the help in the preferred language, remembers the selected topic and gives each topic its
 * icon and colours. The selection is stored as an id and looked up in the document at each
 * request, so the pointers handed out go into `document`, which is const and lives as long as the
 * model.
 */
#include "HelpModel.h"

#include "HelpParser.h"

#include <CoreKit/Log.h>
#include <CoreKit/SitePages.h>
#include <Files/Path.h>
#include <Services/Workspace.h>

namespace norvale {

namespace {

/// Of the topics that belong to no section.
const std::map<std::string, HelpTopicStyle> generalStyles = {
    {"permissions", {.symbol = "lock.shield"}},
    {"basics", {.symbol = "square.grid.2x2"}},
    {"size", {.symbol = "internaldrive"}},
    {"questions", {.symbol = "questionmark.bubble"}},
};

HelpDocument load(Edition edition) {
    auto language = SitePages::preferredLanguage();
    auto document = HelpParser::load(language, edition);
    if (!document) {
        Log::ui.error("Help: could not load (" + document.error() + ")");
        // An empty document stands for the failure, so the model can still be built and
        // selectedTopic() returns null.
        return {};
    }
    auto file = HelpParser::fileURL(language);
    Log::ui.info("Help: loaded " + (file ? lastComponent(*file) : "none"));
    return std::move(*document);
}

} // namespace

HelpModel::HelpModel(Edition edition, const std::map<std::string, HelpTopicStyle>& styles) :
    HelpModel(load(edition), edition, styles) {}

HelpModel::HelpModel(HelpDocument given, Edition edition, const std::map<std::string, HelpTopicStyle>& styles) :
    document(std::move(given)), edition_(edition), styles_(generalStyles) {
    // insert skips keys that are already there, so a general style wins over a given one of the
    // same id.
    styles_.insert(styles.begin(), styles.end());
}

const HelpTopic* HelpModel::selectedTopic() const {
    if (auto* topic = document.topic(selectedID_.get())) return topic;
    // Reached before the first select(), too, when the id matches no topic.
    return document.topics.empty() ? nullptr : &document.topics.front();
}

void HelpModel::select(std::string_view topicID) {
    if (document.topic(topicID)) selectedID_ = std::string(topicID);
}

void HelpModel::selectNeighbour(int step) {
    auto* selected = selectedTopic();
    if (!selected) return;
    // The topics lie in one vector, so the pointer difference is the index. Nothing wraps around:
    // with 5 topics, index 4 and step 1 give 5, and the selection stays.
    auto index = selected - document.topics.data() + step;
    if (index >= 0 && index < std::ssize(document.topics)) selectedID_ = document.topics[std::size_t(index)].id;
}

HelpTopicStyle HelpModel::style(const HelpTopic* topic) const {
    auto found = topic ? styles_.find(topic->id) : styles_.end();
    return found == styles_.end() ? HelpTopicStyle() : found->second;
}

void HelpModel::openMoreHelp() const {
    auto* topic = selectedTopic();
    auto address = topic ? HelpLinks::url(topic->id, edition_, SitePages::preferredLanguage()) : std::nullopt;
    if (!address) return;
    Log::ui.info("Help: More Help " + *address);
    Workspace::shared().openURL(*address);
}

std::optional<std::string> HelpLinks::url(std::string_view topicID, Edition edition,
                                          const std::optional<std::string>& language) {
    // The topic "basics" gives help/app-store/basics/ for the App Store edition and help/basics/
    // otherwise.
    std::string folder = edition == Edition::appStore ? "help/app-store/" : "help/";
    return SitePages::url(folder + std::string(topicID) + "/", language);
}

} // namespace norvale
