/*
 * Chooses at startup which servers the client talks to. The ports option comes first and ends the
 * choice even when it is refused; only without it, and only in builds with DEVELOPER_LOGIN, does a
 * local config fill in addresses.
 */
#include "client/Client.h"
#include "engine/base/Log.h"
#include "server/LocalServerConfig.h"
#include "server/ServerSettings.h"

namespace game {
namespace {

#ifdef DEVELOPER_LOGIN
void Take(const ServerAddress& address, String& host, int32_t& port) {
    // A half-filled entry changes nothing, so a new host isn't joined to an old port.
    if (address.host.empty() || address.port <= 0) return;
    host = address.host;
    port = address.port;
}
#endif

/// Servers on this machine, where somebody has started them; else those that a developer has written down.
const StartupHook servers(-800, "servers", [](Client& client) {
    ServerSettings& settings = ServerSettings::Instance();
    const String& ports = client.Options().servers;
    if (!ports.empty()) {
        if (!settings.UseLocalPorts(ports.View())) LogError("--servers names no ports: " + ports);
        return;
    }
#ifdef DEVELOPER_LOGIN
    if (const LocalServerConfig* own = LocalServerConfig::Instance()) {
        Take(own->EntryServer(), settings.entryHost, settings.entryPort);
        Take(own->GameServer(), settings.gameHost, settings.gamePort);
        Take(own->ChatServer(), settings.chatHost, settings.chatPort);
    }
#endif
});

}  // namespace
}  // namespace game
