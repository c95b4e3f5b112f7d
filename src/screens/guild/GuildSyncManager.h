#pragma once

#include "account/guild/GuildSyncUnit.h"
#include "engine/base/Func.h"
#include "engine/object/Event.h"

namespace game {

/// Keeps the player's house in step with the server, which others change, too. Screens ask by GuildRequestUtil::RequestSync, which also
/// says what has happened to him there.
class GuildSyncManager {
public:
    static void Init();  // for a team that has just signed in

    /// What is known of the house that he lives in now.
    static GuildSyncUnit AccumSyncUnits();
    static void SetAccumSyncUnits(GuildSyncUnit units);

    /// What has to be asked for: with all that belongs to it, and what has never been told. Everything, while the record is incomplete.
    static GuildSyncUnit GetRequiredSyncUnits(GuildSyncUnit wanted);
    /// The week's standing has reached what the house rewards.
    static inline Event<> WeekReached;

    static void SoftSync(GuildSyncUnit units, Func<void(bool)> callback) { Sync(GetRequiredSyncUnits(units), std::move(callback)); }

private:
    static void Sync(GuildSyncUnit units, Func<void(bool)> callback);
};

}  // namespace game
