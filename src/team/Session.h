#pragma once

#include "core/Singleton.h"
#include "engine/base/Ptr.h"

namespace game {

struct TeamSchema;
class ViewBase;

/// The signed-in account, from signing in until the login screen opens again.
class Session : public Component, public Singleton<Session> {
    COMPONENT(Session, Component)
public:
    static constexpr const char* ObjectName = "~Session";

    /// The account's whole state. Before the sign-in an empty one.
    TeamSchema& Team();
    void Init(Ptr<TeamSchema> team);

    /// What the arena, lobby and guild servers know the player by.
    String ArenaAuthKey;
    /// Signed in to the game server. Without it, requests aren't sent.
    bool IsOnlineMode = false;

private:
    void OnBeforeStartupView(ViewBase& view);
    Ptr<TeamSchema> _teamSchema;
};

}  // namespace game
