#pragma once

namespace norvale {

/// The state of a folder grant, whichever folder it is for.
enum class HomeAccessState { notRequired, granted, missing };

} // namespace norvale
