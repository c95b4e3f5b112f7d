#pragma once

#include "battle/rules/stage/BattleViewParam.h"

namespace game {

class NS_Arena;
struct Arena_GameInfo;

/// Which game on a live server a battle is.
struct ArenaBattle : BattleFeature {
    explicit ArenaBattle(int32_t gameType) : gameType(gameType) {}
    int32_t gameType;
};

struct StartArenaBattleUtil {
    /// Tells the game server that the player goes along: nobody else is paid. Whoever has opened the room did so when he got ready. Of a
    /// refusal the player has heard before `refused` does.
    static void Begin(const NS_Arena& room, int32_t mainActorRace, Func<void()> then, Func<void()> refused = {});
    /// Into the battle of that room, which goes on without him: it may have begun while his line was down.
    static void ComeBack(const NS_Arena& room);
    /// Into the battle that a room's server has made ready. `jumpToBattle`: the present view is come back to; otherwise the battle takes
    /// its place.
    static void EnterLevel(const Arena_GameInfo& gameInfo, bool jumpToBattle);
};

}  // namespace game
