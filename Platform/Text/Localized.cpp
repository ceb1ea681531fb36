/*
 * Looks a key up in the string tables and fills the placeholders of the sentence found. For a key
 * with plurals, a counted placeholder is replaced by the form that ICU's plural rules choose for
 * its argument, and that form is filled in turn.
 */
#include <Text/Localized.h>

#include <Text/StringTables.h>

#include <charconv>
#include <memory>
#include <span>

#include <unicode/plurrule.h>
#include <unicode/unistr.h>

namespace mac {

namespace {

// Read without a lock, which is why it must be set before other threads run.
struct {
    StringTables texts;
    std::unique_ptr<const icu::PluralRules> rules;
} tables;

/// "%lld", "%@" or "%#@files@", or one of them with a position, as in "%2$@".
struct Placeholder {
    // 0 when no known placeholder was read.
    size_t length = 0;
    size_t position = 0;           // counted from 1; 0 takes the next argument
    std::string_view counted = {}; // "files"
};

// The text must start with '%'. In "%2$@" the number 2 is followed by '$', so the position is 2,
// the kind starts at 3 and the length is 4.
Placeholder readPlaceholder(std::string_view text) {
    Placeholder placeholder;
    size_t start = 1;
    size_t position = 0;
    const auto number = std::from_chars(text.data() + 1, text.data() + text.size(), position);
    const auto afterNumber = static_cast<size_t>(number.ptr - text.data());
    if (number.ec == std::errc() && text.substr(afterNumber).starts_with('$')) {
        placeholder.position = position;
        start = afterNumber + 1;
    }
    const std::string_view kind = text.substr(start);
    for (std::string_view plain : {"lld", "@"})
        if (kind.starts_with(plain)) placeholder.length = start + plain.size();
    // Searching from 2 passes the '@' of "#@". In "#@files@" it finds 7, so the name has 5
    // characters and the whole placeholder, with its '%', 9.
    if (const size_t end = kind.find('@', 2); kind.starts_with("#@") && end != kind.npos) {
        placeholder.counted = kind.substr(2, end - 2);
        placeholder.length = start + end + 1;
    }
    return placeholder;
}

std::string shown(const TextArgument& argument) {
    if (const auto* number = std::get_if<int64_t>(&argument)) return std::to_string(*number);
    return std::get<std::string>(argument);
}

int64_t count(const TextArgument& argument) {
    std::string digits = shown(argument);
    // "1,234" counts as 1234; a text that doesn't start with a number counts as 0.
    std::erase(digits, ',');
    int64_t number = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), number);
    return number;
}

/// What the sentence says for that count.
std::string counted(const PropertyList& forms, const TextArgument& argument) {
    icu::UnicodeString form = "other";
    if (tables.rules) form = tables.rules->select(static_cast<double>(count(argument)));
    std::string name;
    auto text = forms.text(form.toUTF8String(name));
    // A form that the table lacks falls back to "other", and without that to nothing.
    return text ? *text : forms.text("other").value_or("");
}

/// `plurals` has the forms of what the text counts.
std::string filled(std::string_view text, std::span<const TextArgument> arguments, const PropertyList* plurals) {
    std::string result;
    size_t next = 0;
    while (!text.empty()) {
        const size_t sign = std::min(text.find('%'), text.size());
        result += text.substr(0, sign);
        text.remove_prefix(sign);
        if (text.empty()) break;

        if (text.starts_with("%%")) {
            result += '%';
            text.remove_prefix(2);
            continue;
        }
        const Placeholder placeholder = readPlaceholder(text);
        const size_t index = placeholder.position > 0 ? placeholder.position - 1 : next;
        // What can't be filled stays visible: only the '%' is taken here, and the rest follows as
        // ordinary text.
        if (placeholder.length == 0 || index >= arguments.size()) {
            result += '%';
            text.remove_prefix(1);
            continue;
        }
        // Arguments taken by position don't advance the order of the others.
        if (placeholder.position == 0) ++next;
        const auto* forms = plurals ? plurals->find(placeholder.counted) : nullptr;
        // The form sees only the argument that chose it, so "%lld" in "%lld files" shows that
        // count. Passing no plurals ends the recursion after one level.
        result += forms ? filled(counted(*forms, arguments[index]), arguments.subspan(index, 1), nullptr)
                        : shown(arguments[index]);
        text.remove_prefix(placeholder.length);
    }
    return result;
}

} // namespace

void setStringTables(StringTables texts) {
    UErrorCode status = U_ZERO_ERROR;
    // Comes first because the next line moves `texts` away.
    tables.rules.reset(icu::PluralRules::forLocale(icu::Locale(texts.language.c_str()), status));
    tables.texts = std::move(texts);
}

std::string localizedText(std::string_view key, std::initializer_list<TextArgument> arguments) {
    const PropertyList* plurals = tables.texts.plurals.find(key);
    // A key among the plurals is not looked up in the strings, even if its format is absent; the
    // key itself is then the sentence.
    auto text = plurals ? plurals->text("NSStringLocalizedFormatKey") : tables.texts.strings.text(key);
    return filled(text ? *text : key, arguments, plurals);
}

} // namespace mac
