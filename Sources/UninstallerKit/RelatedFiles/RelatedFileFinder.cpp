/*
 * Shares out the entries of a snapshot among the apps. A first pass collects claims for each entry
 * and gives it to the apps with the strongest. Launchd jobs that nobody claims wait until all
 * entries are placed, then go to the apps in whose items their programs lie. Items are kept by app
 * and also indexed by path, and this index holds only until result() sorts and moves the items. A
 * Search therefore serves for one run.
 */
#include "RelatedFileFinder.h"

#include "EntryClaims.h"

#include <Files/Listing.h>
#include <Files/Path.h>
#include <SafeDelete/PathRules.h>
#include <Text/Compare.h>

#include <algorithm>
#include <climits>
#include <map>
#include <unordered_set>

namespace norvale {
namespace {

/// A launchd job that no app claims. It belongs to the app in whose files its program lies.
struct OrphanJob {
    std::string url;
    // Refers into the snapshot, which must outlive the search.
    const RelatedLocation& location;
    std::string program;
};

class Search {
public:
    Search(const std::vector<AppProfile>& profiles, const LibrarySnapshot& snapshot,
           const AppLookup& appsWithIdentifier) :
        profiles_(profiles),
        snapshot_(snapshot),
        index_(profiles),
        claims_(index_, profiles, appsWithIdentifier),
        items_(profiles.size()) {}

    RelatedFiles run() {
        // All locations must be known before the first visit, as one may lie inside another. Such
        // a folder would otherwise be taken for an entry and could go to an app as a whole.
        for (const LocationListing& listing : snapshot_.listings)
            locations_.insert(standardizedPath(listing.location.directory));
        for (const LocationListing& listing : snapshot_.listings)
            for (const std::string& entry : listing.entries)
                visit(listing, entry);
        // Only now are all items in place, so a job finds its holder whichever location was read
        // first.
        for (const OrphanJob& job : orphans_)
            attach(job);
        return result();
    }

private:
    using Apps = std::vector<std::size_t>;

    void visit(const LocationListing& listing, const std::string& entry) {
        const bool isReceipt = listing.location.category == RelatedCategory::receipts;
        // Goes along as the companion of its receipt and never becomes an item of its own.
        if (isReceipt && entry.ends_with(".bom")) return;
        const std::string url = mac::joined(listing.location.directory, entry);
        if (locations_.contains(url)) return;
        const auto claims = claims_.of(listing, entry);
        // The entry belongs to an app without a profile, so it must not become an orphan job
        // either.
        if (!claims) return;
        if (!claims->empty()) return resolve(*claims, makeItem(url, listing.location, companions(listing, entry)));

        const auto job = listing.launchd.find(entry);
        // The program is traced by cutting its path at slashes up to the root, which needs a full
        // path.
        if (job != listing.launchd.end() && job->second.program && job->second.program->starts_with('/'))
            orphans_.push_back({url, listing.location, *job->second.program});
    }

    /// The list of a package's files lies beside its receipt.
    static std::vector<std::string> companions(const LocationListing& listing, const std::string& entry) {
        if (listing.location.category != RelatedCategory::receipts || !entry.ends_with(".plist")) return {};
        const std::string files = mac::withoutExtension(entry) + ".bom";
        // Relies on the snapshot having sorted the entries.
        if (!std::ranges::binary_search(listing.entries, files)) return {};
        return {mac::joined(listing.location.directory, files)};
    }

    static RelatedItem makeItem(std::string url, const RelatedLocation& location,
                                std::vector<std::string> companions = {}) {
        return {.url = std::move(url),
                .category = location.category,
                .isSystem = location.isSystem,
                .rootURL = location.directory,
                .companions = std::move(companions)};
    }

    /// The strongest claims win; equally strong ones share the item.
    void resolve(const std::vector<Claim>& claims, RelatedItem item) {
        // Pairs compare from left to right, so any exact claim beats one by name, and strength
        // decides only between equals. An identifier of 15 characters gives (true, 15), which
        // loses to a program inside the app with (true, 10000) but beats a name with (false, 0).
        const auto rank = [](const Claim& claim) {
            return std::pair(claim.confidence == MatchConfidence::exact, claim.strength);
        };
        const auto best = rank(std::ranges::max(claims, {}, rank));
        Apps sharing;
        for (const Claim& claim : claims)
            if (rank(claim) == best) sharing.push_back(claim.app);
        const bool isByNameAlone = !best.first;
        // A name is weak evidence, so the folder is opened to see whose files it may hold. Exact
        // claims need no such look.
        if (isByNameAlone) addAppsInside(item, sharing);
        // Goes through the claims and not through sharing: apps added by addAppsInside get no
        // item, but are named as sharers. UninstallRules::itemLock then keeps the folder until
        // they are marked too.
        for (const Claim& claim : claims) {
            if (rank(claim) != best) continue;
            RelatedItem own = item;
            own.confidence = claim.confidence;
            own.reason = claim.reason;
            for (std::size_t other : sharing)
                if (other != claim.app) {
                    own.sharedWith.push_back(profiles_[other].app.name);
                    own.sharedWithAppPaths.push_back(profiles_[other].app.path());
                }
            add(claim.app, std::move(own));
        }
    }

    /// A folder named after a developer holds those of all his apps, also when one of them has his name. The folder
    /// "Longhand" may also be that of "Longhand 5".
    void addAppsInside(const RelatedItem& folder, Apps& sharing) const {
        const auto addOnce = [&](std::size_t app) {
            if (std::ranges::find(sharing, app) == sharing.end()) sharing.push_back(app);
        };
        // The folder's own name is also looked up among names that lost their number.
        if (const auto key = EntryClaims::nameKeyOf(mac::lastComponent(folder.url), folder.category))
            std::ranges::for_each(index_.withNumberedName(*key), addOnce);
        // A folder that can't be listed, or a plain file, adds nobody. Only subfolders are looked
        // at, by name and by the identifiers they carry.
        for (const auto& [name, status] : mac::listFolder(folder.url).value_or(std::vector<mac::FolderEntry>())) {
            if (!status.isFolder()) continue;
            if (const auto key = AppProfile::nameKey(name)) std::ranges::for_each(index_.withName(*key), addOnce);
            for (const ProfileIndex::Match& match : index_.carriedIdentifiers(name))
                addOnce(match.app);
        }
        // Puts the sharers back in the order of the profiles, whatever order the folder was listed
        // in.
        std::ranges::sort(sharing);
    }

    void add(std::size_t app, RelatedItem item) {
        // Must come before the push_back: the size before adding is the place that the item is
        // about to take.
        places_[item.url].emplace_back(app, items_[app].size());
        items_[app].push_back(std::move(item));
    }

    void attach(const OrphanJob& job) {
        const std::map<std::size_t, std::size_t> found = firstItemsAround(job.program);
        std::vector<std::pair<std::size_t, RelatedItem>> made;
        for (const auto& [app, place] : found) {
            const RelatedItem& holder = items_[app][place];
            // Keyed by path, so that an app known both as a sharer of the holder and as a holder
            // itself is named once, while two apps of the same name stay apart. It also fixes the
            // order of the names.
            std::map<std::string, std::string> sharing;
            for (std::size_t i = 0; i < holder.sharedWith.size(); ++i)
                sharing.emplace(holder.sharedWithAppPaths[i], holder.sharedWith[i]);
            for (const auto& [other, unused] : found)
                if (other != app) sharing.emplace(profiles_[other].app.path(), profiles_[other].app.name);

            RelatedItem item = makeItem(job.url, job.location);
            // The job is tied to the app only through the holder, so it can be no surer than that.
            item.confidence = holder.confidence;
            item.reason = "launchd program inside " + mac::lastComponent(holder.url);
            for (const auto& [path, name] : sharing) {
                item.sharedWithAppPaths.push_back(path);
                item.sharedWith.push_back(name);
            }
            made.emplace_back(app, std::move(item));
        }
        for (auto& [app, item] : made)
            add(app, std::move(item));
    }

    /// By app, the place of the first of its items in which the program lies.
    std::map<std::size_t, std::size_t> firstItemsAround(const std::string& program) const {
        std::map<std::size_t, std::size_t> found;
        // A program "/Library/Application Support/Longhand/bin/agent" is looked up as
        // ".../Longhand/bin", then ".../Longhand" and so on, until only the root is left.
        for (std::size_t end = program.rfind('/', PATH_MAX); end != program.npos && end > 0;
             end = program.rfind('/', end - 1))
            if (const auto holders = places_.find(program.substr(0, end)); holders != places_.end())
                for (const auto& [app, place] : holders->second)
                    if (const auto [known, isNew] = found.emplace(app, place); !isNew)
                        known->second = std::min(known->second, place);
        // For each app the item that was added first wins, not the one nearest to the program: of
        // places 4 and 2, it is 2.
        return found;
    }

    RelatedFiles result() {
        RelatedFiles files;
        for (std::size_t app = 0; app < items_.size(); ++app) {
            // An app without items has no key in the result, so readers must allow for its
            // absence.
            if (items_[app].empty()) continue;
            mac::sortLikeFinder(items_[app], &RelatedItem::url);
            // Must be stable and come second: it groups by category in the order of the enum and
            // keeps the Finder's order within each group.
            std::ranges::stable_sort(items_[app], {}, &RelatedItem::category);
            files[profiles_[app].app.path()] = std::move(items_[app]);
        }
        return files;
    }

    const std::vector<AppProfile>& profiles_;
    const LibrarySnapshot& snapshot_;
    // Stands before claims_, which keeps a reference to it; members are built in the order of
    // their declaration.
    const ProfileIndex index_;
    EntryClaims claims_;
    std::unordered_set<std::string> locations_;
    std::vector<std::vector<RelatedItem>> items_;                                              ///< by app
    std::unordered_map<std::string, std::vector<std::pair<std::size_t, std::size_t>>> places_; ///< by path: app, place
    std::vector<OrphanJob> orphans_;
};

} // namespace

RelatedFiles RelatedFileFinder::find(const std::vector<AppProfile>& profiles, const LibrarySnapshot& snapshot,
                                     const AppLookup& appsWithIdentifier) {
    return Search(profiles, snapshot, appsWithIdentifier).run();
}

} // namespace norvale
