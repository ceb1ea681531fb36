/*
 * Lays out styled text with Qt as glyph runs placed line by line, and keeps the results for reuse.
 * A request is looked up by its hash; if it is new, its runs are joined into one string with
 * parts, broken into lines, and cut with "…" where a line limit leaves text over. Each line then
 * yields pieces to paint and, for selectable text, the edges between letters, before alignment
 * shifts them. Positions count UTF-16 units of the joined, possibly cut text. Blocks, fonts and
 * line heights stay in unlocked static stores, so calls must come from one thread at a time.
 */
#include "TextBlock.h"

#include <array>
#include <cmath>
#include <list>
#include <unordered_map>

#include <QFont>
#include <QFontMetricsF>
#include <QGuiApplication>
#include <QRawFont>
#include <QScreen>
#include <QTextLayout>

#include "PainterTools.h"

namespace mac {

namespace {

std::uint64_t hashOf(const Font& font) {
    return Hash()
        .add(font.size)
        .add(std::uint64_t(font.weight))
        .add(std::uint64_t(font.design))
        .add(std::uint64_t(font.isItalic * 2 + font.hasMonospacedDigits))
        .value();
}

// Cache tells requests apart by this number alone, so whatever changes a block must be added here;
// a field left out would bring up a block made for another request.
std::uint64_t hashOf(const TextRequest& request) {
    Hash hash;
    for (auto& run : request.runs) {
        hash.add(std::uint64_t(std::hash<std::string>{}(run.text)));
        hash.add(std::uint64_t(run.isBold | run.isItalic << 1 | run.isCode << 2));
        if (run.font) hash.add(hashOf(*run.font));
        if (run.color) hash.add(*run.color);
        if (!run.link.empty()) hash.add(std::uint64_t(std::hash<std::string>{}(run.link)));
    }
    hash.add(hashOf(request.font)).add(request.width).add(request.lineSpacing);
    // Alignment takes the lowest two bits, truncation the next two, selectability the fifth, and
    // the line limit those above. A limit of 2, selectable, cut in the middle, with an alignment
    // of value 1 gives 64 + 16 + 4 + 1 = 85.
    hash.add(std::uint64_t(request.lineLimit * 32 + request.isSelectable * 16 + int(request.truncation) * 4 +
                           int(request.alignment)));
    return hash.value();
}

// Qt takes pixel sizes as whole numbers only, so a fractional size goes in as points: at 96 dots
// per inch 12.5 becomes 9.375 points, which is 12.5 pixels again.
QFont makeFont(const Font& font) {
    QFont result;
    if (font.design == FontDesign::monospaced)
        result.setFamilies({"DejaVu Sans Mono"}); // A missing family costs Qt half a second.
    else if (font.design == FontDesign::serif)
        result.setFamilies({"Liberation Serif"});
    else // The display cut is spaced for large sizes.
        result.setFamilies({font.size >= 20 ? "Inter Display" : "Inter", "Inter", "Noto Color Emoji", "DejaVu Sans"});
    // Pixels of a surface with one pixel per point; the painter scales.
    if (font.size == std::round(font.size))
        result.setPixelSize(std::max(1, int(font.size)));
    else
        result.setPointSizeF(font.size * 72 / QGuiApplication::primaryScreen()->logicalDotsPerInchY());
    result.setWeight(QFont::Weight(int(font.weight)));
    result.setItalic(font.isItalic);
    result.setHintingPreference(QFont::PreferNoHinting);
    result.setStyleStrategy(QFont::StyleStrategy(QFont::PreferAntialias | QFont::NoSubpixelAntialias));
    return result;
}

/// The text with the looks of its parts, by position.
struct Styled {
    struct Part {
        int start, length;
        // Points into the request, which therefore has to outlive this.
        const TextRun* run;
        Font font;
    };
    QString text;
    std::vector<Part> parts;

    explicit Styled(const TextRequest& request) {
        for (auto& run : request.runs) {
            Font font = run.font.value_or(request.font);
            // Bold only lifts lighter weights, so a run that is already heavy doesn't get thinner.
            if (run.isBold && font.weight < Weight::semibold) font.weight = Weight::semibold;
            if (run.isItalic) font.isItalic = true;
            if (run.isCode) font.design = FontDesign::monospaced;
            font.hasMonospacedDigits |= request.font.hasMonospacedDigits;
            QString piece = QString::fromUtf8(run.text.data(), qsizetype(run.text.size()));
            piece.replace('\n', QChar::LineSeparator);
            parts.push_back({int(text.size()), int(piece.size()), &run, font});
            text += piece;
        }
    }

    /// Puts "…" in place of some of the text.
    void cut(int from, int to) {
        text.replace(from, to - from, QChar(0x2026));
        for (auto& part : parts) {
            // Cutting 4 to 8 out of 10 characters leaves 7: place 10 becomes 7, and place 6
            // becomes 5, just after the "…". A part from 5 to 7 ends up empty.
            auto moved = [&](int place) {
                return place <= from ? place : place >= to ? place - (to - from) + 1 : from + 1;
            };
            // The end is worked out first, because it depends on the old start.
            int end = moved(part.start + part.length);
            part.start = moved(part.start);
            part.length = end - part.start;
        }
    }

    QList<QTextLayout::FormatRange> formats() const {
        QList<QTextLayout::FormatRange> result;
        for (auto& part : parts) {
            QTextCharFormat format;
            format.setFont(toQt(part.font));
            result.append({part.start, part.length, format});
        }
        return result;
    }
};

/// How much room each digit of a font gets beside its own, so that all take that of the widest.
class DigitRoom {
public:
    explicit DigitRoom(const QRawFont& font) : digits_(font.glyphIndexesForString("0123456789")) {
        const auto advances = font.advancesForGlyphIndexes(digits_);
        for (std::size_t digit = 0; digit < widths_.size(); ++digit)
            widths_[digit] = advances[qsizetype(digit)].x();
    }

    // With a widest digit of 8, a "1" of 5 gets 3. Glyphs that aren't digits get nothing.
    double beside(quint32 glyph) const {
        const auto digit = digits_.indexOf(glyph);
        return digit < 0 ? 0 : widest() - widths_[std::size_t(digit)];
    }
    // For text rather than glyphs: letterEdges uses it so that its edges grow as the glyphs do in
    // spreadDigits.
    double beside(QChar letter) const {
        return letter < '0' || letter > '9' ? 0 : widest() - widths_[std::size_t(letter.unicode() - '0')];
    }

private:
    double widest() const { return *std::ranges::max_element(widths_); }

    const QList<quint32> digits_;
    std::array<double, 10> widths_{};
};

/// Moves glyphs apart so that every digit takes the room of the widest. Answers how much longer the run became.
double spreadDigits(QGlyphRun& run) {
    const DigitRoom room(run.rawFont());
    const auto glyphs = run.glyphIndexes();
    auto positions = run.positions();
    double grown = 0;
    for (qsizetype i = 0; i < glyphs.size(); ++i) {
        const double extra = room.beside(glyphs[i]);
        // Half of the extra goes before the digit, and the full extra pushes on all that follows.
        positions[i].rx() += grown + extra / 2;
        grown += extra;
    }
    run.setPositions(positions);
    return grown;
}

void move(QGlyphRun& run, double right, double down) {
    auto positions = run.positions();
    for (auto& position : positions)
        position += QPointF(right, down);
    run.setPositions(positions);
}

struct Lines {
    QTextLayout layout;
    std::vector<int> starts;
    bool isComplete = true;

    // A limit of 0 means none. An infinite width becomes a very large one, so that in practice
    // only separators end a line.
    Lines(const Styled& styled, const Font& font, double width, int limit) : layout(styled.text, toQt(font)) {
        QTextOption option;
        option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
        // Hebrew and Arabic lines, too, begin at the left: whoever shows them aligns them.
        option.setAlignment(Qt::AlignLeft | Qt::AlignAbsolute);
        layout.setTextOption(option);
        layout.setFormats(styled.formats());
        layout.setCacheEnabled(true);
        layout.beginLayout();
        while (true) {
            QTextLine line = layout.createLine();
            if (!line.isValid()) break;
            // Rounding must not break a line that was measured to fit.
            line.setLineWidth(std::isinf(width) ? 1e7 : width + 0.02);
            keepPathTogether(line, styled.text);
            starts.push_back(line.textStart());
            if (limit > 0 && int(starts.size()) == limit) {
                // The last line allowed may still take in the whole rest; only text beyond it
                // makes the result incomplete.
                isComplete = line.textStart() + line.textLength() >= styled.text.size();
                break;
            }
        }
        layout.endLayout();
    }

private:
    /// Unicode allows a break after any slash; one that begins a path, as in "/Library", moves on with it.
    static void keepPathTogether(QTextLine& line, const QString& text) {
        // With "in /Library" broken after the slash at 3, the line shrinks to where the slash
        // begins, and "/Library" goes to the next line.
        const int slash = line.textStart() + line.textLength() - 1;
        if (slash <= line.textStart() || slash + 1 >= text.size()) return;
        if (text[slash] == '/' && text[slash - 1].isSpace() && !text[slash + 1].isSpace())
            line.setLineWidth(line.cursorToX(slash));
    }
};

/// How much of a line its letters take, in the order of reading, whichever way they are written.
class LetterWidths {
public:
    // Only the first line is read, so the layout must hold all its text in one.
    explicit LetterWidths(const QTextLayout& layout) : layout_(layout), line_(layout.lineAt(0)) {}

    /// The end of the letters from the first one that fit, and how much they take.
    std::pair<int, double> prefix(double room) const {
        int length = int(layout_.text().size()), end = 0;
        double taken = 0;
        while (end < length) {
            // Cursor positions step over whole characters, so a surrogate pair or a letter with
            // its combining accent is not torn apart.
            int next = layout_.nextCursorPosition(end);
            double width = of(end, next);
            if (taken + width > room) break;
            taken += width;
            end = next;
        }
        return {end, taken};
    }
    /// The beginning of the last letters that fit.
    int suffix(double room) const {
        int start = int(layout_.text().size());
        while (start > 0) {
            int before = layout_.previousCursorPosition(start);
            room -= of(before, start);
            if (room < 0) break;
            start = before;
        }
        return start;
    }

private:
    // In right-to-left writing both differences are negative; their product tells whether they
    // point the same way, and the absolute values are compared.
    double of(int letter, int next) const {
        double start = line_.cursorToX(letter);
        double width = line_.cursorToX(letter, QTextLine::Trailing) - start, step = line_.cursorToX(next) - start;
        // Letters drawn as one share its width. Where the direction changes, the next one stands elsewhere.
        return step * width > 0 ? std::min(std::abs(step), std::abs(width)) : std::abs(width);
    }

    const QTextLayout& layout_;
    QTextLine line_;
};

/// Cuts what doesn't fit the last line, leaving the parts that the mode wants to keep.
void truncate(Styled& styled, const Font& font, double width, int start, Truncation mode) {
    // Only the last line is cut: all text from `start` on is set as one endless line, with
    // separators as spaces, so that the widths of its letters can be read.
    Styled rest = styled;
    rest.text = styled.text.mid(start).replace(QChar::LineSeparator, ' ');
    rest.parts.clear();
    for (auto part : styled.parts) {
        // With a start of 20, a part at 15 of length 10 becomes one at 0 of length 5; a part that
        // ended by 20 gets no length and is dropped.
        int end = part.start + part.length - start;
        part.start = std::max(0, part.start - start);
        part.length = end - part.start;
        if (part.length > 0) rest.parts.push_back(part);
    }
    Lines single(rest, font, infinity, 0);
    LetterWidths letters(single.layout);
    // Where even the "…" doesn't fit, this is negative and no letter stays beside it.
    double room = width - QFontMetricsF(toQt(font)).horizontalAdvance(QChar(0x2026));
    int from = 0, to = int(rest.text.size());
    if (mode == Truncation::tail) {
        from = letters.prefix(room).first;
        while (from > 0 && rest.text[from - 1].isSpace())
            --from;
    } else if (mode == Truncation::head) {
        to = letters.suffix(room);
    } else {
        // What the beginning leaves unused goes to the end: of 100, with 47 of its 50 taken, the
        // end gets 53.
        auto [end, taken] = letters.prefix(room / 2);
        from = end;
        to = std::max(from, letters.suffix(room - taken));
    }
    // Separators were replaced one for one, so the length is the same and the parts of `styled`
    // still fit the new text.
    styled.text = styled.text.left(start) + rest.text;
    styled.cut(start + from, start + to);
}

/// The second edge lies to the left of the first where Hebrew and Arabic are written.
Rect between(double from, double to, double y, double height) {
    return {std::min(from, to), y, std::abs(to - from), height};
}

/// A text with its lines broken, and cut where they don't all fit.
struct FittedText {
    Styled styled;
    std::unique_ptr<Lines> lines;
    bool isCut;

    explicit FittedText(const TextRequest& request) : styled(request) {
        // Each try cuts the whole text anew; cutting the last try again would pile up "…".
        const Styled whole = styled;
        breakLines(request);
        // Noted before the cutting, which makes the lines complete again; TextElement reads it to
        // try smaller letters.
        isCut = !lines->isComplete;
        // Cut letters may be wider than they were, as Arabic ones that no longer join the next.
        for (double width = request.width; !lines->isComplete && width > 0; width -= 2) {
            styled = whole;
            truncate(styled, request.font, width, lines->starts.back(), request.truncation);
            breakLines(request);
        }
    }

private:
    void breakLines(const TextRequest& request) {
        lines = std::make_unique<Lines>(styled, request.font, request.width, request.lineLimit);
    }
};

/// One line on its way into a block.
struct SetLine {
    const Styled& styled;
    QTextLine line;
    double top, ascent = 0, height = 0;
    // These read `line`, which has to stay declared before them.
    int start = line.textStart(), end = start + line.textLength();

    SetLine(const Styled& text, const Font& font, QTextLine textLine, double y) : styled(text), line(textLine), top(y) {
        for (auto& part : styled.parts)
            if (part.start < end && (part.start + part.length > start || part.length == 0)) makeRoom(part.font);
        // An empty text, or an empty line after a final separator, touches no part and takes the
        // height of the request's font.
        if (height == 0) makeRoom(font);
    }

    double baseline() const { return top + std::round(ascent); }

    /// Adds the line's pieces, and answers how wide it is.
    double addPieces(std::vector<TextBlock::Piece>& pieces) const {
        // Extra room given to digits so far; what comes later in the line moves by it.
        double shift = 0;
        for (auto& part : styled.parts) {
            int from = std::max(part.start, start), to = std::min(part.start + part.length, end);
            if (from >= to) continue;
            double left = line.cursorToX(from) + shift;
            for (auto& glyphs : line.glyphRuns(from, to - from)) {
                // Qt places them on its own lines; here they stand on the baseline of this line.
                move(glyphs, shift, baseline() - line.y() - line.ascent());
                // Grows only after this run was moved, since spreadDigits has already spread the
                // run itself.
                if (part.font.hasMonospacedDigits) shift += spreadDigits(glyphs);
                pieces.push_back({.glyphs = glyphs, .color = part.run->color, .link = part.run->link});
            }
            // The rectangle spans the whole part and goes to the last piece only, which is enough
            // for linkAt to find the link.
            double right = line.cursorToX(to) + shift;
            if (!pieces.empty()) pieces.back().line = between(left, right, top, height);
        }
        return line.naturalTextWidth() + shift;
    }

    TextBlock::Line letterEdges(double width) const {
        // One edge stands before the first letter and one after each: edges[k] belongs to position
        // start + k, which placeAt and areas rely on.
        TextBlock::Line places{{0, top, width, height}, start, {line.cursorToX(start)}};
        double shift = 0;
        for (auto& part : styled.parts) {
            const DigitRoom room(QRawFont::fromFont(toQt(part.font)));
            for (int place = std::max(part.start, start); place < std::min(part.start + part.length, end); ++place) {
                if (part.font.hasMonospacedDigits) shift += room.beside(styled.text[place]);
                places.edges.push_back(line.cursorToX(place + 1) + shift);
            }
        }
        return places;
    }

private:
    void makeRoom(const Font& font) {
        ascent = std::max(ascent, QFontMetricsF(toQt(font)).ascent());
        height = std::max(height, lineHeight(font));
    }
};

/// What a line took up before it was aligned.
struct PlacedLine {
    std::size_t firstPiece;
    double width;
};

// Needs the block's final width. Lines were set from the left; in a block of 100 a line of 60
// moves by 20 when centred and by 40 when it goes to the far side.
void alignLines(TextBlock& block, HorizontalAlignment alignment, const std::vector<PlacedLine>& placed) {
    if (alignment == HorizontalAlignment::leading) return;
    for (std::size_t i = 0; i < placed.size(); ++i) {
        const double room = block.size.width - placed[i].width;
        const double by = alignment == HorizontalAlignment::center ? room / 2 : room;
        // Only selectable blocks have lines. Their areas stay put, since placeAt and areas read
        // just the vertical extent.
        if (!block.lines.empty())
            for (double& edge : block.lines[i].edges)
                edge += by;
        const std::size_t end = i + 1 < placed.size() ? placed[i + 1].firstPiece : block.pieces.size();
        for (std::size_t piece = placed[i].firstPiece; piece < end; ++piece) {
            move(block.pieces[piece].glyphs, by, 0);
            block.pieces[piece].line.x += by;
        }
    }
}

std::shared_ptr<const TextBlock> layOut(const TextRequest& request, std::uint64_t hash) {
    auto block = std::make_shared<TextBlock>();
    const FittedText text(request);
    std::vector<PlacedLine> placed;
    double y = 0, widest = 0;
    for (int i = 0; i < text.lines->layout.lineCount(); ++i) {
        const SetLine line(text.styled, request.font, text.lines->layout.lineAt(i), y);
        placed.push_back({block->pieces.size(), 0});
        placed.back().width = line.addPieces(block->pieces);
        widest = std::max(widest, placed.back().width);
        if (request.isSelectable) block->lines.push_back(line.letterEdges(placed.back().width));
        if (i == 0) block->firstBaseline = line.baseline();
        block->lastBaseline = line.baseline();
        y += line.height + request.lineSpacing;
    }
    block->hash = hash;
    block->isCut = text.isCut;
    block->lineCount = int(placed.size());
    if (request.isSelectable) block->text = text.styled.text;
    // Broken lines need a little more room than they take: in exactly their own width some break elsewhere.
    if (block->lineCount > 1) widest = std::max(widest, std::min(request.width, widest + 0.1 * request.font.size));
    // Widths go up to the next half point, 50.3 to 50.5, while 50 stays; the spacing added after
    // the last line comes off again.
    block->size = {std::ceil(widest * 2 - 0.01) / 2, std::max(0.0, y - request.lineSpacing)};
    alignLines(*block, request.alignment, placed);
    return block;
}

/// The texts drawn lately, the latest first.
class Cache {
public:
    std::shared_ptr<const TextBlock> find(const TextRequest& request) {
        auto hash = hashOf(request);
        if (auto found = places_.find(hash); found != places_.end()) {
            // Splicing keeps iterators valid, so `places_` needs no change.
            blocks_.splice(blocks_.begin(), blocks_, found->second);
            return blocks_.front();
        }
        blocks_.push_front(layOut(request, hash));
        places_[hash] = blocks_.begin();
        if (blocks_.size() > 6000) {
            places_.erase(blocks_.back()->hash);
            blocks_.pop_back();
        }
        return blocks_.front();
    }

private:
    std::list<std::shared_ptr<const TextBlock>> blocks_;
    std::unordered_map<std::uint64_t, std::list<std::shared_ptr<const TextBlock>>::iterator> places_;
};

} // namespace

std::shared_ptr<const TextBlock> TextBlock::make(const TextRequest& request) {
    static Cache cache;
    return cache.find(request);
}

const std::string* TextBlock::linkAt(Point point) const {
    for (auto& piece : pieces)
        if (!piece.link.empty() && piece.line.contains(point)) return &piece.link;
    return nullptr;
}

int TextBlock::placeAt(Point point) const {
    if (lines.empty()) return 0;
    auto line = std::ranges::find_if(lines, [&](auto& each) { return point.y < each.area.bottom(); });
    if (line == lines.end()) --line;
    auto distance = [&](double edge) { return std::abs(edge - point.x); };
    // Edges needn't rise from left to right in mixed writing, so the nearest is sought among all
    // of the line's.
    return line->start + int(std::ranges::min_element(line->edges, {}, distance) - line->edges.begin());
}

std::vector<Rect> TextBlock::areas(int from, int to) const {
    std::vector<Rect> result;
    for (auto& line : lines) {
        // For a line at 12 with 6 edges, 14 to 40 gives edges 2 to 5; a line outside the range
        // gets first >= last and adds nothing.
        int first = std::max(from - line.start, 0), last = std::min(to - line.start, int(line.edges.size()) - 1);
        if (first >= last) continue;
        auto left = line.edges[std::size_t(first)], right = line.edges[std::size_t(last)];
        result.push_back(between(left, right, line.area.y, line.area.height));
    }
    return result;
}

const QFont& toQt(const Font& font) {
    // Elements of an unordered_map stay put when it grows, so references handed out remain good.
    static std::unordered_map<std::uint64_t, QFont> fonts;
    Font plain = font;
    // Digits are spread in this code and not by Qt, so fonts that differ only in this share one
    // QFont.
    plain.hasMonospacedDigits = false;
    auto [place, isNew] = fonts.try_emplace(hashOf(plain));
    if (isNew) place->second = makeFont(plain);
    return place->second;
}

double lineHeight(const Font& font) {
    static std::unordered_map<std::uint64_t, double> heights;
    auto [place, isNew] = heights.try_emplace(hashOf(font));
    if (isNew) {
        // Leading is left out; room between lines comes from the request's lineSpacing.
        QFontMetricsF metrics(toQt(font));
        place->second = std::round(metrics.ascent() + metrics.descent());
    }
    return place->second;
}

} // namespace mac
