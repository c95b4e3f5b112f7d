/*
 * Finds numbers and names in the tables, and in the story if there is one, that point to something
 * that doesn't exist. A constant table says which members of which record types point, and to
 * what. Search first gathers what exists into sets, one for each kind of target, then walks the
 * records and tests the pointing members against them. The sets must be full before the walk, or
 * good references would be reported. Points of the world map are named by two numbers, so they get
 * a walk of their own at the end.
 */
#include <map>
#include <set>
#include <unordered_set>

#include "account/adventure/AdventureCoreData.h"
#include "core/SystemLanguageUtil.h"
#include "data/AchievementRecords.h"
#include "data/AdventureRecords.h"
#include "data/ArenaRecords.h"
#include "data/ChessRecords.h"
#include "data/EventRecords.h"
#include "data/GotchaRecords.h"
#include "data/GuildRecords.h"
#include "data/HeroRecords.h"
#include "data/InnRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/ManorRecords.h"
#include "data/MissionRecords.h"
#include "data/RaceUtil.h"
#include "data/ShopRecords.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"
#include "data/tables/SceneTables.h"
#include "tools/content/data/SourceRows.h"
#include "tools/content/made/Scenes.h"

namespace content {
namespace {

using namespace game;

/// What a number or a name in a row can mean.
enum class To {
    // Each value is an index into Names and into the sets of Search. A new one goes before Count,
    // with its name at the same place in Names.
    Race,
    Costume,  // race and costume in one number
    Skill,
    Item,
    HeroBonus,
    SetBonus,
    ExclusiveBonus,
    RuneBonus,
    TalismanBonus,
    PotentialTable,
    Draw,
    Achievement,
    AchievementSet,
    Stage,
    Area,
    Mission,
    Manor,
    Shop,
    CashProduct,
    QuestPack,
    // Quests and their groups are known from the story alone; no table adds to them.
    Quest,
    QuestGroup,
    // Means the race number of a row in the chess table. A race without such a row is no piece.
    Piece,
    GuildMark,
    GuildSquare,
    GuildOrnament,
    Fortress,
    Attendance,
    SeasonPass,
    Scene,
    Language,  // of texts, by its code
    // Not a target but the number of those above. It sizes the arrays, so it has to stay last.
    Count
};
// What a fault calls each target, in the order of To. Two names that changed places would still
// compile and put the wrong word into messages.
constexpr const char* Names[] = {"race",
                                 "costume",
                                 "skill",
                                 "item",
                                 "hero bonus",
                                 "set bonus",
                                 "exclusive bonus",
                                 "rune bonus",
                                 "talisman bonus",
                                 "potential table",
                                 "draw",
                                 "achievement",
                                 "achievement set",
                                 "stage",
                                 "area",
                                 "mission",
                                 "manor",
                                 "shop",
                                 "product",
                                 "special quest",
                                 "quest",
                                 "group of quests",
                                 "chess unit",
                                 "guild mark",
                                 "guild square",
                                 "guild ornament",
                                 "fortress",
                                 "attendance event",
                                 "season pass",
                                 "scene",
                                 "language"};
// Catches a name too many or too few, but not one in the wrong place.
static_assert(std::size(Names) == size_t(To::Count));

/// Which members point, and where to. "member.y" is one side of its pairs, "member.keys" what a dictionary is asked by.
struct Pointer {
    // The names in members are parted by single spaces. Two spaces in a row would give an empty
    // name, which is then looked up like the others.
    const char *record, *members;
    To to;
};
// A record may have several lines, and the members on one line share their target. The names are
// checked when the program runs: an unknown record in the constructor of Search, an unknown member
// in PointersOf, once a record of that type comes by.
constexpr Pointer pointers[] = {
    {"AchievementBalanceData", "chessEventAchievementSetTypes", To::AchievementSet},
    {"AchievementCondData", "areaId", To::Area},
    {"AchievementCondData", "completedAchievementIds", To::Achievement},
    {"AchievementCondData", "gotchaIds", To::Draw},
    {"AchievementCondData", "itemType", To::Item},
    {"AchievementCondData", "manorType", To::Manor},
    {"AchievementCondData", "missionType", To::Mission},
    {"AchievementCondData", "raceType subRaceType", To::Race},
    {"AchievementCondData", "shopTypes", To::Shop},
    {"AchievementCondData", "specialQuestPackType", To::QuestPack},
    {"AchievementSetData", "achievementGroups", To::Achievement},
    {"ActorAttrData", "refSkillType", To::Skill},
    {"ActorAttrData", "reqAidsByLevel", To::Achievement},
    {"ActorAwakeningConditionData", "aid", To::Achievement},
    {"ActorAwakeningConditionData", "questName", To::Quest},
    {"ActorAwakeningData", "stageIdAndCustomLayoutsByLevel.x", To::Stage},
    {"ActorFoodData", "race", To::Race},
    {"ActorParameterTableRaceData", "raceType", To::Race},
    {"ActorSchema", "race", To::Race},
    {"AdventureAreaData", "repeatQuestLeaderRaceTypeHexp repeatQuestLeaderRaceTypeGold repeatQuestLeaderRaceTypeItem", To::Race},
    {"AdventureData", "defaultActorRaceList", To::Race},
    {"AlchemyData", "itemType", To::Item},
    {"ArenaBalanceData", "excludeGotchaIds", To::Draw},
    {"ArenaSupplyData", "raceType", To::Race},
    {"AwkSkillCategoryData", "skillTypes", To::Skill},
    {"CashShopProductData", "unlockSeasonPassType", To::SeasonPass},
    {"ChessActorGotchaRewardGenData", "gotchaItemType", To::Item},
    {"ChessActorRewardTicketData", "costItemType", To::Item},
    {"ChessActorRewardTicketUnitData", "race", To::Piece},
    {"ChessActorSchema", "race", To::Piece},
    {"ChessAiPresetData.Unit", "race", To::Piece},
    {"ChessRaceData", "race orgRace", To::Race},
    {"EllaDefenseData", "mobRaceType", To::Race},
    {"EntityActionSpeechTargetData", "raceVar", To::Costume},
    {"EntityAppearanceData", "raceVar", To::Costume},
    {"EquipCollectionEquipGroupData", "itemTypes", To::Item},
    {"EquipCollectionTabData", "tabItemTypes", To::Item},
    {"FoodBalanceData", "foodCategoryMap.keys", To::Item},
    {"GameResourceData", "chessActorCardRace", To::Piece},
    {"GameResourceData", "chessActorGotchaItemType", To::Item},
    {"GameResourceData", "gotchaId", To::Draw},
    {"GameResourceData", "guildMark", To::GuildMark},
    {"GameResourceData", "guildOrnament", To::GuildOrnament},
    {"GameResourceData", "guildSquare", To::GuildSquare},
    {"GameResourceData", "raceAndCostume", To::Costume},
    {"GotchaData", "selectableHeroCandidates", To::Race},
    {"GotchaRewardGenData", "gotchaId", To::Draw},
    {"GuideData", "urlByLanguage.keys", To::Language},
    {"GuildBalanceData", "activeGuildMarks defaultGuildMarks", To::GuildMark},
    {"GuildBalanceData", "activeGuildOrnaments", To::GuildOrnament},
    {"GuildBalanceData", "activeGuildSquares defaultGuildSquares", To::GuildSquare},
    {"GuildFortressUnitData", "raceType", To::Race},
    {"GuildWarOccupyRewardData", "types", To::Fortress},
    {"InnRelationCondData", "questName", To::Quest},
    {"InnRelationCondData", "race", To::Race},
    {"InnRelationData", "race", To::Race},
    {"ItemAwakeningItemData", "itemType", To::Item},
    {"ItemCraftCondData", "aid", To::Achievement},
    {"ItemCraftData", "targetItemType selectableItemTypes customItemCostTypes", To::Item},
    {"ItemData", "exclusiveBonusType", To::ExclusiveBonus},
    {"ItemData", "exclusiveRaceType runeReqHeroTypes talismanReqHeroTypes elStoneReqHeroTypes petRaceType", To::Race},
    {"ItemData", "heroBonusTypes", To::HeroBonus},
    {"ItemData", "runeBonusType", To::RuneBonus},
    {"ItemData", "setBonusTypes", To::SetBonus},
    {"ItemData", "talismanBonusType", To::TalismanBonus},
    {"ItemDisassembleData", "targetItemType", To::Item},
    {"ItemElStoneBonusData", "itemType", To::Item},
    {"ItemExclusiveOpData", "skillType", To::Skill},
    {"ItemHeroBonusData", "reqHeroRaceTypes", To::Race},
    {"ItemOpChangeData", "specialOpChangeCostsByItemTypes.keys normalOpChangeCostsByItemTypes.keys", To::Item},
    {"ItemPotentialEnchantItemData", "itemType", To::Item},
    {"ItemRewardGenData", "fixedHeroBonusType", To::HeroBonus},
    {"ItemRewardGenData", "fixedHeroes", To::Race},
    {"ItemRewardGenData", "itemType", To::Item},
    {"ItemRewardGenData", "potentialTableType", To::PotentialTable},
    {"ItemRuneOpData", "skillType", To::Skill},
    {"ItemSchema", "heroes", To::Race},
    {"ItemSchema", "type", To::Item},
    {"ItemTalismanOpData", "skillType", To::Skill},
    {"ItemUpgradeData", "matItemType", To::Item},
    {"JumpingEventEquipSetData", "raceType", To::Race},
    {"MailSubRewardCondData", "race", To::Race},
    {"ManorDegreeData", "stageId", To::Stage},
    {"MercenaryData", "raceType", To::Race},
    {"MissionData", "questName", To::Quest},
    {"MissionData", "stageIdsByDegree", To::Stage},
    {"MobDivisionTargetData", "race", To::Race},
    {"PromoData", "packageIds", To::CashProduct},
    {"PromoData", "raceAndCostumeTypes", To::Costume},
    {"PromoData", "urlByLanguage.keys", To::Language},
    {"QuestData", "rewardAchievementId", To::Achievement},
    {"QuestObjectiveTargetData", "rewardAchievementId", To::Achievement},
    {"RaceData", "awkDefaultSkillList.y", To::Skill},
    {"RaceData", "sideKickRaceTypes overrideModelRaceType", To::Race},
    {"RaceData.CostumeCondData", "aid", To::Achievement},
    {"RaceData.CostumeCondData", "questName", To::Quest},
    {"RaceData.SkillData", "skillType", To::Skill},
    {"RaidRequirementData", "actorRaceType", To::Race},
    {"RaidRequirementData", "aid", To::Achievement},
    {"RankObjectiveData", "actorRaceType", To::Race},
    {"RecommendedEquipData", "heroType", To::Race},
    {"RewardGenConstraintData", "reqRaceType", To::Race},
    {"RewardGenData", "guildMark", To::GuildMark},
    {"RewardGenData", "guildOrnament", To::GuildOrnament},
    {"RewardGenData", "guildSquare", To::GuildSquare},
    {"RewardGenData", "raceAndCostume", To::Costume},
    {"RotationHeroData", "race", To::Race},
    {"RozoSupportAccumBonusRewardData", "gotchaId", To::Draw},
    {"SeasonPassData", "cashShopProductId", To::CashProduct},
    {"ShopForceOpenCond", "questName", To::Quest},
    {"ShopRewardGroupUnlockCond", "areaId", To::Area},
    {"ShopRewardGroupUnlockCond", "race", To::Race},
    {"SkillSummonOpData", "raceType", To::Race},
    {"SpawnSetData", "reqPlayerRaceTypes", To::Race},
    {"SpawnUnitData", "raceType", To::Race},
    {"SpecialDailyRewardGroupData", "types", To::Attendance},
    {"SpecialGotchaBonusData", "gotchaId", To::Draw},
    {"SpecialGotchaBonusGroupData", "gotchaId", To::Draw},
    {"SpecialGotchaGroupData", "gotchaIds", To::Draw},
    {"SpecialQuestCandidateData", "questName", To::QuestGroup},
    {"SpecialQuestMatrixRowData", "questPackTypes", To::QuestPack},
    {"SpecialQuestPackCondData", "achievementId", To::Achievement},
    {"SpecialQuestPackCondData", "questName", To::Quest},
    {"SpecialQuestPackData", "clientRaceType", To::Race},
    {"SpecialQuestRewardData", "stepQuestName", To::Quest},
    {"SpecialQuestStoryData", "race", To::Race},
    {"SpecialQuestStoryPackData", "packType", To::QuestPack},
    {"SpecialShopExtendProductData", "extendedShopType orgShopType", To::Shop},
    {"SpecialShopPackageProductData", "cashShopProductId", To::CashProduct},
    {"SquadConstraint", "raceTypesFilter", To::Race},
    {"SurvivalPvpGimmickCannonData", "race", To::Race},
    {"SurvivalPvpGimmickDamageAreaData", "race", To::Race},
    {"SurvivalPvpGimmickTrapData", "race", To::Race},
    {"SurvivalPvpGimmickWorldBossData", "race", To::Race},
    {"SurvivalPvpMonsterData", "raceType", To::Race},
    {"TowerData", "raceType", To::Race},
    {"UnlockCondData", "questName", To::Quest},
    {"WorldBossDifficultyData", "stageId", To::Stage},
    {"WorldBossDifficultyData.ItemAmountPerStep", "itemType", To::Item},
    {"WorldBossDifficultyStepBuffOpData", "raceType", To::Race},
    {"WorldPointData", "areaId", To::Area},
    {"WorldPointData", "levelSceneName", To::Scene},
    {"WorldPointData", "stageId", To::Stage},
};

// Which side of a pair or a dictionary to follow. On a pair, Whole reads y just as Y does, so a
// pointer that means x has to say so.
enum class Part { Whole, X, Y, Keys };

// Does its work in the constructor and leaves the result in faults. It keeps copies of the numbers
// and names it gathers, and no reference to the rows or the story.
class Search {
public:
    Search(const SourceRows& rows, const AdventureCoreData* story) {
        // Has to come before the walks: until the sets are full, Look has nothing to compare with.
        Know(rows);
        // A misspelled record name would match no type during the walk, and its members would go
        // unchecked without a sign.
        for (const Pointer& pointer : pointers)
            if (!RecordType::Find(pointer.record)) faults.push_back(std::string("there is no record class ") + pointer.record);
        // Serves the walk through the story and the one through the rows alike. A type that has no
        // pointers gets an empty list, so nothing is done for its records.
        const RecordVisitor look = [this](const RecordType& type, const void* record, const std::string& where) {
            for (const Found& found : PointersOf(type)) Look(found, *found.member->type, found.member->In(record), found.part, where);
        };
        // Quests are taken in before either walk, because rows name them as well, for example in
        // MissionData.questName. Without a story no quest is known, and the points at the end
        // aren't checked.
        if (story) {
            for (const QuestGroupData& group : story->questGroupDatas) {
                words[size_t(To::QuestGroup)].insert(group.name);
                for (const QuestData& quest : group.quests) words[size_t(To::Quest)].insert(quest.name);
            }
            std::string where = "story";
            EachRecord(AdventureCoreData::Type, story, where, look);
        }
        rows.EachRecord(look);
        if (story) Points(rows, *story);
    }
    std::vector<std::string> faults;

private:
    // A pointer worked out for one member of a type, so names needn't be split and searched again
    // for each record.
    struct Found {
        const Member* member;
        To to;
        Part part;
    };

    // Fills the sets of all targets except quests and their groups, which the constructor takes
    // from the story.
    void Know(const SourceRows& rows) {
        // For lists: key picks the number out of a row. Rows with the same number fall together in
        // the set, so duplicates aren't noticed here.
        const auto add = [this](To to, const auto& list, auto key) {
            for (const auto* row : Present(list)) numbers[size_t(to)].insert(key(*row));
        };
        // For tables filed by number. The key is what counts, and the number inside the row isn't
        // looked at.
        const auto addKeys = [this](To to, const auto& map) {
            for (const auto& [key, row] : map) numbers[size_t(to)].insert(key);
        };
        for (const auto& [type, race] : rows.Get<ActorBalanceData>().raceDataMap) {
            numbers[size_t(To::Race)].insert(type);
            // These two count for each race, even for one without a costume of its own.
            for (const int32_t costume : {0, ActorSideKickConfig::AnyCostume})
                numbers[size_t(To::Costume)].insert(RaceTypeUtil::BuildRaceAndCostumeType(type, costume));
            // The race is part of the number, so a costume has to belong to the very race that the
            // pointer names.
            add(To::Costume, race->costumeDatas, [&](const auto& c) { return RaceTypeUtil::BuildRaceAndCostumeType(type, c.costumeType); });
        }
        addKeys(To::Skill, rows.Get<SkillBalanceData>().skillDataMap);
        const ItemBalanceData& items = rows.Get<ItemBalanceData>();
        addKeys(To::Item, items.itemDataMap);
        numbers[size_t(To::Item)].insert(ItemTypeUtil::ActorCard_Wildcard);  // becomes the card of whoever is meant
        addKeys(To::HeroBonus, items.itemHeroBonusMap);
        addKeys(To::SetBonus, items.itemSetBonusMap);
        addKeys(To::ExclusiveBonus, items.itemExclusiveBonusMap);
        addKeys(To::RuneBonus, items.itemRuneBonusMap);
        addKeys(To::TalismanBonus, items.itemTalismanBonusMap);
        add(To::PotentialTable, items.itemPotentialTableDatas, [](const auto& r) { return r.type; });
        add(To::Shop, items.shopDatas, [](const auto& r) { return r.shopType; });
        // Products are named by text, so they go into words and not into numbers.
        for (const auto* product : Present(items.cashShopProductDatas)) words[size_t(To::CashProduct)].insert(product->productId);
        add(To::Draw, rows.Get<GotchaBalanceData>().gotchas, [](const auto& r) { return r.gotchaId; });
        for (const auto* set : Present(rows.Get<AchievementBalanceData>().achievementSetDatas)) {
            numbers[size_t(To::AchievementSet)].insert(set->type);
            // Achievements of all sets fall into one pool. A pointer to one doesn't say which set
            // it comes from, and the test doesn't ask.
            add(To::Achievement, set->achievementDatas, [](const auto& r) { return r.aid; });
        }
        const StageBalanceData& stages = rows.Get<StageBalanceData>();
        addKeys(To::Stage, stages.stageDataMap);
        // Without adventureData no area is known, and a pointer to one is then reported.
        if (stages.adventureData) add(To::Area, stages.adventureData->adventureAreaDatas, [](const auto& r) { return r.areaId; });
        for (const auto* set : Present(stages.missionSetDatas))
            add(To::Mission, set->missionDatas, [](const auto& r) { return r.missionType; });
        add(To::Manor, rows.Get<ManorDefenseBalanceData>().manors, [](const auto& r) { return r.type; });
        add(To::QuestPack, rows.Get<SpecialQuestBalanceData>().questPacks, [](const auto& r) { return r.questPackType; });
        add(To::Piece, rows.Get<ChessBalanceData>().raceDatas, [](const auto& r) { return r.race; });
        const GuildBalanceData& guild = rows.Get<GuildBalanceData>();
        add(To::GuildMark, guild.guildMarkDatas, [](const auto& r) { return r.type; });
        add(To::GuildSquare, guild.guildSquareDatas, [](const auto& r) { return r.type; });
        add(To::GuildOrnament, guild.guildOrnamentDatas, [](const auto& r) { return r.type; });
        // A fortress is known if it stands in any of the seasons.
        for (const auto* season : Present(rows.Get<GuildWarBalanceData>().seasons))
            add(To::Fortress, season->fortresses, [](const auto& r) { return r.type; });
        add(To::Attendance, rows.Get<SpecialDailyRewardBalanceData>().specialDailyRewardDatas, [](const auto& r) { return r.type; });
        // Comes from the languages that the program supports, not from a table.
        for (const SystemLanguageId language : SystemLanguageUtil::SupportedSystemLanguages())
            words[size_t(To::Language)].insert(SystemLanguageUtil::GetLanguageCodeBySystemLanguage(language));
        // Scenes have no table either: MakeScenes fills this from the source, and the paths in it
        // tell which scenes there are.
        MadeTemplates scenes;
        MakeScenes(rows.Source(), scenes);
        // Cuts the path after its first slash, so "a/b/c" is known as "b/c". A path without a
        // slash stays whole, because npos + 1 is 0.
        for (const auto& [path, scene] : scenes) words[size_t(To::Scene)].insert(path.substr(path.find('/') + 1));
        add(To::SeasonPass, rows.Get<SeasonPassBalanceData>().seasonPassDatas, [](const auto& r) { return r.type; });
    }

    /// What comes once the company has grown waits for a level or, here, for a point.
    template <class Cond>
    static bool GrowsTo(const RecordType& type, const void* record, std::pair<int32_t, int32_t>& point) {
        // The cast below is valid only for a Cond, so a record of another type has to leave here.
        if (&type != &Cond::Type) return false;
        const Cond& cond = *static_cast<const Cond*>(record);
        // The field is in var1 and the place in its order in var2. This is set even if the answer
        // turns out false, so callers have to go by the answer.
        point = {cond.var1, cond.var2};
        return cond.condType == int32_t(JumpingEventCondType::WorldPointClear);  // the same for all
    }

    /// Points of the world map are named by their field and their place in its order.
    void Points(const SourceRows& rows, const AdventureCoreData& story) {
        // Kept as pairs, because the same place can occur in several fields.
        std::set<std::pair<int32_t, int32_t>> points;
        for (const auto* point : Present(story.pointDatas)) points.emplace(point->areaId, point->openOrder);
        rows.EachRecord([&](const RecordType& type, const void* record, const std::string& where) {
            std::pair<int32_t, int32_t> point;
            if (&type == &InnRelationCondData::Type) {
                const auto& cond = *static_cast<const InnRelationCondData*>(record);
                // A condition of another type names no point and is left alone.
                if (cond.type != int32_t(InnRelationCondType::ClearWorldPoint)) return;
                point = {cond.areaId, cond.openOrder};
            } else if (&type == &AchievementData::Type) {
                const auto& achievement = *static_cast<const AchievementData*>(record);
                // An achievement of this type that has no cond names no point, so it passes.
                if (achievement.type != int32_t(AchievementType::WorldPointClear) || !achievement.cond) return;
                point = {achievement.cond->areaId, achievement.cond->order};
            } else if (!GrowsTo<CashShopGrowRewardCondData>(type, record, point) &&
                       !GrowsTo<SpecialGrowRewardCondData>(type, record, point) && !GrowsTo<JumpingEventCondData>(type, record, point)) {
                // Reached by records of other types, and by the three growing kinds when they wait
                // for something other than a point.
                return;
            }
            // If field 3 has no place 12, the fault says "there is no point 12 in field 3". Zero
            // and negative numbers are tested here as well, which Look lets pass.
            if (!points.contains(point))
                faults.push_back(where + ": there is no point " + std::to_string(point.second) + " in field " +
                                 std::to_string(point.first));
        });
    }

    // Works out the pointers of a type at its first record and keeps them. A wrong member name is
    // therefore reported once and not for each record. The reference stays good while more types
    // are added, because a std::map doesn't move its elements.
    const std::vector<Found>& PointersOf(const RecordType& type) {
        // The entry is made before anything is searched, so a type without pointers is remembered,
        // too.
        const auto [known, isNew] = members.try_emplace(&type);
        std::vector<Found>& found = known->second;
        if (!isNew) return found;
        for (const Pointer& pointer : pointers) {
            if (std::string_view(pointer.record) != type.name) continue;
            // Splits the list at its spaces. From "race orgRace" it takes "race" and removes five
            // characters, then takes "orgRace"; there min stops the removal at the seven that are
            // left.
            for (std::string_view rest = pointer.members; !rest.empty();) {
                const std::string_view name = rest.substr(0, rest.find(' '));
                rest.remove_prefix(std::min(name.size() + 1, rest.size()));
                // If there is no dot, find gives npos and min turns it into the length, which
                // leaves side empty. For "awkDefaultSkillList.y" dot is 19 and side is ".y".
                const size_t dot = std::min(name.find('.'), name.size());
                const std::string_view side = name.substr(dot);
                const Member* member = type.FindMember(name.substr(0, dot));
                // The other names of the line are still resolved after one that isn't found. An
                // ending other than .x, .y and .keys counts as Whole.
                if (!member) faults.push_back(std::string(type.name) + " has no member " + std::string(name));
                else
                    found.push_back({member, pointer.to,
                                     side == ".x"      ? Part::X
                                     : side == ".y"    ? Part::Y
                                     : side == ".keys" ? Part::Keys
                                                       : Part::Whole});
            }
        }
        return found;
    }

    // Follows a value down to its numbers and names: lists and dictionaries call it again for each
    // element, pairs for one side. Meanwhile found stays the same and supplies the target and the
    // member's name for the message. A kind that has no branch here is passed over, so such a
    // member would go unchecked.
    void Look(const Found& found, const Type& type, const void* value, Part part, const std::string& where) {
        // Joins place, member and target into one line, which ends for example in ".questName:
        // there is no quest " and the name that wasn't found.
        const auto expect = [&](bool isThere, const std::string& what) {
            if (!isThere) faults.push_back(where + "." + found.member->name + ": there is no " + Names[size_t(found.to)] + " " + what);
        };
        if (type.kind == Kind::Int32 || type.kind == Kind::Enum) {
            // An enum is read through the same int32_t as a plain number, so it has to be stored
            // as one.
            const int32_t number = *static_cast<const int32_t*>(value);
            if (number > 0) expect(numbers[size_t(found.to)].contains(number), std::to_string(number));  // others mean none, or any
        } else if (type.kind == Kind::String) {
            const String& word = *static_cast<const String*>(value);
            // An empty name points nowhere and passes, like a number of zero or less.
            if (!word.empty()) expect(words[size_t(found.to)].contains(word), word);
        } else if (type.kind == Kind::RecordPtr && type.record == &Tuple2::Type) {
            // A pair is held by pointer, and an absent one passes. The side is chosen here; the
            // call below then sees a plain number, for which part no longer matters.
            if (const auto* pair = static_cast<const Tuple2*>(type.ptr->get(value)))
                Look(found, *TypeOf<int32_t>(), part == Part::X ? &pair->x : &pair->y, part, where);
        } else if (type.kind == Kind::List) {
            // Hands part on unchanged, so ".x" on a list of pairs reaches each pair in it. The
            // cast is there because at wants a value that isn't const; Look itself only reads.
            for (size_t i = 0; i < type.list->size(value); ++i)
                Look(found, *type.element, type.list->at(const_cast<void*>(value), i), part, where);
        } else if (type.kind == Kind::Dict) {
            // With .keys the values are ignored, otherwise the keys are. "foodCategoryMap.keys"
            // tests each key as an item and says nothing about what is filed under it.
            for (size_t i = 0; i < type.dict->size(value); ++i)
                if (part == Part::Keys) Look(found, *type.key, type.dict->keyAt(value, i), part, where);
                else Look(found, *type.element, type.dict->valueAt(const_cast<void*>(value), i), part, where);
        }
    }

    // Indexed by To, as words is. A target is filled in one of the two, according to whether it is
    // known by number or by name, and its set in the other stays empty.
    std::unordered_set<int32_t> numbers[size_t(To::Count)];
    // With less<> a lookup can compare a String as it is, with no need to turn it into a
    // std::string.
    std::set<std::string, std::less<>> words[size_t(To::Count)];
    // Filled by PointersOf as types turn up. The key is the address of the type, which stands for
    // the type itself.
    std::map<const RecordType*, std::vector<Found>> members;
};

}  // namespace

// The story may be null. The list is moved out of the temporary Search.
std::vector<std::string> CheckReferences(const SourceRows& rows, const AdventureCoreData* story) { return Search(rows, story).faults; }

}  // namespace content
