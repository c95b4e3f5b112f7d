#pragma once

#include "battle/rules/mind/AISystem.h"
#include "battle/rules/mind/BehaviorTree.h"

// What the tasks of minds share. Their fields name actions and actors, or variables of the tree: "$leader".

namespace game {

inline TaskStatus Said(bool yes) { return yes ? TaskStatus::Success : TaskStatus::Failure; }

/// Only an AISystem runs trees.
inline AISystem& MindOf(IActor& body) { return static_cast<AISystem&>(body.AISystem()); }

inline bool IsVariable(const String& name) { return name.View().starts_with('$'); }
inline AnimationStateType ActionNamed(const String& name, TreeVariables& variables) {
    return IsVariable(name) ? variables.actions.ValueOf(name.View().substr(1)) : AnimationStateUtility::Parse(name.View());
}
/// What a variable is aimed at; a name that isn't one's is aimed at nothing.
inline ActionTarget& TargetNamed(const String& name, TreeVariables& variables) {
    const std::string_view key = IsVariable(name) ? name.View().substr(1) : name.View();
    ActionTarget* known = variables.targets.Find(key);
    return known ? *known : variables.targets[key];
}
inline ActionTarget AsActor(IActor* actor) { return actor ? ActionTarget{ActionTargetType::Actor, actor, {}} : ActionTarget(); }
/// "2.5", or a variable that the actor's race may set.
float NumberNamed(const String& text, const TreeVariables& variables, float otherwise);

/// Carried off by a blow, in a leap of his own, or not himself.
bool IsBusy(const IActor& body);
/// Whether he can walk or turn to something else now.
bool CanBeLed(const IActor& body);
bool IsTurning(const IActor& body);

/// The entry of a pattern that was under way when a task began: if it still is, the task leads on to the next one.
class PatternEntry {
public:
    void Begin(IActor& body) { turn = MindOf(body).PatternTurn(); }
    void End(IActor& body) const {
        if (turn == MindOf(body).PatternTurn()) body.AISystem().ChangeToNextAIPattern();
    }

private:
    uint32_t turn = 0;
};

/// Notices that somebody was hurt since he was last looked at.
class HurtSense {
public:
    void Reset(const IActor& body) { hp = body.CurHp(); }
    bool WasHurt(const IActor& body) {
        const float before = std::exchange(hp, body.CurHp());
        return before >= 0 && hp < before;
    }

private:
    float hp = -1;
};

}  // namespace game
