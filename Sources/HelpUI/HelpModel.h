#pragma once

#include "HelpDocument.h"
#include "HelpTopicStyle.h"

#include <CoreKit/Edition.h>
#include <Tasks/Observed.h>

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace norvale {

/// What the help window shows. Main thread only.
class HelpModel {
public:
    /// Reads the app's help. `styles` are those of the topics that belong to a section, by topic id.
    HelpModel(Edition edition, const std::map<std::string, HelpTopicStyle>& styles);
    HelpModel(HelpDocument document, Edition edition, const std::map<std::string, HelpTopicStyle>& styles);

    /// Empty when it could not be read.
    const HelpDocument document;

    /// Null only when there are no topics.
    const HelpTopic* selectedTopic() const;
    /// An unknown id changes nothing.
    void select(std::string_view topicID);
    /// To the topic before or after, if there is one.
    void selectNeighbour(int step);

    HelpTopicStyle style(const HelpTopic* topic) const;

    /// Opens the topic's page on the web site.
    void openMoreHelp() const;

private:
    const Edition edition_;
    std::map<std::string, HelpTopicStyle> styles_;
    mac::Observed<std::string> selectedID_;
};

namespace HelpLinks {

/// A topic's page on the web site. Nothing when the id makes no address.
std::optional<std::string> url(std::string_view topicID, Edition edition, const std::optional<std::string>& language);

} // namespace HelpLinks

} // namespace norvale
