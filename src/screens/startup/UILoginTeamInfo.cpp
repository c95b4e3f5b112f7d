/*
 * Fills one row of the login's team list with the name and level of its source team, and writes
 * empty texts when the row has no team.
 */
#include "screens/startup/UILoginTeamInfo.h"

#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(UILoginTeamInfo, labelName, labelLevel)
MEMBERS(UILoginTeamList)

void UILoginTeamInfo::OnRefresh() {
    const Ptr<TeamSchema> team = Source();
    if (labelName) labelName->SetPlainText(team ? team->name : String(Empty));
    if (labelLevel) labelLevel->SetText(team ? Localizer::LTFormat("code.uiauthloginpopup.level", team->level) : String(Empty));
}

}  // namespace game
