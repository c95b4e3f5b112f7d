#pragma once

#include "core/Game.h"
#include "engine/base/List.h"

namespace game {

struct ActorSchema;
struct ItemSchema;
struct StageData;

/// Under what circumstances a hero's strength is asked for.
struct ActorPowerParam {
    int32_t equipPresetIdx = 0;
    int32_t equipPresetApplyFlag = 15;  // groups of items that preset 0 lends where the preset has none
    List<int32_t> extraBuffOps;
    float additionalHpRate = 0;
};

/// How strong heroes are follows from the formulas of battles, which set `current`. Until they do, everybody has 0.
class ActorPower {
public:
    virtual ~ActorPower() = default;
    virtual int32_t CalcActorBattlePower(const ActorSchema&, const ActorPowerParam&) const { return 0; }
    virtual int32_t CalcMaxHp(const ActorSchema&, const ActorPowerParam&) const { return 0; }
    /// What the hero would gain by wearing the item.
    virtual int32_t SimulateItemBattlePower(const ItemSchema&, const ActorSchema&, int32_t /*presetIdx*/,
                                            int32_t /*equipPresetApplyFlag*/) const {
        return 0;
    }

    static const ActorPower* current;
};

}  // namespace game
