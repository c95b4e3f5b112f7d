#pragma once

#include "arena/net/ArenaNet.h"
#include "engine/base/Math.h"

namespace Arena::Protocol {
class DropPotionNotifyMsg;
class UsePotionNotifyMsg;
}  // namespace Arena::Protocol

namespace game {

/// Potions that a live server has laid down. Whoever walks into one asks for it; who has it, the server says.
struct LivePotions {
    static void Create(int32_t netId, engine::Vec3 position);
    static void Remove(int32_t netId);
    static void RemoveAll();
    /// What mends him now is the potion that he has just drunk. Ask once for each mending.
    static bool HasMended(int32_t actorId);
};

namespace ArenaNet {

struct UsePotion : Command<ArenaPacketId::NET_ARENA_USE_POTION_REQUEST> {
    void Request(int32_t actorId, int32_t id);
};
struct OnDropPotion : ResponseEx<ArenaPacketId::NET_ARENA_DROP_POTION_NOTIFY, ::Arena::Protocol::DropPotionNotifyMsg> {
    void Process(const ::Arena::Protocol::DropPotionNotifyMsg& told) override;
};
struct OnUsePotion : ResponseEx<ArenaPacketId::NET_ARENA_USE_POTION_NOTIFY, ::Arena::Protocol::UsePotionNotifyMsg> {
    void Process(const ::Arena::Protocol::UsePotionNotifyMsg& told) override;
};

}  // namespace ArenaNet
}  // namespace game
