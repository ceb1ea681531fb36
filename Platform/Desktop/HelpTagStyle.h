// Only source files here include it.
#pragma once

#include <QProxyStyle>

namespace mac {

/// Gives the help tags the platform's look; they are all that the window system still draws by itself.
class HelpTagStyle : public QProxyStyle {
public:
    HelpTagStyle();
    using QProxyStyle::polish;
    void polish(QWidget* widget) override;
    int pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const override;
    void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                       const QWidget* widget) const override;
};

} // namespace mac
