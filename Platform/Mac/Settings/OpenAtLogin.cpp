/*
 * Shows the login items of the session as a settings section and lets the user add apps. The
 * shared file list holds the truth, and the view's state is a snapshot of it, read again after
 * adding and whenever the app becomes active.
 */
#include "OpenAtLogin.h"

#include "SwitchList.h"

#include <Files/Attributes.h>
#include <Files/Path.h>
#include <Services/OpenPanel.h>
#include <Services/SharedFileList.h>
#include <Views/Views.h>

namespace mac::settings {
namespace {

using Items = std::vector<SharedFileList::Item>;

std::optional<SharedFileList> list() { return SharedFileList::create(SharedFileList::Kind::sessionLoginItems); }

Items listed() {
    const auto apps = list();
    // A list that can't be opened or read is shown as an empty one.
    return apps ? apps->snapshot().value_or(Items()) : Items();
}

/// What the launcher installs, it also opens.
std::optional<PanelRefusal> refusal(const std::string& app) {
    // An empty answer lets the panel accept the app; otherwise it carries the texts that say why
    // not.
    if (extension(app) != "app") return PanelRefusal{"Please select an app.", "Only apps can open at login."};
    if (!fileExists(joined("/usr/libexec/mac/install", lastComponent(app)))) return {};
    return PanelRefusal{"“" + withoutExtension(lastComponent(app)) + "” opens with this Mac already.",
                        "In this list, it would open twice."};
}

/// The button may be drawn anew while the panel is open, and takes its state along.
void add(State<Items> items) {
    const auto chosen = OpenPanel::shared().choose({.folder = "/Applications", .prompt = "Open", .refusal = refusal});
    const auto apps = list();
    // The list is read anew for each app, so one that is there already isn't appended again.
    for (const std::string& app : chosen)
        if (apps && std::ranges::count(listed(), app, &SharedFileList::Item::path) == 0) (void)apps->append(app);
    items = listed();
}

View row(const SharedFileList::Item& item) {
    return HStack{
        {.spacing = 10}, fileIcon(item.path.value_or("")).frame(26, 26), Text(item.name).lineLimit(1), Spacer()}
        .padding({.horizontal = 12, .vertical = 7});
}

} // namespace

View OpenAtLogin::body(Context& context) const {
    const auto items = context.state(listed());
    const auto listedRow = [&](const SharedFileList::Item& item) {
        // Recognizes the first row by its address, so ForEach must pass the elements of `items`
        // themselves, not copies.
        return settingsRow(row(item), &item == &items->front());
    };
    View plus = Button(Symbol("plus").font(Font::system(11, Weight::bold)), [=] { add(items); })
                    .accessibilityLabel("Add")
                    .help("Add an app");
    View rows = VStack{{.spacing = 0},
                       ForEach(*items, &SharedFileList::Item::id, listedRow),
                       when(!items->empty(), [] { return View(Divider()); }),
                       HStack{{.spacing = 0}, plus, Spacer()}.padding({.horizontal = 10, .vertical = 7})};
    // Other programs may change the list while this one is in the background.
    return View(SettingsSection{"Open at Login", "These apps open when you log in.", rows}).onAppActive([=] {
        items = listed();
    });
}

} // namespace mac::settings
