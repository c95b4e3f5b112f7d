// Chalk and Pegs, from the screens to the account.

#include "account/economy/DistributedTables.h"
#include "account/modes/ChessDeals.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/ChessRecords.h"
#include "data/PlanSchemaUtil.h"
#include "sandbox/ChessLeague.h"
#include "screens/chess/ChessSequences.h"
#include "screens/chess/UIChessGotcha.h"
#include "server/requests/ChessRequests.h"
#include "server/requests/MailRequests.h"
#include "tests/sandbox/FlowFixture.h"
#include "tests/sandbox/HeroRecords.h"

namespace game {
namespace {

using Report = RequestSequence::ResultCallback;

constexpr int32_t Piece = 1, PlainBox = 2;

// An account with enough coins, tokens and cards for both flows below. Enter comes before the
// rest, because the lines after it write to the team's chess record and its first piece.
void HavePieces(TeamState& state) {
    Afford(state, Empty);
    ChessDeals::Enter(*state.team, 1);
    state.team->chessFreeCoin = 500;
    state.team->chessToken = 1000;
    state.team->chess->actors[0]->cardNum = 100;
    // Both pointers share one record, so a change made through either is seen through the other.
    state.chess = state.team->chess;
}

// The first row also brings a change that takes the coins away; the second leaves the last two
// fields at their defaults.
const FlowCase chessFlows[] = {
    {"GotchaChess", HavePieces, [](Report report) { GotchaChessSequence::Run(*ChessRows().FindChessGotchaData(PlainBox), 10, report); },
     false, [](TeamState& state) { state.team->chessFreeCoin = 0; }},
    {"LevelUpChessActor", HavePieces, [](Report report) { LevelUpChessActorSequence::Run(Piece, 3, report); }},
};
INSTANTIATE_TEST_SUITE_P(Chess, FlowsTest, testing::ValuesIn(chessFlows), FlowsTest::Name);

class ChessLeagueTest : public ServerFixture {
protected:
    // Looks at the team's entry as of the given time without moving the clock. This is more than a
    // read: Of also closes a season that has ended by then, which the tests below rely on.
    ChessRankEntrySchema Settle(int64_t now) {
        ChessRankEntrySchema entry;
        sandbox->Change(teamId, [&](TeamSchema& team) { entry = ChessLeague(sandbox->GetAccounts(), now).Of(team); });
        return entry;
    }
};

TEST_F(ChessLeagueTest, ADuelPaysOnceAndOnlyAsItWasPlayed) {
    using End = GameRequest::EndChessBattle;
    const auto lobby = Ask<GameRequest::EnterChessMainView>({true});
    // Before the first duel a company has no league, shown as tier -1, and rank 0.
    EXPECT_EQ(lobby->myLeagueTier, -1);
    EXPECT_EQ(lobby->myRank, 0);
    EXPECT_GT(lobby->nextSeasonStartTime, Now());
    // No duel has been played yet, so there is nothing this report could be about.
    EXPECT_EQ(Refused<End>({true, 5}), "Chess_NotPossible");

    const ChessServer::Outcome won{.teamId = ChessLeague::IdOf(teamId), .isWin = true, .killCount = 5, .ownLp = 0, .rivalLp = 100};
    // Enters the result as the duel's server would, before the player reports it. His report is
    // then compared with what is stored here.
    sandbox->Change(teamId, [&](TeamSchema& team) { ChessLeague(sandbox->GetAccounts(), Now()).End(team, won); });
    // Six kills are claimed where five were counted. The refusal must not use up the result, since
    // the true report after it is still paid.
    EXPECT_EQ(Refused<End>({true, 6}), "Chess_NotPossible");
    const auto end = Ask<End>({true, 5});
    EXPECT_GT(end->lp, 0);
    ASSERT_EQ(end->rewards.size(), 1u);
    EXPECT_EQ(end->rewards[0]->point, ChessRows().FindChessGotchaData(PlainBox)->cost->point) << "a first box";
    EXPECT_EQ(Refused<End>({true, 5}), "Chess_NotPossible");
    // The balance equals one reward, so neither the refused reports nor the repeated one added
    // anything.
    EXPECT_EQ(Account()->team->chessFreeCoin, end->rewards[0]->point);
}

TEST_F(ChessLeagueTest, TheRankingKnowsACompanyByItsPresentName) {
    const ChessServer::Outcome won{.teamId = ChessLeague::IdOf(teamId), .isWin = true, .ownLp = 0, .rivalLp = 100};
    // The new name is given after the duel has been entered, so the ranking can't rely on the name
    // it knew at that time.
    sandbox->Change(teamId, [&](TeamSchema& team) {
        ChessLeague(sandbox->GetAccounts(), Now()).End(team, won);
        team.name = "Newly";
    });
    const auto page = Ask<GameRequest::GetChessRankingPaged>({false, -1});
    const auto own = std::ranges::find(page->pageEntries, page->myTeamId, &ChessRankEntrySchema::teamId);
    ASSERT_NE(own, page->pageEntries.end());
    EXPECT_TRUE((*own)->teamName.starts_with("Newly#")) << (*own)->teamName;
}

TEST_F(ChessLeagueTest, ABoxPromisesPiecesAsLongAsItHoldsSome) {
    const ChessBalanceData& rows = ChessRows();
    for (const auto& box : rows.gotchaDatas) {
        // Collects every piece the box can give, each with all the cards it needs up to its
        // highest level, so that nothing is left to win. A unit's minVal serves as the tier whose
        // races are looked up.
        List<Ptr<ChessActorSchema>> own = Empty;
        for (const auto& unit : box->bonusUnitDatas)
            if (unit->type == ChessGotchaUnitType::ChessActor)
                for (const int32_t race : *rows.GetRacesByTier(unit->minVal))
                    own.push_back(std::make_shared<ChessActorSchema>(
                        ChessActorSchema{.race = race, .level = 1, .cardNum = rows.GetReqCardNumForMaxLevel(1)}));
        EXPECT_FALSE(ChessGotchaSelector::HoldsPieces(*box, own));
        // A fixed seed gives the same draws on every run.
        MersenneTwister random(1);
        DistributedTables luck;
        for (const auto& reward : ChessGotchaSelector::Select(random, *box, 10, own, luck))
            EXPECT_EQ(reward->type, int32_t(GameResourceType::ChessToken));
        // One missing card on one piece is enough for the box to hold pieces again.
        --own.front()->cardNum;
        EXPECT_TRUE(ChessGotchaSelector::HoldsPieces(*box, own));
        EXPECT_TRUE(ChessGotchaSelector::HoldsPegsInstead(*box, own));
        EXPECT_FALSE(ChessGotchaSelector::HoldsPegsInstead(*box, rows.initialActorDatas));
    }
}

TEST_F(ChessLeagueTest, AChestInALetterOpens) {
    constexpr int32_t Ticket = 80001, Count = 3;
    // Entering creates the chess record, without which cards would have nothing to add up.
    Ask<GameRequest::EnterChessMainView>({true});
    Prepare([](TeamState& state) {
        const auto chest = std::make_shared<RewardGenData>();
        chest->type = int32_t(GameResourceType::ChessActorGotcha);
        chest->chance = 1000;
        chest->chessActorGotcha = std::make_shared<ChessActorGotchaRewardGenData>(ChessActorGotchaRewardGenData{Ticket, Count});
        const auto letter = std::make_shared<MailSchema>();
        letter->_id = "letter";
        letter->teamId = state.team->_id;
        letter->rewardGens = {chest};
        state.team->mails = {letter};
    });
    // Chance decides which pieces the cards go to, so the sum over all pieces is compared.
    const auto cards = [this] {
        const Ptr<ChessSchema> chess = Account()->chess;
        int32_t sum = 0;
        for (const auto& piece : chess->actors) sum += piece->cardNum;
        return sum;
    };
    const int32_t before = cards();
    const auto taken = Ask<GameRequest::ConfirmMail>({"letter"});
    ASSERT_EQ(taken->chessActorGotchaRewardsList.size(), 1u);
    EXPECT_EQ(taken->chessActorGotchaRewardsList[0].size(), size_t(Count));
    // Three tickets, each worth the rewardAmount of its row, whatever was drawn.
    EXPECT_EQ(cards(), before + Count * ChessRows().FindChessActorRewardTicketData(Ticket)->rewardAmount);
}

TEST_F(ChessLeagueTest, ASeasonEndsWithALetterAndANewPlace) {
    const int64_t now = Now();
    Ask<GameRequest::EnterChessMainView>({true});
    const ChessServer::Outcome won{.teamId = ChessLeague::IdOf(teamId), .isWin = true, .ownLp = 0, .rivalLp = 100};
    sandbox->Change(teamId, [&](TeamSchema& team) {
        // Enough wins to climb above tier 0, so that the new season has something to take away.
        for (int i = 0; i < 30; ++i) ChessLeague(sandbox->GetAccounts(), now).End(team, won);
    });
    const ChessRankEntrySchema before = Settle(now);
    EXPECT_GT(before.leagueTier, 0);
    EXPECT_TRUE(Account()->team->mails.empty());

    // One hour into the next season, worked out from the league's own calendar.
    const int64_t later = ChessLeague(sandbox->GetAccounts(), now).NextSeasonStart() + PlanSchemaUtil::OneHour;
    const ChessRankEntrySchema after = Settle(later);
    EXPECT_LT(after.lp, before.lp);
    EXPECT_EQ(after.battleCnt, 0);
    // Settling again at the same time must find the season closed already and send no second
    // letter.
    Settle(later);
    ASSERT_EQ(Account()->team->mails.size(), 1u) << "once";
    EXPECT_EQ(Account()->team->mails[0]->title, "$ChessSeasonReward");
}

TEST_F(ChessLeagueTest, TheSeasonsLetterComesToWhoeverPlaysNoMore) {
    sandbox->Change(teamId, [&](TeamSchema& team) {
        ChessLeague(sandbox->GetAccounts(), Now()).End(team, {.teamId = ChessLeague::IdOf(teamId), .isWin = true, .rivalLp = 100});
    });
    // LoginTeam reads the clock itself, so here the clock has to move; a time handed to
    // ChessLeague wouldn't reach it.
    TimeUtil::SyncTick(ChessLeague(sandbox->GetAccounts(), Now()).NextSeasonStart() + PlanSchemaUtil::OneHour);
    Ask<GameRequest::LoginTeam>({1, "fern", "secret", "", "Fern"});
    EXPECT_EQ(std::ranges::count(Account()->team->mails, String("$ChessSeasonReward"), &MailSchema::title), 1);

    // Remembers the season noted as settled. With the rules reset, a login has to leave this note
    // alone, or the season's end could be passed over.
    const String season = sandbox->GetAccounts().Posted("last chess season", teamId);
    BalanceManager::Reset();
    Ask<GameRequest::LoginTeam>({1, "fern", "secret", "", "Fern"});
    EXPECT_EQ(sandbox->GetAccounts().Posted("last chess season", teamId), season) << "nothing is settled while the rules are read anew";
}

}  // namespace
}  // namespace game
