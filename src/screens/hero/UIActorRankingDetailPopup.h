#pragma once

#include "screens/parts/hero/UIActorInfo.h"
#include "screens/parts/item/UIItemList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace game {

class UIGuildInfo;

/// Another company's hero: what he wears, his runes, his numbers.
class UIActorRankingDetailPopup : public UIPopupBase {
    COMPONENT(UIActorRankingDetailPopup, UIPopupBase)
public:
    /// Some keep to themselves what their heroes wear.
    static bool MayOpen(const TeamSchema& team);
    /// `rank` below 1: none.
    static void Show(const TeamSchema& team, int32_t rank, const Ptr<ActorSchema>& actor, UIPopupCallback callback);
    void ChangeContext(const String& name);
    void LookCloser(UIItemListElem& element);

private:
    Ref<UILabel> labelTeamName;
    Ref<UITabString> tabMenu;  // "Equip", "Rune", "Ability"
    Ptr<UISwitcherByBool> switcherShowAbility, switcherHasGuild;
    Ref<UIActorInfo> infoActor;
    Ref<UIGuildInfo> infoGuild;
    Ref<UIItemList> listEquip;
    Ref<GameObject> objNothing;
};

}  // namespace game
