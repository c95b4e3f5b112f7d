#pragma once

#include "core/ViewParam.h"
#include "ui/ViewType.h"

namespace game {

/// Which scenes a view needs. Interface screens keep the world of the view below them while it is loaded.
struct ViewSceneSelector {
    /// The main one first; null when the parameter says nothing usable.
    static List<String> GetSceneNames(ViewType viewType, const Ptr<ViewParam>& viewParam);
    static bool ShouldReloadScene(ViewType viewType);
    static List<String> LoadedSceneNames();
};

}  // namespace game
