#pragma once

#include "TempFolder.h"

#include <Services/Users.h>

/// A home folder of one test's own, with the settings and whatever else the program keeps in it.
class TestHome : public TempFolder {
public:
    TestHome() { mac::setHomeFolder(path()); }
    ~TestHome() { mac::setHomeFolder({}); }
};
