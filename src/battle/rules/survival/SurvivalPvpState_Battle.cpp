/*
 * Fights one door: brings the opponents in wave by wave, scores their deaths and calls Done when
 * the last wave is out and nobody holds the door any longer. SpawnOpponentActors picks the places
 * and sets one tween per slot; SpawnOpponent makes the actor when his tween fires. _awaited counts
 * the tweens still to come and _curWaveOppActors holds those who were made, and only together do
 * they tell a wave that is yet to appear from one in which nobody could be made. OnStartState has
 * to reset the wave number before it starts the first wave.
 */
#include <algorithm>
#include <cmath>

#include "account/hero/ActorDescTool.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/mind/AISystem.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/survival/SurvivalPvpState.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "engine/text/Format.h"

namespace game {
namespace {

// Neither of these two checks for null: the stage must have its layout, and the stage rows their
// survival data, before a battle starts.
const SurvivalPvpData& Rows() { return *StageRows().survivalPvpData; }
const StageLayout& Layout() { return *Stage::Instance()->Layout(); }

float Distance(Vec3 a, Vec3 b) { return std::hypot(a.x - b.x, a.z - b.z); }

/// Several of a race come through one door. The letter is drawn aside from the battle's dice, which it is none of.
String NameOf(int32_t race) {
    // The array has no closing zero, so its length goes along with it. A draw of 2 puts a space
    // and a C behind the race's name.
    const char letter[] = {' ', char('A' + MersenneTwister::Range(0, 25))};
    return Format("{0}{1}", ActorDescTool::GetActorName(race), std::string_view(letter, std::size(letter)));
}

// Asked of every actor in the battle, not just of the current wave's list, so survivors of earlier
// waves count as well. Traps, switches and cannons are left out, or one left standing would keep
// the door from being won.
bool HoldsDoor(const IActor& actor) {
    return !actor.IsDead() && !actor.HasTag(ModelViewerActor) && !ActorTypeUtil::IsNonCharacterType(actor.ActorType) && !actor.IsTrap() &&
           !actor.IsSwitch() && actor.Parameter().RaceType() != SurvivalPvpConsts::RaceTypeForCannon && actor.TeamFlag != TeamFlagType::Red;
}

GameCharacterCreateParam Opponent(const Ptr<ActorSchema>& who, const StartPoint& point, const List<int32_t>* buffs) {
    GameCharacterCreateParam param;
    param.schema = who;
    param.pos = point.Object().Position();
    // Only for the moment of creation: SpawnOpponent turns him towards our anchor if there is one.
    param.lookPos = *param.pos + Vec3{0, 0, 1};
    param.teamFlag = TeamFlagType::Blue;
    param.equipPresetIdx = int32_t(EquipPresetIdx::Pvp);
    param.aiAggressionTactics = 4;
    param.aiTargetTactics = 5;
    if (buffs) param.extraBuffOps = *buffs;
    return param;
}
IActor* Create(const GameCharacterCreateParam& param, int32_t points) {
    IActor* actor = GameCharacterMaker::Create(param);
    if (!actor) return nullptr;
    const auto* battle = Stage::Instance()->Battle() ? Stage::Instance()->Battle()->As<SurvivalPvpBattle>() : nullptr;
    if (battle && battle->attrTag) actor->ChangeParameter().SetRaceTag(battle->attrTag);
    // The points are fixed when he is made and travel with him. OnOpponentActorDead reads them
    // back and doesn't reckon them anew.
    SurvivalPvpContext::SetPointsFor(*actor, points);
    return actor;
}

}  // namespace

void SurvivalPvpState_Battle::OnStartState() {
    _curWave = _awaited = 0;
    StartNextWave();
}

void SurvivalPvpState_Battle::OnUpdate(float seconds) {
    // Once the door is beaten the clock must stand still, since the Sync state takes its time
    // score from the battle time.
    if (IsDone() || Context().IsForceEnded()) return;
    Context().UpdateBattleTime(seconds);
    SurvivalPvpState_GamePlay::OnUpdate(seconds);
    if (ShouldStartNextWave()) StartNextWave();
    else if (IsAllWaveDone()) Done();
}

// ---- waves ----

/// The next ones come when these are nearly beaten. Of a wave in which nobody could be made nothing is left to beat.
bool SurvivalPvpState_Battle::ShouldStartNextWave() const {
    // An empty list has two meanings: with somebody awaited the wave is still coming, with nobody
    // awaited it has failed and the next may start. Otherwise the health of all who appeared is
    // averaged, the dead and the vanished counting as 0. Four of them, two dead and two at 0.5 and
    // 0.3, give 0.8 / 4 = 0.2, and the next wave starts if the row's rate is higher than that.
    if (_curWave >= Context().MaxWaveInCurrentCycle()) return false;
    if (_curWaveOppActors.empty()) return _awaited == 0;
    float health = 0;
    for (const auto& actor : _curWaveOppActors) health += actor && !actor->IsDead() ? actor->CurHpRatio() : 0;
    return health / float(_curWaveOppActors.size()) < Rows().oppHpRateForNextWave;
}
void SurvivalPvpState_Battle::StartNextWave() {
    if (_curWave >= Context().MaxWaveInCurrentCycle()) return;
    // The number goes up even if there is no squad for it, so a missing wave isn't asked for a
    // second time.
    if (const Ptr<SquadSchema> squad = Context().GetOppWaveSquad(++_curWave)) SpawnOpponentActors(*squad);
}
// Besides an empty door this needs a living red hero. While all of ours are down the answer stays
// false, even with no opponent left. The loop can't stop at the first such hero, because somebody
// who holds the door may come later in the list.
bool SurvivalPvpState_Battle::IsAllWaveDone() const {
    if (_curWave != Context().MaxWaveInCurrentCycle() || (_curWaveOppActors.empty() && _awaited > 0)) return false;
    bool heroStands = false;
    for (const auto& actor : ActorManager::Instance().Actors()) {
        if (!actor) continue;
        if (HoldsDoor(*actor)) return false;
        heroStands |= actor->ActorType == ActorType::Hero && !actor->IsDead() && actor->TeamFlag == TeamFlagType::Red;
    }
    return heroStands;
}

void SurvivalPvpState_Battle::SpawnOpponentActors(const SquadSchema& squad) {
    constexpr float Apart = 0.5f;
    _curWaveOppActors.clear();
    _awaited = 0;
    // The blue point with id 0 marks the middle of the ring. Nobody steps out there: each way of
    // choosing points below leaves it out.
    const StartPoint* center = Layout().GetStartPointWithTeamFlag(TeamFlagType::Blue, 0);
    // Leaving here, or below for want of points, keeps the list empty and _awaited at 0, which
    // ShouldStartNextWave takes for a wave that is over.
    if (squad.slots.empty() || !center) return;
    const std::shared_ptr<ActorGroup> group = ActorGroup::Create(false);
    group->RemoveGroupAI(ActorGroup::AIType::Attack_Concentrate);
    group->AddGroupAI(ActorGroup::AIType::Attack_Free);

    const Vec3 middle = center->Object().Position();
    const ActorGroup* ours = Stage::PlayerGroup();
    const IActor* anchor = ours ? ours->DefaultAnchor() : nullptr;
    // Only the first wave of the first cycle appears near the middle, in an order drawn from the
    // cycle's own generator. Later ones come from points far enough from the company.
    std::vector<StartPoint*> points =
        Context().CurCycle() == 1 && _curWave == 1
            ? SurvivalPvpPlaces::GetRandomStartPointsInsideCircle(*center, Rows().oppSpawnInsideRange, Context().CurCycleRandom())
            : SurvivalPvpPlaces::GetStartPointsOutsideCircle(anchor ? anchor->Position() : middle, middle, Rows().oppSpawnOutsideRange,
                                                             squad.slots.size());
    if (points.empty())  // the company stands everywhere: then from any door
        for (StartPoint* point : Layout().GetAllStartPointsWithTeamFlag(TeamFlagType::Blue))
            if (point->id != 0) points.push_back(point);
    if (points.empty()) return;
    for (size_t i = 0; i < squad.slots.size(); ++i) {
        // Counted before the tween is set, so that the wave is known to be coming from the start.
        // They appear 0.5 apart and share points when there are too few: five slots on three
        // points use 0, 1, 2, 0, 1, and the fourth comes 1.5 after the first.
        ++_awaited;
        Stage::Instance()->GetTweens().After(
            this, float(i) * Apart,
            [this, group, wave = _curWave, slot = squad.slots[i], point = Ref<StartPoint>(points[i % points.size()])] {
            // The next wave can begin while tweens of the last are still to fire. Such a latecomer
            // is made all the same, but he mustn't lower the count of a wave he isn't part of.
            if (wave == _curWave) --_awaited;
            if (point && slot && !Stage::CurrentMode().IsEnded()) SpawnOpponent(group, *slot, *point);
        });
    }
}

void SurvivalPvpState_Battle::SpawnOpponent(const std::shared_ptr<ActorGroup>& group, const SquadSlotSchema& slot,
                                            const StartPoint& point) {
    // A slot carries just an actor id, so the lookups decide what he is: a hero if an opposing
    // team has him, else a monster. If neither can be made, his tween has lowered _awaited already
    // and the wave doesn't wait for him.
    IActor* actor = SpawnOpponentHero(slot, point);
    if (!actor) actor = SpawnOpponentMonster(slot, point);
    if (!actor) return;
    group->Add(*actor, slot.isControlActor);
    const ActorGroup* ours = Stage::PlayerGroup();
    if (const IActor* anchor = ours ? ours->DefaultAnchor() : nullptr) actor->LookAt(anchor->Position(), false);
    actor->Events().Died.Add(this, [this](IActor& fallen, IActor* killer) { OnOpponentActorDead(fallen, killer); });
    actor->SetCanTriggerInvokerDelegate([](const IActor&) { return false; });
    _curWaveOppActors.emplace_back(actor);
    // With waking, since unlike in ChangeActor nobody else switches his AI on again.
    LetArrive(*this, *actor, true);
}
IActor* SurvivalPvpState_Battle::SpawnOpponentHero(const SquadSlotSchema& slot, const StartPoint& point) {
    const Ptr<TeamSchema> team = Context().FindOppTeamWithActorId(slot.actorId);
    const Ptr<ActorSchema> hero = team ? team->FindActor(slot.actorId) : nullptr;
    // The extra buffs are chosen by cycle and by the race's position type, so without a race row
    // no hero is made. Teams led by the AI have their own table of buffs.
    const RaceData* race = hero ? RowOf::Race(hero->race) : nullptr;
    if (!race) return nullptr;
    const StageBalanceData& rows = StageRows();
    const int32_t cycle = Context().CurCycle();
    GameCharacterCreateParam param = Opponent(hero, point,
                                              team->isAI ? rows.GetSurvivalPvpAiHeroExtraBuffs(cycle, race->positionType)
                                                         : rows.GetSurvivalPvpOppHeroExtraBuffs(cycle, race->positionType));
    param.name = team->name;
    param.hpBarType = Context().IsOppLeader(hero->_id) ? HpBarType::Boss : HpBarType::Small;
    return Create(param, Context().CalcOppHeroScore(hero->_id));
}
IActor* SurvivalPvpState_Battle::SpawnOpponentMonster(const SquadSlotSchema& slot, const StartPoint& point) {
    const SurvivalPvpContext::Monster* monster = Context().FindMonsterWithActorId(slot.actorId);
    if (!monster) return nullptr;
    GameCharacterCreateParam param = Opponent(monster->actor, point, &monster->data->buffOps);
    param.type = ActorType::Npc;
    param.name = NameOf(monster->actor->race);
    param.hpBarType = monster->data->isBoss ? HpBarType::Boss : HpBarType::Small;
    IActor* actor = Create(param, Context().CalcMonsterScore(slot.actorId));
    if (actor) actor->AISystem().ChangeAIType(int32_t(ActorAIType::SurvivalPvp_Npc));
    return actor;
}

// Without a killer, or for somebody's summoned creature, there is neither score nor gimmick. Of
// the rest only bosses and leaders are announced, while points count for whoever has some.
void SurvivalPvpState_Battle::OnOpponentActorDead(IActor& actor, IActor* killer) {
    if (!killer || SummonSlave::MasterOf(actor)) return;
    const String& id = actor.Parameter().ActorId();
    if (Context().IsBossMonster(id) || Context().IsOppLeader(id)) Context().Fell(actor, killer, -1);
    if (const auto points = SurvivalPvpContext::PointsFor(actor); points > 0) Context().IncScore(points, false);
    GimmickManager().OnOppActorDead(actor);
}

// ---- places ----

std::vector<StartPoint*> SurvivalPvpPlaces::GetRandomStartPointsInsideCircle(const StartPoint& anchor, float range,
                                                                             MersenneTwister& random) {
    // Works on a list of its own, so the erasing leaves the layout's points alone. A point exactly
    // at the range is already outside.
    std::vector<StartPoint*> points = Layout().GetAllStartPointsWithTeamFlag(TeamFlagType::Blue);
    std::erase_if(points, [&](const StartPoint* point) {
        return point->id == anchor.id || Distance(point->Object().Position(), anchor.Object().Position()) >= range;
    });
    Shuffle(random, points);
    return points;
}

// Two different middles are in play: the range is measured from the company at anchorPos, the
// bearing around center. The result may be shorter than count or empty, and SpawnOpponentActors
// copes with both.
std::vector<StartPoint*> SurvivalPvpPlaces::GetStartPointsOutsideCircle(Vec3 anchorPos, Vec3 center, float range, size_t count) {
    if (count == 0) return {};
    const int width = 360 / int(count);
    std::vector<std::vector<StartPoint*>> sectors(count);
    for (StartPoint* point : Layout().GetAllStartPointsWithTeamFlag(TeamFlagType::Blue)) {
        const Vec3 at = point->Object().Position();
        if (point->id == 0 || Distance(at, anchorPos) <= range) continue;
        // 0 degrees is +z and 90 is +x. A point straight towards -x gives -90, made 270; with a
        // count of 4 the sectors are 90 wide, and as the upper edge belongs to a sector, it falls
        // into the third.
        float bearing = std::atan2(at.x - center.x, at.z - center.z) * 180 / Pi;
        if (bearing < 0) bearing += 360;
        for (size_t k = 0; k < count; ++k)
            if (bearing <= float(width * int(k + 1))) {
                sectors[k].push_back(point);
                break;
            }
    }
    size_t longest = 0;
    for (auto& sector : sectors) {
        // Within a sector the points nearest to the company come first.
        std::ranges::sort(sector, {}, [&](const StartPoint* point) { return Distance(point->Object().Position(), anchorPos); });
        longest = std::max(longest, sector.size());
    }
    std::vector<StartPoint*> chosen;
    // Takes one point from each sector per round, so that a crowded side can't use up the count.
    // Three sectors with points a and b, none, and c give a, c, b.
    for (size_t round = 0; round < longest; ++round)
        for (const auto& sector : sectors)
            if (round < sector.size() && chosen.size() < count) chosen.push_back(sector[round]);
    return chosen;
}

}  // namespace game
