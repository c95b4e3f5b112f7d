/*
 * Draws a cash shop product wherever a layout holds one, and supplies the counts behind the shop's
 * badges. What is drawn comes from two places: the product's row, which the info takes as its
 * Source, and the company's own record of it, looked up by productId whenever it is needed. A
 * refresh fills rewards, hero, season, days left and group, sets the clocks, and then answers the
 * layout's labels and switches through ValueOf and Holds. The clocks lead back into that refresh
 * when a date passes, or into one of the whole list where products share a group. The popup puts
 * one such info beside its own lines on level and bonuses, and hands the purchase to
 * BuyCashShopProductSequence.
 */
#include "screens/economy/UICashShopProductInfo.h"

#include <algorithm>

#include "account/economy/CashShopProductSchemaUtil.h"
#include "account/economy/ShopDescTool.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/CostumeManager.h"
#include "account/hero/ThingUse.h"
#include "account/item/ItemDescTool.h"
#include "account/progress/GrowthCondition.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "screens/economy/BuyCashShopProductSequence.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UINetPicture.h"

namespace game {

MEMBERS(UICashShopProductContextNotifier)
MEMBERS(UICashShopGrowStepListElem, labelCond, infoReward, listRewards)
MEMBERS(UICashShopGrowStepList)
MEMBERS(UICashShopProductInfo, texBanner, sprIcon, rewardGenList, dailyRewardGenList, growRewardList, seasonRewardList, labelSeason,
        labelGroup, labelDaily, otherRewardGenList, awkActorModelViewer, switcherHasActor, labelDDay, rootDDay, notifier, labelFormatters,
        switchers)
MAY_LACK(UICashShopProductInfo)
MEMBERS(UICashShopProductListElem)
MEMBERS(UICashShopProductList)
MEMBERS(UICashShopProductPopup, productInfoCommon, labelReqTeamLevel, labelFirstBuy, labelRemainedEventTime)
METHODS(UICashShopProductPopup, Buy)

namespace {

using Util = CashShopProductSchemaUtil;

/// How the company stands with a product. One that it has never bought has an empty record.
CashShopProductSchema RecordOf(const CashShopProductData& product) {
    const auto own = FindRecord(Team().cashShopProducts, &CashShopProductSchema::productId, product.productId);
    return own ? *own : CashShopProductSchema();
}
// How many were bought in the current period. CheckBuyCnt works on the copy that RecordOf returns,
// so whatever it changes there doesn't reach the company's saved record.
int32_t BoughtNow(const CashShopProductData& product) {
    CashShopProductSchema own = RecordOf(product);
    Util::CheckBuyCnt(product.productId.View(), Now(), own.lastBuyTime, own.lastBuyCntResetTime, own.buyCnt);
    return own.buyCnt;
}
bool HasFirstBuyBonus(const CashShopProductData& product) {
    return Util::HasFirstBuyBonus(product.productId.View(), Now(), RecordOf(product).lastFirstBuyTime);
}
// Adds up the lower end of each Crystal reward and passes over items and other points: Crystal
// 300, an item and Crystal 60 come to 360. A reward with a range from 10 to 20 counts as 10.
int32_t AmberIn(const List<Ptr<RewardGenData>>& rewards) {
    int32_t sum = 0;
    for (const auto& reward : rewards)
        if (reward && reward->type == int32_t(GameResourceType::Crystal) && reward->point) sum += reward->point->min;
    return sum;
}
// An empty key means that the row has no such text, so it is answered with nothing instead of
// being looked up.
String Words(const String& key) { return key.empty() ? String(Empty) : Localizer::LT(key); }

// Words for how often the limit starts anew. A product without a limit has none. A missing plan is
// read as None and lands in the default case, where it is told apart from a plan whose repeat type
// has no words here: the first gets the fourth text, the second stays empty.
String LimitType(const CashShopProductData& product) {
    if (product.maxBuyCnt <= 0) return Empty;
    switch (product.buyCntResetPlan ? PlanRepeatType(product.buyCntResetPlan->repeatType) : PlanRepeatType::None) {
        case PlanRepeatType::Daily:
            return Localizer::LT("code.uicashshopproductinfo.1");
        case PlanRepeatType::Weekly:
            return Localizer::LT("code.uicashshopproductinfo.2");
        case PlanRepeatType::Monthly:
            return Localizer::LT("code.uicashshopproductinfo.3");
        default:
            return product.buyCntResetPlan ? String(Empty) : Localizer::LT("code.uicashshopproductinfo.4");
    }
}

DateTime LastDay(const CashShopProductData& product) { return TimeUtil::GetServerDateTime(TimeFormatter::LastDay(product.endTime)); }

/// It doesn't go soon, but is there anew each month.
bool IsRenewed(const CashShopProductData& product) {
    // An endTime of 0 gives a negative rest, which is not "soon". With a window of 7 days, a
    // monthly product that ends in 3 days is not renewed, while one that ends in 40 days, or has
    // no end, is.
    const int64_t left = product.endTime - Now();
    const bool goesSoon = left > 0 && left <= ItemRows().cashShopDDayCountStartTime;
    return !goesSoon && product.buyCntResetPlan && product.buyCntResetPlan->repeatType == int32_t(PlanRepeatType::Monthly);
}
/// Until the product goes, or a new month of it begins; 0 or less: nothing to count.
int64_t TimeLeft(const CashShopProductData& product) {
    // A renewed product counts to the start of the next range of its plan, any other to its
    // endTime. One that is not renewed and has endTime 0 therefore comes out negative, which
    // callers take as nothing to count.
    const int64_t end =
        IsRenewed(product) ? PlanSchemaUtil::GetNextTimeRangeOfPlan(product.buyCntResetPlan.get(), Now()).start : product.endTime;
    return end - Now();
}

// The season pass that the product unlocks. Null if there is no balance data, if the product
// unlocks none (type 0), or if no pass has that type, so callers have to test it. The pointer is a
// bare one into the balance data and keeps nothing alive.
const SeasonPassData* SeasonOf(const CashShopProductData& product) {
    const SeasonPassBalanceData* passes = BalanceManager::GetSeasonPassBalanceData();
    return passes && product.unlockSeasonPassType != 0
               ? FindRecord(passes->seasonPassDatas, &SeasonPassData::type, product.unlockSeasonPassType).get()
               : nullptr;
}

// ---- badges ----

bool IsOnSale(const CashShopProductData& product) {
    // Both have to agree: a blocked company can buy nothing, whatever the product's own sale state
    // says.
    return !Team().isCashShopBlocked && Util::GetSaleState(product.productId.View(), Team(), Now()) == CashShopSaleState::Ok;
}
// Counts the products that the context means and for which waits holds. Types go before ids: if
// the context names a type, its ids are not looked at. A context with neither means the whole
// shop. Since waits is a plain function pointer, a lambda given here can't capture anything.
int32_t Count(const CashShopProductContext& context, bool (*waits)(const CashShopProductData& product)) {
    return int32_t(std::ranges::count_if(ItemRows().cashShopProductDatas, [&](const auto& product) {
        const bool isMeant = !context.productTypes.empty() ? context.productTypes.Contains(product->type)
                                                           : context.productIds.empty() || context.productIds.Contains(product->productId);
        return isMeant && waits(*product);
    }));
}

const Notifies<CashShopProductContext> fresh(NotifierType::CashShopProduct, [](const CashShopProductContext& context) {
    return Count(context, [](const CashShopProductData& product) {
        const int64_t seen = Session::Instance().TeamSaveData()->GetLatestCashShopProductTimestamp(product.productId);
        // Looked at since the notifier's period began means no badge until the next period. If the
        // period began at 0:00, a product seen at 9:00 today is done with, and one last seen
        // yesterday may count again.
        if (seen >= PlanSchemaUtil::GetPeriodStart(ItemRows().cashShopProductNotifierPlan, Now()) || !IsOnSale(product)) return false;
        using enum CashShopProductType;
        // These types are worth a look in every period; the others below have to be near their
        // end, or near a new month, to count.
        if (product.type == Daily || product.type == Grow01 || product.type == Grow02) return true;
        const int64_t left = TimeLeft(product);
        return left > 0 && left <= ItemRows().cashShopDDayCountStartTime;
    });
});
const Notifies<CashShopProductContext> buyable(NotifierType::CashShopBuyableProduct,
                                               [](const CashShopProductContext& context) { return Count(context, IsOnSale); });
/// What an advert pays for.
const Notifies<CashShopProductContext> adverts(NotifierType::CashShopAdmobProduct, [](const CashShopProductContext& context) {
    // Nothing in the product's own row is asked for this: it counts if it is on sale and some
    // special shop package names its productId.
    return Count(context, [](const CashShopProductData& product) {
        return IsOnSale(product) && std::ranges::any_of(ItemRows().specialShopPackageProductDatas,
                                                        [&](const auto& data) { return data->cashShopProductId == product.productId; });
    });
});

}  // namespace

// ---- a package ----

List<Ptr<RewardGenData>> UICashShopProductInfo::RewardsNow(const CashShopProductData& product) {
    // The letter is a throwaway that lends its rule for sub-rewards: GetGainableRewardGens picks
    // what this company would get out of both lists. The shop's event bonuses are applied to that
    // outcome, so the order of the two steps matters.
    MailSchema letter;  // it comes in one, which knows whom it is for
    letter.rewardGens = product.rewardGens;
    letter.subRewards = product.subRewards;
    return Util::BuildRewardGenDatasThatIsAppliedCashShopEvent(product.productId.View(), letter.GetGainableRewardGens(Team()), Now(),
                                                               RecordOf(product).lastFirstBuyTime);
}

// The bonus in percent as it stands now. With a default of 10 and a first-buy rate of 100 it is
// 110 while the first-buy bonus is open and 10 afterwards. A product without amber gets 0,
// whatever rates its row has.
int32_t UICashShopProductInfo::AmberBonusRate(const CashShopProductData& product) {
    if (AmberIn(product.rewardGens) == 0) return 0;
    return product.defaultBonusRate + (HasFirstBuyBonus(product) ? product.firstBuyBonusRate : 0);
}

// Empty if there is no first-buy rate or no amber for it to apply to. Otherwise the key depends on
// two things, short or sentence and bonus open or used up, and all four texts get the same
// arguments: the rate and the time until the next reset.
String UICashShopProductInfo::FirstBuyWords(const CashShopProductData& product, Length length) {
    if (product.firstBuyBonusRate <= 0 || AmberIn(product.rewardGens) == 0) return Empty;
    const bool isFirst = HasFirstBuyBonus(product);
    const char* key = length == Length::Sentence ? (isFirst ? "ui.market.first.sentence" : "ui.market.again.sentence")
                                                 : (isFirst ? "ui.market.first" : "ui.market.again");
    const int64_t next = PlanSchemaUtil::GetNextTimeRangeOfPlan(ItemRows().cashShopFirstBuyResetPlan.get(), Now()).start;
    return Localizer::LTFormat(key, product.firstBuyBonusRate, TimeFormatter::GetRemainTimeString(next - Now()));
}

// Draws everything anew from Source, so it can be called at any time, and the clocks do so.
// Without a Source it leaves the parts as they are. The Show methods below read Source without a
// test of their own and rely on the one made here.
void UICashShopProductInfo::OnRefresh() {
    if (!Source()) return;
    const CashShopProductData& product = *Source();
    UINetPicture::Show(texBanner, product.bannerImageUrl);
    if (sprIcon) sprIcon->SetSprite(product.iconSpriteName);
    ShowRewards();
    ShowHero();
    ShowSeason();
    ShowDaysLeft();
    ShowGroup();
    SetTimes();
    if (notifier) {
        // The badge on this tile is narrowed to this one product; the context names no types, so
        // the id decides.
        const auto context = std::make_shared<CashShopProductContext>();
        context->productIds = {product.productId};
        notifier->SetContext(context);
    }
    ShowWords();
}

// Answers just the layout's texts and switches, without rebuilding a list. That makes it cheap
// enough for the daily reward's clock to call at each update.
void UICashShopProductInfo::ShowWords() {
    const auto holds = [this](LabelFormatterConditionType condition) { return Holds(condition); };
    AnswerLayout([this](LabelFormatterValueType value) { return ValueOf(value); }, holds);
}

void UICashShopProductInfo::ShowRewards() {
    const CashShopProductData& product = *Source();
    if (rewardGenList) {
        // Has to be set before Renew, which fills the tiles. The tag is written for false as well
        // as for true, so that a tile doesn't keep the mark of a reward it showed before.
        rewardGenList->postProcessor = [](UIRewardGenListElem& elem) {
            const bool isExtra = elem.Source() && elem.Source()->tag == int32_t(GameResourceTag::EventBonusApplied);
            elem.SetTagActive("EventBonus", isExtra);
            elem.RefreshTags();
        };
        rewardGenList->SetSourceList(RewardsNow(product)).Renew();
    }
    if (dailyRewardGenList) dailyRewardGenList->SetSourceList(product.dailyRewardGens).Renew();
    // With a delivery still running the words tell of what is on its way, otherwise of what the
    // purchase would bring. Both get the same two numbers.
    const bool isComing = RecordOf(product).dailyRewardEndTime > Now();
    Write(labelDaily, Localizer::LTFormat(isComing ? "ui.packages.coming" : "ui.packages.daily", product.dailyRewardDuration,
                                          ItemRows().cashShopDailyRewardMailDuration));
    if (!growRewardList) return;
    List<Ptr<UICashShopGrowStep>> steps = Empty;
    for (const auto& step : product.growRewards)
        steps.push_back(std::make_shared<UICashShopGrowStep>(UICashShopGrowStep{product.productId, step->idx}));
    growRewardList->SetSourceList(steps).Renew();
    // The taken steps are copied into the lambda, because RecordOf returns a temporary that is
    // gone after this line. With steps 1, 2 and 3 and step 1 taken, the first that passes is 2.
    growRewardList->Focus([taken = RecordOf(product).growRewarded](UICashShopGrowStepListElem& step) {  // the next to come
        return !taken.Contains(step.Source()->idx);
    });
}

// Sorts the conditional rewards by whether the company has the hero they ask about. What suits the
// company is already among RewardsNow; what it would get in the other case is gathered here for a
// list of its own.
void UICashShopProductInfo::ShowHero() {
    const CashShopProductData& product = *Source();
    // If the company has the hero, a condType of 0 is for now and 1 is for the other case; without
    // him it is the reverse. It reads condData untested, so the loop below has to skip entries
    // without one first.
    const auto isForNow = [](const MailSubRewardData& one) {
        constexpr int32_t HasHim = 0, HasHimNot = 1;  // of condType
        return one.condData->condType == (Team().FindOwnActorByRaceType(one.condData->race) ? HasHim : HasHimNot);
    };
    int32_t race = 0;
    List<Ptr<RewardGenData>> otherwise = Empty;
    for (const auto& sub : product.subRewards) {
        if (!sub->condData) continue;
        // The first conditional reward names the hero for the switch and the model; later ones
        // don't replace him.
        if (race == 0) race = sub->condData->race;
        if (!isForNow(*sub)) otherwise.insert(otherwise.end(), sub->rewardGens.begin(), sub->rewardGens.end());
    }
    if (otherRewardGenList) otherRewardGenList->SetSourceList(otherwise).Renew();
    Switch(switcherHasActor, Team().FindOwnActorByRaceType(race) != nullptr);
    // Without a conditional reward the hero is read from the first reward, provided that it is an
    // actor card. This comes after the switch has been set, so it bears on the model alone.
    if (race == 0 && !product.rewardGens.empty() && product.rewardGens[0]->item &&
        ItemTypeUtil::IsActorCard(product.rewardGens[0]->item->itemType))
        race = ItemTypeUtil::ActorCardTypeToRaceType(product.rewardGens[0]->item->itemType);
    if (!awkActorModelViewer) return;
    // The viewer is hidden for other product types and when no hero was found, so it is never
    // asked to show race 0.
    const bool shows = product.type == CashShopProductType::AwkActor && race != 0;
    awkActorModelViewer->Object().SetActive(shows);
    if (shows) awkActorModelViewer->SetActorRaceType(race, int32_t(CostumeType::Awakening)).Refresh();
}

/// One tile for each kind of thing: what all of them come to. Gear differs from piece to piece.
static List<Ptr<RewardGenData>> Summed(const List<Ptr<RewardGenData>>& rewards) {
    // Items match by itemType, except equipment, which keeps a tile for each piece. Points match
    // by type and raceType, so cards or points of two heroes stay apart. Rewards with neither an
    // item nor a point match nothing.
    const auto isSame = [](const RewardGenData& a, const RewardGenData& b) {
        if (a.type != b.type) return false;
        if (a.item && b.item) return a.item->itemType == b.item->itemType && !ItemTypeUtil::IsEquipment(a.item->itemType);
        return a.point && b.point && a.point->raceType == b.point->raceType;
    };
    List<Ptr<RewardGenData>> sums = Empty;
    for (const auto& reward : rewards) {
        const auto same = std::ranges::find_if(sums, [&](const auto& sum) { return isSame(*sum, *reward); });
        if (same == sums.end()) {
            // The sums must not be added into the balance data, whose rewards are shared pointers.
            // Copying the reward copies just the pointers in it, so its point and item are cloned
            // as well. Points of 100 to 200 and of 50 to 50 then become one tile of 150 to 250,
            // and the rows keep their own numbers.
            const auto sum = std::make_shared<RewardGenData>(*reward);
            if (sum->point) sum->point = std::make_shared<PointRewardGenData>(*sum->point);
            if (sum->item) sum->item = std::make_shared<ItemRewardGenData>(*sum->item);
            sums.push_back(sum);
        } else if (reward->point) {
            (*same)->point->min += reward->point->min;
            (*same)->point->max += reward->point->max;
        } else {
            (*same)->item->numMin += reward->item->numMin;
            (*same)->item->numMax += reward->item->numMax;
        }
    }
    return sums;
}

void UICashShopProductInfo::ShowSeason() {
    const SeasonPassData* pass = SeasonOf(*Source());
    if (!pass || !seasonRewardList) return;
    List<Ptr<RewardGenData>> rewards = Empty;
    for (const auto& reward : pass->rewardDatas)
        if (reward->isPremium) rewards.push_back(reward->rewardGen);
    seasonRewardList->SetSourceList(Summed(rewards)).Renew();
    // The label counts the premium rewards before they were summed: 10 rewards that fall into 3
    // tiles are still told as 10.
    Write(labelSeason,
          Localizer::LTFormat("ui.packages.season", rewards.size(), TimeFormatter::GetRemainTimeString(pass->plan->endDate - Now())));
}

/// What its buyer has to know of the hero whose cards it is for: he isn't here yet, or has no use for them now.
static String AboutHeroOf(const CashShopProductData& product) {
    const auto& rewards = product.rewardGens;
    // Products with sub-rewards are left out, since those already depend on whether the hero is
    // here. Beyond that, the first reward alone decides whether this is a product of cards.
    if (!product.subRewards.empty() || rewards.empty() || !rewards[0]->item || !ItemTypeUtil::IsActorCard(rewards[0]->item->itemType))
        return Empty;
    const int32_t card = rewards[0]->item->itemType, race = ItemTypeUtil::ActorCardTypeToRaceType(card);
    if (!RowOf::Race(race)) return Empty;
    if (!Team().FindOwnActorByRaceType(race)) return Localizer::LTFormat("ui.packages.notyet", ActorDescTool::GetActorName(race));
    // An owned hero gets words just when the cards do nothing for him now, or nothing until his
    // next star. In other cases the line stays empty, because there is nothing to warn of.
    const CardUse use = UseOfCards(card, Team());
    return use == CardUse::None || use == CardUse::NothingUntilNextStar ? ItemDescTool::BuildItemDesc(card) : String(Empty);
}

/// What can't be bought while this one comes, or what is the matter with its hero: whoever pays should have known.
void UICashShopProductInfo::ShowGroup() {
    if (!labelGroup) return;
    const CashShopProductData& product = *Source();
    String others;
    for (const auto& other : ItemRows().cashShopProductDatas) {
        // Group 0 is no group. The product itself is known by its address and not by its id, so
        // Source has to point at the row in ItemRows; a copy of it would be listed as its own
        // rival.
        if (product.groupId == 0 || other->groupId != product.groupId || other.get() == &product) continue;
        // A product whose time hasn't come or is over can't be bought anyway, so it isn't named as
        // something the buyer gives up.
        if (Util::IsProductPreparing(other->productId.View(), Now()) || Util::IsProductExpired(other->productId.View(), Now())) continue;
        others = others.empty() ? Words(other->dispName) : others + ", " + Words(other->dispName);
    }
    labelGroup->SetText(others.empty() ? AboutHeroOf(product) : Localizer::LTFormat("ui.packages.oneatatime", others));
}

// Shows the countdown for a product on sale whose end, or next month, is near. The last day counts
// even if the configured window is shorter than a day.
void UICashShopProductInfo::ShowDaysLeft() {
    if (!rootDDay) return;
    const int64_t left = TimeLeft(*Source());
    const bool isShown =
        IsOnSale(*Source()) && left > 0 && (left <= PlanSchemaUtil::OneDay || left <= ItemRows().cashShopDDayCountStartTime);
    rootDDay->SetActive(isShown);
    if (!isShown) return;
    // Nobody is to hurry for what is there again tomorrow.
    if (IsRenewed(*Source()))
        return Write(labelDDay, Localizer::LTFormat("ui.packages.newmonth", TimeFormatter::GetSpecifiedTimeString(left, 1)));
    // Whole days, rounded down: two and a half days left are told as 2. From exactly one day
    // downwards the other text takes over, so the number is never 0.
    Write(labelDDay, left <= PlanSchemaUtil::OneDay ? Localizer::LT("code.uicashshopproductinfo.6")
                                                    : Localizer::LTFormat("code.uicashshopproductinfo.5", left / PlanSchemaUtil::OneDay));
}

// Sets a clock for each moment at which this tile stops being true. It runs in every refresh and
// clears the old clocks first, so that none of an earlier product or state remains.
void UICashShopProductInfo::SetTimes() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    times.Clear();
    const CashShopProductData& product = *Source();
    const CashShopProductSchema own = RecordOf(product);
    // For changes that concern this product alone: its beginning and its end.
    const auto redraw = [this](int64_t) {
        Refresh();
        return TimeEventOnTimeResult::KeepRunning;
    };
    // For changes that may free or block the other products of its group: the end of a daily
    // delivery and a new buying period.
    const auto redrawAll = [this](int64_t) {
        RefreshGroup();
        return TimeEventOnTimeResult::KeepRunning;
    };
    // One of the two at most. When the beginning comes, the redraw runs through here again and
    // then finds the end to wait for. An endTime of 0 sets no clock.
    if (product.beginTime > Now()) times.SetTimeout("Prepare", TimeEventPriority::High, product.beginTime - Now()).SetOnTime(redraw);
    else if (product.endTime > Now()) times.SetTimeout("Expire", TimeEventPriority::High, product.endTime - Now()).SetOnTime(redraw);
    if (own.dailyRewardEndTime > Now())
        times.SetTimeout("DailyReward", TimeEventPriority::Medium, own.dailyRewardEndTime - Now())
            .SetOnUpdate([this](int64_t) { ShowWords(); })  // how long it still comes
            .SetOnTime(redrawAll);
    if (product.buyCntResetPlan)  // also for whoever hasn't bought it: it says how long its month still is
        times.SetPlanStartTime("BuyCntResetTime", TimeEventPriority::Medium, product.buyCntResetPlan).SetOnTime(redrawAll);
}

/// Packages of a group block each other.
void UICashShopProductInfo::RefreshGroup() {
    // Outside a list, as in the popup, or without a group there is nobody else to tell, and the
    // info refreshes itself alone.
    auto* list = Source()->groupId > 0 ? Object().GetInParent<UICashShopProductList>() : nullptr;
    list ? list->RefreshAllElems() : Refresh();
}

// The value for a placeholder in the layout's texts, as a number or as words. A value that breaks
// out of the switch ends as an empty string.
FormatValue UICashShopProductInfo::ValueOf(LabelFormatterValueType value) const {
    using enum LabelFormatterValueType;
    const CashShopProductData& product = *Source();
    // It is 0 once the first-buy bonus is used up, so the total below falls back to the default
    // rate without a case of its own.
    const int32_t first = HasFirstBuyBonus(product) ? product.firstBuyBonusRate : 0;
    switch (value) {
        case Name:
            return Words(product.dispName);
        case Desc1:
            return Words(product.dispDesc1);
        case Desc2:
            return Words(product.dispDesc2);
        case Desc3:
            return Words(product.dispDesc3);
        case Desc4:
            return Words(product.dispDesc4);
        case Desc5:
            return Words(product.dispDesc5);
        case Price:
            return product.purchaseType == CashShopPurchaseType::AdMob ? Localizer::LT("code.uicashshopproductinfo.7")
                                                                       : BuyCashShopProductSequence::PriceOf(product);
        case LimitType:
            // The namespace is needed: using enum has brought in an enumerator with the same name,
            // which hides the function.
            return game::LimitType(product);
        case RemainedBuyCnt:
            return product.maxBuyCnt - BoughtNow(product);
        case MaxBuyCnt:
            return product.maxBuyCnt;
        case RemainedDailyRewardTime:
            return TimeFormatter::GetSpecifiedTimeString(RecordOf(product).dailyRewardEndTime - Now(), 1);
        case DailyRewardDuration:
            return product.dailyRewardDuration;
        case DefaultBonusRate:
            return product.defaultBonusRate;
        case FirstBuyBonusRate:
            return first;
        case TotalBonusRate:
            return first + product.defaultBonusRate;
        case RawCrystalAmount:
            return AmberIn(product.rewardGens);
        case BonusCrystalAmount:
            // What the company gets now less what the row promises: 660 amber from RewardsNow and
            // 600 in the row make a bonus of 60. Amber from sub-rewards the company can gain
            // counts as bonus too.
            return AmberIn(RewardsNow(product)) - AmberIn(product.rewardGens);
        case TotalGrowRewardCnt:
            return int32_t(product.growRewards.size());
        case CompletedGrowRewardCnt:
            return int32_t(RecordOf(product).growRewarded.size());
        case ProductBanner1_EndTime: {
            // Without an end date, or in a language that lacks this text, the banner's line stays
            // empty.
            if (product.endTime == 0 || !Localizer::Contains("ProductBanner1_EndTime")) break;
            const DateTime last = LastDay(product);
            return Localizer::LTFormat("ProductBanner1_EndTime", last.Year(), last.Month(), last.DayOfMonth());
        }
        case EndDate_Year:
        case EndDate_Month:
        case EndDate_Day: {
            const DateTime last = LastDay(product);
            return value == EndDate_Year ? last.Year() : value == EndDate_Month ? last.Month() : last.DayOfMonth();
        }
        case None:
            break;
    }
    return String(Empty);
}

// Answers the conditions by which a layout shows or hides its parts. Most come in pairs that must
// stay exact opposites; otherwise a layout would show both halves or neither. The lambdas put off
// the sale state and buy count until a condition asks for them.
bool UICashShopProductInfo::Holds(LabelFormatterConditionType condition) const {
    using enum LabelFormatterConditionType;
    const CashShopProductData& product = *Source();
    const std::string_view id = product.productId.View();
    // A maxBuyCnt of 0 or less means no limit, so such a product is not sold out however often it
    // was bought.
    const auto isSoldOut = [&] { return product.maxBuyCnt > 0 && BoughtNow(product) >= product.maxBuyCnt; };
    const auto isInProgress = [&] {
        const CashShopSaleState state = Util::GetSaleState(id, Team(), Now());
        return state == CashShopSaleState::NotEndDailyReward || state == CashShopSaleState::NotEndGrowReward;
    };
    const auto hasTimes = [&] { return product.beginTime > 0 && product.endTime > 0; };
    switch (condition) {
        case Always:
            return true;
        case IsAwkActorType:
            return product.type == CashShopProductType::AwkActor;
        case HasBonus:
            return product.defaultBonusRate > 0 || game::HasFirstBuyBonus(product);
        case HasNotBonus:
            return product.defaultBonusRate <= 0 && !game::HasFirstBuyBonus(product);
        case LabelFormatterConditionType::HasFirstBuyBonus:
            return game::HasFirstBuyBonus(product);
        case HasNotFirstBuyBonus:
            return !game::HasFirstBuyBonus(product);
        case IsLimitedBuyCnt:
            return product.maxBuyCnt > 0;
        case IsNotLimitedBuyCnt:
            return product.maxBuyCnt <= 0;
        case SoldOut:
            return isSoldOut();
        case NotSoldOut:
            return !isSoldOut();
        case HasRemainedDailyReward:
            return Now() < RecordOf(product).dailyRewardEndTime;
        case HasNotRemainedDailyReward:
            return Now() >= RecordOf(product).dailyRewardEndTime;
        case IsNormalReward:
            return !product.hasDailyReward && !product.hasGrowReward;
        case IsDailyReward:
            return product.hasDailyReward;
        case IsGrowReward:
            return product.hasGrowReward;
        case Preparing:
            return Util::IsProductPreparing(id, Now());
        case OnSale:
            // This goes by the dates alone. Whether the company may really buy, with its blocks
            // and the sale state, is what IsBuyable answers.
            return !Util::IsProductPreparing(id, Now()) && !Util::IsProductExpired(id, Now());
        case Expired:
            return Util::IsProductExpired(id, Now());
        case IsBlockedInGroup:
            return Util::IsBlockedInGroup(id, Now(), Team().cashShopProducts);
        case IsNotBlockedInGroup:
            return !Util::IsBlockedInGroup(id, Now(), Team().cashShopProducts);
        case HasEventBonus:
            return game::HasFirstBuyBonus(product) || Util::HasMileageBonus(id, Now());
        case BoughtOnceBefore:
            return RecordOf(product).lastBuyTime > 0;
        case HasActorCardWildCard:
            return Util::HasActorCardWildCard(id);
        case IsInProgress:
            return isInProgress();
        // While daily or growth rewards are still coming, a product is told as in progress even if
        // its count is used up; sold out comes after that.
        case IsNotInProgressAndSoldOut:
            return !isInProgress() && isSoldOut();
        case IsSeasonPass:
            return SeasonOf(product) != nullptr;
        case IsRepurcahseProduct:
            return product.type == CashShopProductType::Repurchase;
        case HasSubReward:
            return !product.subRewards.empty();
        case HasBuyableTimeRange:
            return hasTimes();
        case HasNotBuyableTimeRange:
            return !hasTimes();
        case IsBuyable:
            return IsOnSale(product);
        case IsNotBuyable:
            return !IsOnSale(product);
    }
    return false;
}

// Draws one step from the product's row and the company's record. The element carries just
// productId and idx, so a refresh after a purchase or a taken reward finds the new state by
// itself.
void UICashShopGrowStepListElem::OnRefresh() {
    if (!Source()) return;
    const UICashShopGrowStep& step = *Source();
    const List<Ptr<RewardGenData>> rewards = Util::GetGrowRewardGens(step.productId.View(), step.idx);
    const auto own = FindRecord(Team().cashShopProducts, &CashShopProductSchema::productId, step.productId);
    const bool isTaken = own && own->growRewarded.Contains(step.idx);
    const CashShopGrowRewardData* row = Util::GetGrowRewardData(step.productId.View(), step.idx);
    const auto* cond = row ? row->condData.get() : nullptr;
    // What the company has behind it comes with the purchase.
    const bool comesNow = !isTaken && cond && HasGrownTo(Team(), cond->condType, cond->var1, cond->var2);
    Write(labelCond, comesNow ? Localizer::LT("ui.packages.stepnow") : CashShopDescTool::BuildGrowRewardCondDesc(step.productId, step.idx));
    // A single reward goes to infoReward and the list is emptied; with two or more, or none,
    // infoReward is hidden and the list takes them all. Both are written each time, so nothing of
    // the other case stays visible.
    const bool isOne = rewards.size() == 1;
    if (infoReward) infoReward->Object().SetActive(isOne);
    if (infoReward && isOne) infoReward->SetSource(rewards[0]);
    if (listRewards) listRewards->SetSourceList(isOne ? List<Ptr<RewardGenData>>(Empty) : rewards).Renew();
    SetTagActive("Taken", isTaken);
}

// ---- one by itself ----

bool UICashShopProductPopup::IsShopOpen(CashShopProductType type) {
    if (!Team().isCashShopBlocked || type == CashShopProductType::Repurchase) return true;
    UIAlert::Refuse("code.cashshoputil.3");
    return false;
}

// Nothing opens for an unknown id or a closed shop; the player gets an alert, and the callback is
// dropped without being called.
void UICashShopProductPopup::Show(const String& productId, UIPopupCallback callback) {
    const CashShopProductData* product = ItemRows().FindCashShopProductData(productId.View());
    if (!product) return UIAlert::Refuse("code.uicashshopproductpopup.1");
    if (!IsShopOpen(product->type)) return;
    if (auto* popup = UIPopupBase::Show<UICashShopProductPopup>("Ui/Popup/CashShop/CashShopProductPopup", std::move(callback)))
        popup->Init(*product);
}

void UICashShopProductPopup::Init(const CashShopProductData& product) {
    // Keeps a pointer to the row and no copy, so the row has to outlive the popup. RefreshInfos
    // and Buy read it untested, which is why Init comes right after the popup is made.
    _cashShopProductData = &product;
    RefreshInfos();
}

// Fills the popup and starts the clock of the mileage bonus. When that clock runs out it calls
// this again, which then finds no time left and leaves the line empty.
void UICashShopProductPopup::RefreshInfos() {
    const CashShopProductData& product = *_cashShopProductData;
    if (productInfoCommon) productInfoCommon->SetSource(&product);
    const bool isTooSmall = Team().level < product.reqTeamLevel;
    // Written empty when the level is enough, so that an earlier warning goes away.
    Write(labelReqTeamLevel, isTooSmall ? Localizer::LTFormat("code.uicashshopproductpopup.4", product.reqTeamLevel) : String(Empty));
    Write(labelFirstBuy, UICashShopProductInfo::FirstBuyWords(product, UICashShopProductInfo::Length::Sentence));
    // Emptied before the early return below, which would otherwise leave the last countdown
    // standing once the bonus is over.
    Write(labelRemainedEventTime, Empty);
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    times.Clear();
    const int64_t extra = Util::GetMileageBonusTime(product.productId.View(), Now());
    if (extra <= 0) return;
    const auto tell = [this](int64_t left) {
        Write(labelRemainedEventTime, Localizer::LTFormat("code.uicashshopproductpopup.3", TimeFormatter::GetRemainTimeString(left)));
    };
    tell(extra);  // above a battle's report no clock does
    times.SetTimeout("RemainedTime", TimeEventPriority::High, extra).SetOnUpdate(tell).SetOnTime([this](int64_t) {
        RefreshInfos();
        return TimeEventOnTimeResult::StopRunning;
    });
}

// The popup answers Yes, and with it its own callback, after a purchase that went through. If it
// didn't, nothing happens here and the player can try again.
void UICashShopProductPopup::Buy() {
    BuyCashShopProductSequence::Run(_cashShopProductData->productId, {this, [this](bool isBought) {
        if (isBought) Yes();
    }});
}

}  // namespace game
