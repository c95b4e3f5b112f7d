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
