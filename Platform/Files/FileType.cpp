/*
 * Answers what type an extension or identifier stands for, from a fixed table that is indexed
 * once, at the first question. Extensions go into separate maps for files and folders, depending
 * on whether the type conforms to public.directory. A FileType is only a pointer to its row, and
 * conformsTo climbs from there through the parents.
 */
#include "FileType.h"

#include "FileTypeTable.h"

#include <Text/Compare.h>
#include <algorithm>
#include <ranges>
#include <unordered_map>

namespace mac {
namespace {

// Two spaces in a row would give an empty word, which the filter drops.
auto words(std::string_view text) {
    return text | std::views::split(' ') | std::views::transform([](auto word) { return std::string_view(word); }) |
           std::views::filter([](std::string_view word) { return !word.empty(); });
}

using Types = std::unordered_map<std::string_view, const DeclaredFileType*>;

struct Tables {
    Types byIdentifier, files, folders;

    Tables() {
        for (const auto& type : fileTypeTable) {
            // Has to come before conforms, which looks parents up here while the maps are still
            // being filled. A type must therefore stand after its parents in the table, or `at`
            // throws.
            byIdentifier.emplace(type.identifier, &type);
            auto& types = conforms(type, "public.directory") ? folders : files;
            for (auto extension : words(type.extensions))
                types.emplace(extension, &type);
        }
    }

    // Goes up through every parent until one fits. The parents must not form a circle, or this
    // wouldn't end.
    bool conforms(const DeclaredFileType& type, std::string_view identifier) const {
        return type.identifier == identifier || std::ranges::any_of(words(type.conformsTo), [&](auto parent) {
                   return conforms(*byIdentifier.at(parent), identifier);
               });
    }
};

const Tables& tables() {
    static const Tables tables;
    return tables;
}

const DeclaredFileType* find(const Types& types, std::string_view key) {
    // Only the key is lowercased, so the table itself has to be in lower case.
    auto found = types.find(lowercased(key));
    return found == types.end() ? nullptr : found->second;
}

} // namespace

std::optional<FileType> FileType::ofFiles(std::string_view extension) {
    auto* type = find(tables().files, extension);
    return type ? std::optional(FileType(*type)) : std::nullopt;
}

std::optional<FileType> FileType::ofFolders(std::string_view extension) {
    auto* type = find(tables().folders, extension);
    return type ? std::optional(FileType(*type)) : std::nullopt;
}

std::optional<FileType> FileType::named(std::string_view identifier) {
    auto* type = find(tables().byIdentifier, identifier);
    return type ? std::optional(FileType(*type)) : std::nullopt;
}

std::string_view FileType::identifier() const { return type_->identifier; }
std::string_view FileType::kind() const { return type_->kind; }

// "jpeg jpg" gives "jpeg"; without a space the whole text is taken, also when it is empty.
std::string_view FileType::usualExtension() const { return type_->extensions.substr(0, type_->extensions.find(' ')); }

bool FileType::conformsTo(std::string_view identifier) const {
    return tables().conforms(*type_, lowercased(identifier));
}

} // namespace mac
