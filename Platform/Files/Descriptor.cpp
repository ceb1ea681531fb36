#include "Descriptor.h"

#include <cerrno>
#include <fcntl.h>

namespace mac {

Descriptor openKeepingAccessDate(const std::string& path, int flags) {
    Descriptor file(::open(path.c_str(), flags | O_NOATIME));
    // Only the owner of a file may ask for O_NOATIME.
    return file.isOpen() || errno != EPERM ? std::move(file) : Descriptor(::open(path.c_str(), flags));
}

} // namespace mac
