/*
 * Plans before the fighting who leaves what behind, and hands it out as they fall. Init rolls the
 * rewards from the battle's seed, ties items, crystals and the contents of chests to a spawn point
 * and a spawn index, and gives the gold to the distributor. OnSpawn binds such a plan to an actor,
 * and OnDied drops it together with the coins that the distributor grants. What is picked up heals
 * the squad or is told through GetEvent. A plan has to stand before its spawn comes, or it finds
 * no bearer.
 */
#include "battle/rules/stage/StageDropManager.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/GotchaSelector.h"
#include "account/economy/RewardMaker.h"
#include "account/team/Session.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/skill/HealCmd.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/rules/stage/SpawnPoint.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageObject.h"
#include "battle/rules/stage/StagePart.h"
#include "battle/rules/stage/StageUnits.h"
#include "data/BalanceManager.h"
#include "data/CommonRecords.h"
#include "data/MissionRecords.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Asset.h"
#include "engine/object/Members.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(StageDropManager)

// ---- gold ----

constexpr int32_t NormalDropSpan = 3, CoinsOfElite = 2;

// One common victim in three pays, an elite twice: 10 common and 2 elite slots make 10 / 3 = 3 and
// 2 * 2 = 4, so the gold is split into 7 coins. Without gold no coins are planned.
void StageDropManager::GoldDistributor::Set(int32_t gold, int32_t normalSlots, int32_t eliteSlots) {
    _totalGoldAmount = gold;
    _totalNormalDropCount = gold > 0 ? normalSlots / NormalDropSpan : 0;
    _totalEliteDropCount = gold > 0 ? eliteSlots * CoinsOfElite : 0;
    _totalCoinDropCount = _totalNormalDropCount + _totalEliteDropCount;
    _dropPos = BattleRandom::Range(0, NormalDropSpan);
}
int32_t StageDropManager::GoldDistributor::Distribute() {
    constexpr float Spread = 0.2f;
    // The last coin takes all that is left, so what rounding and chance held back is not lost.
    if (_totalCoinDropCount < 2) {
        _totalCoinDropCount = 0;
        return std::exchange(_totalGoldAmount, 0);
    }
    // With 700 gold and 7 coins the share is 100, moved by chance to somewhere between 80 and 120.
    // The next one is reckoned from what remains, so the sum is kept.
    int32_t share = _totalGoldAmount / _totalCoinDropCount;
    share += int32_t(float(share) * (2 * BattleRandom::NextFloat() - 1) * Spread);
    --_totalCoinDropCount;
    _totalGoldAmount -= share;
    return share;
}
int32_t StageDropManager::GoldDistributor::TakeOut(int32_t gold) {
    const int32_t taken = std::min(gold, _totalGoldAmount);
    _totalGoldAmount -= taken;
    return taken;
}
std::vector<int32_t> StageDropManager::GoldDistributor::Run(bool isElite) {
    std::vector<int32_t> coins;
    const auto take = [&](int32_t& count) {
        // Distribute counts its coin even when the share is 0, as with 3 gold for 7 coins: 3 / 7
        // is 0, and only at 3 / 3 does somebody get something.
        if (const int32_t share = Distribute(); share > 0) {
            coins.push_back(share);
            --count;
        }
    };
    if (isElite) {
        for (int i = 0; i < CoinsOfElite && _totalEliteDropCount > 0; ++i) take(_totalEliteDropCount);
    } else if (_totalNormalDropCount > 0) {
        // With _dropPos 1, the first of three leaves nothing, the second a coin, the third
        // nothing; then a new place is drawn for the next three.
        const bool isHis = _normalDropCounter == _dropPos;
        if (isHis) take(_totalNormalDropCount);
        if (++_normalDropCounter >= NormalDropSpan) {
            _normalDropCounter = 0;
            _dropPos = BattleRandom::Range(0, NormalDropSpan);
        }
    }
    return coins;
}

// ---- the plan ----

void StageDropManager::Init(const StageLayout& layout) {
    const Stage& stage = *Stage::Instance();
    const BattleViewParam* battle = stage.Battle();
    if (!battle || !stage.GetStageData()) return;
    const TeamSchema& team = Team();
    const Ptr<SquadSchema> squad = team.GetSquad(battle->squadIdx);
    List<int32_t> races = Empty;
    if (squad)
        for (const auto& slot : squad->slots)
            if (const Ptr<ActorSchema> hero = slot ? team.FindActor(slot->actorId) : nullptr) races.push_back(hero->race);
    MersenneTwister luck(battle->battleSeed);
    const GameResources rewards = RewardMaker::MakeGameResourcesFromRewardGenDatas(stage.GetStageData()->rewardGens, &races, luck);
    if (rewards.empty()) return;
    _scatter.Initialize(battle->battleSeed);
    StagePart<StageDropManager>::AddAll(*this);

    struct Slot {
        SpawnPoint* point;
        int32_t index;
    };
    std::vector<Slot> normal;
    std::vector<SpawnPoint*> chests;
    int32_t elites = 0;
    for (const auto& point : layout.SpawnPoints()) {
        if (!point || point->IsExpired()) continue;
        if (point->spawnType == SpawnType::Chest) chests.push_back(point.Get());
        // Other types get 0 units and so no slots, and the division below never meets a 0. Two
        // spawns of three units give the indexes 0, 0, 0, 1, 1, 1; an Unlimited point, with its
        // -1, gives none.
        const auto units = int32_t(point->spawnType == SpawnType::Normal ? point->GetSpawnUnitDatas().size() : 0);  // who come together
        for (int32_t i = 0; i < point->spawnCount * units; ++i)
            if (point->spawnGrade == SpawnGrade::Elite) ++elites;
            else normal.push_back({point.Get(), i / units});
        point->SpawnEvent.Add(
            this, [this](SpawnPoint& from, int32_t index, const SpawnUnitData&, IActor& actor) { OnSpawn(from, index, actor); });
    }
    for (const auto& reward : rewards) {
        const auto type = GameResourceType(reward->type);
        if ((type != GameResourceType::Item && type != GameResourceType::Crystal) || normal.empty()) continue;
        // There is a slot for each unit, so a spawn of five is drawn five times as often as a
        // spawn of one. Several rewards may fall on the same slot.
        const Slot& slot = normal[size_t(BattleRandom::Range(0, int32_t(normal.size())))];
        _dropCtxs.push_back({.spawnPoint = slot.point, .spawnIdx = slot.index, .dropType = StageDropType::Chest, .chestReward = reward});
    }
    const int32_t gold = GameResourceDataUtil::GetTotalPointReward(rewards, GameResourceType::Gold);
    _goldDistributor.Set(gold, int32_t(normal.size()), elites);
    // After Set, since chests take from what it has stored. Each reckons with the full gold, not
    // with what the chest before it left over.
    for (SpawnPoint* chest : chests) Fill(*chest, gold);
}
/// What a chest on the field holds. Its coins are a share of the stage's gold, and the fallen leave so much less.
void StageDropManager::Fill(SpawnPoint& chest, int32_t gold) {
    constexpr int32_t MostSeeds = 99999999;
    const StageBalanceData& stages = StageRows();
    const List<Ptr<ChestDropData>>& table = chest.chestType == ChestType::Rare ? stages.chestRareDropDatas : stages.chestNormalDropDatas;
    List<int32_t> chances = Empty;
    for (const auto& row : table) chances.push_back(row->chance);
    for (int32_t i = 0; i < chest.spawnCount; ++i) {
        MersenneTwister luck(BattleRandom::Range(1, MostSeeds));
        const int32_t drawn = GotchaSelector::SelectIndex(luck, chances);
        if (drawn < 0) continue;
        const ChestDropData& row = *table[size_t(drawn)];
        // An amount of 10 with 2000 gold asks for 200; TakeOut gives less when less is left. A
        // coin row that gets 0 turns into one potion below.
        const int32_t coins = row.dropType == ChestDropType::Coin ? _goldDistributor.TakeOut(gold * row.amount / 100) : 0;
        const bool holdsCoins = coins > 0;  // where there is no gold, nobody breaks a chest for nothing
        _dropCtxs.push_back({.spawnPoint = &chest,
                             .spawnIdx = i,
                             .dropType = holdsCoins ? StageDropType::Coin : StageDropType::Potion,
                             .amount = holdsCoins                              ? coins
                                       : row.dropType == ChestDropType::Potion ? row.amount
                                                                               : 1});
    }
}
void StageDropManager::AddPotionDropContext(SpawnPoint& point, int32_t spawnIdx, int32_t count) {
    // Has to be called before that spawn comes, for OnSpawn is where a plan finds its bearer.
    _dropCtxs.push_back({.spawnPoint = &point, .spawnIdx = spawnIdx, .dropType = StageDropType::Potion, .amount = count});
}

bool StageDropManager::HasDropType(StageDropType type) const {
    // Coins meant for chests have left the distributor and do not count here. Other types stay
    // true after they fell, since OnDied marks a plan but keeps it.
    if (type == StageDropType::Coin) return _goldDistributor.TotalGoldAmount() > 0;
    return std::ranges::any_of(_dropCtxs, [type](const DropCtx& drop) { return drop.dropType == type; });
}
int StageDropManager::RemainedStageObjectCount() const {
    return int(std::ranges::count_if(_remained, [](const auto& object) {
        return object && object->Type() != StageObjectType::Potion && object->CurPhase() < StageObject::Phase::Activating;
    }));
}
StageObject* StageDropManager::FirstPotion() const {
    const auto waits = [](const auto& object) {
        return object && object->Type() == StageObjectType::Potion && !object->IsActivated() &&
               object->CurPhase() < StageObject::Phase::Activating;
    };
    const auto found = std::ranges::find_if(_remained, waits);
    return found == _remained.end() ? nullptr : found->Get();
}

// ---- from one who falls ----

void StageDropManager::OnSpawn(SpawnPoint& point, int32_t spawnIdx, IActor& actor) {
    // All plans for this spawn go to the first of its actors: spawned is then set, and the others
    // with the same index find none.
    for (DropCtx& drop : _dropCtxs)
        if (!drop.spawned && drop.spawnPoint.Get() == &point && drop.spawnIdx == spawnIdx) {
            drop.spawned = true;
            drop.actor = &actor;
        }
    // Also for those without a plan, since the gold of the fallen is given out at their death.
    actor.Events().Died.Add(this, [this](IActor& who, IActor* killer) { OnDied(who, killer); });
}
void StageDropManager::OnDied(IActor& actor, IActor* killer) {
    const float radius = 2 * actor.Radius();
    for (DropCtx& drop : _dropCtxs) {
        if (drop.actor.Get() != &actor) continue;
        drop.dropped = true;
        // Forgotten, so that a second death of the same actor does not drop it again.
        drop.actor = nullptr;
        if (drop.dropType == StageDropType::Potion)
            for (int32_t i = 0; i < drop.amount; ++i) DropOwn(StageDropType::Potion, "Potion", actor, 1, 1, killer);
        if (drop.dropType == StageDropType::Coin) DropOwn(StageDropType::Coin, "Coin", actor, radius, drop.amount, killer);
        if (drop.dropType == StageDropType::Chest)
            DropOwn(StageDropType::Chest, ChestUtil::IsRare(*drop.chestReward) ? "RareChest" : "NormalChest", actor, radius, 1, killer);
    }
    // Its coins were taken from the distributor beforehand, so it has no part in those of the
    // fallen.
    if (actor.ActorType == ActorType::Chest) return;
    for (const int32_t coin : _goldDistributor.Run(actor.HasTag(EliteActor)))
        DropOwn(StageDropType::Coin, "Coin", actor, radius, coin, killer);
}

void StageDropManager::Drop(const char* name, const IActor& from, float radius, Func<void(StageObject&)> taken) {
    const Ptr<const Template> made = LoadAsset<const Template>(std::string("Prefab/StageObject/StageObject_") + name);
    GameObject* object = made ? &made->Instantiate(GetWorld()) : nullptr;
    StageObject* thing = object ? object->Get<StageObject>() : nullptr;
    if (!thing) return;
    const float angle = _scatter.NextFloat() * 2 * Pi, away = _scatter.NextFloat() * radius;
    const Vec3 to =
        PathFinder::SamplePosition(from.Position() + Vec3{exact::Cos(angle), 0, exact::Sin(angle)} * away, PathFinder::Anywhere);
    // Objects that are gone are cleared out here, so the list does not grow over a long battle.
    std::erase_if(_remained, [](const auto& known) { return !known; });
    _remained.push_back(thing);
    thing->Drop(from.Position(), to, [taken](StageObject& object, IActor*) { taken(object); });
}
void StageDropManager::DropOwn(StageDropType type, const char* name, const IActor& from, float radius, int32_t amount, Ref<IActor> killer) {
    if (!Stage::CurrentMode().CanDropStageObject(type)) return;
    Drop(name, from, radius, [this, type, amount, killer](StageObject& taken) {
        if (type == StageDropType::Potion) {
            // Held as a Ref, for the killer may be null, or gone by the time somebody takes the
            // potion. The event is his alone; the healing goes to the whole squad.
            if (killer) killer->Events().PotionGained(*killer);
            HealSquad();
        }
        GetEvent(type, amount, taken);
    });
}

void StageDropManager::HealSquad() const {
    const ActorGroup* heroes = Stage::PlayerGroup();
    const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
    if (!heroes || !rules) return;
    // Cut to whole numbers twice: MaxHp 1234.7 with a ratio of 0.1 gives 1234, then 123. The dead
    // get nothing.
    for (const auto& hero : heroes->Actors())
        if (hero && !hero->IsDead())
            hero->Exec(&UsePotionCmd::Create(*hero, float(int32_t(float(int32_t(hero->MaxHp())) * rules->potionRecoverRatio))));
}

}  // namespace game
