/*
 * Packs an ability type and a signed amount in tenths into one int32_t and reads the amount back.
 */
#include "data/ExtraBuffOpUtil.h"

#include "engine/base/Math.h"

namespace game {

// Sign and magnitude, not two's complement: type 3 with -1.5 gives 0x0380000F. What doesn't fit
// gives 0.
int32_t ExtraBuffOpUtil::MakeOpVal(int32_t abilityType, float abilityAmount) {
    const int32_t tenths = exact::ToInt(abilityAmount * 10);
    if (tenths < -8388607 || tenths > 8388607 || abilityType < 0 || abilityType > 127) return 0;
    return abilityType << 24 | (abilityAmount >= 0 ? tenths : -tenths | 0x800000);
}
float ExtraBuffOpUtil::GetAbilityAmount(int32_t opVal) {
    const int32_t tenths = opVal & 0x7FFFFF;
    return float(opVal & 0x800000 ? -tenths : tenths) * 0.1f;
}

}  // namespace game
