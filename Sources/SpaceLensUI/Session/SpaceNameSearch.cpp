/*
 * Restarts a background name search whenever the text or the tree changes. Both setters go through
 * refresh(), which cancels the running task before it decides whether to start another. run()
 * searches on a worker and publishes its outcome only if it was not cancelled meanwhile.
 */
#include "SpaceNameSearch.h"

#include <CoreKit/LogFormat.h>
#include <FileScanKit/Log.h>
#include <Text/Characters.h>
#include <fmt/format.h>

namespace norvale {

void SpaceNameSearch::setText(std::string text) {
    if (text == *text_) return;
    text_ = std::move(text);
    refresh();
}

void SpaceNameSearch::setTree(std::shared_ptr<const DiskTree> tree) {
    tree_ = std::move(tree);
    refresh();
}

bool SpaceNameSearch::isActive() const { return !mac::trimmed(*text_, mac::Blanks::spaces).empty(); }

void SpaceNameSearch::refresh() {
    task_.cancel();
    isRunning_ = tree_ && isActive();
    if (isRunning_)
        task_ = mac::start(run());
    else
        result_ = std::nullopt;
}

mac::Task<> SpaceNameSearch::run() {
    const auto startedAt = std::chrono::steady_clock::now();
    // The worker gets its own copy of the text and a share in the tree, so later setters can't
    // change or free what it reads.
    auto found = co_await mac::onWorker(
        [tree = tree_, text = *text_] { return SpaceSearch::search(text, *tree, SpaceSearch::defaultLimit); });
    // A cancelled run leaves isRunning_ alone, because refresh() has already set it for what
    // follows.
    if (!found || mac::isCancelled()) co_return;
    Log::diskAnatomy.info(fmt::format("Search: \"{}\" matches={} shown={} duration={}", found->query, found->totalCount,
                                      found->matches.size(),
                                      LogFormat::duration(std::chrono::steady_clock::now() - startedAt)));
    result_ = std::move(found);
    isRunning_ = false;
}

} // namespace norvale
