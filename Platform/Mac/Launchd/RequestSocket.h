#pragma once

#include <Data/Json.h>

#include <expected>
#include <string>

/// Both ends of the socket on which launchd takes requests: one JSON object each way, each in one packet.
namespace mac::launchd {

int listenForRequests();
int connectForRequests();

std::expected<Json, std::string> receiveJson(int socket);
bool sendJson(int socket, const Json& json);

} // namespace mac::launchd
