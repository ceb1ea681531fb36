#pragma once

#include "Job.h"

#include <expected>
#include <memory>

namespace mac::launchd {

/// What went wrong, with launchctl's exit status.
struct Refusal {
    int status = 0;
    std::string reason;
};

/// All loaded jobs.
class JobTable {
public:
    using Key = std::pair<Domain, std::string>;

    /// The jobs of launchd's own folders and of the person at the Mac.
    void loadFolders();

    /// Loads one job file into a domain, unless the job is loaded already, switched off, or open to others' changes.
    std::expected<void, Refusal> load(const std::string& file, const Domain& domain);
    std::expected<void, Refusal> load(JobFile file, const Domain& domain, JobOrigin origin);

    Job* find(const Domain& domain, const std::string& label) const;
    void remove(const Job& job);

    /// Ends the job's process, if there is one, and removes the job; then calls `done`.
    void unload(Job& job, std::function<void()> done);

    const std::map<Key, std::unique_ptr<Job>>& all() const { return jobs_; }

    /// Notes the end of every process that has ended.
    void collectEnded();

    /// Starts what is wanted and kills what doesn't end. Answers when to be called again, at the latest.
    Clock::time_point attend();

private:
    std::map<Key, std::unique_ptr<Job>> jobs_;
};

} // namespace mac::launchd
