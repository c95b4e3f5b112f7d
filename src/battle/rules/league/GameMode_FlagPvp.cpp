/*
 * Runs the league battle: it sets up both squads on their grid, brings in reserves for the fallen
 * and adds buffs as time passes. OnStart prepares the shared buff list and then both sides through
 * SetUp and Create; each hero's Died event leads back to OnDied, which may call Create again for a
 * reserve. OnUpdate carries the buffs, the fallen and the reserves' delays forward. The Grand mode
 * repeats this for several squads, and the list of its finished rounds also tells which squad is
 * next.
 */
#include "battle/rules/league/GameMode_FlagPvp.h"

#include <algorithm>
#include <limits>

#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/rules/league/FlagPvpObjectives.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/MissionRecords.h"
#include "data/StageRecords.h"

namespace game {
namespace {

const ModeOf<GameMode_FlagPvpNormal> normal(GameModeType::FlagPvpNormal);
const ModeOf<GameMode_FlagPvpGrand> grand(GameModeType::FlagPvpGrand);

constexpr float DissolveDelay = 4;

const StartPoint* StartOf(TeamFlagType side) {
    const StageLayout* layout = Stage::Instance()->Layout();
    const StartPoint* own = layout ? layout->GetStartPointWithTeamFlag(side, 0) : nullptr;
    // A layout without a start for this side lends its first one; without a layout there is none,
    // and Create gives up.
    return own || !layout ? own : layout->GetFirstStartPoint();
}
/// Skills that are pressed: those may have to wait at the start.
void RestartCooldowns(IActor& actor) {
    for (Skill* skill : actor.SkillSystem().ActiveSkills())
        if (skill && !skill->HasTag(SkillTagType::PassiveSlot) && !skill->HasTag(SkillTagType::SpecialSlot)) skill->InvalidateCooldown();
}

}  // namespace

Ptr<BattleViewParam> FlagPvpBattle::ParamOf(const Ptr<FlagPvpBattle>& battle) {
    const auto param = std::make_shared<BattleViewParam>();
    param->battleType = BattleType::PvP;
    param->contentsType = BattleContentsType::FlagPvp;
    param->modeType = battle->type == FlagPvpType::Grand ? GameModeType::FlagPvpGrand : GameModeType::FlagPvpNormal;
    param->levelSceneNames = {"FlagPvp"};
    param->squadIdx = battle->red.squads.empty() || !battle->red.squads[0] ? 0 : battle->red.squads[0]->idx;
    param->feature = battle;
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    // Without balance data the parameter keeps its own teamBuffOps. OnStart later takes the
    // battle's first buffs from that field.
    if (const FlagPvpData* data = stages ? stages->FindFlagPvpData(int32_t(battle->type)) : nullptr)
        param->teamBuffOps = data->extraBuffOps;
    return param;
}

Vec3 FlagPvpGrid::OffsetOf(TeamFlagType side, int32_t gridX, int32_t gridY) {
    const bool isRed = side == TeamFlagType::Red;
    // Red's cell (1, 0) lies at x 2, z 0. Blue's cell (1, 0) lies at x -2 and z (5 - 1 - 0) * 2.5
    // = 10, level with Red's row 4.
    return {float(gridX) * (isRed ? SpaceX : -SpaceX), 0, float(isRed ? gridY : NumY - 1 - gridY) * SpaceY};
}

// ---- what both leagues have ----

GameMode_FlagPvpBase::GameMode_FlagPvpBase(FlagPvpType type) {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    _data = stages ? stages->FindFlagPvpData(int32_t(type)) : nullptr;
    traits.hasStageData = traits.shouldCreatePlayerTeam = false;
    traits.shouldPlayReadyAnimation = traits.hasProgress = traits.isTimeAttack = true;
    traits.battleKind = BattleType::PvP;
    // Without data the rates below keep their defaults and the duration is 0, which Progress has
    // to guard against before it divides.
    if (!_data) return;
    traits.rpRechargeRate = _data->rpRechargeRate;
    traits.damageWeight = _data->damageWeight;
    traits.shieldWeight = _data->shieldWeight;
}
float GameMode_FlagPvpBase::TimeAttackDuration() const { return _data ? _data->battleDuration : 0; }
float GameMode_FlagPvpBase::Progress() const {
    const float whole = TimeAttackDuration();
    return whole > 0 ? PlayTime() / whole : 0;
}
void GameMode_FlagPvpBase::SetObjectives() {
    GameObjectiveManager::Instance().AddObjective(FlagPvpTimeOutObjective::Create(GameObjectiveType::Victory));
    GameObjectiveManager::Instance().AddObjective(FlagPvpTimeOutObjective::Create(GameObjectiveType::Defeat));
}
void GameMode_FlagPvpBase::ShowSubUI() { ShowPanel({.name = "UIBattleFlagPvp"}); }

const FlagPvpBattle* GameMode_FlagPvpBase::Battle() {
    const Stage* stage = Stage::Instance();
    return stage && stage->Battle() ? stage->Battle()->As<FlagPvpBattle>() : nullptr;
}

void GameMode_FlagPvpBase::OnStart() {
    const FlagPvpBattle* battle = Battle();
    if (!battle) return;
    _usesReserves = battle->usesReserves;
    // Has to be filled before SetUp, since Create hands the list to each hero. Starting again from
    // the team's buffs also drops those that an earlier round gained with time.
    _extraBuffOps = Stage::Instance()->Battle()->teamBuffOps;
    // The first window of UpdateBuffs thus has no lower end, and a buff due at second 0 lies
    // inside it.
    _buffedUntil = std::numeric_limits<float>::lowest();
    BattleManualUpdator& steps = BattleManualUpdator::Instance();
    if (const TeamSaveData* settings = Session::Instance().TeamSaveData()) steps.Speed = settings->FlagPvpBattleSpeed();
    steps.UpdateOrder = BattleManualUpdator::UpdateOrderType::LowerAttack;

    _fighters.clear();
    _fallen.clear();
    SetUp(_red, TeamFlagType::Red, battle->red);
    Stage::Instance()->SetControlGroup(_red.group);
    SetUp(_blue, TeamFlagType::Blue, battle->blue);
}

void GameMode_FlagPvpBase::SetUp(Side& side, TeamFlagType flag, const FlagPvpBattle::Side& who) {
    // The whole side is replaced, so the reserve counter, the delay and the owed reserves start
    // from 0 in each round.
    side = {.flag = flag, .team = who.team, .squad = who.squads.ValueAt(Round()), .group = ActorGroup::Create(false)};
    side.group->RemoveGroupAI(ActorGroup::AIType::Attack_Concentrate);
    side.group->AddGroupAI(ActorGroup::AIType::Attack_Free);
    if (!side.squad) return;
    for (const auto& slot : side.squad->slots) {
        IActor* actor = slot ? Create(side, *slot, false) : nullptr;
        if (!actor) continue;
        if (slot->isControlActor) side.group->InitialControlActor = actor;
    }
}

IActor* GameMode_FlagPvpBase::Create(Side& side, const SquadSlotSchema& slot, bool isReserve) {
    const Ptr<ActorSchema> hero = side.team ? side.team->FindActor(slot.actorId) : nullptr;
    const StartPoint* start = StartOf(side.flag);
    if (!hero || !start) return nullptr;
    GameCharacterCreateParam param;
    param.schema = hero;
    param.pos = start->Object().Position() + FlagPvpGrid::OffsetOf(side.flag, slot.GridX(), slot.GridY());
    // One unit ahead of the hero's own cell along the start point's facing, so that a row looks in
    // parallel and not at one common point.
    param.lookPos = *param.pos + Rotate(start->Object().Rotation(), {0, 0, 1});
    param.teamFlag = side.flag;
    param.aiAggressionTactics = slot.aiAggressionTactics;
    param.aiTargetTactics = slot.aiTargetTactics;
    // The body has to outlast the death: UpdateFallen dissolves it DissolveDelay seconds later.
    param.dontDestroyAfterDie = true;
    param.equipPresetIdx = int32_t(EquipPresetIdx::Pvp);
    param.hpBarType = side.flag == TeamFlagType::Red ? HpBarType::Large : HpBarType::Small;
    if (isReserve) param.tag = BreakIntoActor;
    // Holds what has been gained so far, so a reserve who comes late has the same buffs as those
    // who already fight.
    param.extraBuffOps = _extraBuffOps;
    Character* actor = GameCharacterMaker::Create(param);
    if (!actor) return nullptr;
    side.group->Add(*actor, false);
    // The side isn't passed along; OnDied finds it by group membership, so the hero must have
    // joined the group above.
    actor->Events().Died.Add(this, [this](IActor& fallen, IActor* killer) { OnDied(fallen, killer); });
    actor->Blackboard().Set("isControlActor", slot.isControlActor);
    if (!slot.isControlActor && _data && _data->controlActorCoolDownResetAtStart) RestartCooldowns(*actor);
    ModelLoader::Instance().PreloadForBattle(hero->race, hero->costume, 1);
    _fighters.push_back(actor);
    return actor;
}

// ---- reserves ----

void GameMode_FlagPvpBase::OnDied(IActor& actor, IActor* killer) {
    // A death without a killer, or by one's own hand, is not reported as a defeat.
    if (killer && killer != &actor) Defeated(*killer, actor);
    _fallen.push_back({&actor});
    if (!_usesReserves) return;
    for (Side* side : {&_red, &_blue})
        if (side->group && side->group->IsMember(actor)) return BringReserve(*side);
}

void GameMode_FlagPvpBase::BringReserve(Side& side) {
    // While the delay runs, a death is only noted as owed. If nobody of the side is left alive,
    // the reserve comes at once in spite of the delay.
    if (side.reserveDelay > 0 && side.group->LiveActorCount() > 0) {
        ++side.owedReserves;
        return;
    }
    if (side.owedReserves > 0) --side.owedReserves;
    if (!_data || !side.squad || side.nextReserve >= side.squad->breakIntoSlots.size()) return;
    SquadSlotSchema slot;
    slot.actorId = side.squad->breakIntoSlots[side.nextReserve];
    slot.aiTargetTactics = _data->breakIntoAiTargetTactics;
    // Reserves enter in the first column, in a row drawn from the battle's generator. The draw
    // comes before Create finds out whether the hero exists, so an empty place uses one up as well
    // and starts the delay too.
    slot.SetGridXY(0, BattleRandom::Range(0, FlagPvpGrid::NumY));
    side.reserveDelay = _data->breakIntoDelay;
    ++side.nextReserve;  // an empty place has had its turn, too
    if (IActor* actor = Create(side, slot, true)) ReserveCame(*actor);
}

void GameMode_FlagPvpBase::UpdateReserves(float seconds) {
    if (!_usesReserves || !IsPlayed() || IsEnded()) return;
    for (Side* side : {&_red, &_blue}) {
        if (side->reserveDelay <= 0) continue;
        side->reserveDelay -= seconds;
        // The delay has run out by now, so BringReserve pays off one debt instead of noting
        // another. It also starts the delay again: with a delay of 3 and two owed, they come about
        // 3 seconds apart.
        if (side->reserveDelay <= 0 && side->owedReserves > 0) BringReserve(*side);
    }
}

// ---- each step ----

void GameMode_FlagPvpBase::OnUpdate(float seconds) {
    GameMode_BattleContentsAuto::OnUpdate(seconds);
    // Goes before the reserves, so that one who enters in this step is created with the buffs that
    // have just become due.
    UpdateBuffs();
    UpdateFallen(seconds);
    UpdateReserves(seconds);
}

/// Who fights for long strikes harder.
void GameMode_FlagPvpBase::UpdateBuffs() {
    const float now = PlayTime(), before = std::exchange(_buffedUntil, now);
    if (!_data || !IsStarted()) return;
    bool isBuffed = false;
    for (const auto& buff : _data->timeBuffDatas) {
        // The window is open below and closed above. A buff at 30 is taken in the step from 29.9
        // to 30 and left out of the next one, which starts at 30, so it is added once.
        if (buff->time <= before || buff->time > now) continue;
        _extraBuffOps.insert(_extraBuffOps.end(), buff->extraBuffOps.begin(), buff->extraBuffOps.end());
        EverybodyBuffed(buff->time, buff->extraBuffOps);
        isBuffed = true;
    }
    // Runs after all buffs of the step are gathered and passes the whole list, the team's own
    // buffs included.
    for (const auto& actor : _fighters)
        if (isBuffed && actor && !actor->IsDead()) actor->ChangeParameter().SetExtraBuffOps(_extraBuffOps);
}

void GameMode_FlagPvpBase::UpdateFallen(float seconds) {
    // The predicate also does the counting. That works because erase_if asks it exactly once for
    // each element.
    std::erase_if(_fallen, [seconds](Fallen& fallen) {
        if (!fallen.actor) return true;
        fallen.seconds += seconds;
        if (fallen.seconds < DissolveDelay) return false;
        fallen.actor->RenderingSystem().Dissolve("die");
        return true;
    });
}

// ---- rounds ----

int GameMode_FlagPvpGrand::RoundCount() {
    const FlagPvpBattle* battle =
        Stage::Instance() && Stage::Instance()->Battle() ? Stage::Instance()->Battle()->As<FlagPvpBattle>() : nullptr;
    // A round needs a squad on both sides, so 3 against 2 squads make two rounds. Without a battle
    // there are none.
    return battle ? int(std::min(battle->red.squads.size(), battle->blue.squads.size())) : 0;
}
int GameMode_FlagPvpGrand::CountWins() const { return int(std::ranges::count(_wins, true)); }
bool GameMode_FlagPvpGrand::HasNextRound() const {
    // With 3 rounds half is 1, so a second win or loss ends the series early. With 4 it is 2, and
    // a 2:2 ends only because the rounds have run out.
    const int half = RoundCount() / 2;
    return Round() < RoundCount() && CountWins() <= half && CountLosses() <= half;
}
void GameMode_FlagPvpGrand::OnEnd() {
    // This also moves Round() on, so HasNextRound and the next SetUp see the right number only
    // after it. Any result but GameClear counts as a loss.
    _wins.push_back(Stage::Instance()->Result() == BattleResult::GameClear);
    _wholeTime += PlayTime();
}
void GameMode_FlagPvpGrand::ShowRoundResult(Func<void()> done) {
    // Without a listener the series has to go on by itself; otherwise the listener gets done to
    // call. A series of 3 decided at 2:0 is told as 2 rounds, one still open as 3.
    if (RoundEnded.IsEmpty()) done();
    else RoundEnded(HasNextRound() ? RoundCount() : Round(), _wins, std::move(done));
}
void GameMode_FlagPvpGrand::OnPrepareNextRound() {
    // The stage lets go of the group before its actors are destroyed; OnStart gives it the new
    // one.
    Stage::Instance()->SetControlGroup(nullptr);
    ActorManager::Instance().DestroyAll();
}

}  // namespace game
