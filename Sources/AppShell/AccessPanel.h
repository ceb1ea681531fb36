#pragma once

#include <AccessKit/AccessStore.h>
#include <CommonUI/Views.h>

namespace norvale {

/// A card with a row for each kind of access that the edition uses. It follows the store.
struct AccessPanel {
    AccessStore& access;
    View body(Context& context) const;
};

} // namespace norvale
