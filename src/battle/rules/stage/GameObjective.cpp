/*
 * Decides when a battle is won or lost and which stars it earns, by small conditions that listen
 * to actors and the stage or are polled in each step. GameObjectiveCreator makes the object for a
 * condition, gives it its type and lets Set hook it up; the manager then keeps it among the
 * victories, the defeats or the stars. A victory or defeat that is attained calls back into the
 * manager, which tells the Stage. Conditions that hook heroes or props in Set see just those
 * present at that moment, so the actors must come first.
 */
#include "battle/rules/stage/GameObjective.h"

#include <algorithm>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/ActorPoints.h"
#include "battle/rules/stage/Stage.h"
#include "data/HeroRecords.h"
#include "engine/base/Log.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(GameObjectiveManager)

void GameObjective::Attain() {
    // The flag is set before the manager is asked, since its check reads this objective as well. A
    // second Attain ends here, so listeners may go on calling it; a retired objective ends here
    // too.
    if (std::exchange(_isAttained, true)) return;
    if (Type == GameObjectiveType::Defeat) GameObjectiveManager::Instance().CheckGameDefeat();
    if (Type == GameObjectiveType::Victory) GameObjectiveManager::Instance().CheckGameVictory();
}

namespace {

ActorManager& Actors() { return ActorManager::Instance(); }
GameMode& Mode() { return Stage::CurrentMode(); }
// None also stands for no stage at all, so conditions that wait for an undecided battle work
// without one.
BattleResult Result() {
    const Stage* stage = Stage::Instance();
    return stage ? stage->Result() : BattleResult::None;
}
void Decide(BattleResult result) {
    if (Stage* stage = Stage::Instance()) stage->Decide(result);
}

/// The player's heroes; in a battle without a player the side that stands for him.
std::vector<IActor*> Heroes() {
    // The fallen are not filtered out, as callers test Lives themselves. For an empty list none_of
    // and all_of are both true.
    std::vector<IActor*> heroes;
    if (const ActorGroup* team = Stage::PlayerGroup()) {
        for (const auto& hero : team->Actors())
            if (hero) heroes.push_back(hero.Get());
    } else {
        for (const auto& actor : Actors().Actors())
            if (actor && actor->TeamFlag == TeamFlagType::Red && actor->ActorType == ActorType::Hero) heroes.push_back(actor.Get());
    }
    return heroes;
}
bool Lives(const IActor* actor) { return !actor->IsDead(); }

// ---- who has fallen ----

/// Nobody is left, and nobody will come.
struct AllSpawnEnemyDead : GameObjective {
    void Set(const GameObjectiveParam&) override {
        Actors().ActorDied.Add(this, [this](IActor& actor) {
            // Without this flag a stage would be over before its first enemy has come. Whoever
            // isn't Red counts.
            anybodyFell |= actor.TeamFlag != TeamFlagType::Red;
            Check();
        });
        Actors().ActorDestroyed.Add(this, [this] { Check(); });
        // The last point may run dry only after the last one has fallen.
        if (Stage* stage = Stage::Instance()) stage->SpawnPointExpired.Add(this, [this] { Check(); });
    }
    void Check() {
        if (Result() == BattleResult::None && IsOver(Stage::Instance())) Attain();
    }
    virtual bool IsOver(const Stage* stage) const {
        return anybodyFell && !(stage && stage->HasSpawnPoint()) && !Actors().HasEnemyByTeamFlag(TeamFlagType::Red, false);
    }
    bool anybodyFell = false;
};
/// The same, by waves. Nobody need have fallen: the last ones may have got through.
struct AllWaveEnemyDead : AllSpawnEnemyDead {
    bool IsOver(const Stage* stage) const override { return stage && stage->IsAllWaveCleared(); }
};

struct AllPlayerDead : GameObjective {
    void Set(const GameObjectiveParam&) override {
        Actors().ActorDied.Add(this, [this](IActor&) {
            // Heroes are gathered anew at each death, so those who joined later count as well.
            // With no heroes at all, the first death of anybody attains it.
            if (std::ranges::none_of(Heroes(), Lives)) Attain();
        });
    }
};

struct ActorDead : GameObjective {
    void Set(const GameObjectiveParam& param) override {
        Actors().ActorDied.Add(this, [this, race = param.actorRaceType](IActor& actor) {
            if (actor.Parameter().RaceType() == race) Attain();
        });
    }
};

/// Whom one had to guard.
template <int32_t Tag>
struct TaggedActorDead : GameObjective {
    void Set(const GameObjectiveParam&) override {
        Actors().ActorDied.Add(this, [this](IActor& actor) {
            if (actor.HasTag(Tag)) Attain();
        });
    }
};

/// Things that break, by a blow after which they have nothing left.
struct PropBroked : GameObjective {
    // Props that come later are neither counted nor listened to. With a count of 2, the blow that
    // takes broken from 1 to 2 attains it.
    void Set(const GameObjectiveParam& param) override {
        for (const auto& prop : Actors().Actors()) {
            if (!prop || prop->ActorType != ActorType::Prop) continue;
            ++all;
            prop->Events().Damaged.Add(this, [this](IActor& hurt, const DamageInfo&) {
                if (hurt.CurHp() <= 0) ++broken;
                if (broken >= wanted) Attain();
            });
        }
        // Asked after the loop, since AllPropBroked answers with the number just counted. Where
        // there are no props, nothing is listened to and it stays unattained.
        wanted = Wanted(param);
    }
    virtual int32_t Wanted(const GameObjectiveParam& param) const { return param.count; }
    int32_t all = 0, broken = 0, wanted = 0;
};
struct AllPropBroked : PropBroked {
    int32_t Wanted(const GameObjectiveParam&) const override { return all; }
};

/// Whom one leads to his goal.
struct EscortTargetArrived : GameObjective {
    void Set(const GameObjectiveParam&) override {
        const Stage* stage = Stage::Instance();
        EscortPoint* point = stage && stage->Layout() ? stage->Layout()->GetEscortPoint() : nullptr;
        if (point)
            point->TriggerEntered.Add(this, [this](IActor& actor) {
                if (actor.HasTag(EscortTargetActor)) Attain();
            });
    }
};

struct ClearStageSubGoalGroup : GameObjective {
    void Set(const GameObjectiveParam& param) override {
        const Stage* stage = Stage::Instance();
        group = stage && stage->Layout() ? stage->Layout()->FindSubGoalGroup(param.subGoalGroupId) : nullptr;
    }
    void OnUpdate() override {
        // As a star it may be lost again, because stars are polled in each step; a victory or
        // defeat is no longer polled once attained. A group that wasn't found leaves it
        // unattained.
        if (group) SetAttained(group->CurSuccessCount() >= group->MaxSuccessCount());
    }
    Ref<StageSubGoalGroup> group;
};
struct Life : GameObjective {
    void Set(const GameObjectiveParam& param) override { value = param.count; }
    void OnUpdate() override {
        if (Mode().Life() == value) Attain();
    }
    int32_t value = 0;
};

// ---- time ----

struct TimeOver : GameObjective {
    void OnUpdate() override {
        // Once a result stands, a full progress no longer counts.
        if (Mode().Progress() >= 1 && Result() == BattleResult::None) Attain();
    }
};

struct WithinTimeLimit : GameObjective {
    void Set(const GameObjectiveParam& param) override { limit = param.time; }
    void OnUpdate() override {
        // Says nothing before time has run. As a star it is held from then on and lost past the
        // limit: with a limit of 90, a play time of 90 keeps it and 90.5 drops it.
        if (Mode().PlayTime() > 0) SetAttained(Mode().PlayTime() <= limit);
    }
    float limit = 0;
};

// ---- how it was fought ----

struct AllPlayerAlived : GameObjective {
    void OnUpdate() override { SetAttained(std::ranges::all_of(Heroes(), Lives)); }
};

struct CriticalCount : GameObjective {
    void Set(const GameObjectiveParam& param) override {
        for (IActor* hero : Heroes())
            hero->Events().Attack.Add(this, [this, wanted = param.count](IActor&, IActor&, const DamageInfo& blow) {
                // One count for all heroes together; a blow that isn't critical never reaches the
                // increment. With 3 wanted, the third critical one attains it.
                if (blow.isCritical && ++count >= wanted) Attain();
            });
    }
    int32_t count = 0;
};

/// By one hero alone.
struct ActorKillCount : GameObjective {
    void Set(const GameObjectiveParam& param) override {
        for (IActor* hero : Heroes())
            hero->Events().Kill.Add(this, [this, wanted = param.count](IActor& killer, IActor& fallen) {
                // Kept by actor id, not summed: with 3 wanted, two heroes with two kills each
                // attain nothing. Killing oneself doesn't count.
                if (&killer != &fallen && ++kills[killer.Parameter().ActorId()] >= wanted) Attain();
            });
    }
    Dict<String, int32_t> kills;
};

struct MaxDamage : GameObjective {
    void Set(const GameObjectiveParam& param) override {
        for (IActor* hero : Heroes())
            hero->Events().Attack.Add(this, [this, least = param.value](IActor&, IActor&, const DamageInfo& blow) {
                // Measures single blows: with a value of 500, two of 300 attain nothing, one of
                // 500 does.
                if (blow.amount >= least) Attain();
            });
    }
};

struct ActorIncluded : GameObjective {
    void Set(const GameObjectiveParam& param) override {
        for (const IActor* hero : Heroes())
            if (hero->Parameter().RaceType() == param.actorRaceType) Attain();
    }
};
struct RoleExcluded : GameObjective {
    void Set(const GameObjectiveParam& param) override {
        // Judged once, like ActorIncluded, so whoever joins later changes nothing. A hero without
        // race data doesn't break the rule.
        SetAttained(std::ranges::none_of(Heroes(), [&](const IActor* hero) {
            const RaceData* race = hero->Parameter().CachedRaceData();
            return race && int32_t(race->roleType) == param.roleType;
        }));
    }
};

/// Kept from the beginning, and lost with the first wrong skill.
struct SkillNotUsed : GameObjective {
    void Set(const GameObjectiveParam& param) override { Watch(param.skillTagType, false); }
    void Watch(int32_t tags, bool onlyThese) {
        // NotAttain takes this back for good, since nothing here attains it a second time.
        Attain();
        for (IActor* hero : Heroes())
            hero->Events().AnimationStateChanged.Add(this,
                                                     [this, tags, onlyThese](IActor& body, AnimationStateType, AnimationStateType next) {
                // States bound to no skill are passed over. One comparison serves both rules: with
                // onlyThese false, a skill that has the tags loses the objective; with true, a
                // skill that lacks them does.
                const Skill* skill = body.SkillSystem().GetBindingSkill(next);
                if (skill && skill->Data().HasTag(tags) != onlyThese) NotAttain();
            });
    }
};
struct OnlyDefaultAttackUsed : SkillNotUsed {
    void Set(const GameObjectiveParam&) override { Watch(int32_t(SkillTagType::DefaultSlot), true); }
};

// ---- of the whole battle ----

struct StageVictory : GameObjective {
    void OnUpdate() override {
        if (Result() == BattleResult::GameClear) Attain();
    }
};

struct ObjectivesAllAttained : GameObjective {
    void Set(const GameObjectiveParam& param) override { target = param.targetObjective; }
    void OnUpdate() override {
        const auto& all = GameObjectiveManager::Instance().GetObjectives(target);
        // Types that are neither victory nor defeat share one list, so the type is compared as
        // well. Where there is no objective of the target type, this counts as attained.
        SetAttained(std::ranges::all_of(all, [this](const auto& other) { return other->Type != target || other->IsAttained(); }));
    }
    GameObjectiveType target = GameObjectiveType::Victory;
};

// Never gives the bare base class, whose Set and OnUpdate do nothing; a condition that isn't
// listed gives null.
std::unique_ptr<GameObjective> Make(GameObjectiveConditionType condition) {
    using enum GameObjectiveConditionType;
    switch (condition) {
#define OBJECTIVE(name, ...) \
    case name:               \
        return std::make_unique<__VA_ARGS__>();
        // In this function the enumerators hide the types of the same name, so these are written
        // with struct in front. TaggedActorDead shares its name with no enumerator and needs none.
        OBJECTIVE(AllSpawnEnemyDead, struct AllSpawnEnemyDead)
        OBJECTIVE(AllWaveEnemyDead, struct AllWaveEnemyDead)
        OBJECTIVE(AllPlayerDead, struct AllPlayerDead)
        OBJECTIVE(ActorDead, struct ActorDead)
        OBJECTIVE(DefenseTargetDead, TaggedActorDead<DefenseTargetActor>)
        OBJECTIVE(EscortTargetDead, TaggedActorDead<EscortTargetActor>)
        OBJECTIVE(TimeOver, struct TimeOver)
        OBJECTIVE(WithinTimeLimit, struct WithinTimeLimit)
        OBJECTIVE(AllPlayerAlived, struct AllPlayerAlived)
        OBJECTIVE(CriticalCount, struct CriticalCount)
        OBJECTIVE(ActorKillCount, struct ActorKillCount)
        OBJECTIVE(MaxDamage, struct MaxDamage)
        OBJECTIVE(ActorIncluded, struct ActorIncluded)
        OBJECTIVE(RoleExcluded, struct RoleExcluded)
        OBJECTIVE(SkillNotUsed, struct SkillNotUsed)
        OBJECTIVE(OnlyDefaultAttackUsed, struct OnlyDefaultAttackUsed)
        OBJECTIVE(ObjectivesAllAttained, struct ObjectivesAllAttained)
        OBJECTIVE(StageVictory, struct StageVictory)
        OBJECTIVE(EscortTargetArrived, struct EscortTargetArrived)
        OBJECTIVE(PropBroked, struct PropBroked)
        OBJECTIVE(AllPropBroked, struct AllPropBroked)
        OBJECTIVE(ClearStageSubGoalGroup, struct ClearStageSubGoalGroup)
        OBJECTIVE(Life, struct Life)
        OBJECTIVE(Never, GameObjective)
#undef OBJECTIVE
        default:
            return nullptr;
    }
}

}  // namespace

std::unique_ptr<GameObjective> GameObjectiveCreator::Create(GameObjectiveConditionType condition, GameObjectiveType type,
                                                            const GameObjectiveParam& param) {
    auto objective = Make(condition);
    if (!objective) {
        LogError("no battle knows the objective " + std::to_string(int32_t(condition)) + " yet");
        return nullptr;
    }
    // Both must stand before Set, which may attain the objective at once. The default type is
    // Victory, so a star such as ActorIncluded would otherwise ask the manager for a victory while
    // it is being set up.
    objective->Condition = condition;
    objective->Type = type;
    objective->Set(param);
    return objective;
}

// ---- the judge ----

void GameObjectiveManager::AddObjective(std::unique_ptr<GameObjective> objective) {
    if (!objective) return;
    // Read before the pointer is moved away. Whatever is neither victory nor defeat goes to the
    // stars, where its place becomes its bit.
    const GameObjectiveType type = objective->Type;
    (type == GameObjectiveType::Victory ? _victory : type == GameObjectiveType::Defeat ? _defeat : _rank).push_back(std::move(objective));
}
void GameObjectiveManager::AddRankObjective(const List<Ptr<RankObjectiveData>>& rows) {
    constexpr int64_t Second = 1000;
    for (const auto& row : rows) {
        if (!row) continue;
        GameObjectiveParam param;
        // Rows give thousandths: 90000 becomes 90, which WithinTimeLimit compares with PlayTime.
        param.time = float(row->time / Second);
        param.count = row->count;
        param.value = row->value;
        param.actorRaceType = row->actorRaceType;
        param.roleType = row->roleType;
        param.skillTagType = row->skillTagType;
        param.targetObjective = GameObjectiveType(row->targetObjective);
        param.subGoalGroupId = row->subGoalGroupId;
        auto star = GameObjectiveCreator::Create(GameObjectiveConditionType(row->condition), GameObjectiveType(row->objective), param);
        // One that can't be earned yet keeps its place: the others' bits depend on it.
        if (!star) star = GameObjectiveCreator::Create(GameObjectiveConditionType::Never, GameObjectiveType::Rank);
        AddObjective(std::move(star));
    }
}

const GameObjectiveManager::Objectives& GameObjectiveManager::GetObjectives(GameObjectiveType type) const {
    return type == GameObjectiveType::Victory ? _victory : type == GameObjectiveType::Defeat ? _defeat : _rank;
}
void GameObjectiveManager::ResetAllObjectives() {
    // Retire makes later Attain calls return at once, so listeners that still fire decide nothing.
    // The objects are kept because a reset may come out of the Attain of one of them. The lists
    // must be cleared, since the moved pointers left in them are null and the checks would follow
    // them.
    for (Objectives* list : {&_victory, &_defeat, &_rank}) {
        for (const auto& objective : *list) objective->Retire();
        std::ranges::move(*list, std::back_inserter(_removed));
        list->clear();
    }
}

void GameObjectiveManager::CheckGameVictory() {
    // An empty list counts as all attained, so calling this without victory objectives clears the
    // battle. While disabled, objectives are still attained but decide nothing.
    if (!DisableVictoryObjectives && std::ranges::all_of(_victory, [](const auto& objective) { return objective->IsAttained(); }))
        Decide(BattleResult::GameClear);
}
void GameObjectiveManager::CheckGameDefeat() {
    if (!DisableDefeatObjectives && std::ranges::any_of(_defeat, [](const auto& objective) { return objective->IsAttained(); }))
        Decide(BattleResult::GameOver);
}
void GameObjectiveManager::Step() {
    _removed.clear();
    // Walked by index, with the size read each time, because an OnUpdate may attain, decide and so
    // lead to changes in these lists. Attained ones are skipped, so no poll takes a victory or
    // defeat back.
    for (Objectives* list : {&_victory, &_defeat})
        for (size_t i = 0; i < list->size(); ++i)
            if (!(*list)[i]->IsAttained()) (*list)[i]->OnUpdate();
    // Last, so that stars like ObjectivesAllAttained see what this step has just attained.
    UpdateRankObjectives();
}
void GameObjectiveManager::UpdateRankObjectives() {
    for (size_t i = 0; i < _rank.size(); ++i) _rank[i]->OnUpdate();
}
int32_t GameObjectiveManager::Rank() const {
    int32_t rank = 0;
    // The star at place i sets bit i: with the first and third attained, 1 | 4 gives 5.
    for (size_t i = 0; i < _rank.size(); ++i) rank |= int32_t(_rank[i]->IsAttained()) << i;
    return rank;
}

}  // namespace game
