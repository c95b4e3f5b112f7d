#pragma once

#include "data/ChessRecords.h"
#include "engine/base/Math.h"
#include "engine/object/Ease.h"

namespace game {

enum class ChessAnimatorEventType : int32_t { PlayFx, PlaySound, Hit, FakeHit };
const EnumType* EnumNames(const ChessAnimatorEventType*);
enum class ChessFxLocationType : int32_t { Self, GroundOfTarget, CenterOfTarget, HeadOfTarget, GroundOfTargetList };
const EnumType* EnumNames(const ChessFxLocationType*);
enum class ChessFxAttachType : int32_t { Child, World };
const EnumType* EnumNames(const ChessFxAttachType*);
enum class ChessFxRotateType : int32_t { None, UseLocal, LookTarget };
const EnumType* EnumNames(const ChessFxRotateType*);

struct ChessFxData {
    String prefabPath;
    float duration = 0.3f;  // seconds, as are the others
    bool excludeSelf = false;
    ChessFxLocationType emitLocation = ChessFxLocationType::Self;
    ChessFxAttachType attach = ChessFxAttachType::Child;
    ChessFxRotateType rotate = ChessFxRotateType::None;
    String emitBoneName;
    Vec3 localRotation;
    bool applyLocalScale = false;
    Vec3 localScale{1, 1, 1};
    bool applyLocalOffset = false;
    Vec3 localOffset;
    ChessFxLocationType destLocation = ChessFxLocationType::Self;
    Vec3 destOffset;
    Ease movement = Ease::None;  // None: it stays where it begins
    float moveDelay = 0, moveDuration = 0;
    float parabolaHeight = 0;
    bool removeWhenMoveComplete = false;
    String additionalFxPrefabPath;
    float additionalFxDuration = 0.3f;
    bool applyAdditionalFxOffset = false;
    Vec3 additionalFxOffset;
    bool applyAdditionalFxScale = false;
    Vec3 additionalFxScale{1, 1, 1};
    bool applyAdditionalFxRotation = false;
    Vec3 additionalFxRotation;

    /// Until it has arrived.
    float AdjustedDuration() const;
    static const RecordType Type;
};
struct ChessSoundData {
    String clipPath;
    static const RecordType Type;
};
struct ChessHitData {
    bool shakeCamera = false;
    static const RecordType Type;
};

struct ChessAnimatorEventData {
    bool enabled = false;
    ChessAnimatorEventType type = ChessAnimatorEventType::PlayFx;
    float time = 0;  // from the start of the state
    ChessFxData fxData;
    ChessSoundData soundData;
    ChessHitData hitData;
    float Duration() const { return type == ChessAnimatorEventType::PlayFx ? fxData.AdjustedDuration() : 0.1f; }
    static const RecordType Type;
};
struct ChessAnimatorData {
    ChessAnimatorState stateType = ChessAnimatorState::Stay1;
    float animationSpeed = 1;
    float actionLength = 0;
    List<ChessAnimatorEventData> events = Empty;
    /// The one at that place among its kind; null when there are fewer.
    const ChessAnimatorEventData* GetEvent(ChessAnimatorEventType type, int32_t idx) const;
    int32_t GetEventCount(ChessAnimatorEventType type) const;
    static const RecordType Type;
};

/// What happens when during the animations of one model in a duel. Each model has a table of its own.
struct ChessAnimatorDataTable {
    List<ChessAnimatorData> datas = Empty;

    const ChessAnimatorData* GetData(ChessAnimatorState state) const;
    int32_t GetHitCount(ChessAnimatorState state) const;
    float GetHitTime(ChessAnimatorState state, int32_t idx) const;  // 0: there is none
    float GetActionLength(ChessAnimatorState state) const;          // 1 for a state without data, as is the next
    float GetAnimationSpeed(ChessAnimatorState state) const;
    int32_t GetEventCount(ChessAnimatorState state) const;
    static const RecordType Type;
};

}  // namespace game
