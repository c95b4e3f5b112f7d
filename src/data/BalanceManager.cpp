/*
 * Holds the registered set of game data and hands out its containers by type. A new set goes
 * through Prepare, which checks and completes it, then Reset, which sets the old rows aside, and
 * then takes its place in the registry while Almanac reads it. Readers come through Get, or
 * through the Rows functions, which give an empty container where Get gives null. The registry has
 * no lock, so registering, resetting and reading belong on one thread; Prepare doesn't touch it.
 */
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
#include "data/NeededParts.h"
#include "data/NotificationRecords.h"
#include "data/PvpRecords.h"
#include "data/ShopRecords.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Log.h"
#include "engine/record/Gaps.h"

namespace game {
namespace {

// The one list of what a set must contain: file names, checks and registry slots all follow from
// it. A type added here makes its file compulsory.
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

// containers[i] belongs to types[i]. `replaced` keeps older rows alive for those who still hold
// plain pointers to them. The generation rises in Reset and again at the end of registering, so
// the first set brings it from 0 to 2.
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

// Compares addresses, not names: a type that isn't in the table gives null, just as an empty slot
// does.
const void* BalanceManager::Find(const RecordType& wanted) {
    for (size_t i = 0; i < Count; ++i)
        if (types[i] == &wanted) return registry.containers[i].get();
    return nullptr;
}

void BalanceManager::Reset() {
    // Almanac was filled from these containers, so it lets go before they are set aside.
    Almanac::Forget();
    for (Ptr<const void>& container : registry.containers)
        if (container) registry.replaced.push_back(std::exchange(container, nullptr));
    registry.isReady = false;
    ++registry.generation;
}

// Ends the life of rows that only the registry still held; no pointer or reference from an earlier
// set may be used after this.
void BalanceManager::ForgetReplaced() { registry.replaced.clear(); }

// Changes the containers as it goes, so a set that fails halfway is partly completed and should be
// dropped.
bool BalanceManager::Prepare(const Dict<String, Ptr<void>>& dataSet, String& wrong) {
    for (const RecordType* type : types) {
        const Ptr<void>* found = dataSet.Find(type->name);
        // Looks for gaps only where there is a container. `wrong` becomes the bare name if it is
        // missing, or the name followed by the gap.
        const std::string gap = found && *found ? FindGap(*type, found->get()) : "";
        if (!found || !*found || !gap.empty()) {
            wrong = type->name + gap;
            return false;
        }
        NeededParts::Complete(*type, found->get());
    }
    // The null argument only carries the type. The lookup isn't tested, which is right only after
    // the loop above has found every container.
    const auto postProcess = [&]<class T>(T*) { static_cast<T*>(dataSet.Find(T::Type.name)->get())->PostProcess(); };
    try {
        postProcess(static_cast<AchievementBalanceData*>(nullptr));
        postProcess(static_cast<ChessBalanceData*>(nullptr));
        postProcess(static_cast<ItemBalanceData*>(nullptr));
        postProcess(static_cast<TeamBalanceData*>(nullptr));
        // The result isn't needed; the call is made so that bad rows throw here, before the set is
        // registered.
        static_cast<GotchaBalanceData*>(dataSet.Find(GotchaBalanceData::Type.name)->get())->FindGotchaData(0);  // reads all of them
    } catch (const std::exception& error) {  // rows that contradict each other
        wrong = error.what();
        return false;
    }
    return true;
}

bool BalanceManager::RegisterBalanceDatas(const Dict<String, Ptr<void>>& dataSet, String& wrong) {
    // Comes before Reset, so a refused set leaves the registered one in place.
    if (!Prepare(dataSet, wrong)) return false;
    Reset();
    for (size_t i = 0; i < Count; ++i) {
        const Ptr<void>& container = *dataSet.Find(types[i]->name);
        Almanac::Read(*types[i], container.get());
        // Shares ownership with the data set, which the caller may then drop.
        registry.containers[i] = container;
    }
    // Only after the loop, when Almanac has read every container.
    Almanac::Turn(Now());
    registry.isReady = true;
    // Reset has counted already; this second step outdates whatever was worked out while the slots
    // were being filled.
    ++registry.generation;
    return true;
}

template <class T>
static const T& RowsOf() {
    // One empty container per type, made on first use and never freed, so the reference stays
    // good. It doesn't turn into the real rows later: ask again after registering.
    static const T none;
    const T* rows = BalanceManager::Get<T>();
    return rows ? *rows : none;
}

// CONTAINER(Item) makes GetItemBalanceData and ItemRows. BalanceVersion doesn't fit this naming
// and is read through Get alone.
#define CONTAINER(name)                                                                                    \
    const name##BalanceData* BalanceManager::Get##name##BalanceData() { return Get<name##BalanceData>(); } \
    const name##BalanceData& name##Rows() { return RowsOf<name##BalanceData>(); }

CONTAINER(Feature)
CONTAINER(Battle)
CONTAINER(Item)
CONTAINER(Gotcha)
CONTAINER(Actor)
CONTAINER(Stage)
CONTAINER(SpecialQuest)
CONTAINER(Skill)
CONTAINER(Team)
CONTAINER(Achievement)
CONTAINER(Unlock)
CONTAINER(DailyReward)
CONTAINER(Arena)
CONTAINER(Notification)
CONTAINER(MiniGame)
CONTAINER(Guild)
CONTAINER(Inn)
CONTAINER(TeamGenerator)
CONTAINER(SpecialDailyReward)
CONTAINER(Guide)
CONTAINER(Chat)
CONTAINER(CustomerSupport)
CONTAINER(HuntersNotebook)
CONTAINER(Food)
CONTAINER(RozoSupport)
CONTAINER(Promo)
CONTAINER(SeasonPass)
CONTAINER(ManorDefense)
CONTAINER(Medal)
CONTAINER(GuildWar)
CONTAINER(Chess)
CONTAINER(JumpingEvent)

}  // namespace game
