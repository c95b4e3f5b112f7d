// Battles and games that wait for the player.

#include <algorithm>

#include "account/adventure/MissionSchemaUtil.h"
#include "account/guild/GuildApi.h"
#include "account/guild/GuildWarHours.h"
#include "account/modes/MiniGameDeals.h"
#include "account/modes/RaidDeals.h"
#include "account/progress/UnlockDescTool.h"
#include "account/progress/UnlockManager.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/CommonRecords.h"
#include "data/GuildRecords.h"
#include "data/ManorDataUtil.h"
#include "data/ManorRecords.h"
#include "data/MinigameRecords.h"
#include "data/MissionRecords.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/PvpRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/parts/notifier/NotifierContexts.h"

namespace game {
namespace {

// Two gates under one name, chosen by the type of the argument. Several modes below have to pass
// both.
bool IsOpen(UnlockId content) { return UnlockDescTool::IsUnlocked(int32_t(content)); }
bool IsOpen(FeatureType feature) { return UnlockManager::IsFeatureOpen(feature); }
// An empty list asks about everything. The badges below rely on this, so a caller that wants
// nothing must not pass an empty list.
bool IsAsked(const List<int32_t>& asked, int32_t which) { return asked.empty() || asked.Contains(which); }

// ---- missions ----

/// Of some sets, a badge shows only until the day's first battle.
bool IsMissionWaiting(const MissionData& mission) {
    const auto setType = MissionSetType(mission.setType);
    // Event missions need no unlock, Advent has its own, and all other sets share the one for
    // missions.
    if (setType != MissionSetType::Event && !IsOpen(setType == MissionSetType::Advent ? UnlockId::AdventMission : UnlockId::Mission))
        return false;
    const auto hours = PlanSchemaUtil::GetLastTimeRangeOfPlan(mission.plan.get(), Now());
    // The end of the range is already outside it, so a mission is gone at exactly hours.end.
    if (Now() < hours.start || Now() >= hours.end || MissionSchemaUtil::IsMissionLocked(MissionType(mission.missionType), Team()))
        return false;

    const MissionSetData* set = StageRows().FindMissionSetData(setType);
    // A mission type whose set has no row is treated as one without a limit for the set and
    // without the rule for the first battle.
    const bool onlyFirst = set && set->hideNotifierIfOneBattleDone;
    if (set && set->maxSetBattleCnt > 0) {
        // Without a record of the set nothing has been fought, so the full number remains.
        int32_t left = set->maxSetBattleCnt;
        for (const auto& own : Team().missionSets)
            if (own->setType == mission.setType) left = TeamSchema::GetRemainedMissionSetBattleCnt(*own, Now());
        // With maxSetBattleCnt 3 and the rule for the first battle, the limit is 2: 3 left passes,
        // 2 left is refused. Without that rule the limit is 0, so 1 left still passes.
        if (left <= (onlyFirst ? set->maxSetBattleCnt - 1 : 0)) return false;
    }
    const Ptr<MissionSchema> own = Team().GetMission(mission.missionType);
    // The same arithmetic for the single mission, on top of that for its set. The pause after the
    // last battle must be over as well: the time that remains of battleWaitDuration, counted from
    // battleTime, has to be 0 or less.
    return TeamSchema::GetRemainedMissionBattleCnt(*own, Now(), true) > (onlyFirst ? mission.maxBattleCnt - 1 : 0) &&
           TimeUtil::CalcRemainedTime(own->battleTime, mission.battleWaitDuration) <= 0;
}

template <class IsWanted>
int32_t CountMissions(const IsWanted& isWanted) {
    int32_t count = 0;
    // The cheap question whether the badge wants the mission comes first and cuts off the longer
    // check for the rest. Each waiting mission adds 1.
    for (const MissionData* mission : StageRows().GetAllMissionDatas()) count += isWanted(*mission) && IsMissionWaiting(*mission);
    return count;
}

const Notifies<MissionContext> missions(NotifierType::Mission, [](const MissionContext& context) {
    return CountMissions([&](const MissionData& mission) { return IsAsked(context.missionTypes, mission.missionType); });
}, [] {
    // This function gets no context, so it hands over the plans of all missions, whichever ones a
    // badge asks about.
    List<Ptr<PlanSchema>> plans = Empty;
    for (const MissionData* mission : StageRows().GetAllMissionDatas()) plans.push_back(mission->plan);
    return plans;
});
// The same count as above, chosen by set and not by single mission; the class of the context tells
// the two apart.
const Notifies<MissionSetContext> missionSets(NotifierType::Mission, [](const MissionSetContext& context) {
    return CountMissions([&](const MissionData& mission) { return IsAsked(context.missionSetTypes, mission.setType); });
});

/// Squads that are back.
template <ExpeditionType type>
int32_t CountReturned(const NullContext&) {
    if (!IsOpen(UnlockId::Expedition)) return 0;
    return int32_t(std::ranges::count_if(Team().expeditions, [](const auto& expedition) {
        // The kind of expedition is read from its uid. An endTime of 0 doesn't count as returned,
        // although it lies before any present time, which is why it is excluded separately.
        return ExpeditionSchemaUtil::GetExpeditionType(expedition->uid) == type && expedition->endTime != 0 && expedition->endTime <= Now();
    }));
}
// One function for three badges: only the template argument differs, and each return counts for
// the badge of its own kind.
const Notifies<NullContext> fromMissions(NotifierType::ExpeditionNormalMission, CountReturned<ExpeditionType::NormalMission>);
const Notifies<NullContext> fromGuests(NotifierType::ExpeditionAdventMission, CountReturned<ExpeditionType::AdventMission>);
const Notifies<NullContext> fromManors(NotifierType::ExpeditionManorDefense, CountReturned<ExpeditionType::ManorDefense>);

// ---- the inn's quests ----

template <class IsWaiting>
int32_t CountPacks(const SpecialQuestPackContext& context, const IsWaiting& isWaiting) {
    // A locked inn is turned into a null pointer, so the test below covers both cases.
    const SpecialQuestManager* inn = IsOpen(UnlockId::SpecialQuest) ? SpecialQuestManager::Instance() : nullptr;
    const SpecialQuestBalanceData* rules = BalanceManager::GetSpecialQuestBalanceData();
    if (!inn || !rules) return 0;
    return int32_t(std::ranges::count_if(inn->QuestPacks(), [&](const auto& pack) {
        // The first list that isn't empty decides alone, in the order types, categories, races.
        // With types {4} and categories {2}, the categories are ignored. If all are empty, every
        // pack is asked about.
        const bool isAsked = !context.questPackTypes.empty()        ? context.questPackTypes.Contains(pack->questPackType)
                             : !context.questPackCategories.empty() ? context.questPackCategories.Contains(pack->questPackCategory)
                             : !context.storyQuestRaces.empty()
                                 ? context.storyQuestRaces.Contains(rules->GetStoryRaceType(pack->questPackType))
                                 : true;
        return isAsked && isWaiting(*inn, pack->questPackType);
    }));
}
const Notifies<SpecialQuestPackContext> newQuests(NotifierType::AcceptableSpecialQuestPack, [](const SpecialQuestPackContext& context) {
    const TeamSaveData* seen = Session::Instance().TeamSaveData();
    return CountPacks(context, [seen](const SpecialQuestManager& inn, int32_t type) {
        // A pack is new only if the save has no mark that it was looked at and the inn offers it
        // as new at this time. Without a save none is.
        return seen && !seen->LoadSpecialQuestChecked(type) && inn.IsNewOnOffer(type, Now());
    });
});
const Notifies<SpecialQuestPackContext> doneQuests(NotifierType::CompletableSpecialQuestPack, [](const SpecialQuestPackContext& context) {
    return CountPacks(context, [](const SpecialQuestManager& inn, int32_t type) {
        const Ptr<SpecialQuestPackSchema> own = inn.GetQuestPackSchema(type);
        // Completed quests count only in a pack that was accepted, and all of them must be done. A
        // pack without a record can't be completed.
        return own && own->IsAccepted() && own->IsAllQuestsCompleted(Team());
    });
});

// ---- stages, raids, manors ----

const Notifies<NullContext> shutDoors(NotifierType::SurvivalPvp, [](const NullContext&) {
    const SurvivalPvpData* data = StageRows().survivalPvpData.get();
    if (!data || !IsOpen(FeatureType::SurvivalPvp) || !IsOpen(UnlockId::SurvivalPvp)) return 0;
    const auto& own = Team().survivalPvpEntry;
    // Any of three things lights it: no entry yet, a reward reset older than the present period,
    // or a rank above 0. With a period that began at 1000, a reset at 900 lights it, while one at
    // 1000 with rank 0 doesn't.
    return !own || own->rewardResetTime < PlanSchemaUtil::GetPeriodStart(data->rewardResetPlan, Now()) || own->rewardRank > 0 ? 1 : 0;
}, [] {
    const SurvivalPvpData* data = StageRows().survivalPvpData.get();
    // Both plans are handed over, since the season's reset and that of the rewards can fall at
    // different times.
    return data ? List<Ptr<PlanSchema>>{data->resetPlan, data->rewardResetPlan} : List<Ptr<PlanSchema>>(Empty);
});

/// Cards on which a raid still waits, while the player may join one. Types are those of the cards.
const Notifies<RaidContext> raids(NotifierType::Raid, [](const RaidContext& context) {
    if (!Team().raid || !IsOpen(UnlockId::Raid)) return 0;
    // The count is made on what RaidDeals gives for this moment, not directly on the stored raid,
    // which may date from an earlier day.
    const RaidSchema raid = RaidDeals::Today(*Team().raid, Now());
    // Cards that are still open don't matter when no join is left.
    if (raid.GetRemainedJoinCount() < 1) return 0;
    return int32_t(
        std::ranges::count_if(raid.cards, [&](const auto& card) { return IsAsked(context.raidTypes, card->type) && !card->done; }));
}, [] {
    const ArenaBalanceData* rules = BalanceManager::GetArenaBalanceData();
    return rules ? List<Ptr<PlanSchema>>{rules->raidResetPlan} : List<Ptr<PlanSchema>>(Empty);
});

/// A desk in the office stands empty, and somebody has time.
const Notifies<RaidOfficeSlotContext> desks(NotifierType::RaidOfficeSlot, [](const RaidOfficeSlotContext& context) {
    const ArenaBalanceData* rules = BalanceManager::GetArenaBalanceData();
    const auto& raid = Team().raid;
    if (!rules || !raid || !IsOpen(UnlockId::Raid)) return 0;
    // Worked out once for all desks: it is enough that one hero sits at none of them.
    const bool hasTime =
        std::ranges::any_of(Team().actors, [&](const auto& hero) { return !raid->FindOfficeSlotByActorId(hero->_id.View()); });
    return int32_t(std::ranges::count_if(rules->raidOfficeSlotDatas, [&](const auto& desk) {
        if (!IsAsked(context.slotIds, desk->slotId) || raid->hunterLv < desk->reqHunterLv) return false;
        const Ptr<RaidOfficeSlotSchema> own = raid->FindOfficeSlot(desk->slotId);
        // A desk without a record counts whether or not a hero is free. One with a record counts
        // only if its actorId is empty or NilId and somebody has time.
        return !own || (hasTime && (own->actorId.empty() || own->actorId == NilId));
    }));
});

/// Until the day's first battle for any of them; also for whoever has never been there.
const Notifies<ManorDefenseContext> manors(NotifierType::ManorDefense, [](const ManorDefenseContext& context) {
    const ManorDefenseBalanceData* rules = BalanceManager::GetManorDefenseBalanceData();
    if (!rules || !IsOpen(FeatureType::ManorDefense) || !IsOpen(UnlockId::ManorDefense)) return 0;
    // Anything below the maximum means that a battle was already fought. With maxBattleCnt 3, the
    // badge shows at 3 left and is dark at 2.
    if (Team().GetManorDefense()->GetRemainedBattleCount(Now()) < rules->maxBattleCnt) return 0;
    return int32_t(std::ranges::count_if(rules->manors, [&](const auto& manor) {
        // Each manor counts that is asked about and open at this time, so the number is one of
        // manors, not of battles left.
        return IsAsked(context.manorTypes, manor->type) && ManorDataUtil::IsOpen(*manor, Now());
    }));
});

// ---- house wars ----

/// Closed to whoever has no house.
GuildWarHours War() {
    const bool isInvited = IsOpen(FeatureType::GuildWar) && IsOpen(UnlockId::Guild) && GuildApi::IsFormalGuildSchema(Team().guild.get());
    // Whoever fails one of the gates gets default hours. Both badges below therefore ask IsOpen()
    // before they use the day.
    return isInvited ? GuildWarHours::At(Now()) : GuildWarHours();
}
List<Ptr<PlanSchema>> WarDays() {
    const GuildWarBalanceData* rules = BalanceManager::GetGuildWarBalanceData();
    // Used by both badges of the war. Without rules or a plan the list is empty and doesn't carry
    // a null entry.
    return rules && rules->resetPlan ? List<Ptr<PlanSchema>>{rules->resetPlan} : List<Ptr<PlanSchema>>(Empty);
}
/// On the first day there's nobody to attack yet.
const Notifies<NullContext> offense(NotifierType::GuildWarOffense, [](const NullContext&) {
    const GuildWarHours hours = War();
    const TeamSaveData* save = Session::Instance().TeamSaveData();
    // Open hours alone aren't enough: the save has the last word on whether the hint is still to
    // be shown, and without a save there is none.
    return int32_t(hours.IsOpen() && hours.day > 1 && save && save->ShouldShowGuildWarOffenseNotifier());
}, WarDays);
const Notifies<NullContext> fortress(NotifierType::GuildWarFortress, [](const NullContext&) {
    const GuildWarHours hours = War();
    const TeamSaveData* save = Session::Instance().TeamSaveData();
    // The mirror image of the attack: the first day is allowed here, and the last one is left out.
    return int32_t(hours.IsOpen() && !hours.IsLastDay() && save && save->ShouldShowGuildWarFortressNotifier());
}, WarDays);

// ---- games ----

const Notifies<MiniGameContext> games(NotifierType::MiniGame, [](const MiniGameContext& context) {
    const MiniGameBalanceData* rules = BalanceManager::GetMiniGameBalanceData();
    if (!rules) return 0;
    for (const MiniGameType type : MiniGameBalanceData::GetAllMiniGameTypes()) {
        const MiniGameData* game = rules->GetMiniGameData(type);
        // With isOnlyCurMiniGame set, the list of types isn't looked at; only the current game of
        // the balance data counts.
        const bool isAsked = context.isOnlyCurMiniGame ? type == rules->curMiniGameType : IsAsked(context.miniGameTypes, int32_t(type));
        if (!isAsked || !game || !MiniGameDeals::IsOpen(*game, Team(), Now())) continue;
        const Ptr<MiniGameSchema> own = Team().FindMiniGameSchema(int32_t(type));
        // A game that is open and has no record was never played, which is reason enough.
        if (!own) return 1;
        // Has to come before the counters are read, or numbers from an earlier period could hide a
        // game that waits again.
        own->ResetByTime(Now());
        // Either no challenge since the reset or a daily reward for joining that can be taken now.
        // The first such game ends the loop, so the answer is 0 or 1.
        if (own->challengeCnt == 0 || own->CanGetDailyJoinRewards() == MiniGameSchema::CanGetDailyJoinRewardResultType::Ok) return 1;
    }
    return 0;
});

/// No more chalk gathers until somebody plays.
const Notifies<NullContext> chalk(NotifierType::ChessFullFreeCoin, [](const NullContext&) {
    const ChessBalanceData* rules = BalanceManager::GetChessBalanceData();
    const auto& own = Team().chess;
    // The amount isn't stored ready to read; it is worked out for now from the last charge and
    // what had gathered by then. With a maximum of 50, a result of 50 lights the badge and 49
    // doesn't. The null tests come first because the calculation reads from both pointers.
    return rules && own && IsOpen(FeatureType::Chess) && IsOpen(UnlockId::Chess) &&
                   rules->CalcFreeCoinRewardAmount(Now(), own->lastFreeCoinChargeTime, own->chargedFreeCoin, 0).charged >=
                       rules->maxFreeCoinChargeAmount
               ? 1
               : 0;
});

}  // namespace
}  // namespace game
