/*
 * Carries out what the server reports about fighters and the battle. Nearly every Process looks
 * its fighter up by net id through Find, leaves quietly when he isn't here, and writes the
 * server's values into him as they are; effects, events and hud follow from that. Whoever appears
 * or gets up is built by NetworkActorBuilder and then handed to OwnFate. A hero's fall is also
 * written into the service's record, and scores and the boss's end go to the service itself.
 * ShowPeople replaces all visiting heroes of a yard at once and is reached through a hook.
 */
#include "arena/battle/ActorNotices.h"

#include <cmath>

#include "account/team/Session.h"
#include "arena/battle/ArenaLink.h"
#include "arena/battle/ArenaSystem.h"
#include "arena/battle/LivePotions.h"
#include "arena/battle/LiveSigns.h"
#include "arena/battle/NetworkActorBuilder.h"
#include "arena/battle/OwnFate.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "arena/room/LobbyCommands.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/stage/SpawnPoint.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/hud/ActorHud.h"
#include "battle/show/view/LookArg.h"
#include "engine/base/Hook.h"
#include "engine/base/Log.h"
#include "ui/ViewLoader.h"

namespace game::ArenaNet {

namespace Protocol = Arena::Protocol;

// EVERYWHERE(OnActorDie) defines the constant knownOnActorDie, whose constructor gets the kind of
// service. It runs when the program's statics are built, so nobody has to call anything to make a
// notice known.
#define EVERYWHERE(Name) const Known<Name> known##Name(Everywhere);
#define AT_ARENA(Name) const Known<Name> known##Name(AtArena);
EVERYWHERE(OnActorDie)
EVERYWHERE(OnActorRevive)
EVERYWHERE(OnActorIncHp)
EVERYWHERE(OnActorDecHp)
EVERYWHERE(OnActorAppear)
EVERYWHERE(OnActorDisappear)
EVERYWHERE(OnActorAddBuff)
EVERYWHERE(OnActorRecovery)
EVERYWHERE(OnActorDespawn)
EVERYWHERE(OnActorChangeState)
EVERYWHERE(OnActorEnterPortal)
EVERYWHERE(OnActorExitPortal)
EVERYWHERE(OnActorWarp)
AT_ARENA(OnResetTarget)
AT_ARENA(OnActorLevelUp)
AT_ARENA(OnActorGainExp)
AT_ARENA(OnActorChangeImmortal)
AT_ARENA(OnActorChangeCantBeTargetState)
AT_ARENA(OnChangeScore)
AT_ARENA(OnGainKillBonusScore)
AT_ARENA(OnKillBoss)
#undef EVERYWHERE
#undef AT_ARENA

namespace {

// Waiting and PortalPanel serve twice: OnActorEnterPortal starts with these strings and
// OnActorExitPortal ends by the same ones, so both must go on sharing them.
constexpr const char *Revival = "Effect/Common/Effect_Common_Revival_01", *Teleport = "Effect/Common/Effect_Common_Playerteleport_01",
                     *Waiting = "Effect/Common/Effect_Common_PlayerteleportWaiting_01", *LevelUp = "Effect/Common/Effect_Common_LevelUp_02",
                     *PortalPanel = "UIArenaPortalState";

// Null both when there is no manager and when nobody has this id, so callers need a single check
// for either.
IActor* Find(int32_t id) { return ActorManager::HasInstance() ? ActorManager::Instance().FindActorByNetId(id) : nullptr; }

// The caller has already set the health; this only raises the event. An amount of zero or less
// raises none, so health can be corrected without showing a healing.
void TellHealed(IActor& actor, float amount, bool isPotion = false) {
    if (amount > 0) actor.Events().Healed(actor, {&actor, amount, isPotion});
}

}  // namespace

// ---- death and after ----

/// What is counted of a hero's fall. He may come back: then the player whose hero he is decides.
static void RecordKill(NetworkService& service, IActor& target, const IActor* killer) {
    const String& teamId = target.Parameter().TeamId();
    if (ArenaSystem* system = ArenaSystem::Of(target)) system->AwaitRevival();
    OwnFate::Fell(service, target);
    ArenaExtensions::IncDeath(&service.Record(), teamId);
    // The death above counts in any case, the kill only for a hero. Somebody who falls to a
    // monster, or to a killer who isn't here, adds a death and no kill.
    if (killer && killer->ActorType == ActorType::Hero) ArenaExtensions::IncKill(&service.Record(), killer->Parameter().TeamId());
}

void OnActorDie::Process(const Protocol::DieNotifyMsg& told) {
    IActor *target = Find(told.id()), *killer = Find(told.killer());
    if (target) {
        if (ArenaSystem* system = ArenaSystem::Of(*target); system && target->ActorType == ActorType::Hero) {
            // Written before Dead runs, so that whatever a death sets off already finds the new
            // count and time.
            system->TotalDeath = told.totaldeath();
            system->LastDeadTime = told.time();
        }
        // OnActorDecHp may have let him die already, when his health reached 0. Then he isn't made
        // to die a second time.
        if (!target->IsDead()) {
            target->SetCurHp(0);
            target->Dead(killer);
        }
        // Stands outside the check above: a hero who already died through OnActorDecHp, where no
        // killer is known, is still counted here, with his killer.
        if (target->ActorType == ActorType::Hero) RecordKill(Service(), *target, killer);
    }
    // Helpers are counted even when the fallen one isn't here. Those who can't be found are passed
    // over.
    for (const int32_t id : told.assistors())
        if (const IActor* helper = Find(id)) ArenaExtensions::IncAssist(&Service().Record(), helper->Parameter().TeamId());
}

void OnActorRevive::Process(const Protocol::ReviveNotifyMsg& told) {
    // He is built from the full info in the message and not merely given health again, so a
    // message without info changes nothing.
    IActor* actor = told.has_info() ? NetworkActorBuilder::Build(told.info(), Service(), false) : nullptr;
    if (!actor) return;
    OwnFate::Stands(*actor);
    actor->EffectSystem().PlayEffect(Revival, true);
}

// ---- who comes and goes ----

void OnActorAppear::Process(const Protocol::ActorAppearNotifyMsg& told) {
    const Stage* stage = Stage::Instance();
    const ViewType view = ViewLoader::HasInstance() ? ViewLoader::Instance().CurrentViewType() : ViewType::NoView;
    const bool isArena = Service().Kind() == AtArena;
    // Without a stage there is nowhere to stand, and without info nobody to build. At an arena the
    // room of the world boss shows none of those who appear either.
    if (!stage || !told.has_info() || (isArena && view == ViewType::WorldBossRoomView)) return;
    IActor* actor = NetworkActorBuilder::Build(told.info(), Service(), true);
    if (!actor) return;
    // A race of 0 means no pet. Arenas make none, and the hook may be empty, so it is checked
    // before the call.
    if (const int32_t pet = told.info().schema().petrace(); pet != 0 && !isArena && Yards::makePet) Yards::makePet(*actor, pet);
    // An empty state leaves him in the one he was built with.
    if (!told.state().empty()) actor->AnimationSystem().ResetState(AnimationStateUtility::Parse(told.state()), 0);
    // The stage may have no layout, and the layout may not know this id; then he simply belongs to
    // no spawn point.
    if (SpawnPoint* point = stage->Layout() ? stage->Layout()->FindSpawnPoint(told.info().spawnpointid()) : nullptr)
        point->RegisterActor(*actor, true);
    OwnFate::Stands(*actor);
    if (stage->Mode().Type == GameModeType::Duel) actor->EffectSystem().PlayEffect(Teleport, true);
}

/// Yards tell at once who stands there. Those who belong to the scene itself stay.
static void ShowPeople(NetworkService& service, const Yards::People& people) {
    if (!Stage::Instance()) return;
    // They are gathered first and removed afterwards, because removing somebody while walking
    // through Actors() could upset that walk.
    std::vector<Ref<IActor>> gone;
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && actor->ActorType == ActorType::Hero && !actor->HasTag(CampActor)) gone.push_back(actor);
    for (const auto& actor : gone)
        if (actor) NetworkActorBuilder::Remove(*actor);
    // Passed to Build where OnActorAppear passes true and OnActorRevive false: only people of a
    // guild's yard are built as if they were just arriving.
    const bool isEntrance = service.Kind() == AtGuild;
    for (const Protocol::ActorInfo& info : people) {
        IActor* actor = NetworkActorBuilder::Build(info, service, isEntrance);
        if (actor && info.schema().petrace() != 0 && Yards::makePet) Yards::makePet(*actor, info.schema().petrace());
    }
    // Comes last, when the new people already stand here.
    LiveSigns::ShowBestMedal(service);
}
// Puts ShowPeople into the hook of Yards while statics are built, so that callers need to know
// only Yards.
static const Fills filled([] { Yards::showPeople = ShowPeople; });

void OnActorDisappear::Process(const Protocol::ActorDisappearNotifyMsg& told) {
    if (IActor* actor = Find(told.id())) NetworkActorBuilder::Remove(*actor);
}
void OnActorDespawn::Process(const Protocol::DespawnNotifyMsg& told) {
    IActor* actor = Find(told.id());
    if (!actor) return LogWarning("nobody here is " + std::to_string(told.id()) + ", who is sent away");
    // Servers send everybody away at the end whom no player leads. Whoever has won and still stands is seen, and goes with the ground.
    const ArenaSystem* system = ArenaSystem::Of(*actor);
    const BattleResult result = Stage::Instance() ? Stage::Instance()->Result() : BattleResult::None;
    // While the battle runs the result is None and nobody is kept. At GameOver everybody alive
    // stays; with any other result only the living whose ArenaSystem calls them bots do. The dead
    // go in each case.
    const bool isSeen = result == BattleResult::GameOver || (result != BattleResult::None && system && system->IsBot);
    if (isSeen && !actor->IsDead()) return;
    // Somebody who was summoned leaves through the bond to his master; Remove is called here only
    // for those without one.
    if (auto* bond = actor->FindSystem<SummonSlave>()) bond->Despawn(false);
    else NetworkActorBuilder::Remove(*actor);
}

// ---- health ----

void OnActorIncHp::Process(const Protocol::IncHpNotifyMsg& told) {
    IActor* actor = Find(told.id());
    if (!actor) return;
    // The message holds the new total beside the gain: with hp 800 and amount 50 the health
    // becomes 800, and 50 is only told to listeners.
    actor->SetCurHp(told.hp());
    TellHealed(*actor, told.amount());
}
void OnActorDecHp::Process(const Protocol::DecHpNotifyMsg& told) {
    IActor* actor = Find(told.id());
    if (!actor) return;
    actor->SetCurHp(told.hp());
    // This message names no killer, so none is given. An OnActorDie that follows finds him dead
    // and still does the counting.
    if (actor->CurHp() <= 0) actor->Dead(nullptr);
    // Casting a float that doesn't fit into int32_t is undefined, so it is clamped first: 3e9
    // becomes 2000000000, just below the greatest int32_t.
    const auto amount = int32_t(std::clamp(told.amount(), -2e9f, 2e9f));
    actor->Events().Damaged(*actor, {.hitType = HitTypeDefine::Melee, .amount = amount, .defended = amount});
}
void OnActorRecovery::Process(const Protocol::RecoveryNotifyMsg& told) {
    // Asked before the early return, so LivePotions hears of the recovery even when the fighter
    // isn't here.
    const bool isPotion = LivePotions::HasMended(told.id());
    IActor* actor = Find(told.id());
    if (!actor) return;
    actor->SetCurHp(told.hp());
    // With mp 0 and mpamount 0 the mana stays as it is; with mp 0 and mpamount -30 it is really
    // set to 0.
    if (told.mp() != 0 || told.mpamount() != 0) actor->SetCurMp(told.mp());  // nothing of it: mana isn't meant
    TellHealed(*actor, told.hpamount(), isPotion);
    // Only a gain is told, and in whole points: 12.7 is told as 12.
    if (told.mpamount() > 0) actor->Events().MpDrained(*actor, std::trunc(told.mpamount()));
}
void OnActorChangeImmortal::Process(const Protocol::ActorChangeImmortalNotifyMsg& told) {
    if (IActor* actor = Find(told.id())) actor->IsImmortal = told.val();
}
void OnActorChangeCantBeTargetState::Process(const Protocol::ChangCantBeTargetNotifyMsg& told) {
    if (IActor* actor = Find(told.actorid())) actor->CantBeTarget = told.state();
}

// ---- what he gains ----

void OnActorAddBuff::Process(const Protocol::AddBuffNotifyMsg& told) {
    IActor* actor = Find(told.id());
    const auto& buff = told.buff();
    // A missing fighter and one without an ArenaSystem both end as null here, and the buff is
    // dropped. The fourth value is true only for a target of 1.
    if (ArenaSystem* system = actor ? ArenaSystem::Of(*actor) : nullptr)
        system->AddBuff({buff.type(), buff.val(), buff.endtime(), buff.target() == 1, buff.uniquebuffid()});
}
void OnActorLevelUp::Process(const Protocol::ActorLevelUpNotifyMsg& told) {
    IActor* actor = Find(told.id());
    if (!actor) return;
    // Level and greatest health are set before the parameters are reset, so that the reset finds
    // the new ones. The hud comes last, when all values stand.
    actor->Parameter().Schema()->level = told.level();
    actor->FixedMaxHp = told.maxhp();
    actor->SetCurHp(told.hp());
    actor->ChangeParameter().Reset(true);
    actor->EffectSystem().PlayEffect(LevelUp, false);
    IActorHud::Find(*actor).RefreshName();
    IActorHud::Find(*actor).ShowLevelUp();
}
void OnActorGainExp::Process(const Protocol::ActorGainExpNotifyMsg& told) {
    IActor* actor = Find(told.id());
    if (!actor) return;
    // The total is stored and the gain only shown: curexp 120 with incexp 20 stores 120 and shows
    // 20.
    actor->Parameter().Schema()->exp = told.curexp();
    IActorHud::Find(*actor).ShowGainExp(told.incexp());
}

// ---- where he is ----

void OnActorChangeState::Process(const Protocol::ChangeStateNotifyMsg& told) {
    IActor* actor = Find(told.id());
    if (!actor) return;
    // Only x and z are taken from the message; the height is always 0. A dead fighter is moved
    // too, but keeps his animation, so that a body doesn't get up.
    actor->SetPosition({told.x(), 0, told.z()});
    if (!actor->IsDead()) actor->AnimationSystem().ForceChangeState(AnimationStateType(told.state()));
}
void OnActorEnterPortal::Process(const Protocol::EnterPortalNotifyMsg& told) {
    IActor* actor = Find(told.id());
    if (!actor) return;
    // Built at the first portal and shared by all later ones, since nothing in it depends on the
    // fighter.
    static const ActionArg::Effect light = [] {
        ActionArg::Effect shown;
        shown.resourcePath = Waiting;  // until somebody stops it by this name
        return shown;
    }();
    actor->EffectSystem().PlayEffect(light);
    // Everybody sees the light, but the panel opens only for a fighter who is controlled here.
    const Stage* stage = actor->IsControlled() ? Stage::Instance() : nullptr;
    // The duration travels in the panel's form as a whole number: 2.7 becomes 2. The clamp keeps
    // the cast within int32_t.
    if (stage) stage->SubUiShown({.name = PortalPanel, .about = actor, .form = int32_t(std::clamp(told.duration(), 0.0f, 1e6f))});
}
void OnActorExitPortal::Process(const Protocol::ExitPortalNotifyMsg& told) {
    IActor* actor = Find(told.id());
    if (!actor) return;
    actor->EffectSystem().StopEffect(Waiting, true);
    if (const Stage* stage = actor->IsControlled() ? Stage::Instance() : nullptr) stage->SubUiHidden(PortalPanel);
}
void OnActorWarp::Process(const Protocol::WarpNotifyMsg& told) {
    IActor* actor = Find(told.id());
    if (!actor) return;
    // He is moved first, so that the effect plays where he arrives.
    actor->SetPosition({told.x(), 0, told.z()});
    actor->EffectSystem().PlayEffect(Teleport, true);
}
void OnResetTarget::Process(const Protocol::ResetTargetNotifyMsg& told) {
    if (IActor* actor = Find(told.id())) actor->AISystem().ResetTarget(true);
}

// ---- the battle ----

void OnChangeScore::Process(const Protocol::ChangeScoreNotifyMsg& told) {
    // The message is the whole table: a team that it leaves out doesn't keep its old score.
    Service().ClearScores();
    for (const auto& score : told.scores()) Service().SetScore(score.teamflag(), score.score());
}
void OnGainKillBonusScore::Process(const Protocol::GainKillBonusScoreNotifyMsg&) {}

void OnKillBoss::Process(const Protocol::KillBossNotifyMsg& told) {
    if (Arena_GameInfo* room = Service().GameInfo()) {
        room->bossKillTime = told.endtime();
        // The end is counted from the kill, not from the arrival of this message: endtime 5000
        // with delay 3000 gives 8000.
        room->endTime = told.endtime() + told.delay();
        room->exState = int32_t(Arena::ExGameState::WaitForEnd);
    }
    // The room is changed above even when no fighters exist; only the halting of the monsters
    // needs the manager.
    if (!ActorManager::HasInstance()) return;
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && actor->ActorType == ActorType::Npc) {
            actor->ActionSystem().StopAllTasks();
            actor->ActionSystem().ForceStop();
        }
}

}  // namespace game::ArenaNet
