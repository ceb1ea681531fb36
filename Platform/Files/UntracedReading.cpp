#include "UntracedReading.h"

#include "Attributes.h"
#include "ErrorCodes.h"

#include <fcntl.h>

namespace mac {

// Here both are a matter of each opened file, so there is nothing to switch for the thread.
std::expected<UntracedReading, int> UntracedReading::begin() { return UntracedReading(); }

std::expected<Descriptor, int> UntracedReading::open(const std::string& path) const {
    auto file = openKeepingAccessDate(path, O_RDONLY | O_NONBLOCK | O_NOFOLLOW | O_CLOEXEC);
    if (!file.isOpen()) return std::unexpected(errorCode());
    if (extraAttributes(file).flags & FileFlags::dataless) return std::unexpected(errorCode(EDEADLK));
    return file;
}

void UntracedReading::noteReadOnce(const Descriptor& file) { ::posix_fadvise(file.get(), 0, 0, POSIX_FADV_NOREUSE); }

} // namespace mac
