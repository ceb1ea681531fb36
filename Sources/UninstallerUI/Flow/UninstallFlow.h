#pragma once

#include "UninstallRun.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// An uninstall, from the question to the result. Main thread only.
///
///     uninstall.ask(choices.plan());
///     uninstall.confirm();
class UninstallFlow {
public:
    struct Question {
        UninstallPlan plan;
        std::vector<std::string> openApps;  ///< names of those that will be asked to quit
        std::vector<std::string> dockNames; ///< of those that will leave the Dock
    };

    UninstallFlow(const UninstallEnvironment& environment, UninstallHistory& history) :
        environment_(environment), history_(history) {}

    /// Whether the plan holds. Asked once more after the user's answer, and when the open apps have quit: either may
    /// have taken long.
    std::function<mac::Task<bool>()> isPlanValid = [] -> mac::Task<bool> { co_return true; };

    const UninstallStage& stage() const { return stage_; }
    const Question& question() const { return question_; }
    /// Of the last uninstall.
    const std::optional<UninstallResult>& result() const { return result_; }
    /// Also while services start again after a cancel.
    bool isRunning() const { return runCount_ > 0; }

    /// Opens the question.
    void ask(UninstallPlan plan);
    // Each of these is ignored where it doesn't apply.
    void confirm(bool dryRun = false);
    void cancel();
    void continueWithoutQuitting();
    /// Closes the result. Answers whether something has gone, or will by the user's hand.
    bool close();

private:
    mac::Task<> work(std::shared_ptr<UninstallRun> run, mac::TaskHandle<> before);

    const UninstallEnvironment& environment_;
    UninstallHistory& history_;
    mac::Observed<UninstallStage> stage_;
    mac::Observed<Question> question_;
    mac::Observed<std::optional<UninstallResult>> result_;
    std::weak_ptr<UninstallRun> run_; ///< the latest, while it works
    mac::TaskHandle<> task_;          ///< its work
    mac::Observed<int> runCount_ = 0; ///< cancelled ones may still start services
};

} // namespace norvale
