#pragma once

#include "screens/parts/item/UIItemList.h"
#include "screens/parts/team/TeamWidgets.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace game {

class IActor;
class UISlide;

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
    /// The callback is told what was chosen, and sends it. Without one it goes over the player's own hero.
    static void Show(SelectCallback selectCallback = nullptr);

    void OnSelectCategory(const String& category);
    void OnSelectEmblem(UIItemListElem& elem);
    void OnSelectMedal(UIMedalListElem& elem);
    /// Whether those of others are seen.
    void ToggleIgnoreEmoticon();

protected:
    void OnUpdate() override;

private:
    void Say(SelectElement::Type type, int32_t value);

    Ref<UITabString> tabCategory;  // "Medal", "Bookmark", "Emblem", "Emoticon"
    Ref<UIItemList> listItem;
    Ref<UIMedalList> listMedal;
    Ptr<UISwitcherByString> switcherByCategory;
    Ptr<UISwitcherByBool> switcherByHasItem, switcherByIgnoreEmoticon;
    Ref<UISlide> slide;
    Ref<GameObject> cooldownRoot;
    Ref<UILabel> labelCooldown;
    SelectCallback _selectCallback;
    int32_t _labelCooldownSec = -1;  // as it stands there
};

/// What all have in common who say something by a picture.
struct Emoticons {
    using Said = UIEmoticonSelectionPopup::SelectElement;
    /// By `way`, else over the player's own hero, by the line on which he is. False: not yet again, or there is nobody to show it.
    static bool Send(const Said& said, const UIEmoticonSelectionPopup::SelectCallback& way = nullptr);
    /// Each screen has a pause of its own.
    static String ContentsName();
    /// Whether those of others are hidden. They then are everywhere.
    static bool Ignores();
    /// The other way round, and tells the player. Gives how it is now.
    static bool ToggleIgnore();
    /// What stands over somebody's head goes: he has said something in words.
    static void HideOver(const IActor& actor);
};

/// What somebody has said by a picture, for a moment.
class UIEmotionBubble : public Component {
    COMPONENT(UIEmotionBubble, Component)
public:
    void Say(const Emoticons::Said& said);
    /// The next one takes its place.
    void Hide();

protected:
    virtual void OnOver() {}

private:
    void Over();
    Ref<GameObject> root;
    Ref<UISprite> sprIcon;
    Ref<UIMedalInfo> infoMedal;
};

}  // namespace game
