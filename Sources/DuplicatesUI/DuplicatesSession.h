#pragma once

#include <AccessKit/AccessStore.h>

namespace norvale {

/// The state of the section. Lives as long as the app. Main thread only.
class DuplicatesSession {
public:
    explicit DuplicatesSession(AccessStore& store) : access(store) {}

    AccessStore& access;
};

} // namespace norvale
