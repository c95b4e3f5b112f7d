#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "core/ViewParam.h"

namespace game {

struct GotchaData;

/// What Orrela lays on the table. The account has it already.
struct GotchaPickViewParam : ViewParam {
    GameResources rewardDatas = Empty, bonusRewardDatas = Empty;
    int32_t shopType = 0;
    Ptr<GameResourceData> shopProduct;  // the draw was bought at a counter
    const GotchaData* gotchaData = nullptr;
    bool isOneTime = false;                  // there is no "once more"
    bool skipEffectAndTurnAllCards = false;  // the player has seen these cards
    int32_t bonusCnt = 0;                    // how good the draw is that came along; 0: none did

    /// To the table, or from cards that lie there to the next ones.
    static void Show(const Ptr<GotchaPickViewParam>& cards);
};

}  // namespace game
