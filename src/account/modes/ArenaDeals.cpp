/*
 * Works out what entering, winning and reviving in an arena game mean for a team, as a Deal with
 * its cause, costs and counts. Start and Revive only describe the price, while Win also changes
 * the team at once: boss successes, the raid card and the season pass. Pays tells beforehand
 * whether a win is worth anything.
 */
#include "account/modes/ArenaDeals.h"

#include "account/modes/WorldBossRules.h"
#include "account/progress/SeasonPassUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/GameType.h"
#include "data/Global.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"

namespace game {

Deal ArenaDeals::Start(int32_t gameType, bool isHelper, const List<Hired>& hired) {
    const ArenaBalanceData& arena = ArenaRows();
    Deal deal;
    switch (GameType::GetCategory(gameType)) {
        case GameCategoryType::Dominion:
            deal.cause = AnalyticsActionType::StartDominion;
            break;
        case GameCategoryType::Raid:
            deal.cause = AnalyticsActionType::StartRaid;
            break;
        case GameCategoryType::WorldBoss:
            deal.cause = AnalyticsActionType::StartWorldBoss;
            break;
        default:
            break;
    }
    // This replaces the whole list, so it has to come before the hired heroes are added. Helpers
    // skip it, yet the loop below still charges for heroes hired with them.
    if (!isHelper) deal.costs = arena.GetCosts(gameType);
    for (const Hired& hero : hired) {
        if (Global::IsMyHeroBotTeamId(hero.teamId)) continue;
        // No cost in the tables means that the hero is free. The row stays with the tables, and
        // the deal gets a clone.
        if (const GameResourceData* cost = arena.GetUserBotCost(gameType, hero.grade, hero.awkLevel, hero.isFriend))
            deal.costs.push_back(Clone(*cost));
    }
    return deal;
}

bool ArenaDeals::Pays(const Won& won) {
    return GameType::IsWorldBoss(won.gameType) || (GameType::IsRaid(won.gameType) && !won.sourceId.empty());
}

// Whatever is no raid is handled as a world boss here, so other categories must be kept out
// beforehand, as Pays does.
Deal ArenaDeals::Win(TeamSchema& team, const Won& won, int64_t now) {
    const bool isRaid = GameType::IsRaid(won.gameType);
    Deal deal{.cause = won.isSwept ? AnalyticsActionType::SweepRaid
                       : isRaid    ? AnalyticsActionType::EndRaid
                                   : AnalyticsActionType::EndWorldBoss,
              .showsHeroes = true};
    // Comes before the return for helpers, because their successes are counted too.
    if (!isRaid) WorldBossRules::CountSuccess(team, GameType::GetSubType(won.gameType), won.isHelper, won.begun > 0 ? won.begun : now);
    // Helpers leave with a cause but without counts, and neither a card nor the season pass is
    // touched.
    if (won.isHelper) return deal;
    if (isRaid) {
        if (team.raid) team.raid->DeleteCard(won.sourceId);
        deal.counts = {AchievementProgressUpdater::CreateTotalRaidVictoryCount()};
    } else {
        deal.counts = {AchievementProgressUpdater::CreateWorldBossVictoryCount(GameType::GetSubType(won.gameType),
                                                                               GameType::GetDifficulty(won.gameType), 1),
                       AchievementProgressUpdater::CreateTotalWorldBossVictoryCount(1)};
    }
    SeasonPassUtil::Count(team, isRaid ? SeasonPassDailyActionType::RaidVictory : SeasonPassDailyActionType::WorldBossVictory, 1, now);
    return deal;
}

Deal ArenaDeals::Revive(int32_t gameType) {
    Deal deal;
    deal.cause = AnalyticsActionType::CreateArenaReviveTicket;
    if (const auto cost = ArenaRows().CreateReviveCost(gameType)) deal.costs.push_back(cost);
    return deal;
}

void ArenaDeals::SetProficiency(const TeamSchema& team, const String& heroId, int32_t value) {
    // The value replaces the old one. Heroes that the team doesn't have are passed over.
    if (const Ptr<ActorSchema> hero = team.FindActor(heroId)) hero->proficiency = value;
}
void ArenaDeals::TakeHelp(const TeamSchema& team, int32_t race, int32_t times) {
    if (const Ptr<ActorSchema> hero = team.FindActorByRaceType(race)) hero->helpCnt = times;
}

}  // namespace game
