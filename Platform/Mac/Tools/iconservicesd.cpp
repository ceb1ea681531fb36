// iconservicesd: empties the store of app icons each time someone posts the notification that asks for it. launchd
// starts it for the first one and hands over the socket on which they come. While the file `keepsIcons` exists, it
// leaves the store alone, as macOS does with a second request within a minute.

#include <filesystem>
#include <sys/socket.h>
#include <unistd.h>

int main() {
    constexpr int notifications = 3;
    constexpr const char* keepsIcons = "/private/var/db/KeepsIcons";
    while (true) {
        int notification = accept(notifications, nullptr, nullptr);
        if (notification < 0) return 1;
        close(notification);
        std::error_code error, problem;
        if (std::filesystem::exists(keepsIcons, error)) continue;
        for (std::filesystem::directory_iterator icons("/Library/Caches/com.apple.iconservices.store", error), end;
             !error && icons != end; icons.increment(error))
            std::filesystem::remove_all(*icons, problem);
    }
}
