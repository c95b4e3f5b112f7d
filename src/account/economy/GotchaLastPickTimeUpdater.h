#pragma once

#include "core/Game.h"
#include "engine/base/List.h"

namespace game {

/// Draws that cost nothing: so many in each period of a plan, and one only after a while.
///
/// The account has one list for all of them, four numbers each: the draw, how often it was free in this period, and when last, in two
/// halves. Client and server keep it by these rules.
class GotchaLastPickTimeUpdater {
public:
    static bool IsFreePickableNow(const List<int32_t>& gotchas, int32_t gotchaId, int64_t curServerTick);
    /// Takes out what belongs to periods that are over. False: the list names an unknown draw, and stays.
    static bool UpdateResetFreeGotchasByTime(List<int32_t>& gotchas, int64_t curServerTick);
    /// The list after a free draw; null for an unknown draw.
    static List<int32_t> UpdateLastFreePick(const List<int32_t>& gotchas, int32_t gotchaId, int32_t pickCnt, int64_t curServerTick);
};

}  // namespace game
