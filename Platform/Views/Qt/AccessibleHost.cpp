/*
 * Answers what screen readers ask about a host widget from the accessible nodes of its view tree.
 * One root interface for each widget reads the nodes anew when the tree's update count has moved,
 * and indexes them by identity. An interface for a node is registered with Qt when it is first
 * asked for; it keeps only the identity and looks its node up at each question, so it outlives
 * updates that replace the nodes. After an update, tellScreenReaders first passes on the news and
 * then a move of the keyboard or a turned check mark.
 */
#include "AccessibleHost.h"

#include <algorithm>
#include <ranges>
#include <unordered_map>

#include <QAccessible>
#include <QAccessibleWidget>
#include <QApplication>
#include <QPointer>

#include <Tasks/MainQueue.h>

#include "AccessibleNews.h"
#include "HostWidget.h"
#include "PainterTools.h"
#include "ViewTree.h"

namespace mac {
namespace {

QAccessible::Role roleOf(Role role) {
    switch (role) {
    case Role::none:
    case Role::group: return QAccessible::Grouping;
    case Role::button: return QAccessible::Button;
    case Role::checkBox: return QAccessible::CheckBox;
    case Role::radioButton: return QAccessible::RadioButton;
    case Role::text: return QAccessible::StaticText;
    case Role::heading: return QAccessible::Heading;
    case Role::image: return QAccessible::Graphic;
    case Role::link: return QAccessible::Link;
    case Role::progress: return QAccessible::ProgressBar;
    case Role::slider: return QAccessible::Slider;
    case Role::textField: return QAccessible::EditableText;
    case Role::list: return QAccessible::List;
    case Role::row: return QAccessible::ListItem;
    case Role::cell: return QAccessible::Cell;
    case Role::table: return QAccessible::Table;
    case Role::columnHeader: return QAccessible::ColumnHeader;
    case Role::outline: return QAccessible::Tree;
    case Role::menu: return QAccessible::PopupMenu;
    case Role::menuItem: return QAccessible::MenuItem;
    case Role::tab: return QAccessible::PageTab;
    case Role::tabList: return QAccessible::PageTabList;
    case Role::dialog: return QAccessible::Dialog;
    case Role::alert: return QAccessible::Notification; // the only kind that screen readers speak by themselves
    case Role::scrollArea: return QAccessible::Pane;
    case Role::splitter: return QAccessible::Splitter;
    case Role::canvas: return QAccessible::Canvas;
    }
    return QAccessible::Grouping;
}

/// A button that is one of several to choose from.
bool isChoice(const Accessibility& words) { return words.role == Role::button && words.isSelected; }

/// Not inside rows, where each may have a task of its own.
const AccessibleNode* lastOf(Role role, const std::vector<AccessibleNode>& nodes) {
    // Goes from the end and looks into the children before the node itself: of nested menus the
    // innermost is found, of siblings the last.
    for (auto& node : nodes | std::views::reverse) {
        if (node.words.role == Role::row) continue;
        if (auto* inner = lastOf(role, node.children)) return inner;
        if (node.words.role == role) return &node;
    }
    return nullptr;
}

/// News in a sheet are told beside it: screen readers would read the whole sheet around them first.
void copyNewsOfSheets(std::vector<AccessibleNode>& nodes, bool isInSheet, std::vector<AccessibleNode>& news) {
    for (auto& node : nodes) {
        // Children come first, so an alert within an alert is already plain text when the outer
        // one is copied, and isn't told twice.
        copyNewsOfSheets(node.children, isInSheet || node.words.role == Role::dialog, news);
        if (!isInSheet || node.words.role != Role::alert) continue;
        news.push_back(node);
        // The index holds one node for each identity, so the copy needs another. The complement
        // comes out the same at each update, which lets the news recognise a text they know.
        news.back().identity = ~node.identity;
        node.words.role = Role::text;
    }
}

// Looks at these nodes alone, not at their children. 0 stands for none chosen, and callers test it
// as false.
std::uint64_t chosenOf(const std::vector<AccessibleNode>& nodes) {
    auto chosen = std::ranges::find_if(nodes, [](auto& node) { return node.words.isSelected == true; });
    return chosen == nodes.end() ? 0 : chosen->identity;
}

void send(QAccessibleEvent&& event) { QAccessible::updateAccessibility(&event); }

class Item;

/// The nodes of one host widget, read anew whenever the tree changed, and their interfaces, which keep their identity.
class AccessibleHost : public QAccessibleWidget {
public:
    explicit AccessibleHost(HostWidget* host) : QAccessibleWidget(host, QAccessible::Client) {}
    // Items point back to this host, so they go with it. Those that have left items_ already are
    // deleted by the delayed call in nodes().
    ~AccessibleHost() override {
        for (auto& [identity, id] : items_)
            QAccessible::deleteAccessibleInterface(id);
    }

    // The cast holds because make() creates this interface for host widgets only.
    HostWidget* host() const { return static_cast<HostWidget*>(widget()); }
    int childCount() const override { return int(nodes().size()); }
    QAccessibleInterface* child(int index) const override {
        auto& all = nodes();
        return index >= 0 && index < int(all.size()) ? interfaceOf(all[std::size_t(index)]) : nullptr;
    }
    // Comparing pointers works because interfaceOf() answers the same interface for an identity as
    // long as its node is there.
    int indexOfChild(const QAccessibleInterface* child) const override {
        for (int i = 0; i < childCount(); ++i)
            if (this->child(i) == child) return i;
        return -1;
    }
    QAccessibleInterface* childAt(int x, int y) const override;
    /// What has the keyboard.
    QAccessibleInterface* focusChild() const override {
        // Brings focused_ up to date. find() does so too, but its argument would be read before
        // that and could name what had the keyboard before the update.
        nodes();
        auto known = find(focused_);
        return hasKeyboard(focused_) && known.node ? interfaceOf(*known.node) : nullptr;
    }
    bool hasKeyboard(std::uint64_t identity) const {
        nodes();
        // A text field takes it from the window.
        auto* widget = QApplication::focusWidget();
        return focused_ == identity && (widget == host() || host()->isAncestorOf(widget));
    }
    QAccessible::State state() const override {
        auto state = QAccessibleWidget::state();
        nodes();
        // Qt calls the widget focused as a whole. When one of its items has the keyboard, the
        // widget steps back, so that two don't claim it.
        if (focused_) state.focused = false;
        return state;
    }
    QString text(QAccessible::Text kind) const override {
        // Its help tag is that of the view under the pointer, which has it as its own description.
        return kind == QAccessible::Name ? QAccessibleWidget::text(kind) : QString();
    }

    // Both point into nodes_ and hold only until the next update is read. An outermost node has no
    // parent.
    struct Known {
        const AccessibleNode* node;
        const AccessibleNode* parent;
    };
    // Both pointers are null for an identity that is no longer shown, which is how an item learns
    // that its node has gone.
    Known find(std::uint64_t identity) const {
        nodes();
        auto found = known_.find(identity);
        return found == known_.end() ? Known{} : found->second;
    }
    QAccessibleInterface* interfaceOf(const AccessibleNode& node) const;
    void sayNews() { news_.follow(nodes()); }

    /// What had the keyboard when this window was told of last.
    QAccessible::Id toldItem = 0;
    // Whether that item was checked then, to notice a box that is turned while it keeps the
    // keyboard.
    bool wasChecked = false;

private:
    // Each question comes through here, but the tree is read only once for each update. The steps
    // build on each other: known_ points into nodes_, and the search for the keyboard needs
    // known_.
    const std::vector<AccessibleNode>& nodes() const {
        auto& tree = host()->tree();
        if (seen_ != tree.updateCount() && tree.updateCount() > 0) {
            seen_ = tree.updateCount();
            nodes_ = accessibleNodes(tree.root());
            std::vector<AccessibleNode> news;
            copyNewsOfSheets(nodes_, false, news);
            // The pointer finds the last one of a place.
            nodes_.insert(nodes_.begin(), news.begin(), news.end());
            known_.clear();
            // Only after the copies are in, since inserting them moves the nodes that the index
            // points to.
            note(nodes_, nullptr);
            focused_ = identityWithKeyboard(tree);
            // Interfaces of nodes that are still shown stay, so a screen reader can hold on to
            // them. An identity that returns after its entry was removed gets a new interface,
            // which the deletion by the old id doesn't touch.
            std::erase_if(items_, [&](auto& item) {
                if (known_.contains(item.first)) return false;
                // Later: the question that led here may have been asked of this very interface.
                MainQueue::postAfter(std::chrono::seconds(1),
                                     [id = item.second] { QAccessible::deleteAccessibleInterface(id); });
                return true;
            });
        }
        return nodes_;
    }
    // Parents are noted before their children. Should an identity occur twice, the later node
    // wins.
    void note(const std::vector<AccessibleNode>& nodes, const AccessibleNode* parent) const {
        for (auto& node : nodes) {
            known_[node.identity] = {&node, parent};
            note(node.children, &node);
        }
    }

    // The first of these that applies wins: an open menu, the task a disabled control waits for,
    // the focused element or the nearest one around it that has nodes, a sheet, any task. Needs
    // known_ to be filled already.
    std::uint64_t identityWithKeyboard(const ViewTree& tree) const {
        // An open menu hears the keys, whatever has the keyboard behind it.
        if (auto* menu = lastOf(Role::menu, nodes_)) {
            auto lit = chosenOf(menu->children);
            return lit ? lit : menu->identity;
        }
        auto* focused = tree.focusedElement();
        // The task that a control began while it waits, and is disabled.
        if (auto* task = focused && !tree.focused()->isEnabled ? lastOf(Role::progress, nodes_) : nullptr)
            return task->identity;
        // An element without nodes, or whose first node isn't in the index, leaves the answer to
        // its parent.
        for (auto* element = focused; element; element = element->parent()) {
            auto inner = accessibleNodes(*element);
            if (inner.empty() || !known_.contains(inner.front().identity)) continue;
            // In a list, the chosen row.
            if (auto chosen = chosenOf(inner.size() == 1 ? inner.front().children : inner)) return chosen;
            // A list with three rows, the second one chosen, has answered with that row above;
            // with none chosen, the list answers here. Several nodes without a chosen one name
            // nobody, and the search goes on with sheets and tasks.
            if (inner.size() == 1) return inner.front().identity;
            break;
        }
        // No control has it: a sheet that opened, or a task that began.
        for (Role role : {Role::dialog, Role::progress})
            if (auto* found = lastOf(role, nodes_)) return found->identity;
        return 0;
    }

    // News of a text come late, and its node may have gone by then. Roles other than alert are
    // passed on only for nodes with a number, so the number is read without asking.
    void tell(std::uint64_t identity, Role role) const {
        auto* node = find(identity).node;
        if (!node) return;
        if (role == Role::alert)
            send(QAccessibleEvent(interfaceOf(*node), QAccessible::ObjectShow));
        else
            send(QAccessibleValueChangeEvent(interfaceOf(*node), *node->words.number));
    }

    AccessibleNews news_{[this](std::uint64_t identity, Role role) { tell(identity, role); }};
    // Qt's questions are const, yet any of them may be the first after an update and has to
    // refresh all this.
    mutable int seen_ = 0;
    mutable std::uint64_t focused_ = 0;
    mutable std::vector<AccessibleNode> nodes_;
    mutable std::unordered_map<std::uint64_t, Known> known_;
    // Ids in Qt's registry, which owns the interfaces. An entry comes with the first question for
    // a node.
    mutable std::unordered_map<std::uint64_t, QAccessible::Id> items_;
};

class Item : public QAccessibleInterface,
             public QAccessibleActionInterface,
             public QAccessibleValueInterface,
             public QAccessibleTextInterface {
public:
    Item(const AccessibleHost* host, std::uint64_t identity) :
        host_(host), widget_(host->host()), identity_(identity) {}

    // The widget is asked first: once it has been destroyed, host_ must not be used.
    const AccessibleNode* node() const { return widget_ ? host_->find(identity_).node : nullptr; }
    // Empty words stand for a node that has gone, so the answers below need no check of their own.
    // Don't keep the reference over an update, which replaces the nodes.
    const Accessibility& words() const {
        static const Accessibility nothing;
        auto* found = node();
        return found ? found->words : nothing;
    }

    bool isValid() const override { return widget_ != nullptr; }
    QObject* object() const override { return nullptr; }
    QWindow* window() const override { return widget_ ? widget_->window()->windowHandle() : nullptr; }
    // The host is the parent of an outermost node, and also of one that has gone.
    QAccessibleInterface* parent() const override {
        if (!widget_) return nullptr;
        auto* outer = host_->find(identity_).parent;
        return outer ? host_->interfaceOf(*outer) : const_cast<AccessibleHost*>(host_);
    }
    int childCount() const override { return node() ? int(node()->children.size()) : 0; }
    // childCount() is 0 for a node that has gone, so the node is not null where it is used.
    QAccessibleInterface* child(int index) const override {
        return index >= 0 && index < childCount() ? host_->interfaceOf(node()->children[std::size_t(index)]) : nullptr;
    }
    int indexOfChild(const QAccessibleInterface* child) const override {
        for (int i = 0; i < childCount(); ++i)
            if (this->child(i) == child) return i;
        return -1;
    }
    // Finds a direct child only; whoever wants the innermost asks on from there.
    QAccessibleInterface* childAt(int x, int y) const override {
        for (int i = childCount() - 1; i >= 0; --i)
            if (auto* inner = child(i); inner && inner->rect().contains(x, y)) return inner;
        return nullptr;
    }
    // Rounds outward to whole pixels, then moves to the screen: a frame from 10.4 to 30.6 becomes
    // 10 to 31, which is 21 wide.
    QRect rect() const override {
        if (!node()) return {};
        QRect area = toQt(node()->frame).toAlignedRect();
        return {widget_->mapToGlobal(area.topLeft()), area.size()};
    }
    // A button counts as a choice as soon as isSelected is set, even to false. state() has to use
    // the same test, or a radio button would come without its check mark.
    QAccessible::Role role() const override {
        return isChoice(words()) ? QAccessible::RadioButton : roleOf(words().role);
    }
    // A slider labelled "Volume" with the value "40 %" is named "Volume, 40 %".
    QString text(QAccessible::Text kind) const override {
        auto& w = words();
        auto of = [](const std::optional<std::string>& text) { return QString::fromStdString(text.value_or("")); };
        switch (kind) {
        // Of a slider's value they speak the number alone.
        case QAccessible::Name: return of(w.label) + (w.role == Role::slider && w.value ? ", " + of(w.value) : "");
        case QAccessible::Description:
        // Without a hint, trimming leaves "Opens a menu." and no space behind it.
        case QAccessible::Help: return w.opensMenu ? ("Opens a menu. " + of(w.hint)).trimmed() : of(w.hint);
        case QAccessible::Value: return of(w.value);
        default: return {};
        }
    }
    void setText(QAccessible::Text, const QString&) override {}
    QAccessible::State state() const override {
        auto& w = words();
        QAccessible::State state;
        state.disabled = !w.isEnabled;
        state.focusable = bool(w.press);
        state.focused = widget_ && host_->hasKeyboard(identity_);
        // A choice is checked by being selected. With false it can be checked but isn't; with no
        // value at all it can't be.
        const auto& isChecked = isChoice(w) ? w.isSelected : w.isChecked;
        state.checkable = isChecked.has_value();
        // A mixed box is reported as mixed alone, never as checked too.
        state.checked = isChecked.value_or(false) && !w.isMixed;
        state.checkStateMixed = w.isMixed;
        state.selectable = w.isSelected.has_value();
        state.selected = w.isSelected.value_or(false);
        state.hasPopup = w.opensMenu;
        state.expandable = w.isExpanded.has_value();
        state.expanded = w.isExpanded.value_or(false);
        // What can't expand is neither expanded nor collapsed.
        state.collapsed = w.isExpanded.has_value() && !*w.isExpanded;
        return state;
    }
    // Offers numbers and text only while the node has them. The casts matter, as each base lies at
    // its own address within the item and the caller gets a bare pointer.
    void* interface_cast(QAccessible::InterfaceType type) override {
        if (type == QAccessible::ActionInterface) return static_cast<QAccessibleActionInterface*>(this);
        if (type == QAccessible::ValueInterface && words().number) return static_cast<QAccessibleValueInterface*>(this);
        if (type == QAccessible::TextInterface && words().value) return static_cast<QAccessibleTextInterface*>(this);
        return nullptr;
    }

    // Actions
    QStringList actionNames() const override {
        QStringList names;
        // action() tests this again, since the control may have been disabled between the question
        // and the call.
        if (words().press && words().isEnabled) names << pressAction();
        for (auto& [name, action] : words().actions)
            names << QString::fromStdString(name);
        return names;
    }
    void doAction(const QString& name) override {
        // Later: an action may open a panel and wait for it, but the caller gets its answer now. What has gone by then
        // does nothing.
        MainQueue::post([host = host_, window = widget_, identity = identity_, name] {
            // The host is a plain pointer and is used only when the window still lives. A new item
            // is made for the lookup because the one that was asked may have been deleted.
            if (!window) return;
            if (auto action = Item(host, identity).action(name)) action();
        });
    }
    QStringList keyBindingsForAction(const QString&) const override { return {}; }

    // Numbers
    QVariant currentValue() const override { return words().number.value_or(0); }
    void setCurrentValue(const QVariant& value) override {
        // A copy is called, since setting the number may update the tree and replace the words it
        // came from.
        if (auto set = words().setNumber) set(value.toDouble());
    }
    // Without bounds a number is taken as a share from 0 to 1.
    QVariant maximumValue() const override { return words().maximum.value_or(1); }
    QVariant minimumValue() const override { return words().minimum.value_or(0); }
    QVariant minimumStepSize() const override { return 0; }

    // The value as text, to be read only
    QString value() const { return text(QAccessible::Value); }
    // Both ends are written even though nothing is selected, because the caller reads them.
    void selection(int, int* start, int* end) const override { *start = *end = 0; }
    int selectionCount() const override { return 0; }
    void addSelection(int, int) override {}
    void removeSelection(int) override {}
    void setSelection(int, int, int) override {}
    int cursorPosition() const override { return 0; }
    void setCursorPosition(int) override {}
    // A negative end means up to the last character: of "12:45", 0 to 2 gives "12" and 2 to -1
    // gives ":45".
    QString text(int start, int end) const override { return value().mid(start, end < 0 ? -1 : end - start); }
    int characterCount() const override { return int(value().size()); }
    QRect characterRect(int) const override { return rect(); }
    int offsetAtPoint(const QPoint&) const override { return 0; }
    void scrollToSubstring(int, int) override {}
    // The whole text is one run without attributes.
    QString attributes(int, int* start, int* end) const override {
        *start = 0;
        *end = characterCount();
        return {};
    }

private:
    // Answers a copy, which stays callable when the action updates the tree. It is empty for an
    // unknown name or a press that is disabled by now, and then nothing is done.
    std::function<void()> action(const QString& name) const {
        auto& known = words();
        if (name == pressAction()) return known.isEnabled ? known.press : nullptr;
        for (auto& [title, action] : known.actions)
            if (QString::fromStdString(title) == name) return action;
        return {};
    }

    const AccessibleHost* host_;
    QPointer<HostWidget> widget_;
    std::uint64_t identity_;
};

QAccessibleInterface* AccessibleHost::interfaceOf(const AccessibleNode& node) const {
    if (node.widget) {
        QString name = QString::fromStdString(node.words.label.value_or(""));
        // Setting a name makes Qt announce a change, and this runs at every question, so an equal
        // name is left alone.
        if (node.widget->accessibleName() != name) node.widget->setAccessibleName(name);
        return QAccessible::queryAccessibleInterface(node.widget);
    }
    // One id for each identity: the first question registers an item, which Qt then owns, and
    // later ones find it again.
    auto [place, isNew] = items_.try_emplace(node.identity);
    if (isNew) place->second = QAccessible::registerAccessibleInterface(new Item(this, node.identity));
    return QAccessible::accessibleInterface(place->second);
}

QAccessibleInterface* AccessibleHost::childAt(int x, int y) const {
    for (int i = childCount() - 1; i >= 0; --i)
        if (auto* inner = child(i); inner && inner->rect().contains(x, y)) return inner;
    return nullptr;
}

// Qt offers objects of all kinds here. Null leaves them to other factories.
QAccessibleInterface* make(const QString&, QObject* object) {
    auto* host = dynamic_cast<HostWidget*>(object);
    return host ? new AccessibleHost(host) : nullptr;
}

/// On a busy machine, screen readers are connected only after the first window has come.
struct Connection : QAccessible::ActivationObserver {
    void accessibilityActiveChanged(bool isActive) override {
        if (isActive) MainQueue::post(tellOfWindows); // nothing is passed on before the connection stands
    }
    // While nobody listened, tellScreenReaders returned before it noted anything, so in a window
    // not told of yet the focus still counts as new.
    static void tellOfWindows() {
        for (auto* widget : QApplication::allWidgets())
            if (auto* host = dynamic_cast<HostWidget*>(widget)) tellScreenReaders(*host);
    }
};

} // namespace

void tellScreenReaders(HostWidget& host, bool isAnew) {
    // Runs after each update, so it costs next to nothing while nobody listens.
    if (!QAccessible::isActive()) return;
    auto* window = static_cast<AccessibleHost*>(QAccessible::queryAccessibleInterface(&host));
    if (!window) return;
    window->sayNews();
    auto* focused = window->focusChild();
    const QAccessible::Id now = focused ? QAccessible::uniqueId(focused) : 0;
    // Both values are noted before the return below. When the keyboard leaves item 7 and comes
    // back, toldItem goes 7, 0, 7, and the return is told.
    const bool isOther = std::exchange(window->toldItem, now) != now, isChecked = focused && focused->state().checked;
    const bool isTurned = std::exchange(window->wasChecked, isChecked) != isChecked;
    if (!focused) return;
    if (isOther || isAnew) return send(QAccessibleEvent(focused, QAccessible::Focus));
    QAccessible::State changed;
    // The event names which flags changed, not what they are now, so this is true for a box that
    // was cleared as well.
    changed.checked = true;
    if (isTurned) send(QAccessibleStateChangeEvent(focused, changed));
}

void installAccessibility() {
    // Each host widget calls this, but statics are set up once. The observer has to live on, as Qt
    // keeps a pointer to it.
    static Connection connection;
    [[maybe_unused]] static const bool isInstalled =
        (QAccessible::installFactory(&make), QAccessible::installActivationObserver(&connection), true);
}

} // namespace mac
