/*
 * Speaks to the sandbox server in raw requests, and checks that claims beyond the rules are
 * refused, cut down or left unpaid. The tests act as the company in teamId, and several swap it
 * with std::exchange, so who is asking depends on where the swap stands. Prepare writes a starting
 * state, Ask and Refused send the requests, and Account or GetAccounts show what was kept
 * afterwards. Battles::shortest lives outside the fixture's sandbox, so the tests that raise it
 * put it back to 0.
 */
#include <future>
#include <numeric>

#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/GameType.h"
#include "data/HeroRecords.h"
#include "data/PvpRecords.h"

#include "engine/base/Log.h"
#include "engine/net/SocketIo.h"
#include "sandbox/Battles.h"
#include "sandbox/Neighbours.h"
#include "sandbox/RoadNames.h"
#include "sandbox/chat/Silence.h"
#include "sandbox/live/LiveServer.h"
#include "server/requests/AdventureRequests.h"
#include "server/requests/ArenaRequests.h"
#include "server/requests/ChatRequests.h"
#include "server/requests/FlagPvpRequests.h"
#include "server/requests/FriendRequests.h"
#include "server/requests/ManorRequests.h"
#include "server/requests/MinigameRequests.h"
#include "server/requests/RaidRequests.h"
#include "server/requests/ShopRequests.h"
#include "server/requests/SpecialQuestRequests.h"
#include "server/requests/SurvivalPvpRequests.h"
#include "server/requests/TeamRequests.h"
#include "server/requests/WorldBossRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace GameRequest;

/// What players have tried who speak the protocol.
class LiarsTest : public ServerFixture {
protected:
    // Logs in without a team id and gives back the id of the company in the reply. It leaves
    // teamId alone, so a test that wants to speak as the new company has to assign the result
    // itself.
    String Found(const char* account, const String& name) {
        return FromJson<LoginTeam::ResponseData>(
                   sandbox->Ask(LoginTeam::Path, Empty, ToJson(LoginTeam::RequestData{1, account, "secret", "", name})))
            ->team->_id;
    }
    /// From now on, with all accounts.
    void ServeStrangers() {
        // A plain assignment would build the new sandbox while the old one was still held. Letting
        // go first keeps two of them from working on the same state folder at once.
        sandbox = nullptr;
        sandbox =
            std::make_unique<Sandbox>(Sandbox::Options{.state = (home / "state").string(), .content = made.string(), .forStrangers = true});
    }
    // Reads the stored account and not a reply, so it shows the name that was really kept.
    String NameOf(const String& team) const { return sandbox->GetAccounts().Load(team)->team->name; }
};

TEST_F(LiarsTest, NobodyIsCalledLikeSomebodyElse) {
    // The names of the neighbours count as taken too, in both spellings: as they stand and in the
    // Korean form from RoadNames.
    const String neighbour = Neighbours::All()[0]->name;
    const struct {
        String name;
        const char* verdict;
    } cases[] = {{"Moss", "ok"},
                 {"등불 아홉", "ok"},
                 {"fern", "used"},
                 {"Operator", "used"},
                 {"The Operator", "used"},
                 {"operator.", "used"},
                 {"_0p\u00E8rator7_", "used"},
                 {"\u043Eperator", "used"},  // a Cyrillic o
                 {"Cooperator", "ok"},
                 {"F\u0435rn", "used"},  // a Cyrillic e
                 {"F\u00EBrn", "used"},
                 {"Ferns", "ok"},
                 {neighbour, "used"},
                 {RoadNames::InKorean(neighbour), "used"},
                 {"", "invalid"},
                 {"Fern#1234", "invalid"},
                 {"Fern ", "invalid"},
                 {"Fe\u200Brn", "invalid"},
                 {"\u202Enref", "invalid"},
                 {"seventeen letters", "invalid"}};
    // The questions below must come from somebody other than Fern, whose own name would be "ok" to
    // him. The exchange makes the new company the asker and keeps Fern's id for later.
    const String fern = std::exchange(teamId, Found("liar", "Operator"));
    for (const auto& c : cases) EXPECT_EQ(Ask<VerifyTeamName>({c.name})->result, c.verdict) << c.name;
    EXPECT_TRUE(NameOf(teamId).starts_with("Lamplighter")) << "whoever founds a company gets a free name";
    const String another = Found("another", "");
    // An empty wish gets the same free name, with a number because the company founded above
    // already bears it.
    EXPECT_EQ(NameOf(another), "Lamplighter 2");

    teamId = fern;
    EXPECT_EQ(Ask<VerifyTeamName>({"fern"})->result, "ok") << "it is his own";
    EXPECT_NE(Ask<LoginTeam>({1, "double", "secret", "", "fern"})->team->name, "fern") << "but not his second company's";
    Ask<BindTeam>({1, "fern", "secret", fern, 0, "", ""});  // he begins anew
    teamId = another;
    EXPECT_EQ(Ask<VerifyTeamName>({"Fern"})->result, "ok") << "nobody plays it any more";
    EXPECT_EQ(Refused<ChangeTeamCountry>({std::string(900, 'x')}), "BadRequest");
}

TEST_F(LiarsTest, ThreeNewCompaniesSilenceNobody) {
    const String victim = std::exchange(teamId, Empty);
    // An end of 0 means that no silence is in force at this moment.
    const auto isSilenced = [&] { return Silence::Of(sandbox->GetAccounts(), victim, Now()).end != 0; };
    // Six reports come in two rounds. The first three are from companies that have won nothing;
    // the next three come after a login with the same account names and five won battles each. The
    // check before each report shows that five aren't enough, and the one after the loop that the
    // sixth is.
    for (const bool haveComeFar : {false, true})
        for (const char* account : {"a", "b", "c"}) {
            EXPECT_FALSE(isSilenced());
            teamId = Found(account, "");
            if (haveComeFar) WinBattles(5);
            Ask<ChatReport>({victim});
        }
    EXPECT_TRUE(isSilenced());
    EXPECT_EQ(Refused<ChatReport>({"nobody"}), "BadRequest");
}

TEST_F(LiarsTest, WhoeverIsFullOfFriendsGetsNoMore) {
    const String asking = Found("moss", "Moss");
    Prepare([](TeamState& state) {
        // The ids run from "0" to "29", so thirty invitations are waiting already and Moss would
        // be the thirty-first.
        for (int i = 0; i < 30; ++i) {
            state.team->inviters.push_back(std::make_shared<FriendSchema>());
            state.team->inviters.back()->id = std::to_string(i);
        }
    });
    // The swap has to come after Prepare, which fills the list of the company in teamId. Done
    // earlier, it would have filled Moss's own list instead.
    const String full = std::exchange(teamId, asking);
    EXPECT_EQ(Refused<InviteFriend>({full}), "Friend_ManyAskThem");
}

TEST_F(LiarsTest, ASignInElsewhereEndsTheOldKey) {
    const String key = sandbox->Live().NewKey(teamId);
    EXPECT_TRUE(sandbox->Live().Opens(teamId, key.View()));
    // Nothing but this login stands between the two checks of the same key, so it alone must have
    // ended it.
    Ask<LoginTeam>({1, "fern", "secret", "", ""});
    EXPECT_FALSE(sandbox->Live().Opens(teamId, key.View()));
}

TEST_F(LiarsTest, NoGreatBossWaitsForWhoeverHasJustBegun) {
    constexpr int32_t Season = 1, Hardest = 10;
    // Each difficulty from 1 to 10 is tried by itself, so a gap at a single one would show, with
    // its number in the message.
    for (int32_t difficulty = 1; difficulty <= Hardest; ++difficulty) {
        const int32_t type = GameType::Make(GameCategoryType::WorldBoss, Season, difficulty);
        EXPECT_EQ(Refused<StartArenaBattle>({type, false, true, 1, Empty}), "Arena_NotPossible") << difficulty;
    }
}

/// What its first heroes can do to him takes longer.
TEST_F(LiarsTest, NoGreatBossFallsAtOnceToWhoeverIsAlone) {
    // This value outlives the test, so the last line sets it back to 0 for those that run after
    // it.
    Battles::shortest = 0.5;
    Prepare([](TeamState& state) {
        state.team->level = 30;
        for (const auto& hero : state.actors) hero->level = 20;
    });
    constexpr int32_t Hardest = 9;
    const int32_t season = Ask<EnterWorldBoss>({})->entry->season, race = Account()->actors[0]->race;
    // Begins a battle, lets the given time pass and then claims a win with the same huge numbers
    // each time. Only the seconds and the difficulty differ between calls, so they decide the
    // outcome.
    const auto winAfter = [&](int64_t seconds, int32_t difficulty) {
        Ask<StartArenaBattle>({GameType::Make(GameCategoryType::WorldBoss, season, difficulty), false, true, race, Empty});
        // Moves the clock instead of waiting: 170 seconds become 170,000 milliseconds added to
        // Now().
        TimeUtil::SyncTick(Now() + seconds * 1000);
        const auto told = std::make_shared<EndArenaBattle::ExtraData>();
        told->gameScore = 1'000'000;
        told->actorRecords.push_back(
            std::make_shared<EndArenaBattle::ActorRecord>(EndArenaBattle::ActorRecord{Account()->actors[0]->_id, race, 900'000'000, 0, 0}));
        return Ask<EndArenaBattle>({false, 1, told});
    };
    // Nine seconds are too few for difficulty 9, and the claimed win comes back as 0.
    EXPECT_EQ(winAfter(9, Hardest)->result, 0);
    const auto won = winAfter(170, 1);
    EXPECT_EQ(won->result, 1);
    // The win after 170 seconds stands, but the number doesn't: 900,000,000 was claimed, and less
    // than a ninth of it is credited.
    EXPECT_LT(won->myTotalDamageDealtScore, 100'000'000);
    Battles::shortest = 0;
}

TEST_F(LiarsTest, WhatIsShutForPlayersIsShutForThoseWhoSpeakTheProtocol) {
    constexpr int32_t League = 1, Manor = 1, Story = 1002;
    EXPECT_EQ(Refused<AssignFlagPvpTier>({League, Empty}), "ContentsLocked");
    EXPECT_EQ(Refused<AssignSurvivalPvpTier>({}), "ContentsLocked");
    EXPECT_EQ(Refused<StartManorDefenseBattle>({Manor, 0}), "ContentsLocked");
    EXPECT_EQ(Refused<AcceptSpecialQuestPack>({Story, 0}), "SpecialQuest_NotAcceptable");
    Prepare([](TeamState& state) { state.team->level = 40; });
    // Only the lock has to be gone at level 40. The request may still be refused on other grounds,
    // so the test doesn't ask for success.
    EXPECT_NE(Refused<AssignFlagPvpTier>({League, Empty}), "ContentsLocked");
}

TEST_F(LiarsTest, NobodyPaysAgainForWhatHeHasntTaken) {
    const auto pay = [this](const char* product) { return Ask<BuyAtStandInStore>({product})->receipt; };
    const String receipt = pay("kew_breakfast");
    // As long as the goods haven't been taken, paying again gives back the first receipt and not a
    // second one. Another product, such as "amber_1" below, gets a receipt of its own.
    EXPECT_EQ(pay("kew_breakfast"), receipt);
    EXPECT_EQ(Refused<BuyAtStandInStore>({"kew_supper"}), "Shop_SoldOut") << "one of them at a time";
    EXPECT_NE(pay("amber_1"), receipt);
    // Redeems the receipt. From here on the same breakfast is sold out, where before it was
    // answered with the old receipt.
    Ask<BuyCashShopProduct>({receipt, 0});
    EXPECT_EQ(Refused<BuyAtStandInStore>({"kew_breakfast"}), "Shop_SoldOut");
}

TEST_F(LiarsTest, WordsThatNobodyKnowsFillNoLog) {
    const LogCapture log;
    std::promise<void> opened, answered;
    const auto stranger = engine::ConnectSocket("http://127.0.0.1:" + std::to_string(sandbox->Live().Port()) + "/socket.io/",
                                                {.opened = [&] { opened.set_value(); }, .closed = {}, .failed = {}, .event = {}});
    opened.get_future().wait();
    // Each name has 1,008 characters, so writing them all out would take over 2,000,000, far
    // beyond the 100,000 allowed below. The leading line break would let a name pass for a log
    // entry of its own if it were written as it came.
    for (int i = 0; i < 2000; ++i) stranger->Emit("\nforged " + std::string(1000, 'x'), {});
    // Messages on one socket arrive in order, so the answer to this one shows that the 2,000
    // before it have come through. Without the wait the log would be measured too early.
    stranger->Emit("policy", {}, [&](const auto&) { answered.set_value(); });
    answered.get_future().wait();
    stranger->Close();
    EXPECT_FALSE(log.Has("\nforged"));
    EXPECT_LT(log.Text().size(), 100'000u);
}

TEST_F(LiarsTest, OnlyAStorysOwnStopsBeginAnewWithIt) {
    constexpr int32_t DryPost = 101, OfTheStory = 70010, Chapter = 1002, Quests = 710020;
    Prepare([](TeamState& state) {
        const auto pack = std::make_shared<SpecialQuestPackSchema>();
        pack->teamId = state.team->_id;
        pack->type = Chapter;
        pack->gids = {Quests};
        // The story was accepted one second ago, so there is something to cancel.
        pack->lastAcceptTime = Now() - 1000;
        state.specialQuestPacks = {pack};
        for (const int32_t point : {DryPost, OfTheStory}) state.adventure->GetWorldPoint(point)->SetRank(1, 0);
    });
    // The request names both stops, and both stand at rank 1. The server must pick out the story's
    // own by itself and leave the other as it was.
    Ask<CancelSpecialQuestPack>({Chapter, {DryPost, OfTheStory}});
    // Loaded after the request, so the ranks are those that were stored.
    const Ptr<TeamState> account = Account();
    EXPECT_EQ(account->adventure->GetWorldPoint(DryPost)->GetRank(0), 1);
    EXPECT_EQ(account->adventure->GetWorldPoint(OfTheStory)->GetRank(0), 0);
}

TEST_F(LiarsTest, OnlyAGameThatWasBegunIsPaid) {
    const String game = "game";
    // Both rounds keep the same won result under the same game id. Only the second also calls
    // BeginGame, so any difference in the reply comes from that.
    for (const bool isBegun : {false, true}) {
        LiveResult won;
        won.room = std::make_shared<Arena_GameInfo>();
        won.room->id = game;
        won.room->type = GameType::Make(GameCategoryType::Raid, 1, 1);
        won.room->sourceId = "card";
        won.state = 1;
        sandbox->GetAccounts().KeepResult(teamId, game, ToJson(won), false);
        if (isBegun)
            sandbox->Do([&](Caller& caller) {
                caller.SignIn(teamId);
                Battles::BeginGame(caller, game);
            });
        const auto end = Ask<EndArenaBattle>({.checkLostAndFound = true});
        // The win is reported in both rounds; whether the game was begun shows only in the
        // rewards.
        EXPECT_EQ(end->result, 1);
        EXPECT_EQ(!end->rewards.empty(), isBegun);
    }
}

/// Each was worth something, told to servers that didn't ask.
TEST_F(LiarsTest, WhoeverSaysThisGetsNothingForIt) {
    ServeStrangers();
    WinBattles(1);
    constexpr int32_t First = 101, Second = 102, Stage = 101010, SecondStage = 101020, Kitchen = 12;
    const Ptr<ActorSchema> hero = Account()->actors[0];
    const auto begin = [&](int32_t lamp, int32_t stage) {
        // Energy is filled up before each start, so that a lack of it can't be the reason for a
        // refusal.
        Prepare([](TeamState& state) { state.team->energy = 100; });
        return Ask<StartAdventureBattle>({lamp, stage})->battleSeed;
    };
    const auto wins = [&](int32_t seed) {
        EndAdventureBattle::RequestData report;
        report.battleSeed = seed;
        report.stageRank = 1;
        report.actorIds = {hero->_id};
        report.actorRaces = {hero->race};
        // Refused gives an empty string when the request went through, so true means that the win
        // was accepted.
        return Refused<EndAdventureBattle>(report) == "";
    };
    // Each entry tries one lie and returns true if it paid. All of them are expected to return
    // false.
    const struct {
        const char* lie;
        Func<bool()> pays;
    } lies[] = {
        {"he begins at a lamp until the rarest thing lies there",
         [&] {
        // A visit to the second lamp must not bring a new seed at the first, or one could go back
        // and forth until the loot suits.
        const int32_t seed = begin(First, Stage);
        begin(Second, SecondStage);
        return begin(First, Stage) != seed;
    }},
        {"he has won as soon as he began", [&] { return wins(begin(First, Stage)); }},
        {"he has felled creatures that aren't there, and armies of those that are",
         [&] {
        begin(First, Stage);
        TimeUtil::SyncTick(Now() + 30'000);
        BattleReport report{true, {hero->_id}, Empty, {hero->race}};
        // One hundred kinds with 1,000 each make 100,000 claimed kills.
        for (int32_t race = 10001; race <= 10100; ++race) report.kills.push_back(std::make_shared<KillDesc>(KillDesc{race, 1000}));
        sandbox->Do([&](Caller& caller) {
            caller.SignIn(teamId);
            Battles::Fought(caller, caller.CurrentBattle().seed, report);
        });
        // Fought corrects the report in place, so the sum counts what it left standing; more than
        // 30 would mean that the lie paid.
        return std::accumulate(report.kills.begin(), report.kills.end(), 0,
                               [](int32_t sum, const auto& kind) { return sum + kind->count; }) > 30;
    }},
        {"he has cooked everything before the fire was lit",
         [&] {
        // The seed is the right one and the report follows at once, so only the missing time
        // speaks against it.
        const int32_t seed = Ask<StartMiniGameCookingRecipe>({Kitchen})->minigameSeed;
        return Refused<EndMiniGameCookingRecipe>({Kitchen, seed, 5000}) == "";
    }},
        {"he sweeps raids before the Night Watch knows him", [&] { return Refused<SearchRaidCard>({1, 1, false}) == ""; }},
    };
    // The lambdas above run only when pays is called in the loop, so it's enough to set this here.
    Battles::shortest = 0.5;
    for (const auto& each : lies) EXPECT_FALSE(each.pays()) << each.lie;
    Battles::shortest = 0;
}

TEST_F(LiarsTest, NoCompanyFillsTheDisk) {
    const String before = Account()->team->desc;
    // 3 << 20 is 3,145,728 characters. The change has to fail as a whole, and the next check finds
    // the old text still in place.
    EXPECT_THROW(sandbox->Change(teamId, [](TeamSchema& team) { team.desc = std::string(3 << 20, 'x'); }), Refusal);
    EXPECT_EQ(Account()->team->desc, before);
}

TEST_F(LiarsTest, StrangersGetNothingThatIsForBuilders) {
    ServeStrangers();
    // The same product is sold in NobodyPaysAgainForWhatHeHasntTaken, where the sandbox isn't
    // restarted for strangers.
    EXPECT_EQ(Refused<BuyAtStandInStore>({"amber_1"}), "Shop_Closed");
    EXPECT_LT(sandbox->GetAccounts().Load(Found("workbench", ""))->team->level, 10);
}

}  // namespace
}  // namespace game
