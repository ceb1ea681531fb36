/*
 * Looks up the text for an issue's code when asked.
 */
#include "ScanIssue.h"

#include <Files/ErrorCodes.h>

namespace norvale {

std::string ScanIssue::message() const { return mac::errorText(code); }

} // namespace norvale
