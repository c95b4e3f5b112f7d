#pragma once

#include "screens/chess/UIChessGotcha.h"
#include "ui/ViewBase.h"

namespace game {

struct ChessShopViewParam : ViewParam {};

/// Two boxes of pieces: one for Chalk, one for Slate.
class ChessShopView : public ViewBaseEx<ChessShopViewParam> {
    COMPONENT(ChessShopView, ViewBaseEx<ChessShopViewParam>)
protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    Ref<UIChessGotcha> normGotcha, rareGotcha;
};

}  // namespace game
