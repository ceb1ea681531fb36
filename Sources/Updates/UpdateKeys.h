#pragma once

/// What the app's Info.plist says about updates.
namespace norvale::UpdateKeys {

/// The public key that updates are checked with.
inline constexpr const char* signingKey = "NorvaleUpdateKey";
/// The address at which the newest version lies.
inline constexpr const char* feed = "NorvaleUpdateFeed";

} // namespace norvale::UpdateKeys
