#include <CommonUI/ModuleSegmentedControl.h>

#include "GalleryPage.h"

namespace norvale {

namespace {

struct ControlsPage {
    View body(Context& context) const {
        auto order = context.state(std::string("size"));
        auto isOn = context.state(true);
        ModuleSegmentedControl<std::string> control{order,
                                                    {{"size", "Size"}, {"name", "Name"}, {"date", "Last Opened"}}};
        return VStack{
            {.alignment = HorizontalAlignment::leading, .spacing = 30},
            gallerySection("Segments", control),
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
