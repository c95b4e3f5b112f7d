/*
 * Shows the team's last used support during a battle, with a tooltip that a touch opens and
 * closes. Init looks up the support's data and hides the whole panel when there is none.
 */
#include "account/team/Session.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "screens/hero/RozoSupports.h"
#include "ui/OptionalParts.h"

namespace game {

/// Kew cheers in this battle. A touch tells with what, another one puts that away.
class UIBattleRozoSupportInfo : public UIBattleSubUi {
    COMPONENT(UIBattleRozoSupportInfo, UIBattleSubUi)
public:
    void Init(const BattleSubUi&) override {
        const Ptr<RozoSupportSchema>& support = Team().support;
        const RozoSupportData* data = support ? RozoSupportRows().FindRozoSupportData(support->lastSupportType) : nullptr;
        Object().SetActive(data != nullptr);
        // Closed at the start whatever the layout says, so the first ToggleTooltip opens it.
        Show(tooltipRoot, false);
        if (data && infoSupport) infoSupport->SetSource(data);
    }
    void ToggleTooltip() {
        if (tooltipRoot) tooltipRoot->SetActive(!tooltipRoot->ActiveSelf());
    }

private:
    Ref<UIRozoSupportInfo> infoSupport;
    Ref<GameObject> tooltipRoot;
};
MEMBERS(UIBattleRozoSupportInfo, infoSupport, tooltipRoot)
METHODS(UIBattleRozoSupportInfo, ToggleTooltip)

}  // namespace game
