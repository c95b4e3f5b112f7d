/*
 * Fills in generator records, the static descriptions of what may be won, and answers questions
 * about them for displays. The builders go through Make for the shared fields and then attach one
 * payload, such as points, an item or a gacha; RewardMaker later looks at which payload is there.
 * The list helpers append what a builder returns. Reading goes the other way: a generator is
 * turned into something to show, looked up by rank, or followed through gacha tables down to the
 * units in them.
 */
#include "account/economy/RewardGenDataUtil.h"

#include "account/economy/RewardMaker.h"
#include "account/economy/RewardSources.h"
#include "account/item/ItemSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "engine/record/Copy.h"

namespace game {

using Util = RewardGenDataUtil;
using Gen = Util::Gen;
using Gens = Util::Gens;
using enum GameResourceType;

namespace {

// Fits the roll in RewardMaker, where the remainder of a division by 1000 has to be below the
// chance: it is at most 999, so 1000 passes each time.
constexpr int32_t Always = 1000;

// The group defaults of 0 leave a generator outside any group, since RewardMaker groups from id 1
// up. The constraint is kept by pointer, not cloned, so generators built with the same one share
// it.
Gen Make(GameResourceType type, int32_t chance, GameResourceTag tag = GameResourceTag::None, int32_t groupId = 0, int32_t groupCnt = 0,
         const Ptr<RewardGenConstraintData>& constraint = nullptr) {
    const Gen gen = std::make_shared<RewardGenData>();
    gen->type = int32_t(type);
    gen->chance = chance;
    gen->tag = int32_t(tag);
    gen->constraint = constraint;
    gen->setGroupInfo(groupId, groupCnt);
    return gen;
}

// A seed of -1 lets the item be rolled from the caller's random numbers. An option value of -1
// leaves the options as rolled, because RewardMaker overwrites them only when it is above 0.
Ptr<ItemRewardGenData> MakeItem(int32_t itemType, Tuple2 numRange) {
    const auto item = std::make_shared<ItemRewardGenData>();
    item->itemType = itemType;
    item->numMin = numRange.x;
    item->numMax = numRange.y;
    item->randSeed = -1;
    item->fixedOpVal = -1;
    return item;
}

// Goes depth first and hands one visited list down through the recursion. Null entries are
// skipped. Without balance data, or when the lookup finds nothing, a gacha can't be opened, but
// the functor still gets it.
void Traverse(const Gens& gens, const Func<void(const RewardGenData&)>& functor, List<int32_t>& visited) {
    const GotchaBalanceData* gotchas = BalanceManager::GetGotchaBalanceData();
    const auto intoTable = [&](const Ptr<GotchaUnitTableData>& table) {
        if (!table) return;
        for (const auto& pack : table->groupPacks)
            for (const auto& group : pack->groups) Traverse(group->units, functor, visited);
    };
    for (const Gen& gen : gens) {
        if (!gen) continue;
        const GotchaData* gotcha =
            gotchas && gen->type == int32_t(Gotcha) && gen->gotcha ? gotchas->FindGotchaData(gen->gotcha->gotchaId) : nullptr;
        if (gotcha && !visited.Contains(gotcha->gotchaId)) {
            // Noted before its tables are opened: a gacha that leads back to itself would
            // otherwise recurse without end.
            visited.push_back(gotcha->gotchaId);
            intoTable(gotcha->table);
            // Without guarantee chances the guarantee table is left out, even if one is set.
            if (!gotcha->guaranteeChances.empty()) intoTable(gotcha->guaranteeTable);
        }
        // Runs for repeats too: a gacha listed twice is reported twice, though its contents come
        // just once.
        functor(*gen);
    }
}

}  // namespace

// ---- builders ----

Gen Util::CreatePointRange(GameResourceType type, int32_t amountMin, int32_t amountMax, int32_t raceType, GameResourceTag tag,
                           int32_t groupId, int32_t groupCnt, const Ptr<RewardGenConstraintData>& constraint) {
    // Points take no chance, so they carry 1000. In a group with more candidates than places the
    // lowest chances get in first, which puts points behind rarer entries.
    const Gen gen = Make(type, Always, tag, groupId, groupCnt, constraint);
    gen->point = std::make_shared<PointRewardGenData>(PointRewardGenData{amountMin, amountMax, raceType});
    return gen;
}
Gen Util::CreateMaterial(int32_t dropChance, int32_t itemType, Tuple2 numRange, GameResourceTag tag, int32_t groupId, int32_t groupCnt,
                         const Ptr<RewardGenConstraintData>& constraint) {
    const Gen gen = Make(Item, dropChance, tag, groupId, groupCnt, constraint);
    gen->item = MakeItem(itemType, numRange);
    return gen;
}

Gen Util::CreateFixedOpEquipment(int32_t dropChance, int32_t itemType, const Chances& itemGradeChances, const Chances& itemRarityChances,
                                 const Ptr<Tuple2>& itemLevelRange, const Ptr<Tuple2>& heroNums, const List<int32_t>& fixedHeroes,
                                 int32_t randSeed, int32_t fixedOpVal, GameResourceTag tag, int32_t potentialTableType, int32_t groupId,
                                 int32_t groupCnt) {
    // A single range travels on as a list of one, a null range as an empty list.
    List<Ptr<ItemLevelRangeData>> ranges;
    if (itemLevelRange) {
        const auto range = std::make_shared<ItemLevelRangeData>();
        range->levelRange = itemLevelRange;
        ranges.push_back(range);
    }
    const Gen gen = CreateEquipmentMultipleLevelRange(dropChance, itemType, itemGradeChances, itemRarityChances, ranges, heroNums,
                                                      fixedHeroes, randSeed, tag, potentialTableType, groupId, groupCnt);
    // Has to come after the call, which sets the field to 0. CreateEquipment passes -1 here, which
    // like 0 leaves the rolled options alone.
    gen->item->fixedOpVal = fixedOpVal;
    return gen;
}
Gen Util::CreateEquipmentMultipleLevelRange(int32_t dropChance, int32_t itemType, const Chances& itemGradeChances,
                                            const Chances& itemRarityChances, const List<Ptr<ItemLevelRangeData>>& itemLevelRanges,
                                            const Ptr<Tuple2>& heroNums, const List<int32_t>& fixedHeroes, int32_t randSeed,
                                            GameResourceTag tag, int32_t potentialTableType, int32_t groupId, int32_t groupCnt) {
    const Gen gen = Make(Item, dropChance, tag, groupId, groupCnt);
    gen->item = MakeItem(itemType, {1, 1});
    ItemRewardGenData& item = *gen->item;
    item.itemGradeChances = itemGradeChances;
    item.itemRarityChances = itemRarityChances;
    // The generator gets its own range records and hero numbers, so one list can serve several
    // builders without them sharing these.
    for (const Ptr<ItemLevelRangeData>& range : itemLevelRanges) item.itemLevelRanges.push_back(Clone(range));
    item.heroNums = Clone(heroNums);
    item.fixedHeroes = fixedHeroes;
    item.randSeed = randSeed;
    item.fixedOpVal = 0;
    item.potentialTableType = potentialTableType;
    return gen;
}

// The schema is held by pointer and stays shared with the caller. MakeActor in RewardMaker and
// ToActorSchema both clone it on the way out, so changing a won actor doesn't change the
// generator's.
Gen Util::CreateActor(int32_t dropChance, const Ptr<ActorSchema>& actor, GameResourceTag tag, int32_t groupId, int32_t groupCnt) {
    const Gen gen = Make(Actor, dropChance, tag, groupId, groupCnt);
    gen->actor = std::make_shared<ActorRewardGenData>();
    gen->actor->actor = actor;
    return gen;
}
Gen Util::CreateGotcha(GotchaShowType showType, int32_t dropChance, int32_t gotchaId, GameResourceTag tag, int32_t groupId,
                       int32_t groupCnt) {
    const Gen gen = Make(Gotcha, dropChance, tag, groupId, groupCnt);
    gen->gotcha = std::make_shared<GotchaRewardGenData>(GotchaRewardGenData{int32_t(showType), gotchaId});
    return gen;
}
// A ticket is a material whose item type is derived from the gacha's id. Its generator is of type
// Item, so HasGotcha doesn't count it and the traversal doesn't open the gacha behind it.
Gen Util::CreateGotchaTicket(int32_t dropChance, int32_t gotchaId, Tuple2 numRange, GameResourceTag tag, int32_t groupId, int32_t groupCnt,
                             const Ptr<RewardGenConstraintData>& constraint) {
    return CreateMaterial(dropChance, ItemTypeUtil::ToGotchaTicketType(gotchaId), numRange, tag, groupId, groupCnt, constraint);
}
// An id of 0 reads as no payload, here and in the guild builders below: MakeGameResource tests
// these ids against 0 and makes nothing when no other payload is set.
Gen Util::CreateCostume(int32_t dropChance, int32_t raceAndCostume) {
    const Gen gen = Make(Costume, dropChance);
    gen->raceAndCostume = raceAndCostume;
    return gen;
}
Gen Util::CreateGuildSquare(int32_t dropChance, int32_t guildSquare) {
    const Gen gen = Make(GuildSquare, dropChance);
    gen->guildSquare = guildSquare;
    return gen;
}
Gen Util::CreateGuildMark(int32_t dropChance, int32_t guildMark) {
    const Gen gen = Make(GuildMark, dropChance);
    gen->guildMark = guildMark;
    return gen;
}
Gen Util::CreateGuildOrnament(int32_t dropChance, int32_t guildOrnament) {
    const Gen gen = Make(GuildOrnament, dropChance);
    gen->guildOrnament = guildOrnament;
    return gen;
}

Gens& Util::AddMaterial(Gens& gens, int32_t dropChance, int32_t itemType, Tuple2 numRange, GameResourceTag tag) {
    gens.push_back(CreateMaterial(dropChance, itemType, numRange, tag));
    return gens;
}
Gens& Util::AddNotSearchableMaterial(Gens& gens, int32_t dropChance, int32_t itemType, Tuple2 numRange, GameResourceTag tag) {
    // AddMaterial answers the same list, so back() is the entry just appended.
    AddMaterial(gens, dropChance, itemType, numRange, tag).back()->notSearchable = true;
    return gens;
}
Gens& Util::AddGotchaTicket(Gens& gens, int32_t dropChance, int32_t gotchaId, Tuple2 numRange, GameResourceTag tag) {
    return AddMaterial(gens, dropChance, ItemTypeUtil::ToGotchaTicketType(gotchaId), numRange, tag);
}
Gens& Util::AddCostume(Gens& gens, int32_t dropChance, int32_t raceAndCostume) {
    gens.push_back(CreateCostume(dropChance, raceAndCostume));
    return gens;
}
Gens& Util::AddCostume(Gens& gens, int32_t dropChance, int32_t raceType, int32_t costumeType) {
    // Packs both into one number: race 3 with costume 2 becomes 2000003. The race must stay within
    // 0 to 999999, or it runs into the costume's digits.
    return AddCostume(gens, dropChance, raceType + costumeType * 1000000);
}

// ---- questions ----

bool Util::HasGotcha(const Gens& gens) {
    // Only the list's own entries count; tables of other gachas aren't searched.
    for (const Gen& gen : gens)
        if (gen && gen->type == int32_t(Gotcha)) return true;
    return false;
}

// Needs gen.item, which ToItemSchemaList checks before it calls. A material is shown with its
// largest count, so a range of 3 to 5 gives 5. Equipment is really made when it has a seed, and
// otherwise put together from the values picked below.
Ptr<ItemSchema> Util::ToItemSchema(const RewardGenData& gen) {
    const ItemRewardGenData& item = *gen.item;
    if (!ItemTypeUtil::IsEquipment(item.itemType)) return ItemSchemaUtil::CreateMaterial(item.itemType, item.numMax);
    // A constant seed, so what CreateDefaultEquipment draws from it starts with the same numbers
    // on each call.
    MersenneTwister random(0);
    if (item.randSeed != -1) return RewardMaker::MakeGameResource(gen, {}, random)->item;  // the seed makes it the same every time

    EquipmentParam best;
    best.itemType = item.itemType;
    best.grade = item.itemGradeChances.empty() ? 1 : item.GetMaxGrade();
    best.rarity = item.itemRarityChances.empty() ? 1 : item.GetMaxRarity(false);
    // The upper end of the first range: {10, 20} gives level 20. Without a range the level keeps
    // the default of EquipmentParam.
    if (!item.itemLevelRanges.empty() && item.itemLevelRanges[0]->levelRange) best.level = item.itemLevelRanges[0]->levelRange->y;
    if (!item.itemAwkLevelChances.empty()) best.awkLevel = item.itemAwkLevelChances[0]->x;
    return RewardSources::current->CreateDefaultEquipment(best, random);
}
List<Ptr<ItemSchema>> Util::ToItemSchemaList(const Gens& gens) {
    // Entries that are null, of another type or without an item payload are dropped, so positions
    // here don't line up with those in gens.
    List<Ptr<ItemSchema>> items = Empty;
    for (const Gen& gen : gens)
        if (gen && gen->type == int32_t(Item) && gen->item) items.push_back(ToItemSchema(*gen));
    return items;
}
// Needs both the actor payload and the schema in it. The clone is the caller's to change.
Ptr<ActorSchema> Util::ToActorSchema(const RewardGenData& gen) { return gen.actor->actor->Clone(); }
int32_t Util::ToPoint(const RewardGenData& gen, GameResourceType type) {
    return gen.type == int32_t(type) && gen.point ? gen.point->max : 0;
}

// ---- rewards of ranks ----

Gens Util::GetRewardGens(const List<Ptr<RankRewardData>>& datas, int32_t rank, int32_t total) {
    const RankRewardData* row = RankRewardData::Find(datas, rank, total);
    return row ? row->rewardGens : nullptr;
}
void Util::AddRewardGens(List<Ptr<RankRewardData>>& datas, int32_t from, int32_t to, const Gens& rewardGens) {
    // The first two fields are bounds by rank, the next two bounds by percent. The pair that isn't
    // used stays 0; AddPercentRewardGens fills them the other way round.
    datas.push_back(std::make_shared<RankRewardData>(RankRewardData{from, to, 0, 0, rewardGens}));
}
void Util::AddPercentRewardGens(List<Ptr<RankRewardData>>& datas, float from, float to, const Gens& rewardGens) {
    datas.push_back(std::make_shared<RankRewardData>(RankRewardData{0, 0, from, to, rewardGens}));
}

void Util::TraverseAllRewardGens(const Gens& rewardGenDatas, const Func<void(const RewardGenData&)>& functor) {
    // Fresh for each call, so a gacha opened in one traversal is opened again in the next.
    List<int32_t> visited = Empty;
    Traverse(rewardGenDatas, functor, visited);
}

}  // namespace game
