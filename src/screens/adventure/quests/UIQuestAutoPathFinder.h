#pragma once

#include "engine/object/Component.h"
#include "screens/adventure/quests/UIQuestChaseSource.h"

namespace game {

class UIQuestChaseInfo;

/// The tracker's strip: which quest is next, and a touch that walks there.
class UIQuestAutoPathFinder : public Component {
    COMPONENT(UIQuestAutoPathFinder, Component)
public:
    struct PathFindOption {
        bool checkCondition = true;
        bool forceMoveArea = false;  // into another field without asking
    };

    void Init();
    /// There is a quest to be shown.
    bool IsAvailable() const;
    /// The player has chosen another one, in the book, say.
    bool IsOutdated() const { return !isMainQuest && _source != QuestChaseManager::Instance().Source(); }
    void InvalidateCurrentQuest(bool refreshUi);
    void RefreshUI();
    /// Follows the main story, not the chosen quest.
    bool IsMainQuest() const { return isMainQuest; }
    const Ptr<UIQuestChaseSource>& Source() const { return _source; }

    /// The touch: sets out. Who touches it again on the way can't wait, and the party runs; a touch on the field stops it.
    void TogglePathFinding();
    /// Each frame: whoever is told a chapter goes on by himself when something of it is done and the field is idle again.
    void GoOn(bool isIdle);
    /// False: nothing comes of it.
    static bool StartPathFinding(const UIQuestChaseSource& source, PathFindOption option);
    /// The road's next quest; when it leads nowhere, that of the last side area where something is left.
    static Ptr<UIQuestChaseSource> NextOnTheRoad();

private:
    static bool StartPathFindingWithQuest(Quest& quest, PathFindOption option, bool stopPreviousFinding);

    Ref<GameObject> root;
    Ref<UIQuestChaseInfo> questChaseInfo;
    bool isMainQuest = false;
    Ptr<UIQuestChaseSource> _source;
};

}  // namespace game
