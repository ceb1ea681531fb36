#pragma once

#include <string>
#include <unistd.h>
#include <utility>

namespace mac {

/// An open file that is closed with its owner.
class Descriptor {
public:
    explicit Descriptor(int number = -1) : number_(number) {}
    Descriptor(Descriptor&& other) noexcept : number_(std::exchange(other.number_, -1)) {}
    Descriptor& operator=(Descriptor&& other) noexcept {
        std::swap(number_, other.number_);
        return *this;
    }
    ~Descriptor() {
        if (number_ >= 0) ::close(number_);
    }

    int get() const { return number_; }
    bool isOpen() const { return number_ >= 0; }

private:
    int number_;
};

/// A path that leads to the open file itself, whatever has become of its name.
std::string pathTo(const Descriptor& file);
/// Where the file lies now; empty when that can't be told.
std::string pathOf(const Descriptor& file);

/// Opens with the flags of `open`, so that reading doesn't change the access date where the system allows that. On
/// failure errno says why.
Descriptor openKeepingAccessDate(const std::string& path, int flags);

} // namespace mac
