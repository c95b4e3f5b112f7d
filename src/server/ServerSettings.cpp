/*
 * Keeps the program's one set of settings, which starts from the defaults in the header and can be
 * turned to servers on this machine.
 */
#include "server/ServerSettings.h"

#include "engine/json/Json.h"

namespace game {

ServerSettings& ServerSettings::Instance() {
    static ServerSettings settings;
    return settings;
}

bool ServerSettings::UseLocalPorts(std::string_view json) {
    const Ptr<const Json> ports = Json::Parse(json);
    // Checked before the first assignment, so a refused line leaves all settings as they were.
    // Only entry and game are required; a content port of 0 empties contentUrl.
    if (!ports || !(*ports)["entry"].IsNumber() || !(*ports)["game"].IsNumber()) return false;
    scheme = "http";
    entryHost = gameHost = chatHost = "127.0.0.1";
    entryPort = (*ports)["entry"].Int();
    gamePort = (*ports)["game"].Int();
    chatPort = (*ports)["chat"].Int();
    const int content = (*ports)["content"].Int();
    contentUrl = content ? String("http://127.0.0.1:" + std::to_string(content)) : String();
    return true;
}

}  // namespace game
