#pragma once

#include <cerrno>
#include <expected>
#include <string>

/// Error codes are macOS's numbers wherever they are kept, compared, shown or logged. Everything in Files answers with
/// them; whoever makes a system call of his own converts its errno.
namespace mac {

/// The codes that callers tell apart.
namespace ErrorCode {
inline constexpr int notPermitted = 1;     // EPERM
inline constexpr int noSuchFile = 2;       // ENOENT
inline constexpr int noSuchProcess = 3;    // ESRCH
inline constexpr int interrupted = 4;      // EINTR
inline constexpr int inputOutput = 5;      // EIO
inline constexpr int accessDenied = 13;    // EACCES
inline constexpr int busy = 16;            // EBUSY
inline constexpr int fileExists = 17;      // EEXIST
inline constexpr int crossDevice = 18;     // EXDEV
inline constexpr int notDirectory = 20;    // ENOTDIR
inline constexpr int isDirectory = 21;     // EISDIR
inline constexpr int invalidArgument = 22; // EINVAL
inline constexpr int noSpace = 28;         // ENOSPC
inline constexpr int readOnlyVolume = 30;  // EROFS
inline constexpr int wouldBlock = 35;      // EAGAIN
inline constexpr int notSupported = 45;    // ENOTSUP
inline constexpr int tooManyLinks = 62;    // ELOOP
inline constexpr int nameTooLong = 63;     // ENAMETOOLONG
inline constexpr int notEmpty = 66;        // ENOTEMPTY
inline constexpr int quotaExceeded = 69;   // EDQUOT
inline constexpr int notImplemented = 78;  // ENOSYS
inline constexpr int cancelled = 89;       // ECANCELED
inline constexpr int noAttribute = 93;     // ENOATTR
} // namespace ErrorCode

/// macOS's number for an errno of this machine.
int errorCode(int machineErrno = errno);

/// What a system call returned: an error if it is negative.
std::expected<void, int> systemResult(int returned);

/// The system's text for one of macOS's numbers, such as "Directory not empty".
std::string errorText(int code);

} // namespace mac
