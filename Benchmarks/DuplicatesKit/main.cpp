#include "Support/Measuring.h"
#include "Support/SampleTree.h"

#include <DuplicatesKit/DuplicateFinder.h>
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <random>
#include <string>

// Measures the search for copies beside programs that do the same, on files in memory.
namespace norvale {
namespace {

struct Files {
    int count;
    std::size_t least, most; ///< bytes of each
};

/// Always the same files, a dozen in each folder. A tenth of them are copies of another one.
void makeFiles(const std::filesystem::path& root, const Files& files) {
    std::mt19937_64 random(7);
    std::vector<std::uint64_t> bytes(files.most / 8 + 1);
    std::ranges::generate(bytes, random);
    std::vector<std::uint64_t> contents; // each begins with its own number, which also gives its size
    for (int made = 0; made < files.count; ++made) {
        const auto folder = root / std::to_string(made / 1200) / std::to_string(made / 12);
        if (made % 12 == 0) std::filesystem::create_directories(folder);
        const bool isCopy = !contents.empty() && random() % 10 == 0;
        const std::uint64_t content = isCopy ? contents[random() % contents.size()] : random();
        if (!isCopy) contents.push_back(content);
        bytes[0] = content;
        const auto size = files.least + content % (files.most - files.least + 1);
        std::ofstream(folder / ("f" + std::to_string(made)), std::ios::binary)
            .write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(size));
    }
}

bool isInstalled(const std::string& program) {
    return std::system(("command -v " + program + " >/dev/null").c_str()) == 0;
}

void measure(const char* title, const Files& files) {
    SampleFolder folder("/dev/shm");
    makeFiles(folder.path(), files);
    const auto root = folder.path().native();

    std::vector<std::string> names{"Norvale"};
    std::vector<std::function<void()>> works{[&] {
        const auto scan = DuplicateFinder{.minimumSize = 1}.find(root, root);
        require(scan && !scan->groups.empty(), "The search");
    }};
    const auto add = [&](const std::string& program, const std::string& command) {
        if (!isInstalled(program)) return void(std::printf("%s is not installed\n", program.c_str()));
        names.push_back(program);
        works.push_back([command] { require(std::system((command + " >/dev/null 2>&1").c_str()) == 0, "It"); });
    };
    add("jdupes", "jdupes -r -q '" + root + "'");
    add("rdfind", "rdfind -dryrun true -makeresultsfile false '" + root + "'");

    const auto times = medianTimes(works, 3);
    std::printf("%s\n", title);
    for (std::size_t i = 0; i < names.size(); ++i)
        std::printf("  %-8s %6.2f s\n", names[i].c_str(), times[i]);
    std::fflush(stdout);
}

} // namespace
} // namespace norvale

/// The number of small files as an argument, instead of the usual one.
int main(int count, char** arguments) {
    const int smallFiles = count > 1 ? std::atoi(arguments[1]) : 500'000;
    norvale::measure("800 files of 3 MB", {800, 3'000'000, 3'000'000});
    norvale::measure((std::to_string(smallFiles) + " files of a few kB").c_str(), {smallFiles, 1'000, 8'000});
}
