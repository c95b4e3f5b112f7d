#pragma once

#include "screens/chess/UIChessPieceInfo.h"

namespace game {

struct UIChessActorCardInfoSource {
    int32_t race = 0, cardNum = 0;  // no cards: the piece itself
};

/// Cards of a piece among costs and rewards. It looks like the piece, not like the hero whom the piece resembles.
class UIChessActorCardInfo : public UIChessPieceInfo<UIChessActorCardInfoSource> {
    COMPONENT(UIChessActorCardInfo, UIChessPieceInfo<UIChessActorCardInfoSource>)
    LAYOUT_ASKS((None, CardNum, Name, OwnQuantity, ChessActorCurLevel),
                (Always, IsCardNumZero, IsCardNumNotZero, IsTeamChessActorCanLevelUp, IsTeamChessActorCardMaxQuantity))
protected:
    void OnRefresh() override;
};

}  // namespace game
