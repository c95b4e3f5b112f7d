/*
 * Plays a small mini game from the camp and back, through the real ViewLoader, popups and time
 * scale. The fixture registers short rules and templates, opens the camp and pushes the game over
 * it; Begin presses through to the running play, and Leave goes back and checks that nothing is
 * left behind. The tests leave in different phases, put the app into the background, and look at
 * how the score is told and shown. What the fixture changes in the shared declarations and balance
 * data is undone in its destructor.
 */
#include "core/TimeController.h"
#include "data/BalanceManager.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/ui/UILabel.h"
#include "screens/minigame/MiniGameUtil.h"
#include "screens/minigame/MiniGameView.h"
#include "tests/ui/GameFixture.h"
#include "ui/Screen.h"
#include "ui/UIBlockerManager.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

// The place to come back to: it answers with CampView, which is what Leave looks for.
class Home : public ViewBaseEx<MiniGameViewParam> {
    COMPONENT(Home, ViewBaseEx<MiniGameViewParam>)
public:
    game::ViewType ViewType() const override { return game::ViewType::CampView; }
};
MEMBERS(Home)

/// Ten points a second, for two seconds in which the world runs twice as fast.
class TrialGame : public MiniGameView {
    COMPONENT(TrialGame, MiniGameView)
public:
    // Answers to MobDivisionView, so that pushing this screen brings the trial game from the
    // fixture's template.
    game::ViewType ViewType() const override { return game::ViewType::MobDivisionView; }
    int told = 0;
    String ShownScore() const { return labelCurScore->Text(); }
    /// By a touch that ends the play, and then shows what it has brought.
    void Win() {
        Finish(true);
        RefreshScore();
    }

protected:
    Course CourseOf() const override { return {.endsByTime = true}; }
    std::unique_ptr<MiniGameMode> NewMode() const override { return std::make_unique<MiniGameMode_MobDivision>(*this); }
    bool Prepare() override { return true; }
    void Play(float) override {}
    // Two seconds of play bring about 20 points, so anything above 1000 shows that AddTimeScore
    // has run. Before there is a mode only the bonus counts.
    int32_t Score() const override { return int32_t(_mode ? _mode->PlayTime() * 10 : 0) + bonus; }
    void AddTimeScore(float) override { bonus = 1000; }
    void TellServer() override { ++told; }

private:
    int32_t bonus = 0;
};
MEMBERS(TrialGame)

class MiniGameViewTest : public GameFixture {
protected:
    MiniGameViewTest() {
        // Every balance file gets a default record of its type; the play time and pace are written
        // into the rules before all of them are registered together.
        Dict<String, Ptr<void>> rows;
        for (const String& name : BalanceManager::GetFileNames()) rows.Add(name, RecordType::Find(name)->create());
        MobDivisionData& rules = *std::static_pointer_cast<MiniGameBalanceData>(rows["MiniGameBalanceData"])->mobDivision;
        rules.playTime = 2;
        rules.timeScale = 2;
        String wrong;
        BalanceManager::RegisterBalanceDatas(rows, wrong);
        templates["ui/popup/MessagePopup"] = R"({"name":"Popup","components":[{"type":"UIMessagePopup"}]})";
        templates["ui/prefab/CampView"] = R"({"name":"Camp","components":[{"type":"Home"}]})";
        templates["ui/prefab/MobDivisionView"] = R"({"name":"Game","components":[{"type":"TrialGame","labelCurScore":"Points"}],
            "children":[{"name":"Points","components":[{"type":"UILabel"}]}]})";
        templates["scene/Camp"] = SceneText("CampView");
        // Declared() hands out shared state, so this change and the next would reach later tests
        // if the destructor didn't put the old declarations back.
        Screens::Declared()[int32_t(ViewType::CampView)].param = [] { return Ptr<ViewParam>(std::make_shared<MiniGameViewParam>()); };
        Screens::Declared()[int32_t(ViewType::MobDivisionView)].scene = {};
        Open("Camp");
        Frames(20);
        loader.Push(ViewType::MobDivisionView, std::make_shared<MiniGameViewParam>());
        Frames(10);
    }
    ~MiniGameViewTest() override {
        Screens::Declared() = usual;
        BalanceManager::Reset();
    }
    void Press() {
        for (const auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp}) {
            InputEvent event;
            event.kind = kind;
            event.finger = 1;
            event.position = {0.5f, 0.5f};
            app.Handle(event);
            Frames(1);
        }
    }
    void Begin() {
        // Presses at steps 0, 10, 20 and so on and lets one frame go by at the others, for 200
        // steps at most, since it isn't known here how many presses the way to the play takes.
        for (int i = 0; i < 200 && !Game().Mode()->IsRunning(); ++i) i % 10 ? Frames(1) : Press();
        ASSERT_TRUE(Game().Mode()->IsRunning());
    }
    /// The back key's question, answered. True: the player is at home, and nothing holds him up.
    void Leave(bool isAsked) {
        loader.BackToPrev();
        Frames(3);
        ASSERT_EQ(UIPopupBase::GetLastPopup() != nullptr, isAsked);
        if (isAsked) UIPopupBase::GetLastPopup()->Yes();
        Frames(20);
        EXPECT_EQ(loader.CurrentViewType(), ViewType::CampView);
        EXPECT_FALSE(UIBlockerManager::IsBlocked());
        // A running play sets this layer to 2; back at home it must be 1 again, or the camp would
        // run too fast.
        EXPECT_EQ(TimeController::Instance().GetTimeScale(TimeLayerType::Action), 1);
    }
    // The cast throws std::bad_cast if another view is current, so this is only for while the game
    // is open.
    TrialGame& Game() { return dynamic_cast<TrialGame&>(*loader.CurrentView()); }
    ViewLoader& loader = ViewLoader::Instance();
    // Member initialisers run before the constructor's body, so this copy is taken before anything
    // is changed.
    const Screens::Facts usual = Screens::Declared();
};

TEST_F(MiniGameViewTest, WhoLeavesInAnyPhaseIsAtHomeAndFree) {
    Frames(45);  // the guide waits for a press
    Leave(true);
    loader.Push(ViewType::MobDivisionView, std::make_shared<MiniGameViewParam>());
    Frames(10);
    Begin();
    EXPECT_EQ(TimeController::Instance().GetTimeScale(TimeLayerType::Action), 2);
    // From here on the world takes its pace from the TimeController in every frame, so whatever
    // the question does to that time reaches the play as well.
    app.beforeFrame = [this](float seconds) { app.GetWorld().SetTimeScale(TimeController::Instance().Update(seconds)); };
    loader.BackToPrev();
    Frames(3);
    // Taken once the question is up; twenty more frames may not add anything to it, hence the
    // exact comparison.
    const float played = Game().Mode()->PlayTime();
    Frames(20);
    EXPECT_EQ(Game().Mode()->PlayTime(), played) << "the game goes on behind the question";
    UIPopupBase::GetLastPopup()->No();
    Frames(5);
    EXPECT_GT(Game().Mode()->PlayTime(), played);
    Leave(true);
}

TEST_F(MiniGameViewTest, WhoeverPutsItAwayLosesNoTry) {
    app.beforeFrame = [this](float seconds) { app.GetWorld().SetTimeScale(TimeController::Instance().Update(seconds)); };
    Begin();
    InputEvent event;
    event.kind = InputEvent::Kind::Background;
    app.Handle(event);
    Frames(100);
    ASSERT_TRUE(Game().Mode()->IsRunning());
    const float played = Game().Mode()->PlayTime();
    event.kind = InputEvent::Kind::Foreground;
    app.Handle(event);
    // No frame runs between the return and this check: the question has to be there at once.
    ASSERT_TRUE(UIPopupBase::GetLastPopup());
    UIPopupBase::GetLastPopup()->No();
    Frames(5);
    EXPECT_GT(Game().Mode()->PlayTime(), played);
    Leave(true);
}

TEST_F(MiniGameViewTest, TheScoreIsToldOnceAlsoByWhoLeavesFirst) {
    Begin();
    while (!Game().IsOver()) Frames(1);
    // The play is over but the server hasn't heard of it yet, so going back at this moment has to
    // tell it.
    EXPECT_EQ(Game().told, 0);
    // Held on to because Game() asks for the current view, which may be another one after going
    // back.
    Ref<TrialGame> game = &Game();
    loader.BackToPrev();
    Frames(1);
    EXPECT_EQ(game->told, 1);
    Frames(40);
    EXPECT_EQ(loader.CurrentViewType(), ViewType::CampView);
}

TEST_F(MiniGameViewTest, WhatTheTimeBringsIsCountedUpFromThePlaysOwnScore) {
    Begin();
    Frames(5);
    Game().Win();
    const MiniGameView& game = Game();
    EXPECT_GT(game.Score(), 1000);
    // Fewer than four characters means below 1000: the label still starts from the play's own
    // points while Score() already has the bonus.
    EXPECT_LT(Game().ShownScore().size(), 4u) << Game().ShownScore();
}

TEST(MiniGameUtil, OnlyTheUpperHalfHearsHowHighItStands) {
    constexpr struct {
        int32_t rank, all, percent;
    } cases[] = {
        {1, 1000, 1}, {1, 3, 1}, {28, 91, 30}, {50, 100, 50}, {51, 100, 0}, {1, 1, 0}, {0, 100, 0}, {3, 0, 0}, {2000000000, 2100000000, 0}};
    // 1 of 1000 is a tenth of a percent but shows as 1, and the first of three is also told 1, not
    // 33. 28 of 91 is 30.77 and gives 30. 50 of 100 is the last to hear anything; 51 gets 0, as do
    // a lone player, rank 0 and an empty table. In the last case a rank times 100 would not fit
    // into 32 bits.
    for (const auto& c : cases) EXPECT_EQ(MiniGameUtil::TopPercent(c.rank, c.all), c.percent) << c.rank << " of " << c.all;
}

}  // namespace
}  // namespace game
