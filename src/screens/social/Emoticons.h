#pragma once

#include "screens/item/UIItemList.h"
#include "screens/team/TeamWidgets.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace game {

/// Says something by a picture: the player chooses, and whoever has opened it sends.
class UIEmoticonSelectionPopup : public UIPopupBase {
    COMPONENT(UIEmoticonSelectionPopup, UIPopupBase)
public:
    struct SelectElement {
        enum class Type : int32_t { Emoticon, Medal };  // emblems are among the emoticons
        Type type = Type::Emoticon;
        int32_t value = 0;  // of the item, or the medal's number
    };
    using SelectCallback = Func<void(const SelectElement&)>;
    static void Show(SelectCallback selectCallback);

    void OnSelectCategory(const String& category);
    void OnSelectEmblem(UIItemListElem& elem);
    void OnSelectMedal(UIMedalListElem& elem);
    /// Whether those of others are seen.
    void ToggleIgnoreEmoticon();

private:
    void Say(SelectElement::Type type, int32_t value);

    Ref<UITabString> tabCategory;  // "Medal", "Bookmark", "Emblem", "Emoticon"
    Ref<UIItemList> listItem;
    Ref<UIMedalList> listMedal;
    Ptr<UISwitcherByString> switcherByCategory;
    Ptr<UISwitcherByBool> switcherByHasItem, switcherByIgnoreEmoticon;
    SelectCallback _selectCallback;
    String _contentsName;
};

/// The way to emoticons on a screen, which says where they go.
class UIBattleQuickEmoticon : public Component {
    COMPONENT(UIBattleQuickEmoticon, Component)
public:
    UIEmoticonSelectionPopup::SelectCallback send;
    void ShowEmoticonSelectionPopup();
};

/// What somebody has said so, for a moment.
class UIEmotionBubble : public Component {
    COMPONENT(UIEmotionBubble, Component)
public:
    void Say(const UIEmoticonSelectionPopup::SelectElement& said);

private:
    Ref<GameObject> root;
    Ref<UISprite> sprIcon;
    Ref<UIMedalInfo> infoMedal;
};

}  // namespace game
