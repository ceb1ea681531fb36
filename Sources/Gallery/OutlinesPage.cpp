#include <Text/Bytes.h>
#include <Views/List.h>
#include <Views/Outline.h>

#include "GalleryPage.h"

namespace norvale {
namespace {

struct Folder {
    std::string name;
    std::int64_t bytes = 0;
    std::vector<Folder> inside = {};
};
using Folders = std::shared_ptr<const std::vector<Folder>>;

struct ListExample {
    View body(Context& context) const {
        auto selection = context.state(std::optional<std::string>("Videos"));
        auto row = [](const std::string& name) {
            return HStack{{.spacing = 8},
                          Symbol(name == "Videos" ? "film" : "photo"),
                          Text(name),
                          Spacer(),
                          Text("1.2 GB").foreground(Color::secondary).monospacedDigits()}
                .frame({.height = 26});
        };
        auto header = [](const char* title) {
            return Text(title)
                .font(Font::system(11, Weight::semibold))
                .foreground(Color::secondary)
                .frame({.height = 26});
        };
        return List<std::string>(selection)
            .row("All Files", row("All Files"))
            .header(header("Kind"))
            .rows(std::vector<std::string>{"Videos", "Pictures", "Audio"}, std::identity{}, row)
            .header(header("Last Used"))
            .rows(std::vector<std::string>{"Within a Week", "Over a Year"}, std::identity{}, row);
    }
};

struct OutlineExample {
    View body(Context& context) const {
        auto open = context.state(std::set<std::string>{"Library", "Caches"});
        auto selection = context.state(std::set<std::string>{"Logs"});
        Folders top = std::make_shared<const std::vector<Folder>>(std::vector<Folder>{
            {"Library", 9'000'000'000, {{"Caches", 7'000'000'000, {{"Browser", 1'000'000}}}, {"Logs", 20'000'000}}},
            {"Movies", 4'000'000'000, {{"Film.mov", 4'000'000'000}}},
            {"notes.txt", 4'000}});
        auto inside = [](const Folder& folder) -> Folders {
            return folder.inside.empty() ? nullptr : std::make_shared<const std::vector<Folder>>(folder.inside);
        };
        return Outline<Folder, std::string>(top, &Folder::name, inside, open, selection)
            .column({.title = "Name", .idealWidth = 260},
                    [](const Folder& folder) { return Text(folder.name).lineLimit(1); })
            .column({.title = "Size", .width = 90, .alignment = HorizontalAlignment::trailing},
                    [](const Folder& folder) { return Text(mac::byteCount(folder.bytes)).monospacedDigits(); });
    }
};

struct OutlinesPage {
    View body(Context&) const {
        return HStack{{.spacing = 24},
                      View(ListExample{}).frame({.width = 270, .height = 480}),
                      View(OutlineExample{}).frame({.maxWidth = 600, .maxHeight = 480})}
            .padding(32);
    }
};

const GalleryPage page{"Lists and outlines", [] { return View(OutlinesPage{}); }};

} // namespace
} // namespace norvale
