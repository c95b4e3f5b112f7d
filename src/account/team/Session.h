#pragma once

#include <memory>

#include "core/Game.h"
#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace game {

class TeamCache;
class TeamSaveData;
struct TeamSchema;

/// The signed-in player: his account, what is remembered beside it on this device, and how he shows who he is.
///
/// It begins when somebody first asks and ends when the login screen opens again; whoever asks then has a new one. Each client has his own.
class Session {
public:
    static Session& Instance();
    static bool HasInstance();
    /// Signed out. Told when the login screen is about to start.
    static void End();

    /// With the account of a login's answer. Everything kept of an earlier one goes.
    void Init(Ptr<TeamSchema> team);
    bool IsInited() const { return _teamSchema != nullptr; }

    /// An empty account before anybody has signed in.
    TeamSchema& Team();
    const Ptr<TeamSchema>& TeamPtr();
    // Null before anybody has signed in.
    game::TeamCache* TeamCache() const { return _teamCache.get(); }
    game::TeamSaveData* TeamSaveData() const { return _teamSaveData.get(); }

    /// Shows arena, lobby and guild servers who is playing.
    String ArenaAuthKey;
    /// Signed in at the game server. Without it, requests aren't sent.
    bool IsOnlineMode = false;

    Session();
    ~Session();
    Session(const Session&) = delete;

private:
    Ptr<TeamSchema> _teamSchema;
    std::unique_ptr<game::TeamCache> _teamCache;
    std::unique_ptr<game::TeamSaveData> _teamSaveData;
};

/// The signed-in player's account.
inline TeamSchema& Team() { return Session::Instance().Team(); }

}  // namespace game
