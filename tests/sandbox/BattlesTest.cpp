/*
 * Starts battles through the game's requests, makes them look older than they are, reports them
 * and checks which reports are accepted and which are paid. A report has to follow a start,
 * because it is held against the battle that is open for the team. One test hands its report
 * straight to Battles::Fought to see how the lists in it are cut down, and the last opens a
 * sandbox for strangers to see in which order stages become playable.
 */
#include "sandbox/Battles.h"

#include "core/TimeUtil.h"
#include "data/AdventureRecords.h"
#include "data/HeroRecords.h"
#include "data/MissionRecords.h"
#include "server/requests/AdventureRequests.h"
#include "server/requests/MissionRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace GameRequest;

class BattlesTest : public ServerFixture {
protected:
    // A static value that outlives the test, so the destructor puts it back to 0 for whatever runs
    // next in the same process.
    BattlesTest() { Battles::shortest = 0.5; }
    ~BattlesTest() override { Battles::shortest = 0; }
    /// What the next reports find: a battle that has been going on for so long.
    void Fight(int64_t milliseconds) {
        const Ptr<TeamState> state = Account();
        // This is a copy; the earlier beginning counts only once Save has written it back.
        OpenBattle battle = sandbox->GetAccounts().BattleOf(teamId);
        battle.begun -= milliseconds;
        sandbox->GetAccounts().Save(*state->team, ToJson(*state), battle);
    }
    // All cases fight on the same stage, so without fresh energy and tries a later one could fail
    // at its start instead of at its report.
    void Rest() {
        Prepare([](TeamState& state) {
            state.team->energy = 100;
            for (const auto& mission : state.missions) {
                mission->battleTime = 0;
                mission->battleCnt = 0;
            }
        });
    }
};

TEST_F(BattlesTest, OnlyWhatCanBeTrueIsPaid) {
    constexpr int32_t Yard = 2, Stage = 300023;
    const Ptr<ActorSchema> own = Account()->actors[0];
    using Report = EndMissionBattle::RequestData;
    // Each lie spoils an otherwise honest report in one respect, so a refusal can be traced to it.
    const struct {
        const char* what;
        int64_t lasts;
        void (*lie)(Report&);
        bool isPaid;
    } cases[] = {
        {"an honest victory", 1000, [](Report&) {}, true},
        {"one that has no beginning", 1000, [](Report& report) { ++report.battleSeed; }, false},
        {"one in the same second", 500, [](Report&) {}, false},
        {"one by others' heroes", 1000, [](Report& report) { report.actorIds = {"somebody"}, report.actorRaces = {77}; }, false},
        {"one by nobody", 1000, [](Report& report) { report.actorIds = Empty, report.actorRaces = Empty; }, false},
        {"a defeat that nobody survived", 1000,
         [](Report& report) {
        // The exchange moves the only hero to the dead and leaves no survivors. With rank 0 that
        // is a defeat, which is accepted but earns nothing.
        report.deadActorIds = std::exchange(report.actorIds, Empty);
        report.stageRank = 0;
    }, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Rest();
        Report report;
        report.battleSeed = Ask<StartMissionBattle>({Yard, Stage})->battleSeed;
        report.stageRank = 1;
        report.actorIds = {own->_id};
        report.actorRaces = {own->race};
        c.lie(report);
        Fight(c.lasts);
        // Read after the start and just before the report, so that a rise can come from the report
        // alone.
        const int32_t gold = Account()->team->gold;
        const bool isDefeat = report.stageRank == 0;
        EXPECT_EQ(Refused<EndMissionBattle>(report) == "", c.isPaid || isDefeat);
        EXPECT_EQ(Account()->team->gold > gold, c.isPaid);
        // An accepted report closes the battle, even a lost one; the same report then finds none.
        if (c.isPaid || isDefeat) EXPECT_EQ(Refused<EndMissionBattle>(report), "Mission_NoBattle") << "told twice";
    }
}

TEST_F(BattlesTest, NobodyFightsTwiceAndNoArmyIsBeaten) {
    const Ptr<ActorSchema> own = Account()->actors[0];
    Ask<StartMissionBattle>({2, 300023});
    Fight(2000);
    // The same hero is named twice as a survivor and once as fallen, next to a stranger. One
    // survivor and nobody fallen must remain.
    BattleReport report{true, {own->_id, own->_id, "somebody"}, {own->_id}, {own->race, own->race, 77}};
    for (int32_t race = 0; race < 1000; ++race) report.kills.push_back(std::make_shared<KillDesc>(KillDesc{race, INT32_MAX}));
    // The caller has to sign in before CurrentBattle can find the team's battle. Fought corrects
    // the report in place, which is what the checks below read.
    sandbox->Do([&](Caller& caller) {
        caller.SignIn(teamId);
        Battles::Fought(caller, caller.CurrentBattle().seed, report);
    });
    EXPECT_EQ(report.survivors, List<String>{own->_id});
    EXPECT_TRUE(report.fallen.empty());
    EXPECT_EQ(report.races, List<int32_t>{own->race});
    EXPECT_TRUE(report.kills.empty()) << "nobody of them was there";
}

TEST_F(BattlesTest, LampsAreLitOneAfterTheOther) {
    // The old sandbox must be gone before another opens the same state folder; a plain assignment
    // would build the new one first.
    sandbox = nullptr;
    sandbox =
        std::make_unique<Sandbox>(Sandbox::Options{.state = (home / "state").string(), .content = made.string(), .forStrangers = true});
    constexpr int32_t First = 101, FirstStage = 101010, Third = 103, ThirdStage = 101030;
    EXPECT_EQ(Refused<StartAdventureBattle>({Third, ThirdStage}), "Adventure_Gone");
    EXPECT_EQ(Refused<StartAdventureBattle>({First, FirstStage}), "");
    WinBattles(2);
    EXPECT_EQ(Refused<StartAdventureBattle>({Third, ThirdStage}), "");
}

}  // namespace
}  // namespace game
