#pragma once

#include "screens/adventure/quests/PerStory.h"
#include "ui/FilterContextBase.h"
#include "ui/UIFilterBasePopup.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace engine {
class UITexture;
}

namespace game {

struct UIAdventureAreaInfoSource {
    int32_t areaId = 0;
    bool canOpen = false;
    bool isCurrentArea = false;  // the map shows it
};

/// A field as one chooses it: its picture, its name, and how far it is done.
class UIAdventureAreaInfo : public UIInfo<UIAdventureAreaInfoSource> {
    COMPONENT(UIAdventureAreaInfo, UIInfo<UIAdventureAreaInfoSource>)
    LAYOUT_ASKS((None, Name = 10, SubAreaStoryCompletionPercent, AreaChapterGradeAchievedPercent),
                (Always, IsMainArea, IsSubArea, CanOpen = 10, CanNotOpen, IsSubAreaStoryCompleted, IsSubAreaStoryNotCompleted,
                 IsAreaChapterGradeAchievedFully, IsAreaChapterGradeNotAchievedFully, IsCurrentArea = 20))
protected:
    void OnRefresh() override;

private:
    bool Holds(LabelFormatterConditionType condition) const;

    Ref<UITexture> areaTexture;
};

class UIAdventureAreaListElem : public UIAdventureAreaInfo {
    COMPONENT(UIAdventureAreaListElem, UIAdventureAreaInfo)
};
class UIAdventureAreaList : public UIList<UIAdventureAreaListElem, UIAdventureAreaInfoSource> {
    COMPONENT(UIAdventureAreaList, UIList<UIAdventureAreaListElem, UIAdventureAreaInfoSource>)
};

/// Of which fields something is left to do, and which of them comes first.
struct AdventureAreaFilterContext : FilterContextBase {
    enum class Type : int32_t { All = -1, Story, Chapter, Quest, Special };
    AdventureAreaFilterContext() { sorterType = "Story"; }
    Type typeFilter = Type::All;
};
const EnumType* EnumNames(const AdventureAreaFilterContext::Type*);

/// In the road's order, or by how well its battles went. Fields that are still dark come last, whichever way it runs.
struct UIAdventureAreaListSorter {
    using Sources = List<Ptr<UIAdventureAreaInfoSource>>;
    using Sorter = Func<void(Sources&)>;
    static Sorter StorySorter(bool isAscending);
    static Sorter ChapterGradeAchievementSorter(bool isAscending);
};

class UIAdventureAreaFilterPopup : public UIFilterBasePopup<AdventureAreaFilterContext> {
    COMPONENT(UIAdventureAreaFilterPopup, UIFilterBasePopup<AdventureAreaFilterContext>)
public:
    static void Show(const Ptr<AdventureAreaFilterContext>& ctx, CallbackDelegate callback);
    static UIAdventureAreaListSorter::Sorter Sorter(const AdventureAreaFilterContext& ctx);
    void Init(const Ptr<AdventureAreaFilterContext>& ctx, CallbackDelegate callback) override;
    void Reset() override;
    void OnSelectTypeFilter(const String& type);

private:
    Ref<UITabString> typeFilterTab;
};

/// The fields of the road, each by its picture; those beside it on a page of their own. The map turns to the chosen one.
class UIAdventureAreaSelectPopup : public UIPopupBase {
    COMPONENT(UIAdventureAreaSelectPopup, UIPopupBase)
public:
    /// What `chosen` hears besides is of what something is left there.
    using Chosen = Func<void(int32_t areaId, AdventureAreaFilterContext::Type left)>;
    static void Show(int32_t currentAreaId, Chosen chosen);
    void OnEvent_TabClick(int32_t tab);
    void OnEvent_AreaClick(UIAdventureAreaListElem& elem);
    void OnEvent_AreaFilterClick();
    void ShowAll();

private:
    enum AreaType : int32_t { MainArea, SubArea };
    using Areas = UIAdventureAreaListSorter::Sources;
    void RefreshList();
    static Areas FilterAreaList(const Areas& areas);

    static inline PerStory<Ptr<AdventureAreaFilterContext>> _filterCtx;  // stays as this company has chosen it

    Ref<UIAdventureAreaList> list;
    Ref<UITabInt> tabPage;
    UISwitcherByBool switcherByNoAvailableArea, switcherByNothingLeft;  // none at all; none of what was asked for
    UISwitcherByBool switcherByNarrowed;                                // by what he may have chosen an hour ago
    int32_t _areaType = MainArea, _currentAreaId = 0;
    Chosen _chosen;
};

}  // namespace game
