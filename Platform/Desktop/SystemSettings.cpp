/*
 * Shows a settings pane chosen by words in the address. The login items pane runs a command line
 * tool on a worker, parses its text into a list and keeps that as view state. A switch runs the
 * tool again and then reloads the list, so what is shown comes from the tool and not from the
 * click.
 */
#include "SystemSettings.h"

#include <sstream>

#include <Services/Process.h>
#include <Tasks/Task.h>
#include <Views/Views.h>

namespace mac {
namespace {

constexpr const char* loginItemsTool = "/usr/libexec/mac/login-items";

struct LoginItem {
    std::string label, name;
    bool isAllowed = false;
    bool operator==(const LoginItem&) const = default;
};

/// One a line: "on" or "off", the label and, after a tab, perhaps the name.
std::vector<LoginItem> listedLoginItems() {
    std::vector<LoginItem> items;
    auto listed = runProgram(loginItemsTool, {});
    // A tool that fails to run gives empty text and so an empty list.
    std::istringstream lines(listed ? listed->output : "");
    for (std::string line; std::getline(lines, line);) {
        // For "on a.b", a tab and "Mail", the tab is at 6, the words are "on a.b" and the name
        // starts at 7. Without a tab both limits fall on the line's end and the name is empty.
        const size_t tab = std::min(line.find('\t'), line.size());
        std::istringstream words(line.substr(0, tab));
        LoginItem item{.name = line.substr(std::min(tab + 1, line.size()))};
        std::string state;
        // Lines with fewer than two words before the tab are skipped.
        if (words >> state >> item.label) {
            // Any word but "on" counts as not allowed.
            item.isAllowed = state == "on";
            items.push_back(item);
        }
    }
    return items;
}

View headed(const std::string& title, const std::string& explanation, View content) {
    return VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 12},
        Text(title).font(Font::system(17, Weight::bold)),
        Text(explanation).foreground(Color::secondary),
        content,
        Spacer(),
    }
        .frame({.maxWidth = infinity, .alignment = Alignment::leading})
        .padding(22);
}

struct LoginItemsPane {
    using Items = std::optional<std::vector<LoginItem>>;

    /// Asks the system when the pane comes up and after each change.
    static Task<> load(State<Items> items) {
        auto listed = co_await onWorker(listedLoginItems);
        items = std::move(listed);
    }
    static Task<> allow(State<Items> items, std::string label, bool isOn) {
        // The lambda may refer to `label` and `isOn`, as the coroutine's frame keeps them while it
        // waits. The tool's result is not looked at; the reload shows what came of it.
        co_await onWorker([&] { return runProgram(loginItemsTool, {isOn ? "allow" : "refuse", label}); });
        co_await load(items);
    }

    View body(Context& context) const {
        auto items = context.state(Items());
        auto row = [=](const LoginItem& item) {
            // Reads the value from the last load, so the binding changes only when a reload builds
            // the row anew.
            Binding<bool> isOn([isAllowed = item.isAllowed] { return isAllowed; },
                               [=, label = item.label](bool isOn) { start(allow(items, label, isOn)); });
            View words = VStack{{.alignment = HorizontalAlignment::leading, .spacing = 2},
                                Text(item.name.empty() ? item.label : item.name),
                                when(!item.name.empty() && item.name != item.label, [&] {
                                    return Text(item.label).font(Font::caption).foreground(Color::secondary);
                                })};
            return HStack({words, Spacer(), Toggle("Allow", isOn).toggleStyle(SwitchToggleStyle{})})
                .padding({.horizontal = 12, .vertical = 6});
        };
        // Stays empty until the first load ends, which keeps "not yet known" apart from "nothing
        // listed".
        View list;
        if (items->has_value())
            list = (*items)->empty()
                       ? View(Text("Nothing works in the background.").foreground(Color::secondary).padding(12))
                       : View(ForEach(**items, &LoginItem::label, row));
        return headed("Login Items", "Apps in this list may do work in the background.",
                      ScrollArea(VStack{{.spacing = 0}, list}
                                     .frame({.maxWidth = infinity})
                                     .background(RoundedRectangle(9).fill(Color::primary.opacity(0.05)))))
            .task([items] { return load(items); });
    }
};

} // namespace

View SystemSettingsView::body(Context&) const {
    // Looks for the word anywhere in the address, and the first match wins.
    if (url.contains("LoginItems")) return LoginItemsPane{};
    if (url.contains("Privacy_AllFiles"))
        return headed("Full Disk Access",
                      "This is where an app gets the permission to read all files, such as Mail, Messages and the "
                      "data of other apps. On this Mac nothing has to be switched on: apps read what their user may "
                      "read.",
                      {});
    return headed("System Settings", url, {});
}

} // namespace mac
