#include <algorithm>

#include "account/progress/AchievementContSchemaUtil.h"
#include "data/Global.h"
#include "data/ItemRecords.h"
#include "data/PlanRecords.h"
#include "data/RecordLists.h"
#include "data/Rows.h"
#include "data/ShopRecords.h"
#include "engine/text/Format.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/EventRewardRequests.h"
#include "server/requests/MailRequests.h"
#include "server/requests/ShopRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace GameRequest;

/// What a company has earned in something that ends, whatever it does on the day after.
class PastEventsTest : public ServerFixture {
protected:
    static constexpr int64_t Day = PlanSchemaUtil::OneDay;

    PastEventsTest() {
        WinBattles(60);  // all events begin at once
        Ask<EnterMainViews>({});
    }
    const SeasonPassData& Season() const { return *SeasonPassUtil::FindOpenedSeasonPassData(TimeUtil::GetCurrentServerTick()); }
    Ptr<SeasonPassSchema> Pass(int32_t type) const { return FindRecord(Account()->seasonPasses, &SeasonPassSchema::type, type); }
    void Buy(const String& product) { Ask<BuyCashShopProduct>({Ask<BuyAtStandInStore>({product})->receipt, 0}); }
    void SignIn() { Ask<LoginTeam>({1, "fern", "secret", "", "Fern"}); }
    Ptr<MailSchema> LetterAbout(const char* event) const {
        const Ptr<TeamState> account = Account();
        Ptr<MailSchema> found;
        for (const auto& letter : account->team->mails) {
            if (letter->title != "$EventReward" || letter->msg != Format(R"({{"event":"{0}"}})", event)) continue;
            EXPECT_FALSE(found) << "twice: " << event;
            found = letter;
        }
        return found;
    }
    /// A thing's number or, for money, its kind; and how much of it.
    static std::map<int32_t, int32_t> Count(const List<Ptr<RewardGenData>>& gifts) {
        std::map<int32_t, int32_t> sums;
        for (const auto& gift : gifts)
            if (gift->item) sums[gift->item->itemType] += gift->item->numMin;
            else sums[gift->type] += gift->point->min;
        return sums;
    }
};

TEST_F(PastEventsTest, ASeasonsGiftsThatWaitComeByLetterAlsoThoseThatWerePaidFor) {
    const SeasonPassData& season = Season();
    const int32_t type = season.type;
    Buy(season.cashShopProductId);
    Prepare([&](TeamState& state) {
        FindRecord(state.seasonPasses, &SeasonPassSchema::type, type)->pt = 20 * season.reqPtForRankUp;
        state.team->crystal = 100;
    });
    Ask<GetSeasonPassReward>({type, 0});
    List<Ptr<RewardGenData>> earned = Empty;
    for (size_t i = 1; i < season.rewardDatas.size(); ++i)
        if (season.rewardDatas[i]->reqRank <= 20) earned.push_back(season.rewardDatas[i]->rewardGen);
    const int64_t end = season.plan->endDate;

    TimeUtil::SyncTick(end - 1000);
    Ask<EnterMainViews>({});
    EXPECT_TRUE(Pass(type));
    EXPECT_FALSE(LetterAbout(Format("SeasonPassName_{0}", type).c_str())) << "it runs until midnight";
    TimeUtil::SyncTick(end + 1000);
    Ask<EnterMainViews>({});
    const auto letter = LetterAbout(Format("SeasonPassName_{0}", type).c_str());
    ASSERT_TRUE(letter);
    EXPECT_EQ(Count(letter->rewardGens), Count(earned));
    EXPECT_LT(letter->rewardGens.size(), earned.size()) << "piles of one kind are one";
    EXPECT_FALSE(Pass(type));
    SignIn();
    EXPECT_TRUE(LetterAbout(Format("SeasonPassName_{0}", type).c_str())) << "once";
    Ask<ConfirmMail>({letter->_id});
}

TEST_F(PastEventsTest, TheMonthsThanksForWhatWasBoughtAreKept) {
    Buy("amber_3");
    const auto& thanks = *BalanceManager::GetItemBalanceData()->cashShopAccumEvent;
    const int64_t next = PlanSchemaUtil::GetNextTimeRangeOfPlan(thanks.eventResetPlan.get(), TimeUtil::GetCurrentServerTick()).start;
    TimeUtil::SyncTick(next + 1000);
    Buy("amber_1");  // before anything else is asked
    const auto letter = LetterAbout("CashShopAccumEventName_1");
    ASSERT_TRUE(letter);
    EXPECT_EQ(Count(letter->rewardGens), Count(thanks.rewardUnits[0]->rewardGens));
    EXPECT_EQ(Account()->team->cashShopAccumEvent->accumPoint, 10) << "a new month";
}

TEST_F(PastEventsTest, GrowthThatWasReachedInTimeIsPaidOnce) {
    Prepare([](TeamState& state) { state.team->level = 4; });
    const auto& steps = BalanceManager::GetSpecialDailyRewardBalanceData()->FindSpecialGrowRewardData(0)->growRewardUnits;
    Ask<ReceiveSpecialGrowReward>({0, steps[0]->idx});
    TimeUtil::SyncTick(TimeUtil::GetCurrentServerTick() + 61 * Day);
    SignIn();
    ASSERT_TRUE(LetterAbout("SpecialGrowRewardName_0"));
    EXPECT_EQ(Count(LetterAbout("SpecialGrowRewardName_0")->rewardGens), Count(steps[1]->rewardGens));
    Prepare([](TeamState& state) { state.team->level = 20; });
    SignIn();
    EXPECT_TRUE(LetterAbout("SpecialGrowRewardName_0")) << "what it grows from now on is for itself";
}

TEST_F(PastEventsTest, WhoeverComesBackIsWelcomedEachTime) {
    const auto weeks = [this](int32_t days) {  // that begin for him when he has been away for so long
        TimeUtil::SyncTick(TimeUtil::GetCurrentServerTick() + days * Day);
        SignIn();
        std::string begun;
        for (const auto& week : Account()->spDailyRewards)
            if (week->startTime == Account()->team->lastActiveTime) begun += std::to_string(week->type) + " ";
        return begun;
    };
    using enum SpecialDailyRewardType;
    const auto has = [](const std::string& begun, SpecialDailyRewardType type) {
        return (" " + begun).find(" " + std::to_string(int32_t(type)) + " ") != std::string::npos;
    };
    EXPECT_TRUE(has(weeks(12), WellComeBackEvent));
    EXPECT_FALSE(has(weeks(1), WellComeBackEvent));
    EXPECT_TRUE(has(weeks(88), AsiaOpen_WellComeBack));
    const std::string third = weeks(35);
    EXPECT_TRUE(has(third, Season2_WellComeBack));
    EXPECT_FALSE(has(third, NewBacknangEvent)) << "a new company's weeks come once";
}

}  // namespace
}  // namespace game
