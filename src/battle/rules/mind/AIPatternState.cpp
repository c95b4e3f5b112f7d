/*
 * Goes through a race's list of pattern entries and decides which one holds now. Update counts the
 * present entry's time down and, once it is up, calls ChangeToNextPattern, which tries one entry
 * after another through Settles until one begins or the tries run out. Whatever begins passes
 * through Wait, which sets its time and raises the turn number. The list must not be empty, since
 * Skip divides by its size.
 */
#include "battle/rules/mind/AIPatternState.h"

#include <algorithm>
#include <utility>

#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/mind/AIUtil.h"
#include "battle/rules/skill/MoveCmd.h"
#include "battle/rules/skill/Skill.h"

namespace game {

using State = AnimationStateType;
using enum AIPatternStateType;

AnimationStateType AIPatternStateTypeUtil::GetAnimStateType(AIPatternStateType type) {
    // Picked by the distance from Skill1, so the order here must match that of the entry types.
    constexpr State Skills[] = {State::Skill1, State::Skill2, State::Skill3, State::Skill4,  State::Skill5, State::Skill6,
                                State::Skill7, State::Skill8, State::Skill9, State::Skill10, State::Skill11};
    return IsSkill(type) ? Skills[int32_t(type) - int32_t(Skill1)] : State::None;
}

/// In a pattern of which nothing can be done now he stands there for a moment.
static const RaceData_AIPatternStateData& Breath() {
    static const RaceData_AIPatternStateData breath;
    return breath;
}

AIPatternState::AIPatternState(IActor& body, const RaceData& race) : _body(body), _entries(race.aiPatternStateList), _current(&Breath()) {
    _idx = _entries.size() - 1;  // the first one is next
}

bool AIPatternState::Update(float seconds) {
    const State state = _body.AnimationSystem().CurState();
    // The clock stands still meanwhile: the time an action takes isn't counted against the entry.
    if (_body.IsControlled() || AnimationStateUtility::IsActionState(state) || state == State::Spawn1) return false;
    // At turn 0 nothing has begun yet, so the first entry comes at once.
    if (_turn > 0 && (_timer -= seconds) > 0) return false;
    ChangeToNextPattern();
    return true;
}

void AIPatternState::Skip(int32_t entries) {
    const auto count = int64_t(_entries.size());
    // A remainder keeps its sign, hence the second one: of 4 entries, at index 1 and skipping -3,
    // the first gives -2 and the second 2.
    _idx = size_t(((int64_t(_idx) + entries) % count + count) % count);
}
void AIPatternState::Wait(float seconds) {
    _timer = seconds;
    ++_turn;
}

void AIPatternState::ChangeToNextPattern() {
    constexpr float Pause = 0.5f;
    _isOver = true;
    // Cancelling a skill in Settles may lead back in here. The inner call then only marks the
    // entry as over, and the loop of the outer one goes on.
    if (std::exchange(_isChanging, true)) return;
    // One try more than there are entries, so that jumps leading in a circle end in the pause
    // below.
    for (size_t i = 0; i <= _entries.size() && _isOver; ++i) {
        Skip(1);
        if (!_entries[_idx]) continue;
        _current = _entries[_idx].get();
        _isOver = false;
        // The right side is evaluated first, so a mark set from within Settles survives even if
        // that returns true.
        _isOver |= !Settles(*_current);
    }
    _isChanging = false;
    if (!_isOver) return;
    _current = &Breath();
    Wait(Pause);
}

bool AIPatternState::IsTargetWithin(float distance) const {
    const IActor* target = _body.AISystem().GetTarget(true);
    return target && MathHelper::ActorDistanceWithRadius(_body.Position(), *target) < distance;
}

bool AIPatternState::Settles(const RaceData_AIPatternStateData& entry) {
    constexpr float LongestDeed = 8;
    const Tuple2f range = entry.duration ? *entry.duration : Tuple2f();
    const auto whole = [](float number) {
        constexpr float Most = 1000;  // no pattern is that long
        return exact::ToInt(Clamp(number, -Most, Most));
    };
    const auto skillOf = [this](AIPatternStateType type) {
        return _body.SkillSystem().GetBindingSkill(AIPatternStateTypeUtil::GetAnimStateType(type));
    };
    const auto numbered = [&]() -> const Skill* {
        // A 3 stands for Skill3; a number outside the skills gives null.
        const auto type = AIPatternStateType(whole(range.x) - 1 + int32_t(Skill1));
        return AIPatternStateTypeUtil::IsSkill(type) ? skillOf(type) : nullptr;
    };
    /// Past so many in all.
    const auto jump = [this](int32_t entries) {
        // The loop in ChangeToNextPattern adds one itself: 1 is simply the next entry, 0 tries
        // this one again.
        Skip(entries - 1);
        return false;
    };

    if (entry.stackConstraint && _body.Parameter().GetStackCount(ActorStackType(entry.stackConstraint->x)) < entry.stackConstraint->y)
        return false;
    if (AIPatternStateTypeUtil::IsSkill(entry.type)) {
        Skill* skill = skillOf(entry.type);
        if (!skill || (entry.cancelSkill ? !skill->IsCancelable() : !skill->CanUse() || !skill->CanUseByAi())) return false;
        const bool isForWhoeverNeedsIt = !entry.cancelSkill && entry.targetType == -1 && skill->HasHealOrShieldOp();
        if (isForWhoeverNeedsIt && !AIUtil::GetTargetOfSkill(_body, *skill)) return false;
        Wait(LongestDeed);  // before the command, which may already lead on to the next one
        if (entry.cancelSkill) _body.Exec(&CancelActionCmd::Create(_body, skill->NextAnimation(), true));
        return true;
    }
    switch (entry.type) {
        case Random:
            // An upper end below the lower one is lifted to it: 2 and 0 give Range(2, 3).
            return jump(BattleRandom::Range(whole(range.x), std::max(whole(range.x), whole(range.y)) + 1));
        case JumpIfSkillNotReady: {
            const Skill* skill = numbered();
            // A skill that isn't there counts as not ready and jumps; in the next case it doesn't.
            return skill && skill->CanUse() ? false : jump(whole(range.y));
        }
        case JumpIfSkillGrad1StepNotReady: {
            const Skill* skill = numbered();
            return skill && (!skill->CanUse() || skill->IsGradatingCombo()) ? jump(whole(range.y)) : false;
        }
        case JumpIfTargetDistOver:
            // Without a target neither distance case jumps. A distance equal to the limit counts
            // as over it.
            return _body.AISystem().GetTarget(true) && !IsTargetWithin(range.x) ? jump(whole(range.y)) : false;
        case JumpIfTargetDistIn:
            return IsTargetWithin(range.x) ? jump(whole(range.y)) : false;
        case JumpIfNoTarget:
            return _body.AISystem().GetTarget(true) ? false : jump(whole(range.x));
        case DefaultAttack:
            Wait(LongestDeed);
            return true;
        default:
            Wait(BattleRandom::Range(range.x, range.y));
            return true;
    }
}

}  // namespace game
