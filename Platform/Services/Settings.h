#pragma once

#include <Data/PropertyList.h>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace mac {

/// The user's settings of one program: `~/Library/Preferences/<bundle identifier>.plist`. The file is replaced as a
/// whole on each change, so it always parses. Any thread.
///
///     auto size = Settings::standard().integer("LargeFiles.minimumSize").value_or(50'000'000);
class Settings {
public:
    /// The settings of the running program.
    static Settings standard();

    /// Those of another program, by its bundle identifier.
    static Settings of(std::string_view identifier);
    /// Settings in a file of their own.
    explicit Settings(std::string path);

    /// Each answers nothing when the key is missing or holds another kind of value.
    std::optional<bool> boolean(std::string_view key) const;
    /// Also of a number without a fraction.
    std::optional<std::int64_t> integer(std::string_view key) const;
    std::optional<double> number(std::string_view key) const;
    std::optional<std::string> text(std::string_view key) const;
    /// Bytes, such as JSON.
    std::optional<std::string> data(std::string_view key) const;
    /// Of any kind.
    std::optional<PropertyList> value(std::string_view key) const;

    void setBoolean(std::string_view key, bool value) const;
    void setInteger(std::string_view key, std::int64_t value) const;
    void setNumber(std::string_view key, double value) const;
    void setText(std::string_view key, std::string_view value) const;
    void setData(std::string_view key, std::string_view bytes) const;
    /// Answers whether it was saved.
    bool setValue(std::string_view key, PropertyList value) const;
    void remove(std::string_view key) const;

    const std::string& path() const { return path_; }

private:
    std::string path_;
};

} // namespace mac
