#pragma once

#include <optional>
#include <string>

#include "View.h"

namespace mac {

/// What a file looks like inside: pictures and texts themselves, anything else as its icon with name, kind and size.
/// Shown over the window by `.filePreview(path)`.
struct FilePreview {
    std::string path;
    View body(Context& context) const;
};

} // namespace mac
