#pragma once

#include "core/Game.h"
#include "engine/base/Ptr.h"

namespace game {

struct LoginContext;
struct TeamSchema;

/// What features put away when the login screen opens, in this order. A feature fills its slot with a static object:
///
///     static const LoginReset chat(LoginReset::Chat, [] { SDK::Chat::Disconnect(); });
struct LoginReset {
    enum Slot { SignIn, Sound, Adventure, Chat, Arena, PushNotifications, ActionData, Caches, Count };
    LoginReset(Slot slot, void (*run)());
    static void RunAll();
};

/// What features begin for a team that has signed in, in this order, after its Session is there and before its first screen opens.
struct PlayService {
    enum Slot {
        Chat,
        Tutorials,
        ShopOpening,
        Notifiers,
        Adventure,
        SpecialQuests,
        Unlocks,
        GuildSync,
        PushNotifications,
        ChatMessages,
        Count
    };
    PlayService(Slot slot, void (*run)(const Ptr<TeamSchema>& team, const LoginContext& context));
    static void RunAll(const Ptr<TeamSchema>& team, const LoginContext& context);
};

/// What features end when the connection to the game's servers is gone, wherever the player is.
struct ConnectionLost {
    explicit ConnectionLost(void (*run)());
    static void RunAll();
};

}  // namespace game
