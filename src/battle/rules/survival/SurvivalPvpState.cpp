/*
 * Keeps the company's side going in both turns of a run: makes its actors, notes their deaths and
 * swaps a fallen one for a reserve. A death puts the actor into DeadActorsToChange. ChangeActor
 * takes him out again, gives the newcomer his place in the group and puts the newcomer into
 * ChangedActors; every later update walks those to the destination point and hands them to their
 * AI there. Both lists sit in the context and not in the state, as do the actor states that decide
 * who may still come in.
 */
#include "battle/rules/survival/SurvivalPvpState.h"

#include <algorithm>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/MissionRecords.h"

namespace game {
namespace {

enum MyActorSpawnPointId : int32_t { ChangeActorStart = 1, ChangeActorDest = 2 };

// A red point with this id missing, the layout's first start point stands in. Null remains
// possible, without a layout for one, so callers check for it.
const StartPoint* OwnStart(int32_t id) {
    const StageLayout* layout = Stage::Instance()->Layout();
    const StartPoint* own = layout ? layout->GetStartPointWithTeamFlag(TeamFlagType::Red, id) : nullptr;
    return own || !layout ? own : layout->GetFirstStartPoint();
}

}  // namespace

void LetArrive(Living& owner, IActor& actor, bool wakes) {
    const auto& data = StageRows().survivalPvpData;
    actor.CantBeTarget = true;
    if (wakes) actor.AISystem().SetEnabled(false);
    // The actor may be gone before the delay is over, hence the Ref and the check. Without a data
    // row the delay is 0.
    Stage::Instance()->GetTweens().After(&owner, data ? data->cantBeTargetDelayTime : 0, [who = Ref<IActor>(&actor), wakes] {
        if (!who) return;
        who->CantBeTarget = false;
        if (wakes) who->AISystem().SetEnabled(true);
    });
}

// The flag is cleared after the hook, so a Done() from within OnStartState wouldn't last. Both
// states call it from OnUpdate.
void SurvivalPvpState::StartState() {
    OnStartState();
    _isDone = false;
}

IActor* SurvivalPvpState_GamePlay::CreateMyActor(const Ptr<ActorSchema>& hero, Vec3 position, Vec3 forward) {
    GameCharacterCreateParam param;
    param.schema = hero;
    param.pos = position;
    param.lookPos = position + forward;
    param.teamFlag = TeamFlagType::Red;
    param.hpBarType = HpBarType::Large;
    param.aiAggressionTactics = 2;
    param.aiTargetTactics = 5;
    param.equipPresetIdx = int32_t(EquipPresetIdx::Pvp);
    // The body has to stay: ChangeActor needs the fallen actor to find his place in the group, and
    // destroys him itself.
    param.dontDestroyAfterDie = true;
    IActor* actor = GameCharacterMaker::Create(param);
    if (!actor) return nullptr;
    actor->Events().Died.Add(this, [this](IActor& fallen, IActor* killer) { OnMyActorDead(fallen, killer); });
    actor->SetCanTriggerInvokerDelegate([](const IActor&) { return true; });
    return actor;
}

// A death without a killer still queues the actor and marks him Dead; only the announcements are
// left out. Those whom SetupMyTeam lays down are queued and marked there already, so the check for
// Dead keeps them from being queued twice.
void SurvivalPvpState_GamePlay::OnMyActorDead(IActor& actor, IActor* killer) {
    const String& id = actor.Parameter().ActorId();
    if (Context().GetActorStateType(id) == SurvivalPvpActorStateType::Dead) return;  // he came back as he had left
    Context().DeadActorsToChange.emplace_back(&actor);
    Context().SetActorStateType(id, SurvivalPvpActorStateType::Dead, true);
    if (!killer) return;
    Context().Fell(actor, killer, -1);
    const Ptr<TeamSchema> team =
        Context().IsOppLeader(killer->Parameter().ActorId()) ? Context().FindOppTeamWithActorId(killer->Parameter().ActorId()) : nullptr;
    if (team) Context().Boasted(*killer, team->desc);
}

// Whatever can refuse the change is tested, and the newcomer made, before the list, the group or a
// state is touched. So after false the fallen one is still waiting as before.
bool SurvivalPvpState_GamePlay::ChangeActor(IActor& deadActor, const Ptr<ActorSchema>& actorSchema) {
    const std::shared_ptr<ActorGroup>& group = Stage::Instance()->ControlGroup();
    const StartPoint* start = OwnStart(ChangeActorStart);
    const auto waiting = std::ranges::find(Context().DeadActorsToChange, &deadActor, [](const auto& each) { return each.Get(); });
    if (!actorSchema || !group || !start || waiting == Context().DeadActorsToChange.end() ||
        Context().GetActorStateType(actorSchema->_id) != SurvivalPvpActorStateType::NotAssigned)
        return false;
    // A square around the start point, not a circle: with a range of 2, x and z each lie between
    // -2 and 2, and a corner is about 2.8 away.
    const Vec3 aside{BattleRandom::Range(-start->range, start->range), 0, BattleRandom::Range(-start->range, start->range)};
    IActor* actor = CreateMyActor(actorSchema, start->Object().Position() + aside, Rotate(start->Object().Rotation(), {0, 0, 1}));
    if (!actor) return false;
    // Uses the iterator found above, so nothing in between may add to this list or take from it.
    Context().DeadActorsToChange.erase(waiting);
    const auto& members = group->Actors();
    // Must be found before Remove, after which the fallen one is no longer among the members.
    // MoveTo then gives the newcomer this same index.
    const auto place = size_t(std::ranges::find(members, &deadActor, [](const auto& member) { return member.Get(); }) - members.begin());
    group->Remove(deadActor);
    Context().SetActorStateType(deadActor.Parameter().ActorId(), SurvivalPvpActorStateType::Dead, false);
    // Asked after Remove. The newcomer takes control only outside full auto, and only if no living
    // actor has it.
    group->Add(*actor, Stage::CurrentMode().AutoBattleMode() != AutoBattleModeType::FullAuto &&
                           (!group->ControlActor() || group->ControlActor()->IsDead()));
    group->MoveTo(*actor, place);
    Context().SetActorStateType(actorSchema->_id, SurvivalPvpActorStateType::Alive, true);
    Context().SetBuffToActor(*actor);
    actor->SetCurHp(actor->MaxHp());
    actor->AISystem().SetEnabled(false);  // until he stands in the ring
    Context().ChangedActors.emplace_back(actor);
    // Without waking him: the delay only makes him a possible target, and his AI stays off until
    // MoveChangedActorsToField lets him go.
    LetArrive(*this, *actor, false);
    deadActor.DestroyActor(deadActor.RenderingSystem().Dissolve("die"));
    Context().Changed(*actor);
    return true;
}

// Changes come first, so that whoever is made in this update also gets his order to walk in it.
void SurvivalPvpState_GamePlay::OnUpdate(float) {
    if (Stage::CurrentMode().AutoBattleMode() == AutoBattleModeType::FullAuto) AutoActorChange();
    MoveChangedActorsToField();
}

/// Whoever leaves the battle to the company leaves it this choice, too: the strongest who hasn't been in yet.
void SurvivalPvpState_GamePlay::AutoActorChange() {
    if (Context().DeadActorsToChange.empty() || !Context().IsChangeableActorExist()) return;
    // Backwards, because ChangeActor erases from this very list: with three waiting, taking out
    // index 2 leaves 0 and 1 where they were. After a failure the fallen one stays queued for
    // another update.
    for (size_t i = Context().DeadActorsToChange.size(); i-- > 0;) {
        IActor* fallen = Context().DeadActorsToChange[i].Get();
        if (!fallen) continue;
        const Ptr<ActorSchema> best = Context().StrongestReserve();
        if (!best) return;
        if (!ChangeActor(*fallen, best))
            Context().SetActorStateType(best->_id, SurvivalPvpActorStateType::Dead, false);  // nobody can make him
    }
}

void SurvivalPvpState_GamePlay::MoveChangedActorsToField() {
    constexpr float Near = 0.2f;
    const StartPoint* goal = OwnStart(ChangeActorDest);
    std::erase_if(Context().ChangedActors, [goal](const Ref<IActor>& actor) {
        if (!actor || actor->IsDead()) return true;
        const Vec3 away = goal ? actor->Position() - goal->Object().Position() : Vec3{};
        // Height is left out, and squares are compared: 0.1 and 0.15 off give 0.0325, below 0.04,
        // so he has arrived. Without a goal the distance is zero, so the goal isn't touched below
        // and he is released at once. If MoveTo fails he is released where he stands, or he would
        // wait here without his AI.
        if (away.x * away.x + away.z * away.z > Near * Near &&
            (actor->ActionSystem().IsMoving() ||
             actor->ActionSystem().MoveTo(goal->Object().Position(), MoveType::Normal, false) != MoveResult::Fail))
            return false;
        actor->CantBeTarget = false;
        actor->AISystem().SetEnabled(true);
        return true;
    });
}

}  // namespace game
