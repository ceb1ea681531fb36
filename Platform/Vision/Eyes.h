#pragma once

#include "Sight.h"

#include <Pictures/Picture.h>

#include <memory>

namespace mac {

/// Looks at pictures, each on its own. Making one takes a while: make one for each thread, not for each picture.
class Eyes {
public:
    /// All else is made from a picture of this size: larger ones are slower and show the same.
    static constexpr int bestPixels = 512;

    Eyes();
    ~Eyes();

    Sight look(const Picture& picture);

private:
    struct Networks;
    std::unique_ptr<Networks> networks_;
};

} // namespace mac
