#pragma once

#include "screens/parts/economy/Locations.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/resource/UIGameResourceInfo.h"

namespace game {

class UIActorCostumeConditionList;

/// A signpost: where it leads, and how things stand there.
class UILocationInfo : public UIInfo<UILocationInfoSource> {
    COMPONENT(UILocationInfo, UIInfo<UILocationInfoSource>)
public:
    void ShowShut();

protected:
    void OnRefresh() override;

private:
    Ref<UISprite> sprIcon;
    Ref<UILabel> labelName, labelDesc, labelBtn;
    Ptr<UISwitcherByString> switcherByState;  // "Move", "CantMove", "Locked"
};
class UILocationListElem : public UILocationInfo {
    COMPONENT(UILocationListElem, UILocationInfo)
};
class UILocationList : public UIList<UILocationListElem, UILocationInfoSource> {
    COMPONENT(UILocationList, UIList<UILocationListElem, UILocationInfoSource>)
};

/// Where a thing can be got, with the ways there.
class UIGameResourceLocationInfoPopup : public UIPopupBase {
    COMPONENT(UIGameResourceLocationInfoPopup, UIPopupBase)
public:
    /// For somebody who lacks it. `moved` hears before he goes there.
    static UIGameResourceLocationInfoPopup* Show(const String& message, bool canMoveView, GameResourceType type, Func<void()> moved,
                                                 UIPopupCallback callback);
    /// For somebody who looks at it. `moved` hears before he goes there.
    static UIGameResourceLocationInfoPopup* Show(const Ptr<GameResourceData>& thing, Func<void()> moved = nullptr,
                                                 UIPopupCallback closed = nullptr);
    static UIGameResourceLocationInfoPopup* ShowItem(int32_t itemType, Func<void(bool)> leaves);
    void OnSelectedLocation(UILocationListElem& elem);

private:
    void Init(const String& message, const Ptr<GameResourceData>& thing);
    void Refresh();
    void ShowBest();
    bool MayGoTo(const LocationContext& place) const;
    bool ListConditions();

    Ref<UILabel> labelMsg, labelGameResourceLocation, labelOwned;
    Ref<UIGameResourceInfo> infoThing;
    Ref<UILocationList> listLocation;
    Ref<GameObject> rootNowhere;                      // no place is known
    Ref<UILabel> labelNowhere;
    Ref<UIActorCostumeConditionList> listConditions;  // of what is earned, not found
    Ref<GameObject> rootConditions;
    Ptr<GameResourceData> _thing;
    bool _canMoveView = true;
    Func<void()> _moveViewCallback;
};

}  // namespace game
