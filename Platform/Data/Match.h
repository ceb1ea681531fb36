#pragma once

namespace mac {

/// One function for each kind of value that a `std::variant` holds. A kind without one doesn't compile.
///
///     std::visit(Match{[](const File& file) { return file.name; }, [](const Disk&) { return std::string(); }}, item);
template <class... Cases>
struct Match : Cases... {
    using Cases::operator()...;
};

} // namespace mac
