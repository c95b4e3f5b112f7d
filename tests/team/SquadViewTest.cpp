/*
 * Plays through the squads' screens frame by frame and compares the player's own team with the
 * account that the sandbox server has stored. Most steps are scripts handed to Do, which gives an
 * empty text when all of them went through. The tests change a squad, leave the screen in
 * different ways or spoil the connection, and then check that both sides agree and the player can
 * go on. One test uses the editor without its screen, to have several saves under way at once.
 */
#include "account/modes/FlagPvpDeals.h"
#include "data/Enums.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "screens/team/SquadEditor.h"
#include "server/GameClient.h"
#include "tests/startup/RoadFixture.h"
#include "tests/ui/AmberButtons.h"
#include "ui/UIPopupBase.h"

namespace game {

/// The squads' screen as a player uses it, with the servers behind it.
class SquadViewTest : public RoadFixture {
protected:
    // A failed ASSERT leaves just this method and not the test that called it, so callers look at
    // HasFailure before they go on. Comparing the squad with what it was before catches a tap that
    // changed nothing.
    void OpenAndSendOneHome(const char* why) {
        ViewLoader::Instance().Push(ViewType::SquadView, std::make_shared<SquadViewParam>());
        ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::SquadView); })) << why;
        const std::string before = Own();
        ASSERT_EQ(Do("wait \"Leave in camp\"\n tap \"Leave in camp\"\n sleep 0.3"), "") << why;
        ASSERT_NE(Own(), before) << why;
    }
    // Lists the ids in the order of their places and gives an empty text for a missing squad. Who
    // leads isn't part of it, so a change of leader doesn't show in this comparison.
    static std::string SlotsOf(const SquadSchema* squad) {
        std::string ids;
        for (const auto& slot : squad ? squad->slots : List<Ptr<SquadSlotSchema>>(Empty)) ids += std::string(slot->actorId) + " ";
        return ids;
    }
    std::string Own() { return SlotsOf(Team().GetSquad(0).get()); }
    std::string OfTheServer() { return SlotsOf(SquadOfTheServer(0).get()); }
    // Loads the account anew on each call, so a condition that is asked every frame sees a save as
    // soon as it is stored.
    Ptr<SquadSchema> SquadOfTheServer(int32_t idx) {
        const Ptr<TeamState> state = sandbox->GetAccounts().Load(Team()._id);
        return FindRecord(state->squads, &SquadSchema::idx, idx);
    }
};

TEST_F(SquadViewTest, TheServerLearnsOfItHoweverThePlayerLeaves) {
    GoToCampAsNewGuest();
    ViewLoader& views = ViewLoader::Instance();
    struct {
        const char* name;
        void (*leave)(ViewLoader& views);
    } ways[] = {{"back", [](ViewLoader& v) { v.BackToPrev(); }},
                {"to another screen", [](ViewLoader& v) { v.Push(ViewType::TeamView); }},
                {"home", [](ViewLoader& v) { v.BackTo(ViewType::CampView); }}};
    for (const auto& way : ways) {
        OpenAndSendOneHome(way.name);
        ASSERT_FALSE(HasFailure());
        way.leave(views);
        EXPECT_TRUE(FramesUntil([] { return !IsIn(ViewType::SquadView) && !ViewLoader::Instance().IsLoading(); })) << way.name;
        EXPECT_TRUE(FramesUntil([this] { return OfTheServer() == Own(); })) << way.name;
        // The three ways end on different screens; the next one has to start from the camp again.
        views.BackTo(ViewType::CampView);
        ASSERT_TRUE(IsInCamp()) << way.name;
    }
}

/// Whoever touches what shines leaves nobody behind while there is room, and doesn't try again without him.
TEST_F(SquadViewTest, TheAmberButtonFillsWhatIsEmpty) {
    using Names = std::vector<std::string>;
    GoToCampAsWorkbench();
    OpenAndSendOneHome("room");
    ASSERT_FALSE(HasFailure());
    EXPECT_EQ(AmberButtons(), Names{"Fill"});
    // He leaves with the gap unfilled, so that after the lost battle there is still a place for
    // Fill to close.
    ViewLoader::Instance().BackToPrev();
    ASSERT_TRUE(IsInCamp());
    ASSERT_EQ(
        Do("open AdventureView\n sleep 1\n lamp 101\n wait \"Face them\"\n sleep 0.5\n tap \"Face them\"\n wait BattleView\n sleep 2\n "
           "over lost\n wait ReportView\n sleep 4\n alone"),
        "");
    EXPECT_EQ(AmberButtons(), Names{"Advice"});
    ASSERT_EQ(Do("tap Advice\n wait SquadView\n sleep 1\n tap Fill\n sleep 0.5"), "");
    EXPECT_EQ(AmberButtons(), Names{"Ready"});
}

/// Better gear for a weak hero helps less than a strong one who sits in camp.
TEST_F(SquadViewTest, WhoeverWasBeatenAloneCanSendSomebodyStronger) {
    GoToCampAsWorkbench();
    // The last wait is the real check: the squads' screen must open with the exchange already
    // proposed. Whether it is carried out isn't tested here.
    ASSERT_EQ(Do("mission 4 2\n wait Go\n sleep 1\n tap Go\n wait \"Go anyway?\"\n sleep 0.5\n tap Yes\n wait BattleView\n sleep 2\n "
                 "over lost\n wait ReportView\n sleep 4\n tap \"stronger: Girand\"\n wait SquadView\n wait \"Girand for Dovan?\""),
              "");
}

TEST_F(SquadViewTest, ASquadOfTheLeagueIsReadyAsSoonAsSomebodyLeadsIt) {
    using Names = std::vector<std::string>;
    GoToCampAsWorkbench();
    ASSERT_EQ(Do("enlist\n league\n wait \"Your squad\"\n sleep 1\n tap \"Your squad\"\n wait \"Follow the others\"\n sleep 1\n "
                 "tap \"Follow the others\"\n sleep 0.5"),
              "");
    EXPECT_EQ(AmberButtons(), Names{});
    ASSERT_EQ(Do("tap \"Lead the way\"\n sleep 0.5"), "");
    EXPECT_EQ(AmberButtons(), Names{"Ready"});
}

TEST_F(SquadViewTest, WhoeverSendsNobodyToTheLeagueIsAskedTheSecondTimeAndMayLeave) {
    GoToCampAsNewGuest();
    const auto param = std::make_shared<SquadViewParam>();
    param->initialSquadIdx = FlagPvpDeals::AttackSquadsOf(Team(), int32_t(FlagPvpType::Normal))[0];
    ViewLoader::Instance().Push(ViewType::FlagPvpSquadView, param);
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::FlagPvpSquadView); }));
    ViewLoader::Instance().BackToPrev();
    // The popup would need some frames to appear, so its absence means something only after a few
    // have passed. The second attempt to leave is the one that brings it up.
    Frames(10);
    EXPECT_FALSE(UIPopupBase::GetLastPopup());  // he is told why
    ViewLoader::Instance().BackToPrev();
    ASSERT_EQ(Do("wait \"Leave without saving\"\n sleep 0.5\n tap \"Leave\""), "");
    EXPECT_TRUE(IsInCamp());
}

/// While a squad is being changed the line breaks: for a moment, and for good.
TEST_F(SquadViewTest, ALostConnectionStrandsNobody) {
    GoToCampAsNewGuest();
    OpenAndSendOneHome("lost answer");
    ASSERT_FALSE(HasFailure());
    // With the answer lost the screen must still close, and the server must have the squad as the
    // player sees it.
    sandbox->Spoil("AssignActorsToSquads", HttpFault::LoseAnswer);
    ViewLoader::Instance().BackToPrev();
    ASSERT_TRUE(IsInCamp());
    EXPECT_EQ(OfTheServer(), Own());

    OpenAndSendOneHome("lost line");
    ASSERT_FALSE(HasFailure());
    GameClient::Instance().Disconnect();
    ASSERT_EQ(Do("wait \"Step onto the road\" 900\n tap \"Step onto the road\""), "");
    ASSERT_TRUE(ComesHome());
    // The change was made just before the line broke. What counts is that both sides show the same
    // squad after the return, whichever it is.
    EXPECT_EQ(Own(), OfTheServer());
    OpenAndSendOneHome("the next evening");
}

/// A page saves by itself in each pause: on a slow line that is still on its way when the player has thought better of it.
TEST_F(SquadViewTest, WhoeverLeadsAgainBeforeTheAnswerComesLeads) {
    GoToCampAsWorkbench();
    SquadViewParam param;
    SquadEditor editor;
    editor.Begin(param, SquadEditor::Rules::Squad);
    const auto lead = [&editor](const String& hero) {
        editor.SetControlActor(hero);
        editor.Save([](bool) {});
    };
    const String leader = editor.CurrentSquad()->GetControlActor()->actorId;
    const auto& slots = editor.CurrentSquad()->slots;
    // Picks somebody other than the leader: place 1 if the leader stands in place 0, else place 0.
    // The next call puts the old leader back while the first save is still under way. If that were
    // taken for no change, the server would be left with the other hero.
    lead(slots[slots[0]->actorId == leader ? 1 : 0]->actorId);
    lead(leader);
    ASSERT_TRUE(FramesUntil([] { return !GameClient::Instance().HasAnyRequest(); }));
    EXPECT_EQ(SquadOfTheServer(0)->GetControlActor()->actorId, leader);
    EXPECT_FALSE(editor.IsChanged());

    sandbox->Refuse("AssignActorsToSquads", "Squad_NotPossible");
    // This save is refused, but its answer isn't there yet when the next Save is called.
    // EXPECT_FALSE on the optional checks that it holds no value, so the callback hasn't run. At
    // the end it holds true and the server has the new leader, so the refused change did get
    // through with the second save.
    lead(slots[slots[0]->actorId == leader ? 1 : 0]->actorId);
    std::optional<bool> isSaved;
    editor.Save([&isSaved](bool isThere) { isSaved = isThere; });
    EXPECT_FALSE(isSaved) << "what is on its way may be refused";
    ASSERT_TRUE(FramesUntil([] { return !GameClient::Instance().HasAnyRequest(); }));
    EXPECT_EQ(isSaved, true);
    EXPECT_NE(SquadOfTheServer(0)->GetControlActor()->actorId, leader);
}

/// Where squads stand on a grid, a popup beside them is about one hero's tactics, and then about the next one who is touched.
TEST_F(SquadViewTest, TacticsAreChosenBesideTheSquad) {
    constexpr int32_t Tournament = 70;
    GoToCampAsNewGuest();
    const auto param = std::make_shared<SquadViewParam>();
    param->initialSquadIdx = Tournament;
    ViewLoader::Instance().Push(ViewType::SquadView, param);
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::SquadView); }));
    // Looks the squad up on each call, so that it shows the state after the latest tap.
    const auto slot = [](int32_t place) { return Team().GetSquad(Tournament)->slots[size_t(place)]; };
    const auto goesFor = [&slot](int32_t place) { return AITargetTacticsType(slot(place)->aiTargetTactics); };
    using enum AITargetTacticsType;

    ASSERT_EQ(Do("wait Fill\n tap Fill\n sleep 0.5"), "");
    const AITargetTacticsType habit = goesFor(1);
    ASSERT_EQ(Do("tap \"Tactics\"\n wait \"Helpers first\"\n sleep 0.5\n tap \"Helpers first\"\n sleep 0.2"), "");
    EXPECT_EQ(goesFor(0), FlagPvpSupportAssasination);
    // The popup stays open while another card is touched by its position on the screen; if the
    // cards move, these numbers must follow. Hero 0 has to keep his choice, as the next one is
    // meant for hero 1.
    ASSERT_EQ(Do("tap 171 652\n sleep 0.5\n tap \"Intruders first\"\n sleep 0.2"), "") << "the second card";
    EXPECT_EQ(goesFor(0), FlagPvpSupportAssasination);
    EXPECT_EQ(goesFor(1), FlagPvpInterception);
    ASSERT_EQ(Do("tap OldWays\n sleep 0.2\n tap \"Lead\"\n sleep 0.2\n tap Shut\n gone \"Helpers first\""), "");
    EXPECT_EQ(goesFor(1), habit);
    EXPECT_TRUE(slot(1)->isControlActor);

    ViewLoader::Instance().BackToPrev();
    ASSERT_TRUE(IsInCamp());
    const Ptr<SquadSchema> stored = SquadOfTheServer(Tournament);
    ASSERT_TRUE(stored);
    EXPECT_EQ(stored->slots[0]->aiTargetTactics, int32_t(FlagPvpSupportAssasination));
}

}  // namespace game
