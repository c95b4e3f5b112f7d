#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/ui/UIPanel.h"

namespace game {

/// Panels that step aside together, and come back as they were.
class FadedPanels {
public:
    void Add(const GameObject& screen) {
        std::vector<UIPanel*> panels;
        screen.GetAllInChildren(panels);
        for (UIPanel* panel : panels) faded.push_back({panel, panel->Alpha()});
    }
    /// 1: as they were; 0: out of sight.
    void Show(float share) const {
        for (const Faded& one : faded)
            if (one.panel) one.panel->SetAlpha(one.alpha * share);
    }

private:
    struct Faded {
        Ref<UIPanel> panel;
        float alpha;
    };
    List<Faded> faded;
};

}  // namespace game
