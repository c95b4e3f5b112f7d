/*
 * Answers from the product rows and a team's records whether a product can be bought, what a
 * purchase yields, and which mails carry it. Rows are looked up again by product id in each
 * method, so a caller holds ids and times, not rows. Sale checks only read the team; the buy
 * counter is handed back through references for the caller to store. Mails pass through Deliver,
 * whose JSON message CashShopRewardMailData::Of reads back. The second half keeps the points of
 * the accumulation event: LeftBehind must be asked before Renew clears them, and CanTake before
 * Take marks a gift as given.
 */
#include "account/economy/CashShopProductSchemaUtil.h"

#include "account/economy/RewardMaker.h"
#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/RaceUtil.h"
#include "data/RowOf.h"
#include "data/Rows.h"
#include "engine/base/Log.h"
#include "engine/record/Copy.h"
#include "engine/record/Record.h"
#include "engine/record/RecordJson.h"

namespace game {

using Util = CashShopProductSchemaUtil;

RECORD(CashShopRewardMailData, productId, isDailyReward, day, isGrowReward, rewardIdx)

Ptr<CashShopRewardMailData> CashShopRewardMailData::Of(const MailSchema& mail) {
    // Mails with another title leave quietly. Only one that carries this title and can't be parsed
    // is logged.
    if (mail.title != Title) return nullptr;
    String error;
    Ptr<CashShopRewardMailData> data = FromJson<CashShopRewardMailData>(mail.msg, &error);
    if (!data) LogWarning("a delivery's message can't be read: " + error);
    return data;
}

namespace {

const CashShopProductData* Find(std::string_view productId) { return ItemRows().FindCashShopProductData(productId); }
int64_t PeriodStart(const Ptr<PlanSchema>& plan, int64_t time) { return PlanSchemaUtil::GetPeriodStart(plan, time); }
PlanTimeRangeSchema RangeAt(const Ptr<PlanSchema>& plan, int64_t time) { return PlanSchemaUtil::GetLastTimeRangeOfPlan(plan.get(), time); }

bool IsWildcard(const RewardGenData& gen) {
    return gen.type == int32_t(GameResourceType::Item) && gen.item && gen.item->itemType == ItemTypeUtil::ActorCard_Wildcard;
}
/// Cards of any hero become cards of that one. Null when he can't be chosen.
List<Ptr<RewardGenData>> Resolve(const List<Ptr<RewardGenData>>& gens, int32_t raceType) {
    // Starts as Empty, not null, so that a product without rewards stays apart from a refused
    // hero, which callers detect with IsNull. The hero is checked only once a wildcard turns up,
    // so other products accept any raceType.
    List<Ptr<RewardGenData>> resolved = Empty;
    for (const Ptr<RewardGenData>& gen : gens) {
        resolved.push_back(Clone(*gen));
        if (!IsWildcard(*gen)) continue;
        if (!Util::DoesSupportActorRaceTypeForActorCardWildCard(raceType)) return nullptr;
        resolved.back()->item->itemType = ItemTypeUtil::ToActorCardType(raceType);
    }
    return resolved;
}

// Title and message must stay as Of expects them: it compares the title and parses the JSON. The
// flags in data tell a first delivery from a daily or a grow one.
Ptr<MailSchema> Deliver(const CashShopRewardMailData& data, List<Ptr<RewardGenData>> rewards) {
    const auto mail = std::make_shared<MailSchema>();
    mail->title = CashShopRewardMailData::Title;
    mail->tag = CashShopRewardMailData::Tag;
    mail->msg = ToJson(data);
    mail->rewardGens = std::move(rewards);
    return mail;
}

}  // namespace

// ---- on sale ----

CashShopSaleState Util::GetSaleState(std::string_view productId, const TeamSchema& team, int64_t timestamp) {
    using enum CashShopSaleState;
    const CashShopProductData* data = Find(productId);
    if (!data) return NoProductData;
    // These checks come after the lookup because both helpers answer true for an unknown product,
    // which would otherwise be reported as Preparing.
    if (IsProductPreparing(productId, timestamp)) return Preparing;
    if (IsProductExpired(productId, timestamp)) return Expired;
    if (IsBlockedInGroup(productId, timestamp, team.cashShopProducts)) return BlockedInGroup;
    const Ptr<CashShopProductSchema> own = team.FindCashShopProduct(productId);
    if (!own) return Ok;

    // What still pays is told before the count is looked at. A grow product with a non-null
    // growRewarded never reaches the count: with steps 1, 2 and 3 and growRewarded {1, 2} it is
    // NotEndGrowReward, and with all three it is AlreadyBoughtGrowReward.
    if (data->hasDailyReward && timestamp < own->dailyRewardEndTime) return NotEndDailyReward;
    if (data->hasGrowReward && !own->growRewarded.IsNull()) {
        for (const Ptr<CashShopGrowRewardData>& step : data->growRewards)
            if (!own->growRewarded.Contains(step->idx)) return NotEndGrowReward;
        return AlreadyBoughtGrowReward;
    }
    // Copies, because CheckBuyCnt writes the running period's values through its references and a
    // mere question must not change the team.
    int64_t resetTime = own->lastBuyCntResetTime;
    int32_t count = own->buyCnt;
    return CheckBuyCnt(productId, timestamp, own->lastBuyTime, resetTime, count) ? Ok : NotEnoughBuyCnt;
}

bool Util::IsProductPreparing(std::string_view productId, int64_t timestamp) {
    const CashShopProductData* data = Find(productId);
    // A begin of 0 means no lower bound. IsProductExpired treats an end of 0 likewise, and the end
    // itself is already too late.
    return !data || (data->beginTime > 0 && timestamp < data->beginTime);
}
bool Util::IsProductExpired(std::string_view productId, int64_t timestamp) {
    const CashShopProductData* data = Find(productId);
    return !data || (data->endTime > 0 && timestamp >= data->endTime);
}
bool Util::HasDailyReward(std::string_view productId) {
    const CashShopProductData* data = Find(productId);
    return data && data->hasDailyReward;
}
bool Util::HasGrowReward(std::string_view productId) {
    const CashShopProductData* data = Find(productId);
    return data && data->hasGrowReward;
}

// Works on local copies and writes them back only on success, so a refusal leaves both references
// as they were. With maxBuyCnt 3, buyCnt 3 and a reset time of 100, a period that began at 200
// gives reset time 200 and count 0, and the purchase is allowed; had it begun at 100, the answer
// would be false. A maxBuyCnt of 0 or less means no limit, and then neither value is touched. The
// purchase itself isn't added here.
bool Util::CheckBuyCnt(std::string_view productId, int64_t timestamp, int64_t lastBuyTime, int64_t& lastBuyCntResetTime, int32_t& buyCnt) {
    const CashShopProductData* data = Find(productId);
    if (!data || data->maxBuyCnt <= 0) return data != nullptr;
    int32_t bought = lastBuyTime < data->beginTime ? 0 : buyCnt;  // an earlier sale doesn't count
    int64_t since = lastBuyCntResetTime;
    if (data->buyCntResetPlan)
        if (const int64_t start = PeriodStart(data->buyCntResetPlan, timestamp); since < start) {
            since = start;
            bought = 0;
        }
    if (bought >= data->maxBuyCnt) return false;
    lastBuyCntResetTime = since;
    buyCnt = bought;
    return true;
}

bool Util::IsBlockedInGroup(std::string_view productId, int64_t timestamp, const List<Ptr<CashShopProductSchema>>& products) {
    const CashShopProductData* data = Find(productId);
    if (!data || data->groupId == 0) return false;
    for (const Ptr<CashShopProductSchema>& own : products) {
        const CashShopProductData* other = own ? Find(own->productId) : nullptr;
        // The product itself is skipped: its own limits are judged in GetSaleState, not as a
        // conflict within the group.
        if (!other || other->productId == productId || other->groupId != data->groupId) continue;
        if (other->hasDailyReward && own->dailyRewardEndTime > timestamp) return true;
        if (other->maxBuyCnt <= 0) continue;
        int64_t resetTime = own->lastBuyCntResetTime;
        int32_t count = own->buyCnt;
        // The result is ignored on purpose; only count matters. If the limit is reached in the
        // running period, the call fails and count keeps its old value, say 1, which blocks. If a
        // new period or sale has begun, count becomes 0 and the old purchase no longer blocks.
        CheckBuyCnt(own->productId, timestamp, own->lastBuyTime, resetTime, count);
        if (count > 0) return true;
    }
    return false;
}

bool Util::HasFirstBuyBonus(std::string_view productId, int64_t timestamp, int64_t lastFirstBuyTime) {
    const CashShopProductData* data = Find(productId);
    // The bonus comes back with each period of the reset plan: a first buy at 150 counts as used
    // while the period began at 100, and no longer once one begins at 200.
    return data && data->firstBuyBonusRate >= 1 && lastFirstBuyTime < PeriodStart(ItemRows().cashShopFirstBuyResetPlan, timestamp);
}
int64_t Util::GetMileageBonusTime(std::string_view productId, int64_t timestamp) {
    const CashShopProductData* data = Find(productId);
    if (!data || data->accumEventPoint <= 0) return 0;
    const PlanTimeRangeSchema range = RangeAt(ItemRows().cashShopMileageEventPlan, timestamp);
    return range.start <= timestamp && timestamp < range.end ? range.end - timestamp : 0;
}

int64_t Util::GetNextChange(int64_t timestamp) {
    const Ptr<PlanSchema>&extra = ItemRows().cashShopMileageEventPlan, &first = ItemRows().cashShopFirstBuyResetPlan;
    int64_t next = TimeUtil::Never;
    // Times that are not after timestamp are dropped, which also removes unset bounds of 0. At 50,
    // a product that runs from 40 to 90 offers only 90. If nothing lies ahead, the result stays
    // Never.
    const auto look = [&](int64_t time) {
        if (time > timestamp) next = std::min(next, time);
    };
    for (const auto& product : ItemRows().cashShopProductDatas) {
        look(product->beginTime);
        look(product->endTime);
    }
    look(RangeAt(extra, timestamp).end);
    for (const auto& plan : {extra, first}) look(PlanSchemaUtil::GetNextTimeRangeOfPlan(plan.get(), timestamp).start);
    return next;
}

// ---- rewards ----

List<Ptr<RewardGenData>> Util::BuildRewardGenDatasThatIsAppliedCashShopEvent(std::string_view productId,
                                                                             const List<Ptr<RewardGenData>>& sources, int64_t timestamp,
                                                                             int64_t lastFirstBuyTime) {
    const CashShopProductData* data = Find(productId);
    if (!data || sources.IsNull()) return nullptr;
    const PlanTimeRangeSchema event = RangeAt(ItemRows().cashShopMileageEventPlan, timestamp);
    const bool isFirst = HasFirstBuyBonus(productId, timestamp, lastFirstBuyTime);
    // Rates are percentages and are added before they are applied, not compounded. With a default
    // of 10 and a first-buy bonus of 100, 250 crystals gain 250 * 110 / 100 = 275 and become 525.
    const int64_t amberRate = data->defaultBonusRate + (isFirst ? data->firstBuyBonusRate : 0);
    const int64_t mileageRate = event.start <= timestamp && timestamp < event.end ? ItemRows().cashShopMileageEventBonusRate : 0;
    // The 64-bit rate makes the product 64-bit too, so large amounts don't overflow before
    // Saturated narrows them. The division drops fractions: 10 percent of 33 is 3.
    const auto share = [](int32_t amount, int64_t rate) { return Saturated(amount * rate / 100); };

    List<Ptr<RewardGenData>> rewards = Empty;
    for (const Ptr<RewardGenData>& source : sources) {
        const Ptr<RewardGenData> reward = Clone(*source);
        rewards.push_back(reward);
        if (!source->point) continue;
        if (source->type == int32_t(GameResourceType::Crystal) && amberRate > 0) {
            reward->point->min = Saturated(int64_t(reward->point->min) + share(reward->point->min, amberRate));
            reward->point->max = Saturated(int64_t(reward->point->max) + share(reward->point->max, amberRate));
            if (isFirst) reward->tag = int32_t(GameResourceTag::EventBonusApplied);
        }
        if (source->type == int32_t(GameResourceType::Mileage) && mileageRate > 0) {
            // Mileage isn't raised in place as crystals are. The extra is an entry of its own with
            // its own tag, so 30 at a rate of 50 gives entries of 30 and 15.
            const Ptr<RewardGenData> bonus = Clone(*source);
            bonus->point->min = share(source->point->min, mileageRate);
            bonus->point->max = share(source->point->max, mileageRate);
            bonus->tag = int32_t(GameResourceTag::EventBonusApplied);
            rewards.push_back(bonus);
        }
    }
    return rewards;
}

Util::DailyRewardTimes Util::CalcDailyRewardTimes(std::string_view productId, int64_t timestamp) {
    const CashShopProductData* data = Find(productId);
    if (!data) return {};
    // Days run from the start of the plan's current period, not from timestamp. With a duration of
    // 30, any time within one period yields the same end, 30 days after that start, and the start
    // itself becomes lastDailyRewardTime.
    const int64_t start = PeriodStart(data->dailyRewardPlan, timestamp);
    return {start + data->dailyRewardDuration * PlanSchemaUtil::OneDay, start};
}
const CashShopGrowRewardData* Util::GetGrowRewardData(std::string_view productId, int32_t rewardIdx) {
    const CashShopProductData* data = Find(productId);
    return data ? RowAt(data->growRewards, rewardIdx) : nullptr;
}
List<Ptr<RewardGenData>> Util::GetGrowRewardGens(std::string_view productId, int32_t rewardIdx) {
    const CashShopGrowRewardData* step = GetGrowRewardData(productId, rewardIdx);
    return step ? step->rewardGens : nullptr;
}

int32_t Util::GetActorCardWildCardCount(std::string_view productId) {
    // The first wildcard entry decides; later ones are not added to the count.
    if (const CashShopProductData* data = Find(productId))
        for (const Ptr<RewardGenData>& gen : data->rewardGens)
            if (IsWildcard(*gen)) return gen->item->numMax;
    return 0;
}
bool Util::DoesSupportActorRaceTypeForActorCardWildCard(int32_t raceType) {
    const RaceData* race = RowOf::Race(raceType);
    return race && race->IsHero() && !race->HasTag(int32_t(RaceTag::Dummy)) &&
           (race->contentsFilter & int32_t(RaceContentsFilter::NoCollection)) == 0;
}

Ptr<MailSchema> Util::MakeRewardsMail(std::string_view productId, int32_t actorCardRaceType) {
    const CashShopProductData* data = Find(productId);
    List<Ptr<RewardGenData>> rewards = data ? Resolve(data->rewardGens, actorCardRaceType) : nullptr;
    if (rewards.IsNull()) return nullptr;
    CashShopRewardMailData message;
    message.productId = String(productId);
    const Ptr<MailSchema> mail = Deliver(message, std::move(rewards));
    for (const Ptr<MailSubRewardData>& source : data->subRewards) {
        const Ptr<MailSubRewardData> sub = Clone(*source);
        sub->rewardGens = Resolve(source->rewardGens, actorCardRaceType);
        // A refused hero in any sub-reward discards the whole mail, so a purchase is never
        // delivered in part.
        if (sub->rewardGens.IsNull()) return nullptr;
        mail->subRewards.push_back(sub);
    }
    return mail;
}
Ptr<MailSchema> Util::MakeDailyRewardsMail(std::string_view productId, int32_t day, int64_t timestamp) {
    const CashShopProductData* data = Find(productId);
    if (!data) return nullptr;
    CashShopRewardMailData message;
    message.productId = String(productId);
    message.isDailyReward = true;
    message.day = day;
    const Ptr<MailSchema> mail = Deliver(message, data->dailyRewardGens);
    const int32_t days = ItemRows().cashShopDailyRewardMailDuration;
    // With a duration below 1 the expiry keeps the default of a new mail.
    if (days >= 1) mail->expire = timestamp + days * PlanSchemaUtil::OneDay;
    return mail;
}
Ptr<MailSchema> Util::MakeGrowRewardsMail(std::string_view productId, int32_t rewardIdx) {
    const CashShopGrowRewardData* reward = GetGrowRewardData(productId, rewardIdx);
    if (!reward) return nullptr;
    CashShopRewardMailData message;
    message.productId = String(productId);
    message.isGrowReward = true;
    message.rewardIdx = rewardIdx;
    return Deliver(message, reward->rewardGens);
}
bool Util::IsPlainMoney(const MailSchema& mail) {
    const auto isMoney = [](const Ptr<RewardGenData>& reward) {
        const auto type = GameResourceType(reward ? reward->type : 0);
        return type == GameResourceType::Crystal || type == GameResourceType::CostumeCoin || type == GameResourceType::Mileage;
    };
    // An empty reward list has to be excluded by hand, since all_of is true for an empty range.
    return mail.subRewards.empty() && !mail.rewardGens.empty() && std::ranges::all_of(mail.rewardGens, isMoney);
}
bool Util::GoesIntoPurse(std::string_view productId) {
    // Which hero is passed makes no difference to the answer. A wildcard either resolves to a
    // card, which is an item and not money, or yields no mail, and both end in false.
    constexpr int32_t Anybody = 1;
    const CashShopProductData* data = Find(productId);
    const Ptr<MailSchema> first = data && !data->hasDailyReward ? MakeRewardsMail(productId, Anybody) : nullptr;
    return first && IsPlainMoney(*first) && std::ranges::all_of(data->growRewards, [productId](const auto& step) {
        // The mail is dereferenced at once, so GetGrowRewardData has to find each step by its own
        // idx.
        return IsPlainMoney(*MakeGrowRewardsMail(productId, step->idx));
    });
}

// ---- points that add up ----

using Accum = CashShopAccumEventSchemaUtil;
static const CashShopAccumEventData* Event() { return ItemRows().cashShopAccumEvent.get(); }
static bool IsRunning(const CashShopAccumEventData& event, int64_t tick) {
    const PlanTimeRangeSchema range = RangeAt(event.eventResetPlan, tick);
    return range.start <= tick && tick < range.end;
}

/// Points have no date of their own, but they come by purchases alone.
static bool AreOfNow(const CashShopAccumEventData& event, const TeamSchema& team, int64_t timestamp) {
    const int64_t start = PeriodStart(event.eventResetPlan, timestamp);
    // A purchase of any product at or after the period's start marks the points as current, even
    // one that earned none.
    return std::ranges::any_of(team.cashShopProducts, [start](const auto& product) { return product && product->lastBuyTime >= start; });
}
static bool Waits(const CashShopAccumEventSchema& schema, int32_t accumPoint) {
    return accumPoint <= schema.accumPoint && !schema.rewarded.Contains(accumPoint);
}

// Has to run before the new purchase is recorded. Afterwards its lastBuyTime would lie in the
// running period, AreOfNow would be true, and the old points would live on. The record is
// overwritten in place, which clears points and taken gifts together; a team without a record gets
// none here.
void Accum::Renew(TeamSchema& team, int64_t timestamp) {
    const CashShopAccumEventData* event = Event();
    const Ptr<CashShopAccumEventSchema>& own = team.cashShopAccumEvent;
    if (!event || !own || (own->type == event->eventType && AreOfNow(*event, team, timestamp))) return;
    *own = {.teamId = team._id, .type = event->eventType};
}
List<Ptr<RewardGenData>> Accum::LeftBehind(const TeamSchema& team, int64_t timestamp) {
    const CashShopAccumEventData* event = Event();
    const Ptr<CashShopAccumEventSchema>& own = team.cashShopAccumEvent;
    List<Ptr<RewardGenData>> left = Empty;
    // Points of another event type yield nothing, as the current units don't describe them.
    // Otherwise, with 120 old points, units at 50, 100 and 200, and 50 already taken, the rewards
    // of 100 alone are returned.
    if (!event || !own || own->type != event->eventType || AreOfNow(*event, team, timestamp)) return left;
    for (const auto& unit : event->rewardUnits)
        if (Waits(*own, unit->accumPoint)) left.insert(left.end(), unit->rewardGens.begin(), unit->rewardGens.end());
    return left;
}
bool Accum::ApplyCashShopAccumEvent(std::string_view productId, int64_t timestamp, int32_t& accumPoint) {
    const CashShopAccumEventData* event = Event();
    const CashShopProductData* data = Find(productId);
    const CashShopAccumEventRewardUnitData* last = event ? RowNear(event->rewardUnits, INT32_MAX) : nullptr;
    if (!last || !data || data->accumEventPoint <= 0 || !IsRunning(*event, timestamp) || accumPoint >= last->accumPoint) return false;
    // The last unit caps the points: 95 plus 10 with a last unit at 100 gives 100. A team already
    // there gets false from the check above. The sum is 64-bit so that it can't overflow before it
    // is capped.
    accumPoint = int32_t(std::min<int64_t>(int64_t(accumPoint) + data->accumEventPoint, last->accumPoint));
    return true;
}
List<Ptr<GameResourceData>> Accum::MakeRewards(int32_t accumPoint, int32_t randSeed) {
    const CashShopAccumEventData* event = Event();
    const auto* unit = event ? FindRow(event->rewardUnits, &CashShopAccumEventRewardUnitData::accumPoint, accumPoint) : nullptr;
    if (!unit || unit->rewardGens.IsNull()) return nullptr;
    // A fresh generator per call ties the draw to randSeed and not to what was drawn before.
    MersenneTwister random(randSeed);
    return RewardMaker::MakeGameResourcesFromAllRewardGenDatas(unit->rewardGens, {}, random);
}
bool Accum::HasRewardsToGet(const CashShopAccumEventSchema& schema, int64_t now) {
    const CashShopAccumEventData* event = Event();
    return event &&
           std::ranges::any_of(event->rewardUnits, [&](const auto& unit) { return unit && CanTake(schema, unit->accumPoint, now); });
}
// Takes the schema as current: its event type and period are not compared here but settled by
// Renew.
bool Accum::CanTake(const CashShopAccumEventSchema& schema, int32_t accumPoint, int64_t now) {
    const CashShopAccumEventData* event = Event();
    return event && IsRunning(*event, now) && FindRow(event->rewardUnits, &CashShopAccumEventRewardUnitData::accumPoint, accumPoint) &&
           Waits(schema, accumPoint);
}
// Checks nothing, so CanTake has to come first. A second call for the same points would add a
// duplicate, and IsCompleteAllUnit, which compares only the number of entries, would count it. The
// Deal names just the cause; the gift's resources are not in it.
Deal Accum::Take(CashShopAccumEventSchema& schema, int32_t accumPoint) {
    schema.rewarded.push_back(accumPoint);
    return {AnalyticsActionType::GetCashShopAccumEventReward};
}
bool Accum::IsCompleteAllUnit(const CashShopAccumEventSchema& schema) {
    const CashShopAccumEventData* event = Event();
    return event && schema.rewarded.size() >= event->rewardUnits.size();
}

}  // namespace game
