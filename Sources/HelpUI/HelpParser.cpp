/*
 * Turns Help.md into a HelpDocument in two passes: linesFor drops comments and the lines of the
 * other edition, then topicsIn sorts the remaining lines into the introduction and the topics.
 * load runs readText and then parse. Errors travel up as text, and the first one ends the work.
 * The lines between the passes are views into the text, which must therefore outlive the parse;
 * the document holds copies.
 */
#include "HelpParser.h"

#include <Data/Utf8.h>
#include <Files/AtomicWrite.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>
#include <Services/Bundle.h>
#include <Text/Characters.h>
#include <fmt/format.h>

#include <algorithm>
#include <ranges>

namespace norvale::HelpParser {

namespace {

using Fault = std::unexpected<std::string>;

std::string trimmedLine(std::string_view line) { return mac::trimmed(line, mac::Blanks::spaces); }

// Comments and the other edition's lines

constexpr std::pair<Edition, std::string_view> blockWords[] = {{Edition::appStore, "appstore"},
                                                               {Edition::direct, "website"}};

std::expected<std::vector<std::string_view>, std::string> linesFor(Edition edition, std::string_view text) {
    std::vector<std::string_view> kept;
    bool isInComment = false;
    std::optional<Edition> block;
    int number = 0;
    for (auto range : std::views::split(text, '\n')) {
        std::string_view line(range.begin(), range.end());
        std::string trimmed = trimmedLine(line);
        ++number;
        if (isInComment || trimmed.starts_with("<!--")) {
            // Only the end of the trimmed line counts, so a comment on one line closes at once,
            // and comments take whole lines. Markers of blocks inside a comment are dropped with
            // it.
            isInComment = !trimmed.ends_with("-->");
        } else if (!trimmed.starts_with(":::")) {
            // Lines outside a block belong to both editions.
            if (!block || *block == edition) kept.push_back(line);
        } else if (std::string word = trimmed.substr(3); word.empty()) {
            // A bare ::: can only close a block.
            if (!block) return Fault(fmt::format("::: without an open block at line {}", number));
            block.reset();
        } else {
            if (block) return Fault(fmt::format("block inside block at line {}", number));
            // The word must follow the colons directly: ":::appstore" is known, "::: appstore" is
            // not, as its word starts with a space.
            auto known = std::ranges::find(blockWords, word, &std::pair<Edition, std::string_view>::second);
            if (known == std::end(blockWords))
                return Fault(fmt::format("unknown block :::{} at line {}", word, number));
            block = known->first;
        }
    }
    if (isInComment) return Fault("a comment is not closed");
    if (block) return Fault("a block is not closed");
    return kept;
}

// Topics

/// Joins lines to paragraphs and bullets.
class BlockCollector {
public:
    // A plain line continues the block that is open, also a bullet: "- one" followed by "two"
    // gives the bullet "one two". An empty line closes the block, so the next plain line starts a
    // paragraph.
    void add(std::string_view line) {
        std::string text = trimmedLine(line);
        if (text.empty())
            finishBlock();
        else if (text.starts_with("- "))
            open(HelpBlock::Kind::bullet, text.substr(2));
        else if (isOpen_)
            blocks_.back().text += " " + text;
        else
            open(HelpBlock::Kind::paragraph, text);
    }
    void finishBlock() { isOpen_ = false; }
    std::vector<HelpBlock> take() {
        isOpen_ = false;
        // Leaves the collector empty, ready for the next topic.
        return std::exchange(blocks_, {});
    }

private:
    void open(HelpBlock::Kind kind, std::string text) {
        blocks_.push_back({kind, std::move(text)});
        isOpen_ = true;
    }

    std::vector<HelpBlock> blocks_;
    bool isOpen_ = false;
};

/// "Disk Anatomy {#disk-anatomy}"
std::expected<HelpTopic, std::string> readHeading(std::string_view heading) {
    std::string text = trimmedLine(heading);
    Fault fault(fmt::format("topic \"{}\" has no {{#id}}", text));
    auto mark = text.rfind(" {#");
    if (mark == std::string::npos || !text.ends_with('}')) return fault;
    // For "Disk Anatomy {#disk-anatomy}" the mark is at 12 and the size is 28, so the id is the 12
    // characters from 15. The checks above make the size at least mark + 4, so the subtraction
    // can't wrap; "A {#}" gives an empty id, which is refused next.
    std::string id = text.substr(mark + 3, text.size() - mark - 4);
    // HelpLinks::url puts the id into a web path, where these characters need no escaping.
    if (id.empty() || id.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789-") != std::string::npos) return fault;
    return HelpTopic{.id = id, .title = text.substr(0, mark)};
}

std::expected<HelpDocument, std::string> topicsIn(const std::vector<std::string_view>& lines) {
    enum class Part { intro, heading, inShort, skipped };
    Part part = Part::intro;
    BlockCollector intro, inShort;
    HelpDocument document;
    std::optional<HelpTopic> topic;

    auto closeTopic = [&]() -> std::expected<void, std::string> {
        // The first heading has no topic before it to close.
        if (!topic) return {};
        topic->blocks = inShort.take();
        // Keeps the promise of HelpTopic that its blocks are never empty.
        if (topic->blocks.empty()) return Fault(fmt::format("topic {} has no In short", topic->id));
        // Must come before the push, or the topic would find itself.
        if (document.topic(topic->id)) return Fault(fmt::format("topic id {} is used twice", topic->id));
        document.topics.push_back(*std::exchange(topic, std::nullopt));
        return {};
    };

    for (auto line : lines) {
        // The untrimmed line is tested, so an indented heading counts as text. "### " doesn't
        // match here, as its third character is no space.
        if (line.starts_with("## ")) {
            if (auto closed = closeTopic(); !closed) return Fault(closed.error());
            auto opened = readHeading(line.substr(3));
            if (!opened) return Fault(opened.error());
            topic = *opened;
            part = Part::heading;
        } else if (line.starts_with("### ")) {
            // Lines under any other subheading are skipped until the next heading, as are those
            // between a topic's heading and its first subheading.
            part = trimmedLine(line) == "### In short" ? Part::inShort : Part::skipped;
        } else if (line.starts_with("# ") || trimmedLine(line) == "---") {
            // Ends the open paragraph, so that the text before and after the line isn't joined.
            // The part stays the same.
            intro.finishBlock();
            inShort.finishBlock();
        } else if (part == Part::inShort) {
            inShort.add(line);
        } else if (part == Part::intro) {
            intro.add(line);
        }
    }
    // No heading follows the last topic, so it is closed here.
    if (auto closed = closeTopic(); !closed) return Fault(closed.error());
    document.intro = intro.take();
    return document;
}

} // namespace

std::expected<HelpDocument, std::string> parse(std::string_view text, Edition edition) {
    auto lines = linesFor(edition, text);
    if (!lines) return Fault(lines.error());
    return topicsIn(*lines);
}

std::expected<HelpDocument, std::string> load(const std::optional<std::string>& language, Edition edition) {
    auto text = readText(language);
    if (!text) return Fault(text.error());
    return parse(*text, edition);
}

std::optional<std::string> fileURL(const std::optional<std::string>& language) {
    const std::string app = mac::Bundle::main().path();
    // In the app, or beside a program that is in no app.
    for (const std::string& folder : {app + "/Contents/Resources", app}) {
        // Both names are tried in one folder before the next folder, so a general Help.md in the
        // app wins over a translated file beside it.
        const mac::Bundle bundle(mac::joined(folder, "NorvaleKit_HelpUI.bundle"));
        if (language)
            if (auto file = bundle.resource("Help." + *language + ".md")) return file;
        if (auto file = bundle.resource("Help.md")) return file;
    }
    return {};
}

std::expected<std::string, std::string> readText(const std::optional<std::string>& language) {
    auto file = fileURL(language);
    if (!file) return Fault("Help.md is missing from the bundle");
    auto bytes = mac::readFile(*file);
    if (!bytes) return Fault(mac::errorText(bytes.error()));
    if (!mac::isValidText(*bytes)) return Fault(*file + " is not valid UTF-8");
    return *bytes;
}

} // namespace norvale::HelpParser
