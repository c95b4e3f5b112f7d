/*
 * Tells from the account's list whether a free draw is due, and builds the new list after one.
 * IsFreePickableNow only reads; UpdateLastFreePick works on a copy, drops finished periods through
 * UpdateResetFreeGotchasByTime and then writes count and time. The period comes from the draw's
 * plan, the wait between two draws from its interval.
 */
#include "account/economy/GotchaLastPickTimeUpdater.h"

#include "account/economy/GotchaDataUtil.h"
#include "data/Global.h"
#include "data/GotchaRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"

namespace game {
namespace {

constexpr int32_t Unlimited = INT32_MAX;
constexpr size_t Width = 4;

/// Where a draw's numbers begin; the list's end when it has none.
size_t PlaceOf(const List<int32_t>& gotchas, int32_t gotchaId) {
    for (size_t at = 0; at + Width <= gotchas.size(); at += Width)
        if (gotchas[at] == GotchaDataUtil::GetHashCodeFromGotchaId(gotchaId)) return at;
    return gotchas.size();
}
int64_t TimeAt(const List<int32_t>& gotchas, size_t at) { return Global::MakeLong(gotchas[at + 2], gotchas[at + 3]); }

bool IsOfThisPeriod(const GotchaData& gotcha, int64_t time, int64_t now) {
    const Ptr<PlanSchema>& plan = gotcha.freePickCntResetPlan;
    // Without a plan there is a single period that doesn't end, so counts are not reset.
    return !plan || PlanSchemaUtil::GetPeriodStart(plan, time) == PlanSchemaUtil::GetPeriodStart(plan, now);
}

}  // namespace

bool GotchaLastPickTimeUpdater::IsFreePickableNow(const List<int32_t>& gotchas, int32_t gotchaId, int64_t now) {
    const GotchaData* gotcha = RowOf::Gotcha(gotchaId);
    if (!gotcha || gotcha->freePickNum == 0) return false;
    const size_t at = PlaceOf(gotchas, gotchaId);
    // A first draw, or the first in a new period, is free at once; neither count nor interval is
    // looked at.
    if (at == gotchas.size() || !IsOfThisPeriod(*gotcha, TimeAt(gotchas, at), now)) return true;
    if (gotcha->freePickNum != Unlimited && gotchas[at + 1] >= gotcha->freePickNum) return false;
    // Last drawn at 1000 with an interval of 300, it is free again from 1300 on.
    return now >= TimeAt(gotchas, at) + gotcha->freePickInterval;
}

bool GotchaLastPickTimeUpdater::UpdateResetFreeGotchasByTime(List<int32_t>& gotchas, int64_t now) {
    // Survivors are gathered aside, so the early returns leave the list as it was.
    List<int32_t> kept = Empty;
    for (size_t at = 0; at + Width <= gotchas.size(); at += Width) {
        const GotchaData* gotcha = RowOf::Gotcha(gotchas[at]);
        if (!gotcha) return false;
        if (gotcha->freePickNum == 0) return true;  // nothing is taken out then, as servers do
        if (gotcha->freePickNum == Unlimited || IsOfThisPeriod(*gotcha, TimeAt(gotchas, at), now))
            kept.insert(kept.end(), gotchas.begin() + ptrdiff_t(at), gotchas.begin() + ptrdiff_t(at + Width));
    }
    gotchas = std::move(kept);
    return true;
}

List<int32_t> GotchaLastPickTimeUpdater::UpdateLastFreePick(const List<int32_t>& gotchas, int32_t gotchaId, int32_t pickCnt, int64_t now) {
    const GotchaData* gotcha = RowOf::Gotcha(gotchaId);
    if (!gotcha) return nullptr;
    List<int32_t> updated(gotchas.begin(), gotchas.end());
    if (gotcha->freePickNum == 0) return updated;
    UpdateResetFreeGotchasByTime(updated, now);  // an event that is long over mustn't cost the other draws their records

    const bool isCounted = gotcha->freePickNum != Unlimited;
    // Must come after the reset, which moves the remaining records forward.
    const size_t at = PlaceOf(updated, gotchaId);
    if (at == updated.size()) {
        // The two zeros only make room for the time written below.
        for (const int32_t value : {GotchaDataUtil::GetHashCodeFromGotchaId(gotchaId), isCounted ? pickCnt : 0, 0, 0})
            updated.push_back(value);
    } else {
        // Too early: the pick is not recorded, though finished periods may already be gone from
        // the returned list.
        if (now < TimeAt(updated, at) + gotcha->freePickInterval) return updated;
        updated[at + 1] = isCounted ? updated[at + 1] + pickCnt : 0;
    }
    updated[at + 2] = Global::GetHighInt(now);
    updated[at + 3] = Global::GetLowInt(now);
    return updated;
}

}  // namespace game
