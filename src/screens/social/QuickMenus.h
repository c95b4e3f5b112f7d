#pragma once

#include "battle/show/panel/UIBattleSubUi.h"
#include "screens/social/Emoticons.h"

namespace game {

class UISlide;

/// What players say to each other: it unfolds at the edge of a live battle, for whoever has a hero standing, and of yards and rooms, where
/// one may speak before he comes.
class UIBattleQuickMenu : public UIBattleSubUi {
    COMPONENT(UIBattleQuickMenu, UIBattleSubUi)
public:
    void Init(const BattleSubUi& about) override;
    void ToggleFold();
    void SetToggleFold(bool slideIn);

protected:
    void OnStart() override;
    void OnUpdate() override { UpdateSlide(); }

private:
    void UpdateSlide();
    Ref<UISlide> activeSlide, foldSlide;
    Ptr<UISwitcherByBool> switcherIsInYard;  // there is room for the button's word
    bool isForFighters = false;
};

/// One of the words that the player keeps ready. It rests for a while after it was said.
class UIBattleQuickChatSlot : public Component {
    COMPONENT(UIBattleQuickChatSlot, Component)
public:
    void OnClick();

protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    void Say(const String& words);

    int32_t idx = 1;
    float delay = 3;  // seconds
    Ref<UISprite> gauge;
    Ref<UILabel> label;
    double _lastTime = -1e9;
};
class UIBattleQuickChat : public UIBattleQuickMenu {
    COMPONENT(UIBattleQuickChat, UIBattleQuickMenu)
public:
    void Init(const BattleSubUi& about) override;

private:
    Ptr<UISwitcherByBool> switcherIsAmongSide;  // the other side hears nothing
};

/// One of the pictures that the player has shown lately.
class UIBattleQuickEmoticonSlot : public Component {
    COMPONENT(UIBattleQuickEmoticonSlot, Component)
public:
    void SetItem(int32_t type);  // 0: none
    void OnClick();

protected:
    void OnUpdate() override;

private:
    Ref<UISprite> sprIcon, gauge;
    Ptr<UISwitcherByBool> switcherHasItem;
    int32_t item = 0;
};

/// Emoticons, emblems and medals: the last ones at once, the others in a popup.
class UIBattleQuickEmoticon : public UIBattleQuickMenu {
    COMPONENT(UIBattleQuickEmoticon, UIBattleQuickMenu)
public:
    /// Where they go. Null: over the player's own hero, by the line on which he is.
    UIEmoticonSelectionPopup::SelectCallback send;
    void ShowEmoticonSelectionPopup();
    void ToggleIgnoreEmoticon();
    void ShowEmoticon(int32_t type);

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void ResetRecentEmoticonSlots();

    List<Ref<UIBattleQuickEmoticonSlot>> slotList = Empty;
    Ptr<UISwitcherByBool> switcherByIgnoreEmoticon;
};

}  // namespace game
