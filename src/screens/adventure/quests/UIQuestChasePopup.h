#pragma once

#include "screens/adventure/quests/QuestWidgets.h"
#include "ui/UIPopupBase.h"
#include "ui/UITab.h"

namespace game {

class UISubQuestDetailInfo;

/// The book of quests: what there is to do, by field, and each of them on its page.
class UIQuestChasePopup : public UIPopupBase {
    COMPONENT(UIQuestChasePopup, UIPopupBase)
public:
    static UIQuestChasePopup* Show(UIPopupCallback callback = nullptr);

    /// A key begins with the field's number and a colon; 0 is all of them.
    void OnClickTab(const String& key);
    void OnSelect(UIQuestChaseListElem& elem);
    /// Follows the chosen quest and walks there.
    void OnChase();
    void Refresh();

private:
    void Init();
    List<Ptr<UIQuestChaseSource>> Candidates() const;

    Ref<UITabString> areaTab;
    Ref<UILabel> labelNumTasks;
    Ref<UIQuestChaseList> questList;
    Ref<UISubQuestDetailInfo> info;
    List<Ref<GameObject>> objectsQuestListEmpty;

    int32_t _selectedAreaId = 0;
    Ptr<UIQuestChaseSource> _initialChaseSource;  // stands first as long as the page is open
};

}  // namespace game
