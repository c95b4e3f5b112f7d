#include "client/Client.h"
#include "engine/base/Log.h"
#include "server/ServerSettings.h"

namespace game {

/// Servers on this machine, where somebody has started them.
static const StartupHook servers(-800, "servers", [](Client& client) {
    const String& ports = client.Options().servers;
    if (!ports.empty() && !ServerSettings::Instance().UseLocalPorts(ports.View())) LogError("--servers names no ports: " + ports);
});

}  // namespace game
