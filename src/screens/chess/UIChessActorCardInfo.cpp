/*
 * Shows cards of a piece as a tile. The static panel ties the resource type to the prefab and
 * turns resource data into a source; OnRefresh then draws the piece and answers what the layout
 * asks. Two counts meet here: the cards of this tile, from the source, and those the team owns,
 * from its record.
 */
#include "screens/chess/UIChessActorCardInfo.h"

#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "ui/resource/UIResourceInfo.h"

namespace game {

MEMBERS(UIChessActorCardInfo, labelFormatters, switchers)

static const ResourcePanel<UIChessActorCardInfo> tile(GameResourceType::ChessActorCard, "ui/prefab/ChessCardTile",
                                                      [](UIChessActorCardInfo& panel, const GameResourceData& cards) {
                                                          panel.SetSource(std::make_shared<UIChessActorCardInfoSource>(
                                                              UIChessActorCardInfoSource{cards.chessActorCardRace, int32_t(cards.point)}));
                                                      });

void UIChessActorCardInfo::OnRefresh() {
    // The tile draws the piece at level 1, whatever level the team's own has reached.
    const ChessPiece piece{Source() ? Source()->race : 0, 1};
    const ChessRaceData* race = piece.Data();
    // A race without a row leaves the tile as it was.
    if (!race) return;
    ShowPiece(*race, race->attr);
    const ChessBalanceData& rows = ChessRows();
    // Null if the team hasn't got the piece: quantity and level then read 0, and both conditions
    // about the team's piece are false.
    const Ptr<ChessActorSchema> own = Team().FindChessActorByRaceType(race->race);
    AnswerLayout([&](LabelFormatterValueType value) -> FormatValue {
        using enum LabelFormatterValueType;
        return value == CardNum              ? FormatValue(Source()->cardNum)
               : value == Name               ? FormatValue(piece.Name())
               : value == OwnQuantity        ? FormatValue(own ? own->cardNum : 0)
               : value == ChessActorCurLevel ? FormatValue(own ? own->level : 0)
                                             : FormatValue(String(Empty));
    }, [&](LabelFormatterConditionType condition) {
        using enum LabelFormatterConditionType;
        switch (condition) {
            case IsCardNumZero:
                return Source()->cardNum == 0;
            case IsCardNumNotZero:
                return Source()->cardNum != 0;
            case IsTeamChessActorCanLevelUp:
                // Counts the cards owned, not those on the tile. If the own level asks for 20,
                // then 20 owned cards pass and 19 don't; at the highest level the answer is false
                // however many there are.
                return own && own->level < rows.maxChessActorLevel && own->cardNum >= rows.GetReqCardNumByLevel(own->level);
            case IsTeamChessActorCardMaxQuantity:
                return own && rows.HasEnoughCardNumForMaxLevel(own->level, own->cardNum);
            default:
                // Whatever isn't named above, Always included, counts as met.
                return true;
        }
    });
}

}  // namespace game
