/*
 * Fills one row of a piece's effect list with the icon of the effect and the turns it has left.
 */
#include "chess/show/UIChessEffectList.h"

#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "text/Words.h"

namespace game {

MEMBERS(UIChessEffectListElem, sprIcon, labelKeepTime)
MEMBERS(UIChessEffectList)

void UIChessEffectListElem::OnRefresh() {
    if (!Source()) return;
    if (sprIcon) sprIcon->SetSprite(Format("Status_{0}", Source()->type));
    // Below 1 the text is emptied rather than left alone, so a refreshed row does not keep an old
    // number.
    if (labelKeepTime) labelKeepTime->SetText(Source()->keepTime < 1 ? String(Empty) : Format("{0}", Source()->keepTime));
}

}  // namespace game
