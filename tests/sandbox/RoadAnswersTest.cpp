/*
 * Plays teams along the adventure road through the sandbox server and checks what is left behind:
 * lamps lit, friends' letters, a cheer's bonuses, tries and energy spent. A battle is two
 * requests, and the end has to carry the battleSeed its start gave out. Outcomes are read from the
 * answers or from Account(), and days pass only as far as the tests move the clock.
 */
#include <algorithm>

#include "data/AdventureRecords.h"
#include "data/HeroRecords.h"
#include "data/InnRecords.h"
#include "data/MissionRecords.h"
#include "data/RewardRecords.h"
#include "sandbox/NewTeams.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/AdventureRequests.h"
#include "server/requests/InnRequests.h"
#include "server/requests/MailRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

class RoadAnswersTest : public ServerFixture {};

TEST_F(RoadAnswersTest, WhoeverBeginsFurtherOnHasLitEachLampOnAnEveningOfItsOwn) {
    teamId = Ask<GameRequest::LoginTeam>({1, "workbench", "secret", "", ""})->team->_id;
    std::vector<int64_t> evenings;  // in the order of the road
    const Ptr<TeamState> account = Account();
    for (const auto& lamp : account->adventure->points)
        if (lamp->GetRank(0) > 0) evenings.push_back(lamp->lastBattleTime);
    ASSERT_GE(evenings.size(), 30u);
    // With less_equal as the order, two equal neighbours count as unsorted, so 5, 5 fails and only
    // strictly rising evenings pass. The last is then the latest, and comparing it alone with
    // Now() covers them all.
    EXPECT_TRUE(std::ranges::is_sorted(evenings, std::ranges::less_equal()) && evenings.back() < Now());
}

/// Two friends have something to write of by the end of the second field, and a third will, after that evening.
TEST_F(RoadAnswersTest, FriendsWriteForWhatWasDoneForThemOneInAMorning) {
    // Shared by all teams founded later, so it is set before Hazel's first login and emptied once
    // she exists. The check in between is an EXPECT, which lets the test go on to the reset even
    // when it fails.
    NewTeams::lastQuest = "MainQuest_2_15";
    // At some hours a deed of the day is done by coming, and what it pays is sent, too: that letter has no sender.
    const auto ofFriends = [](const List<Ptr<MailSchema>>& mails) {
        return size_t(std::ranges::count_if(mails, [](const auto& mail) { return !mail->sender.empty(); }));
    };
    // Signs in anew and counts all friends' letters in the account, whereas stay below sends no
    // login and counts only those the answer calls new.
    const auto visit = [this, ofFriends] {
        teamId = Ask<GameRequest::LoginTeam>({1, "hazel", "secret", "", "Hazel"})->team->_id;
        return ofFriends(Account()->team->mails);
    };
    EXPECT_EQ(visit(), 0u) << "nobody knows them on their first evening";
    NewTeams::lastQuest = Empty;
    FoundedBefore(4);
    EXPECT_EQ(visit(), 0u) << "the same evening";
    const auto stay = [this, ofFriends] { return ofFriends(Ask<GameRequest::EnterMainViews>({})->newMails); };
    // One more letter each morning until both friends have written, then none: 1, 2, 2. On the
    // first morning it has to arrive without a login, and the visit after it must still find 1, so
    // a letter is not sent twice in a day.
    for (const size_t letters : {1u, 2u, 2u}) {
        TimeUtil::SyncTick(Now() + PlanSchemaUtil::OneDay);
        EXPECT_EQ(letters == 1 ? stay() : visit(), letters) << "whoever stays signed in over midnight gets his, too";
        EXPECT_EQ(visit(), letters) << "the same evening";
    }
    const Ptr<MailSchema> letter = Account()->team->mails[0];
    const auto nails = Ask<GameRequest::ConfirmMail>({letter->_id})->rewards;
    ASSERT_EQ(nails.size(), 1u);
    EXPECT_EQ(nails[0]->item->count, letter->rewardGens.at(0)->item->numMin);
    EXPECT_EQ(Refused<GameRequest::UseCoupon>({"LETTER_RIVETTA"}), "Coupon_Misspelt") << "it is no coupon to type in";
}

/// Kew's first cheer lasts ten battles, makes a tenth more of the buttons, and brings something besides with the fifth and the tenth.
TEST_F(RoadAnswersTest, CheersPayForAsManyBattlesAsTheyLast) {
    constexpr int32_t DryPost = 101, Stage = 101010, Cheer = 1;
    // A stageRank of 1 is what makes it a win; the story test below leaves it unset to lose. Each
    // call starts a battle of its own, as the seed is good for that one.
    const auto win = [&] {
        const auto begun = Ask<GameRequest::StartAdventureBattle>({DryPost, Stage});
        GameRequest::EndAdventureBattle::RequestData end;
        end.battleSeed = begun->battleSeed;
        end.stageRank = 1;
        end.actorRaces = {Account()->actors[0]->race};
        return Ask<GameRequest::EndAdventureBattle>(end);
    };
    const auto bonuses = [](const auto& answer) {
        return std::ranges::count_if(answer->rewards,
                                     [](const auto& reward) { return reward->tag == int32_t(GameResourceTag::RozoBonusReward); });
    };
    EXPECT_EQ(bonuses(win()), 0);
    Ask<GameRequest::UseRozoSupport>({Cheer});
    // One battle more than the cheer lasts: the eleventh must bring no bonus, and applyCnt stays
    // at min(11, 10) = 10. The win comes first in each round because the count is read after it.
    for (int battle = 1; battle <= 11; ++battle) {
        EXPECT_EQ(bonuses(win()) > 0, battle == 5 || battle == 10) << battle;
        EXPECT_EQ(Account()->support->applyCnt, std::min(battle, 10)) << "and no eleventh";
    }
    EXPECT_FALSE(Account()->support->histories.empty());
}

/// At the pond a day has five.
TEST_F(RoadAnswersTest, AVictoryOverMidnightTakesNoTryOfTheNewDay) {
    constexpr int32_t Pond = 20101, Stage = 20201010;
    // Midnight here is the next reset by the pond's own plan: the start of the running period and
    // a day on top.
    const int64_t midnight = PlanSchemaUtil::GetPeriodStart(StageRows().adventureData->worldPointResetPlan, Now()) + PlanSchemaUtil::OneDay;
    const auto win = [&](int64_t begins, int64_t ends) {
        TimeUtil::SyncTick(begins);
        GameRequest::EndAdventureBattle::RequestData won;
        won.battleSeed = Ask<GameRequest::StartAdventureBattle>({Pond, Stage})->battleSeed;
        won.stageRank = 1;
        won.actorRaces = {Account()->actors[0]->race};
        TimeUtil::SyncTick(ends);
        Ask<GameRequest::EndAdventureBattle>(won);
    };
    // Begun a minute before the reset and ended a minute after. Were it charged to the new day,
    // the fifth win below would already be the sixth try and be refused.
    win(midnight - 60'000, midnight + 60'000);
    for (int i = 0; i < 5; ++i) win(midnight + 120'000, midnight + 180'000);
    EXPECT_EQ(Refused<GameRequest::StartAdventureBattle>({Pond, Stage}), "Mission_NoBattleLeft");
}

TEST_F(RoadAnswersTest, AStoryToldBeforeCostsNothingAndCountsForNothing) {
    constexpr int32_t Point = 70010, Stage = 71002010, Chapter = 1002, Quests = 710020, Cheer = 1;
    const auto costs = [&](int32_t timesTold) {
        Prepare([&](TeamState& state) {
            const auto pack = std::make_shared<SpecialQuestPackSchema>();
            pack->teamId = state.team->_id;
            pack->type = Chapter;
            pack->gids = {Quests};
            pack->completedCnt = timesTold;
            // Replaces the whole list, so the second call keeps nothing of the first one's pack
            // and only timesTold differs.
            state.specialQuestPacks = {pack};
        });
        const int32_t before = Account()->team->energy;
        GameRequest::EndAdventureBattle::RequestData end;  // lost: no level brings any back
        end.battleSeed = Ask<GameRequest::StartAdventureBattle>({Point, Stage})->battleSeed;
        Ask<GameRequest::EndAdventureBattle>(end);
        return before - Account()->team->energy;
    };
    EXPECT_EQ(costs(0), 5);
    EXPECT_EQ(costs(1), 0);

    // The chapter still counts as told once, from costs(1) above. A win on a new stage would raise
    // applyCnt to 1; here it has to stay 0.
    Ask<GameRequest::UseRozoSupport>({Cheer});
    GameRequest::EndAdventureBattle::RequestData won;
    won.battleSeed = Ask<GameRequest::StartAdventureBattle>({Point, Stage})->battleSeed;
    won.stageRank = 1;
    won.actorRaces = {Account()->actors[0]->race};
    Ask<GameRequest::EndAdventureBattle>(won);
    EXPECT_EQ(Account()->support->applyCnt, 0) << "Kew cheers for what is new";
}

}  // namespace
}  // namespace game
