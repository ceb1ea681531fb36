// set-attributes: gives files what only a Mac's file system knows. Reads lines of numbers from standard input:
// FLAGS ADDED USED CLONE COUNT PATH, dates in seconds, 0 for "not set".

#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>

#include <iostream>
#include <string>

int main() {
    auto date = [](int64_t seconds) {
        return seconds == 0 ? std::nullopt : std::optional(mac::Date(std::chrono::seconds(seconds)));
    };
    mac::ExtraAttributes attributes;
    int64_t added = 0, used = 0;
    mac::CloneIdentity clone;
    std::string path;
    while (std::cin >> attributes.flags >> added >> used >> clone.cloneID >> clone.cloneCount &&
           std::getline(std::cin >> std::ws, path)) {
        attributes.added = date(added);
        attributes.lastUsed = date(used);
        clone.sharesAllBlocks = true;
        attributes.clone = clone.cloneCount > 0 ? std::optional(clone) : std::nullopt;
        const auto set = mac::setExtraAttributes(path, attributes);
        // A disk in memory keeps none before Linux 6.6.
        if (!set && set.error() != mac::ErrorCode::notSupported) {
            std::cerr << "set-attributes: " << path << " takes no attributes\n";
            return 1;
        }
    }
}
