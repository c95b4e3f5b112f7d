#pragma once

#include <gtest/gtest.h>

#include "core/Game.h"
#include "engine/app/Application.h"
#include "engine/object/Asset.h"
#include "engine/object/Template.h"
#include "engine/render/Renderer.h"
#include "ui/LoadingScreen.h"
#include "ui/UILoader.h"
#include "ui/UIPopupBase.h"

namespace game {

/// The whole application without a picture, with templates that a test writes down.
class GameFixture : public testing::Test {
protected:
    GameFixture() {
        UILoader::ClearCache();
        LoadingScreen::Reset();
        AssetLoader<const Template>::load = [this](const String& path) -> Ptr<const Template> {
            if (!templates.Contains(path)) return nullptr;
            const String text = templates[path];
            if (const auto* known = read.Find(path); known && known->first == text) return known->second;
            const Ptr<const Template> made = Template::Read(Json::Parse(text.View()), path, LoadAsset<const Template>);
            read[path] = {text, made};
            return made;
        };
    }
    ~GameFixture() override {
        AssetLoader<const Template>::load = nullptr;
        UIPopupBase::Popups().clear();
    }

    /// A scene with cameras for layers 8 and 22, a popup layer and a view root that opens `mainView`.
    static String SceneText(const std::string& mainView) {
        return R"({"roots":[
            {"name":"Root","layer":8,"components":[{"type":"UIRoot"},{"type":"ViewRoot","mainViewType":")" +
               mainView + R"("}]},
            {"name":"UiCamera","components":[{"type":"UICamera","mask":256}]},
            {"name":"PopupCamera","components":[{"type":"UICamera","mask":4194304,"order":1}]},
            {"name":"PopupRoot","layer":22,"components":[{"type":"UIRoot"}],"children":[{"name":"PopupLayer","components":[{"type":"PopupLayer"}]}]}]})";
    }

    /// The client for which the test speaks: its own, or another one as long as a World::Scope says so.
    static Application& App() { return *Application::Instance(); }

    void Open(const String& scene) {
        World& world = App().GetWorld();
        world.AddScene(scene);
        LoadAsset<const Template>("scene/" + scene)->InstantiateScene(world);
        Frames(1);
    }
    /// For this client, and for all that play together: somebody who waits for another's answer would wait for ever otherwise.
    void Frame(float seconds) {
        App().Frame(seconds);
        for (Application* other : together) {
            if (other == &App()) continue;
            const World::Scope as(other->GetWorld());
            other->Frame(seconds);
        }
    }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) Frame(0.05f);
    }

    std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Dict<String, String> templates;
    Dict<String, std::pair<String, Ptr<const Template>>> read;  // and from which text
    Application app{*renderer};
    std::vector<Application*> together;  // clients whose time goes on whoever's turn it is
};

}  // namespace game
