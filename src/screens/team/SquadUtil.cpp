/*
 * Answers questions about squads for the screens that edit them: which squads share their heroes,
 * who may be put into one, which squad a stage sends out, and whether a league squad reaches the
 * power its tier asks for. It keeps no state; the answers come from the player's team, the balance
 * tables and the view's parameters. The squad group is the common ground: both searches for a hero
 * and the list of assignable ones go through it.
 */
#include "screens/team/SquadUtil.h"

#include "account/team/Session.h"
#include "account/team/SquadDescTool.h"
#include "account/team/SquadSchemaUtil.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/PvpRecords.h"
#include "data/StageRecords.h"
#include "engine/text/Format.h"
#include "screens/parts/hero/UIActorFilterPopup.h"
#include "screens/parts/pvp/LeagueDescTools.h"
#include "screens/parts/team/SquadViewParam.h"
#include "ui/UIAlert.h"

namespace game {

// ---- squads beside each other ----

List<int32_t> SquadUtil::GetSquadGroup(int32_t squadIdx, const SquadViewParam& param) {
    // The grand league's three squads come back whichever of them was asked about, and `param` has
    // no say in it.
    if (SquadSchemaUtil::GetSquadType(squadIdx) == SquadType::FlagPvpGrand)
        return {SquadSchema::FlagPvpGrandSquad1Idx, SquadSchema::FlagPvpGrandSquad2Idx, SquadSchema::FlagPvpGrandSquad3Idx};
    // Missions and manor defence get their group from `param`. The list is returned as it stands,
    // so `squadIdx` must already be in it: {7, 8} asked for 7 stays {7, 8}. With an empty list the
    // squad stands alone.
    const bool isOneOfMany = SquadSchemaUtil::IsMissionMultiSquad(squadIdx) || SquadSchemaUtil::IsManorDefenseSquad(squadIdx);
    return isOneOfMany && !param.multiSquadIdxs.empty() ? param.multiSquadIdxs : List<int32_t>{squadIdx};
}

bool SquadUtil::ExistsActorInSquads(const SquadViewParam& param, int32_t squadIdx, const String& actorId) {
    // A squad the team doesn't have yet is passed over. The reserve isn't searched here; the next
    // method does that.
    for (const int32_t idx : GetSquadGroup(squadIdx, param))
        if (const auto squad = Team().GetSquad(idx); squad && squad->FindSquadSlotByActorId(actorId)) return true;
    return false;
}
bool SquadUtil::ExistsBreakIntoActorInSquads(const SquadViewParam& param, int32_t squadIdx, const String& actorId) {
    for (const int32_t idx : GetSquadGroup(squadIdx, param))
        if (const auto squad = Team().GetSquad(idx); squad && squad->breakIntoSlots.Contains(actorId)) return true;
    return false;
}

// ---- who may go ----

int32_t SquadUtil::GetRaceContentsFilter(int32_t squadIdx) {
    // The filter goes by the squad's type, not its index. A type without a case of its own ends up
    // with None.
    switch (SquadSchemaUtil::GetSquadType(squadIdx)) {
        case SquadType::Main:
        case SquadType::Repeat:
        case SquadType::ManorDefense:
        case SquadType::Awakening:
            return int32_t(RaceContentsFilter::Adventure);
        case SquadType::FlagPvp:
        case SquadType::FlagPvpGrand:
        case SquadType::Tournament:
        case SquadType::SurvivalPvp:
        case SquadType::GuildWar:
            return int32_t(RaceContentsFilter::FlagPvp);
        case SquadType::Mission:
            return int32_t(RaceContentsFilter::Mission);
        default:
            return int32_t(RaceContentsFilter::None);
    }
}

static bool IsAllowed(const ActorSchema& hero, const SquadViewParam& param) {
    // The race comes first because the tests after it read it: a hero without race data is
    // refused. A filter of 0 or an empty list lets everybody through. Damage types are compared as
    // bits, so a filter of 3 admits a hero with 1 or 2 but not one with 4.
    const RaceData* race = hero.CachedRaceData();
    return race && !race->HasTag(int32_t(RaceTag::Dummy)) && !SquadUtil::IsBannedRoleType(param.bannedRoleTypes, race->roleType) &&
           !SquadUtil::IsBannedRaceType(param.bannedRaceTypes, hero.race) && !SquadUtil::IsDeadActor(param.deadActorIds, hero._id) &&
           (param.raceTagFilter == 0 || race->HasTag(param.raceTagFilter)) &&
           (param.damageTypeFilter == 0 || (race->damageType & param.damageTypeFilter) != 0) &&
           (param.roleTypesFilter.empty() || param.roleTypesFilter.Contains(race->roleType));
}

List<Ptr<ActorSchema>> SquadUtil::GetAssignableActors(int32_t squadIdx, const SquadViewParam& param, GetAssignableActorsMode mode) {
    // In the mode All this stays empty, so heroes who stand in another squad or had their turn are
    // still listed.
    List<String> taken = Empty;
    if (mode == GetAssignableActorsMode::AutoSquadAssign) {
        taken = param.usedActorIds;
        for (const int32_t idx : GetSquadGroup(squadIdx, param)) {
            const auto squad = Team().GetSquad(idx);
            if (!squad) continue;
            taken.insert(taken.end(), squad->breakIntoSlots.begin(), squad->breakIntoSlots.end());
            // The squad's own heroes stay available, so that filling it may keep them; those of
            // the squads beside it don't. The reserves were added above for the whole group, this
            // squad's included. Filling squad 1 of {1, 2} thus leaves out both reserves and
            // whoever stands in 2.
            for (const auto& slot : squad->slots)
                if (slot && idx != squadIdx) taken.push_back(slot->actorId);
        }
    }
    ActorFilterContext filter;
    // Wanted race types go into this filter because IsAllowed doesn't look at them; it checks the
    // banned ones.
    filter.raceContentsFilter = GetRaceContentsFilter(squadIdx);
    if (!param.raceTypesFilter.empty()) filter.raceTypesFilter = param.raceTypesFilter;
    List<Ptr<ActorSchema>> heroes = Empty;
    for (const Ptr<ActorSchema>& hero : UIActorFilterPopup::Filter(filter)(Team().actors))
        if (IsAllowed(*hero, param) && !taken.Contains(hero->_id)) heroes.push_back(hero);
    return heroes;
}

// ---- stages ----

bool SquadUtil::ShouldUseStageDependentMainSquadIdx(const SquadConstraint& constraint) {
    // One of these conditions is enough, but without `useConstraint` none of them counts.
    return constraint.useConstraint && (constraint.maxActorNum == -1 || constraint.raceTagFilter != 0 || constraint.damageTypeFilter != 0 ||
                                        !constraint.roleTypesFilter.empty() || !constraint.raceTypesFilter.empty());
}

int32_t SquadUtil::GetSquadIdxByStageData(const StageData& stageData) {
    const SquadConstraint* constraint = stageData.squadConstraint.get();
    // A constraint that is switched off is treated like a missing one, whatever its other fields
    // say.
    if (!constraint || !constraint->useConstraint)
        return StageBalanceData::IsRepeatStage(stageData.stageId) ? SquadSchema::RepeatSquadIdx : SquadSchema::MainSquadIdx;
    // The order decides here: a stage with heroes of its own gets the predefined squad even if it
    // also names a custom one.
    if (!constraint->predefinedActorDatas.empty()) return SquadSchema::PredefinedSquadIdx;
    if (SquadSchemaUtil::IsCustomMainSquad(constraint->customMainSquadIdx)) return constraint->customMainSquadIdx;
    // An index that is set but is no custom main squad falls through to here as well. Adding the
    // stage's id keeps these squads apart: stage 12 gets the index Begin + 12.
    if (constraint->customMainSquadIdx != -1 || ShouldUseStageDependentMainSquadIdx(*constraint))
        return SquadSchema::StageDependentMainSquadIdx_Begin + stageData.stageId;
    return constraint->maxActorNum;
}

// ---- the league's defence ----

static int32_t CurrentTier(const FlagPvpData& data) {
    // -1 stands for no tier: either there is no entry, or the tier was given before the latest
    // reset began. With a reset at 1000, a tier assigned at 900 is void and one assigned at 1000
    // counts.
    const auto entry = Team().FindFlagPvpEntry(1);
    if (!entry) return -1;
    const int64_t begin = PlanSchemaUtil::GetLastTimeRangeOfPlan(data.resetTierPlan.get(), Now()).start;
    return entry->tierAssignedTime < begin ? -1 : entry->tier;
}

String SquadUtil::WhyTooWeakInFlagPvpNormal(const List<int32_t>& squadIdxs, const String& format, int32_t overrideTier) {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    const FlagPvpData* data = stages->FindFlagPvpData(1);
    // The first index speaks for the whole list, so squads of different types shouldn't be mixed
    // in it. Null here means that there is nothing to complain about, not that the power was
    // checked.
    if (squadIdxs.empty() || SquadSchemaUtil::GetSquadType(squadIdxs[0]) != SquadType::FlagPvp || !data) return {};
    const int32_t tier = overrideTier != -1 ? overrideTier : CurrentTier(*data);
    if (tier == -1) return {};
    // The criteria are asked for with one less than the tier: for tier 3 that is 2, while the
    // message below names tier 3.
    const int32_t asked = stages->GetFlagPvpTierBpCriteria(1, tier - 1);
    for (const int32_t idx : squadIdxs) {
        const auto squad = Team().GetSquad(idx);
        // Empty squads are passed over, and power equal to what is asked suffices. If 5000 is
        // asked, squads with 5000 and 4800 give a message about the second. The search ends at the
        // first weak one, so one message names one squad.
        if (squad && !SquadSchemaUtil::IsEmptySquad(*squad) && Team().CalcSquadBattlePower(idx) < asked)
            return Format(format, SquadDescTool::BuildSquadSubName(idx), FlagPvpDescTool::BuildTierName(tier), asked);
    }
    return {};
}

bool SquadUtil::CheckIfBattlePowerIsEnoughInFlagPvpNormalAndShowNoticeMsg(const List<int32_t>& squadIdxs, const String& format,
                                                                          int32_t overrideTier) {
    // True means that a squad was too weak and the notice went up. False also covers whatever
    // wasn't checked at all, such as squads of another type or a player without a tier.
    const String words = WhyTooWeakInFlagPvpNormal(squadIdxs, format, overrideTier);
    if (!words.IsNull()) UIAlert::Show(words);
    return !words.IsNull();
}

}  // namespace game
