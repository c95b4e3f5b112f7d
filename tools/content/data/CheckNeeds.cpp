/*
 * Goes through the loaded tables and collects a line of text for each row, count or value that the
 * rules would miss. The whole check runs in the constructor of Needs: first a walk over the
 * records for absent parts, then a pass for each group of tables, then a second walk for rules
 * that hold for a kind of record wherever it stands. Most findings go through Need, which adds to
 * the list and carries on, so one run reports many faults together. CheckNeeds builds a Needs,
 * takes its list and lets it go.
 */
#include <algorithm>
#include <filesystem>
#include <set>

#include "battle/rules/actor/AbilityReach.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/ChessRecords.h"
#include "data/EventRecords.h"
#include "data/ExpRecords.h"
#include "data/FeatureRecords.h"
#include "data/ForgeRecords.h"
#include "data/GotchaRecords.h"
#include "data/GuildRecords.h"
#include "data/HeroRecords.h"
#include "data/InnRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/ManorRecords.h"
#include "data/MissionRecords.h"
#include "data/NeededParts.h"
#include "data/PlanRecords.h"
#include "data/PvpRecords.h"
#include "data/RewardRecords.h"
#include "data/Rows.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "tools/content/data/SourceRows.h"

// Rules answer something harmless where a table is too short, so nobody would notice: players would get levels for nothing, or wait for
// ever. Here it is said.

namespace content {
namespace {

using namespace game;

// Keeps only a reference to the rows, so they must outlive it. The list is complete once the
// constructor returns.
class Needs {
public:
    explicit Needs(const SourceRows& rows) : rows(rows) {
        // Each member that a record lacks becomes a fault of its own, with the place of the record
        // in front.
        rows.EachRecord([this](const RecordType& type, const void* record, const std::string& where) {
            for (const Member* part : NeededParts::LackingIn(type, record)) faults.push_back(where + ": has no " + part->name);
        });
        OneRowEach();
        Items();
        Heroes();
        Stages();
        Others();
        // The address of its Type object tells what a record is, and that comparison is what makes
        // the cast beside it valid. A new rule of this sort has to name the same class in both.
        rows.EachRecord([this](const RecordType& type, const void* record, const std::string& where) {
            if (&type == &ExpTableData::Type) Experience(*static_cast<const ExpTableData*>(record), where);
            if (&type == &PlanSchema::Type) Plan(*static_cast<const PlanSchema*>(record), where);
            if (&type == &RaidCardData::Type) Revivals(static_cast<const RaidCardData*>(record)->maxReviveCount, where);
            if (&type == &WorldBossData::Type) Revivals(static_cast<const WorldBossData*>(record)->maxReviveCount, where);
            if (&type == &SkillAddConditionOpData::Type) Immunity(*static_cast<const SkillAddConditionOpData*>(record), where);
            if (&type == &ItemBuffOpData::Type) Promise(static_cast<const ItemBuffOpData*>(record)->abilityType, where);
            if (&type == &SkillAddBuffOpData::Type) Promise(static_cast<const SkillAddBuffOpData*>(record)->abilityType, where);
            if (&type == &ActorAttrAbilityData::Type) Promise(static_cast<const ActorAttrAbilityData*>(record)->abilityType, where);
        });
    }
    std::vector<std::string> faults;

private:
    // Takes the condition that must be true; a false one is the fault. The caller builds the text
    // either way.
    void Need(bool holds, const std::string& what) {
        if (!holds) faults.push_back(what);
    }

    void OneRowEach() {
        String wrong;
        Need(BalanceManager::Prepare(rows.Containers(), wrong), "rows that contradict each other: " + wrong);
        std::set<int32_t> opened, unlocked;
        for (const auto* row : Present(rows.Get<FeatureBalanceData>().opened)) opened.insert(row->type);
        // Asked from the side of the enum: each named value except 0 needs a row, so a feature
        // added there without one is reported by its name.
        for (const EnumType::Name& feature : EnumNames(static_cast<const FeatureType*>(nullptr))->names)
            Need(feature.value == 0 || opened.contains(feature.value),
                 std::string("FeatureBalanceData: without a row ") + feature.name + " stays shut");
        for (const auto* row : Present(rows.Get<UnlockBalanceData>().unlockDatas)) unlocked.insert(row->id);
        for (const EnumType::Name& id : EnumNames(static_cast<const UnlockId*>(nullptr))->names)
            Need(id.value == 0 || unlocked.contains(id.value),
                 std::string("UnlockBalanceData: without a row ") + id.name + " stays locked");
    }

    void Items() {
        const ItemBalanceData& d = rows.Get<ItemBalanceData>();
        constexpr size_t Rarities = ItemBalanceData::GetMaxRarity();
        // A table may be longer than needed, but not shorter. If there were 7 rarities, the tables
        // asked by the rarity itself would need 8 rows, and the three at the end of this list 7.
        const auto byRarity = [&](size_t size, size_t needed, const char* table) {
            Need(size >= needed, std::string("ItemBalanceData.") + table + ": has " + std::to_string(size) + " rows for rarities up to " +
                                     std::to_string(Rarities) + ", and needs " + std::to_string(needed));
        };
        // Asked by the rarity itself: the first row is nobody's.
        byRarity(d.itemGradeRangeDatas.size(), Rarities + 1, "itemGradeRangeDatas");
        byRarity(d.itemRarityStepDatas.size(), Rarities + 1, "itemRarityStepDatas");
        byRarity(d.exclusiveItemRarityStepDatas.size(), Rarities + 1, "exclusiveItemRarityStepDatas");
        byRarity(d.petItemRarityStepDatas.size(), Rarities + 1, "petItemRarityStepDatas");
        // Each of these rows has a table of its own, and each short one is reported.
        for (const auto* row : Present(d.itemSellPriceDatas)) byRarity(row->sellPriceDatas.size(), Rarities + 1, "itemSellPriceDatas");
        // No idle first row is asked for in these three, so as many rows as there are rarities
        // will do.
        byRarity(d.runeSkillLevelRangeByRarity.size(), Rarities, "runeSkillLevelRangeByRarity");
        byRarity(d.talismanSkillLevelRangeByRarity.size(), Rarities, "talismanSkillLevelRangeByRarity");
        byRarity(d.runeCostByRarity.size(), Rarities, "runeCostByRarity");
        // An enchant that lifts the grade in between couldn't be told from the level that the answer names.
        Need(std::all_of(d.itemGradeRangeDatas.begin(), d.itemGradeRangeDatas.end(),
                         [](const auto& range) { return range && range->x == range->y; }),
             "ItemBalanceData.itemGradeRangeDatas: each rarity has exactly one grade");
        // The highest grade that any rarity reaches decides how long the four material tables
        // below must be. If it is 7, a list of 6 rows is a fault and one of 7 passes.
        int32_t highestGrade = 0;
        for (int32_t rarity = 1; rarity <= int32_t(Rarities); ++rarity)
            highestGrade = std::max(highestGrade, d.GetMaxGradeByRarity(rarity));
        for (const auto& [list, name] :
             {std::pair(&d.equipEnchantMatMinGradeDatas, "equip"), std::pair(&d.runeEnchantMatMinGradeDatas, "rune"),
              std::pair(&d.petEnchantMatMinGradeDatas, "pet"), std::pair(&d.elStoneEnchantMatMinGradeDatas, "elStone")})
            Need(int32_t(list->size()) >= highestGrade,
                 std::string("ItemBalanceData.") + name + "EnchantMatMinGradeDatas: has no row for grade " + std::to_string(highestGrade));
        // One bag whose y is -1 is enough, whichever it is.
        Need(std::any_of(d.baseBagSizes.begin(), d.baseBagSizes.end(), [](const auto& bag) { return bag && bag->y == -1; }),
             "ItemBalanceData.baseBagSizes: no bag takes any number of things");

        for (const auto* brew : Present(d.alchemyDatas)) {
            // Only the first reward is compared. A recipe without rewards leaves this null and is
            // reported.
            const RewardGenData* shown = brew->rewardGens.empty() ? nullptr : brew->rewardGens[0].get();
            const auto is = [&](int32_t least, int32_t most) {
                return brew->amountRange && least == brew->amountRange->x && most == brew->amountRange->y;
            };
            // The item goes before the point, and both ends of the range have to agree: an
            // amountRange of 2 to 4 against an item of 2 to 5 is a fault. So is a recipe without
            // an amountRange, or a first reward that has neither item nor point.
            Need(shown && (shown->item ? is(shown->item->numMin, shown->item->numMax)
                                       : shown->point && is(shown->point->min, shown->point->max)),
                 "kettle recipe for " + std::to_string(brew->itemType ? brew->itemType : brew->gameResourceType) +
                     ": its first reward shows another amount than its amountRange, which comes out");
        }

        for (const auto& [type, item] : d.itemDataMap) {
            const std::string name = "item " + std::to_string(type) + ": ";
            // The row repeats the number it is filed under. If the two differed, a lookup by type
            // would hand out a row that calls itself something else.
            Need(item->itemType == type, name + "says that it is " + std::to_string(item->itemType));
            Need(d.GetBagIdByItemType(type) != 0, name + "its kind has no bag");
            // The type of the ticket is turned into a gotchaId, and a draw with that id has to be
            // there.
            if (ItemTypeUtil::IsGotchaTicket(type))
                Need(FindRow(rows.Get<GotchaBalanceData>().gotchas, &GotchaData::gotchaId, ItemTypeUtil::GotchaTicketTypeToGotchaId(type)),
                     name + "no draw takes this ticket");
            // The tests that follow concern equipment alone.
            if (!ItemTypeUtil::IsEquipment(type)) continue;
            // A minRarity below 1 is asked from 1 on. With minRarity 0 and maxRarity 3, the
            // rarities 1, 2 and 3 each need a row; a maxRarity below the start asks for nothing.
            for (int32_t rarity = std::max(item->minRarity, 1); rarity <= item->maxRarity; ++rarity)
                Need(d.FindEnchantRarityData(rarity, type), name + "can't be enchanted in rarity " + std::to_string(rarity));
            // One that can't be taken apart keeps all others from it that were chosen with it.
            Need(ItemTypeUtil::IsPet(type) || d.FindItemDisassembleData(type), name + "can't be taken apart");
        }
    }

    void Heroes() {
        const ActorBalanceData& d = rows.Get<ActorBalanceData>();
        const SkillBalanceData& skills = rows.Get<SkillBalanceData>();
        const auto atLeast = [&](size_t size, int32_t needed, const char* table) {
            Need(int32_t(size) >= needed,
                 std::string("ActorBalanceData.") + table + ": has " + std::to_string(size) + " rows and needs " + std::to_string(needed));
        };
        constexpr int32_t Grades = ActorBalanceData::GetActorMaxGrade();
        atLeast(d.baseValPerGrade.size(), Grades, "baseValPerGrade");
        atLeast(d.enchantDatas.size(), Grades, "enchantDatas");
        // Awakening level 0 needs a row here, while the gains in the next table come with a step
        // up. With maxAwakeningLevel 5 this table needs 6 rows and incAbilPerAwakeningLevel needs
        // 5.
        atLeast(d.maxLevelByAwkLevel.size(), d.maxAwakeningLevel + 1, "maxLevelByAwkLevel");
        atLeast(d.incAbilPerAwakeningLevel.size(), d.maxAwakeningLevel, "incAbilPerAwakeningLevel");
        // One table serves all grades, so it must be as long as the highest enchant level of each.
        // It is reported once for each grade that it falls short of.
        for (int32_t grade = 1; grade <= Grades; ++grade)
            atLeast(d.incAbilPerEnchantLevel.size(), d.GetActorMaxEnchantLevel(grade), "incAbilPerEnchantLevel");
        const std::string actions = rows.Source() + "/actiondata/";
        // Filled during the walk over the races and asked about after it, so a role that many
        // heroes share is checked once.
        std::set<int32_t> roles;
        for (const auto& [type, race] : d.raceDataMap) {
            const std::string name = "race " + std::to_string(type) + ": ";
            Need(race->type == type, name + "says that it is " + std::to_string(race->type));
            Need(!race->modelName.empty(), name + "has no model");
            // Where there is an override, it is the name that the next two tests look at.
            const String& model = race->overrideModelName.empty() ? race->modelName : race->overrideModelName;
            // A disk that ignores case would let the file test below find a name in capitals, so
            // the letters are tested by themselves. Only A to Z count as capitals here.
            Need(std::none_of(model.begin(), model.end(), [](char c) { return c >= 'A' && c <= 'Z'; }),
                 name + "its model must be written in small letters, or it stands in battles and never strikes");
            // Races that can't be targets need no action file. Where the source has no actiondata
            // folder, the test is skipped for the others, too.
            Need(race->cantBeTarget || !std::filesystem::exists(actions) || std::filesystem::exists(actions + model + ".json"),
                 name + "there is no actiondata/" + model + ".json, so it stands in battles and never strikes");
            // Made anew for each race: ids must differ within a race and may repeat between races.
            // A slot whose skill isn't in the table is passed over here.
            std::set<int32_t> ids;
            for (const auto* slot : Present(race->actorSkillList))
                if (const SkillData* skill = skills.FindSkillData(slot->skillType))
                    Need(ids.insert(skill->skillId).second, name + "two of its skills have the id " + std::to_string(skill->skillId));
            // Dummies don't count, so a role that no other hero has needs none of the rows asked
            // for below.
            if (race->IsHero() && !race->HasTag(int32_t(RaceTag::Dummy))) roles.insert(race->roleType);
        }
        for (const int32_t role : roles) {
            const std::string name = "ActorBalanceData: heroes of role " + std::to_string(role) + " ";
            // Stops one short of the top, because the highest grade has nothing to evolve into.
            for (int32_t grade = 1; grade < Grades; ++grade)
                Need(d.GetEvolutionCosts(grade, role), name + "can't evolve from grade " + std::to_string(grade));
            for (int32_t level = 1; level <= d.maxActorRuneCostLevel; ++level)
                Need(d.FindActorRuneCostLevelData(role, level), name + "have no rune level " + std::to_string(level));
            Need(d.FindActorAwakeningTempleData(role), name + "have no way to awaken");
            Need(d.FindRoleTypeData(role), name + "have no highest abilities");
        }
    }

    void Stages() {
        const StageBalanceData& d = rows.Get<StageBalanceData>();
        for (const auto& [id, stage] : d.stageDataMap)
            Need(stage->stageId == id, "stage " + std::to_string(id) + ": says that it is " + std::to_string(stage->stageId));
        for (const MissionData* mission : d.GetAllMissionDatas()) {
            // The stages set the number of degrees, and names and battle powers must reach at
            // least that far. Three stages with three names and two battle powers give one fault;
            // names or powers to spare give none.
            const size_t degrees = mission->stageIdsByDegree.size();
            const std::string name = "mission " + std::to_string(mission->missionType) + ": ";
            Need(degrees > 0, name + "has no stage");
            Need(mission->levelNamesByDegree.size() >= degrees, name + "a degree has no place");
            Need(mission->suggestedBattlePowersByDegree.size() >= degrees, name + "a degree suggests no battle power");
        }
        for (const int32_t league : {1, 2}) {
            const FlagPvpData* data = d.FindFlagPvpData(league);
            // The row found for the greatest possible value has to reach up to INT32_MAX itself. A
            // league that isn't there leaves this null and is reported in the same words.
            const Tuple2* last = data ? RowNear(data->tierBpCriterias, INT32_MAX) : nullptr;
            Need(last && last->y == INT32_MAX, "league " + std::to_string(league) + ": the strongest belong to no tier");
        }
        Need(!d.chestNormalDropDatas.empty() && !d.chestRareDropDatas.empty(), "StageBalanceData: chests are empty");
        // The rest of this method reads through the pointer, so it ends here. Others still runs.
        if (!d.survivalPvpData) return faults.push_back("StageBalanceData: there is no survivalPvpData");
        const SurvivalPvpData& survival = *d.survivalPvpData;
        // Asks for the last cycle alone; a gap before it isn't noticed here.
        Need(survival.timeLimitDic.Contains(survival.maxCycle), "survivalPvpData.timeLimitDic: has no row for the last cycle");
        Need(!survival.attrTable.empty(), "survivalPvpData.attrTable: is empty");
        Need(!survival.cannonLayouts.empty(), "survivalPvpData.cannonLayouts: is empty");
        // An empty list passes. That test has to stand first, because back() needs a row.
        Need(survival.tierBpCriterias.empty() || survival.tierBpCriterias.back()->y == INT32_MAX,
             "survivalPvpData.tierBpCriterias: the strongest belong to no tier");
        for (const auto* boss : Present(survival.worldBossDatas))
            Need(boss->attackCnt > 0,
                 "survivalPvpData.worldBossDatas: the one behind door " + std::to_string(boss->cycle) + " never strikes");
    }

    void Others() {
        const TeamBalanceData& team = rows.Get<TeamBalanceData>();
        Need(team.GetCountryDataByCode("NIL"), "TeamBalanceData.countryDatas: there is no country NIL for those who name none");
        Need(!team.energyRechargeAmountByLevelUp.empty(), "TeamBalanceData.energyRechargeAmountByLevelUp: is empty");
        Need(team.rechargeEnergyTime > 0, "TeamBalanceData.rechargeEnergyTime: energy never comes back");
        Need(team.maxFriendIncLevelSpan > 0, "TeamBalanceData.maxFriendIncLevelSpan: must be above 0");
        Need(!rows.Get<TeamGeneratorBalanceData>().degreeDatas.empty(), "TeamGeneratorBalanceData.degreeDatas: is empty");

        const ArenaBalanceData& arena = rows.Get<ArenaBalanceData>();
        Need(!arena.userBotCostByGrade.empty() && !arena.friendUserBotCostByGrade.empty(), "ArenaBalanceData: hired heroes have no price");
        for (const auto* season : Present(arena.worldBossDatas))
            Need(!season->difficulties.empty(), "world boss " + std::to_string(season->season) + ": has no difficulty");

        const ChessBalanceData& chess = rows.Get<ChessBalanceData>();
        Need(chess.freeCoinChargeInterval > 0, "ChessBalanceData.freeCoinChargeInterval: coins never come");
        for (const auto* row : Present(chess.lpFormulaDatas))
            Need(row->minDeltaLp != row->maxDeltaLp,
                 "ChessBalanceData.lpFormulaDatas: minDeltaLp and maxDeltaLp are the same below " + std::to_string(row->belowLp));
        Need(!chess.reqCardNumByLevel.empty() && !chess.reqChessTokenByLevel.empty() && !chess.abilityDistsByLevel.empty(),
             "ChessBalanceData: levels have no costs or abilities");

        const GuildWarBalanceData& war = rows.Get<GuildWarBalanceData>();
        Need(war.GetRandomMercenary(), "GuildWarBalanceData.units: there is no mercenary");
        // Fortresses are looked at season by season, so one that recurs with the same lack is
        // reported each time.
        for (const auto* season : Present(war.seasons))
            for (const auto* fortress : Present(season->fortresses))
                Need(!fortress->areaClearScores.empty() && fortress->maxGainableScore > 0,
                     "fortress " + std::to_string(fortress->type) + ": has no areas or no score");

        const InnBalanceData& inn = rows.Get<InnBalanceData>();
        // With less_equal the rise has to be strict: is_sorted fails as soon as a value isn't
        // above the one before it, so 10, 20, 20 is a fault. An empty list is one, too.
        Need(!inn.closenessGradeCut.empty() &&
                 std::is_sorted(inn.closenessGradeCut.begin(), inn.closenessGradeCut.end(), std::less_equal<>()),
             "InnBalanceData.closenessGradeCut: must rise");
        // Each cut counts as a band: three cuts need three rows or more.
        Need(inn.dialogTransitionDatas.size() >= inn.closenessGradeCut.size(), "InnBalanceData.dialogTransitionDatas: a band has no row");
        for (const auto* guest : Present(inn.relationDatas))
            Need(guest->targetCloseness > 0, "guest " + std::to_string(guest->race) + ": has no targetCloseness");

        // The last grade is the one that has to take those without a rank, with a reqRank of -1,
        // so the order of grades matters. Medals of other categories aren't looked at.
        for (const auto* medal : Present(rows.Get<MedalBalanceData>().datas))
            if (medal->category == int32_t(MedalCategoryType::ActorRank))
                Need(!medal->grades.empty() && medal->grades.back()->reqRank == -1,
                     "MedalBalanceData: heroes without a rank have no medal");
        Need(!rows.Get<DailyRewardBalanceData>().rewards.empty(), "DailyRewardBalanceData.rewards: is empty");
        for (const auto* manor : Present(rows.Get<ManorDefenseBalanceData>().manors))
            for (const auto* degree : Present(manor->degrees)) {
                const std::string name = "manor " + std::to_string(manor->type) + ", degree " + std::to_string(degree->degree) + ": ";
                Need(degree->life > 0, name + "has no life");
                const auto& stages = rows.Get<StageBalanceData>().stageDataMap;
                // A stage that isn't found gives an empty list of rewards in the loop below, so
                // this rule has nothing to say about it.
                const auto* stage = stages.Find(degree->stageId);
                for (const auto* reward : Present(stage ? (*stage)->rewardGens : List<Ptr<RewardGenData>>(Empty)))
                    Need(reward->type != int32_t(GameResourceType::HeroExp), name + "promises experience, but no hero gets any at a manor");
            }
    }

    // ---- what holds wherever such a record stands ----

    void Plan(const PlanSchema& plan, const std::string& where) {
        // A plan that doesn't repeat may do without time ranges.
        Need(plan.repeatType == 0 || !plan.timeRanges.empty(), where + ": repeats without a time");
    }
    void Experience(const ExpTableData& table, const std::string& where) {
        if (table.initialVal == 0 && table.pts.empty()) return;  // not in use
        // Asks for the first level that has to be earned: 1 where levels start at 0, otherwise 2.
        // A result of 0 there is a fault, even if the table has points.
        Need(!table.pts.empty() && table.CalcMaxExp(table.isZeroBased ? 1 : 2) > 0, where + ": a level takes no experience");
    }
    // Live servers know less of a battle than those who play it, and would come to something else.
    void Revivals(int32_t most, const std::string& where) {
        Need(most != 0, where + ": maxReviveCount 0 means none to players and any number to their server; without limit is -1");
    }
    void Immunity(const SkillAddConditionOpData& row, const std::string& where) {
        using enum ActorConditionType;
        const auto type = ActorConditionType(row.type);
        const bool isImmunity = type == Invulnerable || type == PhyDmgImmune || type == MagDmgImmune;
        // Conditions of other types pass whatever they say. An immunity needs both halves: OnTime
        // with a keepTime of 0 is a fault, and so is another keepType with a keepTime of 5.
        Need(!isImmunity || (row.keepType == int32_t(ConditionKeepType::OnTime) && row.keepTime > 0),
             where + ": an immunity without a time, which a live server never ends");
    }
    // Players choose by what things and skills promise, and power counts it: it has to be felt.
    void Promise(int32_t ability, const std::string& where) {
        const AbilityReach reach = ReachOf(ActorAbilityType(ability));
        // Relies on the order of AbilityReach: what stands after Seldom is felt often enough. An
        // ability of -1 passes whatever its reach is.
        if (ability == -1 || reach > AbilityReach::Seldom) return;
        // Null if the enum has no name for the number; the number itself then goes into the text.
        const char* name = EnumTypeOf<ActorAbilityType>()->NameOf(ability);
        faults.push_back(where + ": promises " + (name ? name : std::to_string(ability)) + ", which " +
                         (reach == AbilityReach::Seldom ? "hardly any fight keeps" : "no rule reads"));
    }

    const SourceRows& rows;
};

}  // namespace

// The list is moved out of a temporary Needs, which is gone when the statement ends.
std::vector<std::string> CheckNeeds(const SourceRows& rows) { return Needs(rows).faults; }

}  // namespace content
