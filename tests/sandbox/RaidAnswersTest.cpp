/*
 * Plays one team's raid through the sandbox server, from the search for a card to the battle's
 * end, and then the hiring of other teams' heroes. Ask sends what should succeed, Refused what
 * should come back as an error key. A claimed win needs time to have passed since the start, so
 * the clock is moved between SetOut and End.
 */
#include <algorithm>

#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/GameType.h"
#include "data/RecordLists.h"
#include "sandbox/Battles.h"
#include "sandbox/Neighbours.h"
#include "server/requests/ArenaRequests.h"
#include "server/requests/RaidRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace GameRequest;

struct RaidAnswersTest : ServerFixture {
    static constexpr int64_t Minute = 60'000, Evening = 1797811200000;
    const int32_t first = GameType::Make(GameCategoryType::Raid, 1, 1);

    RaidAnswersTest() {
        // Shared by the whole process, hence the reset in the destructor. Above 0 it denies a win
        // claimed at the very moment of the start, which the first test relies on.
        Battles::shortest = 0.5;  // nobody wins in no time here
        TimeUtil::SyncTick(Evening);
        Prepare([](TeamState& state) { state.team->level = 20; });
        Ask<EnterRaid>({Empty, 1});
    }
    ~RaidAnswersTest() override { Battles::shortest = 0; }

    size_t Cards() { return Ask<EnterRaid>({Empty, 1})->cards.size(); }
    void SetOut() {
        const auto lead = Account()->actors[0];
        Ask<StartArenaBattle>({first, false, true, lead->race, Empty});
    }
    Ptr<EndArenaBattle::ResponseData> End(bool isWon) {
        const auto more = std::make_shared<EndArenaBattle::ExtraData>();
        // A claim far too high on purpose: the first test expects a score below 100,000,000, so
        // this number must not come back as the result.
        more->gameScore = 2'000'000'000;
        return Ask<EndArenaBattle>({false, isWon, more});
    }
};

TEST_F(RaidAnswersTest, OneAloneIsWonOnceAndPaysForItsCard) {
    const auto found = Ask<SearchRaidCard>({1, 1, false});
    EXPECT_EQ(found->freeSearchCount, 1);
    EXPECT_EQ(Refused<SearchRaidCard>({1, 1, false}), "Raid_NotPossible") << "one at a time";

    // Three tries at the same card. This one ends at the tick it began, so even a claimed win
    // gives 0; the second has its three minutes but is reported lost.
    SetOut();
    EXPECT_EQ(End(true)->result, 0) << "nobody wins before it has begun";
    SetOut();
    TimeUtil::SyncTick(Evening + 3 * Minute);
    EXPECT_EQ(End(false)->result, 0);
    EXPECT_EQ(Cards(), 1u) << "he waits for the next try";

    SetOut();
    TimeUtil::SyncTick(Evening + 6 * Minute);
    const auto won = End(true);
    EXPECT_EQ(won->result, 1);
    EXPECT_FALSE(won->rewards.empty());
    EXPECT_EQ(std::ranges::count(won->rewards, int32_t(GameResourceType::GuildExp), &GameResourceData::type), 0) << "he lives in no house";
    EXPECT_LT(won->score, 100'000'000);
    EXPECT_EQ(Cards(), 0u);
    EXPECT_EQ(Refused<EndArenaBattle>({false, 1, nullptr}), "Arena_NoResult");
}

TEST_F(RaidAnswersTest, HeroesForHireAreDressedAndAboutAsStrong) {
    const auto offered = Ask<GetArenaUserBots>({});
    ASSERT_EQ(offered->actors.size(), 10u) << "without friends";
    EXPECT_EQ(offered->teams.size(), offered->actors.size());
    EXPECT_FALSE(offered->items.empty());
    const auto all = Ask<GetArenaUserBots>({Empty, offered->teams[0]->_id});
    EXPECT_GT(all->actors.size(), 1u);
    EXPECT_EQ(all->teams.size(), 1u);

    const auto named = Ask<GetTeamIdsByName>({offered->teams[0]->name});
    ASSERT_FALSE(named->list.empty());
    List<String> asked = {teamId, "nobody"};
    for (int i = 0; i < 3; ++i) asked.push_back(Neighbours::All()[size_t(i)]->_id);
    // Five ids go out and three teams come back: the asker himself and the unknown id are left out
    // without an error.
    const auto people = Ask<GetArenaUserInfos>({first, asked});
    EXPECT_EQ(people->teams.size(), 3u);
    EXPECT_EQ(people->possibleTargetIds.size(), 2u) << "one of three is busy at any hour";
}

TEST_F(RaidAnswersTest, WhatAFriendHasLentCanBeHiredAndHisBookSaysSo) {
    // The login goes out for no team, so teamId is emptied first. The old value is in own before
    // lender is initialised, and the next line puts it back.
    const String own = std::exchange(teamId, Empty), lender = Ask<LoginTeam>({1, "moss", "secret", "", "Moss"})->team->_id;
    teamId = own;
    // Read before the hire and compared after it: this record has to keep the old hiredCnt while a
    // fresh Load shows one more.
    const Ptr<ActorSchema> hero = sandbox->GetAccounts().Load(lender)->actors[0];
    const auto ofLender = [&](const GetArenaUserBots::ResponseData& offered) {
        return std::ranges::count(offered.actors, lender, [](const auto& one) { return one->teamId; });
    };
    sandbox->Change(lender, [&](TeamSchema& team) { team.GetRaid()->AssignActorToOfficeSlot(1, hero->_id); });
    EXPECT_EQ(ofLender(*Ask<GetArenaUserBots>({})), 0) << "a stranger's";
    Prepare([&](TeamState& state) {
        state.team->friends.push_back(std::make_shared<FriendSchema>(FriendSchema{lender}));
        state.team->gold = 1'000'000;
    });
    ASSERT_EQ(ofLender(*Ask<GetArenaUserBots>({})), 1);

    const auto hired = std::make_shared<StartArenaBattle::ActorInfo>(
        StartArenaBattle::ActorInfo{hero->_id, lender, hero->race, hero->grade, hero->awkLevel, true});
    Ask<StartArenaBattle>({first, false, true, Account()->actors[0]->race, {hired}});
    EXPECT_EQ(sandbox->GetAccounts().Load(lender)->actors[0]->hiredCnt, hero->hiredCnt + 1);
}

}  // namespace
}  // namespace game
