#include <benchmark/benchmark.h>

#include <QImage>
#include <QPainter>

#include <Views/Screen.h>
#include <Views/Table.h>
#include <Views/ViewTree.h>
#include <Views/Views.h>
#include <Views/WindowPicture.h>

using namespace mac;

namespace {

constexpr Size window{1180, 720};

struct Card {
    int number;

    View body(Context& context) const {
        auto isHovered = context.state(false);
        LinearGradient vivid{{Color(0x35E39A), Color(0x18C7C9)}, UnitPoint::topLeading, UnitPoint::bottomTrailing};
        View icon = Symbol("trash")
                        .font(Font::system(18, Weight::semibold))
                        .frame(32, 32)
                        .background(RoundedRectangle(10).fill(vivid));
        View badge = Text("Review")
                         .font(Font::system(11, Weight::medium))
                         .padding({.horizontal = 8})
                         .frame({.height = 18})
                         .background(Capsule().fill(Color(0xFFF0D1, 0x352A0E)));
        View titles = VStack({.alignment = HorizontalAlignment::leading, .spacing = 2},
                             {Text("Caches " + std::to_string(number)).font(Font::headline),
                              Text("12.4 GB in 1,111 files").monospacedDigits()});
        View pill = Text("Clean")
                        .font(Font::system(13, Weight::semibold))
                        .padding({.horizontal = 16})
                        .frame({.height = 28})
                        .background(Capsule().fill(vivid).shadow(Color(0x18C7C9).opacity(0.5), 12, 0, 8));
        return VStack({.alignment = HorizontalAlignment::leading, .spacing = 10},
                      {HStack({icon, titles, Spacer(), badge}),
                       Text("Files that apps make again by themselves when they need them. Removing them is safe."),
                       Text("/Users/anna/Library/Caches/com.example.application/a/rather/long/path/to.cache")
                           .lineLimit(1)
                           .truncation(Truncation::middle),
                       HStack({pill, Button("Show", [] {})})})
            .padding(16)
            .frame({.maxWidth = infinity, .maxHeight = infinity, .alignment = Alignment::topLeading})
            .background(glass(RoundedRectangle(14)))
            .background(shadowAround(14, Color::black.opacity(0.08), 14, 0, 10))
            .overlay(RoundedRectangle(14).strokeBorder(isHovered ? Color::blue : Color::white.opacity(0.3)))
            .onHover([=](bool isInside) { isHovered = isInside; });
    }
};

/// Twelve cards fill the window.
struct Cards {
    View body(Context&) const {
        std::vector<View> rows;
        for (int row = 0; row < 4; ++row)
            rows.push_back(HStack({.spacing = 16}, {Card{row * 3}, Card{row * 3 + 1}, Card{row * 3 + 2}}));
        return VStack({.spacing = 16}, rows).padding(20);
    }
};

void describeAndLayOut(benchmark::State& state) {
    Screen screen(Cards{}, window);
    for (auto _ : state) {
        screen.tree().invalidate();
        screen.tree().update();
    }
}

void redrawOneCard(benchmark::State& state) {
    Screen screen(Cards{}, window);
    for (auto _ : state) {
        screen.tree().pointerMoved({100, 100});
        screen.tree().update();
        screen.tree().pointerMoved({600, 100});
        screen.tree().update();
    }
}

void paint(const Screen& screen, QImage& image) {
    paintInOneThread([&] {
        QPainter painter(&image);
        painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
        painter.scale(2, 2);
        screen.tree().paint(painter);
    });
}

void paintAtScale2(benchmark::State& state) {
    Screen screen(Cards{}, window);
    QImage image(int(window.width) * 2, int(window.height) * 2, QImage::Format_ARGB32_Premultiplied);
    for (auto _ : state)
        paint(screen, image);
}

struct File {
    std::string path;
    int size;
};

View fileTable() {
    static const Observed<std::vector<File>> files = [] {
        std::vector<File> made;
        for (int i = 0; i < 100'000; ++i)
            made.push_back({"/Users/anna/Movies/holiday " + std::to_string(i) + ".mov", i});
        return made;
    }();
    return Table<File, std::string>(files, &File::path)
        .column({.title = "Name", .idealWidth = 600}, [](const File& file) { return Text(file.path).lineLimit(1); })
        .column({.title = "Size"}, [](const File& file) { return Text(std::to_string(file.size)).monospacedDigits(); });
}

void openTableOf100000Rows(benchmark::State& state) {
    fileTable();
    for (auto _ : state)
        Screen screen(fileTable(), window);
}

void scrollTableOf100000Rows(benchmark::State& state) {
    Screen screen(fileTable(), window);
    QImage image(int(window.width) * 2, int(window.height) * 2, QImage::Format_ARGB32_Premultiplied);
    for (auto _ : state) {
        screen.tree().scrolled({300, 300}, {0, 37});
        screen.tree().update();
        paint(screen, image);
    }
}

} // namespace

BENCHMARK(describeAndLayOut)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK(redrawOneCard)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK(paintAtScale2)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK(openTableOf100000Rows)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK(scrollTableOf100000Rows)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK_MAIN();
