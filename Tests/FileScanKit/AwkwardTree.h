/*
 * Builds a folder whose contents mislead simple counting, and measures folders with command line
 * tools so that a scanner can be compared with an independent answer. AwkwardTree makes the files
 * on construction; SizesByFind takes its four numbers from shell commands run through output() and
 * number().
 */
#pragma once

#include <Files/Attributes.h>
#include <Support/TempFolder.h>
#include <array>
#include <cstdio>
#include <filesystem>
#include <string>
#include <sys/stat.h>

namespace norvale {

/// A tree with everything that is easy to count wrongly.
class AwkwardTree : public TempFolder {
public:
    static constexpr auto brokenName = "bad\xff\xfename"; // not valid UTF-8

    AwkwardTree() {
        namespace fs = std::filesystem;
        write("big/data", std::string(300'000, 'd'));
        write("big/deep/er/text", "text");
        // With the next line, big/data has three names in three folders; its 300'000 bytes must
        // count once.
        fs::create_hard_link(*this / "big/data", *this / "big/deep/again");
        fs::create_hard_link(*this / "big/data", makeFolder("other") + "/third");
        write("sparse", "start");
        // Only five bytes were written, but the logical size is now 50'000'000; the rest is a hole
        // that need not take space on disk.
        fs::resize_file(*this / "sparse", 50'000'000);
        write(std::string(brokenName) + "/" + brokenName, std::string(20'000, 'b'));
        // Two replacement characters stand where brokenName has its invalid bytes. Code that
        // repairs names before comparing them would take these two entries for one.
        write("bad\xef\xbf\xbd\xef\xbf\xbdname", "what the broken name looks like when it is shown");
        // Whoever follows this link counts everything in big a second time.
        fs::create_directory_symlink(*this / "big", *this / "link");
        fs::create_symlink("nowhere", *this / "other/dangling");
        ::mkfifo((*this / "other/pipe").c_str(), 0600);
        makeFolder("empty");
    }
};

/// What a command prints.
inline std::string output(const std::string& command) {
    // A failing command turns into a text that cannot equal a real result. For a pipeline the
    // shell reports the status of its last command.
    std::string text;
    auto* pipe = ::popen(command.c_str(), "r");
    std::array<char, 4096> buffer;
    while (auto count = std::fread(buffer.data(), 1, buffer.size(), pipe))
        text.append(buffer.data(), count);
    return ::pclose(pipe) == 0 ? text : command + " failed";
}

// Throws when the output does not begin with a number, which includes the text for a failed
// command.
inline std::int64_t number(const std::string& command) { return std::stoll(output(command)); }

/// Sizes below a folder as `find` sees them, each file with several names once.
struct SizesByFind {
    std::int64_t files, directories, logical, allocated;

    // Counting one x per entry instead of lines keeps names with line breaks from counting twice.
    // The root stands in single quotes, so its path must not contain one.
    explicit SizesByFind(const std::string& root) :
        files(number("find '" + root + "' ! -type d -printf x | wc -c")),
        directories(number("find '" + root + "' -mindepth 1 -type d -printf x | wc -c")),
        logical(number(sum(root, "$2"))),
        allocated(number(sum(root, "$3 * 512"))) {}

private:
    static std::string sum(const std::string& root, const std::string& value) {
        // Names of one file print the same inode, size and blocks, so sort -u leaves one line of
        // the three for big/data. Inodes are unique within one file system only, so the root must
        // not span several. The %d keeps awk from shortening a large sum to an exponent.
        return "find '" + root + "' ! -type d -printf '%i %s %b\\n' | sort -u | awk '{ sum += " + value +
               " } END { printf \"%d\", sum }'";
    }
};

} // namespace norvale
