/*
 * Looks up name, tier and abilities of a piece by its race and level, and fills the panels of duel
 * pieces with them. OnRefresh makes a ChessPiece of the source, shows the face if the race is
 * known, and lets the layout ask for the rest.
 */
#include "screens/chess/UIChessPieceInfo.h"

#include "account/hero/ActorDescTool.h"
#include "chess/battle/ChessBattleFormula.h"
#include "data/BalanceManager.h"
#include "engine/object/MayLack.h"
#include "ui/OptionalParts.h"

namespace game {

MAY_LACK(UIChessPieceInfo, sprAttr, sprTier, texPortrait)
MEMBERS(UIChessGameActorInfo, labelFormatters, switchers)
MEMBERS(UIChessGameActorListElem, stateExist, stateEmpty)
MEMBERS(UIChessGameActorList)

const ChessRaceData* ChessPiece::Data() const { return ChessRows().FindChessRaceData(race); }
String ChessPiece::Name() const {
    const ChessRaceData* data = Data();
    return data ? ActorDescTool::GetActorName(data->orgRace) : String(Empty);
}
String ChessPiece::Tier() const {
    const ChessRaceData* data = Data();
    return data ? ChessDescTool::GetColoredTierText(data->tier) : String(Empty);
}
int32_t ChessPiece::Ability(ChessAbilityType type) const { return ChessBattleFormula::CalcAbility(type, race, level); }

void UIChessGameActorInfo::OnRefresh() {
    const ChessPiece piece = Source() ? ChessPiece{Source()->race, Source()->level} : ChessPiece{};
    const ChessRaceData* race = piece.Data();
    if (race) ShowPiece(*race, Source()->attr);
    const auto* param = GetParamAs<UIChessGameActorInfoParam>();
    using Condition = LabelFormatterConditionType;
    // Both answers refer to locals of this method, so the layout has to ask before it returns.
    AnswerLayout([&](LabelFormatterValueType value) { return piece.Tell(value); }, [&](Condition condition) {
        if (condition == Condition::IsLeader) return param && param->isLeader;
        // IsEmpty holds when the race has no data. What remains is Always, and it holds just for a
        // known race.
        return condition == Condition::IsEmpty ? !race : race != nullptr;
    });
}
void UIChessGameActorListElem::OnRefresh() {
    // Race 0 marks an empty place, for which the refresh of the panel is skipped.
    const bool exists = Source() && Source()->race != 0;
    Show(stateExist, exists);
    Show(stateEmpty, !exists);
    if (exists) UIChessGameActorInfo::OnRefresh();
}

}  // namespace game
