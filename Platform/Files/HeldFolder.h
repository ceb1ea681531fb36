#pragma once

#include "OpenedFolder.h"

namespace mac {

/// A folder that one alone works on: until he lets go, or is ended by force. Only who asks for it notices.
class HeldFolder {
public:
    /// One inside the opened folder, or that itself: ".". EWOULDBLOCK while somebody else holds it. On some disks
    /// nobody can.
    static std::expected<HeldFolder, int> hold(const OpenedFolder& folder, const std::string& name);
    HeldFolder(HeldFolder&&) = default;
    HeldFolder& operator=(HeldFolder&&) = default;
    /// Not by closing it alone: a program that is just being started has it open, too.
    ~HeldFolder();

    const Descriptor& descriptor() const { return descriptor_; }

private:
    explicit HeldFolder(Descriptor descriptor) : descriptor_(std::move(descriptor)) {}

    Descriptor descriptor_;
};

} // namespace mac
