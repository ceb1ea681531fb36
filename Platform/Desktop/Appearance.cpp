/*
 * Decides between light and dark and whether motion is reduced, each time from the strongest
 * source that has an answer: a forced value, the user's settings, then for the colour scheme the
 * desktop and at last the palette. Only the desktop's answer is kept between calls, refreshed by
 * `lookAtDesktop`; forcing a value also tells the open window frames to follow.
 */
#include <QApplication>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusVariant>
#include <QPalette>

#include <Files/Covers.h>
#include <Services/Settings.h>
#include <Services/Users.h>

#include "Application.h"
#include "WindowFrame.h"

namespace mac {

static std::optional<ColorScheme> forcedScheme;
static std::optional<bool> forcedReduction;
static std::optional<ColorScheme> desktopScheme;

static Settings systemSettings(const std::string& domain) {
    return Settings(uncovered(homeFolder() + "/Library/Preferences/" + domain + ".plist"));
}

static void followEverywhere() {
    for (auto* frame : Window::Frame::all())
        frame->followAppearance();
}

void Application::lookAtDesktop() {
    if (!qEnvironmentVariableIsSet("DBUS_SESSION_BUS_ADDRESS")) return;
    auto question = QDBusMessage::createMethodCall("org.freedesktop.portal.Desktop", "/org/freedesktop/portal/desktop",
                                                   "org.freedesktop.portal.Settings", "Read");
    question << "org.freedesktop.appearance" << "color-scheme";
    constexpr int patience = 200; // milliseconds
    // Blocks the calling thread, so the wait is cut at 200 ms. On an error or timeout the function
    // returns early and the earlier `desktopScheme` stays.
    auto answer = QDBusConnection::sessionBus().call(question, QDBus::Block, patience);
    if (answer.type() != QDBusMessage::ReplyMessage) return;
    // A variant in a variant.
    QVariant value = answer.arguments().value(0);
    while (value.canConvert<QDBusVariant>())
        value = value.value<QDBusVariant>().variant();
    // A value that is no number converts to 0 and so counts as no preference.
    switch (value.toUInt()) {
    case 1: desktopScheme = ColorScheme::dark; break;
    case 2: desktopScheme = ColorScheme::light; break;
    default: desktopScheme.reset(); // no preference
    }
}

ColorScheme Application::colorScheme() {
    if (forcedScheme) return *forcedScheme;
    // Once the style is set, the desktop isn't consulted: text other than "Dark" means light.
    if (auto style = systemSettings(".GlobalPreferences").text("AppleInterfaceStyle"))
        return *style == "Dark" ? ColorScheme::dark : ColorScheme::light;
    if (desktopScheme) return *desktopScheme;
    QPalette palette = QApplication::palette();
    // Text lighter than its background means dark: lightness 240 on 30 gives true.
    bool isDark = palette.color(QPalette::WindowText).lightness() > palette.color(QPalette::Window).lightness();
    return isDark ? ColorScheme::dark : ColorScheme::light;
}

void Application::forceColorScheme(std::optional<ColorScheme> scheme) {
    forcedScheme = scheme;
    followEverywhere();
}

bool Application::reducesMotion() {
    if (forcedReduction) return *forcedReduction;
    return systemSettings("com.apple.universalaccess").boolean("reduceMotion").value_or(false);
}

void Application::forceReducedMotion(std::optional<bool> isReduced) {
    forcedReduction = isReduced;
    followEverywhere();
}

} // namespace mac
