#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace game {

class UINotifier;

/// On a screen with many doors: where every door has a badge, none says where to go. Of those that it names only the foremost few that wait
/// show; the next one comes when the player has seen to one of them.
class FewBadges : public Component {
    COMPONENT(FewBadges, Component)
protected:
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    List<String> order;  // by the badges' notifierName, what matters most first
    int32_t most = 3;
    std::vector<Ref<UINotifier>> badges;  // in that order; those that aren't there yet are looked for again
};

}  // namespace game
