#include "account/team/GameOptionManager.h"
#include "client/Client.h"
#include "core/MemoryUtility.h"
#include "data/tables/LookTables.h"
#include "engine/app/Application.h"
#include "engine/scene/SceneCamera.h"
#include "showcase/ViewBackgroundManager.h"
#include "ui/PopupLayer.h"
#include "ui/Screen.h"
#include "ui/UIFpsMeter.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

/// By the place that is shown; stages behind screens look the same wherever they are opened. The light is the players' choice, and never
/// that of a device with little memory. Where a world doesn't glow, those still do who stand out while all around them is dark.
void ApplyBloom(Application& app) {
    World& world = app.GetWorld();
    SceneSystem& scenes = world.Service<SceneSystem>();
    Bloom& bloom = scenes.bloom;
    bloom = {};
    scenes.bloomsOnTopAlone = !Screens::Of(ViewLoader::Instance().CurrentViewType()).glows;
    if (!GameOptionManager::Instance().UseBloom() || MemoryUtility::IsLowMemory()) return;
    const bool isOnStage = ViewBackgroundManager::HasInstance() && ViewBackgroundManager::Instance().Current();
    BloomConfigTable& rows = BloomConfigTable::Instance();
    const BloomConfig& config = isOnStage ? rows.modelViewerConfig : rows.FindBloomConfig(world.ActiveScene().Name().View());
    bloom = {config.threshold, config.exposure, config.intensity};
}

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
    app.GetWorld().Service<SceneSystem>().spots = !wanted.shadows;

    // The highest limit leaves the pace to the screen.
    const int frames = GameOptionManager::FramesPerSecond(options.FrameLimit());
    app.frameSeconds = frames < 60 ? 1 / float(frames) : 0;
    UIFpsMeter::Show(options.ShowFps());
    ApplyBloom(app);
}

const StartupHook quality(200, "picture quality", [](Client& client) {
    static const Subscription applied = GameOptionManager::Instance().Applied.Add([] {
        if (Application* app = Application::Instance()) Apply(*app);
    });
    (void)applied;
    PopupLayer::useBlur = [] { return GameOptionManager::Instance().UseBlur(); };
    Apply(client.App());
    ViewLoader::Instance().onEndChangeView.Add([](auto&&...) {
        if (Application* app = Application::Instance()) ApplyBloom(*app);
    });
});

}  // namespace
}  // namespace game
