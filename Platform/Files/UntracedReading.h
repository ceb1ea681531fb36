#pragma once

#include "Descriptor.h"

#include <expected>
#include <string>

namespace mac {

/// Opens files so that reading them leaves no trace: access dates stay, and the content of a cloud placeholder is not
/// fetched. Errors are macOS's numbers.
class UntracedReading {
public:
    /// For the calling thread. Fails when the system refuses to keep access dates.
    static std::expected<UntracedReading, int> begin();

    /// Opens a file for reading, which a link is not; a placeholder fails with 11.
    std::expected<Descriptor, int> open(const std::string& path) const;
    /// For a large file that is read once: it must not push others out of memory.
    static void noteReadOnce(const Descriptor& file);

private:
    UntracedReading() = default;
};

} // namespace mac
