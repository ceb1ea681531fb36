#pragma once

#include "Views.h"

namespace norvale {

/// How the last put back went.
struct PutBackNotice {
    std::string text;
    View body(Context&) const {
        return Label(text, "arrow.uturn.backward.circle").font(Font::callout).accessibility({.bringsNews = true});
    }
};

} // namespace norvale
