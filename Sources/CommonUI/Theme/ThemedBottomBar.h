#pragma once

#include "Theme.h"

namespace norvale {

/// The bar of glass at the foot of a results screen: `ThemedBottomBar{{Text("…"), Spacer(), Button("Clean", clean)}}`.
struct ThemedBottomBar {
    Children content;

    View body(Context&) const {
        return HStack({.spacing = 12}, content)
            .padding({.horizontal = 16, .vertical = 12})
            .background(glass(Rectangle()))
            .overlay(View(Theme::glassEdge).frame({.height = 1}).hitTesting(false), Alignment::top)
            .accessibility({.bringsChanges = true});
    }
};

} // namespace norvale
