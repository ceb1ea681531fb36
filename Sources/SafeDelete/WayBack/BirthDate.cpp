/*
 * Tells an item from a later one of the same name by its birth date, and so judges whether it has
 * left its place in the Trash.
 */
#include "BirthDate.h"

#include "UserTrash.h"

#include <Files/ErrorCodes.h>
#include <Files/Path.h>

namespace norvale {

std::optional<std::int64_t> birthDate(const mac::FileStatus& status) {
    auto date = status.birth.time_since_epoch().count();
    // Zero stands for no date.
    return date == 0 ? std::nullopt : std::optional<std::int64_t>(date);
}

std::optional<std::int64_t> birthDate(const std::string& path) {
    auto status = mac::fileStatus(path);
    return status ? birthDate(*status) : std::nullopt;
}

bool hasLeftTrash(const std::string& trashed, std::optional<std::int64_t> birth) {
    auto status = mac::fileStatus(trashed);
    // Something lies there: only a known date that differs makes it another item.
    if (status) return birth && birthDate(*status) != birth;
    const bool isGone = status.error() == mac::ErrorCode::noSuchFile || status.error() == mac::ErrorCode::notDirectory;
    // One that is being deleted may yet get its name back.
    const auto hidden = mac::joined(mac::parent(trashed), UserTrash::nameWhileDeleted(mac::lastComponent(trashed)));
    // A missing name isn't enough: the hidden name mustn't hold an item of this date either.
    return isGone && (!birth || birthDate(hidden) != birth);
}

} // namespace norvale
