/*
 * Drives a view tree without a visible window, so that tests can look things up, press, click,
 * type and take pictures. Actions go to the ViewTree or to an accessible action, and settle then
 * runs the main queue so that their effects show. Lookups settle first and read the accessible
 * nodes afresh.
 */
#include "Screen.h"

#include <QApplication>
#include <QImage>
#include <QPainter>

#include <Tasks/MainQueue.h>

#include "ViewTree.h"
#include "WindowPicture.h"

namespace mac {

/// Fonts need the window system's program object, which tests don't make themselves.
static void prepareProgram() {
    if (qApp) return;
    // Has to be set before the QApplication is made, which chooses its platform then; a platform
    // set from outside is kept.
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
    // Static, because QApplication keeps referring to the count and the arguments for as long as
    // it lives.
    static int count = 1;
    static char name[] = "screen";
    static char* arguments[] = {name, nullptr};
    // Never destroyed: static pictures and fonts go later than it could.
    new QApplication(count, arguments);
}

Screen::Screen(View root, Size size, Environment environment) {
    prepareProgram();
    tree_ = ViewTree::make(std::move(root), size, std::move(environment));
    tree_->update();
    settle();
}

Screen::~Screen() {
    tree_.reset();
    MainQueue::turn(); // what views do when they disappear needs the sessions, which a test destroys next
}

void Screen::settle() {
    // Work may bring work; what waits for time or workers is not waited for.
    for (int turn = 0; turn < 10; ++turn)
        MainQueue::turn();
    tree_->catchUp();
}

// Looks at a node before its children and at those before its next sibling, so the first match in
// that order wins.
static const AccessibleNode* findIn(const std::vector<AccessibleNode>& nodes, const auto& isWanted) {
    for (auto& node : nodes) {
        if (isWanted(node.words)) return &node;
        if (auto* inner = findIn(node.children, isWanted)) return inner;
    }
    return nullptr;
}

const AccessibleNode* Screen::find(const std::string& name) {
    settle();
    // Replaces the nodes of the last search, so a pointer that find returned earlier is no longer
    // valid.
    nodes_ = accessibleNodes(tree_->root());
    // The whole tree is searched for the label first; an identifier counts only when no label
    // matches.
    if (auto* node = findIn(nodes_, [&](auto& words) { return words.label == name; })) return node;
    return findIn(nodes_, [&](auto& words) { return words.identifier == name; });
}

static void collectLabels(const std::vector<AccessibleNode>& nodes, std::vector<std::string>& labels) {
    for (auto& node : nodes) {
        if (node.words.label && !node.words.label->empty()) labels.push_back(*node.words.label);
        collectLabels(node.children, labels);
    }
}

std::vector<std::string> Screen::labels() {
    settle();
    std::vector<std::string> labels;
    collectLabels(accessibleNodes(tree_->root()), labels);
    return labels;
}

bool Screen::press(const std::string& name) {
    auto* node = find(name);
    if (!node || !node->words.press || !node->words.isEnabled) return false;
    // Copied, because the action may lead to another find, which would destroy the node that holds
    // it.
    auto press = node->words.press;
    press();
    settle();
    return true;
}

bool Screen::click(const std::string& name, int clicks) {
    auto* node = find(name);
    if (!node) return false;
    // The position is taken once, so later clicks land on the same point even if the first one
    // moves the view.
    Point at = node->frame.center();
    tree_->pointerMoved(at);
    bool isTaken = false;
    // A double click arrives as a press and release with the count 1, then another pair with 2.
    // The result tells whether the last press was taken.
    for (int i = 1; i <= clicks; ++i) {
        isTaken = tree_->pointerPressed({.location = at, .clicks = i});
        settle();
        tree_->pointerReleased({.location = at, .clicks = i});
        settle();
    }
    return isTaken;
}

void Screen::key(KeyChord chord, const std::string& text) {
    tree_->keyPressed({chord, text});
    settle();
}

void Screen::savePicture(const std::string& path, double scale) {
    settle();
    // What a change set in motion has arrived.
    constexpr double longEnough = 2;
    tree_->advance(tree_->time() + longEnough);
    // The image has scale times as many pixels as the tree has points; the painter is scaled to
    // match, so a size of 100 at scale 2 fills 200 pixels.
    QImage image(int(tree_->size().width * scale), int(tree_->size().height * scale),
                 QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    paintInOneThread([&] {
        // Lives only inside this block, so that painting has ended before the image is saved.
        QPainter painter(&image);
        painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform | QPainter::TextAntialiasing);
        painter.scale(scale, scale);
        tree_->paint(painter);
    });
    image.save(QString::fromStdString(path));
}

} // namespace mac
