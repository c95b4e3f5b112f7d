#pragma once

#include "engine/object/Component.h"

namespace game {

/// The tracker's strip: which quest is next, and a touch that walks there.
class UIQuestAutoPathFinder : public Component {
    COMPONENT(UIQuestAutoPathFinder, Component)
public:
    void Init();
    /// There is a quest to be shown.
    bool IsAvailable() const;
    void InvalidateCurrentQuest(bool refreshUi);
    void RefreshUI();
    /// Follows the main story, not the chosen quest.
    bool IsMainQuest() const { return isMainQuest; }

private:
    bool isMainQuest = false;
};

}  // namespace game
