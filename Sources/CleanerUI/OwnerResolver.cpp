#include "OwnerResolver.h"

#include <Files/Path.h>
#include <SafeDelete/RunningAppMatcher.h>
#include <Services/InstalledApplications.h>
#include <Text/Compare.h>

#include <array>
#include <ranges>

namespace norvale {
namespace {

constexpr auto systemSettings = "com.apple.systempreferences";
constexpr auto plainFolder = "/System";

/// Apps are looked for by name only where the user sees them.
std::array<std::string, 3> foldersOfNamedApps() {
    const auto folders = mac::applicationFolders();
    return {folders[0], folders[1], folders[2]};
}

ItemOwner named(std::string name, std::optional<std::string> icon) {
    return {.id = "name:" + mac::lowercased(name), .name = std::move(name), .icon = std::move(icon)};
}

/// ".com..example" is "com.example": apps put a dot before the name of a file that they hide.
std::string withoutEmptyParts(const std::string& name) {
    std::string whole;
    for (const auto part : name | std::views::split('.'))
        if (!part.empty()) whole.append(whole.empty() ? "" : ".").append(part.begin(), part.end());
    return whole;
}

std::string fileName(const std::string& app) { return mac::withoutExtension(mac::lastComponent(app)); }

std::optional<std::string> copied(const std::string* text) { return text ? std::optional(*text) : std::nullopt; }

} // namespace

OwnerResolver::OwnerResolver(OwnerTable table) : table_(std::move(table)) {
    const auto apps = mac::installedApplications();
    for (const auto& app : apps)
        if (app.bundleIdentifier) appsByIdentifier_.try_emplace(mac::lowercased(*app.bundleIdentifier), app.path);
    for (const auto& folder : foldersOfNamedApps()) {
        for (const auto& app : apps) {
            if (mac::parent(app.path) != folder) continue;
            const AppPath sameApp = app.bundleIdentifier ? appWithIdentifier(*app.bundleIdentifier) : nullptr;
            appsByName_.try_emplace(mac::lowercased(fileName(app.path)), sameApp ? *sameApp : app.path);
        }
    }

    macOS_ = std::make_shared<const ItemOwner>(named("macOS", copied(appWithIdentifier(systemSettings))));
    other_ = std::make_shared<const ItemOwner>(
        ItemOwner{.id = "other", .name = "Other", .icon = plainFolder, .isOther = true});
}

OwnerResolver::Owner OwnerResolver::owner(const std::string& itemPath, const CleanupRule& rule) {
    Owner& owner = ownerOfItem_[itemPath];
    if (!owner) owner = resolve(itemPath, rule);
    return owner;
}

OwnerResolver::Owner OwnerResolver::resolve(const std::string& itemPath, const CleanupRule& rule) {
    if (const OwnerEntry* entry = table_.owner(itemPath)) return ownerOfEntry(*entry);
    for (const std::string& identifier : rule.apps)
        if (AppPath app = appWithIdentifier(identifier)) return ownerOfApp(app);
    for (const std::string& candidate : RunningAppMatcher::candidateNames(itemPath))
        if (AppPath app = appNamed(candidate)) return ownerOfApp(app);
    return table_.isApple(itemPath) ? macOS_ : other_;
}

OwnerResolver::Owner OwnerResolver::ownerOfEntry(const OwnerEntry& entry) {
    if (AppPath app = appOfEntry(entry)) return ownerOfApp(app);
    Owner& owner = known_[&entry];
    if (!owner) {
        ItemOwner described = named(entry.name, copied(entry.iconApp ? appWithIdentifier(*entry.iconApp) : nullptr));
        described.isNotInstalled = entry.app.has_value();
        owner = std::make_shared<const ItemOwner>(std::move(described));
    }
    return owner;
}

/// The app, or another edition of it, such as a preview, that has the same files.
OwnerResolver::AppPath OwnerResolver::appOfEntry(const OwnerEntry& entry) const {
    if (!entry.app) return nullptr;
    AppPath app = appWithIdentifier(*entry.app);
    for (const std::string& identifier : entry.usedBy.value_or(std::vector<std::string>()))
        if (!app) app = appWithIdentifier(identifier);
    return app;
}

OwnerResolver::Owner OwnerResolver::ownerOfApp(AppPath app) {
    Owner& owner = known_[app];
    if (!owner) owner = std::make_shared<const ItemOwner>(named(fileName(*app), *app));
    return owner;
}

OwnerResolver::AppPath OwnerResolver::appWithIdentifier(const std::string& identifier) const {
    const auto app = appsByIdentifier_.find(mac::lowercased(identifier));
    return app == appsByIdentifier_.end() ? nullptr : &app->second;
}

/// "com.example.app.helper" is the app "com.example.app", but never "com"; else an app of that file name.
OwnerResolver::AppPath OwnerResolver::appNamed(const std::string& candidate) const {
    for (std::string name = withoutEmptyParts(candidate); name.contains('.'); name.resize(name.rfind('.')))
        if (AppPath app = appWithIdentifier(name)) return app;
    const auto app = appsByName_.find(candidate);
    return app == appsByName_.end() ? nullptr : &app->second;
}

} // namespace norvale
