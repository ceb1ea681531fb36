/*
 * Prepares a new version in a hidden folder beside the installed app, then swaps the two. make()
 * creates the folder, copies the app into it and checks the copy; install() exchanges copy and
 * installed app. The object owns the folder from the moment it exists, so each failure on the way
 * cleans up through the destructor.
 */
#include "StagedUpdate.h"

#include "UpdateKeys.h"

#include <Data/Base64.h>
#include <Files/AtomicWrite.h>
#include <Files/ErrorCodes.h>
#include <Files/Listing.h>
#include <Files/Path.h>
#include <Messages/BundleSeal.h>

#include <filesystem>
#include <sys/stat.h>

namespace norvale {
namespace {

/// Far more than the app will ever need.
constexpr std::size_t largestUpdate = 1 << 30;

/// "/Applications/Norvale.app": "/Applications/.Norvale.update"
std::string folderFor(const std::string& app) {
    return mac::joined(mac::parent(app), "." + mac::withoutExtension(mac::lastComponent(app)) + ".update");
}

void removeTree(const std::string& folder) {
    // Errors are dropped, and the overload with an error code doesn't throw for them, which
    // matters as the destructor comes here.
    std::error_code error;
    std::filesystem::remove_all(folder, error);
}

// The domain decides what the user reads: notInstalled() calls the update incomplete or changed
// for this one, but quotes the system for those from failed().
std::unexpected<UpdateError> refused(std::string why) {
    return std::unexpected(UpdateError{"UpdateCheck", 1, std::move(why)});
}

std::unexpected<UpdateError> failed(int error) { return std::unexpected(UpdateError::ofSystem(error)); }

/// Copies folders and plain files; `room` is what they may still take.
std::expected<void, UpdateError> copy(const std::string& from, const std::string& to, std::size_t& room) {
    auto entries = mac::listFolder(from);
    if (!entries) return failed(entries.error());
    // Fails if the folder exists already, so a copy never mixes with older contents.
    if (::mkdir(to.c_str(), 0755) != 0) return failed(mac::errorCode());
    for (const auto& [name, status] : *entries) {
        auto source = mac::joined(from, name), target = mac::joined(to, name);
        if (status.isFolder()) {
            if (auto copied = copy(source, target, room); !copied) return copied;
            continue;
        }
        if (!status.isFile()) return refused(name + " is neither a file nor a folder");
        // What is left of the room is also the limit for this file. Of 1,073,741,824 bytes, a
        // first file of 1,000,000 leaves 1,072,741,824 for all that follow, in subfolders too, as
        // `room` is a reference.
        auto bytes = mac::readFile(source, room);
        if (!bytes) return failed(bytes.error());
        room -= bytes->size();
        // One execute bit of the three is enough: 0700 becomes 0755, while 0600 becomes 0644.
        bool isProgram = (status.permissions & 0111) != 0;
        if (auto written = mac::replaceFile(target, *bytes, isProgram ? 0755 : 0644); !written)
            return failed(written.error());
        std::error_code ignored; // the date is only logged, as that of the build
        std::filesystem::last_write_time(target, std::filesystem::last_write_time(source, ignored), ignored);
    }
    return {};
}

} // namespace

// Each member is made from the one before, so their order in the class matters. For
// "/Applications/Norvale.app", copy_ is "/Applications/.Norvale.update/Norvale.app".
StagedUpdate::StagedUpdate(const mac::Bundle& installed) :
    installed_(installed.path()),
    folder_(folderFor(installed_)),
    copy_(mac::joined(folder_, mac::lastComponent(installed_))) {}

StagedUpdate::~StagedUpdate() { removeTree(folder_); }

void StagedUpdate::removeLeftover(const mac::Bundle& installed) { removeTree(folderFor(installed.path())); }

// The folder must not exist yet, or mkdir fails; removeLeftover() has to come first.
std::expected<std::unique_ptr<StagedUpdate>, UpdateError> StagedUpdate::make(const UpdateItem& item,
                                                                             const mac::Bundle& installed) {
    // Whoever may exchange this folder itself may exchange the installed app as well.
    if (::mkdir(folderFor(installed.path()).c_str(), 0700) != 0) return failed(mac::errorCode());
    // Made only after mkdir succeeded, so the destructor can't remove a folder that this call
    // didn't create.
    std::unique_ptr<StagedUpdate> update(new StagedUpdate(installed));
    std::size_t room = largestUpdate;
    if (auto copied = copy(item.app, update->copy_, room); !copied) return std::unexpected(copied.error());
    if (auto checked = update->check(item, installed); !checked) return std::unexpected(checked.error());
    return update;
}

std::expected<void, UpdateError> StagedUpdate::check(const UpdateItem& item, const mac::Bundle& installed) const {
    auto key = mac::decodeBase64(installed.infoText(UpdateKeys::signingKey).value_or(""));
    if (auto sealed = mac::checkSeal(copy_, key); !sealed) return refused(sealed.error());
    // Opened after the seal was checked, so that identifier and version are read from contents
    // that passed.
    mac::Bundle update(copy_);
    // The same maker's other apps, and older versions of this one, are sealed as well.
    if (update.identifier() != installed.identifier()) return refused("it is another app");
    if (update.infoText("CFBundleVersion") != item.version) return refused("it is another version");
    return {};
}

std::expected<void, UpdateError> StagedUpdate::install() const {
    // Afterwards copy_ holds the old version, and destroying this object deletes it. Keep the
    // object while the old app still runs.
    if (auto done = mac::exchange(copy_, installed_); !done) return failed(done.error());
    return {};
}

} // namespace norvale
