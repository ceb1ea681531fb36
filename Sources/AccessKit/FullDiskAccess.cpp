/*
 * Judges Full Disk Access by opening protected folders in turn, since the outcome of the open is
 * the evidence. The first folder that opens, or that exists but refuses with a permission error,
 * settles the answer. Missing folders and other errors only add to the notes, and when no folder
 * settles it the state is unknown.
 */
#include "FullDiskAccess.h"

#include <Files/Descriptor.h>
#include <Files/ErrorCodes.h>

#include <array>
#include <fcntl.h>
#include <sys/stat.h>

namespace norvale {

namespace {

/// Folders that nearly every home has and that macOS protects.
constexpr std::array probedFolders{"Library/Safari", "Library/Application Support/com.apple.TCC",
                                   "Library/Caches/CloudKit"};

/// 0, or macOS's error number.
int tryToOpen(const std::string& path, bool& isThere) {
    struct stat status{};
    isThere = lstat(path.c_str(), &status) == 0;
    if (isThere && mac::Descriptor(open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)).isOpen()) return 0;
    return mac::errorCode();
}

} // namespace

FullDiskAccessProbeResult FullDiskAccessProbe::probe(const std::string& home) {
    std::string notes;
    for (std::string folder : probedFolders) {
        bool isThere = false;
        int error = tryToOpen(home + "/" + folder, isThere);
        if (error == 0) return {FullDiskAccessState::granted, folder + " readable"};
        auto note = folder + ": " + mac::errorText(error);
        // A refusal counts only once lstat has seen the folder, so an error about a parent folder
        // doesn't pass for a denial.
        if (isThere && (error == mac::ErrorCode::accessDenied || error == mac::ErrorCode::notPermitted))
            return {FullDiskAccessState::denied, note};
        notes += (notes.empty() ? "" : "; ") + note;
    }
    return {FullDiskAccessState::unknown, notes};
}

} // namespace norvale
