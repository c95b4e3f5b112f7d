/*
 * Shows one entry of the flag league. OnRefresh hands pictures, team and squads to the child
 * widgets, then gives the layout two callbacks, by which its labels ask for values and its
 * switchers for conditions. The entry itself comes from Source(), the team and what belongs to one
 * battle from EntryParam(), which may be null. OnRefresh leaves when there is no source; the
 * getters read it untested, so they may be called only while one is set. The list element adds the
 * clicks that start a battle or show the rival.
 */
#include "screens/pvp/UIFlagPvpEntryInfo.h"

#include "account/economy/GameResourceDataUtil.h"
#include "account/modes/FlagPvpDeals.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/StageRecords.h"
#include "engine/object/MayLack.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/pvp/LeagueDescTools.h"
#include "screens/parts/team/UISquadInfo.h"
#include "screens/parts/team/UITeamInfo.h"
#include "screens/pvp/FlagPvpView.h"
#include "screens/pvp/UIFlagPvpOppEntryInfoPopup.h"
#include "screens/rank/RankEntry.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIFlagPvpEntryInfo, stateMyEntry, stateNotMyEntry, texPromotionIcon, texPromotionSmallIcon, teamInfo, squadInfoAtk, squadInfoDef,
        labelFormatters, switchers)
MAY_LACK(UIFlagPvpEntryInfo)
MEMBERS(UIFlagPvpEntryListElem)
METHODS(UIFlagPvpEntryListElem, OnStartBattle, ShowRival)
MEMBERS(UIFlagPvpEntryList)

static float Share(int32_t won, int32_t lost) { return won + lost > 0 ? float(won) / float(won + lost) : 0; }
// Serves costs and rewards as well as battle power; 12345 becomes 12,345.
static String Power(int32_t power) { return Format("{0:N0}", power); }

bool UIFlagPvpEntryInfo::IsMine() const { return Source()->teamId == Team()._id; }
// Kept apart for each league type. Zero stands for no known rank, and HasLastRank and
// HasNotLastRank are built on that.
int32_t UIFlagPvpEntryInfo::LastRank() const {
    const TeamSaveData* save = Session::Instance().TeamSaveData();
    return save ? save->LoadLastFlagPvpRank(Source()->type) : 0;
}
int32_t UIFlagPvpEntryInfo::AtkSquadIdx() const {
    const auto* param = EntryParam();
    // -1 without a team. An index given by the param wins, and 0 is a valid one; otherwise it is
    // the attack squad the entry has set at present.
    return !param || !param->teamSchema ? -1 : param->specificAtkSquadIdx >= 0 ? param->specificAtkSquadIdx : Source()->curAtkSquadIdx;
}
int32_t UIFlagPvpEntryInfo::DefSquadIdx() const {
    const auto* param = EntryParam();
    if (!param || !param->teamSchema) return -1;
    // Unlike the attack squad, the fallback is a fixed index and not a field of the entry.
    return param->specificDefSquadIdx >= 0 ? param->specificDefSquadIdx : SquadSchema::FlagPvpDefXSquadIdx;
}

static int32_t GrandPower(const Ptr<TeamSchema>& team) {
    int32_t power = 0;
    // Walks from the first grand squad to the third, so their indices must stay consecutive. The
    // team is tested in the loop's condition, and a null one gives 0.
    for (int32_t idx = SquadSchema::FlagPvpGrandSquad1Idx; team && idx <= SquadSchema::FlagPvpGrandSquad3Idx; ++idx)
        power += team->CalcSquadBattlePower(idx);
    return power;
}
int32_t UIFlagPvpEntryInfo::DefencePowerOf(const Ptr<TeamSchema>& team, int32_t type) {
    // The grand league adds up its three squads; any other type counts the main actors of the one
    // defence squad.
    if (type == int32_t(FlagPvpType::Grand)) return GrandPower(team);
    return team ? team->CalcSquadBattlePowerOnlyMainActors(SquadSchema::FlagPvpDefXSquadIdx) : 0;
}

/// What its last reckoned place is worth.
String UIFlagPvpEntryInfo::RewardOf(GameResourceType type) const {
    const FlagPvpEntrySchema& entry = *Source();
    // The tier field also carries two marks, for a reward that waits and one already taken. They
    // are tested before the numbers, so they get their own words whatever their values are.
    if (entry.rewardTier == FlagPvpDeals::Waits) return Localizer::LT("code.uiflagpvpentryinfo.1");
    if (entry.rewardTier == FlagPvpDeals::Taken) return Localizer::LT("code.uiflagpvpentryinfo.2");
    // Any missing part means there is no place to reckon from, and the same words are used as when
    // the reward holds nothing of this type.
    if (entry.rewardTier <= 0 || entry.rewardRank <= 0 || entry.rewardTotalRank <= 0 || entry.rewardAssignedBp <= 0)
        return Localizer::LT("code.uiflagpvpentryinfo.3");
    // Reckoned from the stored reward fields and not from the present tier and rank, which may
    // have moved on since.
    const GameResources rewards =
        StageRows().MakeFlagPvpRewards(0, entry.type, entry.rewardTier, entry.rewardRank, entry.rewardTotalRank, entry.rewardAssignedBp);
    // The first reward of the asked type is the answer; empty slots are passed over.
    for (const auto& reward : rewards)
        if (reward && reward->type == int32_t(type)) return Power(reward->point);
    return Localizer::LT("code.uiflagpvpentryinfo.3");
}

FormatValue UIFlagPvpEntryInfo::LabelFormatterValueProvider(LabelFormatterValueType value) const {
    using Value = LabelFormatterValueType;
    const FlagPvpEntrySchema& entry = *Source();
    const auto* param = EntryParam();
    const Ptr<TeamSchema> team = param ? param->teamSchema : nullptr;
    const FlagPvpData* data = FlagPvpDeals::DataOf(entry.type);
    switch (value) {
        case Value::Name:
            // The name is escaped because the label reads markup, and signs in a name must not
            // change the layout.
            return team ? EscapeMarkup(team->name.View()) : std::string();
        case Value::Rank:
            return entry.rank;
        case Value::AtkSucRate:
            // 3 won and 1 lost give 0.75; with no battles the share is 0, which avoids a division
            // by zero.
            return Share(entry.atkWin, entry.atkLose);
        case Value::DefSucRate:
            return Share(entry.defWin, entry.defLose);
        case Value::VariationRank:
            // Only the distance: from 10 to 7 and from 7 to 10 are both 3, and the direction comes
            // from the rank conditions. With no last rank known this is the present rank itself.
            return std::abs(LastRank() - entry.rank);
        case Value::AtkTotalNum:
            return entry.atkWin + entry.atkLose;
        case Value::AtkWinNum:
            return entry.atkWin;
        case Value::AtkLoseNum:
            return entry.atkLose;
        case Value::DefTotalNum:
            return entry.defWin + entry.defLose;
        case Value::DefWinNum:
            return entry.defWin;
        case Value::DefLoseNum:
            return entry.defLose;
        case Value::OpponentRefreshCost:
            return data && data->resetOpponentCost ? Power(data->resetOpponentCost->point) : String(Empty);
        case Value::HonorReward:
            return RewardOf(GameResourceType::Honor);
        case Value::GloryCoinReward:
            return RewardOf(GameResourceType::GloryCoin);
        case Value::AtkBattlePower:
            return Power(team ? team->CalcSquadBattlePowerOnlyMainActors(AtkSquadIdx()) : 0);
        case Value::DefBattlePower:
            // Without a squad named by the param the general defence power is shown, which covers
            // the grand league too. With one, only that squad counts.
            if (!param || param->specificDefSquadIdx < 0) return Power(DefencePowerOf(team, entry.type));
            return Power(team ? team->CalcSquadBattlePowerOnlyMainActors(DefSquadIdx()) : 0);
        case Value::FlagPvpGrandBattlePower:
            return Power(GrandPower(team));
        case Value::Tier:
            return FlagPvpDescTool::BuildTierName(entry.tier);
        case Value::Promotion:
            return FlagPvpDescTool::BuildPromotionName({entry.type, entry.tier, entry.tierAssignedBp, entry.rank, entry.lp});
        case Value::Lp:
            return entry.lp;
        case Value::LpGainInRound:
            return param ? param->lpGain : 0;
        case Value::RemainedRetryCnt:
            // With a limit of 3 and 1 retry used, 2 remain. If the param or the league's data is
            // missing, it is 0.
            return param && data ? data->maxRetryCnt - param->retryCnt : 0;
        case Value::MaxRetryCnt:
            return data ? data->maxRetryCnt : 0;
        case Value::None:
            break;
    }
    // Reached by None and by any value the switch doesn't know; the label gets an empty value.
    return {};
}

bool UIFlagPvpEntryInfo::LabelFormatterConditionChecker(LabelFormatterConditionType condition) const {
    using Condition = LabelFormatterConditionType;
    const FlagPvpEntrySchema& entry = *Source();
    switch (condition) {
        case Condition::HasAttacked:
            return entry.atkWin + entry.atkLose > 0;
        case Condition::HasNotAttacked:
            return entry.atkWin + entry.atkLose < 1;
        case Condition::HasDefended:
            return entry.defWin + entry.defLose > 0;
        case Condition::HasNotDefended:
            return entry.defWin + entry.defLose < 1;
        case Condition::IsRankUpByLastRank:
            // A smaller rank is the better one, so going from 10 to 7 is a rise.
            return entry.rank < LastRank();
        case Condition::IsRankDownByLastRank:
            return LastRank() < entry.rank;
        case Condition::IsRankKeepByLastRank:
            return LastRank() == entry.rank;
        case Condition::HasLastRank:
            return LastRank() > 0;
        case Condition::HasNotLastRank:
            return LastRank() < 1;
        case Condition::IsFlagPvpNormal:
            return entry.type == int32_t(FlagPvpType::Normal);
        case Condition::IsFlagPvpGrand:
            return entry.type == int32_t(FlagPvpType::Grand);
        case Condition::IsTournament:
            return EntryParam() && EntryParam()->isTournament;
        case Condition::HasGotReward:
            return entry.rewardRank == FlagPvpDeals::Taken;
        case Condition::HasReward:
            // Holds for rewards that wait or are already taken too, and otherwise asks for the
            // same four numbers RewardOf needs before it reckons anything.
            return entry.rewardTier == FlagPvpDeals::Waits || entry.rewardTier == FlagPvpDeals::Taken ||
                   (entry.rewardTier >= 1 && entry.rewardRank >= 1 && entry.rewardTotalRank >= 1 && entry.rewardAssignedBp > 0);
        default:
            // Conditions not special to this league go to the shared check, which needs only the
            // rank and whether the entry is the player's own.
            return HoldsForEntry(condition, entry.rank, IsMine());
    }
}

void UIFlagPvpEntryInfo::OnRefresh() {
    if (!Source()) return;
    const FlagPvpEntrySchema& entry = *Source();
    const auto* param = EntryParam();
    const Ptr<TeamSchema> team = param ? param->teamSchema : nullptr;
    // Both states are set on every refresh, since the same widget may be given another entry.
    Show(stateMyEntry, IsMine());
    Show(stateNotMyEntry, !IsMine());
    const FlagPvpStanding standing{entry.type, entry.tier, entry.tierAssignedBp, entry.rank, entry.lp};
    if (texPromotionIcon) texPromotionIcon->SetPicture(FlagPvpDescTool::GetPromotionIcon(standing));
    if (texPromotionSmallIcon) texPromotionSmallIcon->SetPicture(FlagPvpDescTool::GetPromotionSmallIcon(standing));
    if (teamInfo) teamInfo->SetSource(team);
    // Builds a new source and param for each squad. Without a team the index is -1 and the squad
    // stays null, so the child is still refreshed and doesn't keep the squad of the entry before.
    const auto show = [&team](const Ref<UISquadInfo>& info, int32_t idx) {
        if (!info) return;
        const auto source = std::make_shared<UISquadInfoSource>();
        source->squadIdx = idx;
        source->squadSchema = team ? team->GetSquad(idx) : nullptr;
        const auto whose = std::make_shared<UISquadInfoParam>();
        whose->teamSchema = team;
        info->SetSource(source, whose);
    };
    show(squadInfoAtk, AtkSquadIdx());
    show(squadInfoDef, DefSquadIdx());
    // The callbacks read Source() and EntryParam() when asked, so the labels and switchers follow
    // whatever is set at that moment.
    AnswerLayout([this](LabelFormatterValueType value) { return LabelFormatterValueProvider(value); },
                 [this](LabelFormatterConditionType condition) { return LabelFormatterConditionChecker(condition); });
}

void UIFlagPvpEntryListElem::OnStartBattle() {
    // A battle can be started only from the league's own view; where the list is shown by another,
    // the click does nothing.
    auto* view = dynamic_cast<FlagPvpView*>(ViewLoader::Instance().CurrentView());
    if (view && EntryParam()) view->StartBattle(Source(), EntryParam()->teamSchema);
}

void UIFlagPvpEntryListElem::ShowRival() {
    const Ptr<TeamSchema> team = EntryParam() ? EntryParam()->teamSchema : nullptr;
    // A rival's team that came with its squads can be shown as it is. The player's own team, or
    // one without squads, goes by way of the ranking with the entry alone, and without a team
    // nothing opens.
    const bool isComplete = team && !IsMine() && !team->squads.empty();
    if (isComplete) UIFlagPvpOppEntryInfoPopup::Show(*Source(), team);
    else if (team) UIFlagPvpOppEntryInfoPopup::ShowFromRanking(Source());
}

}  // namespace game
