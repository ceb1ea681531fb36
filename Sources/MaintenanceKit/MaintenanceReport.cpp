/*
 * Turns requests and reports into JSON and back, and words them for the log. In every fromJson the
 * value is built as the argument of result, so the fields have been read by the time result is
 * called. The keys are written out once in toJson and once in fromJson, and the two have to be
 * changed together.
 */
#include "MaintenanceReport.h"

#include <Data/Json.h>
#include <Text/Lists.h>
#include <Text/Localized.h>

#include <algorithm>

namespace norvale {

std::string MaintenanceRequest::logDescription() const {
    std::string text(mac::caseName(task));
    return volumePath ? text + " " + *volumePath : text;
}

mac::Json MaintenanceRequest::toJson() const {
    mac::Json json{{"task", mac::toJson(task)}};
    mac::putOptional(json, "volumePath", volumePath);
    return json;
}

std::expected<MaintenanceRequest, std::string> MaintenanceRequest::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(MaintenanceRequest{.task = fields.required<MaintenanceTask>("task"),
                                            .volumePath = fields.optional<std::string>("volumePath")});
}

mac::Json MaintenanceStep::toJson() const {
    mac::Json json{{"name", name}};
    mac::putOptional(json, "error", error);
    return json;
}

std::expected<MaintenanceStep, std::string> MaintenanceStep::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(
        MaintenanceStep{.name = fields.required<std::string>("name"), .error = fields.optional<std::string>("error")});
}

// The step has an error even if the message is empty, so this report can't pass for a success.
MaintenanceReport MaintenanceReport::helperFailure(std::string message) {
    return {{{mac::localized("Helper"), std::move(message)}}};
}

bool MaintenanceReport::succeeded() const {
    // none_of is true for an empty list, hence the separate test for steps. What counts is whether
    // an error is there, not what it says.
    return !steps.empty() && std::ranges::none_of(steps, [](const auto& step) { return step.error.has_value(); });
}

std::string MaintenanceReport::summary() const {
    std::vector<std::string> texts;
    // "ok" stands for a missing error; an empty one leaves nothing after the colon.
    for (const auto& step : steps)
        texts.push_back(step.name + ": " + step.error.value_or("ok"));
    return mac::joinedTexts(texts, "; ");
}

mac::Json MaintenanceReport::toJson() const { return {{"steps", mac::toJson(steps)}}; }

std::expected<MaintenanceReport, std::string> MaintenanceReport::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(MaintenanceReport{fields.required<std::vector<MaintenanceStep>>("steps")});
}

} // namespace norvale
