/*
 * Checks that the machine's own errno values are turned into the numbers macOS uses, and that
 * those numbers give the macOS wording.
 */
#include <Files/ErrorCodes.h>
#include <gtest/gtest.h>

namespace mac {
namespace {

TEST(ErrorCodes, AreTheNumbersAndTextsOfMacOS) {
    struct Case {
        int machineErrno, code;
        const char* text;
    };
    // Linux numbers EAGAIN 11 and EDEADLK 35, macOS the other way round: a number passed on
    // unchanged would get the other one's text. EUCLEAN has no macOS number and has to become a
    // plain input/output error.
    for (auto [machineErrno, code, text] : {
             Case{ENOENT, ErrorCode::noSuchFile, "No such file or directory"},
             Case{EBUSY, ErrorCode::busy, "Resource busy"},
             Case{EAGAIN, 35, "Resource temporarily unavailable"},
             Case{EDEADLK, 11, "Resource deadlock avoided"},
             Case{ENOTEMPTY, ErrorCode::notEmpty, "Directory not empty"},
             Case{ENAMETOOLONG, ErrorCode::nameTooLong, "File name too long"},
             Case{ELOOP, ErrorCode::tooManyLinks, "Too many levels of symbolic links"},
             Case{EDQUOT, ErrorCode::quotaExceeded, "Disc quota exceeded"},
             Case{ENODATA, ErrorCode::noAttribute, "Attribute not found"},
             Case{EOPNOTSUPP, ErrorCode::notSupported, "Operation not supported"},
             Case{0, 0, "Undefined error: 0"},
             Case{EUCLEAN, ErrorCode::inputOutput, "Input/output error"},
         }) {
        EXPECT_EQ(errorCode(machineErrno), code);
        // The text is looked up by the macOS number, not by the machine's errno.
        EXPECT_EQ(errorText(code), text);
    }
    EXPECT_EQ(errorText(4711), "Unknown error: 4711");
}

} // namespace
} // namespace mac
