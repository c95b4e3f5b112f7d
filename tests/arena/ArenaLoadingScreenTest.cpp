/*
 * Drives the loading screens of three arena modes against a server that the test plays itself. The
 * fixture puts StandIn in IArenaGame::current and registers a small prefab for each mode. After
 * LoadingScreen::End the screen asks for the world, then for entry, and goes once both are granted
 * and the battle has started. StandIn keeps both callbacks, so a test chooses when and how the
 * server answers, and it notes in said what the screen told it.
 */
#include "arena/ArenaLoadingScreens.h"

#include "account/modes/ResultCode.h"
#include "account/team/Session.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "data/ArenaGameRecords.h"
#include "data/TeamRecords.h"
#include "engine/ui/UILabel.h"
#include "tests/ui/GameFixture.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIMessagePopup.h"

namespace game {
namespace {

using Arena::ResultCode;

/// A server that answers when the test says so.
struct StandIn : IArenaGame {
    Arena_GameInfo info;
    std::string said;
    // A new request replaces the callback kept before, so a test calls these only after the screen
    // has asked.
    Func<void(ResultCode)> world, entry;

    const Arena_GameInfo* GameInfo() const override { return &info; }
    void UpdateLoadingProgress(int32_t percent) override { said += std::to_string(percent) + " "; }
    void GetWorldInfo(Func<void(ResultCode)> callback) override { world = std::move(callback); }
    void EnterGame(Func<void(ResultCode)> callback) override {
        said += "enter ";
        entry = std::move(callback);
    }
    void Leave() override { said += "leave "; }
};

class ArenaLoadingScreenTest : public GameFixture {
protected:
    ArenaLoadingScreenTest() {
        for (const char* mode : {"Duel", "Raid", "Dominion"}) {
            // For "Duel" this makes ui/prefab/LoadingScreenContextDuel, whose component has the
            // same name and whose labelMsg points to the child Msg that Text() reads.
            const std::string type = std::string("LoadingScreenContext") + mode;
            templates["ui/prefab/" + type] = R"({"name":"Screen","components":[{"type":")" + type +
                                             R"(","labelMsg":"Msg"}],"children":[{"name":"Msg","components":[{"type":"UILabel"}]}]})";
        }
        templates["scene/S"] = SceneText("NoView");
        Open("S");
        *IArenaGame::current = &server;
        server.info.state = int32_t(IArenaGame::State::Ready);
        for (const char* id : {"me", "you", "bot"}) {
            const auto entry = std::make_shared<Arena_GameEntryInfo>();
            entry->id = id;
            entry->isBot = entry->id == "bot";
            server.info.entries.push_back(entry);
        }
        // Makes the first entry the player's own, so that "you" is the other player.
        Team()._id = "me";
        Session::Instance().IsOnlineMode = true;
        LoadingScreen::Begin(ViewType::NoView, ViewType::NullView, nullptr, {}, false, 0, [] {});  // the first of a run is another
        LoadingScreen::End();
    }
    // The server is a member here and dies before the base fixture does, so the pointer to it must
    // be cleared by then.
    ~ArenaLoadingScreenTest() override {
        *IArenaGame::current = nullptr;
        Session::End();
    }

    // Starts a load into a battle of this mode and gives it five frames, in which the load
    // callback must run exactly once.
    void Begin(GameModeType mode) {
        const auto param = std::make_shared<BattleViewParam>();
        param->modeType = mode;
        loads = 0;
        LoadingScreen::Begin(ViewType::NullView, ViewType::BattleView, param, {"Field"}, false, 0, [this] { ++loads; });
        Frames(5);
        EXPECT_EQ(loads, 1);
    }
    // Lets a frame pass first, so that the screen can act on what the test has just done.
    bool Stands() {
        Frames(1);
        return app.GetWorld().Find<LoadingScreenContextArena>() != nullptr;
    }
    String Text() {
        Frames(1);
        return app.GetWorld().Find<LoadingScreenContextArena>()->Object().Find("Msg")->Get<UILabel>()->Text();
    }
    StandIn server;
    int loads = 0;
};

}  // namespace

TEST_F(ArenaLoadingScreenTest, StaysUntilAllCanBegin) {
    for (const GameModeType mode : {GameModeType::Duel, GameModeType::Raid, GameModeType::Dominion}) {
        Begin(mode);
        LoadingScreen::End();
        EXPECT_TRUE(Stands());
        server.world(ResultCode::Ok);
        EXPECT_TRUE(Stands()) << "the others are still loading";
        server.entry(ResultCode::Ok);
        server.GameStarted();
        Frames(20);
        EXPECT_FALSE(Stands());
        EXPECT_FALSE(UIBlockerManager::IsBlocked());
    }
}

/// The server doesn't wait for ever: it begins while somebody still loads, or while he waits for the battle's state.
TEST_F(ArenaLoadingScreenTest, WhoeverIsLateGetsIn) {
    templates["ui/popup/MessagePopup"] = templates["_Prefab/LoginMessagePopup"] =
        R"({"name":"Popup","components":[{"type":"UIMessagePopup","usePopupFadeOut":false}]})";
    for (const GameModeType mode : {GameModeType::Duel, GameModeType::Raid, GameModeType::Dominion})
        for (const bool isLoading : {true, false}) {
            // Called before End() the battle begins during the load; called after it, while the
            // screen waits.
            const auto start = [this] {
                server.info.state = 3;
                server.GameStarted();
            };
            server.info.state = int32_t(IArenaGame::State::Ready);
            server.said.clear();
            Begin(mode);
            if (isLoading) start();
            LoadingScreen::End();
            if (!isLoading) start();
            EXPECT_TRUE(Stands());
            auto* question = dynamic_cast<UIMessagePopup*>(UIPopupBase::GetLastPopup());
            // Only a raid that began during the load asks the player first; the others go on by
            // themselves.
            EXPECT_EQ(question != nullptr, isLoading && mode == GameModeType::Raid);
            if (question) question->Yes();
            server.world(ResultCode::Ok);
            EXPECT_EQ(server.said, "enter ");
            server.entry(ResultCode::Ok);
            // A popup left behind would be found by GetLastPopup() in the next round.
            UIPopupBase::ForceDestroyAllPopup();
            Frames(20);
            EXPECT_FALSE(Stands()) << "mode " << int(mode);
        }

    // The state is still 3 from the last round, so nothing has to set it before the start is
    // announced.
    Begin(GameModeType::Raid);
    server.GameStarted();
    LoadingScreen::End();
    server.said.clear();
    dynamic_cast<UIMessagePopup&>(*UIPopupBase::GetLastPopup()).No();
    EXPECT_EQ(server.said, "leave ");
    EXPECT_FALSE(Stands());
}

TEST_F(ArenaLoadingScreenTest, NothingKeepsItForEver) {
    const LogCapture log;  // here no popup can be opened
    // The wait ends at different points: before an answer, at the first answer, at the second, and
    // with a good answer while the state is already 3.
    const struct {
        const char* why;
        Func<void()> happens;
    } cases[] = {{"the line is lost", [&] { server.Disconnected(); }},
                 {"no battle", [&] { server.world(ResultCode::NoGame); }},
                 {"not let in", [&] { server.world(ResultCode::Ok), server.entry(ResultCode::NoEntry); }},
                 {"it has begun", [&] { server.info.state = 3, server.world(ResultCode::Ok); }}};
    for (const GameModeType mode : {GameModeType::Duel, GameModeType::Raid, GameModeType::Dominion})
        for (const auto& c : cases) {
            // The last case leaves the state at 3, so it is set back before each load.
            server.info.state = int32_t(IArenaGame::State::Ready);
            Begin(mode);
            LoadingScreen::End();
            c.happens();
            Frames(20);
            EXPECT_FALSE(Stands()) << c.why << ", mode " << int(mode);
        }
    *IArenaGame::current = nullptr;
    Begin(GameModeType::Duel);
    LoadingScreen::End();
    EXPECT_FALSE(Stands()) << "without a connection";
}

TEST_F(ArenaLoadingScreenTest, TellsHowFarEverybodyIs) {
    Begin(GameModeType::Duel);
    // Percents are cut, not rounded, and sent only when they change: 45.6 and 45.9 both give 45,
    // which goes out once, then comes 100.
    for (const float progress : {0.456f, 0.459f, 1.0f}) LoadingScreen::SetProgress(progress);
    EXPECT_EQ(server.said, "45 100 ");
    EXPECT_EQ(Text(), "code.loadingscreencontextraid.1");
    // The text moves on although the bot's progress was never set, so the screen doesn't wait for
    // bots.
    server.info.entries[1]->loadingProgress = 100;
    EXPECT_EQ(Text(), "code.loadingscreencontextraid.2");
    server.info.entries.resize(1);
    server.info.entries[0]->loadingProgress = 10;
    EXPECT_EQ(Text(), "code.loadingscreencontextduel.1");
    // Takes the duel's screen down before the raid's begins.
    server.Disconnected();

    Begin(GameModeType::Raid);
    LoadingScreen::SetProgress(0.5f);
    EXPECT_EQ(Text(), "code.loadingscreencontextraid.8") << "who is there is told after the load";
    LoadingScreen::End();
    EXPECT_EQ(Text(), "code.loadingscreencontextraid.4");
}

}  // namespace game
