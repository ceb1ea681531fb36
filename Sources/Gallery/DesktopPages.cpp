/*
 * Builds three gallery pages of desktop controls: fields with menus and sliders, split panes with
 * placeholders, and sheets with dialogs. The three constants at the end add the pages to the
 * gallery while the program starts, and each hands over a function that makes the page's view when
 * asked. Inside a page, body takes its state from the context, and the closures it gives to
 * buttons and menus hold copies of those state handles. Pressing a control changes a state, and
 * the views that were given the same state follow.
 */
#include <CommonUI/ModuleDialogs.h>
#include <CommonUI/ModuleSheet.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/Theme.h>
#include <CommonUI/ThemeFont.h>

#include "GalleryPage.h"

namespace norvale {

namespace {

// The sort choices are tied to the caller's order, so the submenu reads and changes the same value
// as the caller's other controls. The other entries do nothing when chosen.
std::vector<MenuItem> menuItems(const State<std::string>& order) {
    return {
        {.title = "Show in Finder", .action = [] {}, .symbol = "folder"},
        {.title = "Copy Path", .action = [] {}, .shortcut = KeyChord('c', {.command = true})},
        {.title = "Put Back", .action = [] {}, .isEnabled = false},
        MenuItem::separator(),
        MenuItem::submenu("Sort By", {MenuItem::choices<std::string>(order, {{"size", "Size"}, {"name", "Name"}})})};
}

struct FieldsPage {
    View body(Context& context) const {
        // The first field and the disabled one share this text, so what is typed into the one
        // shows in the other.
        auto text = context.state(std::string("Holiday"));
        auto nothing = context.state(std::string());
        // All three sliders share this level, though only the first is given a step.
        auto level = context.state(1.0);
        auto order = context.state(std::string("size"));
        // A function and not a finished list: the menu and the context menu both get it, and each
        // call builds the entries anew around the same order.
        auto items = [=] { return menuItems(order); };
        View fields = HStack{
            {.spacing = 24},
            galleryExample("text", BorderedTextField("Name", text).frame({.width = 200})),
            galleryExample("empty", BorderedTextField("Name", nothing).frame({.width = 200})),
            galleryExample("disabled", BorderedTextField("Name", text).frame({.width = 200}).disabled()),
        };
        // The keys here, in menuItems and in the first value of order have to agree. Order starts
        // as "size", so "Size" is the choice at first.
        View menus = HStack{
            {.spacing = 24},
            galleryExample("menu", Menu("Actions", items)),
            galleryExample("picker", picker<std::string>(order, {{"size", "Size"}, {"name", "Name"}})),
            galleryExample("context menu", Text("Press the other button here").contextMenu(items)),
        };
        View sliders = HStack{
            {.spacing = 24},
            galleryExample("steps", Slider(level, {.maximum = 3, .step = 1}).frame({.width = 200})),
            galleryExample("smooth", Slider(level, {.maximum = 3}).frame({.width = 200})),
            galleryExample("disabled", Slider(level, {.maximum = 3}).frame({.width = 200}).disabled()),
        };
        return VStack{
            {.alignment = HorizontalAlignment::leading, .spacing = 30},
            gallerySection("Text fields", fields),
            gallerySection("Menus", menus),
            gallerySection("Sliders", sliders),
            gallerySection("Text to select", Text("com.example.helper").textSelectable().font(ThemeFont::mono)),
        };
    }
};

struct PanesPage {
    View body(Context& context) const {
        // Hide sets this, and "Choose Folder…" in the other pane clears it again, as the Hide
        // button is itself inside the sidebar that collapses.
        auto isCollapsed = context.state(false);
        View sidebar = VStack({Text("Fixed"), Button("Hide", [=] { isCollapsed = true; })});
        View noFiles = ContentUnavailable("No Big Files", "doc.badge.ellipsis", "Nothing here is larger than 50 MB.",
                                          Button("Choose Folder…", [=] { isCollapsed = false; }));
        View right = SplitView({.axis = Axis::vertical},
                               {{.content = noFiles, .minimum = 160}, {ContentUnavailable::search("Holiday"), 160}});
        // Equal minimum and maximum fix the sidebar at 200, while the right side has only a
        // minimum and may take the rest.
        return SplitView({}, {{.content = sidebar, .minimum = 200, .maximum = 200, .isCollapsed = isCollapsed},
                              {.content = right, .minimum = 480}})
            .background(RoundedRectangle(14).fill(Theme::surface));
    }
};

struct SheetPage {
    View body(Context& context) const {
        // Up when the page opens, as a picture can't press anything.
        auto isAsking = context.state("asking", true), showsSheet = context.state("sheet", false);
        // Empty means that no notice is up. The Tell button fills it with a copy of problem.
        auto notice = context.state(std::optional<ModuleNoticeText>());
        ModuleNoticeText problem{"2 items were left", "They are in use.", {{"Mail", "1.2 GB"}, {"Notes", "48 MB"}}};
        // ModuleSheet gets this function and not a finished view. Done closes the sheet by
        // clearing the state that the Show Sheet button sets.
        auto sheet = [=] {
            return VStack{
                {.spacing = 20},
                Text("Any view can be a sheet").font(ThemeFont::title2).foreground(Theme::textPrimary),
                vividDefaultButton("Done", [=] { showsSheet = false; }),
            }
                .padding(32);
        };
        ConfirmationTexts question{"Clean 12 items?", "They take up 4.2 GB and are moved to the Trash.", "Clean"};
        // The row of buttons takes the full height and stays at its top. The confirmation, the
        // notice and the sheet hang on the whole row, each with a state of its own, and confirming
        // runs an empty action.
        return HStack{
            {.spacing = 12},
            Button("Ask", [=] { isAsking = true; }),
            Button("Tell", [=] { notice = problem; }),
            Button("Show Sheet", [=] { showsSheet = true; }),
        }
            .buttonStyle(PillButtonStyle{})
            .frame({.maxHeight = infinity, .alignment = Alignment::top})
            .modifier(ModuleConfirmation{isAsking, question, "sparkles", [] {}})
            .modifier(ModuleNotice{notice, "exclamationmark.triangle", "OK"})
            .modifier(ModuleSheet{showsSheet, sheet});
    }
};

// The gallery keeps the addresses of these objects, so they must live as long as the program.
// Their titles decide where the pages stand in the list, not the order here.
const GalleryPage fields{"Fields and menus", [] { return View(FieldsPage{}); }};
const GalleryPage panes{"Panes and placeholders", [] { return View(PanesPage{}); }};
const GalleryPage sheet{"Sheets", [] { return View(SheetPage{}); }};

} // namespace

} // namespace norvale
