/*
 * Builds a page with text, progress, free drawing, scrolling and a file preview. TextPage sets two
 * columns side by side, fills them from texts, progress and Board, and keeps only the path to
 * preview. Board holds the pointer's place and the marks in its own state: moving and clicking
 * change them, and its draw function paints what they hold.
 */
#include <ranges>

#include <CommonUI/Theme.h>

#include "GalleryPage.h"

namespace norvale {

namespace {

constexpr auto leading = HorizontalAlignment::leading;

View texts() {
    const char* sentence = "This text takes as many lines as it needs beside the symbol, which stays where it is.";
    // The width of 330 set at the end makes the sentence wrap and the long path lose its middle.
    // The two columns of times differ in monospacedDigits, which gives all digits one width, so
    // that the narrow ones in 11:11:11 line up with those of 20:48:36.
    return VStack{
        {.alignment = leading, .spacing = 14},
        Text::markdown("Words can be **bold**, *italic*, `code` or [a link](help:gallery)."),
        HStack{{.alignment = VerticalAlignment::top}, Symbol("info.circle"), Text(sentence)},
        Text("/Users/ann/Movies/Holiday at the lake/First cut, with music.mov")
            .lineLimit(1)
            .truncation(Truncation::middle),
        HStack{
            {.spacing = 20},
            VStack{{.alignment = leading, .spacing = 2}, Text("11:11:11 as it comes"), Text("20:48:36 as it comes")},
            VStack{{.alignment = leading, .spacing = 2}, Text("11:11:11 in line"), Text("20:48:36 in line")}
                .monospacedDigits(),
        },
    }
        .frame({.width = 330, .alignment = Alignment::leading});
}

View progress() {
    // The second bar gets no value, for work whose length isn't known.
    return HStack{
        {.spacing = 24},
        galleryExample("known", ProgressBar(0.42).frame({.width = 130})),
        galleryExample("unknown", ProgressBar().frame({.width = 130})),
        galleryExample("wheel", Spinner()),
    };
}

/// Draws by itself, follows the pointer and answers clicks.
struct Board {
    View body(Context& context) const {
        // Empty while there is no pointer position to show.
        auto pointer = context.state(std::optional<Point>());
        auto marks = context.state(std::vector<Point>{{60, 60}, {130, 100}, {210, 50}});
        // The ellipse is given by its box, so the centre is moved back by the radius: a mark at
        // 60, 60 with radius 5 gives a box at 55, 55 that is 10 wide and high.
        auto circle = [](Point at, double radius) {
            return ShapePath::ellipse({at.x - radius, at.y - radius, 2 * radius, 2 * radius});
        };
        // The tint is read from the context here, in body, and kept in the closure for later
        // drawing. The line is painted first, so the dots lie on top of it, and the pointer's ring
        // comes last.
        auto draw = [=, tint = context[env::tint]](Canvas& canvas, Size) {
            canvas.stroke(ShapePath::polyline(marks), tint, {.width = 2, .join = StrokeStyle::Join::round});
            for (Point mark : marks.get())
                canvas.fill(circle(mark, 5), tint);
            // The first star reaches the optional in the state and the second its point, which is
            // why the check must come before.
            if (pointer.get()) canvas.stroke(circle(**pointer, 12), tint.opacity(0.5), {.width = 2});
        };
        return Drawing(draw)
            .frame(330, 150)
            .background(RoundedRectangle(12).fill(Theme::surface))
            .onPointerMove([=](std::optional<Point> at) { pointer = at; })
            .onTapAt([=](const PointerEvent& event) {
                // The state is changed by assigning a whole new list. The click goes at the end,
                // so the line runs on from the last mark to it.
                auto now = marks.get();
                now.push_back(event.location);
                marks = now;
            })
            .help("Click to go on with the line");
    }
};

struct TextPage {
    View body(Context& context) const {
        // Empty at first, so nothing is previewed until the button puts a path here.
        auto shown = context.state(std::optional<std::string>());
        View lines = VStack{{.alignment = leading, .spacing = 6},
                            ForEach(std::views::iota(1, 30), std::identity{},
                                    [](int number) { return Text("Line " + std::to_string(number)); })};
        return HStack{
            {.alignment = VerticalAlignment::top, .spacing = 70},
            VStack{
                {.alignment = leading, .spacing = 34},
                gallerySection("Text", texts()),
                gallerySection("Progress", progress()),
            },
            VStack{
                {.alignment = leading, .spacing = 34},
                gallerySection("Free drawing", Board{}),
                gallerySection(
                    "Scrolling",
                    ScrollArea(lines.frame({.maxWidth = infinity, .alignment = Alignment::leading})).frame(330, 110)),
                gallerySection("Preview", Button("Quick Look", [=] { shown = "/etc/hosts"; })),
            },
        }
            .foreground(Theme::textPrimary)
            .filePreview(shown);
    }
};

const GalleryPage page{"Text and drawing", [] { return View(TextPage{}); }};

} // namespace

} // namespace norvale
