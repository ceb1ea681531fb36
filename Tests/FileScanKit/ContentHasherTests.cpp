/*
 * Compares digests with those of the sha256sum command and checks what becomes of files that are
 * no longer as they were listed. A request holds path, file number and size, and the outcome is a
 * digest, a mark for zeros, a change or a failure. ContentReader works from the same requests but
 * hands whole files to a function, so it is tested here as well.
 */
#include "AwkwardTree.h"

#include <FileScanKit/ContentHasher.h>
#include <FileScanKit/ContentReader.h>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

namespace norvale {
namespace {

// Records the file as it is now. The file must exist, and whatever happens to it afterwards counts
// as a change.
HashRequest request(const std::string& path) {
    auto status = *mac::fileStatus(path);
    return {path, status.fileID, status.size};
}

std::string hex(const HashOutcome& outcome) {
    if (!outcome.digest()) return "no digest";
    std::string text;
    for (auto byte : *outcome.digest()) {
        char digits[3];
        std::snprintf(digits, sizeof digits, "%02x", byte);
        text += digits;
    }
    return text;
}

// Cuts off the name that sha256sum prints behind the 64 digits.
std::string sha256sum(const std::string& input) { return output(input + " | sha256sum").substr(0, 64); }

std::string bytes(std::size_t size) {
    std::string text;
    // The squared term keeps the bytes from simply repeating every 256, so that a block read from
    // the wrong place changes the digest. The first byte is 1, so even the file of one byte is not
    // all zeros.
    for (std::size_t i = 0; i < size; ++i)
        text += static_cast<char>((i * i >> 7) + i + 1);
    return text;
}

TEST(ContentHasher, AgreesWithSha256sum) {
    TempFolder folder;
    std::vector<HashRequest> requests;
    // Sizes on both sides of one block of 16'384 bytes and of two, where the first and last block
    // meet. At 32'769 one byte in the middle is left out.
    for (std::size_t size : {1, 16'384, 16'385, 32'768, 32'769, 3'000'000})
        requests.push_back(request(folder.write(std::to_string(size), bytes(size))));

    auto whole = ContentHasher().hash(requests, HashScope::whole);
    auto ends = ContentHasher().hash(requests, HashScope::ends);
    ASSERT_TRUE(whole && ends);
    for (std::size_t i = 0; i < requests.size(); ++i) {
        auto path = "'" + requests[i].path + "'";
        EXPECT_EQ(hex((*whole)[i]), sha256sum("cat " + path));
        // Up to two blocks the file is hashed once as a whole. For 16'385 bytes, joining both ends
        // would take 16'383 bytes twice.
        bool isShort = requests[i].size <= 32'768;
        EXPECT_EQ(hex((*ends)[i]),
                  sha256sum(isShort ? "cat " + path : "(head -c 16384 " + path + "; tail -c 16384 " + path + ")"));
    }
}

TEST(ContentHasher, TellsFilesOfZerosApart) {
    TempFolder folder;
    auto empty = folder.write("empty", ""), zeros = folder.write("zeros", std::string(1'000'000, '\0'));
    // Differs from zeros in its very last byte, so the answer is not known before everything is
    // read.
    auto almost = folder.write("almost", std::string(1'000'000, '\0') + "1");
    auto whole = *ContentHasher().hash({request(empty), request(zeros), request(almost)}, HashScope::whole);
    EXPECT_TRUE(whole[0].zeros());
    EXPECT_TRUE(whole[1].zeros());
    EXPECT_TRUE(whole[2].digest());
    // When just the ends are read, zeros get an ordinary digest, because the middle is unknown.
    // For the large file that is the digest of 2 × 16'384 zeros.
    auto ends = *ContentHasher().hash({request(empty), request(zeros)}, HashScope::ends);
    EXPECT_EQ(hex(ends[0]), sha256sum("printf ''"));
    EXPECT_EQ(hex(ends[1]), sha256sum("head -c 32768 /dev/zero"));
}

TEST(ContentHasher, TrustsOnlyTheFileThatWasListed) {
    TempFolder folder;
    auto path = folder.write("file", "text");
    auto good = request(path);
    std::filesystem::create_symlink(path, folder / "link");
    ::mkfifo((folder / "pipe").c_str(), 0600);
    auto cloud = folder.write("cloud", "text");
    ASSERT_TRUE(mac::setExtraAttributes(cloud, {.flags = mac::FileFlags::dataless}));

    // The file has four bytes, so a listed size of 3 no longer fits; the other request fits in
    // size but not in file number.
    HashRequest grown{path, good.fileID, 3}, replaced{path, good.fileID + 1, 4}, gone{folder / "gone", 1, 4};
    HashRequest link{folder / "link", good.fileID, 4};
    std::vector requests{good, grown,          replaced, request(folder.path()), request(folder / "pipe"), gone,
                         link, request(cloud), good};
    for (auto scope : {HashScope::ends, HashScope::whole}) {
        auto outcomes = *ContentHasher().hash(requests, scope);
        EXPECT_TRUE(outcomes.front().digest());
        // The same good file stands first and last: failures in between must neither disturb
        // others nor shift the order of the outcomes.
        EXPECT_EQ(outcomes.front(), outcomes.back());
        for (int changed : {1, 2, 3, 4})
            EXPECT_TRUE(outcomes[changed].changed()) << changed;
        // A missing file, a link and a dataless file are failures with a code, not changes. The
        // link is refused although number and size fit its target.
        EXPECT_EQ(outcomes[5], HashOutcome(ReadFailed{2}));
        EXPECT_EQ(outcomes[6], HashOutcome(ReadFailed{62}));
        EXPECT_EQ(outcomes[7], HashOutcome(ReadFailed{11}));
    }
    EXPECT_EQ(ContentHasher().hash({}, HashScope::whole)->size(), 0u);
}

TEST(ContentHasher, KeepsAccessDates) {
    TempFolder folder;
    auto path = folder.write("file", "text");
    timespec old[2] = {{1'000'000, 0}, {2'000'000, 0}}; // read before it was written: any reading would update it
    ASSERT_EQ(::utimensat(AT_FDCWD, path.c_str(), old, 0), 0);
    ASSERT_TRUE(ContentHasher().hash({request(path)}, HashScope::whole)->front().digest());
    EXPECT_EQ(mac::fileStatus(path)->accessed, mac::fileDate(1'000'000, 0));
}

// The stream is closed at the end of the statement, so the bytes are in the file when this
// returns.
void append(const std::string& path) { std::ofstream(path, std::ios::app) << "more"; }

TEST(ContentReader, TurnsWholeFilesIntoValues) {
    TempFolder folder;
    std::vector<HashRequest> requests;
    for (auto text : {"one", "", "three", "cut", "grows"})
        requests.push_back(request(folder.write("f" + std::string(text), text)));
    // The file has three bytes, so it counts as changed although nobody touched it.
    requests[3].size = 2;

    // With one worker and no pause between reports, progress comes in order and once per file;
    // changed files count as done too.
    ContentReader reader{.workerCount = 1, .progressInterval = {}};
    std::vector<std::int64_t> progress;
    auto results = reader.map(
        requests, [&](std::int64_t done) { progress.push_back(done); },
        [&](std::span<const std::byte> file) {
            std::string text(reinterpret_cast<const char*>(file.data()), file.size());
            // Grows the file from 5 to 9 bytes while its content is being used. The value returned
            // is thrown away, since the size is checked again afterwards.
            if (text == "grows") append(folder / "fgrows");
            return text;
        });
    ASSERT_TRUE(results);
    EXPECT_EQ(*(*results)[0].value(), "one");
    EXPECT_EQ(*(*results)[1].value(), "");
    EXPECT_EQ(*(*results)[2].value(), "three");
    EXPECT_TRUE((*results)[3].changed());
    EXPECT_TRUE((*results)[4].changed());
    EXPECT_THAT(progress, testing::ElementsAre(1, 2, 3, 4, 5));
}

TEST(ContentReader, NoticesAFileCutShort) {
    TempFolder folder;
    auto path = folder.write("file", "text");
    mac::Descriptor file(::open(path.c_str(), O_RDONLY));
    // The file ends after 4 of the 5 bytes expected; that is an error and not a shorter result.
    EXPECT_EQ(readWholeFile(file, 5).error(), ReadFailed{5});
}

} // namespace
} // namespace norvale
