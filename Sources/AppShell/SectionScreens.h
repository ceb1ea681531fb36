#pragma once

#include "AppContext.h"
#include "AppSection.h"

namespace norvale {

/// The section's root view, made anew each time the section is shown.
View sectionScreen(AppContext& context, AppSection section);

} // namespace norvale
