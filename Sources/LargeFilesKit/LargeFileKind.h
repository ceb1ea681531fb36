#pragma once

#include <Data/CaseNames.h>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace norvale {

/// What lists sort files by, in the order in which they show it: `mac::allCases<LargeFileKind>`.
enum class LargeFileKind : std::uint8_t { videos, pictures, audio, documents, archives, other };

/// "Videos", as the user reads it.
std::string title(LargeFileKind kind);
/// The name of its symbol: "film".
std::string_view symbol(LargeFileKind kind);

/// What a file's name says of its content.
struct FileClass {
    LargeFileKind kind = LargeFileKind::other;
    std::optional<std::string> typeIdentifier; ///< "com.adobe.pdf"; nothing when the system doesn't know the extension

    bool operator==(const FileClass&) const = default;
};

/// Goes by the extension alone: `classify("Plan.PDF")`.
FileClass classify(std::string_view fileName);

} // namespace norvale
