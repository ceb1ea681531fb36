/*
 * Finds the volumes that Spotlight indexes by reading what mdutil prints. parse pairs a line that
 * names a path with the status line after it and keeps the paths a user would know; list then
 * drops those that aren't mounted as local volumes.
 */
#include "SpotlightVolume.h"

#include "CommandLineTool.h"

#include <Files/Mounts.h>
#include <Files/Path.h>
#include <Text/Lists.h>

namespace norvale {
namespace {

/// "/" and what is visible in "/Volumes".
bool isShown(const std::string& path) {
    constexpr std::string_view volumes = "/Volumes/";
    if (path == "/") return true;
    // "/Volumes/Backup" passes; "/Volumes/.hidden", "/Volumes/Backup/Old" and
    // "/System/Volumes/Data" don't.
    std::string_view name = path;
    if (!name.starts_with(volumes)) return false;
    name.remove_prefix(volumes.size());
    return !name.empty() && !name.starts_with('.') && !name.contains('/');
}

} // namespace

std::vector<SpotlightVolume> SpotlightVolume::parse(std::string_view output) {
    std::vector<SpotlightVolume> volumes;
    auto lines = mac::filledLines(output);
    // Written as i + 1 < size because size() - 1 would wrap around to a huge number when there are
    // no lines.
    for (std::size_t i = 0; i + 1 < lines.size(); ++i) {
        if (!lines[i].starts_with('/') || !lines[i].ends_with(':') || !lines[i + 1].contains("Indexing enabled"))
            continue;
        std::string path = lines[i].substr(0, lines[i].size() - 1);
        if (isShown(path)) volumes.push_back({path});
    }
    return volumes;
}

std::expected<std::vector<SpotlightVolume>, std::string> SpotlightVolume::list() {
    auto output = CommandLineTool::run("/usr/bin/mdutil", {"-s", "-a"});
    if (!output) return std::unexpected(output.error());
    auto volumes = parse(output->text);
    std::erase_if(volumes, [](const SpotlightVolume& candidate) {
        auto volume = mac::volumeOf(candidate.path);
        return !volume || !volume->isLocal;
    });
    return volumes;
}

std::vector<std::string> SpotlightVolume::indexPaths(const std::string& volumePath) {
    // isShown hides the data volume, so its index is reached through "/" here.
    if (volumePath == "/") return {"/", "/System/Volumes/Data"};
    return {volumePath};
}

std::string SpotlightVolume::displayName(const std::string& path) {
    auto volume = mac::volumeOf(path);
    // The name counts only if the volume found is mounted at this very path. Otherwise the last
    // part of the path serves, "Backup" for "/Volumes/Backup".
    return volume && volume->path == path && volume->name ? *volume->name : mac::lastComponent(path);
}

} // namespace norvale
