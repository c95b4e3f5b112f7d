/*
 * Lists the tactics by which a hero picks his targets, each with a name and a sign, and selects
 * the one in force. ShowChosen can be called again for every slot: it fills the list when empty
 * and otherwise just moves the selection.
 */
#include "screens/team/UITargetTacticsList.h"

#include "account/team/SquadDescTool.h"
#include "data/Enums.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UITargetTacticsListElem, labelName, sprSign)
MEMBERS(UITargetTacticsList)

void UITargetTacticsListElem::OnRefresh() {
    Write(labelName, SquadDescTool::BuildSquadAITargetName(Source()));
    if (sprSign) sprSign->SetSprite(SignOf(Source()));
}

const char* UITargetTacticsListElem::SignOf(int32_t tactics) {
    switch (AITargetTacticsType(tactics)) {
        case AITargetTacticsType::FlagPvpInterception:
            return "sign-shield";
        case AITargetTacticsType::FlagPvpMeleeDealerAssasination:
            return "sign-sword";
        case AITargetTacticsType::FlagPvpRangeDealerAssasination:
            return "sign-bow";
        case AITargetTacticsType::FlagPvpSupportAssasination:
            return "sign-heal";
        // Covers FlagPvpFreeRole as well as numbers without a case here.
        default:
            return "sign-star";
    }
}

void UITargetTacticsList::ShowChosen(int32_t tactics) {
    using enum AITargetTacticsType;
    // Their order here is the order in the list. A number that isn't among them matches no entry
    // in the selection below.
    static const List<int32_t> All = {int32_t(FlagPvpFreeRole), int32_t(FlagPvpInterception), int32_t(FlagPvpMeleeDealerAssasination),
                                      int32_t(FlagPvpRangeDealerAssasination), int32_t(FlagPvpSupportAssasination)};
    if (Sources().empty()) SetSourceList(All).Renew();
    SelectAndFocus([tactics](UITargetTacticsListElem& element) { return element.Source() == tactics; });
}

}  // namespace game
