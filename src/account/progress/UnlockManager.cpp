/*
 * Works out which contents a team has and which ones a level, quest, head count or raid opens,
 * reading the unlock rows of BalanceManager anew at each call. A question about one content meets
 * the fixed answers first, then offline play, then the condition in its row, which Holds compares
 * with the team. The lists go through IdsWhose instead and look only at the rows, so neither
 * offline play nor the fixed answers of IsUnlock affect them.
 */
#include "account/progress/UnlockManager.h"

#include <algorithm>

#include "account/adventure/AdventureQuests.h"
#include "account/team/Session.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"

namespace game {
namespace {

// The type is compared before holds is called, so a predicate may read just the field that belongs
// to its type. Without the table the list is empty, and rows without a condition are passed over.
template <class Condition>
List<int32_t> IdsWhose(UnlockCondType type, const Condition& holds) {
    List<int32_t> ids;
    if (const UnlockBalanceData* data = BalanceManager::GetUnlockBalanceData())
        for (const auto& row : data->unlockDatas)
            if (row->cond && row->cond->type == int32_t(type) && holds(*row->cond)) ids.push_back(row->id);
    return ids;
}

/// Whoever plays without a server has everything. Servers ask about companies that aren't played here.
bool IsPlayedOffline(const TeamSchema& team) { return Session::HasInstance() && !Session::Instance().IsOnlineMode && &Team() == &team; }

// Reaching the number is enough: a row that wants level 10 opens at 10. A condition of a type
// without a case here leaves its content locked.
bool Holds(const UnlockCondData& condition, const TeamSchema& team) {
    switch (UnlockCondType(condition.type)) {
        case UnlockCondType::TeamLevel:
            return team.level >= condition.reqTeamLevel;
        case UnlockCondType::QuestComplete:
            return AdventureQuests::Of(team).IsQuestCompleted(condition.questName);
        case UnlockCondType::ActorCount:
            return int32_t(team.actors.size()) >= condition.actorCount;
        case UnlockCondType::RaidOpen:
            return team.raid && team.raid->CanPlay(condition.raidType, team);
    }
    return false;
}

}  // namespace

bool UnlockManager::IsFeatureOpen(FeatureType feature) {
    const FeatureBalanceData* features = BalanceManager::GetFeatureBalanceData();
    return features && features->IsOpend(feature);
}
bool UnlockManager::IsUnlock(const TeamSchema& team, int32_t id) {
    // Has to stand before the offline check, which would open this content too.
    if (id == int32_t(UnlockId::RepeatQuest)) return false;  // the road has no repeat battles
    if (id == int32_t(UnlockId::None)) return true;
    if (IsPlayedOffline(team)) return true;
    const UnlockBalanceData* data = BalanceManager::GetUnlockBalanceData();
    const UnlockData* row = data ? data->FindUnlockData(id) : nullptr;
    // With a server, a content that has no row or no condition counts as locked.
    return row && row->cond && Holds(*row->cond, team);
}

List<int32_t> UnlockManager::GetUnlockedTeamLevelContentIds(int32_t teamLevel) {
    return IdsWhose(UnlockCondType::TeamLevel, [=](const UnlockCondData& cond) { return cond.reqTeamLevel <= teamLevel; });
}
// The lower end is left out and the upper one taken in: going from 4 to 6 gives the rows for 5 and
// 6. If each call starts where the last one ended, no row comes twice or is missed, even when
// several levels are gained at once.
List<int32_t> UnlockManager::GetNewUnlocksByTeamLevel(int32_t prevLevel, int32_t curLevel) {
    return IdsWhose(UnlockCondType::TeamLevel,
                    [=](const UnlockCondData& cond) { return prevLevel < cond.reqTeamLevel && cond.reqTeamLevel <= curLevel; });
}
List<int32_t> UnlockManager::GetUnlockedActorCountContentIds(int32_t actorCount) {
    return IdsWhose(UnlockCondType::ActorCount, [=](const UnlockCondData& cond) { return cond.actorCount <= actorCount; });
}
// Counts as GetNewUnlocksByTeamLevel does: from 3 heroes to 5 gives the rows for 4 and 5, and an
// unchanged number gives none.
List<int32_t> UnlockManager::GetNewUnlocksByActorCount(int32_t prevActorCount, int32_t curActorCount) {
    return IdsWhose(UnlockCondType::ActorCount,
                    [=](const UnlockCondData& cond) { return prevActorCount < cond.actorCount && cond.actorCount <= curActorCount; });
}
List<int32_t> UnlockManager::GetUnlocksByQuest(const String& questName) {
    return IdsWhose(UnlockCondType::QuestComplete, [&](const UnlockCondData& cond) { return cond.questName == questName; });
}
List<int32_t> UnlockManager::GetUnlocksByRaid(int32_t raidType) {
    return IdsWhose(UnlockCondType::RaidOpen, [=](const UnlockCondData& cond) { return cond.raidType == raidType; });
}

bool UnlockIdUtil::CanPushToPopup(int32_t unlockId) {
    using enum UnlockId;
    // A content missing from this list gets no popup, so a new one that should be announced has to
    // be added here.
    constexpr UnlockId announced[] = {ActorAwaken, FlagPvpNormal, Mission,      Guild,        AdventMission, GotchaShop,
                                      Inn,         EquipEnchant,  SpecialQuest, ManorDefense, WorldBoss};
    return std::ranges::find(announced, UnlockId(unlockId)) != std::end(announced);
}

}  // namespace game
