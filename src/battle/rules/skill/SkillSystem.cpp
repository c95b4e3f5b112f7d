#include "battle/rules/skill/SkillSystem.h"

#include <algorithm>

#include "battle/rules/actor/ActorManager.h"
#include "core/Global.h"
#include "data/BalanceManager.h"

namespace game {

void SkillSystem::Init(IActor& actor) {
    _body = &actor;
    ActorEvents& events = actor.Events();
    events.SkillUse.Add([this](IActor&, Skill& skill) {
        if (skill.IsInstantSlot()) return;
        if (_current && _current != &skill) _current->Done();
        _current = &skill;
    });
    events.AnimationStateChanged.Add([this](IActor&, AnimationStateType, AnimationStateType next) { OnStateChanged(next); });
    events.TimeUpdate.Add([this](float seconds, bool passes) {
        if (!passes || !_enabled || !ActorManager::Instance().Playable) return;
        for (Skill* skill : _all) skill->Update(seconds);
    });
    ResetSkills();
}

void SkillSystem::ResetSkills() {
    _skills.clear();
    _all.clear();
    _control.clear();
    _ultimate = _current = nullptr;
    const SkillBalanceData* data = BalanceManager::GetSkillBalanceData();
    if (!data) return;
    for (const int64_t known : _body->Parameter().SkillList()) {
        const SkillData* row = data->FindSkillData(Global::GetHighInt(known));
        if (!row) continue;
        Skill& skill = *_skills.emplace_back(std::make_unique<Skill>(*_body, *row, Global::GetLowInt(known)));
        _all.push_back(&skill);
        if (skill.IsActiveSlot()) _control.push_back(&skill);
        if (skill.IsUltimateSlot()) _ultimate = &skill;
    }
}

Skill* SkillSystem::GetBindingSkill(AnimationStateType state) const {
    for (Skill* skill : _all)
        if (skill->Level() > 0 && skill->Plays(state)) return skill;
    // Steps of one animation belong to whoever plays its beginning.
    const auto category = AnimationStateUtility::Category(state);
    if (category != AnimationStateCategoryType::None)
        for (Skill* skill : _all)
            if (skill->Level() > 0 && AnimationStateUtility::Category(skill->FirstAnimation()) == category) return skill;
    return nullptr;
}
bool SkillSystem::HasHealOpSkill() const {
    return std::any_of(_all.begin(), _all.end(), [](const Skill* skill) { return skill->Heals(); });
}
Skill* SkillSystem::FindSkill(int32_t type) const {
    for (Skill* skill : _all)
        if (skill->Type() == type) return skill;
    return nullptr;
}

void SkillSystem::OnStateChanged(AnimationStateType next) {
    if (!_current || next == AnimationStateType::Charge1 || GetBindingSkill(next) == _current) return;
    std::exchange(_current, nullptr)->Done();
}

}  // namespace game
