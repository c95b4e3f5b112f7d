#pragma once

#include "core/Game.h"
#include "engine/base/Dict.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"

namespace engine {
struct RecordType;
}

namespace game {

struct BalanceData;
struct AchievementBalanceData;
struct ActorBalanceData;
struct ArenaBalanceData;
struct BalanceVersion;
struct BattleBalanceData;
struct ChatBalanceData;
struct ChessBalanceData;
struct CustomerSupportBalanceData;
struct DailyRewardBalanceData;
struct FeatureBalanceData;
struct FoodBalanceData;
struct GotchaBalanceData;
struct GuideBalanceData;
struct GuildBalanceData;
struct GuildWarBalanceData;
struct HuntersNotebookBalanceData;
struct InnBalanceData;
struct ItemBalanceData;
struct JumpingEventBalanceData;
struct ManorDefenseBalanceData;
struct MedalBalanceData;
struct MiniGameBalanceData;
struct NotificationBalanceData;
struct PromoBalanceData;
struct RozoSupportBalanceData;
struct SeasonPassBalanceData;
struct SkillBalanceData;
struct SpecialDailyRewardBalanceData;
struct SpecialQuestBalanceData;
struct StageBalanceData;
struct TeamBalanceData;
struct TeamGeneratorBalanceData;
struct UnlockBalanceData;

/// Encoded files by name, as they come from the device or from a server.
using RawBalanceData = Dict<String, List<uint8_t>>;

/// The rules and rows of the game, one container of each kind. Features ask here for theirs.
///
/// A data set is registered as a whole on the main thread. A second one replaces every container: whoever keeps what he worked out from
/// rows compares Generation. Rows of the replaced set live on until ForgetReplaced, so that what stands on the screen stays whole.
class BalanceManager {
public:
    /// The names of the 33 containers, which are their files' names too.
    static List<String> GetFileNames();
    static bool IsReady();
    /// Of the registered data; -1 and "" while there are none.
    static int32_t Version();
    static String ModifiedDate();
    static uint32_t Generation();

    /// Whether a decoded set is whole and its rows don't contradict each other; otherwise `wrong` says what is missing or why. Works out
    /// what the containers know from their own rows. Any thread may ask while it alone has the set.
    static bool Prepare(const Dict<String, Ptr<void>>& dataSet, String& wrong);
    /// Prepares and registers. False when the set isn't fit; then what was registered before stays.
    static bool RegisterBalanceDatas(const Dict<String, Ptr<void>>& dataSet, String& wrong);
    static void Reset();
    static void ForgetReplaced();

    template <class T>
    static const T* Get() {
        return static_cast<const T*>(Find(T::Type));
    }

    // Null before there are rows.
    static const FeatureBalanceData* GetFeatureBalanceData();
    static const BattleBalanceData* GetBattleBalanceData();
    static const ItemBalanceData* GetItemBalanceData();
    static const GotchaBalanceData* GetGotchaBalanceData();
    static const ActorBalanceData* GetActorBalanceData();
    static const StageBalanceData* GetStageBalanceData();
    static const SpecialQuestBalanceData* GetSpecialQuestBalanceData();
    static const SkillBalanceData* GetSkillBalanceData();
    static const TeamBalanceData* GetTeamBalanceData();
    static const AchievementBalanceData* GetAchievementBalanceData();
    static const UnlockBalanceData* GetUnlockBalanceData();
    static const DailyRewardBalanceData* GetDailyRewardBalanceData();
    static const ArenaBalanceData* GetArenaBalanceData();
    static const NotificationBalanceData* GetNotificationBalanceData();
    static const MiniGameBalanceData* GetMiniGameBalanceData();
    static const GuildBalanceData* GetGuildBalanceData();
    static const InnBalanceData* GetInnBalanceData();
    static const TeamGeneratorBalanceData* GetTeamGeneratorBalanceData();
    static const SpecialDailyRewardBalanceData* GetSpecialDailyRewardBalanceData();
    static const GuideBalanceData* GetGuideBalanceData();
    static const ChatBalanceData* GetChatBalanceData();
    static const CustomerSupportBalanceData* GetCustomerSupportBalanceData();
    static const HuntersNotebookBalanceData* GetHuntersNotebookBalanceData();
    static const FoodBalanceData* GetFoodBalanceData();
    static const RozoSupportBalanceData* GetRozoSupportBalanceData();
    static const PromoBalanceData* GetPromoBalanceData();
    static const SeasonPassBalanceData* GetSeasonPassBalanceData();
    static const ManorDefenseBalanceData* GetManorDefenseBalanceData();
    static const MedalBalanceData* GetMedalBalanceData();
    static const GuildWarBalanceData* GetGuildWarBalanceData();
    static const ChessBalanceData* GetChessBalanceData();
    static const JumpingEventBalanceData* GetJumpingEventBalanceData();

private:
    static const void* Find(const RecordType& type);
};

// The same containers for whoever doesn't ask whether there are any yet: empty ones until then.
const FeatureBalanceData& FeatureRows();
const BattleBalanceData& BattleRows();
const ItemBalanceData& ItemRows();
const GotchaBalanceData& GotchaRows();
const ActorBalanceData& ActorRows();
const StageBalanceData& StageRows();
const SpecialQuestBalanceData& SpecialQuestRows();
const SkillBalanceData& SkillRows();
const TeamBalanceData& TeamRows();
const AchievementBalanceData& AchievementRows();
const UnlockBalanceData& UnlockRows();
const DailyRewardBalanceData& DailyRewardRows();
const ArenaBalanceData& ArenaRows();
const NotificationBalanceData& NotificationRows();
const MiniGameBalanceData& MiniGameRows();
const GuildBalanceData& GuildRows();
const InnBalanceData& InnRows();
const TeamGeneratorBalanceData& TeamGeneratorRows();
const SpecialDailyRewardBalanceData& SpecialDailyRewardRows();
const GuideBalanceData& GuideRows();
const ChatBalanceData& ChatRows();
const CustomerSupportBalanceData& CustomerSupportRows();
const HuntersNotebookBalanceData& HuntersNotebookRows();
const FoodBalanceData& FoodRows();
const RozoSupportBalanceData& RozoSupportRows();
const PromoBalanceData& PromoRows();
const SeasonPassBalanceData& SeasonPassRows();
const ManorDefenseBalanceData& ManorDefenseRows();
const MedalBalanceData& MedalRows();
const GuildWarBalanceData& GuildWarRows();
const ChessBalanceData& ChessRows();
const JumpingEventBalanceData& JumpingEventRows();

}  // namespace game
