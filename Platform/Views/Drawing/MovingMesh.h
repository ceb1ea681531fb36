#pragma once

#include <functional>

#include "MeshGradient.h"
#include "View.h"

namespace mac {

/// A mesh gradient whose points wander while its window is in use. It costs no layout and no redrawing of what lies
/// above it. New colours fade in; with reduced motion on, it stands still and changes at once.
struct MovingMesh : View {
    struct Options {
        double framesPerSecond = 15;
        Animation fade = Animation::easeInOut(0.5);
    };
    /// `points` answers the mesh's points at a time in seconds.
    MovingMesh(MeshGradient mesh, std::function<std::vector<Point>(double time)> points, Options options);
};

} // namespace mac
