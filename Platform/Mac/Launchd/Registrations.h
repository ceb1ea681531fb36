#pragma once

#include "JobTable.h"

/// Services that apps bring along in their bundles, and whether the user allows them.
namespace mac::launchd {

struct Registration {
    std::string label;
    std::string file;
    std::string bundle;
    Domain domain;
    std::string signer; ///< the key that signed the app and its service when they were registered
    bool isAllowed = false;
};

class Registrations {
public:
    explicit Registrations(JobTable& jobs);

    const std::vector<Registration>& all() const { return registrations_; }

    /// "notRegistered", "enabled", "requiresApproval" or "notFound", for a job file in the app's bundle.
    std::string status(const std::string& bundle, const std::string& fileName) const;

    /// An agent runs at once; a daemon, which would be the system's own user, waits until the user allows it. The
    /// program that asks and the service must be signed with the same key, and the service stays bound to it.
    std::expected<void, Refusal> add(const std::string& bundle, const std::string& fileName, const std::string& program,
                                     uid_t user);
    void remove(const std::string& bundle, const std::string& fileName, std::function<void(bool)> done);
    void allow(const std::string& label, bool isAllowed, std::function<void(bool)> done);

private:
    std::vector<Registration>::iterator find(const std::string& bundle, const std::string& fileName);
    void load(const Registration& registration);
    void unload(const Registration& registration, std::function<void()> done);
    void save() const;

    JobTable& jobs_;
    std::vector<Registration> registrations_;
};

} // namespace mac::launchd
