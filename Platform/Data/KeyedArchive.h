#pragma once

#include "PropertyList.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace mac {

/// Objects as the system's keyed archiver writes them: each lies in one long list and names the others by their number.
/// Never crashes or hangs, whatever refers to what.
///
///     auto archive = KeyedArchive::read(bytes);
///     const PropertyList* store = archive->root("userStore");
///     const PropertyList* name = archive->field(*store, "name");
///     if (name) show(archive->text(*name));
class KeyedArchive {
public:
    /// Nothing when the bytes hold no archive.
    static std::optional<KeyedArchive> read(std::string_view bytes);

    /// What was archived under this name. Null when there is nothing.
    const PropertyList* root(std::string_view name) const;
    /// What a field of an object holds. Null when it is missing or holds nothing.
    const PropertyList* field(const PropertyList& object, std::string_view key) const;
    /// "NSURL"; empty for texts and numbers.
    std::string className(const PropertyList& object) const;

    // Each answers nothing for an object of another class.
    std::optional<std::string> text(const PropertyList& object) const;
    /// "file:///Applications/Mail.app/", or what a URL without a base says: "Contents/Helper.app".
    std::optional<std::string> url(const PropertyList& object) const;
    std::optional<std::vector<const PropertyList*>> list(const PropertyList& object) const;

    /// Changes a number or another plain value of an object of this archive.
    void setField(const PropertyList& object, const std::string& key, PropertyList value);
    std::string binary() const { return archive_.binary(); }

private:
    explicit KeyedArchive(PropertyList archive) : archive_(std::move(archive)) {}
    const PropertyList::Array& objects() const { return *archive_.find("$objects")->array(); }
    const PropertyList* follow(const PropertyList* value) const;

    PropertyList archive_;
};

} // namespace mac
