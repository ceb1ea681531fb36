/*
 * Checks what the scan orb says about its progress and when it can be pressed.
 */
#include <CommonUI/ModuleScanOrb.h>

#include <Views/Screen.h>
#include <gtest/gtest.h>

using namespace norvale;

TEST(ModuleScanOrbTest, SaysHowFarTheScanIs) {
    int pressed = 0;
    // Progress is rounded and cut to 100: 0.125 is 12.5 percent and gives 13, while 1.7 gives 100.
    // Without a number it only says that it is scanning.
    struct {
        ModuleScan scan;
        std::string spoken;
        bool isReady;
    } cases[] = {
        {{}, "", true},
        {{.isEnabled = false}, "", false},
        {{.isBusy = true}, "Scanning", false},
        {{.isBusy = true, .progress = 0.125}, "13 percent", false},
        {{.isBusy = true, .progress = 1.7}, "100 percent", false},
    };
    for (auto& [scan, spoken, isReady] : cases) {
        scan.action = [&] { ++pressed; };
        Screen screen(ModuleScanOrb{scan});
        screen.settle();
        auto orb = screen.find("Scan");
        ASSERT_TRUE(orb);
        EXPECT_EQ(orb->words.value.value_or(""), spoken);
        EXPECT_EQ(screen.press("Scan"), isReady) << spoken;
    }
    // Only the first case is both enabled and idle.
    EXPECT_EQ(pressed, 1);
}
