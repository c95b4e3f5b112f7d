/*
 * Checks what real money, Amber, coupons and season points bring, from the purchase to the goods
 * in the account. A purchase takes two requests, one to the store for a receipt and one to the
 * server to hand it in, and the goods then wait in a letter until that is confirmed. Packages,
 * monthly rewards and season passes depend on the date, so the constructor puts the clock into a
 * running season and the tests move it on from there. Expected amounts are mostly read from the
 * game's tables, while prices, points and refusals are written out.
 */
#include "account/economy/CashShopProductSchemaUtil.h"
#include "core/TimeUtil.h"
#include "data/EventRecords.h"
#include "data/Global.h"
#include "data/InnRecords.h"
#include "data/PlanRecords.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "data/Rows.h"
#include "data/ShopRecords.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/EventRewardRequests.h"
#include "server/requests/MailRequests.h"
#include "server/requests/ShopRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace GameRequest;

class MoneyAnswersTest : public ServerFixture {
protected:
    // MidWinter is nine days after the first number: 1797811200000 + 777600000 = 1798588800000,
    // which is a midnight, so adding whole days lands on midnights again.
    static constexpr int64_t Day = 86400000, MidWinter = 1797811200000 + 9 * Day;  // the first season runs

    // The clock comes first, then the battles, then the visit to the main views, so that what
    // begins there begins on the date the tests count from. The season pass test relies on a pass
    // being there afterwards.
    MoneyAnswersTest() {
        TimeUtil::SyncTick(MidWinter);
        WinBattles(60);  // all events have begun
        Ask<EnterMainViews>({});
    }

    // The answer holds the letter with the goods. Nothing has reached the account until a test
    // confirms that letter.
    Ptr<BuyCashShopProduct::ResponseData> Buy(const char* product) {
        return Ask<BuyCashShopProduct>({Ask<BuyAtStandInStore>({product})->receipt, 0});
    }
    int32_t Amber() const { return Account()->team->crystal; }
    static int32_t AmberIn(const char* product) {
        return PointsIn(ItemRows().FindCashShopProductData(product)->rewardGens, GameResourceType::Crystal);
    }
};

TEST_F(MoneyAnswersTest, AReceiptCountsOnceAndTheGoodsComeByLetter) {
    EXPECT_EQ(Refused<BuyCashShopProduct>({"my own", 0}), "Shop_NoReceipt");
    EXPECT_EQ(Refused<BuyAtStandInStore>({"nothing"}), "Shop_Gone");

    const String receipt = Ask<BuyAtStandInStore>({"amber_1"})->receipt;
    const auto bought = Ask<BuyCashShopProduct>({receipt, 0});
    EXPECT_EQ(Refused<BuyCashShopProduct>({receipt, 0}), "Shop_NoReceipt");
    EXPECT_EQ(bought->accumPoint, 10);
    EXPECT_EQ(bought->cashShopProduct->buyCnt, 1);
    ASSERT_EQ(bought->newMails.size(), 1u);

    const int32_t amber = Amber();
    const String letter = bought->newMails[0]->_id;
    Ask<ConfirmMail>({letter});
    EXPECT_EQ(Amber(), amber + 2 * AmberIn("amber_1")) << "as much again for the first";
    EXPECT_EQ(Refused<ConfirmMail>({letter}), "Mail_Expired");
    // The second purchase of the same product brings the plain amount, so both together make 2 + 1
    // = 3 times what the table says.
    Ask<ConfirmMail>({Buy("amber_1")->newMails[0]->_id});
    EXPECT_EQ(Amber(), amber + 3 * AmberIn("amber_1"));
}

TEST_F(MoneyAnswersTest, PromotionsComeOneAtATimeAfterAQuietWeek) {
    // Dividing and multiplying by Day cuts off the time of day, so day 0 is the day on which the
    // team was founded and each step of the loop lands on the noon of a day.
    const int64_t born = Global::GetObjectIdTicks(Account()->team->_id) / Day * Day;
    std::string days;  // with a promotion
    for (int day = 0; day < 14; ++day) {
        TimeUtil::SyncTick(born + day * Day + Day / 2);
        const auto promos = Ask<EnterMainViews>({})->promos;
        if (promos.empty()) continue;
        EXPECT_EQ(promos.size(), 1u);
        days += std::to_string(day) + " ";
        // What a promotion offers must be on sale in the store at that moment.
        if (promos[0]->action == "OpenProductPopup") EXPECT_TRUE(Ask<BuyAtStandInStore>({promos[0]->param})) << promos[0]->param;
    }
    // Days 0 to 6 are quiet, then a promotion comes on every third day: 7, 10 and 13.
    EXPECT_EQ(days, "7 10 13 ");
}

TEST_F(MoneyAnswersTest, ACouponBringsEachTeamOneLetter) {
    EXPECT_EQ(Refused<UseCoupon>({"RIGHTSHOE"}), "Coupon_Misspelt");
    Ask<UseCoupon>({"workbench"});
    // Large and small letters make no difference: this is the coupon that was used one line above.
    EXPECT_EQ(Refused<UseCoupon>({"WORKBENCH"}), "Coupon_Used");
    const auto letters = Ask<GetMails>({0});
    ASSERT_EQ(letters->newMails.size(), 1u);
    const size_t heroes = Account()->actors.size();
    Ask<ConfirmMail>({letters->newMails[0]->_id});
    EXPECT_EQ(Account()->actors.size(), heroes + 5);
    EXPECT_GE(Account()->team->level, 15);
}

TEST_F(MoneyAnswersTest, PackagesPayDayByDayAndAsTheTeamGrows) {
    // The letters that wait: "1 2" are the first two days, or steps.
    const auto letters = [this](bool ofDays) {
        std::string waiting;
        const auto answer = Ask<GetMails>({0});
        for (const Ptr<MailSchema>& mail : answer->newMails) {
            // Letters of other kinds hold no such data, so the result has to be tested before its
            // fields are read.
            const auto told = CashShopRewardMailData::Of(*mail);
            if (told && (ofDays ? told->isDailyReward : told->isGrowReward))
                waiting += (waiting.empty() ? "" : " ") + std::to_string(ofDays ? told->day : told->rewardIdx);
        }
        return waiting;
    };
    Buy("kew_breakfast");
    EXPECT_EQ(letters(true), "1");
    EXPECT_EQ(Refused<BuyAtStandInStore>({"kew_supper"}), "Shop_SoldOut") << "one of them at a time";
    // The day of purchase is day 1, so day n is due n - 1 days after it.
    TimeUtil::SyncTick(MidWinter + Day);
    EXPECT_EQ(letters(true), "1 2");
    // Day 30 is due 29 days after the purchase. Day 23 came seven days and a tick ago and is gone,
    // day 24 came only six days and a tick ago and still waits.
    TimeUtil::SyncTick(MidWinter + 29 * Day + 1);
    EXPECT_EQ(letters(true), "24 25 26 27 28 29 30") << "nobody looked for weeks: older ones have faded";
    TimeUtil::SyncTick(MidWinter + 32 * Day + 1);
    EXPECT_EQ(letters(true), "27 28 29 30") << "no more come";
    TimeUtil::SyncTick(MidWinter + 40 * Day);
    EXPECT_EQ(letters(true), "");

    Buy("long_walk");
    EXPECT_EQ(letters(false), "");
    // The level is raised behind the server's back, so asking for mails has to notice it. Asking a
    // second time must not send the same two steps again.
    Prepare([](TeamState& state) { state.team->level = 10; });
    EXPECT_EQ(letters(false), "0 1") << "for levels 5 and 10";
    EXPECT_EQ(letters(false), "0 1");
}

TEST_F(MoneyAnswersTest, PurchasesAddUpToRewardsThatAreTakenOnce) {
    EXPECT_EQ(Refused<GetCashShopAccumEventReward>({100}), "Event_NothingToTake");
    EXPECT_EQ(Buy("amber_3")->accumPoint, 100);
    EXPECT_EQ(Refused<GetCashShopAccumEventReward>({300}), "Event_NothingToTake");
    EXPECT_EQ(Ask<GetCashShopAccumEventReward>({100})->rewards.size(), 1u);
    EXPECT_EQ(Refused<GetCashShopAccumEventReward>({100}), "Event_NothingToTake");

    // The points begin anew with the month: the same purchase makes 100 and not 200, and the
    // reward for 100 can be taken a second time.
    TimeUtil::SyncTick(MidWinter + 31 * Day);
    Ask<EnterMainViews>({});
    EXPECT_EQ(Buy("amber_3")->accumPoint, 100) << "a new month, for whoever has stayed signed in, too";
    EXPECT_EQ(Ask<GetCashShopAccumEventReward>({100})->rewards.size(), 1u);
}

TEST_F(MoneyAnswersTest, ASeasonPassIsClimbedByPlayingOrForAmber) {
    const auto pass = [this] { return FindRecord(Account()->seasonPasses, &SeasonPassSchema::type, 1); };
    ASSERT_TRUE(pass());
    Prepare([](TeamState& state) { state.team->crystal = 1000; });
    EXPECT_EQ(Refused<GetSeasonPassReward>({1, 0}), "Event_NothingToTake");
    // 200 points cost 100 Amber, two for each, which leaves 900 of the 1000.
    Ask<BuySeasonPassPt>({1, 200});
    EXPECT_EQ(pass()->pt, 200);
    EXPECT_EQ(Amber(), 900);
    EXPECT_EQ(Refused<BuySeasonPassPt>({1, 1000000}), "Shop_SoldOut");
    EXPECT_EQ(Refused<BuySeasonPassPt>({1, -5}), "Shop_SoldOut");
    EXPECT_EQ(Refused<BuySeasonPassPt>({4, 5}), "Event_NotRunning");

    // The steps are read from the table to compare amounts. Step 0 is free, step 1 also needs the
    // pass to be bought; the 200 points reach both.
    const auto& steps = FindRow(BalanceManager::Get<SeasonPassBalanceData>()->seasonPassDatas, &SeasonPassData::type, 1)->rewardDatas;
    EXPECT_EQ(Ask<GetSeasonPassReward>({1, 0})->rewards[0]->point, steps[0]->rewardGen->point->min);
    EXPECT_EQ(Refused<GetSeasonPassReward>({1, 0}), "Event_NothingToTake");
    EXPECT_EQ(Refused<GetSeasonPassReward>({1, 1}), "Event_NothingToTake") << "only for those who bought it";
    Buy("season_1");
    EXPECT_EQ(Ask<GetSeasonPassReward>({1, 1})->rewards[0]->point, steps[1]->rewardGen->point->min);
}

TEST_F(MoneyAnswersTest, ASeasonThatIsPaidForBeginsAtOnce) {
    // Without any pass the purchase itself has to create one that is already unlocked, and points
    // can be bought for it straight away.
    Prepare([](TeamState& state) { state.seasonPasses = Empty; });
    Buy("season_1");
    const auto pass = FindRecord(Account()->seasonPasses, &SeasonPassSchema::type, 1);
    ASSERT_TRUE(pass);
    EXPECT_TRUE(pass->isUnlocked);
    Ask<BuySeasonPassPt>({1, 200});
}

TEST_F(MoneyAnswersTest, AJumpLiftsTheHeroOfThePlayersChoice) {
    constexpr int32_t Newcomer = 23;
    // The newcomer must not be in the team yet, or the checks on grade, level and things below
    // would look at a hero who was there before.
    ASSERT_FALSE(FindRecord(Account()->actors, &ActorSchema::race, Newcomer));
    EXPECT_EQ(Refused<ReceiveJumpingEventReward>({1, 1, Newcomer}), "Event_NothingToTake") << "below level 8";
    Prepare([](TeamState& state) { state.team->level = 8; });
    // This refusal must not use up the choice, since the same step is taken with a real hero
    // further down.
    EXPECT_EQ(Refused<ReceiveJumpingEventReward>({1, 1, 999}), "Shop_NoHeroChosen");
    const size_t things = Account()->items.size();
    // Puts the hero into the inn as a guest, so that the test can see the guest disappear when she
    // joins the team.
    Prepare([](TeamState& state) {
        state.inn = std::make_shared<InnSchema>();
        state.inn->relations = {std::make_shared<InnRelationSchema>(InnRelationSchema{.race = Newcomer, .closeness = 50})};
    });
    Ask<ReceiveJumpingEventReward>({1, 1, Newcomer});
    EXPECT_FALSE(Account()->inn->FindRelation(Newcomer)) << "she has left the inn";
    const Ptr<ActorSchema> hero = FindRecord(Account()->actors, &ActorSchema::race, Newcomer);
    ASSERT_TRUE(hero);
    EXPECT_EQ(hero->grade, 4);
    EXPECT_EQ(hero->level, 20);
    EXPECT_EQ(hero->encLevel, 5);
    EXPECT_GT(Account()->items.size(), things + 3) << "with all that he wears";
    EXPECT_EQ(Refused<ReceiveJumpingEventReward>({1, 1, Newcomer}), "Event_NothingToTake");
}

}  // namespace
}  // namespace game
