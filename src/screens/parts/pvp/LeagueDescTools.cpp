/*
 * Turns a league standing or a tournament position into localized texts and icon textures. The
 * promotion number is worked out in one place, GetPromotion, and both the names and the icons are
 * chosen by it, so they agree for the same standing. Thresholds and tournament sizes come from the
 * stage balance data; where that is missing, the promotion is 0 and tournament games are numbered
 * in groups of one.
 */
#include "screens/parts/pvp/LeagueDescTools.h"

#include <algorithm>

#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/PvpRecords.h"
#include "engine/object/Asset.h"
#include "engine/ui/UISprite.h"
#include "text/Localizer.h"

namespace game {
namespace {

// The promotion takes the place of {0}: promotion 2 loads the texture whose name ends in 02.
Ptr<TextureAsset> Icon(const char* format, const FlagPvpStanding& standing) {
    return LoadAsset<TextureAsset>(Format(format, FlagPvpDescTool::GetPromotion(standing)));
}

}  // namespace

int32_t FlagPvpDescTool::GetPromotion(const FlagPvpStanding& standing) {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    const bool isLeague = standing.type == int32_t(FlagPvpType::Normal) || standing.type == int32_t(FlagPvpType::Grand);
    const FlagPvpData* league = stages && isLeague ? stages->FindFlagPvpData(standing.type) : nullptr;
    if (!league) return 0;
    int32_t promotion = 0;
    // Takes the first threshold above the battle power, counted from 1. With thresholds 100, 200
    // and 300, a power of 150 gives 2, and so does exactly 100, since the comparison is strict.
    for (size_t i = 0; i < league->battlePowerDatas.size() && !promotion; ++i)
        if (league->battlePowerDatas[i] && league->battlePowerDatas[i]->criteriaBp > standing.battlePower) promotion = int32_t(i) + 1;
    // Needs points, the upper end of the tier range and a rank within the criteria, all three. It
    // then adds 1 below, but a promotion of 0 stays 0.
    const bool isChallenger = standing.leaguePoints != 0 && standing.tier == stages->GetFlagPvpTierRange(standing.type).y &&
                              league->challengerRankCriteria >= standing.rank;
    return promotion ? promotion + isChallenger : 0;
}

String FlagPvpDescTool::BuildTierName(int32_t tier) { return Localizer::LT(Format("FlagPvpTier_{0}", tier)); }
String FlagPvpDescTool::BuildPromotionName(int32_t promotion) { return Localizer::LT(Format("FlagPvpPromotion_{0}", promotion)); }
String FlagPvpDescTool::BuildAssignPromotionResult(const FlagPvpStanding& standing) {
    return Format(Localizer::LT("code.flagpvpdesctool.1"), BuildPromotionName(standing), BuildTierName(standing.tier));
}
Ptr<TextureAsset> FlagPvpDescTool::GetPromotionIcon(const FlagPvpStanding& standing) {
    return Icon("Texture/Ui/Frame/Tex_Frame_Icon_Promotion_0{0}", standing);
}
Ptr<TextureAsset> FlagPvpDescTool::GetPromotionSmallIcon(const FlagPvpStanding& standing) {
    return Icon("Texture/Ui/Frame/Tex_Frame_Icon_Promotion_Small_0{0}", standing);
}

String TournamentDescTool::BuildNextRoundName(int32_t round) { return Localizer::LT(Format("TournamentNextRoundName_{0}", round)); }

String TournamentDescTool::BuildGameName(int32_t round, int32_t order) {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    const TournamentData* data = stages ? stages->tournamentData.get() : nullptr;
    // Halves the entrants once more with each round: 64 entrants play 32 games in round 0 and 16
    // in round 1. The limit on `round` keeps the shift at 30 or less, within the 32 bits.
    const int32_t games = data && round >= 0 && round < 30 ? data->maxEntryNum >> (round + 1) : 0;
    // At least 1, because the next line divides by it.
    const int32_t perGroup = std::max(1, data ? std::min(games, data->maxMatchPerSimulate) : 0);
    // With 32 games and at most 8 to a group, order 19 in round 0 is group 2 (19 / 8) and game 4
    // (19 % 8 + 1). The group picks the text, the game number fills it.
    return Format(Localizer::LT(Format("TournamentGameName_{0}_{1}", round, order / perGroup)), order % perGroup + 1);
}

}  // namespace game
