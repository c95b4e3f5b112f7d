#pragma once

#include "data/GotchaRecords.h"
#include "ui/UIList.h"
#include "ui/resource/UIGameResourceInfo.h"

namespace game {

class UIGotchaContextNotifier;

/// One draw: its card, what it costs, and how things stand with the free one.
class UIGotchaInfo : public UIInfo<const GotchaData> {
    COMPONENT(UIGotchaInfo, UIInfo<const GotchaData>)
    LAYOUT_ASKS((None, Name = 100, Desc = 110, GuaranteeDesc, SubDesc, Tag, Cost = 200, Count = 300, FreePickCount = 400, FreePickMaxCount,
                 FreePickRemainedCount, BoostDesc = 500),
                (Always, IsFreeGotcha, IsFreePickableNow, HasGuaranteeTable, IsFreePickNumInfinity, IsBoostable, IfIsOnlyFreeGotcha,
                 ShouldShowChanceInfo))
public:
    void SetNextFreePickTimeLabel(const String& text);
    void ShowChanceInfoPopup();
    void OnClick() { clicked(*this); }
    Event<UIGotchaInfo&> clicked;

protected:
    void OnRefresh() override;

private:
    FormatValue ValueOf(LabelFormatterValueType value) const;
    bool Holds(LabelFormatterConditionType condition) const;

    Ref<UISprite> sprIcon;
    Ref<UITexture> texCard;  // the back of its deck
    Ref<UIGameResourceInfo> infoCost;
    Ref<UIGotchaContextNotifier> notifier;
    Ref<UILabel> labelNextFreePickTime;
};

class UIGotchaListElem : public UIGotchaInfo {
    COMPONENT(UIGotchaListElem, UIGotchaInfo)
};
class UIGotchaList : public UIList<UIGotchaListElem, const GotchaData> {
    COMPONENT(UIGotchaList, UIList<UIGotchaListElem, const GotchaData>)
};

/// The draws that belong together, under the name that they share.
class UIGotchaSetListElem : public UIInfo<const List<const GotchaData*>> {
    COMPONENT(UIGotchaSetListElem, UIInfo<const List<const GotchaData*>>)
protected:
    void OnRefresh() override;

private:
    Ref<UIGotchaList> gotchaList;
    Ref<UILabel> labelSetName;
    Ref<UIGameResourceInfo> infoCost;  // of the first
};
class UIGotchaSetList : public UIList<UIGotchaSetListElem, const List<const GotchaData*>> {
    COMPONENT(UIGotchaSetList, UIList<UIGotchaSetListElem, const List<const GotchaData*>>)
};

/// Draws from one deck, as they hang beside Orrela: one card, ten cards.
struct UISpecialGotchaGroupInfoSource {
    Ptr<SpecialGotchaGroupData> groupData;
};
class UISpecialGotchaGroupListElem : public UIInfo<UISpecialGotchaGroupInfoSource> {
    COMPONENT(UISpecialGotchaGroupListElem, UIInfo<UISpecialGotchaGroupInfoSource>)
public:
    List<Ref<UIGotchaInfo>> Gotchas() const { return {infoOne, infoTen}; }
    /// Decks hang at different heights.
    void Hang(int place);

protected:
    void OnRefresh() override;

private:
    Ref<UIGotchaInfo> infoOne, infoTen;
    Ref<UILabel> labelName;
    Ref<UITexture> texCard;
    Ref<GameObject> rootHanging;
    float height = 0;
};
class UISpecialGotchaGroupList : public UIList<UISpecialGotchaGroupListElem, UISpecialGotchaGroupInfoSource> {
    COMPONENT(UISpecialGotchaGroupList, UIList<UISpecialGotchaGroupListElem, UISpecialGotchaGroupInfoSource>)
};

}  // namespace game
