/*
 * Puts up the background of the shop and fills its two boxes from the balance data, then leaves
 * that background on cleanup.
 */
#include "screens/chess/ChessShopView.h"

#include "data/BalanceManager.h"
#include "engine/object/Members.h"
#include "showcase/ViewBackgroundManager.h"
#include "ui/Screen.h"

namespace game {

MEMBERS(ChessShopView, normGotcha, rareGotcha)

namespace {

const Screen<ChessShopView> screen({.title = "code.uitopbar.66", .music = SoundCategory::ChessShopView, .hasPurses = false});

}  // namespace

void ChessShopView::OnStartup() {
    // Ids of rows, not amounts: normGotcha shows row 2 and rareGotcha row 3.
    constexpr int32_t Plain = 2, Grand = 3;
    ViewBackgroundManager::Instance().ChangeBackground("ChessMatching");
    const ChessBalanceData& rows = ChessRows();
    if (normGotcha) normGotcha->Set(rows.FindChessGotchaData(Plain));
    if (rareGotcha) rareGotcha->Set(rows.FindChessGotchaData(Grand));
}
void ChessShopView::OnCleanup() { ViewBackgroundManager::Leave(); }

}  // namespace game
