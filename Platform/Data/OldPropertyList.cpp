/*
 * Parses the old text form of property lists: braces hold dictionaries, parentheses arrays, angle
 * brackets hexadecimal data, and everything else is text, numbers included. Reader descends
 * recursively and takes what it has read off the front of `rest_`, which all its methods share. A
 * mistake throws a Fault from whatever depth, and readOldPropertyList() turns it into the error of
 * the result.
 */
#include <Data/PropertyListReaders.h>

#include <cctype>

#include <Data/Utf8.h>

namespace mac {

namespace {

/// Thrown inside this file only.
struct Fault {
    std::string message;
};

bool isPlain(char character) {
    constexpr std::string_view marks = "_$/:.-+";
    const auto byte = static_cast<unsigned char>(character);
    return byte >= 0x80 || std::isalnum(byte) || marks.find(character) != marks.npos;
}

class Reader {
public:
    explicit Reader(std::string_view text) : rest_(text), size_(text.size()) {}

    PropertyList readTop() {
        skipBlanks();
        // Blanks and comments alone count as a dictionary without members.
        if (rest_.empty()) return PropertyList::Dictionary();
        const std::string_view start = rest_;
        // A text at the start is either the whole list or the first key of a dictionary without
        // braces. `a` alone is a text; in `a = b;` more follows, so reading starts over from
        // `start`.
        if (rest_.front() != '{' && rest_.front() != '(' && rest_.front() != '<') {
            const std::string text = readText();
            skipBlanks();
            if (rest_.empty()) return text;
            rest_ = start; // more follows, so it was the first key
            return readMembers(0);
        }
        PropertyList value = readValue(0);
        skipBlanks();
        if (!rest_.empty()) fail("something follows the end");
        return value;
    }

private:
    PropertyList readValue(int depth) {
        // Checked before anything else is read, since each level of nesting takes up stack. The
        // message stays exactly `tooLarge`, without the position that fail() adds.
        if (depth > deepestPropertyList) throw Fault(std::string(PropertyList::tooLarge));
        skipBlanks();
        if (skip('{')) {
            PropertyList members = readMembers(depth);
            if (!skip('}')) fail("\"}\" is missing");
            return members;
        }
        if (skip('(')) return readArray(depth);
        if (skip('<')) return readData();
        return readText();
    }

    /// `key = value;` up to a closing brace or the end. A key alone is its own value.
    PropertyList readMembers(int depth) {
        PropertyList::Dictionary dictionary;
        // The closing brace stays in place: readValue() takes it, because a dictionary at the top
        // has none.
        for (skipBlanks(); !rest_.empty() && rest_.front() != '}'; skipBlanks()) {
            std::string key = readText();
            skipBlanks();
            // `{a;}` gives "a" the value "a". The key is copied here, as it is still needed below.
            PropertyList value = skip('=') ? readValue(depth + 1) : PropertyList(key);
            // Of two equal keys, the later one wins.
            dictionary.insert_or_assign(std::move(key), std::move(value));
            skipBlanks();
            // The last semicolon may be left out before a brace, but not at the end of the text.
            if (!skip(';') && !rest_.starts_with('}')) fail("\";\" is missing");
        }
        return dictionary;
    }

    PropertyList readArray(int depth) {
        PropertyList::Array array;
        for (skipBlanks(); !skip(')'); skipBlanks()) {
            array.push_back(readValue(depth + 1));
            skipBlanks();
            // A comma before the closing parenthesis is allowed: `(a, )` has one element. After
            // `(a,` the next readValue() reports the unexpected end, so an open list can't loop.
            if (!skip(',') && !rest_.starts_with(')')) fail("\")\" is missing");
        }
        return array;
    }

    PropertyList readData() {
        PropertyList::Data data;
        // The first digit of a byte waits here, -1 when none does. In `<0f>` the 0 waits, then f
        // makes 0 * 16 + 15 = 15. Blanks may stand between any two digits.
        int high = -1;
        for (skipBlanks(); !skip('>'); skipBlanks()) {
            const int digit = readDigit(16);
            if (digit < 0) fail("the data has something else than hexadecimal digits");
            if (high >= 0) data.bytes += static_cast<char>(high * 16 + digit);
            high = high >= 0 ? -1 : digit;
        }
        if (high >= 0) fail("the data has half a byte");
        return data;
    }

    std::string readText() {
        if (skip('"')) return readQuoted('"');
        if (skip('\'')) return readQuoted('\'');
        size_t length = 0;
        while (length < rest_.size() && isPlain(rest_[length]))
            ++length;
        // Bare text has at least one character, so empty text needs quotation marks, and loops
        // that read texts get ahead each time.
        if (length == 0) fail(rest_.empty() ? "unexpected end" : "unexpected character");
        std::string text(rest_.substr(0, length));
        rest_.remove_prefix(length);
        return text;
    }

    std::string readQuoted(char quote) {
        std::string text;
        // Only the mark that opened the text closes it. An escaped one doesn't get this far,
        // because readEscape() has taken it.
        while (!skip(quote)) {
            if (rest_.empty()) fail("a closing quotation mark is missing");
            const char character = rest_.front();
            rest_.remove_prefix(1);
            if (character == '\\')
                readEscape(text);
            else
                text += character;
        }
        return text;
    }

    void readEscape(std::string& text) {
        if (rest_.empty()) fail("unexpected end");
        if (skip('U')) {
            // Up to four hexadecimal digits: `\U00e9` gives 0xe9.
            appendCodePoint(text, readNumber(16, 4));
        } else if (rest_.front() >= '0' && rest_.front() <= '7') {
            // Up to three octal digits: `\101` gives 65, the letter A.
            appendCodePoint(text, readNumber(8, 3));
        } else {
            constexpr std::string_view letters = "abfnrtv", meanings = "\a\b\f\n\r\t\v";
            const size_t letter = letters.find(rest_.front());
            // Both strings run in parallel, as `n` and the line break at index 3. Other
            // characters, such as quotation marks and backslashes, stand for themselves.
            text += letter == letters.npos ? rest_.front() : meanings[letter];
            rest_.remove_prefix(1);
        }
    }

    char32_t readNumber(int base, int mostDigits) {
        char32_t number = 0;
        for (int count = 0; count < mostDigits; ++count) {
            const int digit = readDigit(base);
            // Fewer digits will do: `\7z` gives 7, and z stays for the caller.
            if (digit < 0) break;
            number = number * static_cast<char32_t>(base) + static_cast<char32_t>(digit);
        }
        return number;
    }

    /// Stays in place and answers -1 when no digit follows.
    int readDigit(int base) {
        if (rest_.empty()) return -1;
        constexpr std::string_view digits = "0123456789abcdef";
        const size_t digit = digits.find(static_cast<char>(std::tolower(static_cast<unsigned char>(rest_.front()))));
        // One table serves both bases, so 8 is found but refused as an octal digit.
        if (digit == digits.npos || digit >= static_cast<size_t>(base)) return -1;
        rest_.remove_prefix(1);
        return static_cast<int>(digit);
    }

    /// White space and comments.
    void skipBlanks() {
        while (!rest_.empty()) {
            if (std::isspace(static_cast<unsigned char>(rest_.front())))
                rest_.remove_prefix(1);
            else if (rest_.starts_with("//"))
                skipPast("\n");
            else if (rest_.starts_with("/*"))
                skipPast("*/");
            else
                return;
        }
    }

    void skipPast(std::string_view end) {
        const size_t position = rest_.find(end, 2);
        rest_.remove_prefix(position == rest_.npos ? rest_.size() : position + end.size());
    }

    bool skip(char expected) {
        if (!rest_.starts_with(expected)) return false;
        rest_.remove_prefix(1);
        return true;
    }

    [[noreturn]] void fail(const std::string& message) const {
        // What has been taken off the front gives the position. Since this doesn't return, callers
        // go on as if their check had held.
        throw Fault(message + " at byte " + std::to_string(size_ - rest_.size()));
    }

    // A view: the text must outlive the Reader, while the values it returns own their strings.
    std::string_view rest_;
    size_t size_;
};

} // namespace

PropertyListResult readOldPropertyList(std::string_view text) {
    try {
        return Reader(text).readTop();
    } catch (Fault& fault) {
        return std::unexpected(std::move(fault.message));
    }
}

} // namespace mac
