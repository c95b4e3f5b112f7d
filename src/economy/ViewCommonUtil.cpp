/*
 * Checks whether rewards can be given to the session's team at the current server tick, and hands
 * back those that can't. Reward descriptions and draws are first turned into the most that they
 * can yield, then go through the overload for plain resources. Each overload overwrites
 * `notAppliable` and answers true when nothing is left in it.
 */
#include "economy/ViewCommonUtil.h"

#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/GotchaRecords.h"
#include "data/StageRecords.h"
#include "economy/GameResourceNotAppliablePopupUtil.h"
#include "economy/RewardMaker.h"
#include "team/Session.h"
#include "ui/UIAlert.h"

namespace game {
namespace {

void Append(GameResources& all, const GameResources& more) { all.insert(all.end(), more.begin(), more.end()); }

void AddMost(GameResources& most, const GotchaUnitTableData* table) {
    if (!table) return;
    for (const auto& pack : table->groupPacks) {
        if (!pack) continue;
        // The most is worked out group by group and appended, so the result may name the same
        // resource several times.
        for (const auto& group : pack->groups)
            if (group) Append(most, RewardMaker::MakeMaxGameResourcesFromRewardGenDatas(group->units));
    }
}

/// `isBonus`: a bonus gives no further bonus, so that two draws may name each other.
GameResources MostOf(const GotchaData& gotcha, bool isBonus) {
    GameResources most = Empty;
    AddMost(most, gotcha.table.get());
    // The guarantee table can yield something only when there are guarantee chances.
    if (!gotcha.guaranteeChances.empty()) AddMost(most, gotcha.guaranteeTable.get());
    const GotchaBalanceData* data = isBonus ? nullptr : BalanceManager::GetGotchaBalanceData();
    const SpecialGotchaBonusGroupData* bonuses = data ? data->FindSpecialGotchaBonusGroupByGotchaId(gotcha.gotchaId) : nullptr;
    if (!bonuses) return most;
    // The recursion ends after one step: with `isBonus` true, `data` stays null, no bonuses are
    // found and the call returns its own tables' rewards. Bonus draws that aren't registered are
    // skipped.
    for (const auto& bonus : bonuses->bonusDatas)
        if (const GotchaData* draw = bonus ? data->FindGotchaData(bonus->gotchaId) : nullptr) Append(most, MostOf(*draw, true));
    return most;
}

}  // namespace

bool ViewCommonUtil::CheckBagSpace(const GameResources& rewards, GameResources& notAppliable) {
    notAppliable =
        GameResourceDataUtil::GetNotAppliableGameResources(rewards, Session::Instance().Team(), TimeUtil::GetCurrentServerTick());
    return notAppliable.empty();
}

bool ViewCommonUtil::CheckBagSpace(const Ptr<GameResourceData>& reward, Ptr<GameResourceData>& notAppliable) {
    notAppliable = GameResourceDataUtil::GetNotAppliableGameResource(reward, Session::Instance().Team(), TimeUtil::GetCurrentServerTick());
    return !notAppliable;
}

bool ViewCommonUtil::CheckBagSpace(const List<Ptr<RewardGenData>>& rewardGens, GameResources& notAppliable) {
    return CheckBagSpace(RewardMaker::MakeMaxGameResourcesFromRewardGenDatas(rewardGens), notAppliable);
}

bool ViewCommonUtil::CheckBagSpace(const StageData& stage, GameResources& notAppliable) {
    // The second check needs a list of its own, because CheckBagSpace replaces what its output
    // held; writing to `notAppliable` twice would lose the findings for the ordinary rewards. The
    // answer is therefore taken from the joined list and not from either call.
    GameResources forHighestRank;
    CheckBagSpace(stage.rewardGens, notAppliable);
    CheckBagSpace(stage.rewardGensForPerfectRank, forHighestRank);
    Append(notAppliable, forHighestRank);
    return notAppliable.empty();
}

bool ViewCommonUtil::CheckBagSpace(const GotchaData& gotcha, GameResources& notAppliable) {
    return CheckBagSpace(GetMaxGameResources(gotcha), notAppliable);
}

GameResources ViewCommonUtil::GetMaxGameResources(const GotchaData& gotcha) { return MostOf(gotcha, false); }

// Shows nothing when there is no text for this need.
void ViewCommonUtil::ShowNeedAlert(const GameResourceData& need) {
    if (const String text = GameResourceNotAppliablePopupUtil::LackingText(need); !text.empty()) UIAlert::Show(text);
}

}  // namespace game
