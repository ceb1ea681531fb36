/*
 * Shows the segmented control, menus, search fields and toggles, working on state kept by the
 * context. Samples that share a state move together: a choice in either enabled menu also changes
 * the segments, and switching one toggle switches the others.
 */
#include <CommonUI/ModuleMenu.h>
#include <CommonUI/ModuleSearchField.h>
#include <CommonUI/ModuleSegmentedControl.h>

#include "GalleryPage.h"

namespace norvale {

namespace {

struct ControlsPage {
    View body(Context& context) const {
        auto order = context.state(std::string("size"));
        auto isOn = context.state(true);
        auto empty = context.state(std::string());
        auto typed = context.state(std::string("holiday"));
        ModuleSegmentedControl<std::string> segments{order,
                                                     {{"size", "Size"}, {"name", "Name"}, {"date", "Last Opened"}}};
        // Reads `order` when the items are made, so the check mark follows the current choice. The
        // values must equal the keys of the segments, such as "date" for Last Opened, or no
        // segment would match.
        MenuItems orders = [=] {
            auto choice = [=](const char* title, const char* value) {
                // Captures by copy, because the action runs after `choice` has returned; `value`
                // points to a string literal, which outlives it.
                return ModuleMenuChoice{title, order.get() == value, [=] { order.set(value); }};
            };
            return std::vector<MenuItem>{choice("Size", "size"), choice("Name", "name"), MenuItem::separator(),
                                         choice("Last Opened", "date")};
        };
        ModuleMenu menu{"Sort By", "", orders};
        return VStack{
            {.alignment = HorizontalAlignment::leading, .spacing = 34},
            gallerySection("Segments", segments),
            gallerySection(
                "Menus",
                HStack{{.spacing = 16}, menu, ModuleMenu{"Choose Folder", "folder", orders}, View(menu).disabled()}),
            gallerySection(
                "Search",
                HStack{{.spacing = 16}, ModuleSearchField{empty, "Search"}, ModuleSearchField{typed, "Search"}}),
            gallerySection("Toggles", HStack{{.spacing = 24},
                                             Toggle("Include hidden files", isOn),
                                             Toggle("Mixed", isOn, true),
                                             View(Toggle("Disabled", isOn)).disabled()}),
        };
    }
};

const GalleryPage page{"Controls", [] { return View(ControlsPage{}); }};

} // namespace

} // namespace norvale
