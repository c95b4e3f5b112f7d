/*
 * Drives the squad editor without a screen, on an account of eight heroes. A test calls Begin with
 * a squad index, moves heroes by hand or lets the editor fill the places, and compares whole
 * squads written as short texts. The editor works on the session's own team, so each change shows
 * at once in the squads that Squad reads back. The last two tests do without the editor: they
 * check the order of a row of figures and the squad index that belongs to a stage.
 */
#include "screens/team/SquadEditor.h"

#include "account/adventure/MissionSchemaUtil.h"
#include "screens/team/SquadFigures.h"
#include "screens/team/SquadUtil.h"
#include "tests/team/AccountFixture.h"

namespace game {
namespace {

/// Eight heroes, numbered by race; leagues ask for two who lead.
class SquadEditorTest : public AccountFixture {
protected:
    SquadEditorTest() {
        std::string heroes;
        for (int race = 1; race <= 8; ++race)
            heroes += (race > 1 ? "," : "") + std::string(R"({"_id":"#)") + std::to_string(race) + R"(","teamId":"#77","race":)" +
                      std::to_string(race) + "}";
        Session::Instance().Init(Team(77, R"({"actors":[)" + heroes + "]}"));
    }
    void Begin(int32_t squadIdx, SquadEditor::Rules rules = SquadEditor::Rules::Squad) {
        param.initialSquadIdx = squadIdx;
        editor.Begin(param, rules);
    }
    // Gives null once the hero is placed and otherwise the reason for the refusal, so EXPECT_FALSE
    // on it means success.
    const char* Assign(int32_t place, int race) { return editor.Assign(place, game::Team().FindActor(Id(race))); }
    /// By race; who leads is in brackets, reserves follow a bar.
    std::string Squad(int32_t idx) const {
        // A place whose id finds no hero is written as a dash, and the bar appears if the squad
        // has places for reserves: (1)23- has four places, the last one empty, and none for
        // reserves.
        const SquadSchema& squad = *game::Team().GetSquad(idx);
        std::string text;
        const auto race = [](const String& id) {
            const auto hero = game::Team().FindActor(id);
            return hero ? std::to_string(hero->race) : std::string("-");
        };
        for (const auto& slot : squad.slots) text += slot->isControlActor ? "(" + race(slot->actorId) + ")" : race(slot->actorId);
        if (!squad.breakIntoSlots.empty()) text += "|";
        for (const String& id : squad.breakIntoSlots) text += race(id);
        return text;
    }

    // Members are set up before the constructor's body runs, so these tables are there when the
    // team is read. Squads 20 to 22 have three places instead of four. Hero 2 alone has roleType 2
    // and hero 8 alone a tag, on which the tests of filling rely.
    const GameData data{
        {"TeamBalanceData", R"({"defaultMaxActorNumInSquad":4,"maxActorNumInSquads":[{"x":20,"y":3},{"x":21,"y":3},{"x":22,"y":3}]})"},
        {"StageBalanceData",
         R"({"flagPvpNormalData":{"controlActorNum":2,"breakIntoNum":1,"tierBpCriterias":[{"x":1,"y":1000000},{"x":2,"y":2000000}]},"flagPvpGrandData":{"controlActorNum":2,"breakIntoNum":1}})"},
        {"ActorBalanceData",
         R"({"raceDataMap":{"1":{"type":1,"contentsFilter":6272,"roleType":1},"2":{"type":2,"contentsFilter":6272,"roleType":2},"3":{"type":3,"contentsFilter":6272,"roleType":1},
             "4":{"type":4,"contentsFilter":6272,"roleType":1},"5":{"type":5,"contentsFilter":6272,"roleType":1},"6":{"type":6,"contentsFilter":6272,"roleType":1},
             "7":{"type":7,"contentsFilter":6272,"roleType":1},"8":{"type":8,"contentsFilter":6272,"roleType":1,"tag":1073741824}}})"}};
    SquadViewParam param;
    SquadEditor editor;
};

}  // namespace

/// After midnight those who went the evening before haven't fought today.
TEST_F(SquadEditorTest, WhoeverIsOutOnTheRoadStaysInTheirSquad) {
    constexpr int32_t Guest = 5, First = SquadSchema::MissionMultiSqudIdx_Begin + Guest * 10;
    param.multiSquadIdxs = {First, First + 1};
    Begin(First);
    Assign(0, 1), Assign(1, 2);
    const auto road = std::make_shared<ExpeditionSchema>();
    road->uid = ExpeditionSchemaUtil::MakeUidOfMission(int32_t(ExpeditionType::AdventMission), Guest, 1);
    road->endTime = Now() + 3600000;
    game::Team().expeditions.push_back(road);
    editor.ChangeSquadIdx(First + 1);
    // Hero 1 is refused while the expedition runs, but 3 isn't out and may join. Once endTime has
    // passed, 1 can change squads, and 2 takes over the lead he leaves behind.
    EXPECT_TRUE(Assign(0, 1));
    EXPECT_FALSE(Assign(0, 3));
    EXPECT_EQ(Squad(First) + " " + Squad(First + 1), "(1)2-- (3)---");
    road->endTime = Now() - 1;
    EXPECT_FALSE(Assign(1, 1));
    EXPECT_EQ(Squad(First) + " " + Squad(First + 1), "-(2)-- (3)1--");
}

TEST_F(SquadEditorTest, SomebodyAlwaysLeadsAndWhoeverIsChosenAnewMoves) {
    Begin(0);
    Assign(0, 1), Assign(1, 2), Assign(2, 3);
    EXPECT_EQ(Squad(0), "(1)23-");
    // Hero 3 comes from place 2 and takes over the lead as well; hero 1 drops out and place 2
    // stays empty.
    Assign(0, 3);  // takes the leader's place
    EXPECT_EQ(Squad(0), "(3)2--");
    editor.Remove(Id(3));
    EXPECT_EQ(Squad(0), "-(2)--");
    Assign(3, 1);
    editor.SetControlActor(Id(1));
    EXPECT_EQ(Squad(0), "-2-(1)");
}

TEST_F(SquadEditorTest, TheOldestLeaderGivesWayUntilThereIsRoom) {
    Begin(20, SquadEditor::Rules::League);
    Assign(0, 1), Assign(1, 2), Assign(2, 3);
    editor.SetControlActor(Id(3));
    EXPECT_EQ(Squad(20), "1(2)(3)|-");
    // The flags are written past the editor, so ChangeSquadIdx follows to have it take up the
    // squad as it now is. However many led before, naming one more must end with the two that
    // controlActorNum allows.
    for (const auto& slot : editor.CurrentSquad()->slots) slot->isControlActor = true;  // once the data asked for more
    editor.ChangeSquadIdx(20);
    editor.UnsetControlActor(Id(1));
    editor.CurrentSquad()->slots[0]->isControlActor = true;
    editor.ChangeSquadIdx(20);
    editor.UnsetControlActor(Id(3));
    editor.SetControlActor(Id(3));
    EXPECT_EQ(SquadEditor::GetControlActorNum(*editor.CurrentSquad()), 2);
}

TEST_F(SquadEditorTest, WhoGoesAndWhoWaitsTradePlaces) {
    Begin(20);
    Assign(0, 1), Assign(1, 2), Assign(2, 3), Assign(SquadEditor::FirstReserve, 4);
    // Hero 4 takes both the place and the lead of 2, who becomes the reserve in his stead.
    Assign(1, 4);
    EXPECT_EQ(Squad(20), "(1)(4)3|2");
    // This time 2 comes back into place 0, yet the lead that 1 gives up passes to 3, who was there
    // already.
    Assign(SquadEditor::FirstReserve, 1);
    EXPECT_EQ(Squad(20), "2(4)(3)|1") << "somebody leads all the same";
    editor.Remove(Id(1));
    Assign(SquadEditor::FirstReserve, 3);
    EXPECT_EQ(Squad(20), "(2)(4)-|3");
}

TEST_F(SquadEditorTest, SquadsOfOneBattleShareTheirHeroesAndTravelTogether) {
    Begin(20);
    Assign(0, 1), Assign(SquadEditor::FirstReserve, 2);
    editor.ChangeSquadIdx(21);
    Assign(0, 1), Assign(1, 2);
    EXPECT_EQ(Squad(20), "---|-");
    EXPECT_EQ(Squad(21), "(1)(2)-|-");
    EXPECT_EQ(editor.GetModifiedSquadSchemas().size(), 3u);
    Assign(2, 3);
    editor.ChangeSquadIdx(20);
    Assign(0, 1);
    EXPECT_EQ(Squad(21), "-(2)(3)|-") << "whose leader went leads on";
    // Squad 20 is the current one, but taking back also empties 21: it covers all that was changed
    // since Begin.
    editor.TakeBack();
    EXPECT_EQ(Squad(21), "---|-");
    EXPECT_FALSE(editor.IsChanged());
}

TEST_F(SquadEditorTest, WhoeverFightsInRoundsNeedsNoSquadOfTheOtherLeague) {
    Begin(20, SquadEditor::Rules::League);
    // The rounds get heroes 1 and 2, then 3 and 4, then 5 and 6, because a hero can stand in one
    // of these squads at a time. The check at the top sees none, one and two squads ready.
    for (int round = 0; round < 3; ++round) {
        EXPECT_FALSE(editor.WhyNotDone().IsNull()) << "a squad for each round";
        editor.ChangeSquadIdx(20 + round);
        Assign(0, 1 + 2 * round), Assign(1, 2 + 2 * round);
    }
    EXPECT_TRUE(editor.WhyNotDone().IsNull()) << editor.WhyNotDone().View();
}

TEST_F(SquadEditorTest, OnlyTheRoundStageAsksForAStrongDefence) {
    const auto entry = std::make_shared<FlagPvpEntrySchema>();
    entry->type = int32_t(FlagPvpType::Normal);
    entry->tier = 2;
    entry->tierAssignedTime = Now();
    game::Team().flagPvpEntries = {entry};
    const struct {
        int32_t first;
        std::vector<int32_t> squads;
        bool isAsked;
    } cases[] = {
        {11, {11, 14}, true}, {20, {20, 21, 22}, false}, {SquadSchema::TournamentSquadIdx, {SquadSchema::TournamentSquadIdx}, false}};
    for (const auto& c : cases) {
        param = {};
        Begin(c.first, SquadEditor::Rules::League);
        // Each squad gets two heroes, enough for its two leaders, so a squad without leaders can't
        // be the reason that WhyNotDone gives.
        for (int race = 1; const int32_t idx : c.squads) {
            editor.ChangeSquadIdx(idx);
            Assign(0, race++), Assign(1, race++);
        }
        EXPECT_EQ(!editor.WhyNotDone().IsNull(), c.isAsked) << c.first << ": " << editor.WhyNotDone().View();
    }
}

TEST_F(SquadEditorTest, FillingTakesWhoeverIsAllowedAndFree) {
    // Four of the eight drop out: 2 by his role, 3 as used, 4 as dead and 8 by his tag. The other
    // four just fill the four places.
    param.bannedRoleTypes = {2};
    param.usedActorIds = {Id(3)};
    param.deadActorIds = {Id(4)};
    Begin(0);
    editor.SetAutoAssignSquad();
    EXPECT_EQ(Squad(0), "(1)567");  // 8 only stands for somebody
    Assign(0, 3);
    EXPECT_STREQ(editor.SetAutoAssignSquad(), "code.squadview.11") << "who had his turn keeps the squad as it is";
    EXPECT_EQ(Squad(0), "(3)567");
}

TEST_F(SquadEditorTest, TheGreatStageFillsAllItsSquadsBeforeAnybodySitsAndWaits) {
    // Seven heroes can be chosen, since 8 is passed over. With three places squad 20 takes three
    // and leaves four, two leaders for each squad to come; so 21 takes two and 22 gets the last
    // two. With two places the squads take six, and the seventh may wait in the last one, when no
    // place is left to fill.
    const struct {
        int32_t places;
        const char* squads[3];
    } cases[] = {{3, {"(1)(2)3|-", "(4)(5)-|-", "(6)(7)-|-"}}, {2, {"(1)(2)|-", "(3)(4)|-", "(5)(6)|7"}}};
    for (const auto& c : cases) {
        // The cases share one account, and squads left from the case before would still hold its
        // heroes.
        game::Team().squads = Empty;
        param = {};
        param.maxActorNum = c.places;
        Begin(20, SquadEditor::Rules::League);
        for (int32_t idx = 20; idx < 23; ++idx) {
            editor.ChangeSquadIdx(idx);
            editor.SetAutoAssignSquad();
        }
        for (int32_t round = 0; round < 3; ++round) EXPECT_EQ(Squad(20 + round), c.squads[round]) << c.places << " places";
    }
}

TEST_F(SquadEditorTest, StandsOnTheGridWhereNobodyElseDoes) {
    Begin(11);
    editor.SetAutoAssignSquad();
    EXPECT_FALSE(editor.MoveTo(Id(1), {0, 1}));
    EXPECT_TRUE(editor.MoveTo(Id(1), {3, 4}));
    // x lies in the low 16 bits and y above them: 3 + 4 * 65536 = 262147.
    EXPECT_EQ(editor.CurrentSquad()->slots[0]->xy, 3 | 4 << 16);
    editor.Remove(Id(2));
    Assign(1, 7);
    EXPECT_EQ(editor.CurrentSquad()->slots[1]->xy, 0) << "the first free cell";
}

TEST_F(SquadEditorTest, UnsavedChangesCountAsSuchAfterAVisitElsewhere) {
    Begin(0);
    Assign(0, 1);
    editor.End();
    // If the second Begin took the squad it finds for the saved one, the change made before End
    // would no longer count.
    Begin(0);
    EXPECT_TRUE(editor.IsChanged());
}

TEST_F(SquadEditorTest, TheStageIsFilledFromItsMiddle) {
    // Heroes are lettered in the order they are given. An even number gets an entry with race 0 in
    // front, written as a dash, so the row has an odd length: four heroes make the five entries of
    // -bcad.
    const char* places[] = {"a", "-ab", "bac", "-bcad", "cbdae", "-cdbeaf"};
    for (int count = 1; count <= 6; ++count) {
        List<Ptr<ActorSchema>> heroes;
        for (int i = 0; i < count; ++i) {
            heroes.push_back(std::make_shared<ActorSchema>());
            heroes.back()->race = 'a' + i;
        }
        std::string order;
        for (const auto& hero : SquadFigures::GetSortedActorSchemasForBackground(heroes)) order += hero->race ? char(hero->race) : '-';
        EXPECT_EQ(order, places[count - 1]);
    }
}

TEST_F(SquadEditorTest, AStageKnowsItsSquad) {
    // Predefined heroes outweigh all else and give -1, even beside a custom index. A custom index
    // of 25000 is taken as it is, while 35000 leads to 100000000 + stageId. A limit of 3 alone
    // makes index 3, but not together with a race filter. Without useConstraint the limit is
    // ignored.
    const struct {
        const char* constraint;
        int32_t stageId, squadIdx;
    } cases[] = {
        {R"(null)", 7, 0},
        {R"(null)", 9000005, 60},
        {R"({"useConstraint":false,"maxActorNum":3})", 7, 0},
        {R"({"useConstraint":true,"maxActorNum":3})", 7, 3},
        {R"({"useConstraint":true,"maxActorNum":3,"raceTagFilter":4})", 7, 100000007},
        {R"({"useConstraint":true})", 7, 100000007},
        {R"({"useConstraint":true,"customMainSquadIdx":25000})", 7, 25000},
        {R"({"useConstraint":true,"customMainSquadIdx":35000,"maxActorNum":3})", 7, 100000007},
        {R"({"useConstraint":true,"customMainSquadIdx":25000,"predefinedActorDatas":[{}]})", 7, -1},
    };
    for (const auto& c : cases) {
        const auto stage = Read<StageData>(std::string(R"({"squadConstraint":)") + c.constraint + "}");
        stage->stageId = c.stageId;
        EXPECT_EQ(SquadUtil::GetSquadIdxByStageData(*stage), c.squadIdx) << c.constraint;
    }
}

}  // namespace game
