#include "Quarantine.h"

#include "HelperPaths.h"

#include <Data/Uuid.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>
#include <Files/Trash.h>
#include <HelperProtocol/Log.h>
#include <SafeDelete/UserTrash.h>

#include <charconv>
#include <fmt/format.h>
#include <optional>
#include <string_view>

namespace norvale {
namespace {

constexpr std::string_view prefix = "PutBack-";

std::string nameFor(std::uint32_t user) { return fmt::format("{}{}-{}", prefix, user, mac::Uuid::random().text()); }

/// "PutBack-501-E621E1F8-C36C-495A-93FC-0C247A3E6E5F": 501
std::optional<std::uint32_t> userIn(std::string_view name) {
    if (!name.starts_with(prefix)) return std::nullopt;
    name.remove_prefix(prefix.size());
    const auto number = name.substr(0, name.find('-'));
    std::uint32_t user = 0;
    auto [end, failure] = std::from_chars(number.data(), number.data() + number.size(), user);
    bool isNumber = failure == std::errc() && end == number.data() + number.size() && number.size() < name.size();
    if (!isNumber || !mac::Uuid::parse(name.substr(number.size() + 1))) return std::nullopt;
    return user;
}

std::expected<mac::OpenedFolder, int> openParent() { return mac::OpenedFolder::open(HelperPaths::logDirectory()); }

std::expected<mac::OpenedFolder, int> openTrash(std::uint32_t user) {
    auto trash = UserTrash::of(user);
    if (!trash) return std::unexpected(mac::ErrorCode::noSuchFile);
    return trash->open();
}

} // namespace

std::expected<Quarantine, int> Quarantine::make(std::uint32_t user) {
    auto name = nameFor(user);
    auto parent = openParent();
    if (!parent) return std::unexpected(parent.error());
    if (auto made = parent->makeFolder(name); !made) return std::unexpected(made.error());
    return enter(std::move(*parent), std::move(name));
}

std::expected<Quarantine, int> Quarantine::enter(mac::OpenedFolder parent, std::string name) {
    auto folder = parent.openFolder(name);
    if (!folder) return std::unexpected(folder.error());
    auto status = folder->status();
    if (!status || status->owner != 0 || (status->permissions & 0077) != 0)
        return std::unexpected(mac::ErrorCode::notPermitted);
    return Quarantine(std::move(parent), std::move(name), std::move(*folder));
}

bool Quarantine::giveBack(const mac::OpenedFolder& trash) const {
    const auto items = folder_.names();
    bool isEmpty = items.has_value();
    for (const std::string& item : items.value_or(std::vector<std::string>())) {
        auto path = mac::joined(mac::joined(HelperPaths::logDirectory(), name_), item);
        auto back = mac::moveUnderFreeName({folder_, item, path}, trash);
        if (back) continue;
        isEmpty = false;
        Log::helper.error(fmt::format("Put back: the item stays in {} ({})", path, mac::errorText(back.error())));
    }
    return isEmpty;
}

void Quarantine::giveBackAll() {
    auto parent = openParent();
    auto names = parent ? parent->names() : std::unexpected(parent.error());
    for (const std::string& name : names.value_or(std::vector<std::string>())) {
        auto user = userIn(name);
        if (!user) continue;
        auto folder = openParent();
        auto left = folder ? enter(std::move(*folder), name) : std::unexpected(folder.error());
        auto trash = openTrash(*user);
        bool isBack = left && trash && left->giveBack(*trash);
        Log::helper.info(fmt::format("Put back: what a helper left in {} {}", name,
                                     isBack ? "is given back" : "can't be given back now"));
    }
}

} // namespace norvale
