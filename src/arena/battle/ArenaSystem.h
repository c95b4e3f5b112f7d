#pragma once

#include <vector>

#include "battle/rules/actor/ActorSystem.h"
#include "core/RecordBasics.h"

namespace game {

struct GameResourceData;
struct KillRewardData;

/// What a live server tells of one fighter, beyond what every fighter has: deaths and revivals, what it has given him, what he is worth.
class ArenaSystem : public ActorSystem {
public:
    /// Stays listed when it has ended, as the panels show it.
    struct Buff {
        int32_t type = 0, val = 0;  // ActorAbilityType
        int64_t endTime = -1;       // server tick; below 0: without end
        bool isTeams = false;       // everybody of the side has it
        int32_t uniqueBuffId = 0;   // 0: none; another one of that id replaces it
    };

    void Init(IActor& actor) override;
    static ArenaSystem* Of(const IActor& actor);

    void AddBuff(const Buff& buff);
    const std::vector<Buff>& Buffs() const { return _buffs; }

    bool EnableAI = true;
    bool IsBot = false;
    String GuildName = Empty;
    List<Ptr<KillRewardData>> KillRewards = Empty;
    bool HasTeamBuffReward() const;

    // ---- deaths ----
    int32_t TotalDeath = 0;
    int64_t LastDeadTime = 0;  // server tick
    int32_t ReviveCount() const { return TotalDeath - 1; }
    /// Seconds until his server revives him by itself.
    float ReviveDuration() const;
    /// Counts from his death, however long ago that was.
    void AwaitRevival();
    /// He is down, and may still come back.
    bool CanRevive() const;
    /// And the player decides about it here and now.
    bool CanReviveDirectly() const;
    /// Of this many falls; may be below 0.
    int32_t GetRemainFreeReviveCount() const;
    int32_t GetRemainCrystalReviveCount() const;
    bool CanFreeRevive() const { return GetRemainFreeReviveCount() > 0; }
    bool CanCrystalRevive() const { return GetRemainCrystalReviveCount() > 0; }
    Ptr<GameResourceData> GetReviveCost() const;  // null: it can't be bought

private:
    IActor* _body = nullptr;
    std::vector<Buff> _buffs;
    int64_t _reviveTime = 0;  // client tick
};

}  // namespace game
