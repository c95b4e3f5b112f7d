/*
 * Checks how places in a room are shared out, and how a room view enters, draws and leaves when
 * notices and a lost line cross each other. ArenaRoomTest builds a small game out of texts:
 * templates, balance rows, a camp scene and a session for one team. GoIn creates a game on the
 * virtual server, logs in, which opens the line, and pushes the view. Hear then puts notices
 * straight into that line, and Read answers the popups and collects their words. The screen
 * declarations are shared beyond a single test, so the fixture puts them back.
 */
#include "data/ArenaRecords.h"
#include "screens/room/ArenaRoomView.h"

#include "account/team/Session.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "arena/room/RoomCommands.h"
#include "arena/room/RoomNotices.h"
#include "arena/solo/Server.h"
#include "core/MainThreadWorker.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/room/RoomPlace.h"
#include "tests/data/GameData.h"
#include "tests/ui/GameFixture.h"
#include "ui/Screen.h"
#include "ui/UIBlockerManager.h"
#include "ui/ViewLoader.h"

namespace game {

// Each outcome has as many seats as there were before. Those who were seated already go first, in
// the order of the present list, and newcomers take what is left. With A0B0C0D0 before and
// B0E0A0C0D0 present, B, A, C and D fill the four seats, and E goes without although it is second
// in the list.
TEST(AssignSlots, PeopleKeepTheirPlacesAndTheDepartedLeaveTheirsEmpty) {
    const auto seats = [](std::string_view who) {  // "Aab.": A's hero 0, A's hero 1, B's ...
        List<RoomPlace> places = Empty;
        // Two characters make a seat, so "A0. " gives hero 0 of A and then an empty seat, whose
        // second character isn't looked at. A hero's number is a single digit, and a lone
        // character at the end would be ignored.
        for (size_t i = 0; i + 1 < who.size(); i += 2)
            places.push_back(who[i] == '.' ? RoomPlace() : RoomPlace{String(who.substr(i, 1)), who[i + 1] - '0'});
        return places;
    };
    const struct {
        const char *before, *present, *after;
    } cases[] = {
        {". . . . ", "A0B0", "A0B0. . "},       {"A0A1A2B0", "B0C0", "B0C0. . "},
        {"A0B0C0D0", "B0E0A0C0D0", "B0A0C0D0"},  // E finds no place
        {"A0. . . ", "A0A1", "A0A1. . "},       {". . ", "", ". . "},
    };
    for (const auto& c : cases) EXPECT_EQ(AssignSlots(seats(c.before), seats(c.present)), seats(c.after)) << c.before << c.present;
}

namespace {

// The answer to askToLeave is yes at once, so going back raises no popup and the cases that begin
// with it expect no words. The three texts differ, so that what Read returns shows which way out
// was taken.
constexpr ArenaRoom::Kind Trial{.chat = "trial",
                                .lost = "lost",
                                .closed = "closed",
                                .wasClosed = "too late",
                                .choice = UIActorSelectionPopup::Type::Raid,
                                .preset = 1,
                                .askToLeave = [](const ArenaRoom&, Func<void(bool)> answer) { answer(true); }};

struct TrialParam : ViewParam {};
// When EnterRoom refuses, OnStartup draws nothing and changes stays 0, which is how a test sees
// that there was no room to show.
class TrialRoomView : public ArenaRoomView<TrialParam> {
    COMPONENT(TrialRoomView, ArenaRoomView<TrialParam>)
public:
    // The type of the raid room is borrowed, so the fixture has to register the template and the
    // declaration of this view under RaidRoomView too.
    game::ViewType ViewType() const override { return game::ViewType::RaidRoomView; }
    using ArenaRoomView::room;
    int changes = 0;

protected:
    void OnStartup() override {
        if (EnterRoom(Trial)) Refresh();
    }
    // A drawing without a game fails the test here, whichever case brought it about.
    void Refresh() override {
        EXPECT_TRUE(room->GamePtr());
        ++changes;
    }
};
MEMBERS(TrialRoomView)

/// A room on a line that stands, and a server whose words are written here.
struct ArenaRoomTest : GameFixture {
    // One race and one raid card with a single degree. GoIn asks for type 1 and degree 1, so those
    // numbers must agree with the ones in this text.
    const GameData data{{"ActorBalanceData", R"({"raceDataMap":{"1":{"type":1,"bornStrWeight":1,"fixedMaxHp":100}}})"},
                        {"ArenaBalanceData", R"({"raidCards":[{"type":1,"maxEntryNum":3,"prepareDuration":9000,
                            "degrees":[{"degree":1,"levelSet":[{"name":"den","startPoints":[{"teamFlag":1}]}]}]}]})"}};
    // Members are initialised before the constructor's body runs, so this is the state before the
    // loop below changes it.
    const Screens::Facts usual = Screens::Declared();

    ArenaRoomTest() {
        // Work queued for the main thread is run before each frame, so that Frames carries it
        // along as well.
        app.beforeFrame = [](float) { MainThreadWorker::Instance().RunPending(); };
        // Read looks for a child called Message, so that name has to stay. Fading is off, so that
        // an answered popup doesn't linger into the next look.
        for (const char* path : {"ui/popup/MessagePopup", "_Prefab/LoginMessagePopup"})
            templates[path] = R"({"name":"Popup","components":[{"type":"UIMessagePopup","labelMessage":"Message","usePopupFadeOut":false}],
                "children":[{"name":"Message","components":[{"type":"UILabel"}]}]})";
        templates["ui/popup/ActorSelectionPopup"] = R"({"name":"Heroes","components":[{"type":"UIActorSelectionPopup","listActor":"List",
            "usePopupFadeOut":false}],"children":[{"name":"List","components":[{"type":"UIActorList"}]}]})";
        for (const ViewType type : {ViewType::LoginView, ViewType::CampView, ViewType::PlazaView, ViewType::RaidRoomView}) {
            const std::string name = NameOf(type);
            templates["ui/prefab/" + name] = R"({"name":")" + name + R"(","components":[{"type":")" +
                                             (type == ViewType::RaidRoomView ? "TrialRoomView" : "ViewBase") + R"("}]})";
            Screens::Declared()[int32_t(type)] = {.param = [] { return Ptr<ViewParam>(std::make_shared<TrialParam>()); },
                                                  .keepsLines = type == ViewType::RaidRoomView};
        }
        // The camp has to stand before a room is pushed, as it is the view that going back leads
        // to.
        templates["scene/S"] = SceneText("CampView");
        Open("S");
        Frames(20);
        const auto team = std::make_shared<TeamSchema>();
        // The notice in shownOut names the same id, which makes it mean this player and not
        // another.
        team->_id = "me";
        Session::Instance().Init(team);
    }
    ~ArenaRoomTest() override {
        NetworkServiceManager::ShutdownAll();
        Session::End();
        Screens::Declared() = usual;
    }

    /// `onTheWay`: what happens between the login and the view.
    TrialRoomView& GoIn(const Func<void()>& onTheWay = [] {}) {
        RaidCardSchema card;
        card.type = card.degree = 1;
        Arena::Virtual::Server::Instance().CreateGame(card, false, [](auto*) {});
        // The game has to exist before the login, and the three frames let the login be answered
        // before onTheWay touches the line.
        NetworkServiceManager::Create<NS_Arena>().GetCommand<ArenaNet::LoginByToken>().Request("vr", 9999, [](auto) {});
        Frames(3);
        onTheWay();
        ViewLoader::Instance().Push(ViewType::RaidRoomView);
        Frames(20);
        // The view is used unchecked, so it must still be there after twenty frames, even when the
        // room was refused and a popup waits for its answer.
        return *ViewLoader::Instance().GetView<TrialRoomView>(ViewType::RaidRoomView);
    }
    static NS_Arena* Line() { return NetworkServiceManager::Find<NS_Arena>(); }
    template <class Notice, class Change>
    static void Hear(Change change) {
        typename Notice::MessageType message;
        change(message);
        // A handler may end the very line it was called through. This reference keeps the service
        // alive until Take has returned.
        const auto kept = Line()->shared_from_this();  // as for what really comes
        Line()->GetResponse<Notice>().Take(message);
    }
    static bool IsInCamp() { return ViewLoader::Instance().CurrentViewType() == ViewType::CampView; }
    /// What the player is told, one after the other.
    std::string Read() {
        std::string told;
        // Five popups at most, so one that returns after each answer ends in a failed comparison
        // and not in an endless loop. Two in a row would read "closed;lost;". The answer may set
        // off a change of view, hence the frames before each look.
        for (int i = 0; i < 5; ++i) {
            Frames(20);
            UIPopupBase* popup = UIPopupBase::GetLastPopup();
            if (!popup) break;
            told += std::string(popup->Object().Find("Message")->Get<UILabel>()->Text().View()) + ";";
            popup->Yes();
        }
        return told;
    }
};

}  // namespace

// Ten cases run twice, the second time with the hero popup open. No frame passes between the two
// events of a case. The first one decides what is told, except that going back right after a loss
// leaves the loss unsaid.
TEST_F(ArenaRoomTest, HasOneWayOutWhateverHappensAtOnce) {
    const auto lost = [] { Line()->Disconnect(); };
    const auto closed = [] { Hear<ArenaNet::OnGameDestroy>([](auto&) {}); };
    const auto back = [] { ViewLoader::Instance().BackToPrev(); };
    const auto shownOut = [] { Hear<ArenaNet::OnKickPlayer>([](auto& told) { told.set_teamid("me"); }); };
    const struct {
        const char* name;
        Func<void()> first, second;
        const char* told;
    } cases[] = {{"lost", lost, [] {}, "lost;"},
                 {"closed, then lost", closed, lost, "closed;"},
                 {"closed, then back", closed, back, "closed;"},
                 {"back, then closed", back, closed, ""},
                 {"lost, then back", lost, back, ""},
                 {"back twice", back, back, ""},
                 {"shown out", shownOut, [] {}, "code.onkickplayer.1;"},
                 {"shown out, then closed", shownOut, closed, "code.onkickplayer.1;"},
                 {"closed, then shown out", closed, shownOut, "closed;"},
                 {"back, then shown out", back, shownOut, ""}};
    for (const bool isChoosing : {false, true})
        for (const auto& c : cases) {
            SCOPED_TRACE(std::string(c.name) + (isChoosing ? ", while choosing a hero" : ""));
            TrialRoomView& view = GoIn();
            if (isChoosing) {
                view.room->ChooseHero(Empty);
                Frames(2);
                // Without an open popup this round would merely repeat the first half. The popup
                // has no Message child, so leaving the room must have closed it before Read looks.
                ASSERT_TRUE(UIPopupBase::GetLastPopup());
            }
            c.first();
            // The first event may have taken the line away already, and then the second would have
            // nothing to act on.
            if (Line()) c.second();
            EXPECT_EQ(Read(), c.told);
            const bool isOut = std::string_view(c.told).starts_with("code.onkickplayer");
            EXPECT_EQ(ViewLoader::Instance().CurrentViewType(), isOut ? ViewType::PlazaView : ViewType::CampView);
            // However the room was left, no line, popup or blocker may remain.
            EXPECT_FALSE(Line());
            EXPECT_TRUE(UIPopupBase::Popups().empty());
            EXPECT_FALSE(UIBlockerManager::IsBlocked());
            // Whoever was shown out stands in the plaza, and the next round has to begin in the
            // camp.
            if (isOut) back(), Frames(20);
        }
}

// Here the break comes after the login but before the view. A destroyed game and a service that is
// gone both count as too late, while a line that was cut is told as lost.
TEST_F(ArenaRoomTest, WhoeverComesTooLateHearsItAndGoesBack) {
    const struct {
        Func<void()> onTheWay;
        const char* told;
    } cases[] = {{[] { Hear<ArenaNet::OnGameDestroy>([](auto&) {}); }, "too late;"},
                 {[] { Line()->Disconnect(); }, "lost;"},
                 {[] { NetworkServiceManager::ShutdownAll(); }, "too late;"}};
    for (const auto& c : cases) {
        // The count is read before Read answers the popup, since the view is left after that.
        EXPECT_EQ(GoIn(c.onTheWay).changes, 0) << "nothing is there to be drawn";
        EXPECT_EQ(Read(), c.told);
        EXPECT_TRUE(IsInCamp());
        EXPECT_FALSE(Line());
    }
}

TEST_F(ArenaRoomTest, DrawsOnceAFrameAndNothingAfterIt) {
    TrialRoomView& view = GoIn();
    // Entering has drawn the room already, so the count begins afresh.
    view.changes = 0;
    for (const char* who : {"anna", "bo", "cleo"}) Hear<ArenaNet::OnPlayerConnect>([&](auto& told) { told.set_teamid(who); });
    Frames(1);
    EXPECT_EQ(view.changes, 1);
    // The player himself and three others. Hear goes past the server, so the card's maxEntryNum of
    // 3 doesn't hold them back.
    EXPECT_EQ(view.room->Game().entries.size(), 4u);
    // This notice would ask for another drawing in the next frame, but the room ends before that
    // frame comes.
    Hear<ArenaNet::OnKickPlayer>([](auto& told) { told.set_teamid("bo"); });
    view.room->End();
    Frames(2);
    EXPECT_EQ(view.changes, 1);
    EXPECT_TRUE(Line()) << "whoever only looks elsewhere comes back to his room";
}

}  // namespace game
