/*
 * Runs the open and save panels as modal windows around a `FileBrowser` and returns what the user
 * chose. Each `choose` keeps browser, result and modal as locals; the views refer to them, and a
 * confirm callback fills the result and ends the modal, while cancelling ends it with the result
 * empty. Checks that can turn a choice down run before that, so the panel stays open after a
 * refusal. Both panels share the last folder and the footer.
 */
#include "FilePanels.h"

#include <Data/Utf8.h>
#include <Files/Attributes.h>
#include <Files/ChosenFiles.h>
#include <Files/Covers.h>
#include <Files/Path.h>
#include <Services/SandboxAccess.h>
#include <Services/Users.h>
#include <Text/Compare.h>
#include <Views/Views.h>

#include "Alert.h"
#include "FileBrowser.h"
#include "Modal.h"

namespace mac {
namespace {

constexpr Size panelSize{800, 470};

/// Where the panels were last, while the program runs.
std::string& lastFolder() {
    static std::string folder;
    return folder;
}

// Takes the first that is given and exists: the wanted folder, the last one, Documents, and
// failing these the home folder. An empty name is skipped, which is how the save panel asks for no
// special place.
std::string startFolder(const std::string& wanted) {
    for (const std::string& folder : {wanted, lastFolder(), homeFolder() + "/Documents"})
        if (!folder.empty() && folderExists(uncovered(folder))) return folder;
    return homeFolder();
}

/// A program in a sandbox may use what the user chose, under the path that it really has.
void openChosen(std::vector<std::string>& paths) {
    // Without covers the shown paths are already the real ones and stay untouched.
    if (!hasCovers()) return;
    for (auto& path : paths) {
        path = realCoveredPath(path);
        (void)openToProgram(path); // the service logs what it refuses
    }
}

View footer(View leading, const std::string& prompt, bool canConfirm, std::function<void()> cancel,
            std::function<void()> confirm) {
    // The click and the Return key both pass through this check, so neither confirms while the
    // button is disabled.
    auto sure = [confirm, canConfirm] {
        if (canConfirm) confirm();
    };
    return HStack{
        {.spacing = 10},
        leading,
        Spacer(),
        Button("Cancel", cancel, ButtonRole::cancel).keyboardShortcut(Key::escape, cancel),
        Button(prompt, sure)
            .buttonStyle(BorderedButtonStyle{.isProminent = true})
            .disabled(!canConfirm)
            .keyboardShortcut(Key::returnKey, sure),
    }
        .padding({.horizontal = 16, .vertical = 12});
}

/// Asks for a name and makes the folder.
struct NewFolderButton {
    FileBrowser& browser;

    View body(Context& context) const {
        auto isAsking = context.state(false);
        auto hasKeyboard = context.state("keyboard", true);
        auto name = context.state(std::string("untitled folder"));
        auto* shown = &browser;
        // The sheet is taken down before the folder is tried, so the alert about a failure doesn't
        // compete with it. On success `createFolder` has already moved the browser into the new
        // folder.
        auto create = [=] {
            isAsking = false;
            if (!shown->createFolder(name))
                runAlert({.title = "The folder “" + name.get() + "” couldn’t be created.",
                          .message = "Choose another name, or another place."});
        };
        auto sheet = [=] {
            auto cancel = [=] { isAsking = false; };
            return VStack{
                {.alignment = HorizontalAlignment::leading, .spacing = 12},
                Text("New Folder").font(Font::headline),
                BorderedTextField("Name", name, {.isFocused = hasKeyboard, .submit = create}),
                HStack{
                    {.spacing = 10},
                    Spacer(),
                    Button("Cancel", cancel, ButtonRole::cancel).keyboardShortcut(Key::escape, cancel),
                    Button("Create", create).buttonStyle(BorderedButtonStyle{.isProminent = true}),
                },
            }
                .padding(18)
                .frame({.width = 300});
        };
        return Button("New Folder",
                      [=] {
                          // Set again for each opening, as the text field shares this state and
                          // may have changed it.
                          hasKeyboard = true;
                          isAsking = true;
                      })
            .sheet(isAsking, sheet);
    }
};

struct OpenPanelView {
    const OpenPanelRequest& request;
    FileBrowser& browser;
    std::function<void()> cancel;
    std::function<void(std::vector<std::string>)> confirm;

    bool canChoose(const FileBrowser::Item& item) const {
        return item.isFolder ? request.choosesFolders : request.choosesFiles;
    }
    /// Without a selection the shown folder itself is meant.
    std::vector<std::string> chosen() const {
        // An empty result means that nothing can be confirmed. That is so for several items where
        // one is allowed, for a selection with even one item of the wrong kind or no longer
        // listed, and for no selection when folders can't be chosen.
        auto& selected = browser.selection.get();
        // With Documents shown and nothing selected, a panel for folders gives Documents itself.
        if (selected.empty() && request.choosesFolders) return {browser.folder.get()};
        if (selected.size() > 1 && !request.choosesSeveral) return {};
        for (auto& path : selected)
            if (auto* item = browser.item(path); !item || !canChoose(*item)) return {};
        return {selected.begin(), selected.end()};
    }
    void tryToConfirm() const {
        auto paths = chosen();
        // The first refused path stops everything: its reason is shown, and the panel stays open
        // with the selection as it was.
        for (auto& path : paths)
            if (auto refusal = request.refusal ? request.refusal(path) : std::nullopt) {
                runAlert({.title = refusal->description, .message = refusal->recovery});
                return;
            }
        // A double click arrives here without the footer's check, so an empty choice has to be
        // caught here as well.
        if (!paths.empty()) confirm(std::move(paths));
    }

    View body(Context&) const {
        // The callbacks hold a copy of this view, not `this`. The request and the browser inside
        // are still references, which `choose` keeps alive while the modal runs.
        auto self = *this;
        // The path is ignored in favour of the selection, so a double click obeys the same rules
        // as the button.
        auto open = [self](const std::string&) { self.tryToConfirm(); };
        View message = when(!request.message.empty(), [&] {
            return Text(request.message)
                .multilineAlignment(HorizontalAlignment::center)
                .padding(10)
                .accessibilityRole(Role::alert);
        });
        View leading = request.createsFolders ? View(NewFolderButton{browser}) : View();
        return VStack{
            {.spacing = 0},
            message,
            Divider(),
            FileBrowserView{browser, [self](const FileBrowser::Item& item) { return self.canChoose(item); }, open},
            Divider(),
            footer(leading, request.prompt.empty() ? "Open" : request.prompt, !chosen().empty(), cancel,
                   [self] { self.tryToConfirm(); }),
        };
    }
};

struct SavePanelView {
    FileBrowser& browser;
    Observed<std::string>& name;
    std::function<void()> cancel, confirm;

    View body(Context& context) const {
        auto hasKeyboard = context.state(true);
        // A double click on a file only takes over its name; saving still needs a confirmation,
        // which then asks about replacing.
        auto take = [this_ = &browser, &name = name](const std::string& path) {
            if (auto* item = this_->item(path)) name = item->name;
        };
        View field = HStack{
            {.spacing = 8},
            Text("Save As:"),
            BorderedTextField("Name", name, {.isFocused = hasKeyboard, .submit = confirm}).frame({.width = 300}),
        };
        return VStack{
            {.spacing = 0}, field.padding(12),
            Divider(),      FileBrowserView{browser, {}, take},
            Divider(),      footer(NewFolderButton{browser}, "Save", !name->empty(), cancel, confirm),
        };
    }
};

} // namespace

// Blocks until the panel ends. Capturing locals by reference works because `modal.run` returns
// before they go, and a cancelled panel gives an empty list.
std::vector<std::string> WindowedOpenPanel::choose(const OpenPanelRequest& request) {
    Modal modal;
    FileBrowser browser(startFolder(request.folder));
    std::vector<std::string> result;
    auto confirm = [&](std::vector<std::string> paths) {
        result = std::move(paths);
        modal.end();
    };
    modal.run(OpenPanelView{request, browser, [&] { modal.end(); }, confirm},
              {.title = "Open", .size = panelSize, .minimumSize = Size{560, 320}});
    if (request.folder.empty()) lastFolder() = browser.folder; // else the program chose the place
    // Done after the modal, on the result alone; for an empty one the loop has nothing to do.
    openChosen(result);
    return result;
}

std::optional<std::string> WindowedSavePanel::choose(const SavePanelRequest& request) {
    Modal modal;
    FileBrowser browser(startFolder({}));
    std::optional<std::string> result;
    // Starts with the proposed name and is edited by the text field, so `confirm` reads what
    // stands there at that moment.
    Observed<std::string> name = request.name;
    auto confirm = [&] {
        // A slash would lead elsewhere; the Finder shows it as a colon on the disk.
        std::string file = name;
        std::ranges::replace(file, '/', ':');
        std::string ending = "." + request.extension;
        // The ending is compared without regard to case: for "txt", "Report" becomes "Report.txt",
        // while "Report.TXT" stays. With no extension, no lone dot is added.
        if (!request.extension.empty() && !lowercased(file).ends_with(lowercased(ending))) file += ending;
        std::string path = joined(browser.folder.get(), file);
        // Cancel is both the first button and the cancel button, so Return, Escape and closing the
        // window all give 0. Replacing takes a deliberate press on the second.
        Alert question{.title = "“" + repairText(file) + "” already exists. Do you want to replace it?",
                       .message = "A file with the same name already exists here. Replacing it will overwrite its "
                                  "current contents.",
                       .buttons = {"Cancel", "Replace"},
                       .cancel = 0};
        // The question comes only if the file exists. After Cancel, the return leaves the result
        // empty and the modal running, so another name can be given.
        if (fileStatus(uncovered(path)) && runAlert(question) == question.cancel) return;
        result = path;
        modal.end();
    };
    modal.run(SavePanelView{browser, name, [&] { modal.end(); }, confirm},
              {.title = "Save", .size = panelSize, .minimumSize = Size{560, 320}});
    // Remembered even when the user cancelled, since the panel had been led there.
    lastFolder() = browser.folder;
    if (result) noteChosenFile(*result);
    return result;
}

} // namespace mac
