#pragma once

#include "account/adventure/AdventureMainSystem.h"
#include "battle/rules/mind/BehaviorTree.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/speech/Speech.h"
#include "platform/PlatformPlugin.h"
#include "screens/adventure/AdventureSyncController.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/field/AdventureViewContextNew.h"
#include "screens/adventure/map/UIAdventureEntryPopup.h"
#include "server/GameClient.h"
#include "tests/battle/BattleSources.h"
#include "tests/startup/RoadFixture.h"
#include "ui/UIPopupBase.h"

namespace game {

/// From the camp onto the road, from lamp to lamp, as a player goes.
class RoadWalker : public RoadFixture {
protected:
    ~RoadWalker() override { PlatformPlugin::Use(nullptr); }

    void BeginOnTheRoad() {
        GoToLoginOfNewDevice();
        EXPECT_EQ(Do("tap \"Step onto the road\"\n wait \"Play as a guest?\" 900\n tap \"Yes\""), "");
        EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::AdventureView); }));
        SeePremise();
    }
    std::string Texts() {
        std::string all;
        for (const std::string& text : Driver::VisibleTexts(App().GetWorld())) all += "[" + text + "] ";
        return all;
    }
    static Quest* MainQuest() {
        Quest* playing = nullptr;
        AdventureMainSystem::Instance().QuestManager().ForEachQuest([&](Quest& quest) {
            if (!playing && quest.Group().Data().type == QuestGroupData_Type::MainQuest && quest.GetState() != QuestStateType::Locked &&
                quest.GetState() != QuestStateType::Completed)
                playing = &quest;
        });
        return playing;
    }

    /// To the next line, when somebody speaks.
    static bool ListenOn() {
        const bool speaks = SpeechManager::HasInstance() && SpeechManager::Instance().IsShowing();
        if (speaks) SpeechManager::Instance().CurSpeech()->OnClick();
        return speaks;
    }
    /// One thing that a player does who wants to see how the story goes on.
    void GoOn() {
        const std::string texts = Texts();
        const auto press = [&](const std::string& text, const std::string& button) {
            if (texts.find("[" + text + "]") == std::string::npos) return false;
            const std::string trouble = Do("tap \"" + button + "\"\n gone \"" + text + "\"");
            // By what has come after it, and is to be read first.
            const bool isCovered = trouble.find("lies over it") != std::string::npos || UIPopupBase::GetLastPopup();
            EXPECT_TRUE(trouble.empty() || isCovered || fights) << trouble;
            return trouble.empty();
        };
        if (ViewLoader::Instance().IsLoading()) return;
        if (IsIn(ViewType::BattleView)) {
            if (!fights && BattleView::Instance()->IsPlayed() && Stage::Instance()->Result() == BattleResult::None)
                Stage::Instance()->Decide(BattleResult::GameClear);
            ListenOn();  // to what is told before and after it
            return;
        }
        if (texts != seen) calm = 0;
        seen = texts;
        constexpr int Glance = 10;  // frames: several popups may come at once
        if (++calm < Glance) return;
        if (texts.find("Shall Kew cheer") != std::string::npos) {
            EXPECT_EQ(Do("tap \"Go without\"\n wait BattleView"), "");
            return;
        }
        for (const char* button : {"Welcome", "Take the cards", "On we go", "Good to know", "Put away", "Turn over", "Into the bag",
                                   "It fits", "Back to the road", "Set out"})
            if (press(button, button)) return;
        if (press("A longer way", "Go there")) return;
        if (auto* popup = App().GetWorld().Find<UIAdventureEntryPopup>(); popup && popup->Object().IsActive()) {
            const std::string trouble = Do("tap Go");
            const bool isCovered = trouble.find("lies over it") != std::string::npos;  // by what is to be read first
            EXPECT_TRUE(trouble.empty() || isCovered || fights) << trouble;
            if (trouble.empty())
                FramesUntil([&] { return IsIn(ViewType::BattleView) || Texts().find("Shall Kew cheer") != std::string::npos; });
            return;
        }
        if (ListenOn()) return;
        AdventureViewContextNew* field = AdventureViewContextNew::GetCurrentContext();
        Quest* quest = favour ? favour : MainQuest();
        if (field && quest && Stage::PlayerActor() && field->GetGuardFlags() == 0 && !AdventureAutoPathFinder::IsFinding())
            AdventureAutoPathFinder::StartFindingWithQuest(*quest, false);
    }
    /// What an account has, and how far its story has come.
    static std::string Held() {
        const TeamSchema& team = Team();
        std::string all = std::to_string(team.gold) + " " + std::to_string(team.crystal) + " " + std::to_string(team.exp);
        AdventureMainSystem::Instance().QuestManager().ForEachQuest([&](Quest& quest) { all += char('0' + int(quest.GetState())); });
        return all;
    }
    /// The server has heard of everything, and tells it who signs in.
    void SignInAgain() {
        const AdventureSyncController* sync = AdventureSyncController::Instance();
        ASSERT_TRUE(FramesUntil([&] { return sync->RunningSyncBlockCount() == 0; }));
        ASSERT_EQ(Do("sleep 3"), "");
        const std::string before = Held();
        GameClient::Instance().Disconnect();
        ASSERT_EQ(Do("wait \"Step onto the road\" 900\n tap \"Step onto the road\""), "");
        ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::AdventureView) || IsIn(ViewType::CampView); }));
        FramesUntil([&] { return Held() == before; });  // the last quest that has opened is told after the others
        EXPECT_EQ(Held(), before);
    }
    /// Until this quest of the story is done.
    bool PlayTo(const char* name) {
        constexpr int Patience = 20000;  // frames
        const Quest* quest = nullptr;
        for (int i = 0; i < Patience; ++i) {
            quest = nullptr;
            if (AdventureMainSystem::HasInstance())
                AdventureMainSystem::Instance().QuestManager().ForEachQuest([&](Quest& known) {
                    if (known.Data().name == name) quest = &known;
                });
            if (quest && quest->GetState() == QuestStateType::Completed && IsIn(ViewType::AdventureView)) return true;
            App().Frame(0.05f);
            std::this_thread::sleep_for(std::chrono::microseconds(200));  // the server has its own thread
            GoOn();
        }
        ADD_FAILURE() << "stuck before " << name << ", at " << (MainQuest() ? MainQuest()->Data().name.View() : "no quest") << ": "
                      << Texts();
        return false;
    }

    Quest* favour = nullptr;  // followed in place of the main story
    bool fights = false;      // else battles are won as soon as they begin. Who fights may be interrupted, and tries again
    std::string seen;
    int calm = 0;
    const BattleSources sources;
};

}  // namespace game
