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
        if (place->element == this) place->element = nullptr;
    }
};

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
        auto open = [place, tree, items] {
            auto alive = tree.lock();
            if (alive && items) alive->layers().menus->open(items(), {.around = place->inWindow()});
        };
        return wrap<Located>(context.build(Button(label, open)), place);
    })) {}

View MenuTitles::body(Context& context) const {
    auto opened = context.state(-1);
    return describe([*this, opened](Context& inner) {
        std::weak_ptr<ViewTree> tree = inner.tree().weak_from_this();
        auto bar = inner.remember<Place>();
        auto titles = arranged(menus());
        // Shared, as one menu opens the next.
        auto open = std::make_shared<std::function<void(int)>>();
        auto places = std::make_shared<std::vector<std::shared_ptr<Place>>>();
        std::weak_ptr<std::function<void(int)>> again = open;
        *open = [=, menus = menus, count = int(titles.size())](int number) {
            auto alive = tree.lock();
            auto now = arranged(menus());
            number = (number + count) % count;
            if (!alive || number >= int(now.size())) return;
            Rect around = (*places)[std::size_t(number)]->inWindow();
            auto neighbour = [again = std::weak_ptr(again), number](int step) {
                if (auto next = again.lock()) (*next)(number + step);
            };
            alive->layers().menus->open(now[std::size_t(number)].items,
                                        {.around = {around.x, around.y, around.width, around.height - 2},
                                         .free = bar->inWindow(),
                                         .neighbour = neighbour,
                                         .closed = [opened] { opened.set(-1); }});
            opened.set(number);
        };
        std::vector<View> views;
        for (int i = 0; i < int(titles.size()); ++i) {
            auto place = inner.remember<Place>(std::uint64_t(i) + 1);
            places->push_back(place);
            bool isOpen = opened.get() == i;
            auto press = [=] {
                auto alive = tree.lock();
                if (opened.get() == i && alive) return alive->layers().menus->close();
                (*open)(i);
            };
            View title = View(Text(titles[std::size_t(i)].title))
                             .font(Font::system(13, i == 0 ? Weight::bold : Weight::medium))
                             .lineLimit(1)
                             .fixedSize()
                             .padding({.horizontal = 9})
                             .frame({.height = 22})
                             .background(isOpen ? View(RoundedRectangle(5).fill(Color::primary.opacity(0.12))) : View())
                             .contentShape(Rectangle())
                             .onTap(press)
                             .onHover([=](bool isInside) {
                                 if (isInside && opened.get() >= 0 && opened.get() != i) (*open)(i);
                             })
                             .accessibility({.role = Role::menuItem,
                                             .label = titles[std::size_t(i)].title,
                                             .isWhole = true,
                                             .press = press});
            views.push_back(
                describe([title, place](Context& each) { return wrap<Located>(each.build(title), place); }));
        }
        return wrap<Located>(inner.build(HStack({.spacing = 0}, std::move(views))), bar);
    });
}

MenuBar::MenuBar(MenuItems menus) : View(MenuTitles{std::move(menus)}) {}

void showMenu(ViewTree& tree, std::vector<MenuItem> items, Point at) {
    tree.layers().menus->open(std::move(items), {.around = {at.x, at.y, 0, 0}});
}

View View::contextMenu(std::function<std::vector<MenuItem>()> items) const {
    return describe([content = *this, items = std::move(items)](Context& context) {
        auto target = context.remember<PointerTarget>();
        auto place = context.remember<Place>();
        std::weak_ptr<ViewTree> tree = context.tree().weak_from_this();
        auto open = [tree, items](Point at) {
            auto alive = tree.lock();
            auto made = arranged(items());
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
        View named = content.accessibilityAction("Show Menu", [open, place] { open(place->inWindow().center()); });
        return wrap<Answering>(context.build(named), place, target);
    });
}

bool runMenuShortcut(const std::vector<MenuItem>& items, const KeyEvent& event) {
    for (auto& item : items) {
        if (runMenuShortcut(item.items, event)) return true;
        if (!item.shortcut || !(*item.shortcut == event.chord)) continue;
        auto action = item.action;
        if (item.isEnabled && action) action();
        return true;
    }
    return false;
}

} // namespace mac
