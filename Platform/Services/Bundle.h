#pragma once

#include <Data/PropertyList.h>
#include <Text/StringTables.h>

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace mac {

/// A folder such as "Example.app" that holds a program, what describes it and what it needs. What can't be read counts
/// as missing. Copies are cheap.
class Bundle {
public:
    /// The bundle that the running program lies in, else the program's own folder. A program that carries an
    /// Info.plist in its section "info_plist" is described by that alone: unlike files, it can't be changed.
    static const Bundle& main();

    explicit Bundle(std::string path);

    const std::string& path() const { return path_; }

    /// "Contents/Info.plist", always a dictionary.
    const PropertyList& info() const { return *info_; }
    /// A text of the Info dictionary.
    std::optional<std::string> infoText(std::string_view key) const;
    /// The same, in the user's language where the bundle has it.
    std::optional<std::string> localizedInfoText(std::string_view key) const;

    /// "CFBundleIdentifier", unless it is empty.
    std::optional<std::string> identifier() const;
    /// The program that "CFBundleExecutable" names, when it exists.
    std::optional<std::string> executablePath() const;

    /// The languages to use of those that the bundle has, the best one first: "en".
    std::vector<std::string> preferredLocalizations() const;

    /// The sentences of the best of them, for `setStringTables`.
    StringTables stringTables() const;

    /// The path of a file or folder in "Contents/Resources", when it exists: `resource("Help.md")`.
    std::optional<std::string> resource(std::string_view name) const;

private:
    std::string path_;
    std::shared_ptr<const PropertyList> info_;
    bool isDescribedByProgram_ = false;
};

} // namespace mac
