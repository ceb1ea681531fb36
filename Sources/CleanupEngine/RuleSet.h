#pragma once

#include "NamePatterns.h"

#include <Data/JsonForward.h>

#include <cstdint>
#include <expected>
#include <optional>
#include <string>
#include <vector>

/// The rule file "cleanup-rules.json" in memory: what counts as junk, where it lies, and whose it is. The fields have
/// the names of the file's keys.
namespace norvale {

struct RuleCategory {
    std::string id;
    std::string title;

    static std::expected<RuleCategory, std::string> fromJson(const mac::Json& json);
};

struct CleanupRule {
    enum class ItemMode {
        children,               ///< each entry directly inside a root
        root,                   ///< the root itself: removing it empties the folder and keeps it
        olderVersions,          ///< entries of a root that a newer version beside them replaces
        claudeArchivedSessions, ///< temporary folders of archived Claude Code sessions
        brokenPlists,           ///< preference files that can't be read any more
    };
    enum class Risk { safe, caution, critical };
    enum class DeleteMode { remove, trash };
    enum class Requirement {
        home,
        fullDisk,
        rootHelper, ///< the privileged helper removes the items
        userTemp,
    };

    std::string id;
    std::string category;
    std::string title;
    std::string summary;
    std::vector<std::string> roots; ///< may begin with "~/" and hold "*"
    ItemMode items = ItemMode::children;
    std::vector<std::string> keepLinks; ///< links to the versions in use
    NamePatterns exclude;               ///< entries that are no items
    NamePatterns excludeRoots;          ///< folders that a "*" doesn't stand for
    Risk risk = Risk::critical;
    bool selected = false;
    DeleteMode deleteMode = DeleteMode::trash;
    std::vector<Requirement> requirements;
    std::vector<std::string> apps; ///< bundle identifiers of the apps whose data this is
    bool appleFoldersNeedFullDisk = false;

    bool needs(Requirement requirement) const;
    /// Whether the privileged helper removes the rule's items.
    bool isSystemRule() const { return needs(Requirement::rootHelper); }

    static std::expected<CleanupRule, std::string> fromJson(const mac::Json& json);
};

/// Says whose the items are that lie at a path, or whose folder names begin with a name.
struct OwnerEntry {
    std::string match; ///< "~/…" or "/…" is a path, anything else a name
    std::string name;
    std::optional<std::string> app;     ///< bundle identifier
    std::optional<std::string> iconApp; ///< bundle identifier of the app whose icon stands for the owner
    std::optional<std::vector<std::string>> usedBy;

    bool isPath() const { return match.starts_with("~/") || match.starts_with("/"); }
    bool operator==(const OwnerEntry&) const = default;

    static std::expected<OwnerEntry, std::string> fromJson(const mac::Json& json);
};

struct RuleSet {
    std::int64_t version = 0;
    std::vector<RuleCategory> categories; ///< in the order of the screen
    std::vector<CleanupRule> rules;       ///< in the order of the scan
    NamePatterns appleNames;              ///< Apple's own folders and files
    std::vector<OwnerEntry> owners;

    static std::expected<RuleSet, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
