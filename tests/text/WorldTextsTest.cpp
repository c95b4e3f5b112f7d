/*
 * Lets the description helpers speak about the game's real data in English and Korean and reports
 * each text that looks unfinished. The tests walk the ids of the balance rows, or ranges written
 * down here where no row lists them, and hand the results to Expect, which asks IsUnfinished. The
 * wording itself isn't compared, so writers may change it freely. The rows are read once for the
 * suite, while words, language and the quest hook are set for each test and undone after it. A gap
 * doesn't stop the run, so one run lists them all.
 */
#include <map>
#include <optional>

#include "account/economy/GotchaDescTool.h"
#include "account/economy/ShopDescTool.h"
#include "account/guild/GuildDescTool.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/SkillDescTool.h"
#include "account/inn/InnDescTool.h"
#include "account/item/ItemDescTool.h"
#include "account/modes/ArenaDescTool.h"
#include "account/modes/ChessDescTool.h"
#include "account/modes/ManorDefenseDescTool.h"
#include "account/modes/ResultCode.h"
#include "account/modes/StageDescTool.h"
#include "account/progress/AchievementDescTool.h"
#include "account/progress/MedalDescTool.h"
#include "account/progress/QuestWords.h"
#include "account/progress/SpecialQuestDescTool.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/SquadDescTool.h"
#include "battle/show/report/GameRankObjectiveDescTool.h"
#include "chess/battle/ChessBattleEvent.h"
#include "core/SystemLanguageUtil.h"
#include "data/AdventureRecords.h"
#include "data/GameType.h"
#include "data/HeroRecords.h"
#include "data/InnRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/ManorRecords.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"
#include "screens/parts/pvp/LeagueDescTools.h"
#include "tests/team/AccountFixture.h"
#include "tests/text/GameTexts.h"
#include "text/GameResourceDescTool.h"
#include "text/StringResourceManager.h"

namespace game {
namespace {

/// All that the game can say about its world, in both languages.
class WorldTexts : public AccountFixture, public testing::WithParamInterface<SystemLanguageId> {
protected:
    static inline std::optional<GameData> data;  // read once for all
    // Both languages run in the same suite, so one reading serves them. The optional holds nothing
    // until then, which keeps the reading out of program start.
    static void SetUpTestSuite() { data.emplace(GameData::World()); }
    static void TearDownTestSuite() { data.reset(); }
    // World's result is built right in this member. GameTexts can't be copied, and a temporary
    // that died here would clear the table again. It is a member so that the words are there
    // before the constructor's body runs. Inside World the name WorldTexts means the function from
    // the header, not this fixture.
    const GameTexts texts = GameTexts::World(GetParam() == SystemLanguageId::Korean ? "ko" : "en");

    WorldTexts() {
        StringResourceManager::SetLanguage(GetParam());
        // Words about a place may name the quest that leads there. This answers for whatever point
        // is asked with a quest "1-1", so such texts can be built without looking for a real one.
        QuestWords::ofPoint = [](int32_t areaId, int32_t order) { return QuestWords::PointQuest{"1-1", areaId, order}; };
    }
    ~WorldTexts() override {
        // The setting is shared with the other tests, which expect English.
        StringResourceManager::SetLanguage(SystemLanguageId::English);
        QuestWords::ofPoint = nullptr;
    }

    /// Players would read a key, a gap or a particle that nobody chose.
    static bool IsUnfinished(const String& words) {
        // A missing text shows its key, hence "_" and "code."; "{" is an argument that was not
        // filled, and NULL is what the skill parsers write for an unknown field. The Korean ones
        // are particles still waiting for their choice, as in "책(이)가". A text that rightly holds
        // one of these would be reported too.
        for (const char* rest : {"_", "code.", "{", "NULL", "NODATA", "NO POINT", "(이)", "(을)", "(은)", "(와)", "(으)", "(아)"})
            if (words.find(rest) != words.npos) return true;
        return words.empty();
    }
    // Takes any number of texts for one id. Here what and which serve just to find the culprit in
    // the report.
    template <class... Words>
    void Expect(const char* what, int64_t which, const Words&... all) {
        // Brings all arguments to String, and reports each bad one by itself without leaving the
        // test.
        for (const String& words : {String(all)...})
            if (IsUnfinished(words)) ADD_FAILURE() << what << " " << which << ": '" << words << "'";
    }
    // Each value of an enum that has a name. The null pointer is never read; its type alone picks
    // the right EnumNames. A value added to the enum is therefore covered without a change here.
    template <class E>
    static List<E> All() {
        List<E> all = Empty;
        for (const EnumType::Name& each : EnumNames(static_cast<const E*>(nullptr))->names) all.push_back(E(each.value));
        return all;
    }
};
// The prefix is left empty, so a test is called WorldTexts.GamesWithOthers/Korean.
INSTANTIATE_TEST_SUITE_P(, WorldTexts, testing::Values(SystemLanguageId::English, SystemLanguageId::Korean),
                         [](const auto& language) { return language.param == SystemLanguageId::Korean ? "Korean" : "English"; });

TEST_P(WorldTexts, HeroesAndTheirSkills) {
    const ActorBalanceData& heroes = ActorRows();
    // Each race needs these, whether it is a hero or not. The longer texts further down are asked
    // of heroes alone.
    for (const auto& [race, row] : heroes.raceDataMap) {
        Expect("race", race, ActorDescTool::GetActorName(race), ActorDescTool::GetSpeechBallonDetectEnemyMsg(race),
               ActorDescTool::GetSpeechBallonBeginHelpMsg(race), ActorDescTool::GetSpeechBalloonRequestHelpMsg(race),
               ActorDescTool::GetSpeechBalloonDieMsg(race), ActorDescTool::GetSpeechBalloonBreakIntoMsg(race),
               ActorDescTool::GetSpeechBalloonBreakIntoEndMsg(race), ActorDescTool::BuildStrongWeakTagsText(row->tag));
    }
    for (const int32_t hero : heroes.CachedHeroRaceType()) {
        // Relies on the cached list naming just races that have a row.
        const RaceData& row = *heroes.FindRaceData(hero);
        Expect("hero", hero, ActorDescTool::BuildActorDesc(hero), ActorDescTool::BuildActorStory(hero),
               ActorDescTool::BuildActorShortStory(hero), ActorDescTool::BuildActorNickname(hero), ActorDescTool::BuildActorDialogue(hero),
               ActorDescTool::BuildRoleName(row.roleType), ActorDescTool::BuildActorPositionName(row.positionType),
               ActorDescTool::BuildActorRewardName(hero, row.roleType), ActorDescTool::BuildActorRewardDesc(hero),
               ActorDescTool::GetCostumeName(hero, 0), SquadDescTool::BuildReqRaceForRewardConstraintDesc(hero));
        // The hero is passed along because the name is asked for as his; the walk over all skills
        // below asks without an owner.
        for (const Ptr<RaceData_SkillData>& skill : row.actorSkillList)
            Expect("skill", skill->skillType, SkillDescTool::BuildSkillName(skill->skillType, hero, true));
    }
    // Tags are single bits, here 2 to 1024. BuildRaceTagList gives a list, and an empty one would
    // pass unnoticed.
    for (const int32_t tag : {2, 4, 8, 16, 32, 64, 128, 256, 512, 1024})
        for (const String& name : ActorDescTool::BuildRaceTagList(tag)) Expect("tag", tag, name);
    // Just the upper six of these tags have an ability text to check.
    for (const int32_t tag : {32, 64, 128, 256, 512, 1024}) Expect("element", tag, ActorDescTool::BuildAttrAbilityDesc(tag));
    for (const String& name : ActorDescTool::BuildDamageTypeList(3)) Expect("damage", 0, name);
    for (const ActorAttrType type : All<ActorAttrType>())
        Expect("attribute", int32_t(type), ActorDescTool::BuildActorAttrName(int32_t(type)));

    // From a skill to a hero who has it. emplace keeps the first when several heroes share a
    // skill, so the later ones change nothing.
    std::map<int32_t, SkillOwner> owners;  // words of a hero's skill tell of his other ones
    for (const int32_t hero : heroes.CachedHeroRaceType())
        for (const Ptr<RaceData_SkillData>& skill : heroes.FindRaceData(hero)->actorSkillList) owners.emplace(skill->skillType, hero);
    for (const auto& [type, skill] : SkillRows().skillDataMap) {
        Expect("skill", type, SkillDescTool::BuildSkillName(type, false));
        // A skill that no hero has, such as one left to other races, is parsed without an owner.
        const auto owner = owners.find(type);
        // These texts are optional: for type 12 the key is SkillDesc_12, and where the table lacks
        // it nothing is asked. So a missing text isn't found here, but one that is there must
        // parse to its end.
        for (const char* kind : {"SkillDesc_", "SkillAbil_", "SkillChain_", "SkillAutoUseCond_"})
            if (const String key = kind + std::to_string(type); Localizer::Contains(key))
                Expect(kind, type,
                       SkillDescTool::ParseSkillDesc(Localizer::LT(key), owner == owners.end() ? nullptr : &owner->second, type, 1));
    }
    // Not each number up to 106 has a name, so empty ones are passed over. That finds broken names
    // but not forgotten ones.
    for (int32_t type = 0; type <= 106; ++type)
        if (const String name = SkillDescTool::BuildAbilityName(ActorAbilityType(type)); !name.empty()) Expect("ability", type, name);
    // Written down by hand, and 32, 64 and 128 are left out. A new tag is checked once it is added
    // here.
    for (const int32_t tag : {1, 2, 4, 8, 16, 256, 512, 1024, 2048}) Expect("skill tag", tag, SkillDescTool::BuildSkillTagTypeName(tag));
    for (const int32_t type : {0, 1, 2}) Expect("buff target", type, SkillDescTool::BuildGlobalBuffTargetName(type));
}

TEST_P(WorldTexts, ThingsAndWhereTheyComeFrom) {
    const ItemBalanceData& items = ItemRows();
    for (const auto& [type, item] : items.itemDataMap) {
        // An item may belong to several sets. The first one is used for its name, and 0 when it
        // has none.
        const int32_t set = item->setBonusTypes.empty() ? 0 : item->setBonusTypes.front();
        Expect("item", type, ItemDescTool::GetItemName(type, set, 3, 7, 4), ItemDescTool::BuildItemDesc(type));
        // Other things are not asked for a shape.
        if (ItemTypeUtil::IsEquipment(type)) Expect("shape of", type, ItemDescTool::BuildItemShapeName(item->shapeType));
    }
    for (const auto& [type, bonus] : items.itemSetBonusMap) Expect("set", type, ItemDescTool::BuildItemSetName(type));
    for (const auto& [type, bonus] : items.itemHeroBonusMap) Expect("hero bonus", type, ItemDescTool::BuildHeroBonusName(type));
    // The ranges from here to the resources come from no table. When the game gets a new rarity,
    // grade, slot or resource, they have to be extended by hand.
    for (int32_t rarity = 1; rarity <= 8; ++rarity) Expect("rarity", rarity, ItemDescTool::BuildItemRarityName(rarity));
    for (int32_t grade = 0; grade <= 6; ++grade) Expect("grade", grade, ItemDescTool::BuildItemGradeName(grade));
    for (int32_t slot = 10; slot <= 16; ++slot) Expect("slot", slot, ItemDescTool::BuildEquipSlotName(slot));
    for (const int32_t type : {100, 101, 102, 105, 110, 120, 130, 140, 210, 220, 230, 240, 260, 270, 280, 290, 291, 292, 300, 304})
        Expect("resource", type, GameResourceDescTool::BuildName(GameResourceType(type)));

    for (const Ptr<ShopData>& shop : items.shopDatas) {
        Expect("shop", shop->shopType, ShopDescTool::BuildShopName(shop->shopType));
        for (int32_t cond = 1; cond <= 6; ++cond) {
            // Made anew for each condition, so no field is carried over from the one before. Area
            // 1 is there for conditions that name a place.
            ShopRewardGroupUnlockCond unlock;
            unlock.condType = cond;
            unlock.areaId = 1;
            // Conditions 3 and 4 are not asked for a text.
            if (cond != 3 && cond != 4) Expect("goods wait for", cond, ShopDescTool::BuildUnlockCondDesc(unlock));
        }
    }
    for (const Ptr<CashShopProductData>& product : items.cashShopProductDatas) {
        // The row holds the key of the name and not the name. LT would show a missing key as it
        // is, which the underscore in most keys gives away.
        Expect(product->productId.c_str(), 0, Localizer::LT(product->dispName));
        // Steps are counted from 0, by their position in growRewards.
        for (size_t step = 0; step < product->growRewards.size(); ++step)
            Expect(product->productId.c_str(), int64_t(step), CashShopDescTool::BuildGrowRewardCondDesc(product->productId, int32_t(step)));
    }
    for (const Ptr<GotchaData>& draw : GotchaRows().gotchas)
        Expect("draw", draw->gotchaId, GotchaDescTool::BuildName(GotchaID(draw->gotchaId)),
               GotchaDescTool::BuildDesc(GotchaID(draw->gotchaId)));
}

TEST_P(WorldTexts, PlacesMissionsAndGoals) {
    const StageBalanceData& stages = StageRows();
    for (const MissionData* mission : stages.GetAllMissionDatas()) {
        const MissionType type = MissionType(mission->missionType);
        Expect("mission", int32_t(type), StageDescTool::BuildMissionName(type), StageDescTool::BuildMissionDesc(type),
               StageDescTool::BuildMissionDescShort(type));
        // The degree is the position in stageIdsByDegree, so a mission is asked for as many
        // degrees as it has lists of stages.
        for (size_t degree = 0; degree < mission->stageIdsByDegree.size(); ++degree)
            Expect("degree of mission", int32_t(type), StageDescTool::BuildMissionDegree(type, int32_t(degree)));
        // Goes by the order of the enum: a mission type put before Solo is expected to have a
        // reward text, one put after it is not.
        if (type <= MissionType::Solo) Expect("reward of mission", int32_t(type), MissionDescTool::BuildMissionRewardDesc(type));
    }
    for (const auto& [id, stage] : stages.stageDataMap)
        for (const Ptr<RankObjectiveData>& objective : stage->rankObjectives)
            Expect("goal of stage", id, GameRankObjectiveDescTool::BuildDesc(*objective));
    // These numbers for squads, and the ways and targets below, are written down here and not
    // taken from rows.
    for (const int32_t squad : {0, 1, 100, 10001, 10002, 10003}) Expect("squad", squad, SquadDescTool::BuildSquadName(squad));
    for (const int32_t way : {0, 1, 2})
        Expect("way to fight", way, SquadDescTool::BuildSquadAIAggressionName(way), SquadDescTool::BuildSquadAIAggressionDesc(way));
    for (const int32_t target : {0, 1, 2, 3, 4})
        Expect("target", target, SquadDescTool::BuildSquadAITargetName(target), SquadDescTool::BuildSquadAITargetDesc(target));

    for (const AchievementData* each : AchievementRows().GetCachedSortedAchievementDatas())
        Expect("achievement", each->aid, AchievementDescTool::BuildName(each->aid), AchievementDescTool::BuildDesc(each->aid));
    for (const Ptr<AchievementSetData>& set : AchievementRows().achievementSetDatas)
        Expect("achievements", set->type, AchievementDescTool::BuildSetName(set->type), AchievementDescTool::BuildSetDesc(set->type));
    for (const Ptr<UnlockData>& unlock : UnlockRows().unlockDatas) {
        Expect("content", unlock->id, UnlockDescTool::BuildLockNotice(unlock->id));
        // A condition of team level 1 or less is met from the first moment.
        const bool isOpenFromTheStart = unlock->cond->type == int32_t(UnlockCondType::TeamLevel) && unlock->cond->reqTeamLevel <= 1;
        if (!isOpenFromTheStart)  // and so never announced
            Expect("content", unlock->id, UnlockDescTool::BuildUnlockContentDesc(unlock->id),
                   UnlockDescTool::BuildUnlockAlertText(unlock->id));
    }
    for (const Ptr<SpecialQuestPackData>& pack : SpecialQuestRows().questPacks)
        Expect("quest pack", pack->questPackType, SpecialQuestDescTool::BuildName(pack->questPackType),
               SpecialQuestDescTool::BuildDesc(pack->questPackType), SpecialQuestDescTool::BuildSubTitle(pack->questPackType));
    for (const Ptr<MedalData>& medals : MedalRows().datas)
        for (const Ptr<MedalGradeData>& grade : medals->grades) {
            // A medal's number has its category above the lowest 24 bits and its grade within
            // them. Category 2 with grade 3 is 33554435.
            const int32_t medal = medals->category << 24 | grade->grade;
            Expect("medal", medal, MedalDescTool::GetMedalName(medal), MedalDescTool::GetMedalDesc(medal));
        }
}

TEST_P(WorldTexts, GamesWithOthers) {
    // Ok is left out because its message is empty on purpose, which IsUnfinished would take for a
    // gap.
    for (const Arena::ResultCode code : All<Arena::ResultCode>())
        if (code != Arena::ResultCode::Ok) Expect("answer of the arena", int32_t(code), ArenaDescTool::BuildErrorMsg(code));
    for (int32_t tier = 0; tier <= 31; ++tier) Expect("tier", tier, ArenaDescTool::GetTierName(tier));
    for (int32_t rank = 0; rank <= 4; ++rank) Expect("raid", rank, ArenaDescTool::GetRaidRankName(rank));
    // One lap above a minute and one below, 59.75 s, since each uses a text of its own.
    Expect("lap", 0, ArenaDescTool::GetPlayTimeFromLapTime(198012350), ArenaDescTool::GetPlayTimeFromLapTime(5975));
    for (const Ptr<WorldBossData>& boss : ArenaRows().worldBossDatas) {
        // The category's name is asked by game type, which is put together from the category and
        // the boss's season.
        const int32_t type = GameType::Make(GameCategoryType::WorldBoss, boss->season, 0);
        Expect("world boss", boss->season, ArenaDescTool::GetCategoryName(type), ArenaDescTool::GetWorldBossDifficultyTypeName(1));
    }
    const StageBalanceData& stages = StageRows();
    // The y of the range is the highest tier and is itself included.
    for (int32_t tier = 1; tier <= stages.GetFlagPvpTierRange(1).y; ++tier) Expect("league", tier, FlagPvpDescTool::BuildTierName(tier));
    for (int32_t promotion = 1; promotion <= 7; ++promotion) Expect("promotion", promotion, FlagPvpDescTool::BuildPromotionName(promotion));

    const ChessBalanceData& chess = ChessRows();
    for (const Ptr<ChessSkillData>& skill : chess.skillDatas)
        Expect("skill of a piece", skill->type, ChessDescTool::GetSkillName(skill->type), ChessDescTool::GetSkillDesc(skill->type));
    // Takes the abilities from the enum and not from the rows, so one that no piece uses yet needs
    // a name as well.
    for (const ChessAbilityType type : All<ChessAbilityType>())
        Expect("ability of a piece", int32_t(type), ChessDescTool::GetAbilityName(type));
    for (const Ptr<ChessSeasonRewardData>& reward : chess.seasonRewardDatas)
        Expect("chess league", reward->leagueTier, ChessDescTool::BuildLeagueTierName(*reward));

    // Two different scales share one label in the report: privilege classes from 0 to 3 here,
    // positions from 0 to 9 in the next line.
    for (int32_t rank = 0; rank <= 3; ++rank) Expect("guild member", rank, GuildDescTool::BuildGuildMemberPrivilegeClassName(rank));
    for (int32_t rank = 0; rank <= 9; ++rank) Expect("guild member", rank, GuildDescTool::BuildGuildMemberPositionName(rank));
    const GuildBalanceData& guild = GuildRows();
    for (const Ptr<GuildMarkData>& mark : guild.guildMarkDatas)
        Expect("guild mark", mark->type, GuildDescTool::BuildGuidMarkName(mark->type), GuildDescTool::BuildGuidMarkDesc(mark->type));
    for (const Ptr<GuildSquareData>& square : guild.guildSquareDatas)
        Expect("guild square", square->type, GuildDescTool::BuildGuildSquareName(square->type),
               GuildDescTool::BuildGuildSquareDesc(square->type), GuildDescTool::BuildGuildSquarePlaceDesc(square->type));
    for (const Ptr<GuildOrnamentData>& ornament : guild.guildOrnamentDatas)
        Expect("guild ornament", ornament->type, GuildDescTool::BuildGuidOrnamentName(ornament->type),
               GuildDescTool::BuildGuidOrnamentDesc(ornament->type));

    const ManorDefenseBalanceData& manors = ManorDefenseRows();
    // The degree is fixed at 0, so the names of higher degrees are not looked at here.
    for (const Ptr<ManorData>& manor : manors.manors)
        Expect("manor", manor->type, ManorDefenseDescTool::BuildManorName(manor->type),
               ManorDefenseDescTool::BuildManorNumName(manor->type), ManorDefenseDescTool::BuildManorDegreeName(0));
    for (const Ptr<TowerData>& tower : manors.towers)
        Expect("tower", tower->raceType, ManorDefenseDescTool::BuildTowerDesc(tower->raceType));
    for (const Ptr<MercenaryData>& hand : manors.mercenaries)
        Expect("hired hand", hand->raceType, ManorDefenseDescTool::BuildMercenaryDesc(hand->raceType));

    // Conditions are described from their whole record, talks just from their type.
    for (const Ptr<InnRelationData>& relation : InnRows().relationDatas) {
        for (const Ptr<InnRelationCondData>& cond : relation->conds)
            Expect("guest", relation->race, InnDescTool::BuildInnRelationCondDesc(*cond));
        for (const Ptr<InnInteractionData>& talk : relation->interactionDatas)
            Expect("talk", talk->type, InnDescTool::BuildInnInteractionDesc(talk->type));
    }
    // The map goes from item to category. Foods of one category repeat the same check, so one
    // missing name is reported once for each of them.
    for (const auto& [item, category] : FoodRows().foodCategoryMap) Expect("food", category, FoodDescTool::GetFoodCategoryName(category));
    for (const Ptr<RozoSupportData>& support : RozoSupportRows().supportDatas) {
        Expect("support", support->supportType, RozoSupportDescTool::BuildName(support->supportType));
        // Just the text for 0 as second argument is built for each buff.
        for (const Ptr<RozoSupportBuffData>& buff : support->buffDatas)
            Expect("support", support->supportType, RozoSupportDescTool::BuildBuffDesc(*buff, 0));
    }
}

}  // namespace
}  // namespace game
