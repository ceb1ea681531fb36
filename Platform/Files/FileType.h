#pragma once

#include <optional>
#include <string_view>

namespace mac {

struct DeclaredFileType;

/// A type that the system knows for files or folders. What it says goes by names alone: nobody looks into the file.
///
///     auto type = FileType::ofFiles("pdf");
///     type->identifier();                    // "com.adobe.pdf"
///     type->conformsTo("public.content");    // true
///
/// Upper and lower case are the same, in extensions and in identifiers.
class FileType {
public:
    /// The type of files with this extension; nothing when nobody has declared it.
    static std::optional<FileType> ofFiles(std::string_view extension);
    /// The same for folders: "pages" can be either.
    static std::optional<FileType> ofFolders(std::string_view extension);
    static std::optional<FileType> named(std::string_view identifier);

    std::string_view identifier() const;
    /// Whether it is this type or a special case of it, at any distance.
    bool conformsTo(std::string_view identifier) const;
    /// The extension that such files usually have, "jpeg"; empty for types that only group others.
    std::string_view usualExtension() const;
    /// What the Finder calls such files, "JPEG image"; empty when that isn't known.
    std::string_view kind() const;

    bool operator==(const FileType&) const = default;

private:
    explicit FileType(const DeclaredFileType& type) : type_(&type) {}

    const DeclaredFileType* type_;
};

} // namespace mac
