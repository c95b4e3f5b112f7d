#pragma once

#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"

namespace game {

class UIActorInfo;
class UIGameResourceInfo;
class UIItemInfo;

struct UIInnActorCardShopInfoParam : UIParam {
    int32_t shopType = 0;
};

/// Cards of a hero on a counter: how many one has, whose they are, and what they cost.
class UIInnActorCardShopInfo : public UIInfo<GameResourceData> {
    COMPONENT(UIInnActorCardShopInfo, UIInfo<GameResourceData>)
protected:
    void OnRefresh() override;

private:
    Ref<UIActorInfo> actorInfo;
    Ref<UIItemInfo> itemInfo;
    Ref<UIGameResourceInfo> gameResourceInfo;
    Ptr<UISwitcherByBool> switcherHasActor;
};

class UIInnActorCardShopListElem : public UIInnActorCardShopInfo {
    COMPONENT(UIInnActorCardShopListElem, UIInnActorCardShopInfo)
};
class UIInnActorCardShopList : public UIList<UIInnActorCardShopListElem, GameResourceData> {
    COMPONENT(UIInnActorCardShopList, UIList<UIInnActorCardShopListElem, GameResourceData>)
};

}  // namespace game
