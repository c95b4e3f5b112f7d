#pragma once

#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"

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

/// The fields of the road, each by its picture. The map turns to the chosen one.
class UIAdventureAreaSelectPopup : public UIPopupBase {
    COMPONENT(UIAdventureAreaSelectPopup, UIPopupBase)
public:
    static void Show(int32_t currentAreaId, Func<void(int32_t areaId)> chosen);
    void OnEvent_AreaClick(UIAdventureAreaListElem& elem);

private:
    void RefreshList(int32_t currentAreaId);

    Ref<UIAdventureAreaList> list;
    Func<void(int32_t)> _chosen;
};

}  // namespace game
