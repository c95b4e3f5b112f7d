/*
 * Carries one battle from its set-up to its verdict. Init picks one layout among the children,
 * builds the mode and listens to the actor manager, so that deaths reach the mode and the kill
 * list. Step then moves everything by a span of time, StartWave tells of the next wave, Decide
 * settles the result and Outcome sums it up. Init has to come first: until then _mode is a plain
 * GameMode and there is no layout.
 */
#include "battle/rules/stage/Stage.h"

#include <algorithm>
#include <climits>

#include "account/team/Session.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/fog/FogOfWar.h"
#include "battle/rules/stage/BattleStatManager.h"
#include "battle/rules/stage/BattleStatUtil.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/rules/stage/GameObjective.h"
#include "battle/rules/stage/MinionSpawnPoint.h"
#include "battle/rules/stage/SpawnPoint.h"
#include "battle/rules/stage/StageDropManager.h"
#include "core/MemoryUtility.h"
#include "data/BattleStatRecords.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(Stage)

Stage* Stage::Instance() { return static_cast<Stage*>(IStage::Current()); }

GameMode& Stage::CurrentMode() {
    static GameMode none;
    Stage* stage = Instance();
    return stage ? stage->Mode() : none;
}

void Stage::Init(const Ptr<BattleViewParam>& battle) {
    _battle = battle;
    Init(battle->modeType, battle->customLayoutId, battle->stageData);
    // After the other Init, which replaces _mode: set before it, the flag would go with the old
    // mode.
    _mode->NoObjectives = battle->noObjectives;
}
void Stage::Init(GameModeType modeType, int32_t customLayoutId, Ptr<const StageData> data) {
    _data = std::move(data);
    _mode = GameModeUtility::CreateGameMode(modeType);
    std::vector<StageLayout*> layouts;
    Object().GetAllInChildren(layouts, true);
    const auto find = [&](int32_t type, int32_t id) {
        for (StageLayout* layout : layouts)
            if (layout->modeType == type && (id == 0 || layout->customLayoutId == id)) return layout;
        return static_cast<StageLayout*>(nullptr);
    };
    // Whoever plans a fort sees it as those do who will attack it.
    const GameModeType ground = modeType == GameModeType::GuildFortressLayout ? GameModeType::GuildWarOffense : modeType;
    // From the most special to the plainest: with customLayoutId 7 and no such custom layout, the
    // mode's own is tried and then the Normal one. If that is missing too, chosen stays null and
    // every layout found is switched off.
    StageLayout* chosen = customLayoutId > 0 ? find(int32_t(GameModeType::Custom), customLayoutId) : nullptr;
    if (!chosen) chosen = find(int32_t(ground), 0);
    if (!chosen) chosen = find(int32_t(GameModeType::Normal), 0);
    for (StageLayout* layout : layouts) layout->Object().SetActive(layout == chosen);
    _layout = chosen;
    if (chosen) chosen->Init();
    // Listens before the spawn points are activated below, so that nobody who comes from them is
    // missed. A death without a killer, or by one who is no hero, does not count as a kill.
    ActorManager::Instance().ActorAdded.Add(this, [this](IActor& actor) {
        actor.Events().Died.Add(this, [this](IActor& fallen, IActor* killer) {
            if (killer && killer->ActorType == ActorType::Hero) CountKill(fallen);
        });
    });
    ActorManager::Instance().ActorDied.Add(this, [this](IActor& actor) { _mode->OnDead(actor); });
    BattleStatManager::Instance().Init();
    _mode->Init();
    if (!chosen) return;
    Object().GetOrAdd<StageDropManager>().Init(*chosen);
    if (!MemoryUtility::IsLowMemory()) chosen->Preload();
    if (!GameModeUtility::IsArenaMode(modeType)) chosen->ActivateSpawnPointsOnStart();
}

void Stage::OnStartBattle() {
    if (_layout) _layout->LateInitOnStartBattle();
    _mode->Start();
}

// ---- waves ----

bool Stage::StartWave(int wave) {
    if (wave < 0 || wave > _mode->MaxWave()) return false;
    // The queue also marks that telling is under way. If a listener of wave 1 starts wave 2, the
    // inner call only queues it and returns; the outer loop sets _wave to 2 once all have heard of
    // 1.
    _wavesToTell.push_back(wave);
    if (_wavesToTell.size() > 1) return true;  // one that the last has started: everybody hears of that one first
    while (!_wavesToTell.empty()) {
        _wave = _wavesToTell.front();
        WaveStartedEvent(_wave);
        _wavesToTell.erase(_wavesToTell.begin());
    }
    return true;
}
bool Stage::IsWaveDone(int wave) const {
    // With wave 3 running, 2 is done and 4 is not; the points are looked at for 3 alone.
    if (wave != _wave) return wave < _wave;
    const auto sends = [](const auto& point) { return point && point->spawnType == SpawnType::Wave && point->IsActive(); };
    return !_layout ||
           (std::ranges::none_of(_layout->SpawnPoints(), sends) &&
            std::ranges::none_of(_layout->All<MinionSpawnPoint>(), [](const auto& point) { return point && point->HasTasks(); }));
}
bool Stage::SkipWave() { return _mode->IsSkippableWave(_wave) && StartWave(_wave + 1); }
bool Stage::IsAllWaveCleared() const {
    return _wave >= _mode->MaxWave() && IsWaveDone(_wave) && !ActorManager::Instance().HasEnemyByTeamFlag(TeamFlagType::Red, false);
}

// ---- those who come ----

/// Of the groups in which enemies come.
static int CountGroups(const StageLayout* layout, bool (*counts)(const SpawnPoint& point)) {
    // Counts runs of equal groupId, so the points of a group have to stand next to each other
    // among those counted: 1, 1, 2 gives 2, but 1, 2, 1 would give 3.
    int count = 0, last = INT_MIN;
    if (layout)
        for (const auto& point : layout->SpawnPoints())
            if (point && point->spawnType != SpawnType::Chest && point->groupId != last && counts(*point)) {
                last = point->groupId;
                ++count;
            }
    return count;
}
// Without waves, a group that was activated stays counted after it expires, so the row of lamps
// does not shrink behind the player; points that expired unused drop out.
int Stage::LampCount() const {
    return _mode->HasWave()
               ? _mode->MaxWave()
               : CountGroups(_layout.Get(), [](const SpawnPoint& point) { return point.WasActivated() || !point.IsExpired(); });
}
int Stage::LitLamps() const {
    return _mode->HasWave() ? _wave : CountGroups(_layout.Get(), [](const SpawnPoint& point) { return point.WasActivated(); });
}
bool Stage::HasSpawnPoint() const { return _layout && (_layout->HasSpawnPoint() || _layout->HasCreateNpcActorPoint()); }
std::optional<Vec3> Stage::NextWavePosition(Vec3 from) const {
    if (!_layout) return std::nullopt;
    static thread_local std::vector<Vec3> way;  // kept for its room: minds ask in every step
    // A path that is found but empty gives no position; the centre of the next points is the
    // answer only where no path is found.
    if (_layout->FindWayPointPath(from, way)) return way.empty() ? std::nullopt : std::optional(way.front());
    return _layout->GetNextCenterOfSpawnPoints();
}

ActorGroup* Stage::FindAIGroup(int32_t layer) const {
    const auto found = std::ranges::find(_aiGroups, layer, [](const auto& group) { return group.first; });
    return found == _aiGroups.end() ? nullptr : found->second.get();
}
ActorGroup& Stage::GetAIGroup(int32_t layer) {
    if (ActorGroup* group = FindAIGroup(layer)) return *group;
    // The vector may move its pairs when it grows, but each group lives behind a shared_ptr, so
    // references given out earlier stay good.
    return *_aiGroups.emplace_back(layer, ActorGroup::Create(false)).second;
}

// ---- the player's side ----

void Stage::SetControlGroup(std::shared_ptr<ActorGroup> group) {
    if (_controlGroup == group) return;
    _controlGroup = std::move(group);
    ControlGroupChanged(_controlGroup.get());
}
bool Stage::IsVisible(TeamFlagType observer, const IActor& target) const { return FogOfWar::VisibleManager::IsVisible(observer, target); }

// ---- time ----

void Stage::OnUpdate() {
    if (!BattleManualUpdator::IsActivating()) Step(GetWorld().Clock().delta);
}
void Stage::Step(float seconds) {
    _tweens.Update(seconds, seconds);
    _mode->Update(seconds);
    // After the mode has moved on and before Stepped, so that listeners see who is visible in this
    // very step.
    FogOfWar::VisibleManager::Refresh();
    Stepped(seconds);
    if (GameObjectiveManager::HasInstance()) GameObjectiveManager::Instance().Step();
}

// ---- the end ----

void Stage::Decide(BattleResult result) {
    if (_result != BattleResult::None || _mode->IsEnded()) return;
    // Set before End, so that a Decide called from within it returns at the first line.
    _result = result;
    _mode->End();
    if (result == BattleResult::GameClear) GameObjectiveManager::Instance().UpdateRankObjectives();
    Decided(result);
}
void Stage::GiveUp() {
    // Set first, since Decided is raised inside Decide and its listeners may ask for the Outcome.
    _gaveUp = true;
    Decide(BattleResult::GameOver);
}

void Stage::CountKill(const IActor& actor) {
    if (actor.TeamFlag == TeamFlagType::Red || actor.ActorType == ActorType::Chest) return;
    const int32_t race = actor.Parameter().RaceType();
    const bool isElite = actor.HasTag(EliteActor);
    // One entry for each pair of race and elite: three common ones and one elite of race 2 make
    // two entries, with counts 3 and 1.
    for (const auto& kill : _kills)
        if (kill->raceType == race && kill->isElite == isElite) {
            ++kill->count;
            return;
        }
    KillDesc& first = *_kills.emplace_back(std::make_shared<KillDesc>());
    first.raceType = race;
    first.count = 1;
    first.isElite = isElite;
}

BattleOutcome Stage::Outcome() const {
    BattleOutcome outcome;
    outcome.battle = _battle;
    outcome.result = _result;
    outcome.gaveUp = _gaveUp;
    if (_controlGroup)
        for (const auto& hero : _controlGroup->Actors()) {
            if (!hero) continue;
            outcome.heroes.push_back(hero->Parameter().ActorId());
            (hero->IsDead() ? outcome.fallen : outcome.survivors).push_back(hero->Parameter().ActorId());
            outcome.races.push_back(hero->Parameter().RaceType());
        }
    outcome.kills = _kills;
    // The rank is asked for only after a win; otherwise it keeps its default.
    if (outcome.IsWon()) outcome.rank = GameObjectiveManager::Instance().Rank();
    outcome.seconds = _mode->PlayTime();
    outcome.statistics = BattleStatUtil::GetTold(_mode->Type);
    return outcome;
}

}  // namespace game
