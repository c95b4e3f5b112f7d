#include "battle/rules/mind/AISystem.h"

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/GameCharacterMaker.h"
#include "data/HeroRecords.h"

namespace game {
namespace {

enum AIType : int32_t { HeroAI = 1, NpcAI };

struct Minds {
    Minds() {
        GameCharacterMaker::addAI = [](IActor& actor) { actor.AddSystem<AISystem>(); };
    }
} const minds;

}  // namespace

void AISystem::Init(IActor& actor) {
    _body = &actor;
    actor.Events().TimeUpdate.Add([this](float seconds, bool passes) {
        if (passes && _enabled && ActorManager::Instance().Playable) Update(seconds);
    });
    actor.Events().Died.Add([this](IActor&, IActor*) {
        CancelReservedAction(true, true);
        Restart();
        _body->ControlSystem().DeleteAllCommand();  // whoever rises again begins anew
    });
    const RaceData* race = actor.Parameter().CachedRaceData();
    ChangeAIType(race && race->aiType ? int32_t(race->aiType) : actor.ActorType == ActorType::Hero ? HeroAI : NpcAI);
}

void AISystem::ChangeAIType(int32_t type) { ChangeBehaviorTree(type == HeroAI ? "Hero_Common" : "Npc_Common"); }

void AISystem::ChangeBehaviorTree(const String& name) {
    auto tree = game::BehaviorTree::Create(name);
    if (!tree) LogError("no mind is called " + name);
    if (_brain) _brain->ResetTarget(true);
    const String* brain = tree ? tree->Variables().texts.Find("brainType") : nullptr;
    if (!brain) _brain = nullptr;
    else if (*brain == "hero") _brain = std::make_unique<HeroBrain>(*_body);
    else _brain = std::make_unique<NpcBrain>(*_body);
    if (_brain) _brain->WriteHabits(tree->Variables());
    if (_isThinking) {
        _nextTree = std::move(tree);  // the present one is still at work
        return;
    }
    if (_tree) _tree->Restart(*_body);  // it leaves nothing half done
    _tree = std::move(tree);
}

void AISystem::Update(float seconds) {
    _runningTime += seconds;
    if (_brain) _brain->UpdateByTime(seconds);
    if (!_tree) return;
    {
        struct Thinking {  // also when a task fails: a mind that was never left would take no change any more
            bool& now;
            explicit Thinking(bool& now) : now(now) { now = true; }
            ~Thinking() { now = false; }
        } const thinking(_isThinking);
        _tree->Tick(*_body, seconds);
    }
    if (_nextTree) {
        _tree->Restart(*_body);
        _tree = std::move(_nextTree);
    }
    if (std::exchange(_restarts, false)) _tree->Restart(*_body);
}

void AISystem::SetEnabled(bool on) {
    if (_enabled == on) return;
    _enabled = on;
    if (on) return;
    Restart();
    _body->ControlSystem().DeleteAllCommand();
    _body->ActionSystem().Stop();
}
void AISystem::Restart() {
    if (_isThinking) _restarts = true;
    else if (_tree) _tree->Restart(*_body);
}
void AISystem::ResetTarget(bool includeLockOnTarget) {
    if (_brain) _brain->ResetTarget(includeLockOnTarget);
}
void AISystem::AddTargeter(IActor& actor) {
    if (_brain) _brain->AddTargeter(actor);
}
void AISystem::RemoveTargeter(IActor& actor) {
    if (_brain) _brain->RemoveTargeter(actor);
}
Vec3 AISystem::GetFormationPosition(bool towardsEnemies) const {
    return _body->HasGroup() ? _body->Group().GetFormationPosition(*_body, towardsEnemies) : _body->Position();
}

// ---- what it will do next ----

void AISystem::ReserveAction(AnimationStateType state, const ActionTarget& target) {
    if (_reserved.state == AnimationStateType::None) {
        _reserved = {state, target};
        Restart();
    } else {
        _nextReserved = {state, target};
    }
}
void AISystem::CancelReservedAction(bool current, bool next) {
    if (next) _nextReserved = {};
    if (current) EndReserved();
}
bool AISystem::HasReservedAction(bool current, bool next) const {
    return (current && _reserved.state != AnimationStateType::None) || (next && _nextReserved.state != AnimationStateType::None);
}

}  // namespace game
