#pragma once

#include "screens/parts/item/UIItemBuffOpInfo.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
}

namespace game {

/// A heading, or one of the options below it.
struct UIItemCraftOpSource {
    String heading = Empty;
    Ptr<ItemBuffOpResultData> option;
};
class UIItemCraftOpListElem : public UIInfo<UIItemCraftOpSource> {
    COMPONENT(UIItemCraftOpListElem, UIInfo<UIItemCraftOpSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelHeading;
    Ref<UIItemBuffOpInfo> infoOption;
    Ptr<UISwitcherByBool> switcherIsHeading, switcherIsRange;  // a range of amounts, or one
};
class UIItemCraftOpList : public UIList<UIItemCraftOpListElem, UIItemCraftOpSource> {
    COMPONENT(UIItemCraftOpList, UIList<UIItemCraftOpListElem, UIItemCraftOpSource>)
};

struct UIItemCraftBuffOpGroupParam : UIParam {
    int32_t minPoten = -1, maxPoten = -1;  // in thousandths; -1: none
    bool isCollectionBuffOpGroup = false;  // amounts at one seed, in place of ranges
    int32_t collectionOpSeed = 0;
};

/// What a thing may turn out to do, before there is one: options that are certain, groups of which it gets one each, what it does for its
/// hero, its set, and what comes when it awakens.
class UIItemCraftBuffOpGroupInfo : public UIInfo<ItemSchema> {
    COMPONENT(UIItemCraftBuffOpGroupInfo, UIInfo<ItemSchema>)
protected:
    void OnRefresh() override;

private:
    Ref<UIItemCraftOpList> listOps;
    Ptr<UISwitcherByBool> switcherHasShares;
};

}  // namespace game
