/*
 * Gets the next door ready between two fights. The first time it asks the battle for the standing
 * and builds the company from it; later it reports the progress made and asks for the next door.
 * The answers arrive in callbacks, which fill the context and the gimmicks and then begin the
 * door. _isPrepared is set only in the last of them, and OnUpdate, which meanwhile goes on
 * replacing fallen heroes, then calls Done. The callbacks hold a Ref, because the state may be
 * gone when they run.
 */
#include <algorithm>

#include "account/team/Session.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/survival/SurvivalPvpState.h"

namespace game {

static SurvivalPvpBattle* Battle() {
    const Stage* stage = Stage::Instance();
    return stage && stage->Battle() ? stage->Battle()->As<SurvivalPvpBattle>() : nullptr;
}

void SurvivalPvpState_Sync::OnStartState() {
    _isPrepared = false;
    SurvivalPvpBattle* battle = Battle();
    if (!battle) return;
    const Ref<SurvivalPvpState_Sync> self(this);
    if (_isFirstCycle)
        return battle->AskStanding([self](const SurvivalPvpStanding& standing) {
            if (self) self->ApplyStanding(standing);
        });
    // Reckoned now, because ApplyNextDoor resets the battle time, and handed to it through the
    // callback. With a score of 500 and a time score of 40 the report says 540, while the context
    // gets the 40 only with the answer, through AddTimeScore.
    const int32_t timeScore = SurvivalPvpContext::CalcTimeScore(Context().CurCycle(), Context().BattleTime());
    SurvivalPvpProgress progress;
    progress.changedActorStates = Context().BuildChangedActorStates();
    progress.bonusGold = Context().BonusGold;
    progress.bonusChestIdxs = Context().BonusChestIdxs;
    progress.extraBuffOps = Context().BuffValList();
    progress.score = Context().Score() + timeScore;
    progress.timeScore = timeScore;
    battle->AskNextDoor(progress, [self, timeScore](const SurvivalPvpDoor& door) {
        if (self) self->ApplyNextDoor(door, timeScore);
    });
}

void SurvivalPvpState_Sync::ApplyStanding(const SurvivalPvpStanding& standing) {
    constexpr float Look = 2.5f, Breath = 1;
    SurvivalPvpContext& run = Context();
    run.SetCycle(standing.door.cycle, standing.door.cycleSeed);
    run.BonusGold = standing.bonusGold;
    run.BonusChestIdxs = standing.bonusChestIdxs;
    run.SetupTimeScore(standing.timeScore);
    // The buffs have to be in the context before SetupMyTeam, which calls SetBuffToActor for each
    // hero it makes.
    for (const int32_t buff : standing.extraBuffOps) run.AddNewBuff(buff);
    run.RankCompany();
    SetupMyTeam(standing.actorStates);
    // The result is dropped on purpose: these states have just come from the standing itself, so
    // they are confirmed here and not reported as changes at the next door.
    run.BuildChangedActorStates();
    run.ConfirmActorStates();
    run.SetupOpponentSquads(standing.door.opponentTeams);
    GimmickManager().SetupBonusGimmicks(standing.bonusStates);
    GimmickManager().SetupGimmicks();
    GimmickManager().AddGimmicksAfterMaxCycle();
    const Ref<SurvivalPvpState_Sync> self(this);
    Battle()->BeginDoor([self, score = standing.score] {
        if (!self) return;
        Tweens& later = Stage::Instance()->GetTweens();
        // The score is set up 2.5 after the door has begun, and 1 later, 3.5 in all, the state is
        // ready. The battle time is reset at that point, so the wait doesn't count towards the
        // time score.
        later.After(self.Get(), Look, [self, score, &later] {
            self->Context().SetupScore(score);
            later.After(self.Get(), Breath, [self] {
                self->_isFirstCycle = false;
                self->_isPrepared = true;
                self->Context().ResetBattleTime();
                self->FirstSynchronised();
            });
        });
    });
}

void SurvivalPvpState_Sync::ApplyNextDoor(const SurvivalPvpDoor& door, int32_t timeScore) {
    SurvivalPvpContext& run = Context();
    run.ResetBattleTime();
    run.SetCycle(door.cycle, door.cycleSeed);
    run.AddTimeScore(timeScore);
    run.ConfirmActorStates();
    run.SetupOpponentSquads(door.opponentTeams);
    GimmickManager().AddGimmicksAfterMaxCycle();
    const Ref<SurvivalPvpState_Sync> self(this);
    // May be called much later by whoever listens to WaitWanted, so it asks again whether the
    // state is there and the run still on.
    const Func<void()> open = [self] {
        if (self && !self->Context().IsForceEnded()) self->BeginDoor();
    };
    // A listener takes over here and the door stays shut until it calls open. The time score is
    // then credited in BeginDoor.
    if (!run.WaitWanted.IsEmpty()) return run.WaitWanted(open);
    run.CreditTimeScore();
    open();
}
void SurvivalPvpState_Sync::BeginDoor() {
    Context().CreditTimeScore();
    Battle()->BeginDoor([self = Ref<SurvivalPvpState_Sync>(this)] {
        if (self) self->_isPrepared = true;
    });
}

/// The company as it left the last door: who had fallen lies there, and somebody may come in for him.
void SurvivalPvpState_Sync::SetupMyTeam(const List<Ptr<SurvivalPvpActorStateSchema>>& actorStates) {
    Stage& stage = *Stage::Instance();
    const TeamSchema& team = Team();
    const StageLayout* layout = stage.Layout();
    const StartPoint* own = layout ? layout->GetStartPointWithTeamFlag(TeamFlagType::Red, 0) : nullptr;
    const StartPoint* start = own || !layout ? own : layout->GetFirstStartPoint();
    const Vec3 place = start ? start->Object().Position() : Vec3{};
    const Vec3 ahead = start ? Rotate(start->Object().Rotation(), {0, 0, 1}) : Vec3{0, 0, 1};

    const Ptr<SquadSchema> squad = team.GetSquad(stage.Battle()->squadIdx);
    // The first living squad member leads unless the one in the squad's control slot lives too.
    // With A in that slot but fallen, and B and C alive, B leads; were C in the slot, he would
    // replace B.
    String leader = Empty;
    for (const auto& state : actorStates) {
        if (!state || !state->inSquad || state->hpRate <= 0) continue;
        const Ptr<SquadSlotSchema> slot = squad ? squad->FindSquadSlotByActorId(state->actorId.View()) : nullptr;
        if (leader.empty() || (slot && slot->isControlActor)) leader = state->actorId;
    }
    const std::shared_ptr<ActorGroup> group = ActorGroup::Create(true);
    group->RemoveGroupAI(ActorGroup::AIType::Attack_Concentrate);
    group->AddGroupAI(ActorGroup::AIType::Attack_Free);
    std::vector<IActor*> fallen;
    for (const auto& state : actorStates) {
        if (!state) continue;
        // Somebody outside the squad counts as Dead whatever his health, and no actor is made for
        // him. ChangeActor accepts only NotAssigned, so he can't come in again.
        const bool lives = state->inSquad && state->hpRate > 0;
        if (state->inSquad) {
            const Ptr<ActorSchema> hero = team.FindActor(state->actorId);
            IActor* actor = hero ? CreateMyActor(hero, place, ahead) : nullptr;
            if (!actor) continue;
            ModelLoader::Instance().PreloadForBattle(hero->race, hero->costume, 1);
            Context().SetBuffToActor(*actor);  // before his health, which is a share of what he can have
            // A rate below zero counts as none. Of 2000 at most, a rate of 0.35 leaves him 700.
            actor->SetCurHp(actor->MaxHp() * std::max(0.0f, state->hpRate));
            const bool leads = state->actorId == leader;
            if (leads) group->InitialControlActor = actor;
            group->Add(*actor, leads && Stage::CurrentMode().AutoBattleMode() != AutoBattleModeType::FullAuto);
            if (!lives) {
                fallen.push_back(actor);
                Context().DeadActorsToChange.emplace_back(actor);
            }
        }
        Context().SetActorStateType(state->actorId, lives ? SurvivalPvpActorStateType::Alive : SurvivalPvpActorStateType::Dead, true);
    }
    group->Formation().Invalidate(true);
    // The anchor is placed first, since the others' places are worked out from his position and
    // rotation.
    if (IActor* anchor = group->DefaultAnchor()) {
        anchor->SetPosition(PathFinder::SamplePosition(place, 3));
        anchor->LookAt(anchor->Position() + ahead, true);
        for (const auto& member : group->Actors()) {
            if (!member || member.Get() == anchor) continue;
            member->SetPosition(group->Formation().GetPosition(*member, anchor->Position(), anchor->Object().Rotation(), {}));
            member->LookAt(member->Position() + anchor->Forward() * 2.0f, true);
        }
    }
    stage.SetControlGroup(group);
    // Last of all, when they stand in their places and the group is in control, so that they fall
    // where they belong. Their states are Dead by now, which makes OnMyActorDead pass them over.
    for (IActor* actor : fallen) actor->Dead(nullptr);
}

void SurvivalPvpState_Sync::OnUpdate(float seconds) {
    if (IsDone() || Context().IsForceEnded()) return;
    SurvivalPvpState_GamePlay::OnUpdate(seconds);
    if (_isPrepared) Done();
}

}  // namespace game
