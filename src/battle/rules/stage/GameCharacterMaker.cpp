/*
 * Builds fighters for the battle: heroes, Npcs, summoned ones and pets all go through Create(),
 * which the other makers call with a filled GameCharacterCreateParam. It spawns the model, sets
 * type, side and parameter, adds the systems, fills life, plays the entrance and only then hands
 * the actor to ActorManager. The order matters, as later steps read what earlier ones have set.
 * Other code can join in through FighterPart, whose functions run on each new actor.
 * CreatePlayerTeam() makes a squad's heroes and then places them in formation around their anchor.
 */
#include "battle/rules/stage/GameCharacterMaker.h"

#include <climits>
#include <limits>

#include "account/team/SquadSchemaUtil.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/AnimationSystem.h"
#include "battle/rules/actor/ControlSystem.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/rules/actor/ParameterSystem.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/ground/Ground.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/skill/ActionEditorActionSystem.h"
#include "battle/rules/skill/ConditionSystem.h"
#include "battle/rules/skill/GlobalBuffs.h"
#include "battle/rules/skill/SkillSystem.h"
#include "battle/rules/skill/SummonCmd.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/rules/stage/Stage.h"
#include "core/VantorHelper.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "engine/object/World.h"

namespace game {
namespace {

const Fills slaves([] { SummonCmd::createSlave = GameCharacterMaker::CreateSlave; });

// A side that was asked for comes first. The tags are tested before the type, so an Npc to be
// defended or escorted is Red and not Blue. A hero for whom no side was given gets None, and
// Create() then doesn't make him controllable by itself.
TeamFlagType SideOf(const GameCharacterCreateParam& param) {
    if (param.teamFlag != TeamFlagType::None) return param.teamFlag;
    if (param.tag & (DefenseTargetActor | EscortTargetActor)) return TeamFlagType::Red;
    return param.type == ActorType::Npc ? TeamFlagType::Blue : TeamFlagType::None;
}

void MakeEntrance(Character& actor, AnimationStateType wanted, bool firstCreated) {
    // A wanted state that his model lacks falls back to Spawn1. If that is missing too, or he
    // isn't new, he just stands in Stay1 and no entrance skill is used.
    const AnimationStateType entrance = wanted != AnimationStateType::None && actor.HasState(wanted) ? wanted : AnimationStateType::Spawn1;
    const bool enters = firstCreated && actor.HasState(entrance);
    actor.AnimationSystem().ResetState(enters ? entrance : AnimationStateType::Stay1, 0);
    if (Skill* skill = enters ? actor.SkillSystem().GetBindingSkill(entrance) : nullptr) skill->Use();
    // Raised for each newcomer, also for one without an entrance to play.
    if (firstCreated) actor.Events().Entered(actor);
}

/// Nobody walks through him. One who walks himself can't be in his own way.
void StandInTheWay(Character& actor) {
    constexpr float High = 50;
    NavMesh* mesh = actor.HasTag(EscortTargetActor) ? nullptr : Ground::Mesh();
    if (!mesh) return;
    // Set where he stands now and not moved afterwards, so he must have his position already. The
    // radius grows with his scale: 0.5 at a scale of 2 blocks 1.
    const uint32_t id = mesh->AddObstacle({actor.Position(), {0, High, 0}, 0, actor.Radius() * actor.Object().LocalScale().x});
    actor.Events().Destroyed.Add([id](IActor&) {
        // Asks for the mesh again, because the ground may be gone before he is.
        if (NavMesh* left = Ground::Mesh()) left->RemoveObstacle(id);
    });
}

// A static inside a function is made at its first use, so FighterPart objects in other source
// files can register during start-up, whichever file is initialised first.
std::vector<void (*)(IActor&)>& Parts() {
    static std::vector<void (*)(IActor&)> parts;
    return parts;
}

std::shared_ptr<ActorParameter> ParameterOf(IActor& actor, const GameCharacterCreateParam& param) {
    auto parameter = std::make_shared<ActorParameter>();
    parameter->SetOwner(&actor);
    ActorParameterBase::SetupParam setup;
    setup.extraBuffOps = param.extraBuffOps;
    setup.extraSkills = param.extraSkills;
    setup.equipPresetIdx = param.equipPresetIdx;
    const BattleType kind = Stage::CurrentMode().BattleKind();
    // Dominion counts as player against player too.
    setup.isInPvP = kind == BattleType::PvP || kind == BattleType::Dominion;
    setup.globalBuffOps = param.globalBuffOps;
    setup.additionalHpRate = param.additionalHpRate;
    setup.parameterTable = param.actorParameterTable;
    parameter->Setup(param.schema, setup);
    // Comes after Setup(), so that a given tag has the last word; 0 keeps what is there.
    if (param.raceTag != 0) parameter->SetRaceTag(param.raceTag);
    return parameter;
}

/// They see what the earlier ones set.
void AddSystems(IActor& actor, const GameCharacterCreateParam& param) {
    if (Stage::CurrentMode().Type == GameModeType::ActionEditor) actor.AddSystem<ActionEditorActionSystem>();
    else actor.AddSystem<ActionSystem>();
    actor.AddSystem<ConditionSystem>();
    actor.AddSystem<AnimationSystem>();
    actor.AddSystem<SkillSystem>();
    actor.AddSystem<SummonMaster>();
    if (param.type == ActorType::Hero) actor.AddSystem<ControlSystem>();
    // Only those with a master get this system, so FindSystem<SummonSlave>() finds none on others.
    if (param.summonMaster) actor.AddSystem<SummonSlave>().SetInfo(*param.summonMaster, param.summonDuration);
    // Parts can use the systems above but not ParameterSystem, which comes after them.
    FighterPart::AddAll(actor);
    actor.AddSystem<ParameterSystem>();
}

}  // namespace

// Parts run in the order in which they were registered. Across source files that order isn't
// fixed, so no part should count on another having run.
FighterPart::FighterPart(void (*add)(IActor& actor)) { Parts().push_back(add); }
void FighterPart::AddAll(IActor& actor) {
    for (const auto add : Parts()) add(actor);
}

// Needs a schema in the param. Gives null when no model could be spawned, and nothing has been
// registered by then.
Character* GameCharacterMaker::Create(const GameCharacterCreateParam& param) {
    GameObject* object = ModelLoader::SpawnByType(param.schema->race, param.schema->costume);
    if (!object) return nullptr;
    // A caller may put a body of its own on the object, as long as it is a Character.
    Character& actor = param.body ? param.body(*object) : object->Add<Character>();
    actor.NetId = param.netId;
    actor.ActorType = param.type;
    actor.ActorName = param.name;
    actor.HpBar = param.hpBarType;
    actor.SetTag(param.tag | (param.useEliteRimEffect && (param.tag & EliteActor) ? ShiningActor : 0));
    actor.AIAggressionTactics = param.aiAggressionTactics;
    actor.AITargetTactics = param.aiTargetTactics;
    actor.TeamFlag = SideOf(param);
    // Reads the side set just above. Unless the param decides, only a Red hero can be controlled.
    actor.IsControllable = param.controllable.value_or(param.type == ActorType::Hero && actor.TeamFlag == TeamFlagType::Red);
    if (param.pos) actor.SetPosition(PathFinder::SamplePosition(*param.pos, PathFinder::Anywhere));

    const std::shared_ptr<ActorParameter> parameter = ParameterOf(actor, param);
    actor.SetParameter(parameter);
    if (param.bind) param.bind(actor);
    const RaceData* race = parameter->CachedRaceData();
    actor.CantBeTarget = param.cantBeTarget || (race && race->cantBeTarget);
    // Auto leaves the choice to the race; without race data it stays Auto.
    if (race && AIAggressionTacticsType(param.aiAggressionTactics) == AIAggressionTacticsType::Auto)
        actor.AIAggressionTactics = int32_t(race->aiAggressionTactics);

    AddSystems(actor, param);
    actor.ChangeParameter().JoinFriends();
    // The counterpart of JoinFriends() above: whoever joined leaves again when he is destroyed.
    actor.Events().Destroyed.Add([](IActor& gone) { gone.ChangeParameter().LeaveFriends(); });
    if (param.netId == 0) GlobalBuffs::Refresh(actor);
    // With a netId the given value is taken as it is, even 0. Without one, 0 or less means his own
    // MaxLife(), which is read after the global buffs were refreshed.
    actor.FixedMaxHp = param.fixedMaxHp > 0 || param.netId != 0 ? param.fixedMaxHp : float(parameter->MaxLife());
    actor.FixedMaxMp = param.fixedMaxMp;
    // 0 or less means full, so a param can't ask for somebody with no life left. MaxHp() is asked
    // only after FixedMaxHp is set.
    actor.SetCurHp(param.curHp > 0 ? param.curHp : actor.MaxHp());
    actor.SetCurMp(param.curMp > 0 ? param.curMp : actor.MaxMp());
    actor.IsImmortal = param.isImmortal;  // what he has keeps, for whoever can be hurt later
    actor.ActionSystem().SetDontDestroyAfterDie(param.dontDestroyAfterDie);

    // Without a point to look at he turns to the nearest enemy at any distance; if there is none,
    // he keeps the direction he has.
    if (param.lookPos) {
        actor.LookAt(*param.lookPos, true);
    } else if (const IActor* enemy =
                   ActorFinder::FindNearestActorInRange({.actor = actor}, actor.Position(), std::numeric_limits<float>::max())) {
        actor.LookAt(enemy->Position(), true);
    }
    MakeEntrance(actor, param.startState, param.firstCreated);
    // Refers to the actor who holds it, so it mustn't be copied to anything that outlives him.
    actor.TimeUpdateChecker = [&actor, &all = ActorManager::Instance()] { return !actor.IsDead() && !all.ShouldStopByFocusTime(actor); };
    if (param.isNavMeshObstacle) StandInTheWay(actor);
    if (param.useAI && addAI) addAI(actor);
    // 0 leaves the limit alone, and a negative count lifts it.
    if (param.aiMaxTargeterCount) actor.AISystem().SetMaxTargeterCount(param.aiMaxTargeterCount < 0 ? INT_MAX : param.aiMaxTargeterCount);
    // Comes after the setup because BattleStatManager's handler for ActorAdded reads his tags,
    // parameter and master.
    ActorManager::Instance().Add(actor);
    actor.SetLayer(LayerActor);
    return &actor;
}

// Describes somebody from no team: a new id, grade 1 and no teamId set. His battle record takes
// its team from his master, if he has one.
Ptr<ActorSchema> GameCharacterMaker::MakeStranger(int32_t race, int32_t level, int32_t costume) {
    const auto stranger = std::make_shared<ActorSchema>();
    stranger->_id = Global::CreateObjectId();
    stranger->race = race;
    stranger->costume = costume;
    stranger->grade = 1;
    stranger->level = level;
    return stranger;
}

// Takes the master's side; if that is None, SideOf() chooses as for any Npc. It sets no SummonId
// and doesn't call AddSlave(), as CreatePet() does.
Character* GameCharacterMaker::CreateSlave(IActor& master, int32_t raceType, int32_t costumeType, int32_t level, float duration, Vec3 pos,
                                           Vec3 lookPos, AnimationStateType startState, const List<int32_t>& extraBuffOps) {
    GameCharacterCreateParam param;
    param.type = ActorType::Npc;
    param.schema = MakeStranger(raceType, level, costumeType);
    param.teamFlag = master.TeamFlag;
    param.pos = pos;
    param.lookPos = lookPos;
    param.startState = startState;
    param.extraBuffOps = extraBuffOps;
    param.summonMaster = &master;
    param.summonDuration = duration;
    return Create(param);
}

Character* GameCharacterMaker::CreatePet(IActor& master, int32_t raceType) {
    GameCharacterCreateParam param;
    param.type = ActorType::Npc;
    param.schema = MakeStranger(raceType, 1);
    param.teamFlag = master.TeamFlag;
    param.pos = master.Position();
    // One step ahead of the master, so that the pet faces the same way as he does.
    param.lookPos = *param.pos + master.Forward();
    param.startState = AnimationStateType::NStay1;
    param.hpBarType = HpBarType::None;
    param.isImmortal = param.cantBeTarget = true;
    // MakeEntrance() therefore plays no entrance and doesn't raise Entered, and the pet begins in
    // Stay1 whatever startState says.
    param.firstCreated = false;
    param.summonMaster = &master;
    param.summonDuration = std::numeric_limits<float>::max();
    Character* pet = Create(param);
    if (!pet) return nullptr;
    pet->AnimationSystem().SetNormalState(AnimationNormalState::Normal);
    // Has to wait until Create() is done, since the AI is added in there.
    pet->AISystem().ChangeBehaviorTree("Pet");
    // The id is given before AddSlave(), so the master takes in a pet that already has it.
    if (auto* bond = pet->FindSystem<SummonSlave>()) bond->SummonId = master.SummonMaster().GenSummonId();
    master.SummonMaster().AddSlave(*pet);
    return pet;
}

// Null when the team has no such squad. Slots without a known hero, and heroes who couldn't be
// made, are passed over, so the group may be smaller than the squad or even empty.
std::shared_ptr<ActorGroup> GameCharacterMaker::CreatePlayerTeam(const TeamSchema& team, const BattleViewParam& battle, Vec3 position,
                                                                 Vec3 lookAt) {
    const Ptr<SquadSchema> squad = team.GetSquad(battle.squadIdx);
    if (!squad) return nullptr;
    const std::shared_ptr<ActorGroup> group = ActorGroup::Create(true);
    group->RemoveGroupAI(ActorGroup::AIType::Attack_Concentrate);
    group->AddGroupAI(ActorGroup::AIType::Attack_Free);
    for (const auto& slot : squad->slots) {
        const Ptr<ActorSchema> hero = slot ? team.FindActor(slot->actorId) : nullptr;
        if (!hero) continue;
        GameCharacterCreateParam param;
        param.schema = hero;
        param.equipPresetIdx = int32_t(EquipPresetIdxUtil::GetEquipPresetIdxBySquadType(SquadSchemaUtil::GetSquadType(battle.squadIdx)));
        // All of them start at the same point; the formation spreads them further down.
        param.pos = position;
        param.lookPos = lookAt;
        param.teamFlag = TeamFlagType::Red;
        param.dontDestroyAfterDie = true;
        param.aiAggressionTactics = int32_t(slot->aiAggressionTactics);
        param.aiTargetTactics = int32_t(slot->aiTargetTactics);
        param.extraBuffOps = battle.teamBuffOps;
        // A hero's own buffs go behind the team's: 3 and 5 for the squad and 9 for him make 3, 5,
        // 9.
        if (const List<int32_t>* own = battle.actorBuffOpsMap.Find(slot->actorId))
            param.extraBuffOps.insert(param.extraBuffOps.end(), own->begin(), own->end());
        Character* actor = Create(param);
        if (!actor) continue;
        if (slot->isControlActor) group->InitialControlActor = actor;
        // The flag is set for the slot's control actor alone, and not while this group's battle
        // runs fully by itself.
        group->Add(*actor,
                   slot->isControlActor && Stage::CurrentMode().GetAutoBattleModeOfActorGroup(*group) != AutoBattleModeType::FullAuto);
    }
    // Waits until everybody has joined, as the places are asked for below.
    group->Formation().Invalidate(true);
    IActor* anchor = group->DefaultAnchor();
    if (!anchor) return group;
    // The anchor is placed and turned first, because the others' places are worked out from his
    // position and rotation.
    anchor->SetPosition(PathFinder::SamplePosition(position, 3));
    anchor->LookAt(lookAt, true);
    for (const auto& member : group->Actors()) {
        if (!member || member.Get() == anchor) continue;
        member->SetPosition(group->Formation().GetPosition(*member, anchor->Position(), anchor->Object().Rotation(), {}));
        // A point ahead of himself in the anchor's direction, so they all face the same way
        // instead of turning towards one spot.
        member->LookAt(member->Position() + anchor->Forward() * 2.0f, true);
    }
    return group;
}

}  // namespace game
