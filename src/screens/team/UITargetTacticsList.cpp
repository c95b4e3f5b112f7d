#include "screens/team/UITargetTacticsList.h"

#include "account/team/SquadDescTool.h"
#include "data/Enums.h"
#include "engine/ui/UILabel.h"

namespace game {

MEMBERS(UITargetTacticsListElem, labelName)
MEMBERS(UITargetTacticsList)

void UITargetTacticsListElem::OnRefresh() {
    if (labelName) labelName->SetText(SquadDescTool::BuildSquadAITargetName(Source()));
}

void UITargetTacticsList::ShowChosen(int32_t tactics) {
    using enum AITargetTacticsType;
    static const List<int32_t> All = {int32_t(FlagPvpFreeRole), int32_t(FlagPvpInterception), int32_t(FlagPvpMeleeDealerAssasination),
                                      int32_t(FlagPvpRangeDealerAssasination), int32_t(FlagPvpSupportAssasination)};
    if (Sources().empty()) SetSourceList(All).Renew();
    SelectAndFocus([tactics](UITargetTacticsListElem& element) { return element.Source() == tactics; });
}

}  // namespace game
