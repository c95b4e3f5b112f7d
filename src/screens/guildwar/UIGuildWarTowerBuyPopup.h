#pragma once

#include "screens/guildwar/FortressWidgets.h"
#include "ui/UIPopupBase.h"

namespace game {

class UIGameResourceInfo;
struct GuildWarFortressSchema;

/// Towers for one's fort. It stays open for more.
class UIGuildWarTowerBuyPopup : public UIPopupBase {
    COMPONENT(UIGuildWarTowerBuyPopup, UIPopupBase)
public:
    /// `onBuy` hears of each.
    static void Show(const Ptr<GuildWarFortressSchema>& fortress, Func<void()> onBuy);
    void OnSelectedTowerListElem(UIGuildFortressUnitListElem& elem);
    void Buy();

private:
    Ref<UIGuildFortressUnitInfo> selectedTowerInfo;
    Ref<UIGuildFortressUnitList> towerList;
    Ref<UIGameResourceInfo> infoPrice;
    Ptr<GuildWarFortressSchema> _fortress;
    Func<void()> _onBuy;
};

}  // namespace game
