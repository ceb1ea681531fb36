#pragma once

#include <optional>
#include <string>
#include <string_view>

/// How the app and its helper name each other and recognise each other's signature. Everything comes from the code
/// signatures; nothing is built in.
namespace norvale::HelperIdentity {

struct Signing {
    std::string identifier;
    std::string teamID;

    bool operator==(const Signing&) const = default;
};

/// "org.example.app": "org.example.app.helper"
std::string helperIdentifier(std::string_view appIdentifier);
/// The other way round; nothing for what is no helper's identifier.
std::optional<std::string> appIdentifier(std::string_view helperIdentifier);
/// The helper's job file in the app's "Contents/Library/LaunchDaemons".
std::string plistName(std::string_view helperIdentifier);

/// What the program at the other end of a connection must be.
std::string requirement(std::string_view identifier, std::string_view teamID);

/// Tells two builds of a program apart.
std::optional<std::string> codeHash(const std::string& program);

/// Nothing when the running program is not signed with a team.
std::optional<Signing> ownSigning();

} // namespace norvale::HelperIdentity
