/*
 * Creates somebody to be escorted and follows how far he still has to go. Init makes him, or
 * decides the battle as lost when the stage lacks what he needs. OnStart then gathers the heroes
 * and stops them from setting off invokers, which is left to him. OnUpdate measures the rest of
 * his way, and Progress turns it into a share. Init has to come first, because the placing and the
 * measuring both rely on the target it stores.
 */
#include <algorithm>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/stage/ActorPoints.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/GameModes.h"
#include "battle/rules/stage/GameObjective.h"
#include "battle/rules/stage/Stage.h"
#include "data/CommonRecords.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"

namespace game {
namespace {

/// Somebody goes his own way from the start to a goal, and has to arrive there alive. He alone sets off what waits along the road.
class GameMode_Escort : public GameMode_BattleContentsManual {
public:
    GameMode_Escort() { traits.shouldPlayReadyAnimation = traits.hasProgress = true; }
    // With 40 in total and 10 left this gives 0.75. A total of 0, as when no target was made,
    // counts as arrived and avoids the division.
    float Progress() const override { return _totalDistance > 0 ? 1 - _remainedDistance / _totalDistance : 1; }
    IActor* Ward() const override { return Target(); }
    bool UseDefaultPlayerTeamPosition() const override { return false; }
    /// Whoever comes near the road, wherever the others fight.
    std::optional<HeroWatch> WatchOf(IActor&) const override { return HeroWatch(); }

    void Init() override {
        GameMode_BattleContentsManual::Init();
        if (!CreateTarget()) Stage::Instance()->Decide(BattleResult::GameOver);
    }
    void SetObjectives() override {
        GameObjectiveManager& judge = GameObjectiveManager::Instance();
        judge.Add(GameObjectiveConditionType::EscortTargetArrived, GameObjectiveType::Victory);
        judge.Add(GameObjectiveConditionType::AllPlayerDead, GameObjectiveType::Defeat);
        judge.Add(GameObjectiveConditionType::EscortTargetDead, GameObjectiveType::Defeat);
    }
    void OnSpawn(IActor& actor) override {
        GameMode::OnSpawn(actor);
        if (actor.HasTag(EscortTargetActor)) ShowSubUI();
    }
    void ShowSubUI() override {
        GameMode::ShowSubUI();
        constexpr int32_t MissionTarget = 1;
        if (!Target()) return;
        ShowPanel({.name = "UIBattleEscortProgress", .about = _escortTarget});
        ShowPanel({.name = "UIBattleElapsedTime", .templateName = "UIBattleElapsedTimeAside"});
        ShowPanel({.name = "UIBattleTargetHp", .about = _escortTarget, .form = MissionTarget});
    }

protected:
    void OnStart() override {
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor && actor->ActorType == ActorType::Hero) actor->SetCanTriggerInvokerDelegate([](const IActor&) { return false; });
        PlaceHeroesAroundTarget();
    }
    void OnUpdate(float seconds) override {
        GameMode_BattleContentsBase::OnUpdate(seconds);
        // Measured no more once he is dead or the battle has ended, so Progress keeps its last
        // value.
        if (!IsEnded() && Target()) _remainedDistance = DistanceToGoal();
    }

private:
    /// False: the stage lacks what an escort needs.
    bool CreateTarget();
    void PlaceHeroesAroundTarget() const;
    // Null for a dead target as well as a missing one, so callers need a single test. The
    // reference itself stays set after his death.
    IActor* Target() const { return _escortTarget && !_escortTarget->IsDead() ? _escortTarget.Get() : nullptr; }
    float DistanceToGoal() const { return MathHelper::ActorDistanceWithRadius(_escortPoint->Object().Position(), *_escortTarget); }

    Ref<IActor> _escortTarget;
    Ref<EscortPoint> _escortPoint;
    float _totalDistance = 0, _remainedDistance = 0;
};
const ModeOf<GameMode_Escort> escort(GameModeType::Escort);

// Each failure returns before _escortTarget is set, so Target() stays null and neither panels nor
// distances are touched.
bool GameMode_Escort::CreateTarget() {
    Stage& stage = *Stage::Instance();
    const StageLayout* layout = stage.Layout();
    const StageData* data = stage.GetStageData();
    _escortPoint = layout ? layout->GetEscortPoint() : nullptr;
    if (!_escortPoint || !data || data->escortTargets.empty()) return false;
    // A start point meant for the escorted one is preferred; otherwise the first of the layout
    // serves.
    const StartPoint* start = layout->GetStartPointWithType(StartPointType::EscortTarget);
    if (!start) start = layout->GetFirstStartPoint();
    if (!start) return false;

    const Ptr<SpawnUnitData>& unit = data->escortTargets[size_t(BattleRandom::Range(0, int32_t(data->escortTargets.size())))];
    if (!unit) return false;
    GameCharacterCreateParam param;
    param.type = ActorType::Npc;
    // The upper bound of a draw is left out, as with the index above, hence the + 1: levels 3 to 5
    // are drawn by Range(3, 6). A unit without a level range gets level 1.
    param.schema = GameCharacterMaker::MakeStranger(
        unit->raceType, unit->level ? BattleRandom::Range(unit->level->x, unit->level->y + 1) : 1, unit->costumeType);
    param.extraBuffOps = unit->buffOps;
    param.pos = start->Object().Position();
    // OnSpawn knows him by this tag.
    param.tag = EscortTargetActor;
    param.isNavMeshObstacle = param.dontDestroyAfterDie = true;
    Character* target = GameCharacterMaker::Create(param);
    if (!target) return false;

    _escortTarget = target;
    target->SetCanTriggerInvokerDelegate([](const IActor&) { return true; });
    const std::optional<NavPath> path = PathFinder::FindPath(target->Position(), _escortPoint->Object().Position());
    // The first corner is where he stands, so the second is where the road leads him. Without a
    // path of two corners he keeps the direction he has.
    if (path && path->corners.size() > 1) target->LookAt(path->corners[1], true);
    // Needs both the target and the point stored above. Equal values make Progress begin at 0.
    _totalDistance = _remainedDistance = DistanceToGoal();

    constexpr float Rest = 3;  // the heroes see first whom they go with
    // The wait is set going here, during Init, and not when play begins.
    target->AISystem().SetEnabled(false);
    stage.GetTweens().After(target, Rest, [target] { target->AISystem().SetEnabled(true); });
    return true;
}

// Sets the heroes in a ring around the first way point, facing along the road. With fewer than
// three way points, or without heroes, layout or target, nobody is moved.
void GameMode_Escort::PlaceHeroesAroundTarget() const {
    static constexpr float Angles[] = {0, 60, -60, 145, -145};  // by the place in the formation, from where the road leads
    ActorGroup* heroes = Stage::PlayerGroup();
    const StageLayout* layout = Stage::Instance()->Layout();
    if (!heroes || !layout || !_escortTarget || layout->All<WayPoint>().size() < 3) return;
    const auto place = [&](size_t index) { return layout->All<WayPoint>()[index]->Object().Position(); };
    // The factor 1, 0, 1 takes out the height, so a slope between the first two way points tilts
    // neither the ring nor the heroes' gaze.
    const Vec3 origin = place(0), ahead = Normalized((place(1) - origin) * Vec3{1, 0, 1});
    const std::vector<Formation::Unit>& units = heroes->Formation().Units();
    for (const auto& hero : heroes->Actors()) {
        if (!hero) continue;
        const auto unit = std::ranges::find(units, hero.Get(), [](const Formation::Unit& one) { return one.actor.Get(); });
        // A hero who isn't in the formation gets the index past its end. The limit turns that,
        // like any place after the fifth, into 4, which is the angle -145.
        const size_t index = std::min(size_t(unit - units.begin()), std::size(Angles) - 1);
        // Radii of 0.5 and 0.4 give 1.9 between the centres, which leaves 1 between the two
        // bodies.
        const float away = _escortTarget->Radius() + hero->Radius() + 1;
        constexpr float Range = 5;
        hero->SetPosition(
            PathFinder::SamplePositionWithPathValidation(origin, origin + MathHelper::Rotate(ahead, Angles[index]) * away, Range));
        // Comes after SetPosition, since the point looked at is reckoned from the new place. All
        // look the same way, not at the target.
        hero->LookAt(hero->Position() + ahead * 2.0f, true);
    }
}

}  // namespace
}  // namespace game
