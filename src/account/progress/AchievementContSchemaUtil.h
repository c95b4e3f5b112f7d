#pragma once

#include "data/AchievementRecords.h"
#include "data/Global.h"

namespace game {

/// An achievement's state in one number: its set and id above, its progress below. The progress -1 says that its reward was taken.
///
/// Records keep the two halves as a pair in a list of int32.
class AchievementContSchemaUtil {
public:
    static constexpr int32_t Completed = -1;

    static constexpr int32_t MakeHighInt(int32_t setType, int32_t aid) {
        return int32_t(uint32_t(setType) << 24 | (uint32_t(aid) & 0xFFFFFF));
    }
    static constexpr int64_t MakeAchievementValue(int32_t highInt, int32_t progress) { return Global::MakeLong(highInt, progress); }
    static constexpr int64_t MakeAchievementValue(int32_t setType, int32_t aid, int32_t progress) {
        return Global::MakeLong(MakeHighInt(setType, aid), progress);
    }

    static constexpr int32_t GetSetTypeFromHighInt(int32_t highInt) { return int32_t(uint32_t(highInt) >> 24); }
    static constexpr int32_t GetAidFromHighInt(int32_t highInt) { return highInt & 0xFFFFFF; }
    static constexpr int32_t GetHighInt(int64_t value) { return Global::GetHighInt(value); }
    static constexpr int32_t GetSetType(int64_t value) { return GetSetTypeFromHighInt(GetHighInt(value)); }
    static constexpr int32_t GetAid(int64_t value) { return GetAidFromHighInt(GetHighInt(value)); }
    static constexpr int32_t GetProgress(int64_t value) { return Global::GetLowInt(value); }
    static constexpr void SetProgress(int64_t& value, int32_t progress) { value = Global::MakeLong(GetHighInt(value), progress); }
    static constexpr void SetHighInt(int64_t& value, int32_t highInt) { value = Global::MakeLong(highInt, GetProgress(value)); }

    static bool IsInProgress(int64_t value, const AchievementData& data);
    /// The reward is ready to be taken.
    static bool IsWaitComplete(int64_t value, const AchievementData& data);
    static constexpr bool IsCompleted(int64_t value) { return GetProgress(value) == Completed; }
    /// The team has done it, whether or not it has taken the reward.
    static bool IsReached(const TeamSchema& team, int32_t aid);

    /// What must be unlocked before the achievement is shown, an UnlockId; 0: nothing.
    static int32_t GetUnlockIdForAchievementData(const AchievementData& data);
};

/// Achievement sets keep their times as pairs of int32.
class AchievementSetSchemaUtil {
public:
    static constexpr int64_t MakeAchievementSetResetTime(int32_t highInt, int32_t lowInt) { return Global::MakeLong(highInt, lowInt); }
    static constexpr int64_t MakeAchievementSetStartTime(int32_t highInt, int32_t lowInt) { return Global::MakeLong(highInt, lowInt); }

    static constexpr bool IsGuildAchievementSetType(AchievementSetType type) { return type == AchievementSetType::GuildAchievement; }
    static bool IsChessEventAchievementSetType(AchievementSetType type);
    static List<int32_t> GetChessEventAchievementSetTypes();
};

}  // namespace game
