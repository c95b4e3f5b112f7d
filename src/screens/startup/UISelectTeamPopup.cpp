/*
 * Two popups about teams: one lets the player pick from a list and returns the pick, the other
 * shows a single team's level and name and leaves the answer to the caller's callback.
 */
#include "screens/startup/UISelectTeamPopup.h"

#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/startup/UILoginTeamInfo.h"

namespace game {

MEMBERS(UISelectTeamPopup, teamList)
METHODS(UISelectTeamPopup, OnSelectedTeamListElem)
MEMBERS(UIRecoverTeamPopup, labelTeamName)

void UISelectTeamPopup::Show(const List<Ptr<TeamSchema>>& teams, Func<void(Ptr<TeamSchema>)> chosen) {
    // Shared by the popup, which writes the touched team into it, and the closing callback, which
    // reads it without needing the popup. It starts out null, so Yes without a touch also reports
    // null.
    const auto selected = std::make_shared<Ptr<TeamSchema>>();
    auto* popup = ShowFromResource<UISelectTeamPopup>("_Prefab/SelectTeamPopup", [selected, chosen](UIPopupResult result) {
        chosen(result == UIPopupResult::Yes ? *selected : nullptr);
    });
    if (!popup) return;
    popup->selected = selected;
    if (popup->teamList) popup->teamList->SetSourceList(teams).Renew();
}
void UISelectTeamPopup::OnSelectedTeamListElem(UILoginTeamInfo& element) { *selected = element.Source(); }

void UIRecoverTeamPopup::Show(const TeamSchema& team, UIPopupCallback callback) {
    auto* popup = ShowFromResource<UIRecoverTeamPopup>("_Prefab/RecoverTeamPopup", std::move(callback));
    if (popup && popup->labelTeamName) popup->labelTeamName->SetPlainText(Format("Lv.{0} {1}", team.level, team.name));
}

}  // namespace game
