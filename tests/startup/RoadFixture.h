#pragma once

#include "account/team/Session.h"
#include "core/KeyValueStore.h"
#include "data/BalanceManager.h"
#include "engine/app/Driver.h"
#include "sandbox/Sandbox.h"
#include "server/ServerSettings.h"
#include "tests/content/ContentFixture.h"
#include "text/Localizer.h"
#include "text/StringResourceManager.h"
#include "tools/content/Command.h"
#include "ui/ViewLoader.h"

namespace game {

/// A new device, the real servers, and the game's own screens without a picture. Hands do what a player's would.
class RoadFixture : public ContentFixture {
protected:
    RoadFixture() {
        const std::string content = (home / "built").string();
        for (const content::Maker* maker : content::Maker::All())
            for (const char* wanted : {"data", "template", "text"})
                if (maker->name == std::string(wanted)) {
                    std::filesystem::create_directories(content + "/" + wanted);
                    maker->run("content", content + "/" + wanted);
                }
        AssetLoader<const Template>::load = [this, content, usual = AssetLoader<const Template>::load](const String& path) {
            if (!templates.Contains(path))
                if (const std::optional<std::string> text = ReadFile(content + "/template/" + path + ".json")) templates[path] = *text;
            return usual(path);
        };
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
        Open("Login_Season3");
    }
    ~RoadFixture() override {
        sandbox.reset();  // it answers by the rules that go now
        ServerSettings::Instance() = before;
        StringResourceManager::readTables = nullptr;
        BalanceManager::Reset();
        Localizer::Clear();
        Session::End();
    }

    /// What stopped the hands; "" when they came to the end.
    std::string Do(std::string_view script) {
        Driver hands(app);
        hands.Load(script);
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(5);
        while (hands.Step() && std::chrono::steady_clock::now() < end) {
            app.Frame(0.03f);
            std::this_thread::sleep_for(std::chrono::milliseconds(4));
        }
        return hands.Error();
    }
    void GoToCampAsNewGuest() {
        EXPECT_EQ(Do("wait \"This one\"\n tap \"This one\""), "");
        EXPECT_EQ(Do(R"(
    wait "I agree to the terms"
    tap "I agree to the terms"
    tap "I agree to the privacy rules"
)"),
                  "");
        EXPECT_EQ(Do(R"(
        wait "Step onto the road"
        tap "Step onto the road"
        wait "With which account?" 900  # the game's rules are being read
        tap "Guest"
        wait "Play as a guest?"
        tap "Yes")"),
                  "");
        EXPECT_TRUE(IsInCamp());
    }
    bool IsInCamp() {
        return FramesUntil(
            [] { return ViewLoader::Instance().CurrentViewType() == ViewType::CampView && !ViewLoader::Instance().IsLoading(); });
    }

    std::unique_ptr<Sandbox> sandbox;
    ServerSettings before;
};

}  // namespace game
