/*
 * Plays two companies against one sandboxed server to check the life of a house: founding,
 * joining, handing over keys, its yards, its deeds, its weekly score and its purse. Ask and
 * Refused speak for the first company, Other and OtherRefused for the second, called moss, and
 * sandbox->Change edits a stored team where no request would do. What one player does is often
 * checked through the other's Sync. Time is moved with TimeUtil::SyncTick, and many tests put it
 * back because the clock outlives them.
 */
#include <gtest/gtest.h>

#include "account/guild/GuildApi.h"
#include "account/guild/GuildDeals.h"
#include "account/guild/GuildSyncUnit.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/AchievementProgressUpdater.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/PlanSchemaUtil.h"
#include "data/RankRecords.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "sandbox/GuildGrowth.h"
#include "sandbox/Neighbours.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/AchievementRequests.h"
#include "server/requests/ArenaRequests.h"
#include "server/requests/FriendRequests.h"
#include "server/requests/GuildRequests.h"
#include "server/requests/GuildSquareRequests.h"
#include "server/requests/RaidRequests.h"
#include "server/requests/ShopRequests.h"
#include "server/requests/TeamRequests.h"
#include "server/requests/WorldBossRequests.h"
#include "tests/sandbox/ServerFixture.h"

using namespace game;
using namespace game::GameRequest;

class HouseAnswersTest : public ServerFixture {
protected:
    // Both companies are raised before any test begins. The second one comes into being through
    // its first login, and the id from that answer is how later calls speak for it.
    HouseAnswersTest() {
        Grow(teamId);
        moss = FromJson<TeamState>(sandbox->Ask(LoginTeam::Path, Empty, ToJson(LoginTeam::RequestData{1, "moss", "secret", "", "Moss"})))
                   ->team->_id;
        Grow(moss);
    }
    void Grow(const String& id) {
        sandbox->Change(id, [](TeamSchema& team) {
            team.level = 40;
            team.gold = 1'000'000;
            team.crystal = 10'000;
        });
    }
    /// The same question, asked by the other player.
    template <class R>
    Ptr<typename R::ResponseData> Other(const typename R::RequestData& data) {
        return FromJson<typename R::ResponseData>(sandbox->Ask(R::Path, moss, ToJson(data)));
    }
    template <class R>
    std::string OtherRefused(const typename R::RequestData& data) {
        // Works as Refused does, with an empty text for success. Only a Refusal is turned into
        // text, so any other exception still fails the test.
        try {
            Other<R>(data);
            return "";
        } catch (const Refusal& refusal) {
            return refusal.what();
        }
    }
    // The door is half open unless a test says otherwise, so visitors become applicants and have
    // to be let in.
    String Found(const char* name, GuildOpenType door = GuildOpenType::HalfOpen) {
        return Ask<CreateGuild>({name, "We meet at the bridge", 1, int32_t(door), 1, 1, 1})->guild->_id;
    }
    // No house is named, so this can also be asked by a company that has none. The guildId of the
    // answer is then empty.
    Ptr<SyncGuild::ResponseData> Sync() { return Ask<SyncGuild>({Empty, int32_t(GuildSyncUnit::AllUnits), 0}); }
    Ptr<SyncGuild::ResponseData> OtherSync() { return Other<SyncGuild>({Empty, int32_t(GuildSyncUnit::AllUnits), 0}); }

    /// As the house's last deeds count them.
    int32_t TakenInAll() {
        constexpr int32_t HalfOfThem = 20101;
        // The progress of this one deed is the number of the house's deeds whose reward has been
        // taken: two completed deeds give 2.
        return AchievementContSchemaUtil::GetProgress(
            AchievementProgressUpdater::GetAchievement(Sync()->guild->achievements, *RowOf::Achievement(HalfOfThem)));
    }

    String moss;
};

TEST_F(HouseAnswersTest, WhoeverBeginsAnewLeavesHisHouseAndHisFriends) {
    const String house = Found("Old Oak", GuildOpenType::Open);
    Other<RequestGuildJoin>({house, false});
    // The friendship needs both sides: the second company invites and the first accepts.
    Other<InviteFriend>({teamId});
    Ask<AcceptFriendInvitation>({moss});
    ASSERT_TRUE(GuildApi::HasMember(Sync()->guild.get(), moss.View()));
    // Sent by the first company, but with the name and id of the second. Afterwards the second
    // must be gone from the member list and from the list of friends.
    Ask<BindTeam>({1, "moss", "secret", moss, 0, "", ""});
    EXPECT_FALSE(GuildApi::HasMember(Sync()->guild.get(), moss.View()));
    EXPECT_TRUE(Ask<GetFriends>({})->friends.empty());
}

/// What a house took before anybody counted is counted when its record is next read, and no more after that.
TEST_F(HouseAnswersTest, AnOldHouseGetsItsCountOnce) {
    const String house = Found("Old Oak");
    const auto deed = [](int32_t aid) { return AchievementContSchemaUtil::MakeHighInt(20, aid); };
    sandbox->Change(teamId, [&](TeamSchema& team) {
        // Two completed deeds and no entry for the count, as in a house stored before there was
        // one. Each deed is followed by its own progress entry.
        team.guild->achievements = {deed(20002), AchievementContSchemaUtil::Completed, deed(20003), AchievementContSchemaUtil::Completed};
    });
    // The first start has to work the count out as 2. The second finds it stored and must leave it
    // at 2, where counting again would give 4.
    for (int start = 0; start < 2; ++start) {
        // The old sandbox is destroyed before the next one opens the same state folder.
        sandbox.reset();
        sandbox = std::make_unique<Sandbox>(Sandbox::Options{.state = (home / "state").string(), .content = made.string()});
        EXPECT_EQ(TakenInAll(), 2);
    }
}

/// The road's houses once set everything up with its back to the visitor, and some were stored so.
TEST_F(HouseAnswersTest, AnOldHouseOfTheRoadTurnsItsThingsToTheYard) {
    const auto turned = [&](bool isForgotten) {
        int64_t count = 0;
        sandbox->Do([&](Caller& caller) {
            for (const auto& house : caller.Houses().All())
                for (const auto& square : house->squares)
                    for (const auto& place : square->places) {
                        // Counted before it is cleared, so one call can report how many things
                        // were turned and also set them back to 0.
                        count += place->rot != 0;
                        if (isForgotten) place->rot = 0;
                    }
        });
        return count;
    };
    const int64_t before = turned(true);
    // With nothing turned at the start, the comparison at the end would be 0 with 0 and prove
    // nothing.
    ASSERT_GT(before, 0);
    ASSERT_EQ(turned(false), 0);
    sandbox.reset();
    sandbox = std::make_unique<Sandbox>(Sandbox::Options{.state = (home / "state").string(), .content = made.string()});
    // Opening the stored houses again must turn as many things as were turned before they were
    // cleared.
    EXPECT_EQ(turned(false), before);
}

TEST_F(HouseAnswersTest, ACompanyFindsADoorThatOpensAndLeavesAgain) {
    const auto doors = Ask<GetRecommendedGuilds>({})->guilds;
    ASSERT_GE(doors.size(), 5u);
    const auto open = std::ranges::find(doors, int32_t(GuildOpenType::Open), &GuildSchema::openType);
    ASSERT_NE(open, doors.end());
    EXPECT_EQ((*open)->gcoin, 0) << "its purse is its own";
    const auto joined = Ask<RequestGuildJoin>({(*open)->_id, false});
    ASSERT_TRUE(joined->isMember);
    // The list of doors was fetched before joining, so the house must now have exactly one member
    // more than it shows there.
    EXPECT_EQ(joined->joinedGuild->members.size(), (*open)->members.size() + 1);
    EXPECT_EQ(Account()->team->guildId, (*open)->_id);
    EXPECT_FALSE(Account()->team->guild) << "no team keeps a copy of its house";
    // The login answer carries the house although the stored team has no copy of it, so it has to
    // be filled in for the answer.
    EXPECT_EQ(
        FromJson<TeamState>(sandbox->Ask(LoginTeam::Path, Empty, ToJson(LoginTeam::RequestData{1, "fern", "secret", "", ""})))->guild->name,
        (*open)->name);
    const auto people = Ask<GetGuildMemberRanking>({(*open)->_id, true});
    EXPECT_EQ(people->teams.size(), joined->joinedGuild->members.size());

    Ask<LeaveGuild>({(*open)->_id});
    EXPECT_TRUE(Sync()->guildId.empty());
    // Leaving starts a waiting time, and it applies even to the house that was just left.
    EXPECT_EQ(Refused<RequestGuildJoin>({(*open)->_id, false}), "Guild_PenaltyDelayRejoinNormal");
}

TEST_F(HouseAnswersTest, AHouseOfOnesOwnHasANameThatNobodyElseHas) {
    EXPECT_EQ(Refused<CheckGuildName>({"Two Kettles"}), "Guild_NameTaken");
    EXPECT_EQ(Refused<CheckGuildName>({"x"}), "Team_NameNotPossible");
    const int32_t gold = Account()->team->gold;
    const String house = Found("Lamplight House");
    EXPECT_EQ(Account()->team->gold, gold - 20000);
    EXPECT_EQ(Refused<CheckGuildName>({"Lamplight House"}), "Guild_NameTaken");
    // Differs from the taken name in one capital letter alone, so names are compared with regard
    // to case.
    EXPECT_EQ(Refused<CheckGuildName>({"LampLight House"}), "") << "it is its own";
    Ask<SetGuildNotice>({house, "Soup at six.\nBring spoons."});
    EXPECT_EQ(Sync()->guild->notice, "Soup at six.\nBring spoons.");
    EXPECT_EQ(Refused<CreateGuild>({"Another", "", 1, 1, 1, 1, 1}), "Guild_Changed") << "one house is enough";
}

TEST_F(HouseAnswersTest, TwoPlayersLiveTogetherAndKeysDecideWhoMayDoWhat) {
    const String house = Found("Lamplight House");
    // The house is half open, so asking leaves the second company an applicant. The next checks
    // rely on it still standing outside.
    EXPECT_FALSE(Other<RequestGuildJoin>({house, true})->isMember);
    EXPECT_EQ(OtherRefused<AcceptGuildJoin>({house, moss}), "Guild_NotMember") << "nobody lets himself in";
    EXPECT_TRUE(GuildApi::HasApplicant(Sync()->guild.get(), moss.View()));
    Ask<AcceptGuildJoin>({house, moss});
    // The first acceptance used the application up, so there is nothing left to accept.
    EXPECT_EQ(Refused<AcceptGuildJoin>({house, moss}), "Guild_Changed");
    EXPECT_EQ(OtherSync()->team->guildId, house);
    EXPECT_TRUE(OtherSync()->team->guildApplId.empty());

    EXPECT_EQ(OtherRefused<SetGuildNotice>({house, "Mine"}), "Guild_NoPermission");
    Ask<SetGuildViceMaster>({house, moss, true});
    // The notice refused to a plain member two steps earlier is accepted from a vice master.
    EXPECT_EQ(OtherRefused<SetGuildNotice>({house, "Ours"}), "");
    Ask<SetGuildMemberPosition>({house, moss, 9});
    EXPECT_EQ(Refused<SetGuildMemberPosition>({house, teamId, 9}), "Guild_Changed") << "there is one such place";
    // A vice master can't put the keyholder out. The same request succeeds below, once the keys
    // have changed hands.
    EXPECT_EQ(OtherRefused<RemoveGuildMember>({house, teamId}), "Guild_NoPermission");
    Ask<SetGuildMaster>({house, moss});
    EXPECT_EQ(Refused<SetGuildName>({house, "Later"}), "Guild_NoPermission");
    EXPECT_EQ(OtherRefused<LeaveGuild>({house}), "Guild_NoPermission") << "whoever has the keys hands them over first";

    Other<RemoveGuildMember>({house, teamId});
    EXPECT_TRUE(Sync()->guildId.empty());
    EXPECT_EQ(Refused<SetGuildNotice>({house, "Still here"}), "Guild_NotMember");
    // Being put out brings a waiting time as well, not just leaving of one's own will.
    EXPECT_GT(Account()->team->guildJoinAllowTime, Now());
    EXPECT_EQ(Account()->team->mails.back()->title, "$GuildPutOut") << "he may have been away";
    Other<RemoveGuild>({house});
    EXPECT_EQ(Ask<FindGuildById>({house, 0})->guild, nullptr);
    EXPECT_EQ(Refused<CheckGuildName>({"Lamplight House"}), "") << "the name is free again";
}

TEST_F(HouseAnswersTest, WhoeverIsLeftGetsTheKeysOfAKeyholderWhoHasGone) {
    const int64_t now = Now();
    // The keyholder is first away too long and then deleted. The deletion has to come last, since
    // it ends the company that founds the house in both rounds.
    for (const bool isDeleted : {false, true}) {
        const String house = Found(isDeleted ? "Second Key" : "First Key", GuildOpenType::Open);
        sandbox->Change(teamId, [](TeamSchema& team) {
            // A neighbour whom nobody plays is made vice master and so stands nearer to the keys
            // than moss. The keys must pass him by and go to the company that is played.
            const String& unplayed = Neighbours::All()[0]->_id;
            GuildApi::AddMemberLocal(*team.guild, unplayed, Now());
            team.guild->viceMasterIds = {unplayed};
        });
        // Clears the waiting time left over from the round before, which would otherwise keep moss
        // from joining again.
        sandbox->Change(moss, [](TeamSchema& team) { team.guildJoinAllowTime = 0; });
        Other<RequestGuildJoin>({house, false});
        EXPECT_EQ(OtherSync()->guild->masterId, teamId);
        // In the other round the clock goes one day beyond the longest absence that a keyholder is
        // allowed.
        if (isDeleted) Ask<DeleteTeam>({});
        else TimeUtil::SyncTick(now + GuildRows().masterMaxAllowAbsenceTime + PlanSchemaUtil::OneDay);
        EXPECT_EQ(OtherSync()->guild->masterId, moss) << isDeleted;
        TimeUtil::SyncTick(now);
        Other<RemoveGuild>({house});
        sandbox->Change(teamId, [](TeamSchema& team) { team.guildJoinAllowTime = 0; });
    }
}

TEST_F(HouseAnswersTest, WhoeverComesToAnOpenHouseWalksIn) {
    const struct {
        GuildOpenType door;
        // The founder is counted among the members. An open door therefore gives 2 members, a
        // half-open one 1 member and 1 applicant, and a closed one the founder alone.
        size_t members, applicants;
    } cases[] = {{GuildOpenType::Open, 2, 0}, {GuildOpenType::HalfOpen, 1, 1}, {GuildOpenType::Closed, 1, 0}};
    for (const auto& c : cases) {
        const String house = Found("Lamplight House", c.door);
        const auto guild = Sync()->guild;
        EXPECT_EQ(guild->members.size(), c.members) << int32_t(c.door);
        EXPECT_EQ(guild->appls.size(), c.applicants) << int32_t(c.door);
        Ask<RemoveGuild>({house});
        // No waiting time may carry over, for the next case founds a house at once.
        sandbox->Change(teamId, [](TeamSchema& team) { team.guildJoinAllowTime = 0; });
    }
}

TEST_F(HouseAnswersTest, WhoeverHasKnockedAtTwoDoorsMovesInOnce) {
    const String house = Found("Lamplight House");
    Other<CreateGuild>({"Other House", "We meet below it", 1, int32_t(GuildOpenType::HalfOpen), 1, 1, 1});
    const String visitor = Sync()->guild->appls.at(0)->teamId;
    // The same visitor has to stand at both doors, otherwise an empty list at the second house
    // would say nothing about the acceptance at the first.
    ASSERT_EQ(OtherSync()->guild->appls.at(0)->teamId, visitor);
    Ask<AcceptGuildJoin>({house, visitor});
    EXPECT_TRUE(OtherSync()->guild->appls.empty());
}

TEST_F(HouseAnswersTest, AYardHoldsOnlyWhatTheHouseHas) {
    const String house = Found("Lamplight House");
    const auto at = [](int32_t place, int32_t type) {
        return std::make_shared<GuildSquarePlaceSchema>(GuildSquarePlaceSchema{place, type, 90});
    };
    // The house is given a single ornament of type 1001. Two of them in the yard are thus one too
    // many, and 1002 isn't there at all.
    sandbox->Change(teamId, [](TeamSchema& team) { GuildApi::IncGuildOrnament(*team.guild, 1001, 0); });
    EXPECT_EQ(Refused<SetGuildSquarePlaces>({house, 101, {at(4, 1001), at(5, 1001)}}), "Guild_Changed");
    EXPECT_EQ(Refused<SetGuildSquarePlaces>({house, 101, {at(4, 1002)}}), "Guild_Changed");
    Ask<SetGuildSquarePlaces>({house, 101, {at(4, 1001)}});
    ASSERT_EQ(Sync()->guildSquares.size(), 1u);
    EXPECT_EQ(GuildApi::GetGuildOrnamentAtPlace(Sync()->guildSquares[0].get(), 4), 1001);
    // A yard that the house doesn't own can't be chosen, just as an ornament that it doesn't own
    // can't be set up.
    EXPECT_EQ(Refused<SetGuildSquare>({house, 601}), "Guild_Changed");
}

TEST_F(HouseAnswersTest, TheRoadBehaves) {
    const auto doors = Ask<GetRecommendedGuilds>({})->guilds;
    const auto half = std::ranges::find(doors, int32_t(GuildOpenType::HalfOpen), &GuildSchema::openType);
    ASSERT_NE(half, doors.end());
    // A half-open house on the road takes the application but doesn't let the company in at once.
    // That happens within the next hour, with no further request to join.
    EXPECT_FALSE(Ask<RequestGuildJoin>({(*half)->_id, true})->isMember);
    EXPECT_TRUE(Sync()->guildId.empty());
    EXPECT_EQ(Other<GetInvitedGuilds>({})->guilds.size(), 1u) << "somebody asks who lives nowhere";
    const int64_t now = Now();
    TimeUtil::SyncTick(now + PlanSchemaUtil::OneHour);
    EXPECT_EQ(Sync()->guildId, (*half)->_id) << "its keyholder has opened";
    TimeUtil::SyncTick(now);
}

TEST_F(HouseAnswersTest, AWonRaidCountsForTheHouse) {
    const String house = Found("Lamplight House");
    EXPECT_EQ(Sync()->guildScore, 0);
    EXPECT_EQ(Sync()->guildRank, 0) << "no place without a point";
    Ask<EnterRaid>({Empty, 1});
    Ask<SweepRaid>({Ask<SearchRaidCard>({1, 1, false})->card->id});
    // The score of the member's own week. The house's total must equal it below, as nobody else
    // has added anything.
    const int32_t score = Sync()->guildMemberWeeklyAchievementScore;
    EXPECT_GT(score, 0);
    EXPECT_EQ(Ask<EnterMainViews>({})->guildMemberWeeklyAchievementScore, score) << "at home it is no less";
    EXPECT_EQ(Sync()->guildScore, score);
    EXPECT_GT(Sync()->guildRank, 0);
    EXPECT_EQ(Ask<GetGuildMemberRanking>({house, true})->ranks.at(0)->s, score);
    Ask<RemoveGuild>({house});
    const int64_t now = Now();
    // Moves an hour on, so that a new house can be founded after the old one was given up.
    TimeUtil::SyncTick(now + PlanSchemaUtil::OneHour);
    Found("Moth and Hammer");
    EXPECT_EQ(Sync()->guildMemberWeeklyAchievementScore, score) << "his own week goes on where he moves in next";
    // The member's points move with him, but the new house itself begins at 0.
    EXPECT_EQ(Sync()->guildScore, 0);
    TimeUtil::SyncTick(now);

    const auto* week = AchievementRows().FindAchievementSetData(AchievementSetType::GuildMemberWeeklyAchievement);
    const AchievementData& first = *week->achievementDatas.at(0);
    // The target is read from the row, so the sweeps that follow go on until the score reaches it,
    // however much one raid is worth.
    const int32_t asked = first.GetTargetProgress();
    while (Sync()->guildMemberWeeklyAchievementScore < asked) Ask<SweepRaid>({Ask<SearchRaidCard>({1, 1, false})->card->id});
    EXPECT_FALSE(Ask<CompleteAchievement>({first.aid})->rewards.empty()) << "the week pays him, too";
}

TEST_F(HouseAnswersTest, AWeeksHouseworkIsPaidToWhoeverNeverLookedAtItsList) {
    Found("Moth and Hammer");
    const AchievementData& first =
        *AchievementRows().FindAchievementSetData(AchievementSetType::GuildMemberWeeklyAchievement)->achievementDatas[0];
    Ask<EnterRaid>({Empty, 1});
    // Earns enough for the first reward and then stops without claiming it. The claim is left to
    // the login a week later.
    while (Ask<EnterMainViews>({})->guildMemberWeeklyAchievementScore < first.GetTargetProgress())
        Ask<SweepRaid>({Ask<SearchRaidCard>({1, 1, false})->card->id});
    const int64_t now = Now();
    // The login takes place in the following week, and its answer must already hold the letter for
    // the week that has ended.
    TimeUtil::SyncTick(now + 7 * PlanSchemaUtil::OneDay);
    const Ptr<TeamSchema> team = Ask<LoginTeam>({1, "fern", "secret", "", "Fern"})->team;
    TimeUtil::SyncTick(now);
    // Both the title and the kind of reward must match, so a letter about other deeds doesn't
    // pass.
    EXPECT_TRUE(std::ranges::any_of(team->mails, [&first](const auto& letter) {
        return letter->title == "$DeedsReward" && FindRecord(letter->rewardGens, &RewardGenData::type, first.rewardGens[0]->type);
    }));
}

TEST_F(HouseAnswersTest, OnlyWhoLivesThereBeginsAHousesListAnew) {
    // Ends whatever session the process still has. If answering the request created one, the check
    // after it would show that.
    Session::End();
    EXPECT_EQ(Refused<ResetGuildAchievementsByTime>({Found("Moth and Hammer")}), "");
    EXPECT_FALSE(Session::HasInstance()) << "servers have no player of their own";
    EXPECT_EQ(Refused<ResetGuildAchievementsByTime>({"another house"}), "Guild_NotMember");
}

TEST_F(HouseAnswersTest, AHousesDeedAboveALoweredTargetCanBeClaimed) {
    constexpr int32_t SecondLevel = 20002;
    const String house = Found("Moth and Hammer");
    sandbox->Change(teamId, [](TeamSchema& team) {
        const auto set = int32_t(AchievementSetType::GuildAchievement);
        // Progress stands at 5 but isn't marked as completed, although the target is lower. The
        // claim is refused until a login has looked at the targets again.
        team.guild->achievements = {AchievementContSchemaUtil::MakeHighInt(set, SecondLevel), 5};  // 2 now
    });
    EXPECT_NE(Refused<CompleteGuildAchievement>({house, SecondLevel}), "");
    Ask<LoginTeam>({1, "fern", "secret", "", "Fern"});
    EXPECT_EQ(Refused<CompleteGuildAchievement>({house, SecondLevel}), "");
}

TEST_F(HouseAnswersTest, AGreatBossCountsForTheHouseAsRaidsDoAndNotByHisScore) {
    Found("Moth and Hammer");
    const auto season = Ask<EnterWorldBoss>({})->entry->season;
    const auto hero = Account()->actors.at(0);
    Ask<StartArenaBattle>({GameType::Make(GameCategoryType::WorldBoss, season, 1), false, true, hero->race, Empty});
    // 3 * 60'000 milliseconds let three minutes pass between the start of the battle and the
    // report of its end.
    TimeUtil::SyncTick(Now() + 3 * 60'000);
    const auto told = std::make_shared<EndArenaBattle::ExtraData>();
    told->gameScore = 1200;
    told->actorRecords.push_back(
        std::make_shared<EndArenaBattle::ActorRecord>(EndArenaBattle::ActorRecord{hero->_id, hero->race, 5000, 700, 90}));
    Ask<EndArenaBattle>({false, 1, told});
    // The battle reported a gameScore of 1200, yet the week grows by 20, so the score isn't what
    // is added.
    EXPECT_EQ(Sync()->guildMemberWeeklyAchievementScore, 20);
}

TEST_F(HouseAnswersTest, ThePubSellsToTheHouseAndLendsItsYards) {
    constexpr int32_t Yard = 102;
    const String house = Found("Lamplight House");
    Other<RequestGuildJoin>({house, true});
    Ask<AcceptGuildJoin>({house, moss});
    sandbox->Change(teamId, [](TeamSchema& team) {
        // Enough for one yard but not for every yard after it, which the search for a dearer one
        // below depends on.
        team.guild->gcoin = 1500;
        GuildGrowth::AddLore(*team.guild, 1'000'000, Now());
    });
    constexpr int32_t SecondLevel = 20002;
    EXPECT_EQ(Other<CompleteGuildAchievement>({house, SecondLevel})->rewards[0]->point,
              RowOf::Achievement(SecondLevel)->rewardGens[0]->point->min);
    EXPECT_EQ(Refused<CompleteGuildAchievement>({house, SecondLevel}), "Guild_Changed") << "once, though both press";
    // Both companies pressed for the same reward, and the count shows that it was taken in once.
    EXPECT_EQ(TakenInAll(), 1);
    // This shelf is kept for the whole test. Both players buy from what they saw here, even after
    // the other has changed the house.
    const Ptr<ShopSchema> shelf = Ask<RefreshShop>({house, int32_t(ShopType::GuildPub)})->newShop;
    ASSERT_TRUE(shelf);
    const auto yard = std::ranges::find(shelf->products, Yard, &GameResourceData::guildSquare);
    ASSERT_NE(yard, shelf->products.end());
    BuyShopProduct::RequestData wish;
    wish.guildId = house;
    wish.shopType = int32_t(ShopType::GuildPub);
    wish.productId = (*yard)->tag;
    wish.buyCnt = 1;
    // The three times tell the server which state of the shelf the buyer was looking at, so they
    // are copied from the shelf and not made up.
    wish.lastResetTime = shelf->lastResetTime;
    wish.lastRefreshTime = shelf->lastRefreshTime;
    wish.lastOpenTime = shelf->lastOpenTime;
    const int32_t purse = OtherSync()->guild->gcoin;
    const auto price = RowOf::Shop(wish.shopType)->GetPriceByProductId(wish.productId, (*yard)->stock, Now(), false);
    Other<BuyShopProduct>(wish);
    const Ptr<GuildSchema> after = OtherSync()->guild;
    EXPECT_EQ(after->gcoin, purse - price->point) << "it is paid from the house's purse";
    EXPECT_TRUE(GuildApi::HasGuildSquare(after.get(), Yard));
    EXPECT_EQ(Refused<BuyShopProduct>(wish), "Guild_Changed") << "both wanted it, and he still sees it there";
    // Looks for a yard that the old purse could have paid and the new one can't. With 1500 before
    // and 600 spent, 900 remain, and a price from 901 to 1500 would fit.
    const auto dearer = std::ranges::find_if(shelf->products, [&](const auto& thing) {
        const auto cost = RowOf::Shop(wish.shopType)->GetPriceByProductId(thing->tag, thing->stock, Now(), false);
        return thing->guildSquare != 0 && cost->point > after->gcoin && cost->point <= purse;
    });
    ASSERT_NE(dearer, shelf->products.end());
    BuyShopProduct::RequestData second = wish;
    second.productId = (*dearer)->tag;
    EXPECT_EQ(Refused<BuyShopProduct>(second), "Guild_Changed") << "the purse that he sees has been spent";
    const int64_t now = Now();
    // A day of the lease has to pass first. Right after the extension a second one is refused,
    // because too much time is left.
    TimeUtil::SyncTick(now + PlanSchemaUtil::OneDay);
    const int64_t end = GuildApi::GetGuildSquareExpireTime(after.get(), Yard);
    EXPECT_GT(Ask<ExtendGuildSquareExpireTime>({house, Yard, wish.shopType, wish.productId})->expireTime, end);
    // The lease is priced from the house as it was before the extension, and the purse must have
    // gone down by exactly that sum.
    EXPECT_EQ(Sync()->guild->gcoin, after->gcoin - GuildDeals::LeaseOf(after.get(), GameResourceType::GuildSquare, Yard).cost)
        << "to stay it costs less";
    EXPECT_EQ(Refused<ExtendGuildSquareExpireTime>({house, Yard, wish.shopType, wish.productId}), "Shop_NotOnSale") << "enough is left";
    TimeUtil::SyncTick(now);
}

/// In a new week the shelf is full again, but a house has no use for a second yard, nor for a sixth bench.
TEST_F(HouseAnswersTest, TheHousePaysOnlyForWhatItCanUse) {
    constexpr int32_t Purse = 1'000'000;
    const String house = Found("Full Shelf");
    sandbox->Change(teamId, [](TeamSchema& team) {
        team.guild->gcoin = Purse;
        GuildGrowth::AddLore(*team.guild, 1'000'000, Now());
    });
    const int64_t now = Now();
    const auto buy = [&](const auto& isWanted, int32_t count) {
        // Fetches the shelf anew for each purchase, so its times are current in whichever week it
        // is called. The product asked for must be on it, since the result of the search is used
        // directly.
        const Ptr<ShopSchema> shelf = Ask<RefreshShop>({house, int32_t(ShopType::GuildPub)})->newShop;
        const auto thing = std::ranges::find_if(shelf->products, isWanted);
        BuyShopProduct::RequestData wish;
        wish.guildId = house;
        wish.shopType = int32_t(ShopType::GuildPub);
        wish.productId = (*thing)->tag;
        wish.buyCnt = count;
        wish.lastResetTime = shelf->lastResetTime;
        wish.lastRefreshTime = shelf->lastRefreshTime;
        wish.lastOpenTime = shelf->lastOpenTime;
        return Refused<BuyShopProduct>(wish);
    };
    const auto isYard = [](const auto& thing) { return thing->guildSquare == 102; };
    const auto isSign = [](const auto& thing) { return thing->guildMark == 7; };
    int32_t ornament = 0;
    const auto isOrnament = [&](const auto& thing) {
        // Settles on the first ornament it comes across and from then on accepts that one alone,
        // so the later weeks buy more of the same kind.
        if (ornament == 0 && thing->guildOrnament != 0) ornament = thing->guildOrnament;
        return ornament != 0 && thing->guildOrnament == ornament;
    };
    EXPECT_EQ(buy(isYard, 1), "");
    EXPECT_EQ(buy(isSign, 1), "");
    // Owned goes 0, 3, 4, 5: three pieces in the first week and one in each of the next two. In
    // weeks four and five the limit of 5 has been reached and the purchase is refused.
    for (int week = 1, owned = 0; week < 6; ++week) {
        TimeUtil::SyncTick(now + 7 * week * PlanSchemaUtil::OneDay);
        // Read after the clock has moved and before the two refusals, so the comparison below
        // shows that neither of them cost the house anything.
        const int64_t purse = Sync()->guild->gcoin;
        EXPECT_EQ(buy(isYard, 1), "Guild_Changed");
        EXPECT_EQ(buy(isSign, 1), "Guild_Changed");
        EXPECT_EQ(Sync()->guild->gcoin, purse);
        const bool hasRoom = owned < 5;
        const int32_t count = owned == 0 ? 3 : 1;
        EXPECT_EQ(buy(isOrnament, count), hasRoom ? "" : "Guild_Changed") << owned;
        owned += hasRoom ? count : 0;
        EXPECT_EQ(GuildApi::GetGuildOrnamentCnt(Sync()->guild.get(), ornament), owned);
    }
    TimeUtil::SyncTick(now);
}
