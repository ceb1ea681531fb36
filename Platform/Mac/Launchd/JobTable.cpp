/*
 * Holds the loaded jobs by domain and label and drives them from start to end. load() checks a job
 * and puts it into the table without starting it. attend() does the starting and killing that is
 * due, while collectEnded() reaps processes and runs the callbacks that waited for them, so the
 * caller has to keep calling both. Callbacks may remove jobs, so a Job pointer may be dead after
 * collectEnded().
 */
#include "JobTable.h"

#include "BackgroundItems.h"
#include "Overrides.h"

#include <algorithm>
#include <filesystem>
#include <pwd.h>
#include <signal.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <utility>

namespace mac::launchd {
namespace {

constexpr uid_t person = 501;

constexpr int inputOutputError = 5;
constexpr int badOwner = 122;

/// Only the user of the domain, or the system, may decide what runs there.
bool isTrustworthy(const std::string& file, const Domain& domain) {
    struct stat status{};
    // stat() follows links, so the file they lead to is judged. Mode 0644 passes, but 0664
    // doesn't, as the group may write.
    return stat(file.c_str(), &status) == 0 && (status.st_uid == 0 || status.st_uid == domain.user) &&
           (status.st_mode & (S_IWGRP | S_IWOTH)) == 0;
}

} // namespace

void JobTable::loadFolders() {
    const passwd* user = getpwuid(person);
    const Domain system, session{Domain::Kind::gui, person};
    const std::pair<std::string, Domain> folders[] = {
        {"/System/Library/LaunchDaemons", system},
        {"/Library/LaunchDaemons", system},
        {"/System/Library/LaunchAgents", session},
        {"/Library/LaunchAgents", session},
        {std::string(user ? user->pw_dir : "/Users/demo") + "/Library/LaunchAgents", session},
    };
    // The order matters: load() refuses a label that its domain already has, so a job in an
    // earlier folder wins. A refused file doesn't keep the rest from loading.
    for (const auto& [folder, domain] : folders) {
        std::error_code error;
        for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end;
             entry.increment(error))
            if (entry->path().extension() == ".plist") (void)load(entry->path(), domain);
    }
}

std::expected<void, Refusal> JobTable::load(const std::string& file, const Domain& domain) {
    if (!isTrustworthy(file, domain)) {
        if (!std::filesystem::exists(file)) return std::unexpected(Refusal{inputOutputError, "Input/output error"});
        return std::unexpected(Refusal{badOwner, "Path had bad ownership/permissions"});
    }
    auto job = JobFile::read(file);
    if (!job || isAllowed(file) == false) return std::unexpected(Refusal{inputOutputError, "Input/output error"});
    return load(std::move(*job), domain, {.file = file});
}

std::expected<void, Refusal> JobTable::load(JobFile file, const Domain& domain, JobOrigin origin) {
    if (find(domain, file.label) || isDisabled(domain, file.label))
        return std::unexpected(Refusal{inputOutputError, "Input/output error"});
    // Made before `file` is moved from.
    Key key(domain, file.label);
    jobs_[key] = std::make_unique<Job>(std::move(file), domain, std::move(origin));
    return {};
}

Job* JobTable::find(const Domain& domain, const std::string& label) const {
    auto found = jobs_.find({domain, label});
    return found == jobs_.end() ? nullptr : found->second.get();
}

void JobTable::remove(const Job& job) { jobs_.erase({job.domain, job.file.label}); }

void JobTable::unload(Job& job, std::function<void()> done) {
    if (!job.isRunning()) {
        // Here `done` runs before unload() returns, with `job` already destroyed.
        remove(job);
        return done();
    }
    // An earlier callback may have removed the job, so this one keeps the key and not the
    // reference; erasing a missing key does nothing.
    job.whenEnded.push_back([this, key = Key(job.domain, job.file.label), done = std::move(done)] {
        jobs_.erase(key);
        done();
    });
    job.askToEnd();
}

void JobTable::collectEnded() {
    int status = 0;
    while (pid_t pid = waitpid(-1, &status, WNOHANG)) {
        if (pid < 0) return;
        auto found = std::ranges::find(jobs_, pid, [](const auto& entry) { return entry.second->pid; });
        if (found == jobs_.end()) continue;
        // Comes before the callbacks, which thus find the job not running. They are moved out of
        // it first, as erasing the job would destroy the list being walked.
        found->second->ended(status);
        // These may remove the job.
        for (const auto& next : std::exchange(found->second->whenEnded, {}))
            next();
    }
}

Clock::time_point JobTable::attend() {
    Clock::time_point now = Clock::now(), next = Clock::time_point::max();
    for (const auto& [key, job] : jobs_) {
        if (job->isRunning()) {
            if (job->killTime <= now) {
                kill(job->pid, SIGKILL);
                // No longer due, so that SIGKILL is sent once, yet not the value for "not asked",
                // so that askToEnd() doesn't begin again.
                job->killTime = Clock::time_point::max() - std::chrono::nanoseconds(1);
            }
            // With 20 seconds to end, a job asked at second 100 makes a call at 105 answer 120 at
            // the latest.
            next = std::min(next, job->killTime);
        } else if (job->isWanted) {
            if (job->earliestStart <= now)
                job->start();
            else
                next = std::min(next, job->earliestStart);
        }
    }
    return next;
}

} // namespace mac::launchd
