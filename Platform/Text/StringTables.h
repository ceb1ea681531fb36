#pragma once

#include <Data/PropertyList.h>

#include <string>

namespace mac {

/// The sentences of one language, as the files of a bundle's folder "en.lproj" hold them.
struct StringTables {
    std::string language = "en";
    /// "Localizable.strings": the sentence for each key.
    PropertyList strings;
    /// "Localizable.stringsdict": sentences that read differently for different counts. "%#@files@" stands for one of
    /// the forms of "files", chosen by the argument in that place:
    ///
    ///     "Delete %lld files?" = {
    ///         NSStringLocalizedFormatKey = "Delete %#@files@?";
    ///         files = {
    ///             NSStringFormatSpecTypeKey = NSStringPluralRuleType; NSStringFormatValueTypeKey = lld;
    ///             one = "%lld file"; other = "%lld files";
    ///         };
    ///     };
    PropertyList plurals;
};

/// What `localized` looks its keys up in from here on. Without tables, a key is the sentence. To be called before other
/// threads run.
void setStringTables(StringTables tables);

} // namespace mac
