/*
 * Declares the view of the sample section, drawn from a session it borrows.
 */
#pragma once

#include "SampleSession.h"

#include <CommonUI/Views.h>

namespace norvale {

struct SampleSection {
    SampleSession& session;
    View body(Context& context) const;
};

} // namespace norvale
