#include "Registrations.h"

#include <Data/PropertyList.h>
#include <Files/AtomicWrite.h>
#include <Files/Attributes.h>
#include <Files/Path.h>

#include <algorithm>

namespace mac::launchd {
namespace {

constexpr const char* store = "/private/var/db/com.apple.xpc.launchd/registered.plist";
constexpr std::string_view daemons = "/Contents/Library/LaunchDaemons/", agents = "/Contents/Library/LaunchAgents/";

/// The app's file of that name, or nothing.
std::optional<std::string> fileInBundle(const std::string& bundle, const std::string& name) {
    if (bundle.empty() || name.contains('/')) return std::nullopt;
    for (std::string_view folder : {daemons, agents})
        if (std::string file = bundle + std::string(folder) + name; fileExists(file)) return file;
    return std::nullopt;
}

std::string bundleIdentifier(const std::string& bundle) {
    auto bytes = readFile(bundle + "/Contents/Info.plist");
    auto info = bytes ? PropertyList::parse(*bytes) : PropertyList();
    const PropertyList* identifier = info ? info->find("CFBundleIdentifier") : nullptr;
    return identifier && identifier->string() ? *identifier->string() : std::string();
}

std::string text(const PropertyList& list, std::string_view key) {
    const PropertyList* value = list.find(key);
    return value && value->string() ? *value->string() : std::string();
}

} // namespace

Registrations::Registrations(JobTable& jobs) : jobs_(jobs) {
    auto bytes = readFile(store);
    auto list = bytes ? PropertyList::parse(*bytes) : PropertyList();
    if (!list || !list->dictionary()) return;
    for (const auto& [label, value] : *list->dictionary()) {
        auto target = Target::parse(text(value, "Domain"));
        const PropertyList* allowed = value.find("Allowed");
        if (!target || !allowed) continue;
        registrations_.push_back({.label = label,
                                  .file = text(value, "File"),
                                  .bundle = text(value, "Bundle"),
                                  .domain = target->domain,
                                  .isAllowed = allowed->boolean().value_or(false)});
        load(registrations_.back());
    }
}

std::vector<Registration>::iterator Registrations::find(const std::string& bundle, const std::string& fileName) {
    return std::ranges::find_if(registrations_, [&](const Registration& registration) {
        return registration.bundle == bundle && lastComponent(registration.file) == fileName;
    });
}

std::string Registrations::status(const std::string& bundle, const std::string& fileName) const {
    if (!fileInBundle(bundle, fileName)) return "notFound";
    auto found = const_cast<Registrations*>(this)->find(bundle, fileName);
    if (found == registrations_.end()) return "notRegistered";
    return found->isAllowed ? "enabled" : "requiresApproval";
}

std::expected<void, Refusal> Registrations::add(const std::string& bundle, const std::string& fileName, uid_t user) {
    auto file = fileInBundle(bundle, fileName);
    auto job = file ? JobFile::read(*file, bundle) : std::nullopt;
    if (!job) return std::unexpected(Refusal{2, "No such file or directory"});
    if (find(bundle, fileName) != registrations_.end()) return {};
    if (std::ranges::find(registrations_, job->label, &Registration::label) != registrations_.end())
        return std::unexpected(Refusal{1, "Operation not permitted"});
    bool isDaemon = file->contains(daemons);
    registrations_.push_back({.label = job->label,
                              .file = *file,
                              .bundle = bundle,
                              .domain = isDaemon ? Domain{} : Domain{Domain::Kind::gui, user},
                              .isAllowed = !isDaemon});
    save();
    load(registrations_.back());
    return {};
}

void Registrations::remove(const std::string& bundle, const std::string& fileName, std::function<void(bool)> done) {
    auto found = find(bundle, fileName);
    if (found == registrations_.end()) return done(false);
    Registration registration = *found;
    registrations_.erase(found);
    save();
    unload(registration, [done = std::move(done)] { done(true); });
}

void Registrations::allow(const std::string& label, bool isAllowed, std::function<void(bool)> done) {
    auto found = std::ranges::find(registrations_, label, &Registration::label);
    if (found == registrations_.end()) return done(false);
    found->isAllowed = isAllowed;
    save();
    if (!isAllowed) return unload(*found, [done = std::move(done)] { done(true); });
    load(*found);
    done(true);
}

void Registrations::load(const Registration& registration) {
    if (!registration.isAllowed) return;
    auto job = JobFile::read(registration.file, registration.bundle);
    if (!job) return; // the app was removed or changed
    (void)jobs_.load(std::move(*job), registration.domain,
                     {.file = registration.file,
                      .bundle = registration.bundle,
                      .bundleIdentifier = bundleIdentifier(registration.bundle)});
}

void Registrations::unload(const Registration& registration, std::function<void()> done) {
    Job* job = jobs_.find(registration.domain, registration.label);
    if (!job || job->origin.bundle != registration.bundle) return done();
    jobs_.unload(*job, std::move(done));
}

void Registrations::save() const {
    PropertyList::Dictionary list;
    for (const Registration& registration : registrations_) {
        list.insert_or_assign(registration.label, PropertyList(PropertyList::Dictionary{
                                                      {"File", PropertyList(registration.file)},
                                                      {"Bundle", PropertyList(registration.bundle)},
                                                      {"Domain", PropertyList(registration.domain.target())},
                                                      {"Allowed", PropertyList(registration.isAllowed)},
                                                  }));
    }
    (void)replaceFile(store, PropertyList(std::move(list)).xml());
}

} // namespace mac::launchd
