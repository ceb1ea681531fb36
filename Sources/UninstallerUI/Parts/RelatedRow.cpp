/*
 * Draws one row of a file list: control, icon, names, badges and size, with a menu on top. The
 * toggles keep no state of their own; their bindings read from and write to the session's
 * AppChoices, so what they show follows from there. RelatedRow::body puts the parts together and
 * chooses between two places for the badges, depending on the room.
 */
#include "RelatedRow.h"

#include "Badge.h"
#include "UninstallerTables.h"
#include "UninstallerTexts.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/ExportMenu.h>
#include <CommonUI/FileActions.h>
#include <CommonUI/ModulePaletteStyle.h>
#include <Files/Path.h>
#include <Text/Lists.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

constexpr double controlWidth = 16;

View control(const RelatedRow& row) {
    // `lock` and `none` are settled first, so only `toggle` looks at the item and the app. The
    // item comes before the app because a file's row may carry its app as well, for the export;
    // the other order would mark the whole app instead of the file.
    if (row.control == RowControl::lock) return RowLock{};
    if (row.control == RowControl::none) return {};
    if (row.item) return ItemChoiceToggle{row.session.appChoices, *row.item};
    return row.app ? View(AppMarkToggle{row.session.appChoices, *row.app}) : View();
}

View names(const RelatedRow& row, View badges) {
    const auto& home = row.session.environment.home();
    // Name and folder stay on one line and are cut in the middle, so that both their start and
    // their ending can be read. The note may wrap instead.
    return VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 1},
        Text(lastComponent(row.path)).foreground(Theme::textPrimary).lineLimit(1).truncation(Truncation::middle),
        Text(abbreviatedPath(parent(row.path), home))
            .font(Font::caption)
            .foreground(Theme::textSecondary)
            .lineLimit(1)
            .truncation(Truncation::middle),
        badges,
        when(
            !row.note.empty(),
            [&] { return Text(row.note).font(Font::caption).foreground(Theme::textSecondary).fixedSize(false, true); }),
    };
}

// These four conditions must match those in ItemBadges::body. RelatedRow::body asks here first, so
// a badge added only there would stay hidden on items that have no other. A size that isn't known
// yet counts as no badge.
bool hasBadges(const RelatedItem& item, const std::optional<MeasuredSize>& size) {
    return item.confidence == MatchConfidence::name || !item.isUnshared() || item.isSystem ||
           (size && !size->isComplete);
}

View sizeText(const std::optional<MeasuredSize>& size) {
    // The spinner stands for a size not yet known; a known size of 0 bytes is written out as text.
    if (!size) return Spinner(10);
    return Text(ByteText::string(size->bytes))
        .monospacedDigits()
        .foreground(Theme::textSecondary)
        .lineLimit(1)
        .fixedSize();
}

} // namespace

View RowLock::body(Context&) const {
    return Symbol("lock.fill")
        .font(Font::caption)
        .foreground(Theme::textSecondary)
        .frame({.width = controlWidth})
        .help(help)
        .accessibilityLabel(localized("Locked"));
}

View AppMarkToggle::body(Context&) const {
    const auto lock = choices.lock(app);
    // Three cases: no lock gives a toggle with the plain help, a lock that still allows removing
    // files gives a toggle that explains the lock, and any other lock takes the toggle's place.
    if (lock && !allowsFileRemoval(*lock)) return RowLock{explanation(*lock)};
    // The binding is used after this method has returned, so it holds its own copy of the app. The
    // choices are held by reference and have to outlive the view.
    const Binding<bool> isMarked{[&owner = choices, app = app] { return owner.isMarked(app); },
                                 [&owner = choices, app = app](bool isOn) { owner.setMarked(app, isOn); }};
    return Toggle(localized("Uninstall %@", app.name), isMarked)
        .environment(env::showsLabels, false)
        .help(lock ? explanation(*lock) : localized("Select to uninstall"));
}

View ItemChoiceToggle::body(Context&) const {
    const Binding<bool> isChosen{[&owner = choices, item = item] { return owner.isChosen(item); },
                                 [&owner = choices, item = item](bool isOn) { owner.setChosen(item, isOn); }};
    // An item that can't be chosen keeps its toggle in a disabled state, whereas an app that can't
    // be uninstalled gets a lock.
    return Toggle(lastComponent(item.path()), isChosen)
        .environment(env::showsLabels, false)
        .disabled(!choices.canChoose(item))
        .help(UninstallerTexts::choiceHelp(item, choices));
}

View ItemBadges::body(Context& context) const {
    // The badges don't exclude each other: an item found by name that another app uses shows both
    // "By Name" and "Shared".
    return HStack{
        {.spacing = 4},
        when(item.confidence == MatchConfidence::name,
             [&] {
                 return Badge{localized("By Name"), Theme::textSecondary,
                              localized("Found by the folder's name, which matches the app's name.")};
             }),
        when(!item.isUnshared(),
             [&] {
                 return Badge{localized("Shared"), Theme::caution,
                              localized("Also used by %@.", joinedTexts(item.sharedWith, ", "))};
             }),
        when(item.isSystem,
             [&] {
                 return Badge{localized("System"), context[modulePalette].text,
                              localized("Located in /Library; removing it needs administrator rights.")};
             }),
        when(size && !size->isComplete,
             [&] {
                 return Symbol("exclamationmark.triangle.fill")
                     .font(Font::callout)
                     .foreground(Theme::caution)
                     .help(localized("Some contents could not be read, so the real size may be larger. Full Disk "
                                     "Access may be needed."));
             }),
    };
}

View RelatedRow::body(Context&) const {
    // The menu keeps copies of the path and the app but refers to the session itself, not to this
    // row, which may be gone when the menu opens.
    const auto menu = [&owner = session, path = path, app = app]() -> std::vector<MenuItem> {
        std::vector<MenuItem> items{{localized("Show in Finder"), [path] { FileActions::reveal({path}); }}};
        if (!app) return items;
        items.push_back(MenuItem::separator());
        items.push_back(exportMenuItems({ExportFormat::csv, ExportFormat::rtf}, false, [&owner, app](auto format) {
            UninstallerTables::exportRelatedFiles(owner, *app, format);
        }));
        return items;
    };
    // Takes the badges either below the names or beside the size; the caller leaves the other
    // place empty. `norvale::control` needs its namespace because the row's own field `control`
    // hides the function.
    const auto row = [this](const View& below, const View& beside) {
        return HStack{
            {.spacing = 8}, norvale::control(*this), fileIcon(path).frame(18, 18), names(*this, below), Spacer(6),
            beside,         sizeText(size),
        };
    };
    // Without badges both layouts would be the same, so a single row is built and nothing has to
    // be tried for size.
    const View badges = item && hasBadges(*item, size) ? View(ItemBadges{*item, size}) : View();
    // Badges that would leave the name no room stand below it.
    const View whole = badges.isNothing() ? View(row({}, {})) : FirstThatFits({row({}, badges), row(badges, {})});
    return whole
        .contentShape(Rectangle()) // also between the name and the size
        .help(item ? UninstallerTexts::matchReason(item->reason) : "")
        .contextMenu(menu);
}

} // namespace norvale
