/*
 * Stands in for the privileged helper without touching files or services. Tests set the result
 * fields and hooks beforehand, and each request is noted in calls as a verb and a path, in order
 * of arrival.
 */
#pragma once

#include <UninstallerKit/UninstallHelper.h>

#include <functional>
#include <string>
#include <utility>
#include <vector>

/// Answers as it is told, and notes what it was asked.
struct FakeHelper : norvale::UninstallHelperOperations {
    norvale::DeletionResult trashResult = norvale::DeletionResult::trashed;
    std::optional<std::string> putBackError;
    std::function<void()> onPutBack = [] {};
    norvale::LaunchdActionResult serviceResult = norvale::LaunchdActionResult::done();
    std::function<bool()> onStart = [] { return true; };
    std::vector<std::string> calls;

    mac::Task<bool> start() override { co_return onStart(); }
    mac::Task<norvale::DeletionReport> trashItems(std::vector<norvale::DeletionRequest> requests, bool dryRun,
                                                  std::vector<norvale::RunningAppInfo>) override {
        auto report = norvale::DeletionReport::same(requests, trashResult, dryRun);
        // Noted in a dry run too. A made-up place in the trash is filled in only when the set
        // result is a success.
        for (auto& outcome : report.outcomes) {
            calls.push_back("trash " + outcome.request.url);
            if (trashResult == norvale::DeletionResult::trashed) outcome.trashedTo = "/trash" + outcome.request.url;
        }
        co_return report;
    }
    mac::Task<std::vector<std::optional<std::string>>> putBack(std::vector<norvale::PutBackItem> items) override {
        for (const auto& item : items)
            calls.push_back("put back " + item.original);
        // Runs after the items are noted and before the answer is built, so a hook that changes
        // putBackError changes this very answer.
        onPutBack();
        co_return std::vector(items.size(), putBackError);
    }
    mac::Task<std::vector<norvale::LaunchdActionResult>> stopServices(std::vector<std::string> files) override {
        return act("stop ", std::move(files));
    }
    mac::Task<std::vector<norvale::LaunchdActionResult>> startServices(std::vector<std::string> files) override {
        return act("start ", std::move(files));
    }

private:
    // Takes both by value, because a coroutine that is resumed later must not refer to arguments
    // that are gone by then. The answer holds one result for each file, and is empty for no files.
    mac::Task<std::vector<norvale::LaunchdActionResult>> act(std::string action, std::vector<std::string> files) {
        for (const auto& file : files)
            calls.push_back(action + file);
        co_return std::vector(files.size(), serviceResult);
    }
};
