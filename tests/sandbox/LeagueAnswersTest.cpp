/*
 * Checks what the server answers about the two league stages: choosing rivals, battles, points,
 * daily rewards and letters. The tests speak to it by Ask, which expects an answer, and Refused,
 * which expects a refusal, and then read the stored entry back. A company must enter a stage and
 * be given a tier before it can find rivals, and a battle is ended with the seed that its start
 * has returned. Days pass by moving the clock, and teamId decides for whom a request is made, so
 * tests with two companies switch it. Prepare edits the stored state where playing up to it would
 * take too long.
 */
#include <algorithm>
#include <map>
#include <set>

#include "account/modes/FlagPvpDeals.h"
#include "data/Global.h"
#include "data/PlanSchemaUtil.h"
#include "data/PvpRecords.h"
#include "data/RankRecords.h"
#include "data/RecordLists.h"
#include "engine/json/Json.h"
#include "engine/record/Copy.h"
#include "sandbox/Fights.h"
#include "sandbox/Rivals.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/FlagPvpRequests.h"
#include "server/requests/SurvivalPvpRequests.h"
#include "server/requests/TeamRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace GameRequest;
// The Great Stage fights with three squads whose indexes follow each other, from GreatAttack to
// GreatAttack + 2.
constexpr int32_t League = int32_t(FlagPvpType::Normal), GreatStage = int32_t(FlagPvpType::Grand),
                  Attack = SquadSchema::FlagPvpAtk1SquadIdx, GreatAttack = SquadSchema::FlagPvpGrandSquad1Idx;

/// A company that may go up, with one hero for the attack and one for the defence, and one in each squad of the Great Stage.
class LeagueAnswersTest : public ServerFixture {
protected:
    LeagueAnswersTest() {
        constexpr int64_t ATuesdayEvening = 1797969600000;
        // The clock is set before anything is asked, so the weekdays that later tests count on
        // don't depend on when they run.
        TimeUtil::SyncTick(ATuesdayEvening);
        GetReady();
    }
    // The same name and password each time, so a later call returns to the same company and
    // doesn't found another.
    void SignIn() { Ask<LoginTeam>({1, "fern", "secret", "", "Fern"}); }
    // Adds a full day, so the hour stays the same and one midnight is crossed.
    static void PassMidnight() { TimeUtil::SyncTick(Now() + PlanSchemaUtil::OneDay); }
    // Works on whichever company teamId names, so tests with a second company call it again after
    // that one's login.
    void GetReady() {
        Prepare([](TeamState& state) {
            state.team->level = 60;
            for (const int32_t race : {2, 3}) {
                state.actors.push_back(Clone(*state.actors.at(0)));
                // A clone carries the id of its model. Without a new one the squads couldn't tell
                // the three heroes apart.
                state.actors.back()->_id = Global::CreateObjectId();
                state.actors.back()->race = race;
            }
        });
        // Wraps one hero into a squad. The index counts the account's heroes: 0 is the one it
        // began with, 1 and 2 are the clones.
        const auto only = [this](size_t hero) {
            return List<Ptr<SquadSlotSchema>>{
                std::make_shared<SquadSlotSchema>(SquadSlotSchema{.actorId = Account()->actors.at(hero)->_id})};
        };
        // Hero 0 stands in the attack and in the defence at once; the Great Stage gets one hero
        // for each squad.
        Ask<AssignActorsToSquads>({{Attack, SquadSchema::FlagPvpDef1SquadIdx}, {only(0), only(0)}, {Empty, Empty}, 0});
        Ask<AssignActorsToSquads>({{GreatAttack, GreatAttack + 1, GreatAttack + 2}, {only(0), only(1), only(2)}, {Empty, Empty, Empty}, 0});
    }
    // Reads the account anew at each call, so it has to be called again after a request to see its
    // effect. Throws if the stage was never entered.
    Ptr<FlagPvpEntrySchema> Entry(int32_t stage = League) const {
        const auto account = Account();
        for (const auto& entry : account->flagPvpEntries)
            if (entry->type == stage) return entry;
        throw std::runtime_error("it has never been there");
    }
    static int32_t AttackOf(int32_t stage) { return stage == League ? Attack : GreatAttack; }
    // The order matters: entering creates the entry, the tier is assigned by the attack squad, and
    // rivals can be found only after that. The false keeps the present rivals and doesn't call new
    // ones.
    List<Ptr<FlagPvpOpponentSchema>> GoUp(int32_t stage = League) {
        Ask<EnterFlagPvp>({stage});
        Ask<AssignFlagPvpTier>({stage, {AttackOf(stage)}});
        return Ask<FindFlagPvpOpponents>({stage, false})->opponents;
    }
    // Returns the battle's seed, the proof that EndFlagPvpBattle demands.
    int32_t Start(const String& rival, int32_t stage = League) {
        return Ask<StartFlagPvpBattle>({stage, AttackOf(stage), rival})->battleSeed;
    }
};

}  // namespace

TEST_F(LeagueAnswersTest, ARivalIsBeatenOnceAndOnlyByABattleThatHasBegun) {
    EXPECT_NE(Refused<FindFlagPvpOpponents>({League, false}), "") << "no lamp yet";
    const auto rivals = GoUp();
    ASSERT_EQ(rivals.size(), 5u);
    const auto again = Ask<FindFlagPvpOpponents>({League, false});
    EXPECT_EQ(again->opponents[2]->teamId, rivals[2]->teamId) << "they stay until others are called";
    EXPECT_NE(Refused<StartFlagPvpBattle>({League, Attack, teamId}), "") << "nobody meets himself";
    EXPECT_NE(Refused<EndFlagPvpBattle>({League, 0, true}), "") << "nobody has begun";

    const String rival = rivals[0]->teamId;
    const int32_t seed = Start(rival);
    // A wrong seed is refused without closing the battle: the right one still works on the next
    // line.
    EXPECT_NE(Refused<EndFlagPvpBattle>({League, seed + 1, true}), "");
    const auto won = Ask<EndFlagPvpBattle>({League, seed, true});
    EXPECT_EQ(won->lpDelta, rivals[0]->lpGain) << "what his playbill has promised";
    EXPECT_EQ(Entry()->lp, won->lpDelta);
    EXPECT_NE(Refused<EndFlagPvpBattle>({League, seed, true}), "") << "told twice";
    EXPECT_NE(Refused<StartFlagPvpBattle>({League, Attack, rival}), "") << "he is beaten";
    ASSERT_EQ(Entry()->attacks.size(), 1u);
    EXPECT_GT(Entry()->attacks[0]->oppRank, 0);
    // The rank is compared with the one from the answer before the battle, since the victory
    // itself may move both companies.
    EXPECT_EQ(Entry()->attacks[0]->oppRank, again->entries[0]->rank) << "where he stood when he was met";
}

TEST_F(LeagueAnswersTest, APlaybillPromisesWhatItBringsAfterOtherVictories) {
    constexpr int32_t NoLongerFixed = 210;
    GoUp();
    // The points are set by hand to leave the range where gains are fixed, or the five promises
    // couldn't differ with the victories.
    Prepare([](TeamState& state) { state.flagPvpEntries.at(0)->lp = NoLongerFixed; });
    for (size_t i = 0; i < 5; ++i) {
        // The rivals are fetched again before each battle, because an earlier victory may change
        // what the next one is worth.
        const Ptr<FlagPvpOpponentSchema> rival = Ask<FindFlagPvpOpponents>({League, false})->opponents.at(i);
        EXPECT_EQ(Ask<EndFlagPvpBattle>({League, Start(rival->teamId), true})->lpDelta, rival->lpGain) << "rival " << i;
    }
}

TEST_F(LeagueAnswersTest, EvenWhoeverHasJustBegunMeetsOthersOfHisStrength) {
    for (const int32_t league : {1, 2}) {
        std::map<int32_t, int> companies;
        // Counts companies by tier. A tier nobody is in would be missing from the map, so the size
        // of nine shows that none is empty.
        for (const Rivals::Company& company : Rivals::All()) ++companies[company.tier[league]];
        EXPECT_EQ(companies.size(), 9u);
        for (const auto& [tier, count] : companies) EXPECT_GE(count, 10) << "league " << league << ", tier " << tier;
    }
    // A low level and two plain heroes make a weak company, the case in which fitting rivals are
    // hardest to find.
    Prepare([](TeamState& state) { state.team->level = 6; });
    const List<Ptr<SquadSlotSchema>> squad = {std::make_shared<SquadSlotSchema>(SquadSlotSchema{.actorId = Account()->actors.at(0)->_id}),
                                              std::make_shared<SquadSlotSchema>(SquadSlotSchema{.actorId = Account()->actors.at(1)->_id})};
    Ask<AssignActorsToSquads>({{Attack, SquadSchema::FlagPvpDef1SquadIdx}, {squad, squad}, {Empty, Empty}, 0});
    const auto rivals = GoUp();
    const int32_t own = Entry()->tierAssignedBp;
    // Rivals may differ by a quarter of the power by which the tier was assigned: with 1000 of
    // one's own, from 750 to 1250.
    for (const auto& rival : rivals) EXPECT_NEAR(Rivals::Find(rival->teamId)->power[League], own, own * 0.25);
}

// Adds a copy of the given hero at level 60 and grade 6 and returns its new id for the squads. The
// model must not live in the list that the callers empty, so they pass a clone.
static String AddStrongHero(TeamState& state, const ActorSchema& like, int32_t race) {
    const auto hero = Clone(like);
    hero->_id = Global::CreateObjectId();
    hero->race = race;
    hero->level = 60;
    hero->grade = 6;
    state.actors.push_back(hero);
    return hero->_id;
}

TEST_F(LeagueAnswersTest, WhoeverHasNoReservesIsntFrightenedByThoseOfOthers) {
    List<List<Ptr<SquadSlotSchema>>> squads = {Empty, Empty, Empty};
    Prepare([&squads](TeamState& state) {  // so strong that rivals have reserves
        const auto first = Clone(*state.actors.at(0));
        state.actors = Empty;
        for (int32_t race = 1; race <= 9; ++race) {
            const String id = AddStrongHero(state, *first, race);
            // Nine heroes are dealt by remainder: races 3, 6 and 9 go to the first squad, 1, 4 and
            // 7 to the second, 2, 5 and 8 to the third.
            squads[size_t(race) % 3].push_back(std::make_shared<SquadSlotSchema>(SquadSlotSchema{.actorId = id}));
        }
    });
    Ask<AssignActorsToSquads>({{GreatAttack, GreatAttack + 1, GreatAttack + 2}, squads, {Empty, Empty, Empty}, 0});
    const auto rivals = GoUp(GreatStage);
    const auto reserves = [](const TeamSchema& team) {
        const auto& heroes = team.GetSquad(GreatAttack)->breakIntoSlots;
        return std::ranges::count_if(heroes, [](const String& id) { return id != NilId; });
    };
    // Makes sure that at least one rival does have reserves; otherwise the empty slots below would
    // prove nothing.
    EXPECT_TRUE(std::ranges::any_of(rivals, [&](const auto& rival) { return reserves(*Rivals::Find(rival->teamId)->team) > 0; }));
    const auto told = Ask<FindFlagPvpOpponents>({GreatStage, false});
    // The company brought no reserves, so the answer must name none of the rivals' either.
    for (const auto& squad : told->squads)
        for (const String& id : squad->breakIntoSlots) EXPECT_EQ(id, NilId);
}

TEST_F(LeagueAnswersTest, ReservesAreRememberedWhereTheyHaveFought) {
    constexpr size_t Places = 5;
    List<Ptr<SquadSlotSchema>> squad = Empty;
    List<String> reserves = Empty;
    Prepare([&](TeamState& state) {  // so strong that rivals have reserves, too
        const auto first = Clone(*state.actors.at(0));
        state.actors = Empty;
        for (int32_t race = 1; race <= int32_t(Places) + 2; ++race) {
            const String id = AddStrongHero(state, *first, race);
            // Seven heroes for five places: races 1 to 5 fill the squad, 6 and 7 are left as
            // reserves.
            if (squad.size() < Places) squad.push_back(std::make_shared<SquadSlotSchema>(SquadSlotSchema{.actorId = id}));
            else reserves.push_back(id);
        }
    });
    Ask<AssignActorsToSquads>({{Attack, SquadSchema::FlagPvpDef1SquadIdx}, {squad, squad}, {reserves, reserves}, 0});

    const auto rivals = GoUp();
    const List<String> bringThem = Entry()->opponentsBreakInto;
    // Exactly one of the rivals brings reserves, so the loop meets both cases.
    ASSERT_EQ(bringThem.size(), 1u);
    for (const auto& rival : rivals) {
        Ask<EndFlagPvpBattle>({League, Start(rival->teamId), true});
        // The newest record stands first, so this is the battle just ended.
        const Ptr<FlagPvpRecordSchema> record = Entry()->attacks[0];
        // Slot indexes from 10000 on mark the heroes who came in from the reserves.
        const auto count = std::ranges::count_if(record->oppActors, [](const auto& hero) { return hero->slotIdx >= 10000; });
        EXPECT_EQ(record->breakInto, bringThem.Contains(rival->teamId));
        EXPECT_EQ(count, record->breakInto ? 2 : 0);
    }
}

TEST_F(LeagueAnswersTest, WhoeverWasLostToCanBeMetOnceMore) {
    const String rival = GoUp()[0]->teamId;
    Ask<EndFlagPvpBattle>({League, Start(rival), false});
    EXPECT_EQ(Entry()->atkLose, 1);
    Ask<EndFlagPvpBattle>({League, Start(rival), false});
    // One defeat leaves the rival open for another try; after the second he is closed.
    EXPECT_NE(Refused<StartFlagPvpBattle>({League, Attack, rival}), "");

    const String other = Entry()->opponents[1]->teamId;
    Ask<EndFlagPvpBattle>({League, Start(other), false});
    // The same rival once lost to and then beaten: the victory still brings points, and his entry
    // must show that number and not the older promise.
    const auto won = Ask<EndFlagPvpBattle>({League, Start(other), true});
    EXPECT_GT(won->lpDelta, 0);
    EXPECT_EQ(Entry()->opponents[1]->lpGain, won->lpDelta) << "his playbill says what the last battle has brought";
}

TEST_F(LeagueAnswersTest, WhoeverDoesntTellHowItEndedHasLost) {
    const auto rivals = GoUp();
    Start(rivals[0]->teamId);
    // Beginning a second battle closes the first, whose end was never told, as a defeat. The
    // second is still open and isn't counted.
    Start(rivals[1]->teamId);
    EXPECT_EQ(Entry()->atkLose, 1);
    EXPECT_EQ(Entry()->opponentsLose, List<String>{rivals[0]->teamId});
}

TEST_F(LeagueAnswersTest, ADaysRewardIsPaidAfterMidnightAndOnce) {
    GoUp();
    EXPECT_NE(Refused<GetFlagPvpReward>({League}), "");
    PassMidnight();
    // The new day has to be entered before its reward can be taken.
    Ask<EnterFlagPvp>({League});
    const int32_t before = Account()->team->honor;
    EXPECT_FALSE(Ask<GetFlagPvpReward>({League})->rewards.empty());
    EXPECT_GT(Account()->team->honor, before);
    EXPECT_NE(Refused<GetFlagPvpReward>({League}), "");
    EXPECT_EQ(Ask<GetFlagPvpRankingTrend>({League, Entry()->tier})->trendRanks[1], Entry()->rank) << "where it stood at midnight";
}

TEST_F(LeagueAnswersTest, WhoeverWasTriedAtNightFindsEachVisitCountedAsItEnded) {
    // Replaces the fighting with a fixed outcome: the visitor wins the first fight and loses the
    // rest. With three visits that makes two defences won and one lost.
    Fights::decide = [](const std::vector<std::string>& fights, const std::string&, const std::stop_token&) {
        std::vector<bool> visitorWins(fights.size());
        visitorWins.at(0) = true;
        return visitorWins;
    };
    GoUp();
    PassMidnight();
    Ask<EnterFlagPvp>({League});
    sandbox->Rest();
    // The real decision is put back before the first assertion that could leave the test early, so
    // later tests don't inherit the fixed one.
    Fights::decide = Fights::Decide;
    const auto entry = Entry();
    ASSERT_EQ(entry->defenses.size(), 3u);
    EXPECT_EQ(std::ranges::count(entry->defenses, true, [](const auto& visit) { return visit->win; }), 2);
    EXPECT_EQ(entry->defWin, 2);
    EXPECT_EQ(entry->defLose, 1);
    EXPECT_GT(entry->defenses[0]->timestamp, entry->defenses[2]->timestamp) << "they didn't come all at once";
}

/// Whatever weekday it is on which the calendar begins.
TEST_F(LeagueAnswersTest, NobodyHasLessOnTheNextDayOfAWeek) {
    // Starts an hour into the period, so the seven days below lie within one week and no reset
    // comes between them.
    TimeUtil::SyncTick(PlanSchemaUtil::GetPeriodStart(FlagPvpDeals::DataOf(League)->resetTierPlan, Now()) + PlanSchemaUtil::OneHour);
    Dict<String, int64_t> points, doors;
    const auto expectMore = [](Dict<String, int64_t>& known, const String& team, int64_t score) {
        // A team seen for the first time is known with 0, so its first score only has to be
        // non-negative.
        EXPECT_GE(score, known[team]) << team;
        known[team] = score;
    };
    for (int32_t day = 0; day < 7; ++day) {
        SCOPED_TRACE(day);
        const auto stage = Ask<GetFlagPvpRankingPaged>({League, 1, true, 0});
        const auto house = Ask<GetSurvivalPvpTopRanking>({1, 50});
        for (const auto& entry : stage->pageEntries) expectMore(points, entry->teamId, entry->lp);
        for (const auto& rank : house->ranks) expectMore(doors, rank->m, rank->s);
        PassMidnight();
    }
    // Without any entries the loop would have compared nothing and still passed.
    EXPECT_FALSE(points.empty() || doors.empty());
}

TEST_F(LeagueAnswersTest, ARewardThatNobodyTakesComesByLetter) {
    GoUp();
    const int32_t evening = TimeUtil::GetServerDateTime(Now()).DayOfMonth();
    const auto nextDay = [this] {
        PassMidnight();
        Ask<EnterFlagPvp>({League});
    };
    const size_t before = Account()->team->mails.size();
    nextDay();
    // After the first midnight the reward can still be fetched on the stage, so no letter comes.
    // It is sent when the second midnight passes.
    EXPECT_EQ(Account()->team->mails.size(), before);
    nextDay();
    ASSERT_EQ(Account()->team->mails.size(), before + 1);
    const Ptr<MailSchema> letter = Account()->team->mails.back();
    EXPECT_EQ(letter->title, "$FlagPvpReward");
    // The letter must name the day on which the reward was earned, two days before it arrives.
    EXPECT_EQ(TimeUtil::GetServerDateTime((*Json::Parse(letter->msg.View()))["rewardTime"].Int64()).DayOfMonth(), evening);
    EXPECT_FALSE(letter->rewardGens.empty());
}

/// From Tuesday to the week's end on Saturday.
TEST_F(LeagueAnswersTest, EachDayOnWhichOneStoodThereIsPaidWithoutAVisit) {
    for (const int32_t stage : {League, GreatStage}) GoUp(stage);
    const size_t before = Account()->team->mails.size();
    const auto daysIn = [](const MailSchema& letter) { return (*Json::Parse(letter.msg.View()))["days"].Int(); };
    PassMidnight();
    SignIn();
    EXPECT_EQ(Account()->team->mails.size(), before) << "Tuesday's waits on the stage";
    // From Wednesday nine days on is the Friday of the next week, so the old week has closed
    // meanwhile.
    TimeUtil::SyncTick(Now() + 9 * PlanSchemaUtil::OneDay);
    SignIn();
    const auto letters = Account()->team->mails;
    ASSERT_EQ(letters.size(), before + 2);
    // One letter for each stage, covering Tuesday to Friday, which makes four days. Saturday, the
    // fifth, still waits on the stage.
    for (size_t i = before; i < letters.size(); ++i) EXPECT_EQ(daysIn(*letters[i]), 4) << letters[i]->title;
    SignIn();
    EXPECT_EQ(Account()->team->mails.size(), before + 2);
    EXPECT_GT(Ask<EnterFlagPvp>({League})->entry->rewardRank, 0) << "Saturday's";
    PassMidnight();
    SignIn();
    // Saturday's rewards weren't taken either, so two more letters follow after the next midnight,
    // and none after that.
    EXPECT_EQ(Account()->team->mails.size(), before + 4);
    PassMidnight();
    SignIn();
    EXPECT_EQ(Account()->team->mails.size(), before + 4);
}

TEST_F(LeagueAnswersTest, ARewardWaitsHoweverLongNoServersRun) {
    // The clock runs on from round to round, so the rounds also begin on different weekdays:
    // Tuesday, Wednesday, Saturday, Wednesday, Tuesday and Monday.
    for (const int days : {8, 10, 11, 13, 20, 60}) {
        for (const int32_t stage : {League, GreatStage}) GoUp(stage);
        TimeUtil::SyncTick(Now() + days * PlanSchemaUtil::OneDay);
        for (const int32_t stage : {League, GreatStage}) {
            SCOPED_TRACE(Format("stage {0}, {1} days", stage, days));
            EXPECT_GT(Ask<EnterFlagPvp>({stage})->entry->rewardRank, 0);
            EXPECT_FALSE(Ask<GetFlagPvpReward>({stage})->rewards.empty());
        }
    }
}

TEST_F(LeagueAnswersTest, AWeekThatIsOverIsPaidOnce) {
    GoUp();
    TimeUtil::SyncTick(Now() + 7 * PlanSchemaUtil::OneDay);
    EXPECT_GT(Ask<EnterFlagPvp>({League})->entry->rewardRank, 0);
    Ask<GetFlagPvpReward>({League});
    PassMidnight();
    // Entering alone earns nothing: in the new week no tier was assigned, so there is no second
    // reward.
    EXPECT_EQ(Ask<EnterFlagPvp>({League})->entry->rewardRank, 0) << "no lamp in this one";
}

TEST_F(LeagueAnswersTest, WhoeverIsPassedInTheMorningIsPaidForWhereHeStoodAtMidnight) {
    const String fern = teamId;
    for (const int32_t stage : {League, GreatStage}) {
        SCOPED_TRACE(stage);
        const auto win = [&](size_t battles) {
            const auto rivals = Ask<FindFlagPvpOpponents>({stage, false})->opponents;
            for (size_t i = 0; i < battles; ++i) Ask<EndFlagPvpBattle>({stage, Start(rivals[i]->teamId, stage), true});
        };
        teamId = fern;
        GoUp(stage);
        win(2);
        // Without a teamId the login is made as nobody. The name contains the stage, so each round
        // founds a fresh rival company.
        teamId = Empty;
        const String name = Format("moss{0}", stage);
        teamId = Ask<LoginTeam>({1, name, "secret", "", name})->team->_id;
        GetReady();
        GoUp(stage);

        PassMidnight();
        // Moss climbs only after midnight, and Fern comes back later still. Her rank must
        // nevertheless be the one from midnight, when her two victories kept her ahead.
        Ask<EnterFlagPvp>({stage});
        win(5);
        const auto late = Entry(stage);
        teamId = fern;
        Ask<EnterFlagPvp>({stage});
        // Ranks can be compared only within one tier, and the test means something only if Moss
        // really has passed her.
        ASSERT_EQ(Entry(stage)->tier, late->tier);
        ASSERT_GT(late->lp, Entry(stage)->lp) << "he has been passed";
        EXPECT_GT(Entry(stage)->rewardRank, 0);
        // A smaller rank is the better one.
        EXPECT_LT(Entry(stage)->rewardRank, late->rewardRank);
    }
}

TEST_F(LeagueAnswersTest, FreeCallsForRivalsRunOut) {
    const auto first = GoUp();
    const int32_t free = FlagPvpDeals::DataOf(League)->freeResetOpponentCnt;
    // With no amber left, a call beyond the free ones can't be paid for and has to be refused.
    Prepare([](TeamState& state) { state.team->crystal = 0; });
    for (int32_t i = 0; i < free; ++i) EXPECT_NE(Ask<FindFlagPvpOpponents>({League, true})->opponents[0]->teamId, "");
    EXPECT_NE(Refused<FindFlagPvpOpponents>({League, true}), "") << "without amber";
    EXPECT_EQ(Entry()->opponentResetCnt, free) << "a refusal changes nothing";
}

TEST_F(LeagueAnswersTest, WhoeverWasMetFindsItAmongHisDefencesAndCanAttackBack) {
    GoUp();
    const String fern = teamId;
    teamId = Empty;
    const String moss = teamId = Ask<LoginTeam>({1, "moss", "secret", "", "Moss"})->team->_id;
    GetReady();
    GoUp();
    // Fights and wins as the first company, then leaves teamId with the second, so that the
    // Entry() calls after it read the defender's side.
    const auto attack = [this](const String& who, const String& whom) {
        teamId = who;
        Prepare([&whom](TeamState& state) {  // as if he had been among the five
            state.flagPvpEntries[0]->opponents.push_back(std::make_shared<FlagPvpOpponentSchema>(FlagPvpOpponentSchema{.teamId = whom}));
        });
        Ask<EndFlagPvpBattle>({League, Start(whom), true});
        teamId = whom;
    };
    attack(moss, fern);
    ASSERT_EQ(Entry()->defenses.size(), 1u);
    EXPECT_FALSE(Entry()->defenses[0]->win);
    EXPECT_EQ(Entry()->defenses[0]->oppName, "Moss");
    EXPECT_EQ(Entry()->defLose, 1);
    EXPECT_EQ(Entry()->lp, 0) << "being met changes no points";
    // The roles are exchanged: Fern strikes back, and the entry read next is that of Moss.
    attack(fern, moss);
    EXPECT_EQ(Entry()->defenses.at(0)->oppName, "Fern");
}

TEST_F(LeagueAnswersTest, NoTwoCompaniesShareAName) {
    std::set<std::string> names;
    for (const Rivals::Company& company : Rivals::All()) names.insert(company.team->name);
    // The set swallows repeated names, so the sizes agree only if all names differ.
    EXPECT_EQ(names.size(), Rivals::All().size());
}

}  // namespace game
