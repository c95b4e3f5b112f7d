#pragma once

#include <memory>
#include <vector>

#include "battle/rules/actor/ActorSystem.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/skill/SkillConstraintContext.h"

namespace game {

class ActorManager;

/// The skills that an actor's abilities list.
class SkillSystem : public ISkillSystem {
public:
    void Init(IActor& actor) override;
    bool Enabled() const override { return _enabled; }
    void SetEnabled(bool on) override { _enabled = on; }
    void ResetSkills() override;
    const std::vector<Skill*>& ActiveSkills() const override { return _all; }
    const std::vector<Skill*>& ControllSkills() const override { return _control; }
    const std::vector<Skill*>& AwkSkills() const override { return _awakened; }
    Skill* UltimateSkill() const override { return _ultimate; }
    Skill* GetBindingSkill(AnimationStateType state) const override { return _byState[state]; }
    Skill* FindSkill(int32_t type) const override;
    Skill* GetDummySkill() const override { return _all.empty() ? nullptr : _all.front(); }
    bool HasHealOpSkill() const override;
    int CountSkillTag(int32_t tag, bool friendTarget, bool enemyTarget, bool selfTarget) const override;
    game::SkillConstraintContext* SkillConstraintContext() const override { return &_context; }
    /// Skills of rage and friendship leave each other some time.
    bool CanUseAutoSkill(const Skill& skill) const override;

    /// Nobody waits for its next step any more.
    Event<const Skill&> ComboEnded;

private:
    void OnStateChanged(AnimationStateType next);
    void OnUsed(Skill& skill);
    void EndCurrent();
    void OnKill(IActor& killed);
    void Listen();
    bool Acts() const;
    Skill* FindByState(AnimationStateType state) const;

    IActor* _body = nullptr;
    const ActorManager* _everybody = nullptr;
    std::vector<std::unique_ptr<Skill>> _skills;
    std::vector<Skill*> _all, _control, _awakened;
    std::vector<Skill*> _unbidden;                    // that do something without being used
    PerState<Skill*> _byState;                        // which plays it: minds ask in every step
    Skill *_ultimate = nullptr, *_current = nullptr;  // whose animation plays
    mutable game::SkillConstraintContext _context;
    float _autoSkillDelay = 0;
    bool _enabled = true;
};

}  // namespace game
