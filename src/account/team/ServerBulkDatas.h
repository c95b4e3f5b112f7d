/*
 * Carries records between a server's answer and its teams, matching members by name at compile
 * time. Of gathers what an answer type has, and TeamsOf hands that bundle to each team of the
 * answer; Spread goes the other way and empties a copy of a team into an answer. SERVER_BULK_DATAS
 * drives both directions, so a new kind of record has to be added to the struct and to that list.
 */
#pragma once

#include <utility>

#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/ForEach.h"

namespace game {

/// What an answer tells of one or more teams: each record names its team. Whatever an answer lacks stays null.
struct TeamSchema::ServerBulkDatas {
    List<Ptr<ActorSchema>> actors;
    List<Ptr<SquadSchema>> squads;
    List<Ptr<ItemSchema>> items;
    List<Ptr<MissionSetSchema>> missionSets;
    List<Ptr<MissionSchema>> missions;
    List<Ptr<ShopSchema>> shops;
    Ptr<MonthlyShopSchema> monthlyShop;
    List<Ptr<FlagPvpEntrySchema>> flagPvpEntries;
    Ptr<SurvivalPvpEntrySchema> survivalPvpEntry;
    Ptr<InnSchema> inn;
    Ptr<RaidSchema> raid;
    // Not in SERVER_BULK_DATAS: Of names it separately, and Spread neither reads it from a team
    // nor asks an answer for it.
    List<Ptr<RaidSchema>> raids;
    List<Ptr<ItemCraftSchema>> crafts;
    List<Ptr<AlchemySchema>> alchemies;
    Ptr<RozoSupportSchema> support;
    List<Ptr<SpecialQuestPackSchema>> specialQuestPacks;
    List<Ptr<SpecialQuestMatrixSchema>> specialQuestMatrices;
    List<Ptr<CashShopProductSchema>> cashShopProducts;
    Ptr<DuelSchema> duel;
    Ptr<DominionSchema> dominion;
    List<Ptr<SpecialDailyRewardSchema>> spDailyRewards;
    List<Ptr<SpecialGrowRewardSchema>> spGrowRewards;
    Ptr<CashShopAccumEventSchema> cashShopAccumEvent;
    Ptr<ManorDefenseSchema> manorDefense;
    List<Ptr<AchievementContSchema>> achievementConts;
    Ptr<ChatSchema> chat;
    List<Ptr<WorldBossEntrySchema>> worldBossEntries;
    List<Ptr<HuntersNotebookSchema>> huntersNotebooks;
    List<Ptr<ExpeditionSchema>> expeditions;
    List<Ptr<MiniGameSchema>> miniGames;
    List<Ptr<GotchaItemPickSchema>> gotchaPicks;
    Ptr<ChessSchema> chess;
    List<Ptr<SeasonPassSchema>> seasonPasses;
    List<Ptr<JumpingEventSchema>> jumpingEvents;
    List<Ptr<DailyAchievementEventSchema>> dailyAchievementEvents;

    /// Whatever of these the answer of a request has, by name.
    template <class Answer>
    static ServerBulkDatas Of(const Answer& answer);
    /// The teams of an answer about several, each with what is its own.
    template <class Answer>
    static const List<Ptr<TeamSchema>>& TeamsOf(const Answer& answer);
    /// The other way, as the stand-in servers keep and send an account: its records lie beside the team, worn things among the others.
    /// Records are shared with the team.
    template <class Answer>
    static void Spread(const TeamSchema& team, Answer& answer);
};

// Spread assigns each of these without a test, so every name must exist in TeamSchema and in the
// answers given to Spread. Of is more lenient and skips what an answer lacks.
#define SERVER_BULK_DATAS                                                                                                                  \
    actors, squads, items, missionSets, missions, shops, monthlyShop, flagPvpEntries, survivalPvpEntry, inn, raid, crafts, alchemies,      \
        support, specialQuestPacks, specialQuestMatrices, cashShopProducts, duel, dominion, spDailyRewards, spGrowRewards,                 \
        cashShopAccumEvent, manorDefense, achievementConts, chat, worldBossEntries, huntersNotebooks, expeditions, miniGames, gotchaPicks, \
        chess, seasonPasses, jumpingEvents, dailyAchievementEvents

template <class Answer>
TeamSchema::ServerBulkDatas TeamSchema::ServerBulkDatas::Of(const Answer& answer) {
    ServerBulkDatas taken;
// The requires test depends on Answer, so a member that is missing or of another type drops out at
// compile time instead of failing the build. What is copied are pointers, so the records stay
// shared with the answer.
#define TAKE(member) \
    if constexpr (requires { taken.member = answer.member; }) taken.member = answer.member;
    ENGINE_FOR_EACH(TAKE, raids, SERVER_BULK_DATAS)
#undef TAKE
    return taken;
}

template <class Answer>
const List<Ptr<TeamSchema>>& TeamSchema::ServerBulkDatas::TeamsOf(const Answer& answer) {
    // Each team is given the whole bundle, whichever team a record names. Of runs anew for each,
    // so the teams get separate lists of the same records. The list returned is the answer's own
    // and lives no longer than it.
    for (const auto& team : answer.teams)
        if (team) team->SetupServerBulkDatas(Of(answer));
    return answer.teams;
}

template <class Answer>
void TeamSchema::ServerBulkDatas::Spread(const TeamSchema& whole, Answer& answer) {
    // Works on a copy, so the caller's team keeps its lists.
    const auto team = std::make_shared<TeamSchema>(whole);
    // Supplies the default for each member, because a list that was moved from isn't guaranteed to
    // be empty.
    const TeamSchema none;
#define GIVE(member)                         \
    answer.member = std::move(team->member); \
    team->member = none.member;
    // Has to run before the loop below, which reads answer.actors and adds to answer.items. An
    // item worn in presets 0 and 2 is added only at the index that GetItemEquippedPresetIdx
    // returns for it.
    ENGINE_FOR_EACH(GIVE, SERVER_BULK_DATAS)
#undef GIVE
    for (const Ptr<ActorSchema>& actor : answer.actors)
        for (size_t preset = 0; preset < actor->presetEquips.size(); ++preset)
            for (const Ptr<ItemSchema>& worn : actor->presetEquips[preset])  // in several, maybe
                if (actor->GetItemEquippedPresetIdx(worn->_id) == int32_t(preset)) answer.items.push_back(worn);
    // Not in the list either, so it is handed over by itself and the team that is sent no longer
    // holds it.
    answer.adventure = std::exchange(team->adventure, nullptr);
    answer.team = team;
}

}  // namespace game
