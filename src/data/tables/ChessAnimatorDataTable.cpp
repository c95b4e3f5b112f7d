/*
 * Answers what a model's duel animations do in a given state, and when. Every question about a
 * state starts at GetData, which finds the row; the hit questions then search that row's events by
 * kind. A state without a row gives a plain number instead of a failure, so only GetData and
 * GetEvent can hand out null.
 */
#include "data/tables/ChessAnimatorDataTable.h"

#include <algorithm>

#include "data/Rows.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(ChessAnimatorEventType, PlayFx, PlaySound, Hit, FakeHit)
RECORD_ENUM(ChessFxLocationType, Self, GroundOfTarget, CenterOfTarget, HeadOfTarget, GroundOfTargetList)
RECORD_ENUM(ChessFxAttachType, Child, World)
RECORD_ENUM(ChessFxRotateType, None, UseLocal, LookTarget)
RECORD(ChessFxData, prefabPath, duration, excludeSelf, emitLocation, attach, rotate, emitBoneName, localRotation, applyLocalScale,
       localScale, applyLocalOffset, localOffset, destLocation, destOffset, movement, moveDelay, moveDuration, parabolaHeight,
       removeWhenMoveComplete, additionalFxPrefabPath, additionalFxDuration, applyAdditionalFxOffset, additionalFxOffset,
       applyAdditionalFxScale, additionalFxScale, applyAdditionalFxRotation, additionalFxRotation)
RECORD(ChessSoundData, clipPath)
RECORD(ChessHitData, shakeCamera)
RECORD(ChessAnimatorEventData, enabled, type, time, fxData, soundData, hitData)
RECORD(ChessAnimatorData, stateType, animationSpeed, actionLength, events)
RECORD(ChessAnimatorDataTable, datas)

float ChessFxData::AdjustedDuration() const { return movement == Ease::None ? duration : std::max(duration, moveDelay + moveDuration); }

// Kind and place alone decide here, and GetEventCount counts by kind alone too, so every idx from
// 0 to below that count finds an event.
const ChessAnimatorEventData* ChessAnimatorData::GetEvent(ChessAnimatorEventType type, int32_t idx) const {
    // `idx` drops only on events of the wanted kind, because && stops at the first false part.
    // With Hit, PlayFx, Hit and idx 1, the first Hit lowers it to 0, PlayFx leaves it alone, and
    // the second Hit is returned.
    for (const ChessAnimatorEventData& event : events)
        if (event.type == type && idx-- == 0) return &event;
    return nullptr;
}
int32_t ChessAnimatorData::GetEventCount(ChessAnimatorEventType type) const {
    return int32_t(std::count_if(events.begin(), events.end(), [type](const ChessAnimatorEventData& event) { return event.type == type; }));
}

using Table = ChessAnimatorDataTable;
const ChessAnimatorData* Table::GetData(ChessAnimatorState state) const { return FindRow(datas, &ChessAnimatorData::stateType, state); }
int32_t Table::GetHitCount(ChessAnimatorState state) const {
    const ChessAnimatorData* data = GetData(state);
    return data ? data->GetEventCount(ChessAnimatorEventType::Hit) : 0;
}
// A hit at time 0 looks the same as no hit; GetHitCount tells them apart.
float Table::GetHitTime(ChessAnimatorState state, int32_t idx) const {
    const ChessAnimatorData* data = GetData(state);
    const ChessAnimatorEventData* hit = data ? data->GetEvent(ChessAnimatorEventType::Hit, idx) : nullptr;
    return hit ? hit->time : 0;
}
float Table::GetActionLength(ChessAnimatorState state) const {
    const ChessAnimatorData* data = GetData(state);
    return data ? data->actionLength : 1;
}
float Table::GetAnimationSpeed(ChessAnimatorState state) const {
    const ChessAnimatorData* data = GetData(state);
    return data ? data->animationSpeed : 1;
}
// Counts events of every kind, unlike GetHitCount.
int32_t Table::GetEventCount(ChessAnimatorState state) const {
    const ChessAnimatorData* data = GetData(state);
    return data ? int32_t(data->events.size()) : 0;
}

}  // namespace game
