/*
 * Lays children out in a row, a column or on top of each other, and provides the spacers, dividers
 * and groups used among them. A stack first asks each child how little and how much it would take,
 * hands out the length from the least flexible to the most, and then measures and places with the
 * lengths found. The builders tell the children the direction of the stack through the
 * environment, from which spacers and dividers take theirs. Groups only describe a keyed list of
 * views and have no layout here.
 */
#include "Stack.h"

#include <algorithm>
#include <tuple>

#include "Describe.h"
#include "EnvironmentKeys.h"
#include "GroupDescription.h"
#include "Shape.h"

namespace mac {
namespace {

/// Lays out along one axis. Horizontal and vertical stacks differ only in which measure is which.
class StackElement : public Element {
public:
    StackElement(std::vector<std::unique_ptr<Element>> children, Axis axis, int alignment, double spacing) :
        Element(std::move(children)), axis_(axis), alignment_(alignment), spacing_(spacing) {}

    Axis axis() const { return axis_; }

protected:
    Size sizeThatFits(const Proposal& proposal) override {
        auto offered = along(proposal), across = this->across(proposal);
        // Has to come first, since it also fills `shown_`, which the loops and the baselines below
        // go through.
        auto lengths = distribute(offered, across);
        double length = 0, breadth = 0;
        std::vector<Size> sizes;
        for (std::size_t i = 0; i < shown_.size(); ++i) {
            Size size = shown_[i]->measure(make(lengths[i], across));
            length += along(size);
            breadth = std::max(breadth, this->across(size));
            sizes.push_back(size);
        }
        if (shown_.size() > 1) length += spacing_ * double(shown_.size() - 1);
        // Children standing on one baseline can need more height than the highest of them.
        if (isBaseline()) breadth = std::max(breadth, baselines(sizes).second);
        return axis_ == Axis::horizontal ? Size{length, breadth} : Size{breadth, length};
    }

    void arrange(Size size) override {
        // Divided anew, because the final size may differ from the one measured last, and `shown_`
        // and the lengths belong to one proposal only.
        auto lengths = distribute(along(size), across(size));
        std::vector<Size> sizes;
        for (std::size_t i = 0; i < shown_.size(); ++i)
            sizes.push_back(shown_[i]->measure(make(lengths[i], across(size))));
        double deepest = isBaseline() ? baselines(sizes).first : 0;
        double position = 0;
        for (std::size_t i = 0; i < shown_.size(); ++i) {
            double free = across(size) - across(sizes[i]);
            // 0 is the leading or top edge, 1 the centre and anything else the far edge; baselines
            // are dealt with next.
            double offset = alignment_ == 0 ? 0 : alignment_ == 1 ? free / 2 : free;
            // Lowers each child until its line meets the deepest one: with baselines at 12 and 20
            // the offsets are 8 and 0.
            if (isBaseline()) offset = deepest - shown_[i]->baseline(sizes[i], isFirstBaseline());
            Point at = axis_ == Axis::horizontal ? Point{position, offset} : Point{offset, position};
            shown_[i]->place({at.x, at.y, sizes[i].width, sizes[i].height});
            position += along(sizes[i]) + spacing_;
        }
    }

    // A stack with nothing in it counts as nothing itself, so a stack around it leaves no gap for
    // it.
    bool isNothing() const override {
        return std::ranges::all_of(children(), [](auto& child) { return child->isNothing(); });
    }
    // Priorities inside count only among the stack's own children; a spacer in it doesn't push the
    // whole stack to the end of the queue.
    double layoutPriority() const override { return 0; }
    double baseline(Size size, bool isFirst) override {
        // The children's frames are read below, so they must first be arranged for the size in
        // question. The position stays as it was.
        place({frame().x, frame().y, size.width, size.height});
        // Without children the lower edge serves as the baseline.
        if (shown_.empty()) return size.height;
        auto& inner = *(isFirst ? shown_.front() : shown_.back());
        return inner.frame().y + inner.baseline(inner.frame().size(), isFirst);
    }

private:
    double along(Size size) const { return axis_ == Axis::horizontal ? size.width : size.height; }
    double across(Size size) const { return axis_ == Axis::horizontal ? size.height : size.width; }
    std::optional<double> along(const Proposal& p) const { return axis_ == Axis::horizontal ? p.width : p.height; }
    std::optional<double> across(const Proposal& p) const { return axis_ == Axis::horizontal ? p.height : p.width; }
    Proposal make(std::optional<double> length, std::optional<double> breadth) const {
        return axis_ == Axis::horizontal ? Proposal(length, breadth) : Proposal(breadth, length);
    }
    bool isFirstBaseline() const { return alignment_ == int(VerticalAlignment::firstTextBaseline); }
    bool isBaseline() const {
        // The alignment is a plain number for both directions, so the axis is checked too: only a
        // row has baselines.
        return axis_ == Axis::horizontal && alignment_ >= int(VerticalAlignment::firstTextBaseline);
    }

    /// The deepest baseline, and the height when all stand on it.
    std::pair<double, double> baselines(const std::vector<Size>& sizes) {
        // A child 30 high with its line at 24 and one 20 high with its line at 10 give 24 above
        // and 10 below, so 34 in all.
        double above = 0, below = 0;
        for (std::size_t i = 0; i < shown_.size(); ++i) {
            double line = shown_[i]->baseline(sizes[i], isFirstBaseline());
            above = std::max(above, line);
            below = std::max(below, sizes[i].height - line);
        }
        return {above, above + below};
    }

    /// What each child is offered along the stack. The least flexible choose first, the others share what is left;
    /// higher priorities are served before, once the least that the others need is set aside.
    std::vector<std::optional<double>> distribute(std::optional<double> offered, std::optional<double> breadth) {
        // Collected anew each time, as a child may have become nothing or ceased to be. Such
        // children get neither a length nor spacing.
        shown_.clear();
        for (auto& child : children())
            if (!child->isNothing()) shown_.push_back(child.get());
        std::vector<std::optional<double>> lengths(shown_.size());
        // Without a length to divide, the empty entries let each child take its ideal one.
        if (!offered || shown_.empty()) return lengths;

        struct Flexible {
            std::size_t index;
            double priority, least, range;
        };
        std::vector<Flexible> order;
        double reserved = 0;
        for (std::size_t i = 0; i < shown_.size(); ++i) {
            // Offers of nothing and of infinity show the range of a child; a fixed one answers the
            // same to both.
            double least = along(shown_[i]->measure(make(0, breadth)));
            double most = along(shown_[i]->measure(make(infinity, breadth)));
            order.push_back({i, shown_[i]->layoutPriority(), least, most - least});
            reserved += least;
        }
        // Highest priority first, then the smallest range. The index settles ties, because this
        // sort doesn't keep the order of equals by itself.
        std::ranges::sort(order, {}, [](auto& child) { return std::tuple(-child.priority, child.range, child.index); });
        double left = *offered - spacing_ * double(shown_.size() - 1);
        for (std::size_t first = 0; first < order.size();) {
            std::size_t end = first;
            // Takes the group's own minimums out of the reserve, which then holds only what lower
            // priorities need.
            for (; end < order.size() && order[end].priority == order[first].priority; ++end)
                reserved -= order[end].least;
            for (; first < end; ++first) {
                // With 300 for a child fixed at 40 and two flexible ones, each could have 100 at
                // first. The fixed one takes 40, so the others are offered 130 each. Limiting to 0
                // prevents negative offers when the minimums exceed the room.
                double share = std::max(0.0, left - reserved) / double(end - first);
                lengths[order[first].index] = share;
                // Subtracts what the child really takes, not its share, so that those after it get
                // what it leaves over.
                left -= along(shown_[order[first].index]->measure(make(share, breadth)));
            }
        }
        return lengths;
    }

    Axis axis_;
    int alignment_;
    double spacing_;
    // Points into the children, which the element owns. Valid for the latest call of `distribute`.
    std::vector<Element*> shown_;
};

View stack(Axis axis, int alignment, double spacing, Children children) {
    return describe([=](Context& context) -> std::unique_ptr<Element> {
        // The axis must be in the environment before the children are built, as spacers and
        // dividers read it then.
        auto elements = context.with(env::stackAxis, axis).buildAll(children.views());
        return std::make_unique<StackElement>(std::move(elements), axis, alignment, spacing);
    });
}

// Puts all children in the same area, later ones after earlier ones, and is as wide and as high as
// the largest of each.
class ZStackElement : public Element {
public:
    ZStackElement(std::vector<std::unique_ptr<Element>> children, Alignment alignment) :
        Element(std::move(children)), alignment_(alignment) {}

protected:
    Size sizeThatFits(const Proposal& proposal) override {
        Size result;
        for (auto& child : children()) {
            Size size = child->measure(proposal);
            result = {std::max(result.width, size.width), std::max(result.height, size.height)};
        }
        return result;
    }
    void arrange(Size size) override {
        for (auto& child : children()) {
            Size inner = child->measure(Proposal(size));
            // The alignment counts in halves of the free space: with 40 free, 0, 1 and 2 give 0,
            // 20 and 40.
            double x = (size.width - inner.width) * int(alignment_.horizontal) / 2;
            // Numbers above 2, as for baselines, are treated like the bottom edge.
            double y = (size.height - inner.height) * std::min(int(alignment_.vertical), 2) / 2;
            child->place({x, y, inner.width, inner.height});
        }
    }
    bool isNothing() const override {
        return std::ranges::all_of(children(), [](auto& child) { return child->isNothing(); });
    }

private:
    Alignment alignment_;
};

// Takes whatever length it is offered, but at least its minimum. Measured with infinity it answers
// infinity, so its range is endless too.
struct SpacerElement : Element {
    double least;
    std::optional<Axis> axis;
    SpacerElement(double length, std::optional<Axis> along) : least(length), axis(along) {}

    Size sizeThatFits(const Proposal& proposal) override {
        double width = std::max(least, proposal.width.value_or(least));
        double height = std::max(least, proposal.height.value_or(least));
        // Across the stack it has no extent and so never makes a row higher or a column wider.
        if (axis == Axis::horizontal) height = 0;
        if (axis == Axis::vertical) width = 0;
        return {width, height};
    }
    /// Only what nobody else wants.
    double layoutPriority() const override { return -infinity; }
    double baseline(Size, bool) override { return 0; }
};

} // namespace

HStack::HStack(HStackOptions options, Children children) :
    View(stack(Axis::horizontal, int(options.alignment), options.spacing, std::move(children))) {}
VStack::VStack(VStackOptions options, Children children) :
    View(stack(Axis::vertical, int(options.alignment), options.spacing, std::move(children))) {}

ZStack::ZStack(Alignment alignment, Children children) :
    View(describe([=](Context& context) -> std::unique_ptr<Element> {
        // Clears the axis of a stack further out: a spacer directly in here grows both ways, and a
        // divider lies flat.
        auto elements = context.with(env::stackAxis, std::nullopt).buildAll(children.views());
        return std::make_unique<ZStackElement>(std::move(elements), alignment);
    })) {}

Spacer::Spacer(double minLength) :
    View(describe([minLength](Context& context) -> std::unique_ptr<Element> {
        return std::make_unique<SpacerElement>(minLength, context[env::stackAxis]);
    })) {}

Divider::Divider() :
    View(describe([](Context& context) {
        // Upright between the children of a row, and flat in a column or outside of any stack.
        bool isUpright = context[env::stackAxis] == Axis::horizontal;
        Frame frame = isUpright ? Frame{.width = 1} : Frame{.height = 1};
        constexpr Color line{RGBA{0, 0, 0, 0.1f}, RGBA{1, 1, 1, 0.1f}};
        return context.build(Rectangle().fill(line).frame(frame));
    })) {}

Group::Group(Children children) {
    std::vector<std::pair<std::uint64_t, View>> views;
    // The position becomes the key, as the size is read before the view is added: 0, 1, 2 and so
    // on. A view inserted in front therefore shifts the keys of those after it.
    for (auto& view : children.views())
        views.emplace_back(views.size(), view);
    description_ = std::make_shared<const GroupDescription>(std::move(views));
}

void ForEach::set(std::vector<std::pair<std::uint64_t, View>> views) {
    // The keys come with the views here, so an entry can keep its own when the order changes.
    description_ = std::make_shared<const GroupDescription>(std::move(views));
}

} // namespace mac
