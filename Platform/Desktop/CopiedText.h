#pragma once

namespace mac {

/// What a program copied goes with it, unless the desktop takes it over: asks for that, and waits until it is done,
/// half a second at most.
void leaveCopiedText();

} // namespace mac
