#pragma once

#include "battle/rules/actor/AnimationState.h"
#include "data/HeroRecords.h"

namespace game {

class IActor;

struct AIPatternStateTypeUtil {
    /// With which animation an entry's skill begins; None for all others.
    static AnimationStateType GetAnimStateType(AIPatternStateType type);
    static bool IsSkill(AIPatternStateType type) { return type >= AIPatternStateType::Skill1 && type <= AIPatternStateType::Skill11; }
};

/// The order of tricks of somebody large: the list of his race, gone through again and again.
///
/// An entry lasts for a while, or is a skill, or a jump past others. The mind's rules carry it out and may say that it is over; its time is
/// up by itself. What can't be done now is passed over.
class AIPatternState {
public:
    AIPatternState(IActor& body, const RaceData& race);

    /// Time passed. True: that of the present entry is up, and the next one has begun.
    bool Update(float seconds);
    void ChangeToNextPattern();
    const RaceData_AIPatternStateData& GetCurrentPatternStateData() const { return *_current; }
    /// Counts the entries. Whoever carries one out sees by it whether it is still his.
    uint32_t Turn() const { return _turn; }

private:
    void Skip(int32_t entries);
    /// Whether this one begins now. False: it was a jump, or nothing that can be done.
    bool Settles(const RaceData_AIPatternStateData& entry);
    void Wait(float seconds);
    bool IsTargetWithin(float distance) const;

    IActor& _body;
    const List<Ptr<RaceData_AIPatternStateData>>& _entries;
    const RaceData_AIPatternStateData* _current;
    size_t _idx = 0;
    uint32_t _turn = 0;
    float _timer = 0;
    bool _isChanging = false, _isOver = false;  // a skill broken off ends its entry at once
};

}  // namespace game
