#pragma once

#include <MaintenanceKit/MaintenanceTask.h>

#include <Data/Dates.h>
#include <Data/JsonForward.h>

#include <expected>
#include <map>
#include <string>

namespace norvale {

/// How each task ended when it last ran, kept across launches.
class MaintenanceRecords {
public:
    struct Record {
        mac::Date date;
        bool succeeded = false;

        bool operator==(const Record&) const = default;

        mac::Json toJson() const;
        static std::expected<Record, std::string> fromJson(const mac::Json& json);
    };

    /// Empty when there are none, or none that can be read.
    static MaintenanceRecords read();
    void write() const;

    const Record* find(MaintenanceTask task) const;
    void set(MaintenanceTask task, Record record);

private:
    /// By the task's name; those that this version doesn't know are kept.
    std::map<std::string, Record, std::less<>> records_;
};

} // namespace norvale
