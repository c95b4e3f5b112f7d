/*
 * Fills the panel that tells what a raid or world boss may leave behind. A source finds its boss
 * by the game type and hands over the reward rows; OnRefresh copies them, picks out the gear and
 * sorts the rest. From the gear come a range of how many pieces to expect and the heroes who can
 * wear them. Gear has a strip of its own where the layout has one, otherwise it follows the other
 * rewards.
 */
#include "screens/raid/UIArenaRewardInfo.h"

#include <algorithm>
#include <map>

#include "account/economy/RewardGenDataUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/modes/ArenaRewardSorter.h"
#include "account/modes/WorldBossRules.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/ItemTypeUtil.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "engine/base/Sort.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/record/Copy.h"
#include "screens/raid/ArenaUtil.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

MEMBERS(UIArenaRewardInfo, switcherByHasEquipReward, labelEquipNumRange, labelHeroOps, listEquipmentRewards, listRewards)
MAY_LACK(UIArenaRewardInfo, switcherByHasEquipReward, labelEquipNumRange, listEquipmentRewards)

namespace {

bool IsGear(const RewardGenData& reward) {
    return reward.type == int32_t(GameResourceType::Item) && reward.item && ItemTypeUtil::IsEquipment(reward.item->itemType);
}

/// At least and at most so many pieces. Of a group only some come.
String NumberOf(const List<Ptr<RewardGenData>>& gear) {
    // The chance from which a piece counts as certain.
    constexpr int32_t Always = 1000;
    std::map<int32_t, std::pair<int32_t, int32_t>> groups;
    for (const auto& reward : gear) {
        auto& [least, most] = groups[reward->getGroupId()];
        const bool isSure = reward->chance >= Always;
        // Group 0 stands for no group: each piece there counts by itself, and a certain one raises
        // the lower bound too.
        if (reward->getGroupId() == 0) {
            ++most;
            least += isSure;
        } else {
            // Set, not added, as the count belongs to the whole group: five pieces with a group
            // count of 2 give at most 2. One certain piece lifts the lower bound to the full
            // count.
            most = reward->getGroupCount();
            if (isSure) least = most;
        }
    }
    // For example, group 0 with one certain and one uncertain piece gives 1 to 2, and another
    // group with count 2 and nothing certain gives 0 to 2. Together that makes 1 to 4.
    int32_t least = 0, most = 0;
    for (const auto& [id, range] : groups) {
        least += range.first;
        most += range.second;
    }
    return least == most ? Localizer::LTFormat("code.uiraidrewardinfo.3", most)
                         : Localizer::LTFormat("code.uiraidrewardinfo.4", least, most);
}

List<Ptr<RewardGenData>> RarestFirst(List<Ptr<RewardGenData>> gear) {
    // Sorts its own copy of the list, so the caller's order stays as it was.
    Sort(gear, [](const auto& a, const auto& b) { return a->item->GetMaxRarity(false) > b->item->GetMaxRarity(false); });
    return gear;
}

String WearersOf(const List<Ptr<RewardGenData>>& gear) {
    constexpr size_t Named = 4;
    // Each race is kept once, in the order in which the gear first names it, and that order
    // decides who is among the four named.
    List<int32_t> races = Empty;
    for (const auto& reward : gear)
        for (const int32_t race : reward->item->fixedHeroes)
            if (!races.Contains(race)) races.push_back(race);
    if (races.empty()) return Localizer::LT("code.uiraidrewardinfo.5");
    String names;
    for (size_t i = 0; i < std::min(races.size(), Named); ++i) names = names + (i ? "," : "") + ActorDescTool::GetActorName(races[i]);
    if (races.size() <= Named) return names;
    // With six races, four are named and the text that follows gets the number 2.
    return names + "," + Localizer::LTFormat("code.uiraidrewardinfo.1", int32_t(races.size() - Named));
}

}  // namespace

// ---- of whom ----

UIRaidRewardInfoSource::UIRaidRewardInfoSource(int32_t gameType) {
    // An unknown card or difficulty leaves data null, and GetRewards then answers with an empty
    // list.
    const RaidCardData* card = ArenaRows().FindRaidCardData(GameType::GetSubType(gameType));
    data = card ? card->GetDegreeData(GameType::GetDifficulty(gameType)) : nullptr;
}
List<Ptr<RewardGenData>> UIRaidRewardInfoSource::GetRewards() const {
    return data ? ArenaUtil::GetVisibleRewards(*data) : List<Ptr<RewardGenData>>(Empty);
}

UIWorldBossRewardInfoSource::UIWorldBossRewardInfoSource(int32_t gameType, bool isHelper)
    : _data(ArenaRows().FindWorldBossData(GameType::GetSubType(gameType))),
      _difficulty(GameType::GetDifficulty(gameType)),
      _isHelper(isHelper) {}
List<Ptr<RewardGenData>> UIWorldBossRewardInfoSource::GetRewards() const {
    return _data ? WorldBossRules::GetRewardGens(*_data, _difficulty, _isHelper) : List<Ptr<RewardGenData>>(Empty);
}

// ---- the panel ----

void UIArenaRewardInfo::OnRefresh() {
    // Without a source the panel keeps what it showed before.
    if (!Source()) return;
    List<Ptr<RewardGenData>> rewards = Empty, gear = Empty;
    for (const auto& reward : Source()->GetRewards()) {
        rewards.push_back(Clone(*reward));  // the rows themselves stay as they are
        if (reward->type == int32_t(GameResourceType::UI_GuildScore))
            rewards.back()->type = int32_t(GameResourceType::UI_GainableGuildScore);
    }
    // Must run before the erase below, which takes the gear out of the rewards. The pieces are
    // cloned into a list of their own and so outlast it. Gear whose item type has no row is not
    // collected.
    RewardGenDataUtil::TraverseAllRewardGens(rewards, [&gear](const RewardGenData& reward) {
        if (IsGear(reward) && RowOf::Item(reward.item->itemType)) gear.push_back(Clone(reward));
    });
    Switch(switcherByHasEquipReward, !gear.empty());
    if (!gear.empty()) ShowGear(gear);
    if (!listRewards) return;
    // Gear goes from this list even where it has no item row, so such a piece appears in neither
    // place.
    std::erase_if(rewards, [](const auto& reward) { return reward->type == int32_t(GameResourceType::Gotcha) || IsGear(*reward); });
    // Sorted before the gear is appended, so that in a single strip the gear stays together at the
    // end, rarest first.
    rewards = ArenaRewardSorter::DearestFirst(std::move(rewards));
    if (!listEquipmentRewards)  // one strip has it all
        for (const auto& piece : RarestFirst(gear)) rewards.push_back(piece);
    listRewards->SetSourceList(rewards).Renew();
}

void UIArenaRewardInfo::ShowGear(const List<Ptr<RewardGenData>>& gear) {
    Write(labelEquipNumRange, NumberOf(gear));
    Write(labelHeroOps, WearersOf(gear));
    // Without this strip OnRefresh appends the same pieces to the general list.
    if (!listEquipmentRewards) return;
    listEquipmentRewards->SetSourceList(RarestFirst(gear)).Renew();
}

}  // namespace game
