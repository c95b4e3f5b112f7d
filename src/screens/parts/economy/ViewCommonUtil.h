#pragma once

#include "account/economy/GameResourceDataUtil.h"

namespace game {

struct GotchaData;
struct StageData;

/// What many screens ask before they begin something, with the words for what stands in the way.
struct ViewCommonUtil {
    /// Whether the player's bags hold the most that could be won. `notAppliable` gets what doesn't fit.
    static bool CheckBagSpace(const GameResources& rewards, GameResources& notAppliable);
    static bool CheckBagSpace(const Ptr<GameResourceData>& reward, Ptr<GameResourceData>& notAppliable);
    static bool CheckBagSpace(const List<Ptr<RewardGenData>>& rewardGens, GameResources& notAppliable);
    /// Prizes for the highest rank are asked for by themselves: few battles give both.
    static bool CheckBagSpace(const StageData& stage, GameResources& notAppliable);
    static bool CheckBagSpace(const GotchaData& gotcha, GameResources& notAppliable);

    /// Everything that a draw could give, also as its bonus.
    static GameResources GetMaxGameResources(const GotchaData& gotcha);

    /// How many of it the player has.
    static int32_t CountOwned(const GameResourceData& thing);
    /// "Applause: 20,000", beside what costs it.
    static String OwnedText(const GameResourceData& thing);

    /// Tells the player what is lacking; nothing for what has no words.
    static void ShowNeedAlert(const GameResourceData& need);
};

}  // namespace game
