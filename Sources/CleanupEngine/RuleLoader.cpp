/*
 * Finds the rule file, reads and decodes it, and hands out the rules only after checking them.
 * load locates the file and passes its bytes to parse, which goes from JSON to RuleSet to check;
 * the first problem found rejects the whole set. Each root is held against what its kind of rule
 * may search. isAllowedHomeRoot serves here for the roots as written and again in RootResolver for
 * the folders that stars turn into.
 */
#include "RuleLoader.h"

#include "BrokenPlists.h"
#include "OwnerCheck.h"
#include "PathPieces.h"

#include <Data/Json.h>
#include <Files/AtomicWrite.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>
#include <SafeDelete/SystemRoots.h>
#include <SafeDelete/UserTempRoots.h>
#include <Services/Bundle.h>

#include <algorithm>
#include <optional>
#include <set>

namespace norvale::RuleLoader {
namespace {

using Kind = RuleError::Kind;
using Problem = std::optional<RuleError>;

/// Folders that hold more than junk.
constexpr std::string_view protectedHomeRoots[] = {
    "~",
    "~/Library",
    "~/Library/Containers",
    "~/Library/Group Containers",
    "~/Library/Application Support",
    "~/Library/Preferences",
    "~/Library/Preferences/ByHost",
    "~/Library/Mobile Documents",
    "~/Library/Mail",
    "~/Library/Messages",
    "~/Library/Photos",
    "~/Documents",
    "~/Desktop",
    "~/Downloads",
    "~/Pictures",
    "~/Movies",
    "~/Music",
    "~/Applications",
    "~/Library/Developer",
    "~/Library/Developer/Xcode",
    "~/.cache",
    "~/.config",
    "~/.ssh",
};

bool isSystemRoot(const std::string& root) { return SystemRoots::isSystemRoot(root); }

/// The first root that the rule must not have.
std::optional<std::string> forbiddenRoot(const CleanupRule& rule) {
    // Archived sessions and broken plists have their own tests for permitted roots and may not use
    // the helper at all. Other rules take system roots with the helper and home roots without it.
    const auto isForbidden = [&](const std::string& root) {
        switch (rule.items) {
        case CleanupRule::ItemMode::claudeArchivedSessions:
            return rule.isSystemRule() || !UserTempRoots::isTempRootTemplate(root);
        case CleanupRule::ItemMode::brokenPlists: return rule.isSystemRule() || !BrokenPlists::isAllowedRoot(root);
        default: return rule.isSystemRule() ? !isSystemRoot(root) : !isAllowedHomeRoot(root);
        }
    };
    const auto root = std::ranges::find_if(rule.roots, isForbidden);
    return root == rule.roots.end() ? std::nullopt : std::optional(*root);
}

// A keep link must name one place, so stars are refused here though roots may hold them. "~/"
// alone fails, since it leaves one empty piece.
bool isPlainHomePath(std::string_view path) {
    return path.starts_with("~/") && !path.contains('*') && arePlainPieces(pathPieces(path.substr(2)));
}

Problem check(const CleanupRule& rule) {
    if (rule.roots.empty()) return RuleError{Kind::noRoots, rule.id};

    const bool isForHome = !rule.isSystemRule() && rule.items != CleanupRule::ItemMode::claudeArchivedSessions &&
                           rule.items != CleanupRule::ItemMode::brokenPlists;
    // This comes before forbiddenRoot so that a system root in a rule without the helper gets the
    // more telling error. The reverse, a home root in a helper rule, is reported as forbidden.
    if (isForHome && std::ranges::any_of(rule.roots, isSystemRoot)) return RuleError{Kind::systemRuleMismatch, rule.id};
    if (const auto root = forbiddenRoot(rule)) return RuleError{Kind::forbiddenRoot, rule.id, *root};

    for (const std::string& link : rule.keepLinks)
        if (rule.items != CleanupRule::ItemMode::olderVersions || !isPlainHomePath(link))
            return RuleError{Kind::badKeepLink, rule.id, link};
    return {};
}

Problem check(const RuleSet& rules) {
    std::set<std::string> categories, ids;
    // Categories are gathered first because each rule must name one of them.
    for (const RuleCategory& category : rules.categories)
        categories.insert(category.id);
    for (const CleanupRule& rule : rules.rules) {
        if (!ids.insert(rule.id).second) return RuleError{Kind::duplicateID, rule.id};
        if (!categories.contains(rule.category)) return RuleError{Kind::unknownCategory, rule.id, rule.category};
        if (auto problem = check(rule)) return problem;
    }
    for (const OwnerEntry& owner : rules.owners)
        if (!isValidOwnerEntry(owner)) return RuleError{Kind::badOwner, {}, owner.match};
    return {};
}

/// Resources lie in a bundle inside the app, or beside a program that is in no app.
std::optional<std::string> pathOfRuleFile() {
    const std::string app = mac::Bundle::main().path();
    for (const std::string& folder : {app + "/Contents/Resources", app}) {
        const mac::Bundle bundle(mac::joined(folder, "NorvaleKit_CleanupEngine.bundle"));
        if (auto file = bundle.resource("cleanup-rules.json")) return file;
    }
    return {};
}

} // namespace

std::expected<RuleSet, RuleError> load() {
    const auto path = pathOfRuleFile();
    if (!path) return std::unexpected(RuleError{Kind::missingFile});
    const auto bytes = mac::readFile(*path);
    if (!bytes) return std::unexpected(RuleError{Kind::unreadableFile, {}, mac::errorText(bytes.error())});
    return parse(*bytes);
}

std::expected<RuleSet, RuleError> parse(std::string_view bytes) {
    const auto json = mac::decode(bytes);
    if (!json) return std::unexpected(RuleError{Kind::unreadableFile, {}, json.error()});
    auto rules = RuleSet::fromJson(*json);
    if (!rules) return std::unexpected(RuleError{Kind::unreadableFile, {}, rules.error()});
    if (auto problem = check(*rules)) return std::unexpected(std::move(*problem));
    return std::move(*rules);
}

bool isAllowedHomeRoot(std::string_view root) {
    if (!root.starts_with("~/")) return false;
    // Slashes at the end go first, or "~/Library/" would not equal "~/Library" in the list. "~/"
    // itself is left as it is and fails later on its empty piece.
    while (root.size() > 2 && root.ends_with('/'))
        root.remove_suffix(1);
    // Only the listed folders themselves are refused here; "~/Library/Caches" passes.
    if (std::ranges::count(protectedHomeRoots, root) > 0) return false;

    const auto pieces = pathPieces(root.substr(2));
    // fnmatch gives "?" and "[" a meaning of their own, so roots that hold them are refused.
    const bool isPlain = arePlainPieces(pieces) && std::ranges::none_of(pieces, [](std::string_view piece) {
                             return piece.contains("**") || piece.contains('?') || piece.contains('[');
                         });
    if (!isPlain) return false;
    const auto hasStar = [](std::string_view piece) { return piece.contains('*'); };
    const auto firstStar = std::ranges::find_if(pieces, hasStar) - pieces.begin();
    return firstStar == std::ssize(pieces) || (firstStar >= 2 && !hasStar(pieces.back()));
}

} // namespace norvale::RuleLoader
