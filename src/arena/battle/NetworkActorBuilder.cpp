/*
 * Turns the server's description of a fighter into an actor on the stage, and takes such actors
 * away again. Build first removes whoever bears the same number, has ParamOf translate the
 * description, and lets GameCharacterMaker create the character. Then it adds the arena's state,
 * the group, the AI's settings and, if he has no life left, his death, in an order on which the
 * later steps depend. The NetId ties it together: masters, targets and former actors are found by
 * it, and 0 marks an actor that no longer belongs to a server.
 */
#include "arena/battle/NetworkActorBuilder.h"

#include "account/hero/ActorDescTool.h"
#include "account/modes/ArenaRule.h"
#include "account/team/Session.h"
#include "arena/battle/ArenaLink.h"
#include "arena/battle/ArenaSystem.h"
#include "arena/battle/OwnProgress.h"
#include "arena/battle/PuppetSystem.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/ArenaProtocolConverter.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/skill/ActionSystem.h"
#include "battle/rules/skill/AreaOfEffect.h"
#include "battle/rules/skill/ShotCmds.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/SpawnPoint.h"
#include "battle/rules/stage/Stage.h"
#include "core/TimeUtil.h"
#include "engine/base/Hook.h"
#include "text/Localizer.h"

namespace game {
namespace {

using Arena::NetActorType;
using Info = ::Arena::Protocol::ActorInfo;

/// The groups in which live heroes stand, beside those of the stage's own numbers.
constexpr int32_t AlliesLayer = 1001;

// Boss and FakeBoss have no case of their own and become Npc. What sets them apart later is their
// name and the EliteActor tag.
ActorType TypeOf(NetActorType type) {
    switch (type) {
        case NetActorType::Hero:
            return ActorType::Hero;
        case NetActorType::Guardian:
            return ActorType::Guardian;
        case NetActorType::Minion:
            return ActorType::Minion;
        case NetActorType::Chest:
            return ActorType::Chest;
        default:
            return ActorType::Npc;
    }
}

/// "$boss" and "$fakeboss" are marks by which others find them; they are shown by the name of their race.
String MakeName(const Info& info, const ActorSchema& schema, const Arena_GameInfo* room) {
    const auto type = NetActorType(info.type());
    const String race = ActorDescTool::GetActorName(schema.race);
    // Comes first, so a summoned one is called after his master whatever his type. The master has
    // to be on the stage already; otherwise the rules below name him.
    if (const IActor* master = ActorManager::Instance().FindActorByNetId(info.master()))
        return Localizer::LTFormat("code.networkactorbuilder.1", master->ActorName.empty() ? race : master->ActorName, race);
    if (type == NetActorType::FakeBoss) return "$fakeboss";
    if (type == NetActorType::Boss) return "$boss";
    if (!info.name().empty()) return info.name();
    // Members of a team are looked up in the room by the team's id, others by their own.
    const bool isOfTeam = !schema.teamId.empty();
    const Arena_GameEntryInfo* entry = ArenaExtensions::FindEntry(room, isOfTeam ? schema.teamId.View() : schema._id.View());
    // The entry's name goes to a team's heroes, while its guardian, say, is called by his race.
    // Without a team the entry is the fighter's own, so its name holds for each type.
    return entry && !entry->teamName.empty() && (!isOfTeam || type == NetActorType::Hero) ? entry->teamName : race;
}

bool IsBoss(const Info& info) {
    const auto type = NetActorType(info.type());
    return type == NetActorType::Boss || type == NetActorType::FakeBoss;
}

Ptr<GameCharacterCreateParam> ParamOf(const Info& info, NetworkService& service) {
    const Ptr<ActorSchema> schema = info.has_schema() ? ArenaProtocolConverter::ConvertTo(info.schema()) : nullptr;
    // The number is checked against the enum's range before the cast. Null here makes Build return
    // null, too.
    if (!schema || info.type() < 0 || info.type() > int32_t(NetActorType::Chest)) return nullptr;
    const auto type = NetActorType(info.type());
    const auto param = std::make_shared<GameCharacterCreateParam>();
    param->netId = info.id();
    param->type = TypeOf(type);
    param->schema = schema;
    param->name = MakeName(info, *schema, service.GameInfo());
    param->teamFlag = TeamFlagType(info.teamflag());
    param->pos = Vec3{info.x(), 0, info.z()};
    const float angle = info.angle() * Pi / 180;
    // A point to look at, not a direction: one unit from where he stands. An angle of 0 degrees
    // gives +z, 90 degrees gives +x.
    param->lookPos = *param->pos + Vec3{std::sin(angle), 0, std::cos(angle)};
    // Only heroes of this player's own team are his to control; JoinGroup decides by this who
    // enters the control group.
    param->controllable = type == NetActorType::Hero && schema->teamId == Team()._id;
    param->dontDestroyAfterDie = type == NetActorType::Hero;
    param->curHp = info.hp();
    param->fixedMaxHp = info.maxhp();
    param->curMp = info.mp();
    param->fixedMaxMp = info.maxmp();
    param->additionalHpRate = info.additionalhprate();
    param->extraSkills.assign(info.extraskills().begin(), info.extraskills().end());
    param->extraBuffOps = List<int32_t>(Empty);
    param->extraBuffOps.assign(info.extrabuffops().begin(), info.extrabuffops().end());
    param->globalBuffOps = List<int32_t>(Empty);
    param->globalBuffOps.assign(info.globalbuffops().begin(), info.globalbuffops().end());
    param->aiTargetTactics = info.aitargettactics();
    param->aiAggressionTactics = info.aiaggressiontactics();
    param->raceTag = ArenaBalanceData::MergeRaceAttrTag(schema->race, info.racetag());
    param->cantBeTarget = info.cantbetarget();
    if (const ArenaRule* rule = service.Rule()) param->actorParameterTable = rule->actorParameterTable;
    // Null if the master hasn't been built yet, so masters should come before those they have
    // summoned.
    param->summonMaster = ActorManager::Instance().FindActorByNetId(info.master());
    if (type == NetActorType::Boss && GameType::IsRaid(service.GameType())) param->hpBarType = HpBarType::None;
    // Chests have no life bar, and outside the arena nobody has one. A spawn point can still
    // replace this in Build.
    if (type == NetActorType::Chest || service.Kind() != ArenaNet::AtArena) param->hpBarType = HpBarType::None;
    // Holds the service by reference, so the parameter has to be used while the service exists.
    param->bind = [&service](IActor& actor) { actor.AddSystem<ArenaLink>().Bind(service); };
    return param;
}

void Fill(ArenaSystem& system, const Info& info, const NetworkService& service, const IActor& actor) {
    system.EnableAI = info.enableai();
    system.GuildName = info.guildname();
    system.LastDeadTime = info.lastdeadtime();
    system.TotalDeath = info.death();
    const Arena_GameEntryInfo* entry = service.FindEntry(actor.Parameter().TeamId());
    // Without an entry in the room he counts as no bot.
    system.IsBot = actor.ActorType == ActorType::Hero && entry && entry->isBot;
    system.KillRewards = ArenaProtocolConverter::ConvertTo(info.rewards());
    for (const auto& buff : info.buffs())
        system.AddBuff({buff.type(), buff.val(), buff.endtime(), buff.target() == 1, buff.uniquebuffid()});
}

// Needs a stage, which Build has checked.
void JoinGroup(IActor& actor, const NetworkService& service) {
    Stage& stage = *Stage::Instance();
    const GameModeType mode = stage.Mode().Type;
    if (actor.IsControllable) {
        const std::shared_ptr<ActorGroup> group = stage.ControlGroup() ? stage.ControlGroup() : ActorGroup::Create(true);
        const IActor* leader = group->ControlActor();
        const bool isInYard = mode == GameModeType::Plaza || mode == GameModeType::GuildSquare;
        // The newcomer is put forward as leader in a yard, or if there is no leader, the leader is
        // dead, or he bears the same number. If a living hero 12 leads in battle, a new 15 just
        // joins.
        group->Add(actor, isInYard || !leader || leader->IsDead() || leader->NetId == actor.NetId);
        stage.SetControlGroup(group);
        if (stage.Mode().AutoBattleMode() == AutoBattleModeType::FullAuto) group->ChangeControlActor(nullptr);  // he goes on by himself
        // Find may give null while there are no allies yet. The branch below joins the groups as
        // well, so they come together whether the player's hero or an ally is built first.
        if (ActorGroup* allies = stage.FindAIGroup(AlliesLayer)) allies->Join(*group);
    } else if (actor.ActorType == ActorType::Hero && GameModeUtility::IsArenaPvEMode(mode) &&
               service.FindEntry(actor.Parameter().TeamId())) {
        ActorGroup& allies = stage.GetAIGroup(AlliesLayer);
        // Set while the group is still empty, so the second and later allies don't add it again.
        if (allies.Actors().empty()) allies.AddGroupAIOption({AIOptionType::Group_FormationType, String("Rect")});
        if (stage.ControlGroup()) allies.Join(*stage.ControlGroup());
        allies.Add(actor, false);
    }
}

/// Minions of both sides look alike but for their colour.
void ShowSide(IActor& minion) {
    constexpr Color Red{1, 0.55f, 0.5f, 1}, Blue{0.55f, 0.7f, 1, 1};
    // Whoever isn't Red is shown as Blue.
    const Color side = minion.TeamFlag == TeamFlagType::Red ? Red : Blue;
    minion.RenderingSystem().SetDefaultTintColor(side);
    minion.RenderingSystem().SetTintColor(side);
}

/// He lies there: nobody sees or hears him fall.
void LieDown(IActor& actor) {
    // Others still have to vanish when their fall would be over.
    if (actor.ActorType == ActorType::Hero) ActionSystem::Ignore(actor, ActionSystem::IgnoreType::All);
    // The order matters: a hero's actions are ignored before Dead is called, so that it starts
    // none, and the pose is set afterwards, straight at 1 instead of from its beginning. Nobody is
    // named as the killer.
    actor.SetCurHp(0);
    actor.Dead(nullptr);
    actor.AnimationSystem().ResetState(AnimationStateType::Die1, 1);
    if (ArenaSystem* system = ArenaSystem::Of(actor)) system->AwaitRevival();
}

/// He walks here himself now: nobody has to stand for his open room.
void SendPuppetAway(const String& player) {
    // Walks over a copy, as removing a puppet can change the manager's own list.
    for (const auto& actor : List<Ref<IActor>>(ActorManager::Instance().Actors()))
        if (actor && PuppetSystem::Of(*actor) && actor->ActorName == player) PuppetSystem::Remove(*actor);
}

const Fills filled([] {
    NetworkService::removeFighters = [](NetworkService& service) {
        // Progress is kept first, while the fighters are still on the stage.
        OwnProgress::Keep(service);
        NetworkActorBuilder::RemoveAll(&service);
    };
});

}  // namespace

// Rebuilds areas that already lie on the ground. Build doesn't call it, so it is a step of its own
// once the actor exists. An area whose key isn't among his actions is left out, and one whose
// target isn't on the stage follows nobody.
void NetworkActorBuilder::MakeAreas(const Info& info, const NetworkService& service, IActor& actor) {
    const RuntimeActionData* actions = actor.ActionSystem().ActionData();
    for (const auto& area : info.aoes()) {
        const ActionArg::Header* arg = actions ? actions->FindArg(String(area.argkey())) : nullptr;
        IActor* follows = ActorManager::Instance().FindActorByNetId(area.attachtarget());
        AreaOfEffect* made = arg ? CreateAoeCmd::Make(actor, arg, {area.x(), 0, area.z()}, follows, area.id()) : nullptr;
        if (!made) continue;
        // The area gets the rest of its time and not the full one. If it ends at client tick 10000
        // and it is 7500 now, 2.5 seconds are left; one that is already over gets 0.
        const int64_t left = service.ToClientTick(area.endtime()) - TimeUtil::GetCurrentClientTick();
        made->SetDuration(std::max(0.0f, float(left) / 1000));
    }
}
void NetworkActorBuilder::Remove(IActor& actor) {
    // Cleared first, so that nobody finds him by his number any more while he is being taken down,
    // and a successor can bear it.
    actor.NetId = 0;
    if (actor.HasGroup()) actor.Group().Remove(actor);
    actor.DestroyActor(0);
}
void NetworkActorBuilder::RemoveAll(const NetworkService* service) {
    if (!ActorManager::HasInstance()) return;
    // A copy, because Remove changes who is on the stage during the loop. Null for `service` means
    // the fighters of whatever service; actors with NetId 0 stay in either case.
    const List<Ref<IActor>> all = ActorManager::Instance().Actors();
    for (const auto& actor : all)
        if (actor && actor->NetId != 0 && (!service || ArenaLink::ServiceOf(*actor) == service)) Remove(*actor);
}

IActor* NetworkActorBuilder::Build(const Info& info, NetworkService& service, bool firstCreated) {
    Stage* stage = Stage::Instance();
    if (!stage) return nullptr;
    // Makes a repeated description replace the actor instead of doubling him.
    if (IActor* former = ActorManager::Instance().FindActorByNetId(info.id())) Remove(*former);
    const Ptr<GameCharacterCreateParam> param = ParamOf(info, service);
    if (!param) return nullptr;
    param->firstCreated = firstCreated;
    const SpawnPoint* point = stage->Layout() ? stage->Layout()->FindSpawnPoint(info.spawnpointid()) : nullptr;
    // The spawn point has the last word over the bar that ParamOf chose; a boss's Auto is then
    // narrowed to Small below.
    if (point) param->hpBarType = point->hpBarType;
    if (IsBoss(info)) {
        param->tag |= EliteActor;
        if (param->hpBarType == HpBarType::Auto) param->hpBarType = HpBarType::Small;  // his life is told elsewhere
    }
    Character* actor = GameCharacterMaker::Create(*param);
    if (!actor) return nullptr;

    // Nothing moves before the battle is played, and nobody stops it for others.
    actor->TimeUpdateChecker = [actor] {
        // Asked anew each time, so his clock also stands still once he is dead or has lost his
        // service.
        const NetworkService* line = ArenaLink::ServiceOf(*actor);
        return !actor->IsDead() && line && line->GameState() == Arena::GameState::Play;
    };
    if (actor->ActorType == ActorType::Minion) {
        actor->AISystem().ChangeBehaviorTree("Arena_Minion");
        ShowSide(*actor);
    }
    // Has to come before LieDown, which looks for this system to let him await his revival.
    Fill(actor->AddSystem<ArenaSystem>(), info, service, *actor);
    JoinGroup(*actor, service);
    // Comes after the minions' tree has been set, so one who is to sleep has his behaviour ready
    // when he is woken.
    if (actor->IsTreasureBox() || !info.enableai()) actor->AISystem().SetEnabled(false);
    if (!actor->IsTreasureBox() && info.keeprange() > 0)  // also of one who sleeps: he keeps to his place once he is woken
        actor->AISystem().SetKeepPoint({info.sx(), 0, info.sz()}, info.keeprange());
    if (info.hp() <= 0) LieDown(*actor);
    if (service.Kind() != ArenaNet::AtArena) {
        actor->AnimationSystem().SetNormalState(AnimationNormalState::Normal);
        if (!info.name().empty()) SendPuppetAway(info.name());
    }
    // Called last, so whoever listens meets a hero who has his group, his state and, if need be,
    // his death.
    if (met && actor->ActorType == ActorType::Hero) met(*actor);
    return actor;
}

}  // namespace game
