/*
 * Keeps the books of a run: the door and its generator, the waves dealt from it, who of the
 * company has been used, the score and the gathered buffs. A door needs SetCycle first and
 * SetupOpponentSquads after it, since the waves are drawn from the generator that SetCycle seeds.
 * Changes to door, score and buffs go out as events. The company's states exist as current, sent
 * and confirmed copies, so that a report can leave out what is known already.
 */
#include "battle/rules/survival/SurvivalPvpContext.h"

#include <algorithm>

#include "account/hero/ActorPower.h"
#include "account/team/Session.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/survival/SurvivalPvpGimmick.h"
#include "data/BalanceManager.h"
#include "data/ExtraBuffOpUtil.h"
#include "data/HeroRecords.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"

namespace game {
namespace {

// The bonus is cut to a whole number: 33 points at a rate of 0.5 give 33 + 16 = 49. Without
// survival data the points stay as they are.
int32_t WithBonus(int32_t points, bool matters) {
    const Ptr<SurvivalPvpData>& data = StageRows().survivalPvpData;
    return matters && data ? points + int32_t(float(points) * data->killPlusScoreRate) : points;
}

}  // namespace

// ---- the door ----

void SurvivalPvpContext::SetCycle(int32_t cycle, int32_t cycleSeed) {
    // Listeners are called before the number changes, so CurCycle() still gives them the old door;
    // the new one is the argument. Setting the same door again raises no event but does restart
    // its generator.
    if (cycle != _curCycle) CycleChanged(cycle);
    _curCycle = cycle;
    _curCycleRandom.Initialize(cycleSeed);
}

// The degree, the number of waves and the dealing all use the door's generator, one after another.
// Changing that order, or drawing in between, would give other waves for the same seed.
void SurvivalPvpContext::SetupOpponentSquads(const List<Ptr<TeamSchema>>& teams) {
    _oppTeams = teams;
    _monsters = Empty;
    List<Ptr<ActorSchema>> pool = Empty;
    for (const auto& team : teams) {
        if (!team || team->actors.empty()) continue;
        pool.insert(pool.end(), team->actors.begin(), team->actors.end());
        if (const auto squad = team->GetSquad(SquadSchema::SurvivalPvpDefSquadIdx))
            for (const auto& slot : squad->slots)
                if (slot && slot->isControlActor) _oppLeaderIds[slot->actorId] = true;
    }
    const StageBalanceData& rows = StageRows();
    if (const SurvivalPvpDegreeData* degree = rows.GetSurvivalPvpRandomDegreeData(_curCycle, _curCycleRandom))
        for (const auto& data : degree->monsterDatas) {
            if (!RowOf::Race(data->raceType)) continue;
            const Ptr<ActorSchema> monster = GameCharacterMaker::MakeStranger(data->raceType, data->level);
            pool.push_back(monster);
            // Kept by id, so that a fallen actor can later be recognised as a monster and looked
            // up for boss rank and score.
            _monsters[monster->_id] = {monster, data};
        }
    for (const auto& actor : pool) ModelLoader::Instance().PreloadSoon(actor->race, actor->costume);
    const Ptr<Tuple2> range = rows.survivalPvpData ? rows.survivalPvpData->squadCntPerCycle : nullptr;
    const int32_t count = _curCycleRandom.Next(range ? range->x : 1, range ? range->y : 1);
    _oppWaveSquads = SurvivalPvpWaves::GetOrderedSquads(pool, SurvivalPvpWaves::SetOpponentSquads(count, pool, _curCycleRandom));
    // The dealt squads mix actors of all teams, so leadership is set by the ids gathered above and
    // not by the place in a wave.
    for (const auto& squad : _oppWaveSquads)
        for (const auto& slot : squad->slots) slot->isControlActor = IsOppLeader(slot->actorId);
}
Ptr<TeamSchema> SurvivalPvpContext::FindOppTeamWithActorId(const String& actorId) const {
    for (const auto& team : _oppTeams)
        if (team && team->FindActor(actorId)) return team;
    return nullptr;
}
bool SurvivalPvpContext::IsBossMonster(const String& actorId) const {
    const Monster* monster = FindMonsterWithActorId(actorId);
    return monster && monster->data->isBoss;
}

// Starts from 1, so a door without monsters still gives a usable level.
int32_t SurvivalPvpContext::StrongestLevel() const {
    int32_t level = 1;
    for (const auto& [_, monster] : _monsters) level = std::max(level, monster.actor->level);
    return level;
}

// ---- who comes up beside them ----

float SurvivalPvpContext::SpawnCtx::AlarmTimeBeforeSpawn() const {
    constexpr float Usual = 5, End = 30;
    return race == SurvivalPvpConsts::RaceTypeForWorldboss && type == SurvivalPvpWorldBossType::GameOver ? End : Usual;
}
/// Of two at once the one that was announced first is what people go on seeing.
void SurvivalPvpContext::TellArrivals() {
    // Going from the back lets an entry be erased without moving those still to be visited. The
    // alarm is copied because its place in the list is gone before the listeners hear of it.
    for (size_t i = SpawnAlarms.size(); i-- > 0;) {
        const SpawnCtx alarm = SpawnAlarms[i];
        // Entries for other doors stay in the list. With a spawn at 120 the usual notice comes
        // from 115 on, the 30-second one from 90 on.
        if (alarm.cycle != _curCycle || _battleTime < alarm.spawnTime - alarm.AlarmTimeBeforeSpawn()) continue;
        SpawnAlarms.erase(SpawnAlarms.begin() + int64_t(i));
        Arrives(alarm);
    }
}

// ---- the company ----

bool SurvivalPvpContext::IsChangeableActorExist() const {
    // Living and dead both count as used: with a team of ten and six of them assigned, four can
    // still come in.
    const auto used = std::ranges::count_if(_myActorStateTypes,
                                            [](const auto& entry) { return entry.value.type != SurvivalPvpActorStateType::NotAssigned; });
    return size_t(used) < Team().actors.size();
}
void SurvivalPvpContext::RankCompany() {
    std::vector<std::pair<int32_t, Ptr<ActorSchema>>> company;
    for (const auto& hero : Team().actors)
        if (hero) company.emplace_back(ActorPower::current ? ActorPower::current->CalcActorBattlePower(*hero, {}) : 0, hero);
    // The sort is stable, so equals keep their order in the team; without a power calculator
    // everybody counts 0 and the team's order stays.
    std::ranges::stable_sort(company, std::greater(), [](const auto& each) { return each.first; });
    _companyByPower = Empty;
    for (auto& [power, hero] : company) _companyByPower.push_back(std::move(hero));
}
// The list is sorted already, so the first unassigned hero is the strongest. Before RankCompany it
// is empty and the answer is null.
Ptr<ActorSchema> SurvivalPvpContext::StrongestReserve() const {
    const auto best = std::ranges::find_if(
        _companyByPower, [this](const auto& hero) { return GetActorStateType(hero->_id) == SurvivalPvpActorStateType::NotAssigned; });
    return best == _companyByPower.end() ? nullptr : *best;
}
List<Ptr<SurvivalPvpActorStateSchema>> SurvivalPvpContext::BuildChangedActorStates() {
    _sentMyActorStateTypes = _myActorStateTypes;  // whoever falls before the answer is there is told of next time
    List<Ptr<SurvivalPvpActorStateSchema>> changed = Empty;
    const ActorGroup* group = Stage::PlayerGroup();
    for (const auto& [id, state] : _myActorStateTypes) {
        const State* saved = _savedMyActorStateTypes.Find(id);
        // Only an unchanged state of somebody not alive is left out. The living are reported each
        // time, since their health may have changed while their state did not.
        if (saved && state.type != SurvivalPvpActorStateType::Alive && *saved == state) continue;
        const auto told = std::make_shared<SurvivalPvpActorStateSchema>();
        told->actorId = id;
        for (const auto& hero : group ? group->Actors() : std::vector<Ref<IActor>>())
            if (hero && hero->Parameter().ActorId() == id) {
                told->inSquad = true;
                told->hpRate = hero->IsDead() ? 0 : hero->CurHpRatio();
            }
        changed.push_back(told);
    }
    return changed;
}

// ---- what has been won ----

void SurvivalPvpContext::SetupScore(int32_t score) {
    const int32_t before = std::exchange(_score, score);
    ScoreChanged(before, _score, true);
}
void SurvivalPvpContext::IncScore(int32_t amount, bool isTimeScore) {
    const int32_t before = std::exchange(_score, _score + amount);
    ScoreChanged(before, _score, isTimeScore);
}
void SurvivalPvpContext::CreditTimeScore() {
    // The open amount is set to zero before it is added, so a second call adds nothing. Two doors
    // of 300 each that were never credited arrive as one step of 600.
    if (const int32_t amount = std::exchange(_uncredited, 0); amount > 0) IncScore(amount, true);
}
static const String Points = "survivalPoints";
int32_t SurvivalPvpContext::PointsFor(const IActor& opponent) { return opponent.Blackboard().Get<int32_t>(Points); }
void SurvivalPvpContext::SetPointsFor(IActor& opponent, int32_t points) { opponent.Blackboard().Set(Points, points); }
int32_t SurvivalPvpContext::CalcOppHeroScore(const String& actorId) const {
    return WithBonus(StageRows().GetSurvivalPvpOppHeroScore(_curCycle), IsOppLeader(actorId));
}
int32_t SurvivalPvpContext::CalcMonsterScore(const String& actorId) const {
    return WithBonus(StageRows().GetSurvivalPvpOppMonsterScore(_curCycle), IsBossMonster(actorId));
}
int32_t SurvivalPvpContext::CalcTimeScore(int32_t cycle, float playTime) {
    const StageBalanceData& rows = StageRows();
    const float perSecond = rows.survivalPvpData ? float(rows.survivalPvpData->timeScorePerSec) : 0;
    // With a limit of 120, a play time of 90.5 and 10 points per second this gives 295; past the
    // limit it gives 0, never a deduction.
    return int32_t(std::max(0.0f, (rows.GetSurvivalPvpTimeLimit(cycle) - playTime) * perSecond));
}

// ---- strength ----

void SurvivalPvpContext::AddNewBuff(int32_t extraBuff) {
    // One number carries both kind and amount. If 5 of a kind is held, 8 replaces it, while 3 or
    // another 5 is dropped without an event.
    if (extraBuff <= 0) return;
    const auto same = std::ranges::find_if(_buffValList, [extraBuff](int32_t known) {
        return ExtraBuffOpUtil::GetAbilityType(known) == ExtraBuffOpUtil::GetAbilityType(extraBuff);
    });
    if (same == _buffValList.end()) _buffValList.push_back(extraBuff);
    else if (ExtraBuffOpUtil::GetAbilityAmount(extraBuff) > ExtraBuffOpUtil::GetAbilityAmount(*same)) *same = extraBuff;
    else return;
    if (const ActorGroup* group = Stage::PlayerGroup())
        for (const auto& hero : group->Actors())
            if (hero && !hero->IsDead()) SetBuffToActor(*hero);
    BuffsChanged();
}
void SurvivalPvpContext::SetBuffToActor(IActor& hero) const {
    // Works on a copy, so that the buffs for this hero's position don't get into the list the
    // whole company shares. The hero is given the full list each time, not just what is new.
    List<int32_t> ops = _buffValList;
    const RaceData* race = hero.Parameter().CachedRaceData();
    const List<int32_t>* own = race ? StageRows().GetSurvivalPvpMyHeroExtraBuffs(race->positionType) : nullptr;
    if (own) ops.insert(ops.end(), own->begin(), own->end());
    hero.ChangeParameter().SetExtraBuffOps(ops);
}

}  // namespace game
