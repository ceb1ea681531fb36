/*
 * Opens menus from a button, from the titles of a menu bar, or at a point. They all go to the
 * window's menu layer; handlers that stay behind in views reach it through a weak pointer to the
 * tree. A menu beside a view needs that view's current position, so a remembered `Place` is shared
 * between the handler and the `Located` element, which enters itself there. The bar also keeps the
 * number of its open title in a state, -1 for none, which drives the highlight and the switching
 * on hover.
 */
#include "Menu.h"

#include "Describe.h"
#include "EnvironmentKeys.h"
#include "MenuLayer.h"
#include "Shape.h"
#include "Stack.h"
#include "Symbol.h"
#include "Text.h"
#include "ViewTree.h"
#include "WindowLayers.h"

namespace mac {
namespace {

/// Where a view is now, for what opens beside it.
struct Place {
    Element* element = nullptr;
    Rect inWindow() const {
        // Without an element the rectangle is empty and lies at the origin.
        if (!element) return {};
        Point corner = element->toWindow({0, 0});
        return {corner.x, corner.y, element->frame().width, element->frame().height};
    }
};

struct Located : Element {
    std::shared_ptr<Place> place;
    Located(std::unique_ptr<Element> inner, std::shared_ptr<Place> given) :
        Element(std::move(inner)), place(std::move(given)) {
        place->element = this;
    }
    ~Located() override {
        // In a rebuild the new element is made before the old one goes, and has already entered
        // itself here. Clearing without this test would erase the new entry.
        if (place->element == this) place->element = nullptr;
    }
};

/// The menus of a bar, one of which may be open.
struct BarMenus {
    MenuItems menus;
    State<int> opened;
    std::weak_ptr<ViewTree> tree;
    std::shared_ptr<Place> bar;
    std::vector<std::shared_ptr<Place>> titles;

    void open(int number) const;
    void press(int number) const;
    View title(const std::string& text, int number) const;
};

void BarMenus::open(int number) const {
    auto alive = tree.lock();
    auto all = arranged(menus());
    int count = int(titles.size());
    // Steps past either end wrap around: with 5 titles, -1 becomes 4 and 5 becomes 0.
    number = (number + count) % count;
    // The menus were made afresh above, so there may be fewer of them now than there are titles on
    // show.
    if (!alive || number >= int(all.size())) return;
    Rect title = titles[std::size_t(number)]->inWindow();
    // The neighbour callback carries a copy of the whole bar, so a step to the next menu goes
    // through this method again with its own wrapping and checks.
    alive->layers().menus->open(all[std::size_t(number)].items,
                                {.around = {title.x, title.y, title.width, title.height - 2},
                                 .free = bar->inWindow(),
                                 .neighbour = [*this, number](int step) { open(number + step); },
                                 .closed = [opened = opened] { opened.set(-1); }});
    // Set after the call above, so that a `closed` callback run during it can't leave -1 behind.
    opened.set(number);
}

void BarMenus::press(int number) const {
    // Pressing the title of the open menu closes it; `opened` is not touched here but returns to
    // -1 through the callback given in `open`.
    if (opened.get() != number) return open(number);
    if (auto alive = tree.lock()) alive->layers().menus->close();
}

View BarMenus::title(const std::string& text, int number) const {
    auto press = [*this, number] { this->press(number); };
    auto hover = [*this, number](bool isInside) {
        // Hovering only switches between menus: while `opened` is -1 it does nothing, so the first
        // one takes a press.
        if (isInside && opened.get() >= 0 && opened.get() != number) open(number);
    };
    View title = View(Text(text))
                     .font(Font::system(13, number == 0 ? Weight::bold : Weight::medium))
                     .lineLimit(1)
                     .fixedSize()
                     .padding({.horizontal = 9})
                     .frame({.height = 22})
                     .background(when(opened.get() == number,
                                      [] { return RoundedRectangle(5).fill(Color::primary.opacity(0.12)); }))
                     .contentShape(Rectangle())
                     .onTap(press)
                     .onHover(hover)
                     .accessibility({.role = Role::menuItem, .label = text, .isWhole = true, .press = press});
    // The wrapper enters the title's element in its place, from which `open` reads the position.
    return describe([title, place = titles[std::size_t(number)]](Context& context) {
        return wrap<Located>(context.build(title), place);
    });
}

struct MenuTitles {
    MenuItems menus;
    View body(Context& context) const;
};

} // namespace

Menu::Menu(const std::string& title, MenuItems items) :
    Menu(HStack{{.spacing = 6},
                View(Text(title)).lineLimit(1),
                View(Symbol("chevron.down")).font(Font::system(8, Weight::bold)).accessibilityHidden()},
         std::move(items)) {}

Menu::Menu(View label, MenuItems items) :
    View(describe([label = std::move(label), items = std::move(items)](Context& context) {
        auto place = context.remember<Place>();
        std::weak_ptr<ViewTree> tree = context.tree().weak_from_this();
        // Runs as the button's action. Items and position are both asked for at that moment, so
        // neither is stale after a rebuild or a change of layout. An empty items function opens
        // nothing.
        auto open = [place, tree, items] {
            auto alive = tree.lock();
            if (alive && items) alive->layers().menus->open(items(), {.around = place->inWindow()});
        };
        return wrap<Located>(context.build(Button(label, open).accessibility({.opensMenu = true})), place);
    })) {}

View MenuTitles::body(Context& context) const {
    // Kept by the body, so opening, switching or closing a menu draws the titles again with the
    // right one highlighted.
    auto opened = context.state(-1);
    return describe([*this, opened](Context& inner) {
        BarMenus bar{menus, opened, inner.tree().weak_from_this(), inner.remember<Place>(), {}};
        auto all = arranged(menus());
        // All places must be in the list before the first title is made, since each title's
        // handlers copy the bar as it is then; with a single loop the first title would know only
        // itself. Keys start at 1 because the bar's own place has key 0.
        for (std::size_t i = 0; i < all.size(); ++i)
            bar.titles.push_back(inner.remember<Place>(i + 1));
        std::vector<View> views;
        for (std::size_t i = 0; i < all.size(); ++i)
            views.push_back(bar.title(all[i].title, int(i)));
        return wrap<Located>(inner.build(HStack({.spacing = 0}, std::move(views))), bar.bar);
    });
}

MenuBar::MenuBar(MenuItems menus) : View(MenuTitles{std::move(menus)}) {}

void showMenu(ViewTree& tree, std::vector<MenuItem> items, Point at, std::shared_ptr<const void> held) {
    // The anchor is a rectangle without size. The `closed` callback does nothing when called; it
    // is there to own `held`.
    tree.layers().menus->open(std::move(items), {.around = {at.x, at.y, 0, 0}, .closed = [held = std::move(held)] {}});
}

View View::contextMenu(std::function<std::vector<MenuItem>()> items) const {
    return describe([content = *this, items = std::move(items)](Context& context) {
        auto target = context.remember<PointerTarget>();
        auto place = context.remember<Place>();
        std::weak_ptr<ViewTree> tree = context.tree().weak_from_this();
        auto open = [tree, items](Point at) {
            auto alive = tree.lock();
            auto made = arranged(items());
            // The answer tells the pointer target whether a menu was opened; with no items it is
            // false.
            if (!alive || made.empty()) return false;
            showMenu(*alive, std::move(made), at);
            return true;
        };
        target->contextMenu = [open](const PointerEvent& event) { return open(event.windowLocation); };
        struct Answering : Located {
            std::shared_ptr<PointerTarget> pointer;
            Answering(std::unique_ptr<Element> inner, std::shared_ptr<Place> given,
                      std::shared_ptr<PointerTarget> answers) :
                Located(std::move(inner), std::move(given)), pointer(std::move(answers)) {}
            std::shared_ptr<PointerTarget> pointerTarget() const override { return pointer; }
        };
        // An accessibility action has no pointer location, so the menu opens at the centre of the
        // view.
        View named = content.accessibilityAction("Show Menu", [open, place] { open(place->inWindow().center()); });
        return wrap<Answering>(context.build(named), place, target);
    });
}

bool runMenuShortcut(const std::vector<MenuItem>& items, const KeyEvent& event) {
    for (auto& item : items) {
        // Submenus are searched before the item's own shortcut, and the first match in this order
        // ends the search.
        if (runMenuShortcut(item.items, event)) return true;
        if (!item.shortcut || *item.shortcut != event.chord) continue;
        // The copy keeps the function alive even if running it destroys the list it came from.
        auto action = item.action;
        if (item.isEnabled && action) action();
        // A disabled match also counts as found, so no later item with the same shortcut runs in
        // its place.
        return true;
    }
    return false;
}

} // namespace mac
