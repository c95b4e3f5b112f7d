/*
 * Answers two questions for other screens: whether rewards would fit into the player's bags, and
 * how many of a thing he owns. The overloads of CheckBagSpace turn what they get into a list of
 * the most that could be won, and return true when nothing is left over. CountOwned picks the
 * right counter for the type of the thing, and OwnedText puts its number into words.
 */
#include "screens/parts/economy/ViewCommonUtil.h"

#include "account/economy/GotchaDataUtil.h"
#include "account/economy/RewardMaker.h"
#include "account/guild/GuildApi.h"
#include "account/team/Session.h"
#include "core/Numbers.h"
#include "core/TimeUtil.h"
#include "data/ChessRecords.h"
#include "data/StageRecords.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/resource/ResourceLook.h"

namespace game {
bool ViewCommonUtil::CheckBagSpace(const GameResources& rewards, GameResources& notAppliable) {
    // Overwrites what the caller had in `notAppliable`; nothing is added to it.
    notAppliable = GameResourceDataUtil::GetNotAppliableGameResources(rewards, Team(), Now());
    return notAppliable.empty();
}

bool ViewCommonUtil::CheckBagSpace(const Ptr<GameResourceData>& reward, Ptr<GameResourceData>& notAppliable) {
    // Null stands for a reward that fits.
    notAppliable = GameResourceDataUtil::GetNotAppliableGameResource(reward, Team(), Now());
    return !notAppliable;
}

bool ViewCommonUtil::CheckBagSpace(const List<Ptr<RewardGenData>>& rewardGens, GameResources& notAppliable) {
    return CheckBagSpace(RewardMaker::MakeMaxGameResourcesFromRewardGenDatas(rewardGens), notAppliable);
}

bool ViewCommonUtil::CheckBagSpace(const StageData& stage, GameResources& notAppliable) {
    GameResources forHighestRank;
    CheckBagSpace(stage.rewardGens, notAppliable);
    // Needs a list of its own, as the call would overwrite the first result. Both return values
    // are dropped because the joined list decides. The two prizes are not added up: with room for
    // 10, prizes of 8 and 6 both pass.
    CheckBagSpace(stage.rewardGensForPerfectRank, forHighestRank);
    notAppliable.insert(notAppliable.end(), forHighestRank.begin(), forHighestRank.end());
    return notAppliable.empty();
}

bool ViewCommonUtil::CheckBagSpace(const GotchaData& gotcha, GameResources& notAppliable) {
    return CheckBagSpace(GetMaxGameResources(gotcha), notAppliable);
}

GameResources ViewCommonUtil::GetMaxGameResources(const GotchaData& gotcha) { return GotchaDataUtil::GetMaxGameResources(gotcha); }

int32_t ViewCommonUtil::CountOwned(const GameResourceData& thing) {
    const TeamSchema& team = Team();
    // Asked before the type, so anything that carries an item is counted as that item.
    if (thing.item) return team.CountItemByItemType(thing.item->type);
    switch (GameResourceType(thing.type)) {
        case GameResourceType::ChessActorCard: {
            const Ptr<ChessActorSchema> piece = team.FindChessActorByRaceType(thing.chessActorCardRace);
            // For a player who has the piece with 30 cards, a thing with level 1 and point 0
            // counts 1, and a thing with point 5 counts 30. Without the piece both count 0.
            const bool isPiece = thing.chessActorLevel > 0 && thing.point < 1;  // which a box brings without cards
            return !piece ? 0 : isPiece ? 1 : piece->cardNum;
        }
        case GameResourceType::GCoin:
            return Saturated(GuildApi::GetGuildCoin(team.guild.get()));
        case GameResourceType::GuildOrnament:
            return GuildApi::GetGuildOrnamentCnt(team.guild.get(), thing.guildOrnament);
        case GameResourceType::GuildSquare:
            return GuildApi::HasGuildSquare(team.guild.get(), thing.guildSquare);
        case GameResourceType::GuildMark:
            return GuildApi::HasGuildMark(team.guild.get(), thing.guildMark);
        case GameResourceType::Energy:
            return team.GetCurEnergy(Now());  // it has refilled since it was last counted
        default:
            // Types without a case of their own are looked up as points, so a new type that is
            // counted elsewhere needs a case above.
            return team.GetGameResourcePoint(GameResourceType(thing.type));
    }
}
String ViewCommonUtil::OwnedText(const GameResourceData& thing) {
    return Localizer::LTFormat("ui.market.owned", ResourceLook::Of(thing).name, CountOwned(thing));
}

void ViewCommonUtil::ShowNeedAlert(const GameResourceData& need) {
    // Without words no alert opens, so the caller can't rely on the player having been told.
    if (const String text = GameResourceNotAppliablePopupUtil::LackingText(need); !text.empty()) UIAlert::Show(text);
}

}  // namespace game
