#include "data/TeamRecords.h"
#include "screens/team/SquadViewParam.h"
#include "server/GameClient.h"
#include "tests/startup/RoadFixture.h"

namespace game {

/// The squads' screen as a player uses it, with the servers behind it.
class SquadViewTest : public RoadFixture {
protected:
    void OpenAndSendOneHome(const char* why) {
        ViewLoader::Instance().Push(ViewType::SquadView, std::make_shared<SquadViewParam>());
        ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::SquadView); })) << why;
        const std::string before = Own();
        ASSERT_EQ(Do("wait \"Stay here\"\n tap \"Stay here\"\n sleep 0.3"), "") << why;
        ASSERT_NE(Own(), before) << why;
    }
    static std::string SlotsOf(const SquadSchema* squad) {
        std::string ids;
        for (const auto& slot : squad ? squad->slots : List<Ptr<SquadSlotSchema>>(Empty)) ids += std::string(slot->actorId) + " ";
        return ids;
    }
    std::string Own() { return SlotsOf(Session::Instance().Team().GetSquad(0).get()); }
    std::string OfTheServer() {
        const Ptr<TeamState> state = sandbox->GetAccounts().Load(Session::Instance().Team()._id);
        const auto squad = std::ranges::find(state->squads, 0, [](const auto& each) { return each->idx; });
        return SlotsOf(squad == state->squads.end() ? nullptr : squad->get());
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
        views.BackTo(ViewType::CampView);
        ASSERT_TRUE(IsInCamp()) << way.name;
    }
}

/// While a squad is being changed the line breaks: for a moment, and for good.
TEST_F(SquadViewTest, ALostConnectionStrandsNobody) {
    GoToCampAsNewGuest();
    OpenAndSendOneHome("lost answer");
    ASSERT_FALSE(HasFailure());
    sandbox->Spoil("AssignActorsToSquads", HttpFault::LoseAnswer);
    ViewLoader::Instance().BackToPrev();
    ASSERT_TRUE(IsInCamp());
    EXPECT_EQ(OfTheServer(), Own());

    OpenAndSendOneHome("lost line");
    ASSERT_FALSE(HasFailure());
    GameClient::Instance().Disconnect();
    ASSERT_EQ(Do("wait \"Step onto the road\" 900\n tap \"Step onto the road\""), "");
    ASSERT_TRUE(ComesHome());
    EXPECT_EQ(Own(), OfTheServer());
    OpenAndSendOneHome("the next evening");
}

}  // namespace game
