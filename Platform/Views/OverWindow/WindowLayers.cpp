/*
 * Stacks a window's content and the layers over it: the preview, then sheets, then the chrome and
 * the menus on top. Both layered() and reachable() build elements: one gives the layers the full
 * size over centred content, the other asks a function whether its content can be reached.
 * WindowLayers owns the shared state of the layers and puts the whole together in around().
 */
#include "WindowLayers.h"

#include <cmath>

#include "Describe.h"
#include "OpenMenus.h"
#include "PreviewLayer.h"
#include "SheetQueue.h"

namespace mac {
namespace {

struct Layers : Element {
    using Element::Element;

    Size sizeThatFits(const Proposal& offered) override {
        Size content = child()->measure(offered);
        // Takes all the room that is offered, but never less than the content needs: content 300
        // wide gets 800 if 800 is offered, and stays at 300 if the offer is missing or infinite.
        auto covering = [](double own, std::optional<double> room) {
            return room && std::isfinite(*room) ? std::max(own, *room) : own;
        };
        return {covering(content.width, offered.width), covering(content.height, offered.height)};
    }
    // The content keeps its own size in the middle, while the layers after it cover everything.
    void arrange(Size size) override {
        Size content = child()->measure(Proposal(size));
        child()->place(
            {(size.width - content.width) / 2, (size.height - content.height) / 2, content.width, content.height});
        for (std::size_t i = 1; i < children().size(); ++i)
            children()[i]->place({0, 0, size.width, size.height});
    }
};

struct Reachable : Element {
    std::function<bool()> answer;
    Reachable(std::unique_ptr<Element> inner, std::function<bool()> given) :
        Element(std::move(inner)), answer(std::move(given)) {}
    // Asked anew on each call and not stored at build time, so a change of the sheet's phase
    // counts without a rebuild.
    bool isReachable() const override { return answer(); }
    bool letsThrough(Point) const override { return answer(); }
};

} // namespace

View layered(View content, std::vector<View> layers) {
    return describe([content = std::move(content), layers = std::move(layers)](Context& context) {
        std::vector<std::unique_ptr<Element>> elements;
        elements.push_back(context.build(content));
        // The first element must be the content, since arrange() treats the ones after it as
        // layers. An empty element stands in when the content builds nothing.
        if (!elements.front()) elements.front() = std::make_unique<Element>();
        // A layer that builds nothing is left out. The number passed on comes from its place in
        // the list, so it stays the same when an earlier layer comes or goes.
        for (std::size_t i = 0; i < layers.size(); ++i)
            if (auto layer = context.build(layers[i], i + 1)) elements.push_back(std::move(layer));
        return std::make_unique<Layers>(std::move(elements));
    });
}

View reachable(View content, std::function<bool()> isReachable) {
    return describe([content = std::move(content), isReachable = std::move(isReachable)](Context& context) {
        return wrap<Reachable>(context.build(content), isReachable);
    });
}

WindowLayers::WindowLayers() :
    sheets(std::make_shared<SheetQueue>()),
    previews(std::make_shared<PreviewLayer>()),
    menus(std::make_shared<MenuLayer>()) {}

View WindowLayers::around(View content) const {
    // A sheet may ask about the very file that is previewed.
    const View previewed = layered(std::move(content), {previews->view()});
    // The chrome and the menus stand outside withSheets(), so an open sheet doesn't make them
    // unreachable as it does the content and the preview.
    return layered(withSheets(previewed, sheets), {chrome, OpenMenus{menus}});
}

} // namespace mac
