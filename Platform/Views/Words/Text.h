#pragma once

#include <optional>
#include <string>
#include <vector>

#include "View.h"

namespace mac {

/// A part of a text with a look of its own; what is not set comes from the text around it.
struct TextRun {
    std::string text;
    std::optional<Font> font;
    std::optional<Color> color;
    bool isBold = false, isItalic = false, isCode = false;
    std::string link;
    bool operator==(const TextRun&) const = default;
};

/// Wraps in the width it is offered; `lineLimit`, `truncation` and `multilineAlignment` come from the environment.
class Text : public View {
public:
    Text(std::string text) : Text(std::vector<TextRun>{{.text = std::move(text)}}) {}
    Text(const char* text) : Text(std::string(text)) {}
    explicit Text(std::vector<TextRun> runs);
    /// **bold**, *italic*, `code` and [links](https://…).
    static Text markdown(const std::string& source);

    Text bold() const;
    Text italic() const;
    Text color(Color color) const;
    Text operator+(const Text& next) const;

private:
    template <class Change>
    Text changed(Change change) const;
    std::vector<TextRun> runs_;
};

std::vector<TextRun> parseInlineMarkdown(const std::string& source);

} // namespace mac
