#include "SpaceLensResultView.h"

#include "SpaceLensTexts.h"
#include "SpaceOutline.h"
#include "SpacePathBar.h"
#include "SpaceRemovalViews.h"
#include "SpaceSearchResultsView.h"
#include "SpaceSunburstView.h"

#include <CommonUI/AccessCallouts.h>
#include <CommonUI/DiskUsageBar.h>
#include <CommonUI/ThemeLine.h>

namespace norvale {

namespace {

View usageBar(const SpaceLensSession& session) {
    const SpaceLensScan& scan = session.map()->scan();
    if (!scan.usage) return {};
    return View(DiskUsageBar(scan.usage->name.value_or(scan.location.name), scan.usage->total, scan.usage->used(),
                             scan.usage->purgeable(), session.markedBytes))
        .padding({.horizontal = 16, .vertical = 12});
}

constexpr double outlineShare = 0.55, leastOutline = 480, leastChart = 260;

View browser(SpaceLensSession& session) {
    auto sideBySide = [&session](Size size) {
        return HStack{{.spacing = 0},
                      View(SpaceOutline{session}).frame({.width = std::max(leastOutline, size.width * outlineShare)}),
                      ThemeLine{.vertical = true},
                      View(SpaceSunburstView{session}).frame({.minWidth = leastChart, .maxWidth = infinity})};
    };
    return VStack{{.spacing = 0}, SpacePathBar{session}, ThemeLine{}, GeometryReader(sideBySide)};
}

View notice(SpaceLensSession& session) {
    const auto text = SpaceLensTexts::notMeasured(session.map()->scan(), session.access);
    if (!text) return {};
    const FullDiskAccessCallout callout{*text, session.access, {}, [&session] { session.startScan(); }};
    return VStack{{.spacing = 0}, ThemeLine{}, View(callout).padding(12)};
}

} // namespace

View SpaceLensResultView::body(Context&) const {
    if (!session.map()) return {};
    return VStack{{.spacing = 0},
                  usageBar(session),
                  ThemeLine{},
                  session.search.isActive() ? View(SpaceSearchResultsView{session}) : browser(session),
                  notice(session),
                  ThemeLine{},
                  SpaceRemovalBar{session}};
}

} // namespace norvale
