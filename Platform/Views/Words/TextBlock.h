#pragma once

#include <memory>
#include <string>
#include <vector>

#include <QGlyphRun>
#include <QString>

#include "Color.h"
#include "Font.h"
#include "Geometry.h"
#include "Text.h"

class QFont;
class QPainter;

namespace mac {

struct TextRequest {
    std::vector<TextRun> runs;
    Font font;
    double width = infinity;
    /// 0 for no limit.
    int lineLimit = 0;
    Truncation truncation = Truncation::tail;
    HorizontalAlignment alignment = HorizontalAlignment::leading;
    double lineSpacing = 0;
    /// Remembers where every letter stands.
    bool isSelectable = false;
};

/// A text with its lines broken and its glyphs placed. Made once for equal requests and shared.
class TextBlock {
public:
    static std::shared_ptr<const TextBlock> make(const TextRequest& request);

    Size size;
    double firstBaseline = 0, lastBaseline = 0;
    int lineCount = 0;
    /// Whether some of the text is missing.
    bool isCut = false;
    std::uint64_t hash = 0;

    struct Piece {
        QGlyphRun glyphs;
        std::optional<Color> color;
        Rect line;
        std::string link;
    };
    std::vector<Piece> pieces;

    const std::string* linkAt(Point point) const;

    /// The text as shown, and the edges of its letters by line; for selectable texts only.
    struct Line {
        Rect area;
        int start = 0;
        std::vector<double> edges;
    };
    QString text;
    std::vector<Line> lines;

    /// The place between two letters that is nearest.
    int placeAt(Point point) const;
    /// The areas between two places.
    std::vector<Rect> areas(int from, int to) const;
};

/// The system font as Qt knows it.
const QFont& toQt(const Font& font);
double lineHeight(const Font& font);

} // namespace mac
