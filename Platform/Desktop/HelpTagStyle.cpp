#include "HelpTagStyle.h"

#include <QPainter>
#include <QStyleOption>
#include <QWidget>

#include "Application.h"

namespace mac {

// Draws help tags over the Fusion style: `polish` puts colors and font on the tag's widget, and
// the drawing code reads those colors back from the palette.
HelpTagStyle::HelpTagStyle() : QProxyStyle("Fusion") {}

void HelpTagStyle::polish(QWidget* widget) {
    QProxyStyle::polish(widget);
    // Qt keeps the tag's class private, so it is known by name; other widgets keep the base
    // style's look.
    if (!widget->inherits("QTipLabel")) return;
    bool isDark = Application::colorScheme() == ColorScheme::dark;
    QPalette palette;
    palette.setColor(QPalette::ToolTipBase, isDark ? QColor(49, 49, 54) : QColor(246, 246, 247));
    palette.setColor(QPalette::ToolTipText, isDark ? QColor(235, 235, 238) : QColor(38, 38, 40));
    // Mid carries the border color to `drawPrimitive`.
    palette.setColor(QPalette::Mid, isDark ? QColor(86, 86, 92) : QColor(200, 200, 204));
    widget->setPalette(palette);
    QFont font("Inter");
    font.setPixelSize(11);
    widget->setFont(font);
}

int HelpTagStyle::pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const {
    constexpr int padding = 4;
    return metric == PM_ToolTipLabelFrameWidth ? padding : QProxyStyle::pixelMetric(metric, option, widget);
}

void HelpTagStyle::drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                                 const QWidget* widget) const {
    if (element != PE_PanelTipLabel) return QProxyStyle::drawPrimitive(element, option, painter, widget);
    // Fills all with the border color, then all but one pixel a side: 100 by 20 leaves 98 by 18
    // inside.
    painter->fillRect(option->rect, option->palette.color(QPalette::Mid));
    painter->fillRect(option->rect.adjusted(1, 1, -1, -1), option->palette.color(QPalette::ToolTipBase));
}

} // namespace mac
