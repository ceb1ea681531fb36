#include "HelperPaths.h"

#include <CoreKit/FileLogSink.h>
#include <Files/Path.h>
#include <Services/Process.h>

#include <unistd.h>

namespace norvale {
namespace {

std::optional<std::string> enclosingAppBundle() {
    auto path = HelperPaths::ownExecutable();
    while (path && *path != "/" && mac::extension(*path) != "app")
        path = mac::parent(*path);
    return path != "/" ? path : std::nullopt;
}

} // namespace

const std::optional<std::string>& HelperPaths::ownExecutable() {
    static const auto path = mac::ProcessList::executablePath(getpid());
    return path;
}

const std::string& HelperPaths::logDirectory() {
    static const std::string directory = mac::parent(FileLogSink::shared().fileURL());
    return directory;
}

const std::string& HelperPaths::journal() {
    static const std::string journal = mac::joined(logDirectory(), "deletions.log");
    return journal;
}

const ApplicationRoots::Roots& HelperPaths::applicationRoots() {
    static const ApplicationRoots::Roots roots{{.url = "/Applications", .maxDepth = 2}};
    return roots;
}

const PathList& HelperPaths::protectedTrees() {
    static const PathList trees = [] {
        PathList paths{logDirectory()};
        if (auto bundle = enclosingAppBundle()) paths.push_back(*bundle);
        return paths;
    }();
    return trees;
}

} // namespace norvale
