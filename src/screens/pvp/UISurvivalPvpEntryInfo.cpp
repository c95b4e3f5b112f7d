/*
 * Fills the labels and switchers of a layout that shows one survival pvp entry. OnRefresh hands
 * the team to the nested teamInfo and then answers the layout through two callbacks: ValueOf gives
 * what a label prints, Holds decides a condition. Both, like RewardOf, dereference Source()
 * without a test, so they rely on OnRefresh having returned early when there is none. The team's
 * name and the previous place come from the optional param.
 */
#include "screens/pvp/UISurvivalPvpEntryInfo.h"

#include "account/modes/SurvivalPvpDeals.h"
#include "account/modes/SurvivalPvpEntrySchemaUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/RewardRecords.h"
#include "engine/object/MayLack.h"
#include "engine/text/TextLayout.h"
#include "screens/parts/team/UITeamInfo.h"
#include "screens/rank/RankEntry.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(UISurvivalPvpEntryInfo, teamInfo, labelFormatters, switchers)
MAY_LACK(UISurvivalPvpEntryInfo, teamInfo)
MEMBERS(UISurvivalPvpEntryListElem)
MEMBERS(UISurvivalPvpEntryList)

/// What its last reckoned place is worth.
String UISurvivalPvpEntryInfo::RewardOf(GameResourceType type) const {
    const SurvivalPvpEntrySchema& entry = *Source();
    // Taken is a mark kept in rewardRank itself, so it is told apart before the number is used as
    // a place.
    if (entry.rewardRank == SurvivalPvpDeals::Taken) return Localizer::LT("code.uiflagpvpentryinfo.2");
    // Both numbers must be above 0 before rows are asked for. If place 3 of 50 brings 1200 Honor,
    // Honor reads "1,200"; a type that the rows don't hold falls through to the last text.
    if (entry.rewardRank > 0 && entry.rewardTotalRank > 0)
        for (const auto& reward : StageRows().MakeSurvivalPvpRewards(0, entry.rewardRank, entry.rewardTotalRank))
            if (reward && reward->type == int32_t(type)) return Format("{0:N0}", reward->point);
    return Localizer::LT("code.uiflagpvpentryinfo.3");
}

FormatValue UISurvivalPvpEntryInfo::ValueOf(LabelFormatterValueType value) const {
    using Value = LabelFormatterValueType;
    const SurvivalPvpEntrySchema& entry = *Source();
    const auto* param = EntryParam();
    switch (value) {
        case Value::Name:
            // Escaped, so that a name with markup characters is printed and not interpreted.
            return param && param->teamSchema ? EscapeMarkup(param->teamSchema->name.View()) : std::string();
        case Value::Rank:
            return entry.rank;
        case Value::Score:
            return Format("{0:N0}", entry.score);
        case Value::PrevRank:
            return param ? param->prevRank : 0;
        case Value::BestScore:
            return Format("{0:N0}", entry.bestScore);
        case Value::BestCycle:
            // An entry with bestCycle 0 shows 1 here, while HasNotBestCycle still holds for it.
            return std::max(1, entry.bestCycle);
        case Value::RemainedBattleCnt:
            return std::max(0, SurvivalPvpEntrySchemaUtil::GetRemainedBattleCnt(&entry, Now()));
        case Value::MaxBattleCnt:
            return SurvivalPvpDeals::Rules().maxBattleCnt;
        case Value::HonorReward:
            return RewardOf(GameResourceType::Honor);
        case Value::GloryCoinReward:
            return RewardOf(GameResourceType::GloryCoin);
        case Value::None:
            break;
    }
    return {};
}

bool UISurvivalPvpEntryInfo::Holds(LabelFormatterConditionType condition) const {
    using Condition = LabelFormatterConditionType;
    const SurvivalPvpEntrySchema& entry = *Source();
    // No param and a previous place of 0 mean the same: there was none.
    const bool hasPrevious = EntryParam() && EntryParam()->prevRank > 0;
    switch (condition) {
        case Condition::HasPrevRank:
            return hasPrevious;
        case Condition::HasNotPrevRank:
            return !hasPrevious;
        case Condition::HasBestCycle:
            return entry.bestCycle > 0;
        case Condition::HasNotBestCycle:
            return entry.bestCycle < 1;
        case Condition::HasGotReward:
            return entry.rewardRank == SurvivalPvpDeals::Taken;
        case Condition::HasReward:
            return entry.rewardRank == SurvivalPvpDeals::Taken || (entry.rewardRank > 0 && entry.rewardTotalRank > 0);
        default:
            return HoldsForEntry(condition, entry.rank, entry.teamId == Team()._id);
    }
}

void UISurvivalPvpEntryInfo::OnRefresh() {
    if (!Source()) return;
    // The layout may lack teamInfo. Without a param it is given null rather than left with the
    // team of an earlier refresh.
    if (teamInfo) teamInfo->SetSource(EntryParam() ? EntryParam()->teamSchema : nullptr);
    AnswerLayout([this](LabelFormatterValueType value) { return ValueOf(value); },
                 [this](LabelFormatterConditionType condition) { return Holds(condition); });
}

}  // namespace game
