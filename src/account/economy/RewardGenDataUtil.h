#pragma once

#include "data/GotchaRecords.h"
#include "data/RewardRecords.h"
#include "engine/base/Func.h"

namespace game {

class MersenneTwister;

/// Builds, reads and walks reward generators. A generator is static data: RewardMaker makes the rewards themselves.
///
/// Chances are in thousandths. What a builder doesn't ask for isn't set; `groupId` and `groupCnt` see RewardGenData::setGroupInfo.
class RewardGenDataUtil {
public:
    using Gen = Ptr<RewardGenData>;
    using Gens = List<Ptr<RewardGenData>>;
    using Chances = List<Ptr<Tuple2>>;  // value, weight

    // ---- points and materials ----
    static Gen CreatePoint(GameResourceType type, int32_t amount, int32_t raceType = 0, GameResourceTag tag = GameResourceTag::None,
                           int32_t groupId = 0, int32_t groupCnt = 0, const Ptr<RewardGenConstraintData>& constraint = nullptr) {
        return CreatePointRange(type, amount, amount, raceType, tag, groupId, groupCnt, constraint);
    }
    static Gen CreatePointRange(GameResourceType type, int32_t amountMin, int32_t amountMax, int32_t raceType = 0,
                                GameResourceTag tag = GameResourceTag::None, int32_t groupId = 0, int32_t groupCnt = 0,
                                const Ptr<RewardGenConstraintData>& constraint = nullptr);
    static Gen CreateMaterial(int32_t dropChance, int32_t itemType, Tuple2 numRange, GameResourceTag tag = GameResourceTag::None,
                              int32_t groupId = 0, int32_t groupCnt = 0, const Ptr<RewardGenConstraintData>& constraint = nullptr);

    // ---- equipment: rolled from `randSeed`, or from the drawer's generator when that is -1 ----
    static Gen CreateEquipment(int32_t dropChance, int32_t itemType, const Chances& itemGradeChances, const Chances& itemRarityChances,
                               const Ptr<Tuple2>& itemLevelRange, const Ptr<Tuple2>& heroNums, const List<int32_t>& fixedHeroes,
                               int32_t randSeed = -1, GameResourceTag tag = GameResourceTag::None, int32_t potentialTableType = 0,
                               int32_t groupId = 0, int32_t groupCnt = 0) {
        return CreateFixedOpEquipment(dropChance, itemType, itemGradeChances, itemRarityChances, itemLevelRange, heroNums, fixedHeroes,
                                      randSeed, -1, tag, potentialTableType, groupId, groupCnt);
    }
    /// All its options are of that strength, in thousandths.
    static Gen CreateFixedOpEquipment(int32_t dropChance, int32_t itemType, const Chances& itemGradeChances,
                                      const Chances& itemRarityChances, const Ptr<Tuple2>& itemLevelRange, const Ptr<Tuple2>& heroNums,
                                      const List<int32_t>& fixedHeroes, int32_t randSeed, int32_t fixedOpVal,
                                      GameResourceTag tag = GameResourceTag::None, int32_t potentialTableType = 0, int32_t groupId = 0,
                                      int32_t groupCnt = 0);
    static Gen CreateEquipmentMultipleLevelRange(int32_t dropChance, int32_t itemType, const Chances& itemGradeChances,
                                                 const Chances& itemRarityChances, const List<Ptr<ItemLevelRangeData>>& itemLevelRanges,
                                                 const Ptr<Tuple2>& heroNums, const List<int32_t>& fixedHeroes, int32_t randSeed = -1,
                                                 GameResourceTag tag = GameResourceTag::None, int32_t potentialTableType = 0,
                                                 int32_t groupId = 0, int32_t groupCnt = 0);

    // ---- all else ----
    static Gen CreateActor(int32_t dropChance, const Ptr<ActorSchema>& actor, GameResourceTag tag = GameResourceTag::None,
                           int32_t groupId = 0, int32_t groupCnt = 0);
    static Gen CreateGotcha(GotchaShowType showType, int32_t dropChance, int32_t gotchaId, GameResourceTag tag = GameResourceTag::None,
                            int32_t groupId = 0, int32_t groupCnt = 0);
    static Gen CreateGotchaTicket(int32_t dropChance, int32_t gotchaId, Tuple2 numRange, GameResourceTag tag = GameResourceTag::None,
                                  int32_t groupId = 0, int32_t groupCnt = 0, const Ptr<RewardGenConstraintData>& constraint = nullptr);
    static Gen CreateCostume(int32_t dropChance, int32_t raceAndCostume);
    static Gen CreateGuildSquare(int32_t dropChance, int32_t guildSquare);
    static Gen CreateGuildMark(int32_t dropChance, int32_t guildMark);
    static Gen CreateGuildOrnament(int32_t dropChance, int32_t guildOrnament);

    // ---- the same, appended to a list, which they answer: AddMaterial(gens, 1000, type, {3, 5}) ----
#define ADD(Thing)                                      \
    template <class... Args>                            \
    static Gens& Add##Thing(Gens& gens, Args... args) { \
        gens.push_back(Create##Thing(args...));         \
        return gens;                                    \
    }
    ADD(Point)
    ADD(PointRange)
    ADD(Equipment)
    ADD(FixedOpEquipment)
    ADD(Actor)
    ADD(Gotcha)
#undef ADD
    static Gens& AddMaterial(Gens& gens, int32_t dropChance, int32_t itemType, Tuple2 numRange,
                             GameResourceTag tag = GameResourceTag::None);
    /// Nobody is told that it can be found there.
    static Gens& AddNotSearchableMaterial(Gens& gens, int32_t dropChance, int32_t itemType, Tuple2 numRange,
                                          GameResourceTag tag = GameResourceTag::None);
    static Gens& AddGotchaTicket(Gens& gens, int32_t dropChance, int32_t gotchaId, Tuple2 numRange,
                                 GameResourceTag tag = GameResourceTag::None);
    static Gens& AddCostume(Gens& gens, int32_t dropChance, int32_t raceAndCostume);
    static Gens& AddCostume(Gens& gens, int32_t dropChance, int32_t raceType, int32_t costumeType);

    // ---- questions ----
    static bool HasGotcha(const Gens& gens);
    /// What displays show for an item generator: the best that can come out of it.
    static Ptr<ItemSchema> ToItemSchema(const RewardGenData& gen);
    static List<Ptr<ItemSchema>> ToItemSchemaList(const Gens& gens);
    static Ptr<ActorSchema> ToActorSchema(const RewardGenData& gen);
    static int32_t ToPoint(const RewardGenData& gen, GameResourceType type);  // the most; 0 for other types

    // ---- rewards of ranks ----
    /// Null when the rank gets none.
    static Gens GetRewardGens(const List<Ptr<RankRewardData>>& datas, int32_t rank, int32_t total);
    static void AddRewardGens(List<Ptr<RankRewardData>>& datas, int32_t from, int32_t to, const Gens& rewardGens);
    static void AddPercentRewardGens(List<Ptr<RankRewardData>>& datas, float from, float to, const Gens& rewardGens);

    /// Every generator that the list leads to: what a gacha can give comes before the gacha itself. Each gacha is looked into once.
    static void TraverseAllRewardGens(const Gens& rewardGenDatas, const Func<void(const RewardGenData&)>& functor);
};

}  // namespace game
