/*
 * Translates this machine's errno into macOS's numbers and those numbers into macOS's texts, both
 * from one table. A failed system call passes through systemResult or errorCode, which look for
 * the row with that errno; from then on only the row's number travels, and errorText finds the
 * words for it. An errno without a row turns into an input/output error, so the way back to the
 * exact cause is lost there. errno is read at the moment of the call, so nothing that might change
 * it may come between the failure and the conversion.
 */
#include "ErrorCodes.h"

#include <algorithm>

namespace mac {
namespace {

struct Code {
    int number;       // macOS's
    int machineErrno; // 0 where this machine has no such error
    const char* text;
};

// Both searches take the first row that fits, so the errnos must not repeat. Linux has one value
// for ENOTSUP and EOPNOTSUPP, and one for EAGAIN and EWOULDBLOCK: each pair shares a row, 45 and
// 35. The numbers have gaps, such as 67 and 72 to 76, so a row can't be found by using its number
// as an index. A missing extended attribute is ENODATA on Linux, which row 93 makes
// ErrorCode::noAttribute.
constexpr Code codes[] = {
    {0, 0, "Undefined error: 0"},
    {1, EPERM, "Operation not permitted"},
    {2, ENOENT, "No such file or directory"},
    {3, ESRCH, "No such process"},
    {4, EINTR, "Interrupted system call"},
    {5, EIO, "Input/output error"},
    {6, ENXIO, "Device not configured"},
    {7, E2BIG, "Argument list too long"},
    {8, ENOEXEC, "Exec format error"},
    {9, EBADF, "Bad file descriptor"},
    {10, ECHILD, "No child processes"},
    {11, EDEADLK, "Resource deadlock avoided"},
    {12, ENOMEM, "Cannot allocate memory"},
    {13, EACCES, "Permission denied"},
    {14, EFAULT, "Bad address"},
    {15, ENOTBLK, "Block device required"},
    {16, EBUSY, "Resource busy"},
    {17, EEXIST, "File exists"},
    {18, EXDEV, "Cross-device link"},
    {19, ENODEV, "Operation not supported by device"},
    {20, ENOTDIR, "Not a directory"},
    {21, EISDIR, "Is a directory"},
    {22, EINVAL, "Invalid argument"},
    {23, ENFILE, "Too many open files in system"},
    {24, EMFILE, "Too many open files"},
    {25, ENOTTY, "Inappropriate ioctl for device"},
    {26, ETXTBSY, "Text file busy"},
    {27, EFBIG, "File too large"},
    {28, ENOSPC, "No space left on device"},
    {29, ESPIPE, "Illegal seek"},
    {30, EROFS, "Read-only file system"},
    {31, EMLINK, "Too many links"},
    {32, EPIPE, "Broken pipe"},
    {33, EDOM, "Numerical argument out of domain"},
    {34, ERANGE, "Result too large"},
    {35, EAGAIN, "Resource temporarily unavailable"},
    {36, EINPROGRESS, "Operation now in progress"},
    {37, EALREADY, "Operation already in progress"},
    {38, ENOTSOCK, "Socket operation on non-socket"},
    {39, EDESTADDRREQ, "Destination address required"},
    {40, EMSGSIZE, "Message too long"},
    {41, EPROTOTYPE, "Protocol wrong type for socket"},
    {42, ENOPROTOOPT, "Protocol not available"},
    {43, EPROTONOSUPPORT, "Protocol not supported"},
    {44, ESOCKTNOSUPPORT, "Socket type not supported"},
    {45, ENOTSUP, "Operation not supported"},
    {46, EPFNOSUPPORT, "Protocol family not supported"},
    {47, EAFNOSUPPORT, "Address family not supported by protocol family"},
    {48, EADDRINUSE, "Address already in use"},
    {49, EADDRNOTAVAIL, "Can't assign requested address"},
    {50, ENETDOWN, "Network is down"},
    {51, ENETUNREACH, "Network is unreachable"},
    {52, ENETRESET, "Network dropped connection on reset"},
    {53, ECONNABORTED, "Software caused connection abort"},
    {54, ECONNRESET, "Connection reset by peer"},
    {55, ENOBUFS, "No buffer space available"},
    {56, EISCONN, "Socket is already connected"},
    {57, ENOTCONN, "Socket is not connected"},
    {58, ESHUTDOWN, "Can't send after socket shutdown"},
    {59, ETOOMANYREFS, "Too many references: can't splice"},
    {60, ETIMEDOUT, "Operation timed out"},
    {61, ECONNREFUSED, "Connection refused"},
    {62, ELOOP, "Too many levels of symbolic links"},
    {63, ENAMETOOLONG, "File name too long"},
    {64, EHOSTDOWN, "Host is down"},
    {65, EHOSTUNREACH, "No route to host"},
    {66, ENOTEMPTY, "Directory not empty"},
    {68, EUSERS, "Too many users"},
    {69, EDQUOT, "Disc quota exceeded"},
    {70, ESTALE, "Stale NFS file handle"},
    {71, EREMOTE, "Too many levels of remote in path"},
    {77, ENOLCK, "No locks available"},
    {78, ENOSYS, "Function not implemented"},
    {84, EOVERFLOW, "Value too large to be stored in data type"},
    {89, ECANCELED, "Operation canceled"},
    {90, EIDRM, "Identifier removed"},
    {91, ENOMSG, "No message of desired type"},
    {92, EILSEQ, "Illegal byte sequence"},
    {93, ENODATA, "Attribute not found"},
    {94, EBADMSG, "Bad message"},
    {95, EMULTIHOP, "EMULTIHOP (Reserved)"},
    {97, ENOLINK, "ENOLINK (Reserved)"},
    {98, ENOSR, "No STR resources"},
    {99, ENOSTR, "Not a STREAM"},
    {100, EPROTO, "Protocol error"},
    {101, ETIME, "STREAM ioctl timeout"},
    {104, ENOTRECOVERABLE, "State not recoverable"},
    {105, EOWNERDEAD, "Previous owner died"},
};

} // namespace

// Linux's ENOTEMPTY is 39; the search finds it in row 66 and returns 66. Converting twice goes
// wrong: most numbers mean something else on the other side, and 39 itself is macOS's
// EDESTADDRREQ.
int errorCode(int machineErrno) {
    auto* code = std::ranges::find(codes, machineErrno, &Code::machineErrno);
    return code != std::end(codes) ? code->number : ErrorCode::inputOutput;
}

// Zero and positive results both count as success, and a positive one, such as a number of bytes,
// is dropped. errno is only looked at after a negative result, as a successful call needn't reset
// it.
std::expected<void, int> systemResult(int returned) {
    if (returned < 0) return std::unexpected(errorCode());
    return {};
}

// Takes macOS's number, not an errno: 66 gives "Directory not empty", while 67, which has no row,
// gives "Unknown error: 67".
std::string errorText(int code) {
    auto* known = std::ranges::find(codes, code, &Code::number);
    return known != std::end(codes) ? known->text : "Unknown error: " + std::to_string(code);
}

} // namespace mac
