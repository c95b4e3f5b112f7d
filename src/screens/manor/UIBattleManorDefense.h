#pragma once

#include "battle/show/panel/UIBattleSubUi.h"
#include "data/ManorRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UISprite;
class UITexture;
class UIWidget;
}  // namespace engine

namespace game {

/// A hired hand who can be called: what he costs, and when he is back.
class UIBattleMercenaryListElem : public UIInfo<MercenarySchema> {
    COMPONENT(UIBattleMercenaryListElem, UIInfo<MercenarySchema>)
protected:
    void OnRefresh() override;
    void OnUpdate() override;

private:
    Ref<UILabel> labelReqBattlePoint, labelCooltime;
    Ref<UITexture> texIcon;
    Ptr<UISwitcherByBool> switcherBySpawnable;
    int32_t _shownTime = -1;  // tenths of a second
    std::optional<bool> _shownAfford, _shownSpawnable;
};
class UIBattleMercenaryList : public UIList<UIBattleMercenaryListElem, MercenarySchema> {
    COMPONENT(UIBattleMercenaryList, UIList<UIBattleMercenaryListElem, MercenarySchema>)
};

/// What a player of a manor's battle spends and chooses: battle points, hired hands, gifts.
class UIBattleManorDefense : public UIBattleSubUi {
    COMPONENT(UIBattleManorDefense, UIBattleSubUi)
public:
    void Init(const BattleSubUi& panel) override;

    void ToggleMercenaryList();
    void OpenWaveClearRewardListPopup();
    void OnSelectedMercenaryListElem(UIBattleMercenaryListElem& elem);

protected:
    void OnUpdate() override;

private:
    Ref<UILabel> labelBattlePoint, labelUnusedWaveClearRewardCount;
    Ptr<UISwitcherByBool> switcherByHasUnusedWaveClearRewards;
    Ref<UIBattleMercenaryList> mercenaryList;
    Ref<GameObject> rootMercenaries, rootCalls;
    Ref<UIWidget> lifeLoseAlarm;
    int _lastBattlePoint = -1, _lastLife = -1, _lastRewards = -1;
};

/// A gift after a wave, as a card.
class UIBattleWaveClearRewardListElem : public UIInfo<WaveClearRewardData> {
    COMPONENT(UIBattleWaveClearRewardListElem, UIInfo<WaveClearRewardData>)
    LAYOUT_ASKS((None, Type, Value, Category), (Always))
public:
    void ShowSelected(bool selected) { switcherByIsSelected.Switch(selected); }

protected:
    void OnRefresh() override;

private:
    FormatValue ValueOf(LabelFormatterValueType value) const;

    Ref<UITexture> texIcon;
    UISwitcherByBool switcherByIsSelected;
};
class UIBattleWaveClearRewardList : public UIList<UIBattleWaveClearRewardListElem, WaveClearRewardData> {
    COMPONENT(UIBattleWaveClearRewardList, UIList<UIBattleWaveClearRewardListElem, WaveClearRewardData>)
};

/// Three gifts, one to take; then those of the next wave.
class UIBattleSelectWaveClearRewardPopup : public UIPopupBase {
    COMPONENT(UIBattleSelectWaveClearRewardPopup, UIPopupBase)
public:
    static UIBattleSelectWaveClearRewardPopup* Show(UIPopupCallback callback);
    void Select();
    void OnSelectedListElem(UIBattleWaveClearRewardListElem& elem);

private:
    void Invalidate();

    UISwitcherByBool switcherBySelected;
    Ref<UILabel> labelRemainCount;
    Ref<UIBattleWaveClearRewardList> rewardList;
    float scaleAniDuration = 0.5f;
};

/// Those taken so far.
class UIBattleUsedWaveClearRewardPopup : public UIPopupBase {
    COMPONENT(UIBattleUsedWaveClearRewardPopup, UIPopupBase)
public:
    static void Show(UIPopupCallback callback);

private:
    Ref<UIBattleWaveClearRewardList> rewardList;
    Ref<GameObject> stateNone;
};

}  // namespace game
