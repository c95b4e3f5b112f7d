#pragma once

#include <algorithm>
#include <initializer_list>
#include <string_view>

#include "account/team/Session.h"
#include "content/ContentFiles.h"
#include "core/GlobalSaveData.h"
#include "core/KeyValueStore.h"
#include "core/MainThreadWorker.h"
#include "data/BalanceManager.h"
#include "engine/app/Driver.h"
#include "engine/render/Renderer.h"
#include "platform/Auth.h"
#include "sandbox/Sandbox.h"
#include "screens/lesson/TutorialManager.h"
#include "server/GameClient.h"
#include "server/ServerSettings.h"
#include "tests/content/BuiltContent.h"
#include "tests/content/ContentFixture.h"
#include "text/Localizer.h"
#include "text/StringResourceManager.h"
#include "ui/ViewLoader.h"

namespace game {

/// A new device, the real servers, and the game's own screens without a picture. Hands do what a player's would.
class RoadFixture : public ContentFixture {
protected:
    RoadFixture() {
        const std::string content = Build({"data", "template", "text"});
        AssetLoader<const Template>::load = [this, content, usual = AssetLoader<const Template>::load](const String& path) {
            if (!templates.Contains(path))
                if (const std::optional<std::string> text = ReadFile(content + "/template/" + path + ".json")) templates[path] = *text;
            return usual(path);
        };
        StringResourceManager::hasTables = [](const String& code) { return code == "en" || code == "kr"; };
        StringResourceManager::readTables = [content](const String& code) {
            return List<std::string>{ReadFile(content + "/text/localization_" + code + ".json").value_or("")};
        };
        StringResourceManager::SetLanguage(SystemLanguageId::English);
        StringResourceManager::ClearAndReload();

        sandbox = std::make_unique<Sandbox>(Sandbox::Options{.state = (home / "state").string(), .content = content});
        before = ServerSettings::Instance();
        EXPECT_TRUE(ServerSettings::Instance().UseLocalPorts(sandbox->Ports()));
        ServerSettings::Instance().contentUrl = Empty;  // all content is built in
        BalanceManager::Reset();
        KeyValueStore::Instance().DeleteAll();  // a new device
        StandBeforeFirstPicture();
    }
    ~RoadFixture() override {
        sandbox.reset();  // it answers by the rules that go now
        ServerSettings::Instance() = before;
        StringResourceManager::hasTables = nullptr;
        StringResourceManager::readTables = nullptr;
        ContentFiles::folder = folderBefore;
        BalanceManager::Reset();
        Localizer::Clear();
        Session::End();
    }

    /// Parts of the content, from its sources. Where they lie.
    std::string Build(std::initializer_list<std::string_view> parts) const {
        BuiltContent::LayInto(home / "built", parts);
        return (home / "built").string();
    }
    /// The program finds beside itself what was built for the servers.
    void UseBuiltContent() { ContentFiles::folder = (home / "built").string(); }

    void StandBeforeFirstPicture() {
        App().beforeFrame = [](float) { MainThreadWorker::Instance().RunPending(); };  // what live servers say
        TutorialManager::SetSuppressStartTutorial(true);                               // these hands know the way, in each client
        Open("Login_Season3");
    }

    /// Changes what is stored of a company. It has left by then: an answer that was still on its way would bring the old state back.
    template <class Change>
    void Prepare(const String& teamId, Change change) {
        EXPECT_TRUE(FramesUntil([] { return !GameClient::Instance().HasAnyRequest(); }));
        GameClient::Instance().Disconnect();
        sandbox->Rest();
        const Ptr<TeamState> state = sandbox->GetAccounts().Load(teamId);
        change(*state);
        sandbox->GetAccounts().Save(*state);
    }

    /// What stopped the hands; "" when they came to the end. They rest while a page is on its way: that takes as long as it takes, and a
    /// key pressed just before it comes is meant for the page before.
    std::string Do(std::string_view script) {
        Driver hands(App());
        hands.Load(script);
        hands.patience = patience;
        while (hands.Step()) {
            FramesUntil([] { return !ViewLoader::Instance().IsLoading(); });
            Frame(0.03f);
            std::this_thread::sleep_for(breath);
        }
        return hands.Error();
    }
    void GoToLoginOfNewDevice() {
        EXPECT_EQ(Do("wait \"This one\"\n tap \"This one\""), "");
        EXPECT_EQ(Do(R"(
    wait "I agree to the terms"
    tap "I agree to the terms"
    tap "I agree to the privacy rules"
    wait "Step onto the road"
)"),
                  "");
    }
    /// `hasChoice`: this device also signs in with other companies' accounts.
    void GoToRoadAsNewGuest(bool hasChoice = false) {
        const int arrivals = sandbox->TimesExecuted("EnterMainViews");
        GoToLoginOfNewDevice();
        EXPECT_EQ(Do("tap \"Step onto the road\""), "");
        if (hasChoice) EXPECT_EQ(Do("wait \"With which account?\" 900\n tap \"Guest\""), "");
        EXPECT_EQ(Do("wait \"Play as a guest?\" 900  # the game's rules are being read\n tap \"Yes\""), "");
        EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::AdventureView); })) << "new companies begin on the road";
        SeePremise();
        EXPECT_TRUE(FramesUntil([&] { return sandbox->TimesExecuted("EnterMainViews") > arrivals; }));
        EXPECT_EQ(Do("sleep 1"), "");  // what it told is taken in
    }
    /// Whoever sees the road for the first time is told why it is dark. Without pictures that is soon over.
    void SeePremise() { EXPECT_EQ(Do("wait \"Dry Post\""), ""); }
    void GoToCampAsNewGuest(bool hasChoice = false) {
        GoToRoadAsNewGuest(hasChoice);
        EXPECT_TRUE(ComesHome());
        EXPECT_TRUE(FramesUntil([] { return !GameClient::Instance().HasAnyRequest(); }));
    }
    /// A company that has come far. Other names that begin so have one of their own.
    void GoToCampAsWorkbench(const char* name = "workbench") {
        GoToLoginOfNewDevice();
        GlobalSaveData& device = GlobalSaveData::Instance();
        device.SetAuth(int32_t(SDK::Auth::AuthType::Dev), Empty);
        device.SetDevAuthId(name);
        device.SetDevAuthPw("workbench");
        EXPECT_EQ(Do("tap \"Step onto the road\""), "");
        EXPECT_TRUE(ComesHome());
        Frames(30);
    }
    /// Into the camp, by the road for those whose story hasn't begun.
    bool ComesHome() {
        if (!FramesUntil([] { return IsIn(ViewType::CampView) || IsIn(ViewType::AdventureView); })) return false;
        if (IsIn(ViewType::CampView)) return true;
        ViewLoader::Instance().BackTo(ViewType::CampView, Unasked());
        return IsInCamp();
    }
    static bool IsIn(ViewType view) { return ViewLoader::Instance().CurrentViewType() == view && !ViewLoader::Instance().IsLoading(); }
    bool IsInCamp() {
        return FramesUntil([] { return IsIn(ViewType::CampView); });
    }

    /// One more player at the same servers, with a client and a device of his own, who stands before the first picture. Within a
    /// `World::Scope as(other.app.GetWorld())` hands, frames and questions are his. With "" for the device it is the first player, who has
    /// closed the game and started it again.
    struct OtherPlayer {
        explicit OtherPlayer(RoadFixture& road, const char* device = "other") {
            const World::Scope as(app.GetWorld());
            AppPath::SetHome((road.home / device).string());
            road.StandBeforeFirstPicture();
        }
        std::unique_ptr<Renderer> renderer = MakeNullRenderer();
        Application app{*renderer};
    };

    double patience = 10;                    // what other threads do takes as long as it takes, however fast frames go
    std::chrono::microseconds breath{4000};  // which they have after each frame
    std::unique_ptr<Sandbox> sandbox;
    ServerSettings before;
    const String folderBefore = ContentFiles::folder;
};

}  // namespace game
