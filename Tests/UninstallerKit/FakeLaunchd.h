/*
 * Keeps launchd's loaded jobs in a map by label, whatever the domain, so that tests can start and
 * stop jobs without the system.
 */
#pragma once

#include <LaunchdKit/LaunchdControlling.h>
#include <LaunchdKit/LaunchdPlist.h>

#include <map>
#include <string>

/// Every job is loaded until it is booted out.
struct FakeLaunchd : norvale::LaunchdControlling {
    std::map<std::string, norvale::LaunchdJobStatus> loaded;

    norvale::LaunchdQuery query(const std::string& label, norvale::LaunchdDomain) override {
        // The check comes first because the index operator would add a missing label as loaded.
        return loaded.contains(label) ? norvale::LaunchdQuery::loaded(loaded[label])
                                      : norvale::LaunchdQuery::notLoaded();
    }
    std::optional<std::string> bootout(const std::string& label, norvale::LaunchdDomain) override {
        loaded.erase(label);
        return {};
    }
    std::optional<std::string> bootstrap(const std::string& plist, norvale::LaunchdDomain) override {
        // The label is read from the file, so the plist must really exist on disk.
        const auto label = norvale::LaunchdPlist::label(plist);
        if (!label) return "No such file";
        loaded[*label] = {.path = plist};
        return {};
    }
};

// The label goes in unescaped, so it must not contain XML's special characters.
inline std::string jobFile(const std::string& label) {
    return "<plist><dict><key>Label</key><string>" + label + "</string></dict></plist>";
}
