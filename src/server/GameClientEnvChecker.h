#pragma once

#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"
#include "engine/object/Routine.h"
#include "server/GameClientHttp.h"

namespace game {

/// Finds out which address answers, and through which of the two transports, before the client talks to a server.
class GameClientEnvChecker {
public:
    struct HostConfig {
        String host;
        int32_t port = 0;
    };
    using Callback = Func<void(const HostConfig* host, GameClientHttpModuleType module)>;

    /// Tries the default address, then one of the others, each through both transports. The first that answers is the choice; null when
    /// none does. Input is blocked meanwhile.
    static void Check(const HostConfig& defaultHostConfig, List<HostConfig> emergencyHostConfigs, float connectTimeout, float timeout,
                      Callback callback);

    /// Who keeps a record of what players could reach. Empty: nobody is told.
    static inline String LogHost;
    static String BuildUrl(const String& host, int32_t port);

private:
    struct Run;
    static Routine StartCheck(Ptr<Run> run);
    static Routine Probe(Ptr<Run> run, HostConfig host, GameClientHttpModuleType module);
    static void RecordConnectTestLog(bool done, GameClientHttpModuleType module, const String& host, int32_t port, const String& error,
                                     int32_t statusCode);
};

}  // namespace game
