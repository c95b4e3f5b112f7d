#pragma once

#include <string_view>

#include "core/Game.h"
#include "engine/base/PerWorld.h"

namespace game {

struct AchievementData;
class UIQuickWays;

/// Where a deed of the lists is done: the menu's way there.
struct DeedWays {
    /// Empty: nowhere in particular, or where the company can't go yet.
    static std::string_view Of(const AchievementData& deed);
    /// Why he can't go there yet; null: he can, or there is no such place.
    static String WhyClosed(const AchievementData& deed);
    static void Go(UIQuickWays& ways, const AchievementData& deed);

    /// The deed is a fight: the party sets out for this lamp, or the next one, as soon as the field is free.
    static constexpr int32_t AnyLamp = -1;
    static inline PerWorld<int32_t> fightsAt;  // 0: it has other things on its mind
};

}  // namespace game
