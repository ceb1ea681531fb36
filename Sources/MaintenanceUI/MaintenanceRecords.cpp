/*
 * Keeps the last outcome of each task as one JSON object in the settings, under the name of the
 * task's case. read loads it and set changes the copy in memory; nothing is stored until write is
 * called.
 */
#include "MaintenanceRecords.h"

#include <Data/Json.h>
#include <Data/ReferenceDate.h>
#include <Services/Settings.h>

namespace norvale {

static constexpr std::string_view settingsKey = "maintenanceRecords";

mac::Json MaintenanceRecords::Record::toJson() const {
    return {{"date", mac::secondsSince2001(date)}, {"succeeded", succeeded}};
}

std::expected<MaintenanceRecords::Record, std::string> MaintenanceRecords::Record::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(Record{.date = mac::dateSince2001(fields.required<double>("date")),
                                .succeeded = fields.required<bool>("succeeded")});
}

MaintenanceRecords MaintenanceRecords::read() {
    auto json = mac::decode(mac::Settings::standard().data(settingsKey).value_or(""));
    if (!json || !json->is_object()) return {};
    MaintenanceRecords all;
    for (const auto& [name, value] : json->items()) {
        auto record = Record::fromJson(value);
        // It is all or nothing: one record that can't be read gives up the others too.
        if (!record) return {};
        // The name isn't checked against the known tasks, so a record under another name is kept
        // and written back.
        all.records_.emplace(name, *record);
    }
    return all;
}

void MaintenanceRecords::write() const {
    // Starts as an object so that an empty set is written as one too, which read insists on.
    mac::Json json = mac::Json::object();
    for (const auto& [name, record] : records_)
        json[name] = record.toJson();
    mac::Settings::standard().setData(settingsKey, mac::encodeCompact(json));
}

const MaintenanceRecords::Record* MaintenanceRecords::find(MaintenanceTask task) const {
    auto found = records_.find(mac::caseName(task));
    // Points into the map, so it is valid as long as this object and the entry are. A later set
    // for the same task changes the record behind it.
    return found == records_.end() ? nullptr : &found->second;
}

void MaintenanceRecords::set(MaintenanceTask task, Record record) {
    records_.insert_or_assign(std::string(mac::caseName(task)), record);
}

} // namespace norvale
