/*
 * Opens the options popup at the wanted tab and keeps its parameter for each world while it is
 * open, so that a page can ask what it was opened for. It also gives the menu its way to the
 * options.
 */
#include "screens/option/UIOption.h"

#include <optional>

#include "engine/base/Hook.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "screens/parts/menu/Ways.h"
#include "ui/UITab.h"

namespace game {

RECORD_ENUM_NAMED(UIOption::OptionTapType, "OptionTapType", Info, Battle, Graphics, Notification, Sound, Guide)
MEMBERS(UIOption, tabMenu, btnDev)
METHODS(UIOption, ShowDeveloperTab)

namespace {

PerWorld<std::optional<UIOption::Param>> _uiOptionParam;

const Fills way([] { Ways::options = [] { UIOption::Show({}); }; });

}  // namespace

const UIOption::Param* UIOption::UIOptionParam() { return *_uiOptionParam ? &**_uiOptionParam : nullptr; }

UIOption* UIOption::Show(const Param& param) {
    auto* popup = UIPopupBase::Show<UIOption>("Ui/Popup/UIOption", [](UIPopupResult) { _uiOptionParam->reset(); });
    if (popup) popup->Init(param);
    return popup;
}

// The parameter is kept before the tabs start, so the first page can already read it.
void UIOption::Init(const Param& param) {
    *_uiOptionParam = param;
    btnDev->SetActive(false);
    tabMenu->Init(EnumNames(&param.defaultTabType)->NameOf(int32_t(param.defaultTabType)));
}

// Does nothing in a build without DEVELOPER_LOGIN; the tab then stays hidden as Init left it.
void UIOption::ShowDeveloperTab() {
#ifdef DEVELOPER_LOGIN
    btnDev->SetActive(true);
#endif
}

void UIOption::CheckWhenClose(UIPopupResult, Func<void(bool)> answer) {
    // Forgotten as soon as closing is asked for, and again in the callback of Show.
    _uiOptionParam->reset();
    answer(true);
}

}  // namespace game
