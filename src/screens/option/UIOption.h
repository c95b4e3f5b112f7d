#pragma once

#include "ui/UIPopupBase.h"

namespace game {

class UITabString;

/// The options: a row of tabs, each with a page of its own.
class UIOption : public UIPopupBase {
    COMPONENT(UIOption, UIPopupBase)
public:
    enum class OptionTapType : int32_t { Info, Battle, Graphics, Notification, Sound, Guide };
    struct Param {
        OptionTapType defaultTabType = OptionTapType::Info;
        int32_t focusGuideType = -1;  // a guide to point at
    };

    static UIOption* Show(const Param& param);
    /// What the open popup was opened with; null when there is none.
    static const Param* UIOptionParam();
    void CheckWhenClose(UIPopupResult, Func<void(bool)> answer) override;

    /// Who develops the game finds the tab behind its version.
    void ShowDeveloperTab();

private:
    void Init(const Param& param);
    Ref<UITabString> tabMenu;
    Ref<GameObject> btnDev;  // the developers' tab
};
const EnumType* EnumNames(const UIOption::OptionTapType*);

}  // namespace game
