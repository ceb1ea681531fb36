#pragma once

/// What the app's Info.plist says about updates.
namespace norvale::UpdateKeys {

/// The public key that downloaded updates are signed with.
inline constexpr const char* signingKey = "NorvaleUpdateKey";
/// The address of the update feed.
inline constexpr const char* feed = "NorvaleUpdateFeed";

} // namespace norvale::UpdateKeys
