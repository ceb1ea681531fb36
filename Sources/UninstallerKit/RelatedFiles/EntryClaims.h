#pragma once

#include "ProfileIndex.h"

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace norvale {

/// Why an entry may be an app's.
struct Claim {
    std::size_t app = 0; ///< place in the list of profiles
    MatchConfidence confidence = MatchConfidence::exact;
    std::size_t strength = 0; ///< the largest wins
    std::string reason;
};

/// Tells which apps claim an entry.
class EntryClaims {
public:
    EntryClaims(const ProfileIndex& index, const std::vector<AppProfile>& profiles, const AppLookup& lookup) :
        index_(index), profiles_(profiles), lookup_(lookup) {}

    /// At most one claim of an app, in the order of the profiles. Nothing for an entry of an app that has no profile.
    std::optional<std::vector<Claim>> of(const LocationListing& listing, const std::string& entry);

    /// The name by which an entry is an app's; nothing for one that no app has by its name.
    static std::optional<std::string> nameKeyOf(const std::string& entry, RelatedCategory category);

private:
    struct Found;
    using Matches = std::vector<ProfileIndex::Match>;

    void addByKind(MatchKind kind, const LocationListing& listing, const std::string& entry, Found& found);
    void addCarried(const std::string& name, const std::string& reason, Found& found);
    void addByJob(const LaunchdInfo& job, Found& found) const;
    bool isOfUnlistedApp(const std::string& name, const Matches& matches);
    bool isUnlistedApp(const std::string& identifier, const Matches& matches);
    bool isPartOf(const std::string& path, const InstalledApp& app);
    const std::vector<std::string>& appsWithIdentifier(const std::string& identifier);

    const ProfileIndex& index_;
    const std::vector<AppProfile>& profiles_;
    const AppLookup& lookup_;
    std::unordered_map<std::string, std::vector<std::string>> askedIdentifiers_;
};

} // namespace norvale
