/*
 * Offers the sizes of the shared setting as a menu and names the current one in its title. A
 * choice isn't written to the setting here but handed to the section's closure.
 */
#include "MinimumSizeMenu.h"

#include <Text/Localized.h>

#include "ByteText.h"
#include "ModuleMenu.h"

namespace norvale {

View MinimumSizeMenu::body(Context&) const {
    // The list is put together when the menu asks for it, from the sizes as they are then. The
    // setting is held by reference and must outlive the menu, while the closure is copied.
    const auto items = [&shared = size, choose = choose] {
        std::vector<MenuItem> items;
        for (const std::int64_t bytes : shared.choices())
            items.push_back(
                ModuleMenuChoice{ByteText::string(bytes), bytes == shared.bytes(), [choose, bytes] { choose(bytes); }});
        return items;
    };
    return View(ModuleMenu{localized("Larger than %@", ByteText::string(size.bytes())), "", items}).help(help);
}

} // namespace norvale
