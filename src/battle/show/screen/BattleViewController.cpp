/*
 * Keeps one count per flag bit, so a part stays off until as many have lowered its flag as raised
 * it.
 */
#include "battle/show/screen/BattleViewController.h"

namespace game {

void BattleViewController::Count(int32_t flags, int32_t by) {
    for (int bit = 0; bit < FlagNum; ++bit)
        if (flags & 1 << bit) (*_cntDict)[size_t(bit)] += by;
    Changed();
}
bool BattleViewController::IsOff(Flag flag) {
    for (int bit = 0; bit < FlagNum; ++bit)
        if (flag & 1 << bit && (*_cntDict)[size_t(bit)] > 0) return true;
    return false;
}

}  // namespace game
