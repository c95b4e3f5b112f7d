/*
 * Leads from a chosen rival to a running league battle. StartBattle and StartSeries fill a shared
 * FlagPvpBattle, Start completes it with copies of the player's squads and asks the server for a
 * seed, and Begin opens the battle view once the answer has come. The seed is kept in the player's
 * entry; one other than 0 found there later is settled as a defeat by
 * CheckUnfinishedFlagPvpBattle, which is also hooked into the entering of the main views. Replay
 * goes straight to Begin with the old seed and asks the server nothing. The rest weighs heroes by
 * battle power.
 */
#include "screens/pvp/FlagPvpViewUtil.h"

#include <algorithm>

#include "account/hero/ActorSchemaUtil.h"
#include "account/modes/FlagPvpDeals.h"
#include "account/team/Session.h"
#include "account/team/SquadSchemaUtil.h"
#include "account/team/TeamCache.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/BattleStatRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/MissionRecords.h"
#include "data/RecordLists.h"
#include "data/StageRecords.h"
#include "engine/record/Copy.h"
#include "screens/parts/pvp/LeagueDescTools.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "screens/team/SquadUtil.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/FlagPvpRequests.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

/// As it stands now: a replay needs it, whatever the player changes meanwhile.
List<Ptr<SquadSchema>> CopiesOf(const TeamSchema& team, const List<int32_t>& squads) {
    List<Ptr<SquadSchema>> copies = Empty;
    // A squad the team doesn't have is left out, so the result can be shorter than the list of
    // indices.
    for (const int32_t idx : squads)
        if (const Ptr<SquadSchema> squad = team.GetSquad(idx)) copies.push_back(Clone(*squad));
    return copies;
}

}  // namespace

FlagPvpBattle::Side FlagPvpViewUtil::RivalOf(FlagPvpType type, const Ptr<TeamSchema>& team, const Ptr<FlagPvpEntrySchema>& entry) {
    // In the normal league a rival is met in one defence squad, otherwise in the squads he himself
    // would attack with. The team is dereferenced either way, so it must not be null.
    if (type == FlagPvpType::Normal) return {team, entry, CopiesOf(*team, {SquadSchema::FlagPvpDefXSquadIdx})};
    return {team, entry, CopiesOf(*team, FlagPvpDeals::AttackSquadsOf(*team, int32_t(type)))};
}

void FlagPvpViewUtil::StartBattle(FlagPvpType type, int32_t atkSquadIdx, FlagPvpBattle::Side rival) {
    const auto battle = std::make_shared<FlagPvpBattle>();
    battle->type = type;
    battle->blue = std::move(rival);
    Start(battle, atkSquadIdx);
}
void FlagPvpViewUtil::StartSeries(FlagPvpType type, int32_t atkSquadIdx, const std::vector<FlagPvpBattle::Side>& rivals) {
    const auto battle = std::make_shared<FlagPvpBattle>();
    battle->type = type;
    // There has to be at least one rival, as front() of an empty vector is undefined. Of three,
    // the first becomes blue and the other two wait in their given order.
    battle->blue = rivals.front();
    battle->isInSeries = true;
    battle->waiting.assign(rivals.begin() + 1, rivals.end());
    Start(battle, atkSquadIdx);
}

// Expects type and blue to be filled in and adds red itself. Without an entry of the player's own,
// or without the rival's team or entry, it ends silently and no request goes out.
void FlagPvpViewUtil::Start(const Ptr<FlagPvpBattle>& battle, int32_t atkSquadIdx) {
    const FlagPvpType type = battle->type;
    const Ptr<FlagPvpEntrySchema> entry = Team().FindFlagPvpEntry(int32_t(type));
    const bool isNormal = type == FlagPvpType::Normal;
    if (!entry || !battle->blue.team || !battle->blue.entry) return;
    constexpr int32_t CurrentTier = -1;
    // A true result calls the start off here, whatever the function's name suggests. The leagues
    // other than the normal one skip this check.
    if (isNormal && SquadUtil::CheckIfBattlePowerIsEnoughInFlagPvpNormalAndShowNoticeMsg(
                        {SquadSchema::FlagPvpDef1SquadIdx, SquadSchema::FlagPvpDef2SquadIdx, SquadSchema::FlagPvpDef3SquadIdx},
                        Localizer::LT("code.flagpvpmatchingviewcontextnormal.3"), CurrentTier))
        return;
    // In the normal league the chosen squad alone fights. Elsewhere atkSquadIdx doesn't pick the
    // squads, though it is still sent to the server.
    battle->red = {Session::Instance().TeamPtr(), entry,
                   CopiesOf(Team(), isNormal ? List<int32_t>{atkSquadIdx} : FlagPvpDeals::AttackSquadsOf(Team(), int32_t(type)))};
    // Has to be settled before the request is filled, because both lists of recorded actors below
    // depend on it.
    battle->usesReserves = entry->opponentsBreakInto.Contains(battle->blue.team->_id);

    GameRequest::StartFlagPvpBattle::RequestData data;
    data.type = int32_t(type);
    data.atkSquadIdx = atkSquadIdx;
    data.opponentId = battle->blue.team->_id;
    data.opponentRank = battle->blue.entry->rank;
    data.recordActors = FlagPvpDeals::Recorded(Team(), battle->red.squads, battle->usesReserves);
    data.oppRecordActors = FlagPvpDeals::Recorded(*battle->blue.team, battle->blue.squads, battle->usesReserves);
    data.logData = std::make_shared<GameRequest::StartFlagPvpBattle::LogData>();
    // Sums over all squads of a side: three squads of 1000, 1200 and 900 add 3100. The copies
    // serve for their idx here; the power itself is reckoned by the team.
    for (const auto& squad : battle->red.squads) data.logData->teamPower += Team().CalcSquadBattlePowerOnlyMainActors(squad->idx);
    for (const auto& squad : battle->blue.squads)
        data.logData->oppPower += battle->blue.team->CalcSquadBattlePowerOnlyMainActors(squad->idx);
    // The entry and the caches are touched only once the answer is there. The lambda holds battle
    // and entry by shared pointer, so both outlive this call.
    AskServer<GameRequest::StartFlagPvpBattle>(std::move(data), [battle, entry, atkSquadIdx, isNormal](const auto& answer) {
        TeamCache& cache = *Session::Instance().TeamCache();
        cache.ClearFlagPvpOpponentsCache();
        cache.ClearFlagPvpTopRankingCache();
        // From here on the battle counts as open: CheckUnfinishedFlagPvpBattle looks for a seed
        // other than 0.
        entry->lastBattleSeed = answer.battleSeed;
        if (isNormal) entry->curAtkSquadIdx = atkSquadIdx;
        // Must be set before Begin, which makes the view's parameters out of the battle.
        battle->timestamp = GameClient::Instance().LastTimestamp();
        Begin(battle, answer.battleSeed);
    });
}

void FlagPvpViewUtil::Begin(const Ptr<FlagPvpBattle>& battle, int32_t seed) {
    const Ptr<BattleViewParam> param = FlagPvpBattle::ParamOf(battle);
    param->battleSeed = seed;
    param->doContinuousBattle = battle->isInSeries;
    ViewLoader& views = ViewLoader::Instance();
    const ViewType now = views.CurrentViewType();
    // From the matching view or a report the battle takes that view's place; from anywhere else it
    // is pushed on top.
    if (now != ViewType::FlagPvpMatchingView && now != ViewType::ReportView) return views.Push(ViewType::BattleView, param);
    views.ChangeCurrent(ViewType::BattleView, param, Unasked());
}

void FlagPvpViewUtil::Replay(const BattleViewParam& fought, int32_t prevLp, int32_t newLp) {
    // Parameters of another kind of battle are ignored.
    const auto* was = fought.As<FlagPvpBattle>();
    if (!was) return;
    // A copy, so that the changes below don't reach the battle whose report is still using it. Its
    // squads are those copied at the start, and with the same seed they give the replay its
    // starting conditions.
    const auto battle = std::make_shared<FlagPvpBattle>(*was);
    // Only a league battle is relabelled; any other purpose is kept.
    if (battle->purpose == FlagPvpBattle::Purpose::League) battle->purpose = FlagPvpBattle::Purpose::Replay;
    battle->isInSeries = false;  // who waits can be met afterwards, by hand
    battle->prevLp = prevLp;
    battle->newLp = newLp;
    Begin(battle, fought.battleSeed);
}

// ---- a battle that was left ----

void FlagPvpViewUtil::CheckUnfinishedFlagPvpBattle(Func<void(bool)> callback) {
    // Grand comes second in the loop, so its entry is the one taken when both leagues have an open
    // seed.
    Ptr<FlagPvpEntrySchema> left;
    for (const FlagPvpType type : {FlagPvpType::Normal, FlagPvpType::Grand})
        if (const auto entry = Team().FindFlagPvpEntry(int32_t(type)); entry && entry->lastBattleSeed != 0) left = entry;
    // With nothing open, or offline, the callback runs at once, before this function returns.
    if (!left || !Session::Instance().IsOnlineMode) return callback(false);
    GameRequest::EndFlagPvpBattle::RequestData data;
    data.type = left->type;
    data.battleSeed = left->lastBattleSeed;
    data.logData = std::make_shared<GameRequest::EndFlagPvpBattle::LogData>();
    // EndBattle is evaluated first, as an argument, and ApplyAnswer gets its result together with
    // the answer. The list of squads is Empty and the defeat consists of the server's rank and
    // points alone. When the request fails, the callback still runs, with false, so whoever waits
    // for it isn't left hanging.
    AskServer<GameRequest::EndFlagPvpBattle>(std::move(data), [left, callback](const auto& answer) {
        // Whom it was against only the server still knows. Deeds and the season count it all the same.
        const FlagPvpDeals::Result lost{.rank = answer.rank, .lpDelta = answer.lpDelta};
        ApplyAnswer(answer, FlagPvpDeals::EndBattle(Team(), *left, lost, Empty, GameClient::Instance().LastTimestamp()));
        callback(true);
    }, [callback] { return callback(false), true; });
}
/// Games with others may wait all the same.
static const EnterMainViewsUtil::Resumes unfinished(EnterMainViewsUtil::Unfinished::FlagPvpBattle, [](Func<void(bool)> done) {
    // The alert is the one sign of the defeat: done receives false whether or not a battle was
    // lost.
    FlagPvpViewUtil::CheckUnfinishedFlagPvpBattle([done](bool isLost) {
        if (isLost) UIAlert::Show(Localizer::LT("ui.league.brokeoff"));
        done(false);
    });
});

// ---- whether it is strong enough ----

List<Ptr<ActorSchema>> FlagPvpViewUtil::SortActorSchemasByBattlePower(const List<Ptr<ActorSchema>>& heroes) {
    constexpr int32_t All = 15;
    std::vector<std::pair<int32_t, Ptr<ActorSchema>>> powers;
    // Each power is worked out once here and not again at every comparison of the sort. It is
    // reckoned with the Default equipment, unlike the check below, which takes the Pvp set.
    for (const auto& hero : heroes)
        if (hero) powers.emplace_back(ActorSchemaUtil::CalcBattlePower(*hero, int32_t(EquipPresetIdx::Default), All), hero);
    // The negated power puts the highest first, and equal powers go by the smaller race. Powers
    // 500 (race 3), 500 (race 1) and 700 (race 9) come out as 700, 500 of race 1, 500 of race 3.
    std::ranges::sort(
        powers, [](const auto& a, const auto& b) { return std::pair(-a.first, a.second->race) < std::pair(-b.first, b.second->race); });
    List<Ptr<ActorSchema>> sorted = Empty;
    for (const auto& [power, hero] : powers) sorted.push_back(hero);
    return sorted;
}

// True means too weak, and the notice has been shown. No entry or no current tier gives false, as
// there is nothing to measure against.
bool FlagPvpViewUtil::CheckHasRequiredBattlePowerAndShowNoticeMsg(FlagPvpType type) {
    const Ptr<FlagPvpEntrySchema> entry = Team().FindFlagPvpEntry(int32_t(type));
    if (!entry || !FlagPvpDeals::HasTier(*entry, Now())) return false;
    const List<int32_t> squads =
        type == FlagPvpType::Grand ? FlagPvpDeals::AttackSquadsOf(Team(), int32_t(type)) : List<int32_t>{SquadSchema::FlagPvpDef1SquadIdx};
    // Places are counted from the squads' sizes, not from who stands in them: the check asks what
    // the team could field at best.
    size_t places = 0;
    for (const int32_t idx : squads) places += size_t(SquadSchemaUtil::GetMaxActorNumInSquad(idx, nullptr));
    std::vector<int32_t> powers;
    for (const auto& hero : Team().actors) powers.push_back(ActorSchemaUtil::CalcBattlePower(*hero, int32_t(EquipPresetIdx::Pvp), 15));
    std::ranges::sort(powers, std::greater());
    int32_t power = 0;
    // A team smaller than its places counts whole: with 15 places and 12 heroes, 12 powers are
    // added.
    for (size_t i = 0; i < std::min(places, powers.size()); ++i) power += powers[i];
    // The table is asked with one less than the tier, so tier 3 looks up 2. Power equal to what is
    // asked is enough.
    const int32_t asked = StageRows().GetFlagPvpTierBpCriteria(int32_t(type), entry->tier - 1);
    if (power >= asked) return false;
    UIAlert::Refuse("code.squadutil.1", FlagPvpDescTool::BuildTierName(entry->tier), asked);
    return true;
}

}  // namespace game
