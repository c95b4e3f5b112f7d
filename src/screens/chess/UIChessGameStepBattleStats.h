#pragma once

#include "chess/show/ChessActorStat.h"
#include "screens/chess/ChessTeamHead.h"
#include "screens/chess/UIChessPieceInfo.h"

namespace engine {
class UISprite;
}

namespace game {

class ChessBattleView;

/// What a row tells of a piece.
struct ChessStatRow {
    enum class Page : int32_t { Ability, Critical, Stat, Effect, Max };
    ChessActorStat stat;
    Page page = Page::Ability;
    bool isOwn = false;
    int32_t most = 0;  // damage that the best of all has dealt
};
class UIChessGameStepBattleActorStat : public UIInfo<ChessStatRow> {
    COMPONENT(UIChessGameStepBattleActorStat, UIInfo<ChessStatRow>)
protected:
    void OnRefresh() override;

private:
    String Values() const;
    Ref<UIChessGameActorInfo> infoGameActor;
    Ref<UISprite> barMain;
    Ref<UILabel> labelMain, labelValues;
};
class UIChessGameStepBattleActorStatList : public UIList<UIChessGameStepBattleActorStat, ChessStatRow> {
    COMPONENT(UIChessGameStepBattleActorStatList, UIList<UIChessGameStepBattleActorStat, ChessStatRow>)
};

/// Both sides in numbers: who has done most, what everybody can do, and what has got hold of him. It follows what is shown of the duel.
class UIChessGameStepBattleStats : public Component {
    COMPONENT(UIChessGameStepBattleStats, Component)
public:
    using Page = ChessStatRow::Page;
    void Init(ChessBattleView& view) { _view = &view; }
    void Toggle();
    bool Hide();  // false: nothing was shown
    /// Nothing while it isn't seen.
    void Renew();
    void MoveToPrevPage() { MovePage(-1); }
    void MoveToNextPage() { MovePage(1); }

private:
    void MovePage(int32_t by);
    Ref<GameObject> root;
    Ref<UILabel> labelTitle, labelBars;  // and what all bars measure
    List<Ref<GameObject>> pageOns;
    List<Ptr<ChessTeamHead>> teamHeads;  // one's own, then the other's
    Ref<UIChessGameStepBattleActorStatList> listMyStats, listEnemyStats;
    Ref<ChessBattleView> _view;
    Page _page = Page::Stat;
};

}  // namespace game
