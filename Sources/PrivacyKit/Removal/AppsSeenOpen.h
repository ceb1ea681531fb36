#pragma once

#include <SafeDelete/RunningAppInfo.h>

#include <algorithm>
#include <functional>
#include <vector>

namespace norvale {

/// The apps that were open at any moment of a removal: one that was opened meanwhile is using its files.
class AppsSeenOpen {
public:
    using List = std::vector<RunningAppInfo>;

    AppsSeenOpen(List atFirst, std::function<List()> look) : seen_(std::move(atFirst)), look_(std::move(look)) {}

    const List& list() const { return seen_; }

    void lookAgain() {
        for (RunningAppInfo& app : look_())
            if (std::ranges::find(seen_, app) == seen_.end()) seen_.push_back(std::move(app));
    }

private:
    List seen_;
    std::function<List()> look_;
};

} // namespace norvale
