// What is bought with money, and the letters in which it comes.

#include <algorithm>

#include "account/economy/CashShopProductSchemaUtil.h"
#include "account/economy/RewardMaker.h"
#include "account/progress/GrowthCondition.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/social/MailSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/Global.h"
#include "data/ItemRecords.h"
#include "data/LiveEventRecords.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "sandbox/BuildersCompany.h"
#include "sandbox/Calendar.h"
#include "sandbox/HouseDoors.h"
#include "sandbox/HouseWar.h"
#include "sandbox/Payment.h"
#include "sandbox/Progress.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/MailRequests.h"
#include "server/requests/ShopRequests.h"

namespace game {
namespace {

using Util = CashShopProductSchemaUtil;

/// Refuses what the team can't buy now. What it has paid for comes also when the sale is over by then.
const CashShopProductData& Check(Caller& caller, const String& productId, int64_t now, bool isPaid) {
    // A product that isn't sold for money gets the same refusal as one that doesn't exist.
    const CashShopProductData* product = ItemRows().FindCashShopProductData(productId.View());
    if (!product || product->purchaseType != CashShopPurchaseType::InApp) throw Refusal("Shop_Gone");
    if (caller.Team().level < product->reqTeamLevel) throw Refusal("Shop_Locked");
    // This holds for a paid product too, as do the level above and the sold-out case below. Having
    // paid excuses only from a sale that hasn't begun or is over.
    if (product->unlockSeasonPassType > 0 && !SeasonPassUtil::IsOpened(product->unlockSeasonPassType, now))
        throw Refusal("Event_NotRunning");
    using enum CashShopSaleState;
    switch (Util::GetSaleState(productId.View(), caller.Team(), now)) {
        case Ok:
            return *product;
        case Preparing:
        case Expired:
            if (isPaid) return *product;
            throw Refusal("Shop_NotOnSale");
        default:
            throw Refusal("Shop_SoldOut");
    }
}

/// Only one of them is sold at a time.
bool AreOfOneGroup(const String& product, const String& other) {
    const ItemBalanceData& rows = ItemRows();
    // The order of the two matters: only the other product's daily reward or buying limit is
    // looked at. A groupId of 0 means no group, so two products with 0 never shut each other out.
    const CashShopProductData *a = rows.FindCashShopProductData(product.View()), *b = rows.FindCashShopProductData(other.View());
    return a && b && a->groupId != 0 && a->groupId == b->groupId && (b->hasDailyReward || b->maxBuyCnt > 0);
}

/// No money is taken for what couldn't be handed over, nor twice for what waits to be.
const Answers<GameRequest::BuyAtStandInStore> buyAtStore([](Caller& caller, const auto& sent, auto& answer) {
    if (caller.IsForStrangers()) throw Refusal("Shop_Closed");
    Check(caller, sent.productId, caller.Now(), false);
    const Dict<String, String> receipts = caller.GetAccounts().Receipts(caller.Team()._id);
    // A receipt that is still waiting for this product is given out again instead of a new sale.
    if (const String* known = receipts.Find(sent.productId)) {
        answer.receipt = *known;
        return;
    }
    for (const auto& [product, receipt] : receipts)
        if (AreOfOneGroup(sent.productId, product)) throw Refusal("Shop_SoldOut");
    answer.receipt = caller.GetAccounts().Sell(sent.productId, caller.Team()._id);
});

// Makes the record at the first purchase. The reference goes to the shared record, so it outlives
// a later growth of the list.
CashShopProductSchema& RecordOf(Caller& caller, const String& productId) {
    auto& products = caller.Team().cashShopProducts;
    if (const auto own = FindRecord(products, &CashShopProductSchema::productId, productId)) return *own;
    products.push_back(std::make_shared<CashShopProductSchema>());
    products.back()->teamId = caller.Team()._id;
    products.back()->productId = productId;
    return *products.back();
}

// A refusal leaves the receipt as good as it was.
const Answers<GameRequest::BuyCashShopProduct> buyForMoney([](Caller& caller, const auto& sent, auto& answer) {
    const String productId = caller.GetAccounts().ProductOf(sent.receipt, caller.Team()._id);
    if (productId.empty()) throw Refusal("Shop_NoReceipt");
    const int64_t now = caller.Now();
    const CashShopProductData& product = Check(caller, productId, now, true);
    DeliverForgottenRewards(caller, now);  // it counts for this month, and this year's season
    // HandOver gives false before it has written anything, so this refusal leaves no half-made
    // purchase.
    if (!HandOver(caller, product, sent.actorCardRaceType)) throw Refusal("Shop_NoHeroChosen");
    if (product.unlockSeasonPassType > 0) SeasonPassUtil::Unlock(caller.Team(), product.unlockSeasonPassType, now);
    // Read after HandOver, which adds this purchase's points.
    if (const auto& event = caller.Team().cashShopAccumEvent) answer.accumPoint = event->accumPoint;
    // Must follow HandOver: it turns the daily and growth rewards just begun into letters, so the
    // first of them are in this same answer.
    answer.newMails = DeliverPurchases(caller);
    answer.cashShopProduct = FindRecord(caller.Team().cashShopProducts, &CashShopProductSchema::productId, productId);
    caller.Spent(sent.receipt);
});

const Answers<GameRequest::GetCashShopAccumEventReward> getAccumReward([](Caller& caller, const auto& sent, auto& answer) {
    const auto& own = caller.Team().cashShopAccumEvent;
    using Event = CashShopAccumEventSchemaUtil;
    if (!own || !Event::CanTake(*own, sent.accumPoint, caller.Now())) throw Refusal("Event_NothingToTake");
    // Drawn before Agree, which gets the answer with the rewards already in it.
    answer.rewards = Event::MakeRewards(sent.accumPoint, NewSeed());
    answer.gotchaRewardsList = DrawGotchas(answer.rewards);
    Agree(caller, answer, Event::Take(*own, sent.accumPoint));
});

// ---- letters ----

const Answers<GameRequest::GetMails> getMails([](Caller& caller, const auto&, auto& answer) {
    // The object is made only for what its constructor does and is gone at once. It has to come
    // before the box is read.
    if (caller.Team().guild) HouseWar{caller};  // what it has won is in the box
    answer.newMails = DeliverPurchases(caller);
    answer.cashShopProducts = caller.Team().cashShopProducts;
});

/// What it brings comes as a letter. Nobody has to mind capitals.
const Answers<GameRequest::UseCoupon> useCoupon([](Caller& caller, const auto& sent, auto&) {
    std::string code(sent.code.View());
    // Only the letters a to z are changed, whatever the locale, and other bytes stay. The code is
    // marked as spent in this form, so small and capital spellings count as the same coupon.
    std::ranges::transform(code, code.begin(), [](char c) { return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c; });
    if (code == BuildersCompany::SpareTry && !caller.IsForStrangers()) return BuildersCompany::LeaveATry(caller);
    const CouponData* coupon = ItemRows().FindCouponData(code);
    // The start belongs to the time of the coupon, the end doesn't: at exactly endTime it is
    // refused.
    if (!coupon || caller.Now() < coupon->startTime || caller.Now() >= coupon->endTime) throw Refusal("Coupon_Misspelt");
    if (caller.GetAccounts().HasSpent(caller.Team()._id, code)) throw Refusal("Coupon_Used");
    PutIntoBox(caller.Team(), LetterOfCoupon(code));
    caller.Spent(code);
});

template <class Answer>
void TakeLetter(Caller& caller, const MailSchema& mail, Answer& answer) {
    MersenneTwister random(NewSeed());
    // Only what this team can gain from the letter is drawn, with a new seed at each try.
    answer.rewards = RewardMaker::MakeGameResourcesFromAllRewardGenDatas(mail.GetGainableRewardGens(caller.Team()), {}, random);
    answer.gotchaRewardsList = DrawGotchas(answer.rewards);
    // Asked before the letter is taken, so it stays in the box until there is room.
    if (!GameResourceDataUtil::CanApplyRewards(answer.rewards, caller.Team())) throw Refusal("Mail_NoRoom");
    Agree(caller, answer, MailSchemaUtil::Take(caller.Team(), mail));
}

const Answers<GameRequest::ConfirmMail> confirmMail([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<MailSchema> mail = FindRecord(caller.Team().mails, &MailSchema::_id, sent.mailId);
    if (!mail || !MailSchemaUtil::IsConfirmable(*mail) || MailSchemaUtil::HasExpired(*mail, caller.Now())) throw Refusal("Mail_Expired");
    TakeLetter(caller, *mail, answer);
});

/// A letter to the house is for whoever opens it first.
const Answers<GameRequest::GetGuildMails> getGuildMails([](Caller& caller, const auto& sent, auto& answer) {
    HouseToChange(caller, sent.guildId, "GetGuildMails");
    answer.newMails = caller.Team().guildMails;  // the client knows which it has already
});
const Answers<GameRequest::ConfirmGuildMail> confirmGuildMail([](Caller& caller, const auto& sent, auto& answer) {
    HouseToChange(caller, sent.guildId, "ConfirmGuildMail");
    const Ptr<MailSchema> mail = FindRecord(caller.Team().guildMails, &MailSchema::_id, sent.mailId);
    // Told apart from an expired letter, because another member may have opened it in the
    // meantime.
    if (!mail) throw Refusal("Guild_Changed");
    if (!MailSchemaUtil::IsConfirmable(*mail) || MailSchemaUtil::HasExpired(*mail, caller.Now())) throw Refusal("Mail_Expired");
    TakeLetter(caller, *mail, answer);
});

}  // namespace

// Doesn't ask whether the product may be bought; that is up to the caller. False means that no
// letter could be made, and then nothing has been changed.
bool HandOver(Caller& caller, const CashShopProductData& product, int32_t chosenRace) {
    const std::string_view id = product.productId.View();
    const int64_t now = caller.Now();
    const Ptr<MailSchema> mail = Util::MakeRewardsMail(id, chosenRace);
    if (!mail) return false;
    CashShopProductSchema& own = RecordOf(caller, product.productId);
    // Must come before lastFirstBuyTime is set in the next step, or the bonus of a first purchase
    // would be judged by the time of this one.
    mail->rewardGens = Util::BuildRewardGenDatasThatIsAppliedCashShopEvent(id, mail->rewardGens, now, own.lastFirstBuyTime);
    if (Util::HasFirstBuyBonus(id, now, own.lastFirstBuyTime)) own.lastFirstBuyTime = now;
    // Gets the times and the count of the former purchases, so it has to run before this one is
    // entered.
    Util::CheckBuyCnt(id, now, own.lastBuyTime, own.lastBuyCntResetTime, own.buyCnt);
    ++own.buyCnt;
    own.lastBuyTime = now;
    if (product.hasDailyReward) {
        own.dailyRewardEndTime = Util::CalcDailyRewardTimes(id, now).dailyRewardEndTime;
        // DeliverDays takes 0 as "none yet" and begins with the present day instead of the one
        // after the last.
        own.lastDailyRewardTime = 0;  // today's comes at once
    }
    // An empty list differs from a null one: DeliverPurchases passes over null, and an empty list
    // lets all steps be earned, again after a repeated purchase.
    if (product.hasGrowReward) own.growRewarded = Empty;
    if (!mail->rewardGens.empty() || !mail->subRewards.empty()) PutIntoBox(caller.Team(), mail);
    if (const auto& event = caller.Team().cashShopAccumEvent)
        CashShopAccumEventSchemaUtil::ApplyCashShopAccumEvent(id, now, event->accumPoint);
    return true;
}

// Null if no letter can be made for the code. The message is put together by hand as JSON, so a
// code must hold no quotes or backslashes.
Ptr<MailSchema> LetterOfCoupon(const std::string& code) {
    const Ptr<MailSchema> mail = ItemRows().MakeCouponRewardsMail(code);
    if (!mail) return nullptr;
    mail->title = "$CouponReward";
    mail->msg = "{\"type\": \"" + code + "\"}";
    return mail;
}

// Goes through the box like a letter that the player opens, so the same check for room applies. It
// looks neither at the coupon's time nor at earlier use, and what was drawn isn't handed back.
void UnpackCoupon(Caller& caller, const String& code) {
    GameRequest::ConfirmMail::ResponseData unpacked;
    TakeLetter(caller, *PutIntoBox(caller.Team(), LetterOfCoupon(std::string(code.View()))), unpacked);
}

List<Ptr<PromoActionData>> PromosOfToday(const Caller& caller) {
    List<Ptr<PromoActionData>> promos = Empty;
    const PromoBalanceData* rows = BalanceManager::GetPromoBalanceData();
    const int64_t now = caller.Now();
    constexpr int64_t QuietDays = 7, DaysBetween = 3;
    // The team's age in days comes from the time within its id. For a team made on day 100, day
    // 107 gives 0 and day 110 gives 3, both with promos; days 108 and 109 have none.
    const int64_t since = DayOf(now) - DayOf(Global::GetObjectIdTicks(caller.Team()._id)) - QuietDays;
    if (!rows || since < 0 || since % DaysBetween != 0) return promos;
    for (const Ptr<PromoData>& row : rows->promoDatas) {
        const PlanTimeRangeSchema range = PlanSchemaUtil::GetLastTimeRangeOfPlan(row->plan.get(), now);
        if (now < range.start || now >= range.end) continue;
        const auto add = [&](const char* action, const String& param) {
            const auto promo = std::make_shared<PromoActionData>();
            promo->imageUrl = row->imageUrl;
            promo->action = action;
            promo->param = param;
            promos.push_back(promo);
        };
        if (row->promoType == int32_t(PromoType::Costume)) add("CostumeShop", Empty);
        else if (row->promoType == int32_t(PromoType::Package) && !row->packageIds.empty()) add("OpenProductPopup", row->packageIds[0]);
    }
    // On day 110 of that example, 3 / 3 = 1, so of two running promos the second is shown, and on
    // day 113 the first again.
    if (promos.size() > 1) promos = {promos[size_t(since / DaysBetween) % promos.size()]};  // each in its turn
    return promos;
}

// Each letter gets a new id here, by which ConfirmMail finds it later. The letter must not be
// null; the same one is returned, not a copy.
Ptr<MailSchema> PutIntoBox(TeamSchema& team, Ptr<MailSchema> mail) {
    mail->_id = Global::CreateObjectId();
    mail->teamId = team._id;
    team.mails.push_back(mail);
    return mail;
}

/// A letter for each day that has come since the last one. Those of days on which nobody looked wait as long as all others.
static void DeliverDays(TeamSchema& team, const CashShopProductData& product, CashShopProductSchema& own, int64_t now) {
    constexpr int64_t Day = PlanSchemaUtil::OneDay;
    const std::string_view id = product.productId.View();
    // The end itself brings no letter: the last day is one Day before it, even if today is much
    // later.
    const int64_t today = Util::CalcDailyRewardTimes(id, now).lastDailyRewardTime, last = std::min(today, own.dailyRewardEndTime - Day);
    // If day 3 was the last delivered and today is day 6, letters for 4, 5 and 6 follow. If none
    // was delivered yet, the loop starts at its own end and makes just one.
    for (int64_t day = own.lastDailyRewardTime > 0 ? own.lastDailyRewardTime + Day : last; day <= last; day += Day) {
        // Gives the letter its number: of 30 days, the first has 30 left and becomes 30 - 30 + 1 =
        // 1, the last has 1 left and becomes 30.
        const int64_t left = (own.dailyRewardEndTime - day) / Day;
        const Ptr<MailSchema> letter =
            Util::MakeDailyRewardsMail(id, product.dailyRewardDuration - int32_t(left) + 1, day == today ? now : day);
        // A letter whose time has already run out is left out, but its day is still marked as
        // done. An expire of 0 means that it never runs out.
        if (letter->expire == 0 || letter->expire >= now) PutIntoBox(team, letter);
        own.lastDailyRewardTime = day;
    }
}

List<Ptr<MailSchema>> DeliverPurchases(Caller& caller) {
    const int64_t now = caller.Now();
    TeamSchema& team = caller.Team();
    // Old letters go first, so the box that is returned holds none that has expired.
    std::erase_if(team.mails, [now](const Ptr<MailSchema>& mail) { return mail->expire > 0 && mail->expire < now; });
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    if (!items) return team.mails;  // in one process with a client that reads them anew
    for (const Ptr<CashShopProductSchema>& own : caller.Team().cashShopProducts) {
        const std::string_view id = own->productId.View();
        const CashShopProductData* product = items->FindCashShopProductData(id);
        // A record whose product is no longer in the tables is kept but brings nothing.
        if (!product) continue;
        if (product->hasDailyReward && own->dailyRewardEndTime > 0) DeliverDays(team, *product, *own, now);
        if (!product->hasGrowReward || own->growRewarded.IsNull()) continue;
        for (const Ptr<CashShopGrowRewardData>& step : product->growRewards) {
            const CashShopGrowRewardCondData& cond = *step->condData;
            const bool isReached = cond.condType == int32_t(CashShopGrowRewardCondType::None) ||
                                   HasGrownTo(caller.Team(), cond.condType, cond.var1, cond.var2);
            if (!isReached || own->growRewarded.Contains(step->idx)) continue;
            PutIntoBox(team, Util::MakeGrowRewardsMail(id, step->idx));
            // Noted at once, so this step sends no second letter until a new purchase empties the
            // list.
            own->growRewarded.push_back(step->idx);
        }
    }
    // This is the whole box and not only what was added now.
    return team.mails;
}

}  // namespace game
