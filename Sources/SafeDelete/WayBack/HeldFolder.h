#pragma once

#include <Files/OpenedFolder.h>

#include <expected>
#include <string>

namespace norvale {

/// A folder in the Trash that one alone deletes or puts back, until he lets go or is ended by force.
class HeldFolder {
public:
    /// EWOULDBLOCK while somebody else holds it. On some disks nobody can.
    static std::expected<HeldFolder, int> hold(const mac::OpenedFolder& trash, const std::string& name);
    HeldFolder(HeldFolder&&) = default;
    HeldFolder& operator=(HeldFolder&&) = default;
    /// Not by closing it alone: a program that is just being started has it open, too.
    ~HeldFolder();

    const mac::Descriptor& folder() const { return folder_; }

private:
    explicit HeldFolder(mac::Descriptor folder) : folder_(std::move(folder)) {}

    mac::Descriptor folder_;
};

} // namespace norvale
