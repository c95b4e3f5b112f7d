#include "client/Client.h"
#include "team/GameOptionManager.h"
#include "ui/PopupLayer.h"
#include "ui/UIFpsMeter.h"

namespace game {
namespace {

/// What the graphics options mean to the picture.
void Apply(Application& app) {
    const GameOptionManager& options = GameOptionManager::Instance();
    const TextureQualityType fine = options.TextureQuality();
    RenderQuality wanted;
    wanted.sharpness = GameOptionManager::SharpnessOf(options.Resolution());
    wanted.shadows = options.UseRealTimeShadow();
    wanted.shadowSize = fine == TextureQualityType::Low ? 512 : fine == TextureQualityType::Mid ? 1024 : 2048;
    wanted.smoothEdges = fine == TextureQualityType::VeryHigh || fine == TextureQualityType::High;
    // Where the processor draws, moving pictures have rough edges and keep their pace.
    wanted.smoothWhileMoving = !app.Draw().DrawsInSoftware();
    app.Draw().SetQuality(wanted);

    // The highest limit leaves the pace to the screen.
    const int frames = GameOptionManager::FramesPerSecond(options.FrameLimit());
    app.frameSeconds = frames < 60 ? 1 / float(frames) : 0;
    UIFpsMeter::Show(options.ShowFps());
}

const StartupHook quality(200, "picture quality", [](Client& client) {
    static const Subscription applied = GameOptionManager::Instance().Applied.Add([] {
        if (Application* app = Application::Instance()) Apply(*app);
    });
    (void)applied;
    PopupLayer::useBlur = [] { return GameOptionManager::Instance().UseBlur(); };
    Apply(client.App());
});

}  // namespace
}  // namespace game
