#include "ui/ViewSceneSelector.h"

#include "engine/app/Application.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using SceneNames = List<String> (*)(const Ptr<ViewParam>&);

Dict<int32_t, SceneNames>& Registered() {
    static Dict<int32_t, SceneNames> all;
    return all;
}

const char* FixedScene(ViewType type) {
    switch (type) {
        case ViewType::LoginView:
            return "Login_Season3";
        case ViewType::CampView:
            return "Camp";
        case ViewType::PlazaView:
            return "Raid_Lobby";
        case ViewType::GuildSquareView:
            return "GuildSquare_desert_LV01";
        case ViewType::TournamentSimView:
            return "Void";
        case ViewType::ChessBattleView:
            return "Chess";
        case ViewType::MobDivisionView:
            return "MiniGame_MobDivision";
        case ViewType::EllaDefenseView:
            return "MiniGame_EllaDefense";
        case ViewType::CookingRecipeView:
            return "MiniGame_CookingRecipe";
        case ViewType::KnifeHitView:
            return "MiniGame_KnifeHit";
        default:
            return nullptr;
    }
}

/// The world of the nearest view below that has one.
List<String> WorldOfTheStack(const List<String>& loaded) {
    List<String> expected;
    ViewLoader::Instance().TraverseStackFromTopToBottom([&](ViewType type, const Ptr<ViewParam>& param) {
        switch (type) {
            case ViewType::LoginView:
            case ViewType::CampView:
            case ViewType::AdventureView:
            case ViewType::PlazaView:
            case ViewType::GuildSquareView:
            case ViewType::ManorTowerLayoutView:
                expected = ViewSceneSelector::GetSceneNames(type, param);
                return false;
            default:
                return true;
        }
    });
    if (expected.IsNull()) return loaded;
    if (!expected.empty() && loaded.Contains(expected[0])) return expected;
    return {"Void"};
}

}  // namespace

void ViewSceneSelector::Register(ViewType type, SceneNames sceneNames) { Registered()[int32_t(type)] = sceneNames; }

List<String> ViewSceneSelector::LoadedSceneNames() {
    List<String> names = Empty;
    for (const auto& scene : Application::Instance()->GetWorld().Scenes())
        if (!scene->Name().IsNull()) names.push_back(scene->Name());
    return names;
}

bool ViewSceneSelector::ShouldReloadScene(ViewType type) {
    return type == ViewType::LoginView || type == ViewType::GuildWarFortressView || type == ViewType::BattleView ||
           type == ViewType::ChessBattleView;
}

List<String> ViewSceneSelector::GetSceneNames(ViewType type, const Ptr<ViewParam>& param) {
    if (const SceneNames own = Registered().ValueOf(int32_t(type))) return own(param);
    if (const char* fixed = FixedScene(type)) return {fixed};
    if (type == ViewType::ReportView || type == ViewType::RaidFinaleView || type == ViewType::BattleView) return LoadedSceneNames();
    return WorldOfTheStack(LoadedSceneNames());
}

}  // namespace game
