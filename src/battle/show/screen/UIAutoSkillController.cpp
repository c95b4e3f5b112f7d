/*
 * Works out what share of its rest an automatic skill still has before it, from the ordinary cool
 * time or from two grit stacks. Set looks through the skill's operations for these stacks, and
 * UpdateCoolTime chooses by what was found.
 */
#include "battle/show/screen/UIAutoSkillController.h"

#include "battle/rules/skill/Skill.h"
#include "engine/object/Members.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIAutoSkillController, objNotReady)

void UIAutoSkillController::Set(game::Skill* skill) {
    _gritInvokeIdx = -1;
    _gritKeepTime = 0;
    if (skill) {
        const auto& groups = skill->Data().opGroups;
        for (size_t i = 0; i < groups.size(); ++i)
            for (const auto& op : groups[i] ? groups[i]->addStackOp : List<Ptr<SkillAddStackOpData>>()) {
                // The index is that of the group, by which UpdateCoolTime later finds the
                // constraint that gathers the grit.
                if (ActorStackType(op->stackType) == ActorStackType::CommonGritInvokeStack) _gritInvokeIdx = int32_t(i);
                if (ActorStackType(op->stackType) == ActorStackType::CommonGritMaintainStack) _gritKeepTime = op->duration;
            }
    }
    UIControlActorSkillControllerBase::Set(skill);
}

void UIAutoSkillController::UpdateCoolTime(const game::Skill& skill) {
    const ActorStacks& stacks = Body()->Parameter().Stacks;
    const bool needsGrit = _gritInvokeIdx >= 0, hasGrit = stacks.Count(ActorStackType::CommonGritInvokeStack) > 0,
               holdsOut = stacks.Count(ActorStackType::CommonGritMaintainStack) > 0;
    Show(objNotReady, needsGrit && !hasGrit && !holdsOut);
    if (!needsGrit) return ShowCoolTime(skill, 1 - std::min(1.0f, skill.CoolDownGauge()));
    float rests = 0;
    // Grit that is there leaves 0. While he holds out on it the keep time counts, otherwise the
    // constraint's own: 5 elapsed of 20 leaves 0.75.
    if (!hasGrit && holdsOut && _gritKeepTime > 0) {
        rests = 1 - stacks.Duration(ActorStackType::CommonGritMaintainStack) / _gritKeepTime;
    } else if (const SkillConstraintDescr* gathers = hasGrit ? nullptr : skill.FindAutoSkillConstraint(_gritInvokeIdx)) {
        if (gathers->cooltime > 0) rests = 1 - gathers->cooltimeElapsed / gathers->cooltime;
    }
    ShowCoolTime(skill, rests);
}

}  // namespace game
