#pragma once

#include "engine/ui/UICollider.h"
#include "engine/ui/UIPanel.h"

namespace engine {

/// Of a world. The second half of a double click isn't meant for what has taken the place of the first half's.
struct LastClick {
    explicit LastClick(World&) {}
    void Begin(UICollider* clicked, UIPanel* itsPage, Vec2 place, double now) {
        what = clicked;
        page = itsPage;
        position = place;
        time = now;
        hits = clicked != nullptr;
        isDone = false;
    }
    /// "Lock" and "Unlock" are two buttons at one place, of which one is shown.
    bool HasMadeRoom(const UICollider* target) const { return isDone || (hits && target && (!what || !what->IsActive())); }

    Ref<UICollider> what;
    Ref<UIPanel> page;
    Vec2 position;  // share of the window
    double time = -1;
    bool isDone = false;  // what it was for: its row has gone, or it does something else now

private:
    bool hits = false;
};

}  // namespace engine
