/*
 * Fetches single balance rows by their id or type. Each function passes a table's finder method
 * and the key to Find, which gets the table from BalanceManager and calls the finder on it.
 */
#include "data/RowOf.h"

#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/GotchaRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/MissionRecords.h"
#include "data/SkillRecords.h"

namespace game {

// The table's type is deduced from the finder, so a new lookup needs no more than one line. Key is
// deduced from both arguments, which must agree exactly.
template <class Rules, class Row, class Key>
static const Row* Find(const Row* (Rules::*find)(Key) const, Key key) {
    const Rules* rules = BalanceManager::Get<Rules>();
    // Null while the table is absent, so callers have to test the result.
    return rules ? (rules->*find)(key) : nullptr;
}

const AchievementData* RowOf::Achievement(int32_t aid) { return Find(&AchievementBalanceData::FindAchievementDataById, aid); }
const GotchaData* RowOf::Gotcha(int32_t gotchaId) { return Find(&GotchaBalanceData::FindGotchaData, gotchaId); }
const ItemData* RowOf::Item(int32_t itemType) { return Find(&ItemBalanceData::FindItemData, itemType); }
// This finder takes a MissionType; without the cast the two deductions of Key would conflict.
const MissionData* RowOf::Mission(int32_t missionType) { return Find(&StageBalanceData::FindMissionData, MissionType(missionType)); }
const RaceData* RowOf::Race(int32_t raceType) { return Find(&ActorBalanceData::FindRaceData, raceType); }
const ShopData* RowOf::Shop(int32_t shopType) { return Find(&ItemBalanceData::FindShopData, shopType); }
const SkillData* RowOf::Skill(int32_t skillType) { return Find(&SkillBalanceData::FindSkillData, skillType); }
const StageData* RowOf::Stage(int32_t stageId) { return Find(&StageBalanceData::FindStageData, stageId); }

}  // namespace game
