#pragma once

#include <string>

namespace norvale {

/// A home folder with a few files that nobody misses. It takes the place of the user's own as long as it lives.
class SampleHome {
public:
    SampleHome();
    ~SampleHome();
    SampleHome(const SampleHome&) = delete;
    SampleHome& operator=(const SampleHome&) = delete;

    const std::string& path() const { return path_; }

private:
    std::string folder_, path_;
};

} // namespace norvale
