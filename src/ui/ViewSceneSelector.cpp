/*
 * Picks the scenes that should be loaded for a screen. A screen with a scene rule of its own
 * decides by its parameter; for others the view stack and the loaded scenes settle which world
 * stays behind.
 */
#include "ui/ViewSceneSelector.h"

#include "core/MemoryUtility.h"
#include "engine/app/Application.h"
#include "ui/Screen.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

/// The world of the nearest view below that lends its own. Small devices keep none of the large ones behind a screen.
List<String> WorldOfTheStack(const List<String>& loaded, ViewType target) {
    const bool isSmall = MemoryUtility::IsLowMemory();
    List<String> expected;
    // True goes on to the view beneath, false ends the walk, so one view decides alone. On a small
    // device a large view ends it too, but leaves the list null.
    ViewLoader::Instance().TraverseStackFromTopToBottom([&](ViewType type, const Ptr<ViewParam>& param) {
        const ScreenFacts& facts = Screens::Of(type);
        if (facts.ground == ScreenGround::None || !facts.scene) return true;
        const bool isLarge = type == ViewType::LoginView || type == ViewType::CampView || type == ViewType::AdventureView;
        if (!isSmall || !isLarge) expected = facts.scene({param.get()});
        return false;
    });
    // Null here means that no world was lent. On a small device only PatchView then keeps what is
    // loaded; others get "Void".
    if (expected.IsNull() && (!isSmall || target == ViewType::PatchView)) return loaded;
    if (!expected.empty() && loaded.Contains(expected[0])) return expected;
    return {"Void"};
}

}  // namespace

List<String> ViewSceneSelector::LoadedSceneNames() {
    List<String> names = Empty;
    for (const auto& scene : Application::Instance()->GetWorld().Scenes())
        if (!scene->Name().IsNull()) names.push_back(scene->Name());
    return names;
}

bool ViewSceneSelector::ShouldReloadScene(ViewType type) { return Screens::Of(type).loadsSceneAnew; }

List<String> ViewSceneSelector::GetSceneNames(ViewType type, const Ptr<ViewParam>& param) {
    const ScreenFacts& facts = Screens::Of(type);
    return facts.scene ? facts.scene({param.get()}) : WorldOfTheStack(LoadedSceneNames(), type);
}

}  // namespace game
