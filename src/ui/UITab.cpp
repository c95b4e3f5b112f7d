#include "ui/UITab.h"

#include "data/tables/SoundTables.h"
#include "engine/object/MayLack.h"

namespace game {

MAY_LACK(<UITabConfig>, context)
MEMBERS(UITabInt)
MEMBERS(UITabString)
static_assert(SoundOfTabs == int32_t(UISoundType::ClickOpenTab));

// Lists number their groups below: a tab and a list never turn each other off.
int NextTabGroup() {
    static int last = 199999;
    return last = last >= 299999 ? 200000 : last + 1;
}

}  // namespace game
