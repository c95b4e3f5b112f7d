#pragma once

#include "data/GuildRecords.h"
#include "engine/object/Ref.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
}

namespace game {

/// A sign, a yard or an ornament, as the player's house has it. Some are lent for a time.
struct HouseThing {
    enum Kind : int32_t { Mark, Square, Ornament };
    Kind kind;
    int32_t type;

    bool IsOwned() const;
    int64_t ExpireTime() const;  // 0 or less: it stays
    bool HasExpired() const;
    int32_t ExtendCost() const;
    int64_t ExtendDuration() const;  // 0 or less: never needed
    String Name() const;
    String Desc() const;
    String SpriteName() const;
};

/// Tells how long such a thing is still there, anew each second.
class HouseThingCountdown {
public:
    /// Draws it at the next update, whatever the second.
    void Restart() { shown = -1; }
    /// Whatever stays is left alone.
    void Update(const HouseThing& thing, const Ref<UILabel>& label, const Ptr<UISwitcherByBool>& switcherByExpired);

private:
    int64_t shown = -1;
};

}  // namespace game
