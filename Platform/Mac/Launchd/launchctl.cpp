// launchctl VERB …: asks launchd. As "login-items" it is what the page of System Settings asks on which the user allows
// what apps have registered: login-items [allow|refuse LABEL].

#include "RequestSocket.h"

#include <cstdio>
#include <string_view>
#include <unistd.h>
#include <vector>

int main(int count, char** values) {
    std::vector<std::string> arguments(values + 1, values + count);
    bool isLaunchctl = std::string_view(values[0]).ends_with("launchctl");
    if (arguments.empty() && !isLaunchctl) arguments = {"registered"};
    int connection = mac::launchd::connectForRequests();
    if (connection < 0) {
        fputs("launchd is not running\n", stderr);
        return 1;
    }
    mac::launchd::sendJson(connection, {{"arguments", arguments}});
    auto reply = mac::launchd::receiveJson(connection);
    if (!reply) {
        fputs("launchd gave no answer\n", stderr);
        return 1;
    }
    fputs(reply->value("output", "").c_str(), stdout);
    fputs(reply->value("error", "").c_str(), stderr);
    return reply->value("status", 1);
}
