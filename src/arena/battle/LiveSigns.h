#pragma once

#include "arena/net/ArenaNet.h"
#include "engine/base/Hook.h"

namespace Arena::Protocol {
class ShowEmoticonNotifyMsg;
class ShowMedalNotifyMsg;
class StartSuddenDeathNotifyMsg;
}  // namespace Arena::Protocol

namespace game {

class IActor;

/// What players show each other over their heads: the sender, too, sees his own only when the server has it.
struct LiveSigns {
    /// Someone shows an emoticon (an item's type), or a medal (MedalUtil).
    static inline Hook<void(IActor&, int32_t)> emoticon{"LiveSigns::emoticon", "signs over heads"};
    static inline Hook<void(IActor&, int32_t)> medal{"LiveSigns::medal", "signs over heads"};
    /// The one over whom the player's own are seen: in a battle, a yard, a square. Null: he isn't there.
    static IActor* OwnHero();
    /// Sends the player's best medal over his own hero, if he has one. Once wherever he arrives.
    static void ShowBestMedal(NetworkService& service);
};

namespace ArenaNet {

struct ShowEmoticon : Command<ArenaPacketId::NET_ACTOR_SHOW_EMOTICON_REQUEST> {
    void Request(const IActor& actor, int32_t itemType);
};
struct ShowMedal : Command<ArenaPacketId::NET_ACTOR_SHOW_MEDAL_REQUEST> {
    void Request(const IActor& actor, int32_t medalType);
};
struct OnShowEmoticon : ResponseEx<ArenaPacketId::NET_ACTOR_SHOW_EMOTICON_NOTIFY, ::Arena::Protocol::ShowEmoticonNotifyMsg> {
    void Process(const ::Arena::Protocol::ShowEmoticonNotifyMsg& told) override;
};
struct OnShowMedal : ResponseEx<ArenaPacketId::NET_ACTOR_SHOW_MEDAL_NOTIFY, ::Arena::Protocol::ShowMedalNotifyMsg> {
    void Process(const ::Arena::Protocol::ShowMedalNotifyMsg& told) override;
};
struct OnStartSuddenDeath : ResponseEx<ArenaPacketId::NET_ARENA_START_SUDDEN_DEATH_NOTIFY, ::Arena::Protocol::StartSuddenDeathNotifyMsg> {
    void Process(const ::Arena::Protocol::StartSuddenDeathNotifyMsg& told) override;
};

}  // namespace ArenaNet
}  // namespace game
