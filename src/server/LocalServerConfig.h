#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace engine {
struct RecordType;
}

namespace game {

struct ServerAddress {
    String host;
    int32_t port = 0;
    static const RecordType Type;
};

struct LocalServerInfo {
    String name;
    Ptr<ServerAddress> entryServer, gameServer, chatServer;
    static const RecordType Type;
};

/// Sets of servers that developers play on, one of them the current. Lies beside the content as LocalServerConfig_Private.json, each
/// developer's own, or as LocalServerConfig.json.
struct LocalServerConfig {
    int32_t selectedIndex = 0;
    List<Ptr<LocalServerInfo>> serverInfos;
    Ptr<LocalServerInfo> currentServerInfo;  // absent: the selected one
    static const RecordType Type;

    /// Null when there is no such file, which is looked for again next time.
    static const LocalServerConfig* Instance();
    ServerAddress EntryServer() const { return AddressOf(&LocalServerInfo::entryServer); }
    ServerAddress GameServer() const { return AddressOf(&LocalServerInfo::gameServer); }
    ServerAddress ChatServer() const { return AddressOf(&LocalServerInfo::chatServer); }

private:
    ServerAddress AddressOf(Ptr<ServerAddress> LocalServerInfo::* server) const;
};

}  // namespace game
