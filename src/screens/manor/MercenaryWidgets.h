#pragma once

#include "data/ManorRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
class UITexture;
}  // namespace engine

namespace game {

class UIActorInfo;
class UIGameResourceInfo;
class UIGameResourceList;
class UIModelViewer;

/// A hired hand, ours or not yet; and whether he minds a place of that manor.
struct UIMercenaryInfoSource {
    const MercenaryData* data = nullptr;
    int32_t manorType = 0;  // 0: none is asked about

    Ptr<MercenarySchema> Own() const;  // null: not hired
    int32_t UpgradeCount() const { return Own() ? Own()->upgradeCnt : 0; }
    int32_t Slot() const;  // -1: none
    /// Of his next lesson, or of hiring him. Null: he knows everything.
    const List<Ptr<GameResourceData>>* Costs() const;
};

class UIMercenaryInfo : public UIInfo<UIMercenaryInfoSource> {
    COMPONENT(UIMercenaryInfo, UIInfo<UIMercenaryInfoSource>)
    LAYOUT_ASKS((None, Name, Desc, ReqBattlePoint, Level, NameWithLevel, LifeTime, AfterLevel, MaxLevel),
                (Always, IsOwned, IsDeployed, CanLearn, CanBeTaught))
protected:
    void OnRefresh() override;

private:
    FormatValue ValueOf(LabelFormatterValueType value) const;

    Ref<UITexture> texIcon;
    Ref<UIModelViewer> modelViewer;
    Ref<UIGameResourceInfo> infoPrice;                 // the first of the costs: it stands on the button
    Ref<UIGameResourceList> upgradeCostList;           // the others
    Ref<UIActorInfo> beforeActorInfo, afterActorInfo;  // how strong he is, and will be after the next lesson
};
class UIMercenaryListElem : public UIMercenaryInfo {
    COMPONENT(UIMercenaryListElem, UIMercenaryInfo)
};
class UIMercenaryList : public UIList<UIMercenaryListElem, UIMercenaryInfoSource> {
    COMPONENT(UIMercenaryList, UIList<UIMercenaryListElem, UIMercenaryInfoSource>)
};

/// A place at a manor that a hired hand can mind.
struct UIMercenarySlotInfoSource {
    int32_t index = 0;
    int32_t type = 0;  // of the hand, 0: free

    bool IsLocked() const;
};
class UIMercenarySlotInfo : public UIInfo<UIMercenarySlotInfoSource> {
    COMPONENT(UIMercenarySlotInfo, UIInfo<UIMercenarySlotInfoSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName, labelLevel, labelReqBp, labelUnlockCondition;
    Ref<UIModelViewer> modelViewer;
    Ptr<UISwitcherByBool> switcherByIsEmpty, switcherByIsLocked;
};
class UIMercenarySlotListElem : public UIMercenarySlotInfo {
    COMPONENT(UIMercenarySlotListElem, UIMercenarySlotInfo)
};
class UIMercenarySlotList : public UIList<UIMercenarySlotListElem, UIMercenarySlotInfoSource> {
    COMPONENT(UIMercenarySlotList, UIList<UIMercenarySlotListElem, UIMercenarySlotInfoSource>)
};

}  // namespace game
