#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include <string_view>

/// A folder of one test's own, removed with everything in it. It lies on a disk: "/tmp" may be kept in memory, where
/// kernels before 6.6 store no attributes.
class TempFolder {
public:
    TempFolder() {
        auto pattern = std::filesystem::canonical("/var/tmp") / "norvale-test-XXXXXX";
        path_ = pattern.native();
        if (!mkdtemp(path_.data())) std::abort();
    }
    ~TempFolder() {
        std::error_code error;
        std::filesystem::remove_all(path_, error);
    }
    TempFolder(const TempFolder&) = delete;
    TempFolder& operator=(const TempFolder&) = delete;

    const std::string& path() const { return path_; }
    std::string operator/(std::string_view name) const { return path_ + "/" + std::string(name); }

    /// Both make the folders on the way and answer the path.
    std::string makeFolder(std::string_view name) const {
        std::filesystem::create_directories(*this / name);
        return *this / name;
    }
    std::string write(std::string_view name, std::string_view text) const {
        auto path = *this / name;
        std::filesystem::create_directories(std::filesystem::path(path).parent_path());
        std::ofstream(path, std::ios::binary) << text;
        return path;
    }

    std::string read(std::string_view name) const {
        std::ifstream file(*this / name, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    bool has(std::string_view name) const {
        return std::filesystem::exists(std::filesystem::symlink_status(*this / name));
    }

private:
    std::string path_;
};
