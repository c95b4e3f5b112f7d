/*
 * Runs four kinds of hazard, each a small state machine on top of SurvivalPvpGimmick. The start of
 * a state announces or prepares a hazard, Update compares the battle time with the times from the
 * data and lets it act, and the end of a state puts it to sleep or clears it away. Positions come
 * from keyed points in the stage layout. Actors are held through Ref and tested before use, since
 * they can be gone before their hazard is. The classes stay private to this place, and the
 * factories at the end are the way to make them.
 */
#include <algorithm>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/HitArea.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/skill/ActionArg.h"
#include "battle/rules/skill/DamageCmd.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/survival/SurvivalPvpGimmick.h"
#include "data/PvpRecords.h"
#include "engine/object/Asset.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"

// Cannons, brambles, traps and the Last Curtain: what comes up in the ring against whoever stands there.

namespace game {
namespace {

std::vector<DummyPoint*> Places(const char* key) { return Stage::Instance()->Layout()->GetDummyPointsWithKey(key); }
// Takes the first point with this key, and the origin when the layout has none.
Vec3 PlaceOf(const char* key) {
    const DummyPoint* place = Stage::Instance()->Layout()->GetDummyPointWithKey(key, 0);
    return place ? place->Object().Position() : Vec3{};
}
Vec3 ForwardOf(const Component& marker) { return Rotate(marker.Object().Rotation(), {0, 0, 1}); }

// ---- cannons: they stay from door to door, until somebody breaks them ----

class SurvivalPvpGimmick_Cannon : public SurvivalPvpGimmick {
public:
    // The data row is kept by reference and must outlive the gimmick, while the layout name is
    // copied.
    SurvivalPvpGimmick_Cannon(SurvivalPvpContext& context, const SurvivalPvpGimmickCannonData& data, const String& layout)
        : SurvivalPvpGimmick(context, data.cycle), _data(data), _layout(layout) {}

    void OnStartState(SurvivalPvpStateType type) override {
        // No cycle check here: cannons from earlier cycles are still standing and have to sleep
        // too. Just the announcement belongs to their own cycle.
        if (type == SurvivalPvpStateType::Sync) Wake(false);
        else if (IsItsCycle()) Announce(SurvivalPvpConsts::RaceTypeForCannon, _data.time);
    }
    void OnEndState(SurvivalPvpStateType type) override {
        if (type == SurvivalPvpStateType::Sync) Wake(true);
    }
    void Update(float) override {
        if (!_spawned && IsTime(_data.time)) Spawn();
    }

private:
    void Spawn() {
        // Set before anything is made, so that a failed creation isn't tried again on every
        // update.
        _spawned = true;
        for (const DummyPoint* place : Places(_layout.c_str())) {
            IActor* cannon = SurvivalPvpActorCreator::Create(
                {.race = _data.race, .pos = place->Object().Position(), .forward = ForwardOf(*place), .level = _data.level});
            // Every place asks for the same race and level, so the first failure ends the whole
            // group.
            if (!cannon) return;
            // Place ids count from 1: id 1 gives FragPoint1 itself, id 2 the value after it.
            cannon->AITargetTactics = int32_t(AITargetTacticsType::FragPoint1) - 1 + place->id;  // each has a spot of the ring for itself
            _actors.emplace_back(cannon);
        }
    }
    /// Between two doors they hold their fire, and nobody may break them.
    void Wake(bool awake) {
        for (const auto& cannon : _actors) {
            if (!cannon || cannon->IsDead()) continue;
            cannon->AISystem().SetEnabled(awake);
            cannon->CantBeTarget = !awake;
        }
    }

    const SurvivalPvpGimmickCannonData& _data;
    String _layout;
    bool _spawned = false;
    std::vector<Ref<IActor>> _actors;
};

// ---- brambles: whoever stands in them is hurt again and again, whichever side he is on ----

class SurvivalPvpGimmick_DamageArea : public SurvivalPvpGimmick {
public:
    // The cycle is given apart from the row, because the row of the last cycle is used again for
    // later ones.
    SurvivalPvpGimmick_DamageArea(SurvivalPvpContext& context, int32_t cycle, const SurvivalPvpGimmickDamageAreaData& data)
        : SurvivalPvpGimmick(context, cycle), _data(data) {}

    void OnStartState(SurvivalPvpStateType type) override {
        if (type != SurvivalPvpStateType::Battle || !IsItsCycle()) return;
        // Blue comes first, so _actors[0] is the Blue root, which Run relies on. If either can't
        // be made, fewer than two are left and Update does nothing.
        for (const TeamFlagType side : {TeamFlagType::Blue, TeamFlagType::Red}) {
            IActor* root = SurvivalPvpActorCreator::Create(
                {.race = _data.race, .pos = PlaceOf("damageAreaActor"), .teamFlag = side, .hasBar = false, .thinks = false});
            if (!root) return;
            root->CantBeTarget = true;
            for (const auto& part : root->Object().Children()) part->SetActive(false);  // it is all under the floor
            _actors.emplace_back(root);
        }
    }
    void Update(float) override {
        constexpr float Warns = 4;
        // With startTime 10 and interval 3 the first run is due at max(10, 0 + 3) = 10 and the
        // marks appear at 6. After a run at 10.1 the next is due at 13.1, as the interval counts
        // from the real run and not from the planned time.
        const float next = std::max(_data.startTime, _lastRunTime + _data.interval);
        if (_actors.size() < 2 || !IsTime(next - Warns)) return;
        // The marks are made once and serve all later runs of this area.
        if (_marks.empty()) CreateWarningMark();
        if (!IsTime(next)) return;
        Run();
        _lastRunTime = Context().BattleTime();
    }
    void OnEndState(SurvivalPvpStateType type) override {
        if (type != SurvivalPvpStateType::Battle || !IsItsCycle()) return;
        for (const auto& root : _actors)
            if (root) root->DestroyActor(0);
        // An empty list also stops Update, which needs both roots.
        _actors.clear();
    }

private:
    /// Both sides know where not to stand.
    void CreateWarningMark() {
        const std::vector<DummyPoint*> places = Places("damageArea");
        for (const auto& root : _actors)
            for (const DummyPoint* place : places) {
                auto mark = std::make_unique<ActionArg::ShowWarningMark>();
                mark->key = String("bramble" + std::to_string(_marks.size()));
                mark->range = place->range;
                mark->dontRemoveOnSkillDone = true;
                // With three places, marks 0 to 2 are drawn and 3 to 5 are not.
                mark->dontRender = _marks.size() >= places.size();  // one side's are enough to see
                // The warning gets a bare pointer to the mark, so _marks has to keep the mark
                // alive. Holding it by unique_ptr leaves its address unchanged when the vector
                // grows.
                if (root)
                    root->ActionSystem().AddWarningInfo({.arg = mark.get(),
                                                         .pos = place->Object().Position(),
                                                         .dir = {},
                                                         .radius = place->range,
                                                         .duration = std::numeric_limits<float>::max()});
                _marks.push_back(std::move(mark));
            }
    }
    // There is no test of the team, which is why both sides get hurt. The roots themselves drop
    // out through CantBeTarget.
    static bool IsValidTarget(const IActor& actor) {
        return ActorTypeUtil::IsCharacterType(actor.ActorType) && !actor.HasTag(ShownActor) && !actor.IsTrap() && !actor.CantBeTarget &&
               !actor.IsDead() && actor.Parameter().MaxLife() <= 0;
    }
    // Gathers the victims first and strikes afterwards, so that a death can't disturb the walk
    // through the actor list. Whoever stands where two circles overlap is found once and hit once.
    void Run() {
        constexpr int32_t Complaints = 3;
        std::vector<Ref<IActor>> hurt;
        const std::vector<DummyPoint*> places = Places("damageArea");
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor && IsValidTarget(*actor) && std::ranges::any_of(places, [&](const DummyPoint* place) {
                return HitAreaUtility::IsIntesect({.type = HitAreaType::Circle, .value = place->range}, place->Object().Position(),
                                                  {0, 0, 1}, *actor);
            }))
                hurt.push_back(actor);
        for (const auto& actor : hurt) {
            // Tested again for each victim, because an earlier blow may have removed him or the
            // root.
            if (!actor || !_actors[0]) continue;
            // The rate is a percentage and the fraction is cut off: 250 hit points at a rate of 5
            // give 12.5, so 12 damage. The Blue root deals it, whichever side the victim is on.
            const int32_t amount = int32_t(actor->MaxHp() * _data.damageRatePerMaxHp / 100);
            _actors[0]->Exec(&DamageCmd::Create(_actors[0].Get(), *actor, amount, HitTypeDefine::Range));
            if (actor->IsDead()) continue;
            const int32_t words = BattleRandom::Range(1, Complaints + 1);
            actor->Events().Said(*actor, String("code.survivalpvpgimmick_damagearea." + std::to_string(words)));
        }
    }

    const SurvivalPvpGimmickDamageAreaData& _data;
    float _lastRunTime = 0;
    std::vector<Ref<IActor>> _actors;  // one for each side
    std::vector<std::unique_ptr<ActionArg::ShowWarningMark>> _marks;
};

// ---- traps: roots that come up in groups ----

class SurvivalPvpGimmick_Trap : public SurvivalPvpGimmick {
public:
    // The layout is placed when the gimmick is made, which can be long before its cycle. If the
    // asset is missing, _groups stays empty and no trap ever comes up.
    SurvivalPvpGimmick_Trap(SurvivalPvpContext& context, const SurvivalPvpTrapSpawnTimeData& times, const SurvivalPvpGimmickTrapData& data)
        : SurvivalPvpGimmick(context, times.cycle), _times(times), _race(data.race) {
        const Ptr<const Template> made =
            LoadAsset<const Template>("ui/prefab/SurvivalPvp/TrapSpawnPoint/SurvivalPvpTrapLayout_" + std::string(data.layout.View()));
        if (!made) return;
        _layout = &made->Instantiate(Stage::Instance()->GetWorld());
        _layout->SetPosition(PlaceOf("trap"));
        std::vector<SurvivalPvpTrapSpawnGroup*> groups;
        _layout->GetAllInChildren(groups, true);
        // Group and time are matched by index, so the groups must be in order of id: ids 3, 1, 2
        // become 1, 2, 3, and group 1 takes the first time.
        std::ranges::sort(groups, {}, [](const auto* group) { return group->id; });
        _groups.assign(groups.begin(), groups.end());
    }

    void Update(float) override {
        // A loop and not a single test, so groups that are due together come in one update: with
        // times 5, 5 and 9, two come at 5. The times should ascend, since a late one holds back
        // those behind it. Groups without a time never come.
        while (_next < _groups.size() && _next < _times.spawnTimeList.size() && IsTime(_times.spawnTimeList[_next]))
            if (const auto& group = _groups[_next++]) Spawn(*group);
    }
    void OnEndState(SurvivalPvpStateType type) override {
        if (type != SurvivalPvpStateType::Battle || !IsItsCycle()) return;
        for (const auto& trap : _actors)
            if (trap) SurvivalPvpActorCreator::LetGo(*trap);
        _actors.clear();
        // With no groups left, Update has nothing more to spawn.
        _groups.clear();
        if (_layout) _layout->Destroy();
    }

private:
    void Spawn(const SurvivalPvpTrapSpawnGroup& group) {
        // One trap for each child of the group; a child whose trap can't be made is passed over.
        for (const auto& place : group.Object().Children())
            if (IActor* trap = SurvivalPvpActorCreator::Create({.race = _race, .pos = place->Position(), .hasBar = false}))
                _actors.emplace_back(trap);
    }

    const SurvivalPvpTrapSpawnTimeData& _times;
    int32_t _race;
    Ref<GameObject> _layout;
    std::vector<Ref<SurvivalPvpTrapSpawnGroup>> _groups;  // as they come
    size_t _next = 0;
    std::vector<Ref<IActor>> _actors;
};

// ---- the Last Curtain: it comes for the slow and goes again, and later it ends the run ----

class SurvivalPvpGimmick_WorldBoss : public SurvivalPvpGimmick {
public:
    // Copies what it needs from the row and keeps no reference to it. The time has been drawn
    // already.
    SurvivalPvpGimmick_WorldBoss(SurvivalPvpContext& context, int32_t cycle, float time, const SurvivalPvpGimmickWorldBossData& data)
        : SurvivalPvpGimmick(context, cycle),
          _time(time),
          _race(data.race),
          _type(SurvivalPvpWorldBossType(data.type)),
          _remainedAttackCnt(data.attackCnt) {}

    void OnStartState(SurvivalPvpStateType type) override {
        if (type == SurvivalPvpStateType::Battle && IsItsCycle()) Announce(_race, _time, _type);
    }
    // The first update past _time spawns the boss. Later ones wait until Skill2 has run for 1.5
    // seconds and then strike, in the middle of the animation. The strike ends the fight by force,
    // which makes IsTime false, so it isn't repeated from here.
    void Update(float) override {
        constexpr float Falls = 1.5f;
        if (!IsTime(_time)) return;
        if (!std::exchange(_spawned, true)) Spawn();
        else if (_actor && _actor->AnimationSystem().CurState() == AnimationStateType::Skill2 &&
                 _actor->AnimationSystem().CurStateElapsedTime() >= Falls)
            GameEndAttack();
    }

private:
    bool EndsGame() const { return _type == SurvivalPvpWorldBossType::GameOver; }
    static bool IsMyTeamHero(const IActor& actor) {
        return actor.ActorType == ActorType::Hero && actor.TeamFlag == TeamFlagType::Red && !actor.HasTag(ShownActor) &&
               !actor.CantBeTarget && !actor.IsDead();
    }
    // Needs a living _actor, as the area is laid out from his position and facing.
    std::vector<Ref<IActor>> HeroesIn(const HitAreaData& area) const {
        std::vector<Ref<IActor>> heroes;
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor && IsMyTeamHero(*actor) && HitAreaUtility::IsIntesect(area, _actor->Position(), _actor->Forward(), *actor))
                heroes.push_back(actor);
        return heroes;
    }
    /// Where most of the company stand.
    Vec3 GetDirection() const {
        constexpr int Step = 20, Round = 360;
        Vec3 best = _actor->Forward();
        size_t most = 0;
        for (int angle = 0; angle < Round; angle += Step) {
            const size_t count = HeroesIn({.type = HitAreaType::Line, .value = 15, .value2 = 4, .angle = float(angle)}).size();
            if (count < most) continue;
            most = count;
            best = MathHelper::RotateVector(_actor->Forward(), float(angle));
        }
        return best;
    }

    void Spawn() {
        _actor = SurvivalPvpActorCreator::Create({.race = _race,
                                                  .pos = PlaceOf(EndsGame() ? "worldBossGameEnd" : "worldBossPanelty"),
                                                  .level = Context().StrongestLevel(),
                                                  .thinks = false});
        // Without an actor the hazard stays idle for good, because _spawned is already set.
        if (!_actor) return;
        _actor->CantBeTarget = _actor->AINoDead = true;
        _actor->ModelData().turnSpeed = 300;  // so much cloth doesn't whirl round
        _actor->LookAt(_actor->Position() + GetDirection() * 2.0f, true);
        // Going back to Stay1 means that the state before it has finished, and that drives the
        // whole sequence. The handler must be in place before the first Play, or the end of a
        // short animation could be missed.
        _actor->Events().AnimationStateChanged.Add(this, [this](IActor&, AnimationStateType from, AnimationStateType to) {
            if (to == AnimationStateType::Stay1) OnDone(from);
        });
        // Clears the spot where he has just appeared by pushing away heroes who stand too close.
        for (const auto& hero : HeroesIn({.type = HitAreaType::Circle, .value = 4}))
            hero->ActionSystem().Shove(_actor.Get(), _actor->Position(), {}, 4.5f, 0.7f, Ease::OutCubic, AnimationStateType::CriDamage1);
        Play(AnimationStateType::Action1);
    }
    /// What he can't do he has done.
    void Play(AnimationStateType state) {
        if (_actor->HasState(state)) _actor->AnimationSystem().ResetState(state, 0);
        else OnDone(state);
    }
    // Picks the next step from the one just finished. A penalty boss goes from Action1 through his
    // Skill1 attacks to a pause of one second, then Action2, and is removed. One that ends the
    // game goes from Action1 to Skill2 and is removed three seconds after it.
    void OnDone(AnimationStateType state) {
        constexpr float Stays = 1, Lies = 3;
        if (!_actor) return;
        if (state == AnimationStateType::Action1) {
            if (EndsGame()) Play(AnimationStateType::Skill2);
            else PaneltyAttack();
        } else if (state == AnimationStateType::Skill1) {
            if (_remainedAttackCnt > 0) return PaneltyAttack();
            Later(Stays, [this] { Play(AnimationStateType::Action2); });
        } else if (state == AnimationStateType::Skill2 && EndsGame()) {
            // Covers a Skill2 that is missing or shorter than the 1.5 seconds in Update. If the
            // strike has already come, this call returns at once.
            GameEndAttack();
            _actor->DestroyActor(Lies);
            // Letting go of him here makes pending deeds and later calls of OnDone do nothing
            // while the body still lies there.
            _actor = nullptr;
        } else if (state == AnimationStateType::Action2) {
            _actor->DestroyActor(0);
            _actor = nullptr;
        }
    }
    void PaneltyAttack() {
        constexpr float Aims = 1.5f;
        // With a count of 2 the calls see 2 and 1 and attack twice; OnDone then finds 0 and sends
        // him away. A count of 0 drops to -1 and leads to the same exit without an attack.
        if (_remainedAttackCnt-- <= 0) return OnDone(AnimationStateType::Skill1);
        const bool isFirst = std::exchange(_firstAttack, false);
        // Spawn has already turned him, so the first attack goes straight ahead with no delay.
        // Later ones choose a direction, then wait 1.5 seconds; the direction is fixed before the
        // wait, so heroes have time to step aside.
        const Vec3 direction = isFirst ? _actor->Forward() : GetDirection();
        if (!isFirst) _actor->LookAt(_actor->Position() + direction * 2.0f, false);
        Later(isFirst ? 0 : Aims, [this, direction] {
            const ActionTarget ahead{.type = ActionTargetType::Direction, .target = {}, .vec = direction};
            // A refused action brings no animation to wait for, so its end is reported by hand.
            if (!_actor->ActionSystem().ExecuteAction(AnimationStateType::Skill1, 0, ahead, {})) OnDone(AnimationStateType::Skill1);
        });
    }
    /// Whoever stands there and can be meant falls, and the run is over.
    void GameEndAttack() {
        if (Context().IsForceEnded()) return;
        // Works on a copy of the list, since the deaths may change the original during the loop.
        const std::vector<Ref<IActor>> all(ActorManager::Instance().Actors().begin(), ActorManager::Instance().Actors().end());
        for (const auto& actor : all)
            if (actor && IsMyTeamHero(*actor)) actor->Dead(_actor.Get());
        Context().SetForceEndTrue();
        Context().HideWanted();
    }
    template <class Deed>
    void Later(float seconds, Deed deed) {
        Stage::Instance()->GetTweens().After(this, seconds, [this, deed] {
            if (_actor) deed();
        });
    }

    float _time;
    int32_t _race;
    SurvivalPvpWorldBossType _type;
    int32_t _remainedAttackCnt;
    bool _spawned = false, _firstAttack = true;
    Ref<IActor> _actor;
};

}  // namespace

SurvivalPvpGimmickPtr SurvivalPvpHazards::Cannon(SurvivalPvpContext& context, const SurvivalPvpGimmickCannonData& data,
                                                 const String& layout) {
    return std::make_unique<SurvivalPvpGimmick_Cannon>(context, data, layout);
}
SurvivalPvpGimmickPtr SurvivalPvpHazards::DamageArea(SurvivalPvpContext& context, int32_t cycle,
                                                     const SurvivalPvpGimmickDamageAreaData& data) {
    return std::make_unique<SurvivalPvpGimmick_DamageArea>(context, cycle, data);
}
// The cycle comes from the times and not from the trap row. The times are held by reference and
// must outlive the gimmick; of the trap row just the race and the layout name are used.
SurvivalPvpGimmickPtr SurvivalPvpHazards::Trap(SurvivalPvpContext& context, const SurvivalPvpTrapSpawnTimeData& times,
                                               const SurvivalPvpGimmickTrapData& data) {
    return std::make_unique<SurvivalPvpGimmick_Trap>(context, times, data);
}
// The cycle may lie beyond that of the row, when a boss of the last cycle comes again.
SurvivalPvpGimmickPtr SurvivalPvpHazards::WorldBoss(SurvivalPvpContext& context, int32_t cycle, float time,
                                                    const SurvivalPvpGimmickWorldBossData& data) {
    return std::make_unique<SurvivalPvpGimmick_WorldBoss>(context, cycle, time, data);
}

}  // namespace game
