#pragma once

#include "core/RecordBasics.h"
#include "data/Enums.h"

namespace game {

enum class EquipSlotType : int32_t {
    None,
    NormalWeapon = 10,
    BodyArmor,
    HeadArmor,
    SubArmor,
    Accessory,
    Treasure,
    ExcWeapon,
    Talisman,
    RuneMain = 31,
    RuneSub1,
    RuneSub2,
    RuneSub3,
    ElStoneMain = 40,
    ElStoneSub1,
    ElStoneSub2,
    ElStoneSub3,
    ElStoneSub4,
    ElStoneSub5,
    ElStoneSub6,
    ElStoneSub7,
    Pet = 51
};
const EnumType* EnumNames(const EquipSlotType*);

enum class GameResourceOpType : int32_t { Reward, Cost, Nothing };
const EnumType* EnumNames(const GameResourceOpType*);

enum class GameResourceTag : int32_t {
    None,
    Hidden = 2,
    OnlySweep,
    PerfectRank,
    LimitedRaidReward = 20,
    EventBonusApplied = 30,
    RozoBonusReward = 40,
    ItemPick = 50,
    CustomItemCost = 60
};
const EnumType* EnumNames(const GameResourceTag*);

class MersenneTwister;
struct ActorAttrSchema;
struct ActorRewardGenData;
struct ActorSchema;
struct AwkSkillSchema;
struct ChessActorGotchaRewardGenData;
struct FoodAbilitySchema;
struct GameResourceData;
struct GotchaRewardGenData;
struct ItemData;
struct ItemLevelRangeData;
struct ItemOpChangeSchema;
struct ItemPotentialEnchantSchema;
struct ItemRewardGenData;
struct ItemSchema;
struct ItemSlotSchema;
struct PointRewardGenData;
struct RaceData;
struct RewardGenConstraintData;
struct RewardGenData;
struct SkillSchema;
struct Tuple2;

struct GameResourceData {
    int32_t type = 0;
    int32_t tag = 0;
    int32_t op = 0;
    int32_t stock = 0;
    int32_t point = 0;
    Ptr<ActorSchema> actor;
    Ptr<ItemSchema> item;
    int32_t gotchaId = 0;
    int32_t raceAndCostume = 0;
    int32_t guildSquare = 0;
    int32_t guildMark = 0;
    int32_t guildOrnament = 0;
    int32_t chessActorCardRace = 0;
    int32_t chessActorLevel = 0;
    int32_t chessActorGotchaItemType = 0;
    int32_t chessActorGotchaItemCount = 0;

    static const RecordType Type;
};

struct RewardGenData {
    int32_t type = 0;
    int32_t tag = 0;
    bool notSearchable = false;
    int32_t chance = 0;
    Ptr<RewardGenConstraintData> constraint;
    int32_t stock = 0;
    List<int32_t> stockPriceIncRate;
    Ptr<GameResourceData> price;
    Ptr<PointRewardGenData> point;
    Ptr<ItemRewardGenData> item;
    Ptr<ActorRewardGenData> actor;
    Ptr<GotchaRewardGenData> gotcha;
    Ptr<ChessActorGotchaRewardGenData> chessActorGotcha;
    int32_t raceAndCostume = 0;
    int32_t guildSquare = 0;
    int32_t guildMark = 0;
    int32_t guildOrnament = 0;
    int32_t groupInfo = 0;

    static const RecordType Type;

    // At most `count` rewards of one group are given; a group below 1 is none.
    int32_t getGroupId() const { return groupInfo >> 16; }
    int32_t getGroupCount() const { return groupInfo & 0xFFFF; }
    void setGroupInfo(int32_t id, int32_t count) { groupInfo = int32_t(uint32_t(id) << 16 | (uint32_t(count) & 0xFFFF)); }
};

struct RankRewardData {
    int32_t from = 0;
    int32_t to = 0;
    float fromPercent = 0;
    float toPercent = 0;
    List<Ptr<RewardGenData>> rewardGens;

    static const RecordType Type;

    /// `total` ranks are given; rank 0 is nobody's.
    bool IsInRank(int32_t rank, int32_t total) const;
    /// The first row that holds the rank; null when none does.
    static const RankRewardData* Find(const List<Ptr<RankRewardData>>& datas, int32_t rank, int32_t total);
};

struct ActorSchema {
    String _id = NilId;
    String teamId = NilId;
    int32_t race = 0;
    int32_t costume = 0;
    int32_t grade = 0;
    int32_t level = 0;
    int32_t exp = 0;
    int32_t encLevel = 0;
    int32_t encExp = 0;
    int32_t proficiency = 0;
    int32_t awkLevel = 0;
    bool isTempleOpened = false;
    int32_t runeCostLv = 1;
    List<Ptr<SkillSchema>> skills = Empty;
    List<Ptr<AwkSkillSchema>> awkSkills = Empty;
    List<Ptr<ActorAttrSchema>> attrs = Empty;
    int32_t satiety = 0;
    List<Ptr<FoodAbilitySchema>> foodAbils = Empty;
    int32_t hiredCnt = 0;
    int32_t helpCnt = 0;

    /// What the hero wears, one list for each equip preset; an item may stand in several. Items tell their slots (ItemSlotSchema).
    List<List<Ptr<ItemSchema>>> presetEquips;

    /// With copies of what it wears.
    Ptr<ActorSchema> Clone() const;
    const RaceData* CachedRaceData() const;  // null for an unknown race
    int32_t MaxLevel() const;                // for the awakening level

    /// Null outside the presets.
    List<Ptr<ItemSchema>>* GetPresetEquips(int32_t presetIdx);
    const List<Ptr<ItemSchema>>& GetPresetEquips(int32_t presetIdx) const;  // empty outside them
    /// Every item once.
    List<Ptr<ItemSchema>> GetAllPresetEquips() const;
    Ptr<ItemSchema> GetEquipItemById(std::string_view id, int32_t presetIdx) const;
    /// A preset without an item of its own in a slot doesn't borrow one, but items of preset 0 that stand in it count by their slot there.
    Ptr<ItemSchema> GetEquipItemSchemaAtSlot(int32_t slotType, int32_t presetIdx) const;
    int32_t GetEmptyEquipSlotForItemKindType(int32_t kindType, int32_t presetIdx, const List<int32_t>& excludes = {}) const;
    int32_t GetItemEquippedPresetIdx(std::string_view itemId) const;  // the lowest; -1: none
    /// Sets of which the preset has two items or more.
    List<int32_t> GetPresetEquipsItemSetTypes(int32_t presetIdx) const;
    /// Levels that the preset's items add to a skill; 0 while its slot is locked.
    int32_t CalcAppliedEquipItemSkillOpLevel(int32_t id, int32_t presetIdx) const;

    Ptr<SkillSchema> FindSkillById(int32_t skillId) const;
    Ptr<AwkSkillSchema> FindAwkSkill(int32_t skillType) const;
    Ptr<AwkSkillSchema> FindAwkSkillById(int32_t sid) const;
    Ptr<ActorAttrSchema> FindAttr(int32_t attrType) const;
    Ptr<FoodAbilitySchema> FindFoodAbil(int32_t abilType) const;

    static const RecordType Type;
};

struct ItemSchema {
    String _id = NilId;
    String teamId = NilId;
    String actorId = NilId;
    String guildId;
    int32_t type = 0;
    List<int32_t> heroes = Empty;
    int32_t heroBonus = 0;
    int32_t setBonus = 0;
    int32_t grade = 0;
    int32_t rarity = 0;
    int32_t level = 0;
    int32_t exp = 0;
    int32_t awkLevel = 0;
    int32_t awkMileage = 0;
    int32_t count = 0;
    List<Ptr<ItemSlotSchema>> slots = Empty;
    List<int32_t> ops = Empty;
    List<int32_t> sks = Empty;
    Ptr<ItemOpChangeSchema> opChange;
    Ptr<ItemPotentialEnchantSchema> potenEnc;
    bool locked = false;

    ItemSchema();
    const ItemData* CachedItemData() const;  // null for an unknown type
    int32_t CachedMaxLevel() const;          // by enchanting, at this rarity
    int64_t createdTime() const;             // ms since 1970, as its id tells
    bool IsEquipped() const { return !actorId.empty() && actorId != NilId; }
    bool MatchHeroBonusRequirement(int32_t actorRaceType) const { return heroes.Contains(actorRaceType); }
    /// What stacks has the rarity that its data say, whatever a server or a file says: to be called when an item comes in.
    void SettleRarity();
    /// Guild, heroes, their bonus and the lock stay.
    void Clear();
    bool IsNew() const;  // the player has not seen it yet

    static const RecordType Type;
};

struct RewardGenConstraintData {
    int32_t reqRaceType = 0;

    static const RecordType Type;
};

struct PointRewardGenData {
    int32_t min = 0;
    int32_t max = 0;
    int32_t raceType = 0;

    static const RecordType Type;
};

struct ItemRewardGenData {
    int32_t itemType = 0;
    int32_t potentialTableType = 0;
    List<Ptr<Tuple2>> itemGradeChances;
    List<Ptr<Tuple2>> itemRarityChances;
    List<Ptr<Tuple2>> itemAwkLevelChances;
    List<Ptr<ItemLevelRangeData>> itemLevelRanges;
    Ptr<Tuple2> heroNums;
    int32_t fixedHeroBonusType = 0;
    List<int32_t> fixedHeroes;
    int32_t numMin = 0;
    int32_t numMax = 0;
    int32_t randSeed = 0;
    int32_t fixedOpVal = 0;

    // Draws by the weights of the tables. An empty table draws nothing.
    int32_t SelectGrade(MersenneTwister& random) const;
    int32_t SelectRarity(MersenneTwister& random) const;
    int32_t SelectAwkLevel(MersenneTwister& random) const;
    int32_t SelectLevel(MersenneTwister& random) const;
    // What may come out; `clamp` keeps it to what the item can be.
    int32_t GetMinGrade() const;
    int32_t GetMaxGrade() const;
    int32_t GetMinRarity(bool clamp) const;
    int32_t GetMaxRarity(bool clamp) const;

    static const RecordType Type;
};

struct ActorRewardGenData {
    Ptr<ActorSchema> actor;

    static const RecordType Type;
};

struct GotchaRewardGenData {
    int32_t showType = 0;
    int32_t gotchaId = 0;

    static const RecordType Type;
};

struct ChessActorGotchaRewardGenData {
    int32_t gotchaItemType = 0;
    int32_t gotchaItemCount = 0;

    static const RecordType Type;
};

struct SkillSchema {
    int32_t level = 0;
    int32_t sid = 0;

    static const RecordType Type;
};

struct AwkSkillSchema {
    int32_t sid = 0;
    int32_t type = 0;

    static const RecordType Type;
};

struct ActorAttrSchema {
    int32_t type = 0;
    int32_t level = 0;

    static const RecordType Type;
};

struct FoodAbilitySchema {
    int32_t abilType = 0;
    int32_t amount = 0;

    static const RecordType Type;
};

struct ItemSlotSchema {
    int32_t preset = 0;
    int32_t slot = 0;

    static const RecordType Type;
};

struct ItemOpChangeSchema {
    int32_t dur = -1;
    int32_t chargeCnt = 0;
    List<int32_t> changedOps;
    bool useMileage = false;
    int32_t lastTargetIdx = -1;
    int32_t fixedIdx = -1;
    int32_t mileage = 0;

    static const RecordType Type;
};

struct ItemPotentialEnchantSchema {
    int32_t dur = -1;
    int32_t chargeCnt = 0;

    static const RecordType Type;
};

struct ItemLevelRangeData {
    int32_t chance = 0;
    Ptr<Tuple2> levelRange;

    static const RecordType Type;
};

}  // namespace game
