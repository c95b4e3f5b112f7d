#pragma once

#include "screens/adventure/quests/QuestWidgets.h"
#include "ui/FilterContextBase.h"
#include "ui/UIFilterBasePopup.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace game {

class UISubQuestDetailInfo;

const EnumType* EnumNames(const UIQuestChaseSource::Type*);

struct QuestFilterContext : FilterContextBase {
    static constexpr int32_t AllTypes = -1;
    int32_t typeFilter = AllTypes;  // or a UIQuestChaseSource::Type
};

/// Which kind of quests the book lists.
class UIQuestFilterPopup : public UIFilterBasePopup<QuestFilterContext> {
    COMPONENT(UIQuestFilterPopup, UIFilterBasePopup<QuestFilterContext>)
public:
    static void Show(const Ptr<QuestFilterContext>& ctx, CallbackDelegate callback);
    static String GetTypeFilterString(int32_t typeFilter);
    void Init(const Ptr<QuestFilterContext>& ctx, CallbackDelegate callback) override;
    void Reset() override;
    void OnSelectTypeFilter(const String& type);

private:
    Ref<UITabString> typeFilterTab;
};

/// The book of quests: what there is to do, by field, and each of them on its page.
class UIQuestChasePopup : public UIPopupBase {
    COMPONENT(UIQuestChasePopup, UIPopupBase)
public:
    static UIQuestChasePopup* Show(UIPopupCallback callback = nullptr);

    /// A key begins with the field's number and a colon; 0 is all of them.
    void OnClickTab(const String& key);
    void OnClickFilter();
    void ShowAll();  // of every field and kind
    void OnSelect(UIQuestChaseListElem& elem);
    /// Walks to the chosen quest, and follows it when it has been accepted: the strip on the field is for it from now on.
    void OnChase();
    void Refresh();

private:
    void Init();
    List<Ptr<UIQuestChaseSource>> Candidates() const;

    Ref<UITabString> areaTab;
    Ref<UILabel> labelNumTasks;
    Ref<UIQuestChaseList> questList;
    Ref<UISubQuestDetailInfo> info;
    Ref<GameObject> rootPage;  // around it
    List<Ref<GameObject>> objectsQuestListEmpty;
    UISwitcherByBool switcherByNothingLeft;  // there are others than those that were asked for
    UISwitcherByBool switcherByChoice;       // not all are asked for

    int32_t _selectedAreaId = 0;
    Ptr<QuestFilterContext> _questFilterContext = std::make_shared<QuestFilterContext>();
    Ptr<UIQuestChaseSource> _initialChaseSource;  // stands first as long as the page is open
    Ptr<UIQuestChaseSource> _chosen;              // stays so in other fields and kinds that have it, too
};

}  // namespace game
