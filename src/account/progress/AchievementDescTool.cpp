/*
 * Builds the names and descriptions of achievements and their sets from localized templates. Build
 * picks a template, by the achievement's id if there is one and otherwise by its type, Filled puts
 * the numbers and names of its condition into it, and the result is localized once more. A login
 * achievement bound to certain hours may get a description in the player's own time instead.
 * Templates and the argument lists in Filled depend on each other: a changed order here changes
 * the text in each language.
 */
#include "account/progress/AchievementDescTool.h"

#include "account/hero/ActorDescTool.h"
#include "account/item/ItemDescTool.h"
#include "account/modes/ArenaDescTool.h"
#include "account/modes/ManorDefenseDescTool.h"
#include "account/modes/StageDescTool.h"
#include "account/progress/QuestWords.h"
#include "account/progress/SpecialQuestDescTool.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "text/GameResourceDescTool.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"

namespace game {
namespace {

enum class Part { Name, Desc };

/// The words of an achievement with its numbers and names in them. Kinds that aren't listed are told as they stand.
String Filled(const String& words, const AchievementData& data, Part part) {
    // An achievement without a condition is filled from a default one, so the cases below can read
    // its fields without checking for null.
    const AchievementCondData none;
    const AchievementCondData& cond = data.cond ? *data.cond : none;
    const bool isName = part == Part::Name;
    // These are lambdas so that a name is looked up only in the case that needs it; for other
    // types the fields may hold nothing meaningful.
    const auto hero = [&] { return ActorDescTool::GetActorName(cond.raceType); };
    // A race of -1 stands for no particular monster and gets a general word instead of a name.
    const auto monster = [&] { return cond.raceType == -1 ? Localizer::LT("code.achievementdesctool.3") : hero(); };
    const auto item = [&] { return ItemDescTool::GetItemName(cond.itemType); };
    const auto mission = [&] { return StageDescTool::BuildMissionName(MissionType(cond.missionType)); };
    const auto degree = [&] { return StageDescTool::BuildMissionDegree(MissionType(cond.missionType), cond.degree); };
    // Names and descriptions of these kinds take different arguments: a name gets the kind of
    // monster as {0} and the count as {1}, a description has the count as {0}. The template must
    // fit the part that is being built.
    const auto killed = [&](const char* kind) {
        return isName ? Format(words, Localizer::LT(kind), cond.count) : Format(words, cond.count);
    };

    using enum AchievementType;
    // Arguments are passed by position, so each case must keep the order that its templates
    // expect. A new type needs a case here as soon as its words contain a placeholder; the default
    // returns them unfilled.
    switch (AchievementType(data.type)) {
        case NormalBattleCount:
        case HardBattleCount:
        case ActorEnchantCount:
        case BuyAtShopCount:
        case ActorLevelUpCount:
        case UsedExpPotionCount:
        case ActorSkillLevelUpCount:
        case TotalLoginCount:
        case TotalAdventureBattleCount:
        case TotalMissionBattleCount:
        case TotalSpecialQuestCompleteCount:
        case TotalAlchemyCount:
        case TotalCookCount:
        case TotalRaidVictoryCount:
        case GrandFlagPvpChallengeCount:
        case GrandFlagPvpVictoryCount:
        case TotalSubAreaRepeatStageClearCount:
        case TotalEquipCraftCount:
        case TotalItemDisassembleCount:
        case TotalFriendCount:
        case UsedEnergyCount:
        case UsedGoldCount:
        case UsedCrystalCount:
        case TotalWorldBossVictoryCount:
        case TotalChessChallengeCount:
        case TotalChessVictoryCount:
        case UsedChessFreeCoinCount:
        case UsedChessPaidCoinCount:
        case LevelUpChessActorCount:
        case TotalChessActorKillCount:
            return Format(words, cond.count);

        // Their names tell no numbers.
        case EquipEnchantCount:
        case EquipUpgradeCount:
        case EquipRefineCount:
        case CompletedAchievementCount:
        case NormalFlagPvpChallengeCount:
        case NormalFlagPvpVictoryCount:
            return isName ? words : Format(words, cond.count);
        case GainedItemCount:
            return isName ? words : Format(words, item(), cond.count);
        case ActorGrade:
            return isName ? words : Format(words, hero(), cond.grade);
        case MonsterKillCountForActor:
            return isName ? words : Format(words, hero(), monster(), cond.count);
        case NormalFlagPvpVictoryCountForActor:
            return isName ? words : Format(words, hero(), cond.count);

        case MissionBattleCount:
            return Format(words, mission(), cond.count);
        case WorldPointClear:
        case WorldPointPerfectClear: {
            // The area and order of the condition are turned into the numbers and heading that the
            // quest texts use. The name shows the two numbers separately, after a word for the
            // degree, while the description takes the finished heading.
            const QuestWords::PointQuest quest = QuestWords::OfPoint(cond.areaId, cond.order);
            return isName ? Format(words, Localizer::LT("commonstring.word.adventureDegree_1"), quest.areaId, quest.questOrder)
                          : Format(words, quest.heading);
        }
        case MissionClear:
            return Format(words, mission(), degree(), cond.count);
        case TotalActorGradeCount:
            return Format(words, cond.grade, cond.count);
        case MonsterKillCount:
            return Format(words, monster(), cond.count);
        case ActorLevel:
        case ActorAwakeningLevel:
            return Format(words, hero(), cond.level);
        case ShopBuyCost:
            return Format(words, GameResourceDescTool::BuildName(GameResourceType(cond.costType)), FormatValue(cond.amount).Text("N0"));
        case TotalMonsterKillCount:
            return killed("code.questdesctool.2");
        case NormalMonsterKillCount:
            return killed("code.questdesctool.1");
        case EliteMonsterKillCount:
            return killed("code.questdesctool.3");
        case ArenaBattleCount:
            // The category completes the key of a localized mode name, so each category used in a
            // condition needs such a text.
            return Format(words, Localizer::LT(Format("GameModeType_{0}", cond.arenaGameCategoryType)), cond.count);
        case TeamLevel:
            return Format(words, cond.level);
        case PointBuyCount:
            return Format(words, GameResourceDescTool::BuildName(GameResourceType(cond.pointType)), cond.count);
        case ActorAttrLevel:
            return Format(words, hero(), ActorDescTool::BuildActorAttrName(cond.attrType), cond.level);
        case SpecialQuestCompleteCount:
            return Format(words, SpecialQuestDescTool::BuildName(cond.specialQuestPackType), cond.count);
        case AlchemyCount:
        case CookCount:
            return Format(words, item(), cond.count);
        case TotalMissionSetClearCount:
            // Any set other than 0 shares one phrase for name and description. With 0 the two
            // differ, so the part decides which phrase goes in.
            return Format(words,
                          Localizer::LT(cond.setType != 0 ? "code.achievementdesctool.2"
                                        : isName          ? "code.achievementdesctool.1"
                                                          : "code.achievementdesctool.6"),
                          cond.count);
        case TotalActorAwakeningLevelCount:
        case TotalActorAttrLevelCount:
            return Format(words, cond.level, cond.count);
        case AllPassiveSkillLevelCount:
        case AllActiveSkillLevelCount:
            return Format(words, hero(), cond.level, cond.count);
        case GuildLevel:
            // The template found by Build is passed over here: name and description both come from
            // this one text, with the level as its only argument.
            return Format(Localizer::LT("code.achievementdesctool.7"), cond.level);
        case ActorHiredCount:
        case GrandFlagPvpVictoryCountForActor:
            return Format(words, hero(), cond.count);
        case AdventureClearCountForActor:
            return Format(words, hero(), QuestWords::OfPoint(cond.areaId, cond.order).heading, cond.count);
        case MissionClearCountForActor:
            // A degree of -1 means that no degree is asked for. The usual template has places for
            // four arguments, so other texts without the degree replace it; of these the name
            // leaves out the hero as well.
            if (cond.degree != -1) return Format(words, hero(), mission(), degree(), cond.count);
            return isName ? Format(Localizer::LT("code.achievementdesctool.8"), mission(), cond.count)
                          : Format(Localizer::LT("code.achievementdesctool.9", false), hero(), mission(), cond.count);
        case ManorDefensePerfectClearCount:
            return Format(words, ManorDefenseDescTool::BuildManorName(cond.manorType),
                          ManorDefenseDescTool::BuildManorDegreeName(cond.degree));
        case GuildMemberWeeklyAchievementScoreAmount:
            return Format(words, cond.amount);
        case WorldBossVictoryCount: {
            const ArenaBalanceData* arena = BalanceManager::GetArenaBalanceData();
            const WorldBossData* season = arena ? arena->FindWorldBossData(cond.season) : nullptr;
            const WorldBossDifficultyData* difficulty = season ? season->GetDifficultyData(cond.degree) : nullptr;
            // Rows begin at a type and cover the degrees after it, so the text names the type and
            // counts from 1 within it: type 5 and degree 7 give 7 - 5 + 1 = 3. Without a row the
            // degree stands in for the type, the number becomes 1 and the boss gets a general
            // word.
            const int32_t type = difficulty ? difficulty->type : cond.degree;
            const String boss = difficulty ? ActorDescTool::GetActorName(ArenaDescTool::GetBossRaceType(*difficulty))
                                           : Localizer::LT("code.arenadesctool.61");
            return Format(words, boss, ArenaDescTool::GetWorldBossDifficultyTypeName(type), cond.degree - type + 1, cond.count);
        }
        default:
            return words;
    }
}

/// Words say the hours of the servers. In summer, and abroad, the player's clock shows others then; "" when it shows the same.
String HoursHere(const AchievementData& data) {
    // Other types never have their description replaced, even when they carry a time limit.
    if (AchievementType(data.type) != AchievementType::LoginCount) return Empty;
    for (const Ptr<AchievementLimitData>& limit : data.limits) {
        if (AchievementLimitType(limit->type) != AchievementLimitType::TimeRange) continue;
        // The hours belong to the next range of the plan as seen from now, so the same achievement
        // can read differently once the clocks change.
        const auto [start, end] = PlanSchemaUtil::GetNextTimeRangeOfPlan(limit->timeRangePlan.get(), Now());
        // Compares what the two clocks show for the same moment. If a range starts at 12:00 for
        // the server and 11:00 for the player, the text with local hours is returned; if both show
        // 12:00, the search goes on to the next limit. Only the start is compared.
        if (TimeUtil::ConvertTickToDateTimeLocal(start).WallMs() != TimeUtil::GetServerDateTime(start).WallMs())
            return Localizer::LTFormat("ui.deeds.between", TimeFormatter::GetHourHere(start), TimeFormatter::GetHourHere(end));
    }
    return Empty;
}

String Build(int32_t aid, Part part) {
    const AchievementData* data = RowOf::Achievement(aid);
    if (!data) return Empty;
    // Hours that differ replace the whole description, so no template is looked up. Names skip
    // this, and an empty result falls through to the ordinary words.
    if (const String hours = part == Part::Desc ? HoursHere(*data) : Empty; !hours.empty()) return hours;
    const char* words = part == Part::Name ? "AchievementName_{0}" : "AchievementDesc_{0}";
    const String own = Format(words, aid);
    // A text written for one achievement wins over that of its type. For id 105
    // AchievementDesc_105 is tried first; if it doesn't exist, the key made from the type serves
    // all achievements of that kind.
    const String key = Localizer::Contains(own) ? own : Format(words, AchievementType(data->type));
    return Localizer::LocalString(Filled(Localizer::LT(key, false), *data, part));  // particles follow the names that are filled in
}

}  // namespace

String AchievementDescTool::BuildName(int32_t aid) { return Build(aid, Part::Name); }
String AchievementDescTool::BuildDesc(int32_t aid) { return Build(aid, Part::Desc); }
bool AchievementDescTool::DoesNameTellAll(int32_t aid) {
    const AchievementData* data = RowOf::Achievement(aid);
    // An achievement with a name of its own answers false, whatever that name contains; so does an
    // unknown id.
    if (!data || Localizer::Contains(Format("AchievementName_{0}", aid))) return false;
    // Reads the type's template before anything is filled in, since a brace shows that the name
    // will carry condition values. After filling, the placeholders would be gone and this test
    // would find nothing.
    return Localizer::LT(Format("AchievementName_{0}", AchievementType(data->type)), false).find('{') != String::npos;
}
String AchievementDescTool::BuildSetName(int32_t setType) {
    // The cast hands the formatter the enum instead of a bare number, as Build does for types; the
    // keys of set names and descriptions must match how that enum is written out.
    return Localizer::LT(Format("AchievementSetName_{0}", AchievementSetType(setType)));
}
String AchievementDescTool::BuildSetDesc(int32_t setType) {
    return Localizer::LT(Format("AchievementSetDesc_{0}", AchievementSetType(setType)));
}

}  // namespace game
