/*
 * Lists switches that an outside command reports, and runs that command again to turn one. A turn
 * is shown at once, then queued; a single task works through the queue on a worker and finally
 * loads the list anew, so the command has the last word on what is on. The list and the queue
 * belong to the view's context, and the rows, loads and turns of one SwitchList share them.
 */
#include "SwitchList.h"

#include <algorithm>
#include <deque>
#include <sstream>

#include <Files/Attributes.h>
#include <Services/Process.h>
#include <Tasks/Task.h>
#include <Text/Compare.h>
#include <Views/Views.h>

namespace mac::settings {
namespace {

struct Switch {
    std::string id, name;
    bool isOn = false;

    // A switch without a name goes by its id, in the row as well as in the sorting.
    const std::string& title() const { return name.empty() ? id : name; }
    bool operator==(const Switch&) const = default;
};

/// Nothing before the first answer.
using Switches = State<std::optional<std::vector<Switch>>>;

/// What is still to be done: a switch may be turned back before it has worked. Ids, and whether they are to be on.
using Turns = std::deque<std::pair<std::string, bool>>;

// Appends the further arguments to the command, whose first word is the program, so the command
// must not be empty. A program that can't be run gives empty text, which reads as a list without
// switches.
std::string run(std::vector<std::string> command, const std::vector<std::string>& more) {
    command.insert(command.end(), more.begin(), more.end());
    const auto result = runProgram(command.front(), {command.begin() + 1, command.end()});
    return result ? result->output : "";
}

std::vector<Switch> listed(const std::vector<std::string>& command) {
    std::vector<Switch> switches;
    std::istringstream lines(run(command, {}));
    // Reads the state up to the blank, then the rest of the line, so names may contain blanks. Any
    // state but "on" counts as off.
    for (std::string state, words; lines >> state && std::getline(lines >> std::ws, words);) {
        // "on com.example.a\tMy App" gives the id "com.example.a" and the name "My App". Without a
        // tab, both cuts are held to the length of the text, which leaves the name empty instead
        // of letting substr throw.
        const std::size_t tab = std::min(words.find('\t'), words.size());
        switches.push_back({words.substr(0, tab), words.substr(std::min(tab + 1, words.size())), state == "on"});
    }
    sortLikeFinder(switches, &Switch::title);
    return switches;
}

// Takes its arguments by value, since they must outlast the wait for the worker, which sees the
// command by reference.
Task<> load(Switches switches, std::vector<std::string> command) {
    switches = co_await onWorker([&] { return listed(command); });
}

/// Whether it all worked shows in the new list.
Task<> work(Switches switches, std::vector<std::string> command, std::shared_ptr<Turns> turns) {
    // A turn leaves the queue only after its command has ended. So the queue is not empty while
    // one runs, and SwitchList::body can tell from that whether to start another task.
    for (; !turns->empty(); turns->pop_front()) {
        const auto [id, isOn] = turns->front();
        co_await onWorker([&] { return run(command, {isOn ? "allow" : "refuse", id}); });
    }
    co_await load(switches, std::move(command));
}

// Changes a copy and assigns it whole. The list must have been loaded and must hold the id,
// because the search result is used unchecked.
void showTurned(Switches switches, const std::string& id, bool isOn) {
    std::vector<Switch> all = **switches;
    std::ranges::find(all, id, &Switch::id)->isOn = isOn;
    switches = std::move(all);
}

/// What belongs to an app has the app's name.
View icon(const Switch& shown) {
    const std::string app = "/Applications/" + shown.name + ".app";
    return (folderExists(app) ? fileIcon(app) : executableIcon()).frame(26, 26);
}

struct SwitchRow {
    Switch shown;
    bool isProgram;
    std::function<void(bool)> turn;

    View body(Context&) const {
        // The id would only repeat a title that was taken from it, and a path is not shown as a
        // second line.
        const bool showsID = isProgram && shown.title() != shown.id && !shown.id.starts_with('/');
        View names = VStack{{.alignment = HorizontalAlignment::leading, .spacing = 1},
                            Text(shown.title()).lineLimit(1),
                            when(showsID, [&] {
                                return Text(shown.id).font(Font::caption).foreground(Color::secondary).lineLimit(1);
                            })};
        // The toggle reads the value that the row was built with and keeps none itself: a click
        // calls turn, which changes the list that the rows are made from.
        View turned = View(Toggle("", Binding<bool>([isOn = shown.isOn] { return isOn; }, turn)))
                          .toggleStyle(SwitchToggleStyle{})
                          .accessibility({.label = "Allow", .hint = shown.title()});
        return HStack{{.spacing = 10}, when(isProgram, [&] { return icon(shown); }), names, Spacer(), turned}.padding(
            {.horizontal = 12, .vertical = 7});
    }
};

} // namespace

View SettingsSection::body(Context&) const {
    constexpr Color box{RGBA{0, 0, 0, 0.035f}, RGBA{1, 1, 1, 0.05f}}, edge{RGBA{0, 0, 0, 0.07f}, RGBA{1, 1, 1, 0.08f}};
    // Without rows there is no box, as on the Spotlight page or while a SwitchList waits for its
    // first answer.
    View boxed = rows.isNothing()
                     ? View()
                     : rows.frame({.maxWidth = infinity})
                           .background(RoundedRectangle(9).fill(box).overlay(RoundedRectangle(9).strokeBorder(edge)));
    return VStack{{.alignment = HorizontalAlignment::leading, .spacing = 4},
                  Text(title).font(Font::headline),
                  Text(explanation).font(Font::subheadline).foreground(Color::secondary),
                  boxed.padding({.top = 8})};
}

View settingsRow(View content, bool isFirst) {
    // The line starts where the names do in rows with icons: 12 of padding, 26 of icon and 10 of
    // spacing make 48.
    return VStack{{.spacing = 0},
                  when(!isFirst, [] { return View(Divider()).padding({.leading = 48, .trailing = 12}); }),
                  std::move(content)};
}

View SwitchList::body(Context& context) const {
    const auto switches = context.state(std::optional<std::vector<Switch>>());
    const auto turns = context.remember<Turns>();
    const auto reload = [switches, command = command] { return load(switches, command); };
    const auto row = [&](const Switch& shown) {
        // Copies what it needs, as it is called long after body has returned.
        const auto turnThis = [switches, turns, command = command, id = shown.id](bool isOn) {
            showTurned(switches, id, isOn);
            turns->emplace_back(id, isOn);
            // A size of 1 means that the queue was empty, so no task is at work. Turned on and
            // quickly off again, a switch has two entries, and the task started for the first one
            // runs both in order.
            if (turns->size() == 1) start(work(switches, command, turns));
        };
        return settingsRow(SwitchRow{shown, listsPrograms, turnThis}, &shown == &switches->value().front());
    };
    View rows;
    // No answer yet leaves the rows out, while an empty answer says so in words.
    if (switches->has_value())
        rows = (*switches)->empty() ? View(Text("Nothing to turn on or off").foreground(Color::secondary).padding(12))
                                    : View(VStack({.spacing = 0}, {ForEach(**switches, &Switch::id, row)}));
    return View(SettingsSection{title, explanation, rows}).task(reload).onAppActive([=] { start(reload()); });
}

} // namespace mac::settings
