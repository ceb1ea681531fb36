#include "SystemSettings.h"

#include <sstream>

#include <Services/Process.h>
#include <Views/Views.h>

namespace mac {
namespace {

constexpr const char* loginItemsTool = "/usr/libexec/mac/login-items";

struct LoginItem {
    std::string label;
    bool isAllowed = false;
    bool operator==(const LoginItem&) const = default;
};

/// One a line: "on" or "off", then the label.
std::vector<LoginItem> loginItems() {
    std::vector<LoginItem> items;
    auto listed = runProgram(loginItemsTool, {});
    std::istringstream lines(listed ? listed->output : "");
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        LoginItem item;
        std::string state;
        if (words >> state >> item.label) {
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
    View body(Context& context) const {
        auto items = context.state(loginItems());
        auto row = [=](const LoginItem& item) {
            auto allow = [=, label = item.label](bool isOn) {
                runProgram(loginItemsTool, {isOn ? "allow" : "refuse", label});
                items = loginItems();
            };
            Binding<bool> isOn([isAllowed = item.isAllowed] { return isAllowed; }, allow);
            return HStack({Text(item.label), Spacer(), Toggle("Allow", isOn).toggleStyle(SwitchToggleStyle{})})
                .padding({.horizontal = 12, .vertical = 8});
        };
        View none = Text("No app has registered anything.").foreground(Color::secondary).padding(12);
        View list = VStack{{.spacing = 0}, items->empty() ? none : View(ForEach(items.get(), &LoginItem::label, row))};
        return headed(
            "Login Items", "Apps in this list may do work in the background.",
            list.frame({.maxWidth = infinity}).background(RoundedRectangle(9).fill(Color::primary.opacity(0.05))));
    }
};

} // namespace

View SystemSettingsView::body(Context&) const {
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
