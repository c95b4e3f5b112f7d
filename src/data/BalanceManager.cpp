#include "data/BalanceManager.h"

#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/AdventureRecords.h"
#include "data/Almanac.h"
#include "data/ArenaRecords.h"
#include "data/ChatRecords.h"
#include "data/ChessRecords.h"
#include "data/CommonRecords.h"
#include "data/EventRecords.h"
#include "data/FeatureRecords.h"
#include "data/GotchaRecords.h"
#include "data/GuideRecords.h"
#include "data/GuildRecords.h"
#include "data/HeroRecords.h"
#include "data/InnRecords.h"
#include "data/ItemRecords.h"
#include "data/ManorRecords.h"
#include "data/MinigameRecords.h"
#include "data/MissionRecords.h"
#include "data/NotificationRecords.h"
#include "data/PvpRecords.h"
#include "data/ShopRecords.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Log.h"
#include "engine/record/Type.h"

namespace game {
namespace {

const RecordType* const types[] = {
    &FeatureBalanceData::Type,
    &BattleBalanceData::Type,
    &ItemBalanceData::Type,
    &GotchaBalanceData::Type,
    &ActorBalanceData::Type,
    &StageBalanceData::Type,
    &SpecialQuestBalanceData::Type,
    &BalanceVersion::Type,
    &SkillBalanceData::Type,
    &TeamBalanceData::Type,
    &AchievementBalanceData::Type,
    &UnlockBalanceData::Type,
    &DailyRewardBalanceData::Type,
    &ArenaBalanceData::Type,
    &NotificationBalanceData::Type,
    &MiniGameBalanceData::Type,
    &GuildBalanceData::Type,
    &InnBalanceData::Type,
    &TeamGeneratorBalanceData::Type,
    &SpecialDailyRewardBalanceData::Type,
    &GuideBalanceData::Type,
    &ChatBalanceData::Type,
    &CustomerSupportBalanceData::Type,
    &HuntersNotebookBalanceData::Type,
    &FoodBalanceData::Type,
    &RozoSupportBalanceData::Type,
    &PromoBalanceData::Type,
    &SeasonPassBalanceData::Type,
    &ManorDefenseBalanceData::Type,
    &MedalBalanceData::Type,
    &GuildWarBalanceData::Type,
    &ChessBalanceData::Type,
    &JumpingEventBalanceData::Type,
};
constexpr size_t Count = std::size(types);

struct Registry {
    Ptr<const void> containers[Count];
    List<Ptr<const void>> replaced;
    uint32_t generation = 0;
    bool isReady = false;
} registry;

}  // namespace

List<String> BalanceManager::GetFileNames() {
    List<String> names;
    for (const RecordType* type : types) names.push_back(type->name);
    return names;
}

bool BalanceManager::IsReady() { return registry.isReady; }
uint32_t BalanceManager::Generation() { return registry.generation; }
int32_t BalanceManager::Version() {
    const BalanceVersion* version = registry.isReady ? Get<BalanceVersion>() : nullptr;
    return version ? version->version : -1;
}
String BalanceManager::ModifiedDate() {
    const BalanceVersion* version = registry.isReady ? Get<BalanceVersion>() : nullptr;
    return version ? version->date : String(Empty);
}

const void* BalanceManager::Find(const RecordType& wanted) {
    for (size_t i = 0; i < Count; ++i)
        if (types[i] == &wanted) return registry.containers[i].get();
    return nullptr;
}

void BalanceManager::Reset() {
    Almanac::Forget();
    for (Ptr<const void>& container : registry.containers)
        if (container) registry.replaced.push_back(std::exchange(container, nullptr));
    registry.isReady = false;
    ++registry.generation;
}

void BalanceManager::ForgetReplaced() { registry.replaced.clear(); }

bool BalanceManager::Prepare(const Dict<String, Ptr<void>>& dataSet, String& wrong) {
    for (const RecordType* type : types) {
        const Ptr<void>* found = dataSet.Find(type->name);
        if (found && *found) continue;
        wrong = type->name;
        return false;
    }
    const auto postProcess = [&]<class T>(T*) { static_cast<T*>(dataSet.Find(T::Type.name)->get())->PostProcess(); };
    try {
        postProcess(static_cast<AchievementBalanceData*>(nullptr));
        postProcess(static_cast<ChessBalanceData*>(nullptr));
        postProcess(static_cast<ItemBalanceData*>(nullptr));
        postProcess(static_cast<TeamBalanceData*>(nullptr));
    } catch (const std::exception& error) {  // rows that contradict each other
        wrong = error.what();
        return false;
    }
    return true;
}

bool BalanceManager::RegisterBalanceDatas(const Dict<String, Ptr<void>>& dataSet, String& wrong) {
    if (!Prepare(dataSet, wrong)) return false;
    Reset();
    for (size_t i = 0; i < Count; ++i) {
        const Ptr<void>& container = *dataSet.Find(types[i]->name);
        Almanac::Read(*types[i], container.get());
        registry.containers[i] = container;
    }
    Almanac::Turn(Now());
    registry.isReady = true;
    ++registry.generation;
    return true;
}

const FeatureBalanceData* BalanceManager::GetFeatureBalanceData() { return Get<FeatureBalanceData>(); }
const BattleBalanceData* BalanceManager::GetBattleBalanceData() { return Get<BattleBalanceData>(); }
const ItemBalanceData* BalanceManager::GetItemBalanceData() { return Get<ItemBalanceData>(); }
const GotchaBalanceData* BalanceManager::GetGotchaBalanceData() { return Get<GotchaBalanceData>(); }
const ActorBalanceData* BalanceManager::GetActorBalanceData() { return Get<ActorBalanceData>(); }
const StageBalanceData* BalanceManager::GetStageBalanceData() { return Get<StageBalanceData>(); }
const SpecialQuestBalanceData* BalanceManager::GetSpecialQuestBalanceData() { return Get<SpecialQuestBalanceData>(); }
const SkillBalanceData* BalanceManager::GetSkillBalanceData() { return Get<SkillBalanceData>(); }
const TeamBalanceData* BalanceManager::GetTeamBalanceData() { return Get<TeamBalanceData>(); }
const AchievementBalanceData* BalanceManager::GetAchievementBalanceData() { return Get<AchievementBalanceData>(); }
const UnlockBalanceData* BalanceManager::GetUnlockBalanceData() { return Get<UnlockBalanceData>(); }
const DailyRewardBalanceData* BalanceManager::GetDailyRewardBalanceData() { return Get<DailyRewardBalanceData>(); }
const ArenaBalanceData* BalanceManager::GetArenaBalanceData() { return Get<ArenaBalanceData>(); }
const NotificationBalanceData* BalanceManager::GetNotificationBalanceData() { return Get<NotificationBalanceData>(); }
const MiniGameBalanceData* BalanceManager::GetMiniGameBalanceData() { return Get<MiniGameBalanceData>(); }
const GuildBalanceData* BalanceManager::GetGuildBalanceData() { return Get<GuildBalanceData>(); }
const InnBalanceData* BalanceManager::GetInnBalanceData() { return Get<InnBalanceData>(); }
const TeamGeneratorBalanceData* BalanceManager::GetTeamGeneratorBalanceData() { return Get<TeamGeneratorBalanceData>(); }
const SpecialDailyRewardBalanceData* BalanceManager::GetSpecialDailyRewardBalanceData() { return Get<SpecialDailyRewardBalanceData>(); }
const GuideBalanceData* BalanceManager::GetGuideBalanceData() { return Get<GuideBalanceData>(); }
const ChatBalanceData* BalanceManager::GetChatBalanceData() { return Get<ChatBalanceData>(); }
const CustomerSupportBalanceData* BalanceManager::GetCustomerSupportBalanceData() { return Get<CustomerSupportBalanceData>(); }
const HuntersNotebookBalanceData* BalanceManager::GetHuntersNotebookBalanceData() { return Get<HuntersNotebookBalanceData>(); }
const FoodBalanceData* BalanceManager::GetFoodBalanceData() { return Get<FoodBalanceData>(); }
const RozoSupportBalanceData* BalanceManager::GetRozoSupportBalanceData() { return Get<RozoSupportBalanceData>(); }
const PromoBalanceData* BalanceManager::GetPromoBalanceData() { return Get<PromoBalanceData>(); }
const SeasonPassBalanceData* BalanceManager::GetSeasonPassBalanceData() { return Get<SeasonPassBalanceData>(); }
const ManorDefenseBalanceData* BalanceManager::GetManorDefenseBalanceData() { return Get<ManorDefenseBalanceData>(); }
const MedalBalanceData* BalanceManager::GetMedalBalanceData() { return Get<MedalBalanceData>(); }
const GuildWarBalanceData* BalanceManager::GetGuildWarBalanceData() { return Get<GuildWarBalanceData>(); }
const ChessBalanceData* BalanceManager::GetChessBalanceData() { return Get<ChessBalanceData>(); }
const JumpingEventBalanceData* BalanceManager::GetJumpingEventBalanceData() { return Get<JumpingEventBalanceData>(); }

}  // namespace game
