/*
 * Shows the tips for a great boss, each a text with a picture, one at a time. Init gathers them
 * all once, and the buttons go through Turn, which checks the range before SetTip draws.
 */
#include "screens/room/UIArenaTipPopup.h"

#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "engine/object/Members.h"
#include "engine/ui/UISprite.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UINetPicture.h"

namespace game {

MEMBERS(UIArenaTipPopup, labelText, texImage, switcherByHasTip, switcherByHasPrevTip, switcherByHasNextTip)
METHODS(UIArenaTipPopup, MovePrev, MoveNext)

void UIArenaTipPopup::Show(int32_t gameType) {
    if (auto* popup = UIPopupBase::Show<UIArenaTipPopup>("ui/popup/ArenaTipPopup")) popup->Init(gameType);
}

/// Great bosses have them, one set for each of their places.
void UIArenaTipPopup::Init(int32_t gameType) {
    // For other types of game this stays null, the loop never runs, and SetTip writes that there
    // are no tips.
    const WorldBossData* season = GameType::IsWorldBoss(gameType) ? ArenaRows().FindWorldBossData(GameType::GetSubType(gameType)) : nullptr;
    // Tips are numbered from 1 without gaps, since the first missing key ends the search. A
    // bgTextureType of 7 gives WorldBossTip_007_001, then WorldBossTip_007_002.
    for (int32_t no = 1; season; ++no) {
        const String name = Format("WorldBossTip_{0:000}_{1:000}", season->bgTextureType, no);
        if (!Localizer::Contains(name.View())) break;
        _tips.push_back({Localizer::LT(name.View()), "poster/Tex_" + name + ".jpg"});
    }
    Switch(switcherByHasTip, !_tips.empty());
    SetTip(0);
}

void UIArenaTipPopup::Turn(int32_t step) {
    const int32_t next = _curTipNo + step;
    if (next < 0 || next >= int32_t(_tips.size())) return UIAlert::Refuse("code.achievementviewcontextteam.2");
    SetTip(next);
}

void UIArenaTipPopup::SetTip(int32_t tipNo) {
    // Without tips this is -1 while the number is 0, so both arrows are off. With three tips,
    // number 2 leaves only the one for the previous tip.
    const int32_t last = int32_t(_tips.size()) - 1;
    _curTipNo = tipNo;
    if (last < 0) Write(labelText, Localizer::LT("code.uiarenatippopup.1"));
    else {
        Write(labelText, _tips[size_t(_curTipNo)].text);
        UINetPicture::Show(texImage, _tips[size_t(_curTipNo)].image);
    }
    Switch(switcherByHasNextTip, _curTipNo < last);
    Switch(switcherByHasPrevTip, _curTipNo > 0);
}

}  // namespace game
