/*
 * Loads the developers' sets of servers from the first of two content files that is found, and
 * picks one server's address out of the current set.
 */
#include "server/LocalServerConfig.h"

#include "content/ContentFiles.h"
#include "engine/record/Record.h"
#include "engine/record/RecordJson.h"

namespace game {

RECORD(ServerAddress, host, port)
RECORD(LocalServerInfo, name, entryServer, gameServer, chatServer)
RECORD(LocalServerConfig, selectedIndex, serverInfos, currentServerInfo)

const LocalServerConfig* LocalServerConfig::Instance() {
    static Ptr<LocalServerConfig> loaded;
    for (const char* name : {"LocalServerConfig_Private.json", "LocalServerConfig.json"}) {
        if (loaded) break;
        const Ptr<const Json> json = ContentFiles::ReadJson(name);
        if (!json) continue;
        loaded = std::make_shared<LocalServerConfig>();
        ReadJson(*json, Type, loaded.get());
    }
    return loaded.get();
}

ServerAddress LocalServerConfig::AddressOf(Ptr<ServerAddress> LocalServerInfo::* server) const {
    const bool isListed = selectedIndex >= 0 && size_t(selectedIndex) < serverInfos.size();
    // A set written out as current wins over the index. With none, an index of 2 in a list of two
    // leaves `current` null, and the caller gets an empty host and port 0 in place of a read past
    // the end.
    const Ptr<LocalServerInfo> current = currentServerInfo || !isListed ? currentServerInfo : serverInfos[size_t(selectedIndex)];
    return current && (*current).*server ? *((*current).*server) : ServerAddress();
}

}  // namespace game
