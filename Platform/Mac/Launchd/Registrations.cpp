/*
 * Registers the services that lie in app bundles, remembers them in one property list and hands
 * the allowed ones to the job table. The list in memory leads: the constructor fills it from disk,
 * and each change to it is followed by save() and then by load() or unload(). A job is never kept
 * in the record; it is read from the bundle again whenever it is loaded. Signers are compared when
 * a service is added and again when the record is restored.
 */
#include "Registrations.h"

#include <Data/PropertyList.h>
#include <Files/AtomicWrite.h>
#include <Files/Attributes.h>
#include <Files/Descriptor.h>
#include <Files/Path.h>
#include <Messages/CodeSignature.h>
#include <Services/Bundle.h>

#include <algorithm>
#include <fcntl.h>

namespace mac::launchd {
namespace {

constexpr const char* store = "/private/var/db/com.apple.xpc.launchd/registered.plist";
constexpr std::string_view daemons = "/Contents/Library/LaunchDaemons/", agents = "/Contents/Library/LaunchAgents/",
                           loginItems = "/Contents/Library/LoginItems/";

/// The app's file of that name, or nothing.
std::optional<std::string> fileInBundle(const std::string& bundle, const std::string& name) {
    // With a slash in it, a name could lead out of the three folders below.
    if (bundle.empty() || name.contains('/')) return std::nullopt;
    // The order counts: when two folders hold a file of this name, the first one wins, daemons
    // before agents.
    for (std::string_view folder : {daemons, agents, loginItems})
        if (std::string file = bundle + std::string(folder) + name; fileExists(file)) return file;
    return std::nullopt;
}

/// A helper app that opens at login.
std::optional<JobFile> loginItem(const std::string& app) {
    Bundle bundle(app);
    auto label = bundle.identifier(), program = bundle.executablePath();
    // Without an identifier there is no label to register under, and without an executable nothing
    // to run.
    if (!label || label->contains('/') || !program) return std::nullopt;
    return JobFile{.label = *label, .program = *program, .arguments = {*program}, .startsAtLoad = true};
}

/// Only the programs of a bundle are signed, so its other files may not decide how the system's user runs them.
std::optional<JobFile> serviceIn(const std::string& bundle, const std::string& file) {
    if (extension(file) == "app") return loginItem(file);
    auto job = JobFile::read(file, bundle);
    if (!job) return std::nullopt;
    // Whatever else the job file sets, its own arguments included, is dropped here: the program
    // gets just its own path. A further field of JobFile has no effect on these services until it
    // is copied in this list.
    return JobFile{.label = job->label,
                   .program = job->program,
                   .arguments = {job->program},
                   .services = job->services,
                   .startsAtLoad = job->startsAtLoad,
                   .keepAlive = job->keepAlive,
                   .throttle = job->throttle,
                   .exitTime = job->exitTime};
}

/// The key that signed a program; empty for one that isn't signed or was changed since.
std::string signerOf(const std::string& program) {
    Descriptor file(open(program.c_str(), O_RDONLY | O_CLOEXEC));
    // The signature is checked on the open descriptor. A file that can't be opened gives the same
    // empty answer as an unsigned one.
    auto signature = file.isOpen() ? CodeSignature::verified(file.get()) : std::nullopt;
    return signature ? signature->key : std::string();
}

/// Whether somebody else's app lies at the path of the one that the user allowed this.
bool isExchanged(const Registration& registration) {
    // A service that can't be read now, say because its app is gone, doesn't count as exchanged.
    // Its record stays, and load() finds no job to start.
    auto job = registration.signer.empty() ? std::nullopt : serviceIn(registration.bundle, registration.file);
    return job && signerOf(job->program) != registration.signer;
}

} // namespace

Registrations::Registrations(JobTable& jobs) : jobs_(jobs) {
    auto bytes = readFile(store);
    auto list = bytes ? PropertyList::parse(*bytes) : PropertyList();
    if (!list || !list->dictionary()) return;
    for (const auto& [label, value] : *list->dictionary()) {
        auto target = Target::parse(value.text("Domain").value_or(""));
        const PropertyList *allowed = value.find("Allowed"), *key = value.find("Signer");
        // Entries without a valid domain or without "Allowed" are passed over. As save() writes
        // just what is in memory, the next change removes them from the disk too.
        if (!target || !allowed) continue;
        Registration registration{.label = label,
                                  .file = value.text("File").value_or(""),
                                  .bundle = value.text("Bundle").value_or(""),
                                  .domain = target->domain,
                                  .signer = key && key->data() ? key->data()->bytes : std::string(),
                                  .isAllowed = allowed->boolean().value_or(false)};
        if (isExchanged(registration)) continue; // the new app can register, and the user is asked anew
        registrations_.push_back(std::move(registration));
        load(registrations_.back());
    }
}

// The record holds the whole path but callers know only the file's name, so the last component is
// compared. Bundle and name together identify a registration here, while allow() goes by the
// label.
std::vector<Registration>::iterator Registrations::find(const std::string& bundle, const std::string& fileName) {
    return std::ranges::find_if(registrations_, [&](const Registration& registration) {
        return registration.bundle == bundle && lastComponent(registration.file) == fileName;
    });
}

std::string Registrations::status(const std::string& bundle, const std::string& fileName) const {
    // The file comes first: a service that is still registered but whose file has left the bundle
    // is "notFound", not "enabled".
    if (!fileInBundle(bundle, fileName)) return "notFound";
    // find() isn't const because it hands out an iterator through which records can be changed;
    // here it is only read.
    auto found = const_cast<Registrations*>(this)->find(bundle, fileName);
    if (found == registrations_.end()) return "notRegistered";
    return found->isAllowed ? "enabled" : "requiresApproval";
}

std::expected<void, Refusal> Registrations::add(const std::string& bundle, const std::string& fileName,
                                                const std::string& program, uid_t user) {
    auto file = fileInBundle(bundle, fileName);
    auto job = file ? serviceIn(bundle, *file) : std::nullopt;
    if (!job) return std::unexpected(Refusal{2, "No such file or directory"});
    // Registering again succeeds and changes nothing, so an app can't turn a user's refusal into a
    // permission by asking once more.
    if (find(bundle, fileName) != registrations_.end()) return {};
    // Labels must be unique across bundles: the store uses them as keys, and allow() looks a
    // service up by its label alone.
    if (std::ranges::find(registrations_, job->label, &Registration::label) != registrations_.end())
        return std::unexpected(Refusal{1, "Operation not permitted"});
    std::string signer = signerOf(program);
    // The test for an empty signer is needed because two unsigned programs would otherwise agree,
    // "" being equal to "".
    if (signer.empty() || signerOf(job->program) != signer)
        return std::unexpected(Refusal{3, "Codesigning failure loading plist: " + fileName});
    // The folder decides. A daemon gets the default domain and starts out not allowed, so load()
    // below returns at once; an agent gets the asking user's gui domain and is loaded right away.
    bool isDaemon = file->contains(daemons);
    registrations_.push_back({.label = job->label,
                              .file = *file,
                              .bundle = bundle,
                              .domain = isDaemon ? Domain{} : Domain{Domain::Kind::gui, user},
                              .signer = signer,
                              .isAllowed = !isDaemon});
    save();
    load(registrations_.back());
    return {};
}

void Registrations::remove(const std::string& bundle, const std::string& fileName, std::function<void(bool)> done) {
    auto found = find(bundle, fileName);
    if (found == registrations_.end()) return done(false);
    // Copied, since erase() ends the life of the record that `found` points to and unload() still
    // needs its domain, label and bundle.
    Registration registration = *found;
    registrations_.erase(found);
    save();
    // `done` hears true only when the job table reports the end of the unloading, which may be
    // after this method has returned.
    unload(registration, [done = std::move(done)] { done(true); });
}

// A refused service keeps its record, so status() says "requiresApproval" and the user can allow
// it later. True means that a record with this label was found and changed, not that its job is
// running.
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
    auto job = serviceIn(registration.bundle, registration.file);
    // unload() searches by the recorded label, so a job that now calls itself something else must
    // not be loaded under this record.
    if (!job || job->label != registration.label) return; // the app was removed or changed
    (void)jobs_.load(std::move(*job), registration.domain,
                     {.file = registration.file,
                      .bundle = registration.bundle,
                      .bundleIdentifier = Bundle(registration.bundle).identifier().value_or(""),
                      .signer = registration.signer});
}

void Registrations::unload(const Registration& registration, std::function<void()> done) {
    Job* job = jobs_.find(registration.domain, registration.label);
    // A job with the same label may come from elsewhere, such as a job folder. It isn't this
    // bundle's to stop, so `done` is called at once.
    if (!job || job->origin.bundle != registration.bundle) return done();
    jobs_.unload(*job, std::move(done));
}

void Registrations::save() const {
    PropertyList::Dictionary list;
    for (const Registration& registration : registrations_) {
        // Each save writes the whole list, which is how a removed registration leaves the disk. No
        // entry overwrites another, as add() refuses a label that is taken.
        list.insert_or_assign(registration.label, PropertyList(PropertyList::Dictionary{
                                                      {"File", PropertyList(registration.file)},
                                                      {"Bundle", PropertyList(registration.bundle)},
                                                      {"Domain", PropertyList(registration.domain.target())},
                                                      {"Signer", PropertyList(PropertyList::Data{registration.signer})},
                                                      {"Allowed", PropertyList(registration.isAllowed)},
                                                  }));
    }
    (void)replaceFile(store, PropertyList(std::move(list)).xml());
}

} // namespace mac::launchd
