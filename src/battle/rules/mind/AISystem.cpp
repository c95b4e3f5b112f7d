/*
 * Runs one actor's mind: each time update reaches the brain first, then the behavior tree, then
 * the pattern, and last a waiting reservation. Init hooks this up to the actor's events and picks
 * the tree by the race, and the tree in turn names the brain. While the tree is at work it must
 * not be replaced or restarted, so both requests are noted and carried out after the tick.
 * Reserved actions and way points are kept here as plain state that the tree's rules can ask for.
 */
#include "battle/rules/mind/AISystem.h"

#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleServer.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/skill/SkillSystem.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "engine/base/Hook.h"
#include "engine/base/Log.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(ActorAIType, None, Hero, Npc, Emberfiend, Agares, SurvivalPvp_Npc, EscortTarget, CustomEnd)

namespace {

// Fills the hook of GameCharacterMaker, so that it can give an actor a mind without knowing this
// class.
const Fills minds([] { GameCharacterMaker::addAI = [](IActor& actor) { actor.AddSystem<AISystem>(); }; });

/// Empty: it doesn't think, like a lamppost or a chest.
String TreeOf(const IActor& actor, ActorAIType type) {
    if (type == ActorAIType::None) return Empty;
    const bool isServed = BattleServer::Of(actor) != nullptr;
    if (isServed && type == ActorAIType::Hero) return actor.IsControllable ? "Hero_Arena_Controllable" : "Hero_Arena_NonControllable";
    // Asks whether a pattern exists, so Init has to make the pattern before it chooses the tree.
    if (isServed && type == ActorAIType::Npc) return actor.AISystem().HasAIPattern() ? "Npc_Arena_Pattern" : "Npc_Arena_Simple";
    if (type == ActorAIType::Hero) return "Hero_Common";
    if (type == ActorAIType::Npc) return "Npc_Common";
    // All other kinds use their own enum name as the tree's name; a number without a name ends up
    // with no tree.
    const char* name = EnumNames(&type)->NameOf(int32_t(type));
    return name ? String(name) : String(Empty);
}

/// Whoever holds or attacks a post of the Ring thinks of nothing else, whatever his race is.
String BrainNameOf(const IActor& actor, game::BehaviorTree& tree) {
    if (Stage::CurrentMode().Type == GameModeType::Dominion) {
        if (actor.ActorType == ActorType::Minion) return "minion";
        if (actor.ActorType == ActorType::Guardian) return "guardian";
    }
    // Read from the tree's variables, which is why the tree is created before its brain.
    const String* own = tree.Variables().texts.Find("brainType");
    return own ? *own : String(Empty);
}

}  // namespace

void AISystem::Init(IActor& actor) {
    _body = &actor;
    actor.Events().TimeUpdate.Add([this, &all = ActorManager::Instance()](float seconds, bool passes) {
        if (!passes || !all.Playable) return;
        if (!_body->HasControlAuthority()) {
            if (_brain) _brain->UpdateSpeech(seconds);  // another machine thinks for him, but what he says is heard on each
        } else if (_enabled) {
            Update(seconds);
        }
    });
    actor.Events().AnimationStateChanged.Add([this](IActor&, AnimationStateType, AnimationStateType) { ProcessNextReservedAction(); });
    actor.Events().Died.Add([this](IActor&, IActor*) {
        CancelReservedAction(true, true);
        Restart();
        _body->ControlSystem().DeleteAllCommand();  // whoever rises again begins anew
    });
    // Skills are looked up once, here: a skill system added later would not be listened to.
    if (auto* skills = actor.FindSystem<SkillSystem>())
        skills->ComboEnded.Add([this](const Skill& skill) {
            const AnimationStateType state = skill.FirstAnimation();
            // A reservation for the combo that just ended is dropped, in either place, and one for
            // another skill stays.
            CancelReservedAction(_reserved.state == state, _nextReserved.state == state);
        });
    const RaceData* race = actor.Parameter().CachedRaceData();
    if (race && UseAIPattern() && !race->aiPatternStateList.empty()) _pattern = std::make_unique<AIPatternState>(actor, *race);
    // Used only without race data.
    const ActorAIType unknown = actor.ActorType == ActorType::Hero ? ActorAIType::Hero : ActorAIType::Npc;
    ChangeAIType(race ? race->aiType : int32_t(unknown));
}

void AISystem::ChangeAIType(int32_t type) { ChangeBehaviorTree(TreeOf(*_body, ActorAIType(type))); }

void AISystem::ChangeBehaviorTree(const String& name) {
    auto tree = name.empty() ? nullptr : game::BehaviorTree::Create(name);
    if (!tree && !name.empty()) LogError("no mind is called " + name);
    auto next = tree ? BrainCreator::Create(*_body, BrainNameOf(*_body, *tree).View()) : nullptr;
    // The old brain lets go of its targets before the new one inherits from it. Both steps need
    // the old one alive, so it is replaced only afterwards.
    if (_brain) _brain->ResetTarget(true);
    if (_brain && next) next->Inherit(*_brain);
    _brain = std::move(next);
    // A brain exists only if a tree was found, so the tree can't be null here. It must happen
    // before the tree is moved away below.
    if (_brain) _brain->WriteHabits(tree->Variables());
    if (_isThinking) {
        _nextTree = std::move(tree);  // the present one is still at work
        return;
    }
    if (_tree) _tree->Restart(*_body);  // it leaves nothing half done
    _tree = std::move(tree);
}
bool AISystem::SetVariable(std::string_view name, float value) {
    // A tree that is waiting to take over gets the value, since the present one is about to go.
    // Unknown names are not added; the answer is false.
    const auto& tree = _nextTree ? *_nextTree : _tree;
    float* known = tree ? tree->Variables().numbers.Find(name) : nullptr;
    if (known) *known = value;
    return known;
}

void AISystem::Update(float seconds) {
    _runningTime += seconds;
    if (_brain) _brain->UpdateByTime(seconds);
    if (!_tree) return;
    // The first entry has to be in place before the tree asks for it.
    if (_pattern && _pattern->Turn() == 0) _pattern->ChangeToNextPattern();
    {
        struct Thinking {  // also when a task fails: a mind that was never left would take no change any more
            bool& now;
            explicit Thinking(bool& now) : now(now) { now = true; }
            ~Thinking() { now = false; }
        } const thinking(_isThinking);
        _tree->Tick(*_body, seconds);
    }
    // A value is present even when it holds null, which means a change to no tree at all. The old
    // tree is restarted before it goes, as in ChangeBehaviorTree.
    if (_nextTree) {
        _tree->Restart(*_body);
        _tree = std::move(*std::exchange(_nextTree, std::nullopt));
    }
    // Comes after the change of trees, so a restart asked for during the tick applies to the new
    // one.
    if (std::exchange(_restarts, false)) Restart();
    // A new entry makes the tree start over, so that it doesn't go on with rules chosen for the
    // last one.
    if (_pattern && _pattern->Update(seconds)) Restart();
    ProcessNextReservedAction();
}

void AISystem::SetEnabled(bool on) {
    if (_enabled == on) return;
    _enabled = on;
    // Switching on needs nothing more, as the next time update thinks again. Switching off has to
    // end what is under way.
    if (on) return;
    Restart();
    _body->ControlSystem().DeleteAllCommand();
    _body->ActionSystem().Stop();
    if (_body->HasGroup()) _body->Group().RemoveGroupAI(ActorGroup::AIType::Assemble);
}
void AISystem::Restart() {
    // A task may ask for this from inside the tick, when the tree can't be reset under its own
    // feet.
    if (_isThinking) _restarts = true;
    else if (_tree) _tree->Restart(*_body);
}
Vec3 AISystem::GetFormationPosition(bool towardsEnemies) const {
    return _body->HasGroup() ? _body->Group().GetFormationPosition(*_body, towardsEnemies) : _body->Position();
}

// ---- what it will do next ----

void AISystem::ReserveAction(AnimationStateType state, const ActionTarget& target) {
    // Only one action waits: a later request replaces an earlier one that still does.
    if (HasReservedAction(true, true) || !_body->ActionSystem().CanExecute(state, true)) {
        _nextReserved = {state, target};
        return;
    }
    Restart();
    _reserved = {state, target};
}
void AISystem::CancelReservedAction(bool current, bool next) {
    if (current) _reserved = {};
    if (next) _nextReserved = {};
}
bool AISystem::HasReservedAction(bool current, bool next) const {
    return (current && _reserved.state != AnimationStateType::None) || (next && _nextReserved.state != AnimationStateType::None);
}
void AISystem::ProcessNextReservedAction() {
    // The present reservation has to be cancelled by the rules before the waiting one can move up.
    if (!HasReservedAction(false, true) || HasReservedAction(true, false)) return;
    const IActor* target = _nextReserved.target.target.Get();
    const bool isAtSomebody = _nextReserved.target.type == ActionTargetType::Actor;
    if (isAtSomebody && (!target || !ActorExtensions::CanBeRecognizedForTargetBy(*target, *_body, false))) {
        _nextReserved = {};  // he is gone
    } else if (_body->ActionSystem().CanExecute(_nextReserved.state, true)) {
        // Emptied before the call, because ReserveAction would take a filled place for a reason to
        // let it wait again.
        const Reserved next = std::exchange(_nextReserved, {});
        ReserveAction(next.state, next.target);
    }
}

// ---- its way ----

void AISystem::SetWayPoints(const std::vector<Vec3>& wayPoints, float activityRange) {
    // An empty list leaves the present way as it is. A single point is a way that is already at
    // its end.
    if (wayPoints.empty()) return;
    _way.clear();
    for (const Vec3 point : wayPoints) _way.push_back(PathFinder::SamplePosition(point, PathFinder::Anywhere));  // where one can get to
    _wayIndex = 1;                                                                                               // it stands at the first
    _activityRange = activityRange;
}
bool AISystem::UpdateWayPoint(Vec3& pos) {
    constexpr float Reached = 0.1f;
    // At most one point is passed in a call, even if the next is just as near.
    if (IsOnItsWay() && MathHelper::Distance2D(_way[_wayIndex], _body->Position()) <= Reached) ++_wayIndex;
    if (!IsOnItsWay()) return false;
    pos = _way[_wayIndex];
    return true;
}
bool AISystem::IsInSight(const IActor& target) const {
    if (!IsOnItsWay()) return true;
    const Vec3 from = _way[_wayIndex - 1], leg = (_way[_wayIndex] - from) * Vec3{1, 0, 1}, ahead = leg * 0.5f;
    const float length = Length(leg);
    // At right angles to the leg and as long as the range: leg (3, 0, 4) and range 10 give (4, 0,
    // -3) * 2 = (8, 0, -6). A leg of no length has no direction and would divide by zero, hence
    // the fixed one.
    const Vec3 aside = length > 0 ? Vec3{leg.z, 0, -leg.x} * (_activityRange / length) : Vec3{_activityRange, 0, 0};
    return MathHelper::OverlapCircleAndRectangle(target.Position(), target.Radius(), from - aside, from + aside, from - aside + ahead);
}
// Kept in the group, not in this mind, and without height. AIUtil::CanUseSkillByKeepPoint obeys
// it.
void AISystem::SetKeepPoint(Vec3 pos, float range) {
    ActorGroup& group = _body->Group();
    group.AddGroupAI(ActorGroup::AIType::KeepPoint);
    group.AddGroupAIOption({AIOptionType::Group_KeepPoint_CenterPos, pos * Vec3{1, 0, 1}});
    group.AddGroupAIOption({AIOptionType::Group_KeepPoint_Range, range});
}

}  // namespace game
