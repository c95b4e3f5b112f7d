#pragma once

#include <vector>

#include "arena/net/ArenaExtensions.h"
#include "arena/server/GameHost.h"
#include "engine/base/Math.h"

namespace Arena::Protocol {
class ActorInfo;
class ExecCmd;
}  // namespace Arena::Protocol

namespace game {
enum class ActorConditionType : int32_t;
enum class ConditionKeepType : int32_t;
struct KillRewardData;
}  // namespace game

namespace game::Arena::Virtual {

class SpawnPoint;
class World;

/// What is settled when somebody enters the world. Clients are told, and make the same figure of it.
struct ActorTraits {
    NetActorType type = NetActorType::Hero;
    int32_t teamFlag = 0;
    Vec2 startPos;  // on the ground: x and z
    float angle = 0;
    String name = Empty;
    String guildName = Empty;
    bool isAi = false;  // led by a mind, not by a player
    int32_t startPositionIdx = 0;

    int32_t aiTargetTactics = 0, aiAggressionTactics = 0;
    float keepRange = 0;
    int32_t masterId = 0;
    SpawnPoint* spawnPoint = nullptr;
    Ptr<const KillRewardData> reward;
    List<int64_t> extraSkills = Empty;
    List<int32_t> extraBuffOps = Empty;        // see ExtraBuffOpUtil
    List<float> cantBeTargetPatterns = Empty;  // shares of health at which he can't be hit any more, from the last one on
    List<float> spawnPhases = Empty;           // the same, at which he calls for help and waits until it has fallen
    int32_t raceTag = 0;
    int32_t petRace = 0;
    bool enableAI = true, isImmortal = false;
};

/// Somebody in a world as its server knows him.
///
/// Clients play his deeds and report them in batches. He keeps what they must agree on: health, lives, deaths and revivals, levels, and the
/// few conditions that keep harm away.
class Actor {
public:
    /// `maxHp` 0: worked out from the hero's record.
    Actor(World& world, ActorTraits traits, Ptr<ActorSchema> schema, int32_t maxHp = 0);

    int32_t Id() const { return _id; }  // 0 until he has entered
    NetActorType Type() const { return traits.type; }
    const ActorTraits& Traits() const { return traits; }
    const ActorSchema& Schema() const { return *_schema; }
    const String& TeamId() const;
    int32_t TeamFlag() const { return traits.teamFlag; }
    int32_t RaceType() const;
    int32_t Level() const;
    bool IsHero() const { return traits.type == NetActorType::Hero; }
    bool IsNpc() const;  // a boss, too, but no guardian, minion or chest
    bool IsAi() const { return traits.isAi; }
    Vec2 Pos() const { return _pos; }
    /// Where he says that he is, and where he goes from there. Nobody gets further than he can have run or leapt since.
    void SetPos(Vec2 pos, Vec2 goal);
    void SetPos(Vec2 pos) { SetPos(pos, pos); }
    /// He looks that way: whoever comes later sees him so. Nowhere: as before.
    void Turn(Vec2 way);
    /// He may have come by there by now, as far as anybody knows: he only tells where he turns.
    bool CanBeAt(Vec2 place, float range) const;
    void FillInfo(::Arena::Protocol::ActorInfo& info) const;

    // ---- health ----

    float Hp() const { return _hp; }
    float MaxHp() const { return _maxHp; }
    bool IsDead() const { return _dead; }
    bool HasLife() const { return _maxLife > 0; }  // then blows are counted, not their strength
    int32_t Life() const { return _life; }
    int32_t TotalDeath() const { return _totalDeath; }
    /// False when there was nothing to heal.
    bool IncreaseHp(float amount);
    /// False when nobody can hurt him now. Whoever wants him to fall calls PostDecreaseHp once the blow has been told.
    bool PreDecreaseHp(float amount, Actor* attacker);
    void PostDecreaseHp(Actor* attacker);
    /// Heals by the server's own decision, and says so.
    void Recovery(float hpAmount);
    void Suffer(float hpAmount);
    /// He is whole afterwards.
    void SetAdditionalHpRate(float rate);
    int64_t LastBattleTime() const { return _lastBattleTime; }
    bool recovering = false;  // by himself, because nobody has fought him for long

    /// So much of it can be true: by his attack, with much room for skills, luck and what a battle lends him.
    float MayDeal(float damage);
    /// The same for a whole battle, times his attack: there luck evens out.
    static double MostDealtIn(double seconds);
    /// Before skills and luck.
    static float AttackOf(int32_t gameType, const Ptr<ActorSchema>& schema, const List<int32_t>& extraBuffOps);

    // ---- who can be hit ----

    bool CantBeTarget() const { return _cantBeTarget > 0; }
    /// Counted: twice on needs twice off.
    void EnableCantBeTarget(bool value);
    void ChangeImmortal(bool value);
    void EnableAi(bool value, bool notify);

    // ---- death and after ----

    bool SelfDestruct();
    /// Leaves without dying.
    void Despawn();
    /// The present death counts. `isFree`: only as often as it costs nothing.
    bool CanRevive(bool isFree) const;
    void Revive();
    /// At his place and whole, fallen or not.
    void StandUp();
    /// A new round begins: what others have struck before, and is told late, no longer counts.
    void BeginAnew();
    bool IsRetired() const { return _isRetired; }
    void Retire() { _isRetired = true; }
    int32_t revivalWait = 0;  // of the world: he may come back for so long

    // ---- what he gains ----

    void IncExp(int32_t gain);
    void AddBuff(int32_t uniqueBuffId, int32_t type, int32_t value, int32_t keepTime, bool isTeams);
    void AddBuffOnSpawn(int32_t type, int32_t value, int64_t keepTime);

    /// Applies a batch of his deeds in its own order, and writes what has come of them into `relayed`, for everybody.
    void ExecCmd(::Arena::Protocol::ExecCmd& batch, ::Arena::Protocol::ExecCmd& relayed);

    /// What a battle's report tells of a hero.
    struct Tally {
        int32_t kill = 0, death = 0, assist = 0;
        float damageDealt = 0, maxDamageDealt = 0, physicalDamageDealt = 0, magicDamageDealt = 0;
        float damageTaken = 0, physicalDamageTaken = 0, magicDamageTaken = 0;
        float healed = 0, heal = 0, drainedHp = 0, losedHp = 0, exploitedHp = 0;
        int32_t criticals = 0, evades = 0;
    };
    Tally tally;

private:
    friend class World;
    friend struct WorldRequests;
    friend struct Deeds;  // one function for each kind of command
    struct Buff {
        int32_t uniqueBuffId, type, value;
        int64_t endTime;  // -1: for good
        bool isTeams;
    };
    struct MockActorConditionInfo {
        ActorConditionType type;
        int64_t endTime;  // 0: not by time
    };
    struct AttackerInfo {
        int32_t id;
        int64_t time;
    };
    struct Area {
        int32_t id;
        Vec2 pos;
        int32_t attachTarget;
        String argKey;
        int64_t endTime;
    };

    void _Die(Actor* killer);
    /// What he has laid out, what he has given to whole sides and what was upon him end with his body.
    void EndDeeds();
    int32_t CalcMaxHp() const;
    std::vector<Actor*> GetAttackersSince(int64_t time, const Actor* except) const;
    void ProcessAfterSlaveDied();
    void EndSlavery();
    bool ApplyEvade(const Actor& attacker, int32_t evadeChance);
    bool HasCondition(ActorConditionType type) const;
    bool IsDamageImmune(int32_t damageType) const;
    void AddCondition(ActorConditionType type, ConditionKeepType keepType, float keepTime);
    bool RemoveCondition(ActorConditionType type);

    World& _world;
    int32_t _id = 0;
    ActorTraits traits;
    Ptr<ActorSchema> _schema;
    Vec2 _pos, _goal;
    float _angle = 0;
    int64_t _movedAt = 0, _begunAt = 0;
    int64_t _toldOf = 0;  // when he did what he is telling now; 0: nobody says
    float _hp = 0, _maxHp = 0, _additionalHpRate = 0;
    float attack = 0;        // before skills and luck; 0: not worked out yet
    double strength = 0;     // times his attack: what he may deal out now
    double struckAt = -1e9;  // of the world's own time
    int32_t _life = 0, _maxLife = 0, _totalDeath = 0;
    bool _dead = false, _isRetired = false, _isInSpawnPhase = false;
    int32_t _cantBeTarget = 0;
    int64_t _lastBattleTime = 0, _lastEvadeTime = 0, _lastDeadTime = 0;
    int32_t startArea = 0;  // of which side he stands in one
    std::vector<Buff> _buffs;
    std::vector<MockActorConditionInfo> _conditions;
    std::vector<AttackerInfo> _attackers;
    int32_t farewell = 0;  // of the world: when a summon goes by itself
    std::vector<Area> areas;
};

}  // namespace game::Arena::Virtual
