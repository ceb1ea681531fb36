#include <QApplication>
#include <QPalette>

#include <Services/Settings.h>
#include <Services/Users.h>

#include "Application.h"
#include "WindowFrame.h"

namespace mac {

static std::optional<ColorScheme> forcedScheme;
static std::optional<bool> forcedReduction;

static Settings systemSettings(const std::string& domain) {
    return Settings(homeFolder() + "/Library/Preferences/" + domain + ".plist");
}

static void followEverywhere() {
    for (auto* frame : Window::Frame::all())
        frame->followAppearance();
}

ColorScheme Application::colorScheme() {
    if (forcedScheme) return *forcedScheme;
    if (auto style = systemSettings(".GlobalPreferences").text("AppleInterfaceStyle"))
        return *style == "Dark" ? ColorScheme::dark : ColorScheme::light;
    QPalette palette = QApplication::palette();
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
