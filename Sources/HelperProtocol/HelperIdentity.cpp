#include "HelperIdentity.h"

#include <Messages/CodeSignature.h>

namespace norvale {

static constexpr std::string_view suffix = ".helper";

std::string HelperIdentity::helperIdentifier(std::string_view appIdentifier) {
    return std::string(appIdentifier).append(suffix);
}

std::optional<std::string> HelperIdentity::appIdentifier(std::string_view helperIdentifier) {
    if (!helperIdentifier.ends_with(suffix) || helperIdentifier == suffix) return std::nullopt;
    return std::string(helperIdentifier.substr(0, helperIdentifier.size() - suffix.size()));
}

std::string HelperIdentity::plistName(std::string_view helperIdentifier) {
    return std::string(helperIdentifier) + ".plist";
}

std::string HelperIdentity::requirement(std::string_view identifier, std::string_view teamID) {
    return "anchor apple generic and identifier \"" + std::string(identifier) +
           "\" and certificate leaf[subject.OU] = \"" + std::string(teamID) + "\"";
}

std::optional<std::string> HelperIdentity::codeHash(const std::string& program) {
    return mac::CodeSignature::read(program).transform(
        [](const mac::CodeSignature& signature) { return signature.codeHash; });
}

std::optional<HelperIdentity::Signing> HelperIdentity::ownSigning() {
    const auto& own = mac::CodeSignature::own();
    if (!own || own->identifier.empty() || own->teamID.empty()) return std::nullopt;
    return Signing{own->identifier, own->teamID};
}

} // namespace norvale
