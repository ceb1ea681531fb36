/*
 * Chooses tables by name from the set that a database has, and touches no database itself. A
 * required table that is absent gives nothing instead of a partial choice, and so does an
 * unfamiliar table in history, or one in downloads whose name begins like the known ones.
 */
#include "ChromiumTables.h"

#include <algorithm>
#include <iterator>

namespace norvale::ChromiumTables {
namespace {

const Names historyTables{
    "urls",
    "visits",
    "visit_source",
    "keyword_search_terms",
    "segments",
    "segment_usage",
    "content_annotations",
    "context_annotations",
    "clusters",
    "clusters_and_visits",
    "cluster_keywords",
    "cluster_visit_duplicates",
    "visited_links",
    "history_sync_metadata",
    "journeys",
    "journey_history_entries",
    "journey_continuation_queries",
    "journey_sync_metadata",
    "journey_collections",
    "journey_collection_items",
};
const Names downloadsTables{"downloads", "downloads_url_chains", "downloads_slices"};

} // namespace

// Judges every table, not only the wanted ones: urls, visits, downloads and meta give urls and
// visits, but one more unlisted name gives nothing.
Choice history(const Names& present) {
    if (!present.contains("urls") || !present.contains("visits")) return std::nullopt;
    std::vector<std::string> chosen;
    for (const std::string& name : present) {
        if (historyTables.contains(name))
            chosen.push_back(name);
        else if (!downloadsTables.contains(name) && name != "meta")
            return std::nullopt;
    }
    return chosen;
}

Choice searches(const Names& present) {
    if (!present.contains("keyword_search_terms")) return std::nullopt;
    return {{"keyword_search_terms"}};
}

Choice downloads(const Names& present) {
    std::vector<std::string> chosen;
    std::ranges::copy_if(present, std::back_inserter(chosen),
                         [](const std::string& name) { return name.starts_with("downloads"); });
    // std::ranges::includes needs both sides sorted. They are, as copy_if keeps the order of the
    // set. A table named "downloads_new" would make this false.
    const bool areKnown = std::ranges::includes(downloadsTables, chosen);
    return areKnown && present.contains("downloads") ? Choice(chosen) : std::nullopt;
}

// Only autofill is required; autocomplete is added where it exists.
Choice forms(const Names& present) {
    if (!present.contains("autofill")) return std::nullopt;
    if (!present.contains("autocomplete")) return {{"autofill"}};
    return {{"autofill", "autocomplete"}};
}

} // namespace norvale::ChromiumTables
