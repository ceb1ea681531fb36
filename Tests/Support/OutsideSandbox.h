#pragma once

#include <Files/AtomicWrite.h>
#include <Files/Covers.h>
#include <Files/Path.h>

#include <filesystem>
#include <gtest/gtest.h>

/// Makes a file as a program outside of the sandbox would, for which nothing is covered. Answers its path.
inline std::string made(const std::string& path, const std::string& text = "x") {
    std::filesystem::create_directories(mac::uncovered(mac::parent(path)));
    EXPECT_TRUE(mac::replaceFile(mac::uncovered(path), text));
    return path;
}
