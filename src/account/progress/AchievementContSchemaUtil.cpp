/*
 * Reads achievement states out of their packed form and compares them with the target in the
 * balance rows. A state runs from in progress, through a reward that waits, to a reward taken; the
 * container methods find the packed value and the Util rules judge it. The rest tells which unlock
 * an achievement depends on and which sets belong to the chess event.
 */
#include "account/progress/AchievementContSchemaUtil.h"

#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/record/Type.h"

namespace game {

using Util = AchievementContSchemaUtil;

// ---- one container ----

int64_t AchievementContSchema::FindAchievementById(int32_t aid) const {
    // Each state takes two neighbouring numbers, set and id first, progress second. The bound
    // leaves out a last number without a partner. 0 means not found, which the callers below check
    // for.
    for (size_t i = 0; i + 2 <= achieves.size(); i += 2)
        if (Util::GetAidFromHighInt(achieves[i]) == aid) return Util::MakeAchievementValue(achieves[i], achieves[i + 1]);
    return 0;
}
bool AchievementContSchema::IsCompletedAchievement(int32_t aid) const {
    const int64_t value = FindAchievementById(aid);
    return value != 0 && Util::IsCompleted(value);
}
bool AchievementContSchema::IsWaitForComplete(int32_t aid) const {
    const AchievementData* data = RowOf::Achievement(aid);
    const int64_t value = FindAchievementById(aid);
    // Without the check for 0, an achievement that isn't in the list would read as progress 0 and
    // seem ready wherever the target is 0.
    return data && value != 0 && Util::IsWaitComplete(value, *data);
}

// ---- rules ----

int32_t AchievementData::GetTargetProgress() const {
    const char* name = EnumNames(static_cast<AchievementType*>(nullptr))->NameOf(type);
    // Unnamed types and those whose name starts with two underscores have no target; -1 keeps a
    // progress of 0 or more from ever being below it.
    if (!cond || type <= 0 || !name || std::string_view(name).starts_with("__")) return -1;
    switch (AchievementType(type)) {
        case AchievementType::ActorLevel:
        case AchievementType::TeamLevel:
        case AchievementType::ActorAwakeningLevel:
        case AchievementType::ActorAttrLevel:
        case AchievementType::GuildLevel:
            return cond->level;
        case AchievementType::ShopBuyCost:
        case AchievementType::GuildMemberWeeklyAchievementScoreAmount:
            return cond->amount;
        case AchievementType::ActorGrade:
            return cond->grade;
        case AchievementType::CompletedAchievementCount:
            // A count of 0 means all the listed achievements: three ids make a target of 3.
            return cond->count != 0 ? cond->count : int32_t(cond->completedAchievementIds.size());
        default:
            return cond->count;
    }
}

bool Util::IsInProgress(int64_t value, const AchievementData& data) {
    // A taken reward is stored as -1, which is below an ordinary target, so completion has to be
    // ruled out first.
    return !IsCompleted(value) && GetProgress(value) < data.GetTargetProgress();
}
// Only an exact match counts: with a target of 10, 9 is still in progress and 10 waits. Once the
// reward is taken the progress is -1 and no longer matches.
bool Util::IsWaitComplete(int64_t value, const AchievementData& data) { return GetProgress(value) == data.GetTargetProgress(); }
bool Util::IsReached(const TeamSchema& team, int32_t aid) {
    const AchievementData* data = RowOf::Achievement(aid);
    const int64_t value = data ? team.FindAchievementValueById(aid) : 0;
    return data && (IsCompleted(value) || IsWaitComplete(value, *data));
}

int32_t Util::GetUnlockIdForAchievementData(const AchievementData& data) {
    if (!data.cond) return int32_t(UnlockId::None);
    MissionSetType set = MissionSetType::Normal;
    switch (AchievementType(data.type)) {
        case AchievementType::MissionBattleCount:
        case AchievementType::MissionClear:
        case AchievementType::MissionClearCountForActor: {
            // A mission without a row leaves the set at Normal, so the achievement then asks for
            // no unlock.
            const MissionData* mission = RowOf::Mission(data.cond->missionType);
            if (mission) set = MissionSetType(mission->setType);
            break;
        }
        case AchievementType::TotalMissionSetClearCount:
            set = MissionSetType(data.cond->setType);
            break;
        default:
            break;
    }
    return int32_t(set == MissionSetType::Advent ? UnlockId::AdventMission : UnlockId::None);
}

List<int32_t> AchievementSetSchemaUtil::GetChessEventAchievementSetTypes() {
    const AchievementBalanceData* data = BalanceManager::GetAchievementBalanceData();
    return data ? List<int32_t>(data->chessEventAchievementSetTypes.begin(), data->chessEventAchievementSetTypes.end())
                : List<int32_t>(Empty);
}
bool AchievementSetSchemaUtil::IsChessEventAchievementSetType(AchievementSetType type) {
    const AchievementBalanceData* data = BalanceManager::GetAchievementBalanceData();
    return data && data->chessEventAchievementSetTypes.Contains(int32_t(type));
}

}  // namespace game
