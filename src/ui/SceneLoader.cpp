/*
 * Replaces or adds scenes over several frames. Load starts Run as a routine, which raises the
 * events that free caches, waits a frame, calls LoadScene for each name and then spends further
 * frames on the progress value. The caller's callback comes before onSceneLoadComplete.
 */
#include "ui/SceneLoader.h"

#include "data/BalanceManager.h"
#include "engine/base/Guard.h"
#include "engine/object/Members.h"
#include "engine/object/Template.h"
#include "ui/LoadingScreen.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(SceneLoader)

bool SceneLoader::LoadScene(const String& name, bool additive) {
    const Ptr<const Template> scene = LoadAsset<const Template>("scene/" + name);
    // Checked before anything is removed, so an unknown name leaves the loaded scenes as they are.
    if (!scene) return false;
    World& world = GetWorld();
    if (!additive) {
        // Collected first, so that the walk over Scenes() has ended before RemoveScene is called.
        List<Scene*> old;
        for (const auto& loaded : world.Scenes()) old.push_back(loaded.get());
        for (Scene* loaded : old) world.RemoveScene(*loaded);
    }
    Scene& made = world.AddScene(name);
    if (!additive) world.SetActiveScene(made);
    // An additive scene is active only while its template is instantiated; then the former one is
    // active again.
    Scene& active = world.ActiveScene();
    world.SetActiveScene(made);
    scene->InstantiateScene(world);
    world.SetActiveScene(active);
    return true;
}

void SceneLoader::Load(const List<String>& names, bool allAdditive, Func<void(float)> progress, Func<void()> complete) {
    GetWorld().Start(*this, Run(names, allAdditive, std::move(progress), std::move(complete)));
}

Routine SceneLoader::Run(List<String> names, bool allAdditive, Func<void(float)> progress, Func<void()> complete) {
    const auto report = [&progress](float value) {
        if (progress) progress(value);
    };
    onBeginLoad();
    onReleaseCaches();
    UILoader::ClearUnusedCache();
    co_await NextFrame();

    // Only the first name can replace the old world; the others join it.
    for (size_t i = 0; i < names.size(); ++i)
        if (!LoadScene(names[i], allAdditive || i > 0)) LoadingScreen::SetErrorMsg("failed to load scene. " + names[i]);
    report(0.05f);
    co_await NextFrame();
    if (!allAdditive) BalanceManager::ForgetReplaced();  // nothing of the old world is left that shows them
    // The loading is done by now. With frames of 0.02 s this reports 0.2, 0.4, 0.6, 0.8 and 0.99.
    for (float shown = 0; shown < 0.99f;) {
        shown = std::min(0.99f, shown + 10 * GetWorld().Clock().unscaledDelta);
        report(shown);
        co_await NextFrame();
    }
    if (complete) Guarded("scene load's callback", [&] { complete(); });
    onSceneLoadComplete();
}

}  // namespace game
