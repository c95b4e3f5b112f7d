/*
 * Starts an attack on a fort of another guild: it checks the bag, asks the server, and then opens
 * the battle or hands a seed back to the caller. StartOffense keeps the request in `begin`, so
 * that it can run at once or after the player has accepted an overflowing bag. Begin turns the
 * answer into a GuildWarBattle and the parameter for its view.
 */
#include "screens/guildwar/StartGuildWarBattleUtil.h"

#include "account/team/ServerBulkDatas.h"
#include "battle/rules/fort/GameMode_GuildWarOffense.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "screens/parts/menu/Ways.h"
#include "server/AskServer.h"
#include "server/requests/GuildWarRequests.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

void Begin(const GameRequest::StartGuildWarOffense::ResponseData& answer, const String& guildId, int32_t type) {
    const auto battle = std::make_shared<GuildWarBattle>();
    battle->fortress = answer.fortress;
    // The actors and items of the answer are set up on the team, so there must be one even if the
    // answer has none.
    battle->fortress->team = answer.team ? answer.team : std::make_shared<TeamSchema>();
    battle->fortress->team->SetupServerBulkDatas({.actors = answer.actors, .items = answer.items});
    if (!answer.units.IsNull()) battle->units = answer.units;
    battle->guildId = guildId;
    battle->type = type;
    const Ptr<BattleViewParam> param = GuildWarBattle::ParamOf(battle);
    if (!param) return SayNotOpenYet();
    param->battleSeed = answer.battleSeed;
    ViewLoader& loader = ViewLoader::Instance();
    if (loader.CurrentViewType() == ViewType::ReportView) loader.ChangeCurrent(ViewType::BattleView, param, Unasked());
    else loader.Push(ViewType::BattleView, param);
    UISoundTable::PlaySound(UISoundType::BattleStart);
}

}  // namespace

void StartGuildWarBattleUtil::StartOffense(const String& guildId, int32_t type, Func<void(int32_t)> onCompleted) {
    // Captures copies, because the answer comes after this call has returned and its references
    // have ended.
    const auto begin = [=] {
        AskServer<GameRequest::StartGuildWarOffense>(
            {guildId, type}, [=](const auto& answer) { answer.fortress ? Begin(answer, guildId, type) : onCompleted(answer.battleSeed); });
    };
    GameResources notAppliable;
    // The bag is checked before the request, so a player who backs out has not started anything on
    // the server.
    if (ViewCommonUtil::CheckBagSpace(GuildWarRows().MakeOffenseRewards(0), notAppliable)) return begin();
    using Popup = GameResourceNotAppliablePopupUtil;
    Popup::Show(notAppliable, Popup::RewardOption::CanBattle, [begin](Popup::Result answer) {
        if (answer == Popup::Result::OverflowInventory) begin();
    });
}

}  // namespace game
