/*
 * Finds balance rows by key and settles the small rules that depend on them: daily reward claims,
 * inn dialog grades and rank bands. Plain lookups scan a list and return a pointer into it, or
 * null when no row fits, so the container must outlive the result. Claiming a daily reward changes
 * the counter and time passed in by the caller, while the container itself keeps no player state.
 * The rank search is shared by other rules that hand out rewards by place.
 */
#include <stdexcept>

#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "core/PlanSchemaUtil.h"
#include "data/AchievementRecords.h"
#include "data/EventRecords.h"
#include "data/HeroRecords.h"
#include "data/InnRecords.h"
#include "data/MinigameRecords.h"
#include "data/MiscRecords.h"
#include "data/RewardRecords.h"
#include "data/Rows.h"
#include "data/ShopRecords.h"
#include "engine/record/Type.h"

// Containers that mostly hold their rows and find one by its key.

namespace game {

// None means that no feature is required, so it's open without a row. A feature without a row is
// closed in both modes.
bool FeatureBalanceData::IsOpend(FeatureType type, bool isStable) const {
    if (type == FeatureType::None) return true;
    const FeatureData* row = FindRow(opened, &FeatureData::type, type);
    return row && (isStable ? row->stable : row->development);
}

const UnlockData* UnlockBalanceData::FindUnlockData(int32_t id) const { return FindRow(unlockDatas, &UnlockData::id, id); }
const SeasonPassData* SeasonPassBalanceData::FindSeasonPassData(int32_t type) const {
    return FindRow(seasonPassDatas, &SeasonPassData::type, type);
}
const PushNotificationData* NotificationBalanceData::FindPushData(int32_t type) const {
    return FindRow(pushNotificationDatas, &PushNotificationData::type, type);
}
const ActorFoodData* FoodBalanceData::FindActorFoodData(int32_t race) const { return FindRow(actorFoodDatas, &ActorFoodData::race, race); }
const RozoSupportData* RozoSupportBalanceData::FindRozoSupportData(int32_t type) const {
    return FindRow(supportDatas, &RozoSupportData::supportType, type);
}
const RozoSupportAccumBonusRewardData* RozoSupportData::FindAccumBonusRewardDataByApplyCnt(int32_t applyCnt) const {
    return FindRow(accumBonusRewardDatas, &RozoSupportAccumBonusRewardData::accumCnt, applyCnt);
}
// Returns the first step strictly above the count, so steps must be in rising order. With steps at
// 5 and 10, a count of 5 gives 10 here but matches 5 in the exact lookup above; from 10 on, the
// result is null.
const RozoSupportAccumBonusRewardData* RozoSupportData::FindNextAccumBonusRewardDataByApplyCnt(int32_t applyCnt) const {
    for (const Ptr<RozoSupportAccumBonusRewardData>& step : accumBonusRewardDatas)
        if (step && step->accumCnt > applyCnt) return step.get();
    return nullptr;
}

const PromoData* PromoBalanceData::FindPromoDataById(int32_t id) const { return FindRow(promoDatas, &PromoData::id, id); }
// The list holds plain pointers to rows that promoDatas owns, so it's valid only while those rows
// live.
List<const PromoData*> PromoBalanceData::GetPromoDatasByType(int32_t promoType) const {
    List<const PromoData*> found = Empty;
    for (const Ptr<PromoData>& row : promoDatas)
        if (row && row->promoType == promoType) found.push_back(row.get());
    return found;
}

// Null can mean an unknown type or a game without data.
const MiniGameData* MiniGameBalanceData::GetMiniGameData(MiniGameType type) const {
    switch (type) {
        case MiniGameType::MobDivision:
            return mobDivision.get();
        case MiniGameType::EllaDefense:
            return ellaDefense.get();
        case MiniGameType::CookingRecipe:
            return cookingRecipe.get();
        case MiniGameType::KnifeHit:
            return knifeHit.get();
        default:
            return nullptr;
    }
}
// Has to be kept in step with the switch above: a game missing here is skipped by code that walks
// this list.
List<MiniGameType> MiniGameBalanceData::GetAllMiniGameTypes() {
    return {MiniGameType::MobDivision, MiniGameType::EllaDefense, MiniGameType::CookingRecipe, MiniGameType::KnifeHit};
}

// ---- daily rewards ----

Ptr<RewardGenData> DailyRewardBalanceData::FindReward(int32_t idx) const { return rewards.ValueAt(idx); }
void DailyRewardBalanceData::InvalidateDailyRewardCnt(int32_t& cnt) const {
    // Wraps a counter that has passed the last reward, so the series starts again.
    if (cnt >= int32_t(rewards.size())) cnt = 0;
}
// Null means the reward of the current range was already taken, and then neither argument changes.
// Otherwise both are updated, and the caller has to store them.
Ptr<RewardGenData> DailyRewardBalanceData::ProcessDailyReward(int32_t& dailyRewardCnt, int64_t& dailyRewardTime, int64_t now) const {
    const int64_t today = PlanSchemaUtil::GetLastTimeRangeOfPlan(dailyRewardPlan.get(), now).start;
    if (dailyRewardTime >= today) return nullptr;
    // The wrap must come before the lookup, because a claim may leave the counter equal to the
    // list size. With 7 rewards and a counter of 7, it becomes 0, reward 0 is given and the
    // counter ends at 1.
    InvalidateDailyRewardCnt(dailyRewardCnt);
    // Stores the start of the range and not the moment of the claim, so a second claim in the same
    // range fails the test above.
    dailyRewardTime = today;
    return FindReward(dailyRewardCnt++);
}

const SpecialDailyRewardData* SpecialDailyRewardBalanceData::FindSpecialDailyRewardData(int32_t type) const {
    return FindRow(specialDailyRewardDatas, &SpecialDailyRewardData::type, type);
}
const SpecialGrowRewardData* SpecialDailyRewardBalanceData::FindSpecialGrowRewardData(int32_t type) const {
    return FindRow(specialGrowRewardDatas, &SpecialGrowRewardData::type, type);
}

const JumpingEventData* JumpingEventBalanceData::FindJumpingEventData(int32_t type) const {
    return FindRow(jumpingEventDatas, &JumpingEventData::type, type);
}
// Types must be unique, since the lookup returns just one row. A duplicate throws before the list
// changes.
void JumpingEventBalanceData::AddJumpingEventData(Ptr<JumpingEventData> data) {
    if (FindJumpingEventData(data->type)) {
        // The null pointer only selects the overload for this enum. A type without a name is
        // reported by its number.
        const char* name = EnumNames(static_cast<const JumpingEventType*>(nullptr))->NameOf(data->type);
        throw std::runtime_error((name ? name : std::to_string(data->type)) + " 타입의 점핑 이벤트가 이미 추가됨");
    }
    jumpingEventDatas.push_back(std::move(data));
}

// ---- the inn ----

const InnRelationData* InnBalanceData::FindRelationData(int32_t race) const { return FindRow(relationDatas, &InnRelationData::race, race); }

int32_t InnBalanceData::GetDialogGrade(int32_t race, int32_t closeness, MersenneTwister& random) const {
    // Drawn before the lookups, so each call uses up one number even when no grade is found.
    const int32_t drawn = random.Next(1, 100);
    const InnRelationData* relation = FindRelationData(race);
    const int32_t target = relation ? relation->targetCloseness : 0;
    const float percent = target > 0 ? float(closeness) / float(target) * 100 : 0;
    size_t band = 0;  // also for a closeness above every cut
    while (band < closenessGradeCut.size() && float(closenessGradeCut[band]) < percent) ++band;
    if (band == closenessGradeCut.size()) band = 0;
    const InnDialogTransitionData* row = RowAt(dialogTransitionDatas, int64_t(band));
    if (!row) return 0;
    // The chance of the next grade grows with the position inside the band. With cuts 0, 40 and
    // 80, a closeness of 60 percent lies halfway from 40 to 80; at a transition rate of 50 the
    // chance is 25, so draws from 1 to 25 move up.
    const float high = float(closenessGradeCut.ValueAt(int64_t(band))), low = band >= 2 ? float(closenessGradeCut[band - 1]) : 0;
    const float chance = high > low ? (percent - low) / (high - low) * float(row->nextGradeTransitionRate) : 0;
    return float(drawn) <= chance ? row->nextDialogGrade : row->curDialogGrade;
}

int32_t InnBalanceData::GetInteractionEventOrder(int32_t rate) const {
    // Searches from the top for the highest cut reached and returns its position counted from 1.
    // With cuts 0, 40 and 80, a rate of 50 gives 2; 0 means that no cut was reached.
    for (size_t i = closenessGradeCut.size(); i > 0; --i)
        if (closenessGradeCut[i - 1] <= rate) return int32_t(i);
    return 0;
}

// ---- rewards by rank ----

bool RankRewardData::IsInRank(int32_t rank, int32_t total) const {
    if (rank == 0) return false;
    // When both bounds are set, only the absolute rank counts and the percent fields are ignored.
    // A to of -1 leaves the band open below.
    if (from != 0 && to != 0) return from <= rank && (to == -1 || rank <= to);
    // Places run from 0 for the first to 1 for the last, so the percent fields are fractions: rank
    // 3 of 5 is 0.5. A total of 1 or less counts as place 0, which avoids dividing by zero.
    const float place = total > 1 ? float(rank - 1) / float(total - 1) : 0;
    return fromPercent <= place && (toPercent == -1 || place <= toPercent);
}
// Bands include both ends, so neighbours can share a border; the earlier row then wins, which
// makes the order of rows matter.
const RankRewardData* RankRewardData::Find(const List<Ptr<RankRewardData>>& datas, int32_t rank, int32_t total) {
    for (const Ptr<RankRewardData>& row : datas)
        if (row && row->IsInRank(rank, total)) return row.get();
    return nullptr;
}

}  // namespace game
