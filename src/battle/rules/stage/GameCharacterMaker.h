#pragma once

#include "battle/rules/actor/Character.h"
#include "battle/rules/actor/GameModeType.h"
#include "battle/rules/actor/HpBarType.h"
#include "engine/base/Func.h"

namespace game {

struct BattleViewParam;

struct ActorParameterTableData;
struct ActorSchema;
struct TeamSchema;

/// A tag of elites whose edges shine.
constexpr int32_t ShiningActor = 1 << 20;

/// Who is to appear in a battle, and how.
struct GameCharacterCreateParam {
    ActorType type = ActorType::Hero;
    Ptr<ActorSchema> schema;
    String name = Empty;
    int32_t equipPresetIdx = 0;
    int32_t aiAggressionTactics = 2, aiTargetTactics = 1;
    int32_t aiMaxTargeterCount = 0;  // who may mean him at once; 0: as usual, -1: any number
    List<int32_t> extraBuffOps;
    List<int64_t> extraSkills = Empty;  // type and level
    std::optional<Vec3> pos, lookPos;
    AnimationStateType startState = AnimationStateType::None;
    int32_t tag = 0;
    TeamFlagType teamFlag = TeamFlagType::None;  // None: as its kind usually stands
    HpBarType hpBarType = HpBarType::Auto;
    float curHp = 0;  // 0: all of it
    bool isImmortal = false, cantBeTarget = false, dontDestroyAfterDie = false, useAI = true;
    bool firstCreated = true;  // makes an entrance
    bool isNavMeshObstacle = false, useEliteRimEffect = false;
    IActor* summonMaster = nullptr;
    float summonDuration = 0;

    Func<Character&(GameObject&)> body;  // more than a plain Character, made on the figure

    // ---- somebody whom a server has brought: it has worked out what he can do ----
    int32_t netId = 0;         // by which every machine knows him; 0: he is this one's alone
    Func<void(IActor&)> bind;  // to that server, before he gets a mind
    std::optional<bool> controllable;
    float curMp = 0, fixedMaxHp = 0, fixedMaxMp = 0;
    float additionalHpRate = 0;
    Ptr<ActorParameterTableData> actorParameterTable;
    List<int32_t> globalBuffOps;
    int32_t raceTag = 0;  // 0: his race's
};

struct GameCharacterMaker {
    /// Who belongs to no company.
    static Ptr<ActorSchema> MakeStranger(int32_t race, int32_t level, int32_t costume = 0);
    /// Null when there is no model for it.
    static Character* Create(const GameCharacterCreateParam& param);
    /// Somebody who fights for his master, for so many seconds. Null when there is no model for it.
    static Character* CreateSlave(IActor& master, int32_t raceType, int32_t costumeType, int32_t level, float duration, Vec3 pos,
                                  Vec3 lookPos, AnimationStateType startState, const List<int32_t>& extraBuffOps);
    /// Somebody who only keeps his master company, for as long as he is there. Null when there is no model for it.
    static Character* CreatePet(IActor& master, int32_t raceType);
    /// The player's heroes of a squad, around a point, looking ahead. Null when the account has no such squad.
    static std::shared_ptr<ActorGroup> CreatePlayerTeam(const TeamSchema& team, const BattleViewParam& battle, Vec3 position, Vec3 lookAt);

    /// Adds a mind to those who get one. Called before the actor is announced.
    static inline void (*addAI)(IActor& actor) = nullptr;
};

/// Whoever shows something of fighters hears here of each who is being made, and adds systems or listens. He can fight already; his health
/// is still to come.
///
///     const FighterPart sounds([](IActor& actor) { actor.AddSystem<ActorSounds>(); });
struct FighterPart {
    explicit FighterPart(void (*add)(IActor& actor));
    static void AddAll(IActor& actor);
};

}  // namespace game
