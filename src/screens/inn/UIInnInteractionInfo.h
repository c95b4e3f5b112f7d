#pragma once

#include "data/InnRecords.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"

namespace engine {
class UISprite;
}

namespace game {

class UIItemInfo;

struct UIInnInteractionInfoParam : UIParam {
    explicit UIInnInteractionInfoParam(int32_t race) : race(race) {}
    int32_t race = 0;  // whom one does it with
};

/// One way to be nice to a guest: what it is, what it takes, and when he has time for it again.
class UIInnInteractionInfo : public UIInfo<InnInteractionData> {
    COMPONENT(UIInnInteractionInfo, UIInfo<InnInteractionData>)
    LAYOUT_ASKS((None, Desc = 10, Closeness = 20, MinCloseness, MaxCloseness, CurCount = 30, MaxCount, RemainedCount),
                (Always, IfIsChanceRange = 10, IfIsNotChanceRange, IfIsFree = 20, IfIsNotFree, IfIsAdmob = 30, IfIsNotAdmob,
                 IfCountsAgain = 40))
public:
    /// The least and the most that it changes.
    void GetCloseness(int32_t& min, int32_t& max) const;
    int32_t GetRemaiendCount() const;  // in this period; what has no limit always has one left
    void SetRemainedDelayTimeLabel(const String& timeMsg, bool active);

protected:
    void OnRefresh() override;

private:
    FormatValue ValueOf(LabelFormatterValueType value) const;
    bool Holds(LabelFormatterConditionType condition) const;
    int32_t CurCount() const;
    void ShowCosts();

    Ref<UISprite> spriteInteraction, spriteCost;
    Ref<UILabel> labelPointCost, labelRemainedDelayTime;
    Ref<UIItemInfo> infoItemCost;
    Ptr<UISwitcherByBool> switcherCanInteraction, switcherIsDelayTime, switcherIsPointCost;
    Ref<UIInnFreeInteractionContextNotifier> notifier;
};

class UIInnInteractionListElem : public UIInnInteractionInfo {
    COMPONENT(UIInnInteractionListElem, UIInnInteractionInfo)
public:
    using UIInnInteractionInfo::SetSourceOnly;
    UISource<InnInteractionData>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIInnInteractionInfo::SetSourceOnly(source, param);
    }
};
class UIInnInteractionList : public UIList<UIInnInteractionListElem, InnInteractionData> {
    COMPONENT(UIInnInteractionList, UIList<UIInnInteractionListElem, InnInteractionData>)
};

/// How much closer, or less close, one has just come.
class UIInnInteractionAlert : public Component {
    COMPONENT(UIInnInteractionAlert, Component)
public:
    static void Show(int32_t value);
    static void Destroy();

private:
    Ref<UILabel> label;
};

}  // namespace game
