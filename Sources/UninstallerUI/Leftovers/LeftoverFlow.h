#pragma once

#include "LeftoverChoices.h"
#include "UninstallHistory.h"

#include <UninstallerKit/LeftoverReport.h>

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

namespace norvale {

/// How far a removal of leftovers has come.
enum class LeftoverStage : std::uint8_t { none, confirming, running, finished };

struct LeftoverResult {
    LeftoverReport report;
    std::optional<mac::Uuid> recordID; ///< what can be put back stands in the history under it
};

/// A removal of leftovers, from the question to the result. Main thread only.
class LeftoverFlow {
public:
    LeftoverFlow(const UninstallEnvironment& environment, const LeftoverChoices& choices, const AppScan& scan,
                 UninstallHistory& history) :
        environment_(environment), choices_(choices), scan_(scan), history_(history) {}

    /// Called once more after the user's answer, as the question may have been open for long: takes out of the choices
    /// what must stay, and answers whether any are left.
    std::function<mac::Task<bool>()> checkChoices = [] -> mac::Task<bool> { co_return true; };

    LeftoverStage stage() const { return stage_; }
    /// Of the last removal.
    const std::optional<LeftoverResult>& result() const { return result_; }

    /// Opens the question.
    void ask() { stage_ = LeftoverStage::confirming; }
    // Each of these is ignored where it doesn't apply.
    void cancel();
    /// Removes what is chosen now.
    void confirm(bool dryRun = false);
    /// Closes the result. Answers whether something has gone, was gone already, or will go by the user's hand.
    bool close();

private:
    mac::Task<> remove(std::vector<LeftoverGroup> groups, bool dryRun);

    const UninstallEnvironment& environment_;
    const LeftoverChoices& choices_;
    const AppScan& scan_;
    UninstallHistory& history_;
    mac::Observed<LeftoverStage> stage_ = LeftoverStage::none;
    mac::Observed<std::optional<LeftoverResult>> result_;
};

} // namespace norvale
