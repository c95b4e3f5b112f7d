/*
 * Growth goes by pairs: a To... check, then a step that alters the hero or, for Polish and
 * refining, only works out the outcome. Steps dereference rows and items that their checks have
 * found present, so a step has to follow its check with the hero unchanged in between. Prices come
 * from balance rows picked by grade, level, role or awakening level, and they are looked up with
 * the value from before the raise, while achievement counts report the value after it. Costs and
 * counts leave in a Deal, and charging them is left to the caller.
 */
#include "account/hero/ActorGrowth.h"

#include "account/hero/ActorSchemaUtil.h"
#include "account/hero/CostumeManager.h"
#include "account/hero/SkillSchemaUtil.h"
#include "account/progress/AchievementEvents.h"
#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"

namespace game {

using Updater = AchievementProgressUpdater;
using Obstacle = ActorGrowth::Obstacle;

namespace {

// A hero without a race row counts as role 0, so the cost lookups by role still get a number to
// search for.
int32_t RoleOf(const ActorSchema& hero) {
    const RaceData* race = hero.CachedRaceData();
    return race ? race->roleType : 0;
}

// Builds a new list, so the cards are not appended to the table row that the costs may come from.
// With no cards needed, no entry of zero cards is added.
GameResources WithCards(const GameResources& costs, const ActorSchema& hero, int32_t cards) {
    GameResources all(costs.begin(), costs.end());
    if (cards > 0) all.push_back(GameResourceDataUtil::MakeMaterialCost(ItemTypeUtil::ToActorCardType(hero.race), cards));
    return all;
}

}  // namespace

// ---- levels ----

Obstacle ActorGrowth::ToUsePotions(const ActorSchema& hero, const GameResources& potions) {
    if (potions.empty() || hero.level >= hero.MaxLevel()) return NotOffered;
    List<int32_t> types = Empty;
    for (const Ptr<GameResourceData>& potion : potions) {
        const ItemSchema* item = potion ? potion->item.get() : nullptr;
        // Each potion type may appear once, with its whole amount in count. Items without a data
        // row are refused here because UsePotions reads expAmount from that row unchecked.
        if (!item || !ItemTypeUtil::IsExpPotion(item->type) || !item->CachedItemData() || item->count < 1 || types.Contains(item->type))
            return NotOffered;
        types.push_back(item->type);
    }
    return nullptr;
}
// The hero stays as he is: the experience goes into the Deal, and the new level is worked out only
// for the counts. Three potions of 100 experience give a used count of 3 and 300 experience.
Deal ActorGrowth::UsePotions(const ActorSchema& hero, const GameResources& potions) {
    Deal deal{.cause = AnalyticsActionType::LevelUpActor, .actorIds = {hero._id}};
    // Summed in 64 bits, since count times expAmount can outgrow 32 bits; Saturated narrows the
    // totals where they are handed on.
    int64_t used = 0, exp = 0;
    for (const Ptr<GameResourceData>& potion : potions) {
        const ItemSchema& item = *potion->item;
        deal.costs.push_back(GameResourceDataUtil::MakeMaterialCost(item.type, item.count));
        used += item.count;
        exp += int64_t(item.count) * item.CachedItemData()->expAmount;
    }
    // The experience gained travels in the same list as the potions paid, but is built as a
    // reward.
    deal.costs.push_back(GameResourceDataUtil::MakePointReward(GameResourceType::HeroExp, Saturated(exp)));
    // MaxLevel caps the result. A hero who goes from level 10 to 12 reports 2 levels gained and,
    // below, level 12 reached.
    const int32_t level = ActorRows().expTableData->CalcNewLevelAndExp(hero.level, hero.MaxLevel(), hero.exp, Saturated(exp)).level;
    deal.counts = {Updater::CreateUsedExpPotionCount(Saturated(used)), Updater::CreateActorLevelUpCount(level - hero.level)};
    if (level > hero.level) deal.counts.push_back(Updater::CreateActorLevel(hero.race, level));  // for screens, which raise him before
    return deal;
}
bool ActorGrowth::HasPolishFor(const ActorSchema& hero, const TeamSchema& team) {
    if (hero.level >= hero.MaxLevel()) return false;
    // Experience he already holds counts too. If the level needs 100, then 40 held and 60 in the
    // bag are just enough, as the comparison accepts equality.
    int64_t exp = hero.exp;
    for (const Ptr<ItemSchema>& item : team.items)
        if (ItemTypeUtil::IsExpPotion(item->type)) exp += int64_t(item->count) * item->CachedItemData()->expAmount;
    return exp >= ActorRows().expTableData->CalcMaxExp(hero.level);
}

// ---- refining ----

Obstacle ActorGrowth::ToEnchant(const ActorSchema& hero) {
    // The row depends on the grade, so each star has its own ceiling. GetEnchantCosts and Enchant
    // use this row without looking whether it exists.
    const ActorEnchantData* row = ActorRows().GetEnchantData(hero.grade);
    // At its end another card would be paid for nothing.
    return row && !row->costs.IsNull() && hero.encLevel < row->maxEnchantLevel ? nullptr : NotOffered;
}
// If the team can pay for 37 times and the row's enchantTimes is 10, the answer is 37 with
// asMuchAsCanPay and 10 without. If it can pay for none, the count is raised to 1 before that
// limit applies.
int32_t ActorGrowth::CountEnchantments(const ActorSchema& hero, const TeamSchema& team, int64_t now, bool asMuchAsCanPay) {
    const int32_t times = std::max(1, ActorRows().CalcEnchantTimesByCosts(hero, team, now));
    return asMuchAsCanPay ? times : std::min(times, ActorRows().GetEnchantData(hero.grade)->enchantTimes);
}
// The cards join the list before it is multiplied, so they grow with the times as well: a row of
// 100 coins and 2 cards costs 300 coins and 6 cards for 3 times.
GameResources ActorGrowth::GetEnchantCosts(const ActorSchema& hero, int32_t times) {
    const ActorEnchantData& row = *ActorRows().GetEnchantData(hero.grade);
    return GameResourceDataUtil::GetMultipliedResources(WithCards(row.costs, hero, row.reqCardNum), times);
}
// Rounds up to whole refinings. Lacking 250 experience at 100 each gives (250 + 99) / 100 = 3
// times, which at 2 cards each makes 6. Where ToEnchant objects the answer is 0, and a row that
// gives no experience is kept away from the division.
int32_t ActorGrowth::CountCardsToRefine(const ActorSchema& hero) {
    if (ToEnchant(hero)) return 0;
    const ActorEnchantData& row = *ActorRows().GetEnchantData(hero.grade);
    const int32_t lacking = row.expTable->CalcTotalExp(row.maxEnchantLevel) - row.expTable->CalcAccumulatedExp(hero.encLevel, hero.encExp);
    return row.increaseExp > 0 ? (lacking + row.increaseExp - 1) / row.increaseExp * row.reqCardNum : 0;
}
// The draws depend on the seed, so the same seed, hero, maxTimes and tables bring the same results
// again. The hero himself isn't changed.
ActorGrowth::Enchantment ActorGrowth::Enchant(const ActorSchema& hero, int32_t maxTimes, int32_t seed) {
    MersenneTwister random(seed);
    int32_t exp = 0;
    Enchantment done;
    // This call also fills exp, which the level and the reward below need, so it has to come
    // first.
    done.results = ActorSchemaUtil::MakeEnchantActorResults(hero, maxTimes, exp, random);
    const ActorEnchantData& row = *ActorRows().GetEnchantData(hero.grade);
    const int32_t level = row.expTable->CalcNewLevelAndExp(hero.encLevel, row.maxEnchantLevel, hero.encExp, exp).level;
    // Paid by the number of results, not by maxTimes: if 10 were asked for and the fourth fills
    // him up, the price is that of 4.
    done.deal = {.cause = AnalyticsActionType::EnchantActor,
                 .costs = GetEnchantCosts(hero, int32_t(done.results.size())),
                 .counts = {Updater::CreateActorEnchantCount(level - hero.encLevel)},
                 .actorIds = {hero._id}};
    done.deal.costs.push_back(GameResourceDataUtil::MakePointReward(GameResourceType::ActorEnchantExp, exp));
    return done;
}

// ---- stars ----

Obstacle ActorGrowth::ToEvolve(const ActorSchema& hero) {
    // Refining has to be complete for the present grade before anything else is looked at, so that
    // is the reason the player reads first.
    if (hero.encLevel < ActorRows().GetActorMaxEnchantLevel(hero.grade)) return "code.evolveactorsequence.1";
    // The costs must exist for his grade and role, because Evolve dereferences them.
    return hero.grade < ActorRows().GetActorMaxGrade() && ActorRows().GetEvolutionCosts(hero.grade, RoleOf(hero)) ? nullptr : NotOffered;
}
Deal ActorGrowth::Evolve(ActorSchema& hero) {
    // Has to be read before the grade goes up: the step from 4 to 5 is priced by grade 4, while
    // the counts below report 5.
    const GameResources& costs = *ActorRows().GetEvolutionCosts(hero.grade, RoleOf(hero));
    ++hero.grade;
    // Refining starts anew with each star, as its levels are measured against the row of the new
    // grade.
    hero.encLevel = hero.encExp = 0;
    // Only the step that reaches 5 changes what he wears; other steps leave his costume alone.
    if (hero.grade == 5) hero.costume = int32_t(CostumeType::Grade5);
    return {AnalyticsActionType::EvolveActor,
            costs,
            {Updater::CreateTotalActorGradeCount(hero.grade), Updater::CreateActorGrade(hero.race, hero.grade)}};
}

// ---- skills and attributes ----

static int32_t LevelOfSkill(const ActorSchema& hero, int32_t skillId) {
    // A hero has no entry for a skill he has not raised yet; such a skill stands at the default
    // level of its type.
    const Ptr<SkillSchema> own = hero.FindSkillById(skillId);
    return own ? own->level : SkillRows().GetDefaultSkillLevel(hero.race, SkillSchemaUtil::GetActorSkillTypeById(hero.race, skillId));
}

bool ActorGrowth::IsOfCharacter(const SkillData& skill) {
    return skill.HasTag(int32_t(SkillTagType::Friendship) | int32_t(SkillTagType::Rage));
}
Obstacle ActorGrowth::ToLevelUpSkill(const ActorSchema& hero, int32_t skillId, int32_t count) {
    if (count < 1) return NotOffered;
    if (!SkillSchemaUtil::IsActorSkillSlotUnlocked(skillId, hero.race, hero.grade, hero.level)) return "code.uilevelupskillcmd.1";
    const int32_t level = LevelOfSkill(hero, skillId);
    // Asks about the level he has, then about the one he wants: at level 7 with count 3 these are
    // 7 and 10. The sum is made in 64 bits, so a huge count can't wrap round to a small level.
    for (const int32_t wanted : {level, Saturated(int64_t(level) + count)}) {
        using enum SkillSchemaUtil::CheckMaxActorSkillLevelResult;
        switch (SkillSchemaUtil::CheckMaxActorSkillLevel(skillId, wanted, hero)) {
            case Ok:
                // Leaves the switch only; the loop goes on to the wanted level.
                break;
            case Error:
                return "ERROR!!";
            case NotEnoughActorLevel:
                return "code.uilevelupactorskillcmd.1";
            case ReachedToMaxLevel:
                return "code.levelupactorskillsequence.1";
        }
    }
    // There must be a merged price for all the steps together, since LevelUpSkill uses it
    // unchecked.
    return SkillRows().MakeMergedActorSkillLevelUpCostData(level, count) ? nullptr : NotOffered;
}
Deal ActorGrowth::LevelUpSkill(ActorSchema& hero, int32_t skillId, int32_t count) {
    // The old level is needed three times after the skill has been raised or created: for the
    // price, for a new entry and as the start of the counted range.
    const int32_t old = LevelOfSkill(hero, skillId), type = SkillSchemaUtil::GetActorSkillTypeById(hero.race, skillId);
    const Ptr<SkillLevelUpCostData> price = SkillRows().MakeMergedActorSkillLevelUpCostData(old, count);
    Ptr<SkillSchema> skill = hero.FindSkillById(skillId);
    // A skill still at its default gets its entry now, at the old level, so that adding count is
    // right for both cases: default 1 and count 2 end at 3.
    if (!skill) hero.skills.push_back(skill = SkillSchemaUtil::CreateSkillSchema(skillId, old));
    skill->level += count;

    // Passive and active skills are counted apart, and the tag on the skill's row decides which
    // count moves.
    const bool isPassive = SkillRows().FindSkillData(type)->HasTag(int32_t(SkillTagType::PassiveSlot));
    return {.cause = AnalyticsActionType::LevelUpActorSkill,
            .costs = WithCards(price->costs, hero, price->reqActorCardNum),
            .counts = {Updater::CreateActorSkillLevelUpCount(count),
                       isPassive ? Updater::CreateAllPassiveSkillLevelCount(hero.race, old, skill->level)
                                 : Updater::CreateAllActiveSkillLevelCount(hero.race, old, skill->level)},
            .actorIds = {hero._id}};
}

// Without an entry of his own the attribute stands at the row's defaultLevel, which need not be 0.
int32_t ActorGrowth::GetAttrLevel(const ActorSchema& hero, const ActorAttrData& data) {
    const Ptr<ActorAttrSchema> own = hero.FindAttr(data.attrType);
    return own ? own->level : data.defaultLevel;
}
Obstacle ActorGrowth::ToLevelUpAttr(const ActorSchema& hero, int32_t attrType, const TeamSchema& team) {
    const RaceData* race = hero.CachedRaceData();
    const ActorAttrData* data = race ? race->FindAttrData(attrType) : nullptr;
    if (!data) return NotOffered;
    const int32_t level = GetAttrLevel(hero, *data);
    // The order of these checks decides which words the player gets: a locked attribute is
    // reported as locked even if its conditions fail too.
    if (!data->IsUnlocked(hero.race, hero.grade, hero.level)) return "code.heroviewcontextattribute.1";
    if (level >= data->maxLevel) return "code.heroviewcontextattribute.4";
    if (!data->IsAllConditionsSatisfied(team, level)) return "code.heroviewcontextattribute.2";
    // No costs for this level means that the step doesn't exist, not that it is free.
    return data->GetCosts(level).empty() ? NotOffered : nullptr;
}
Deal ActorGrowth::LevelUpAttr(ActorSchema& hero, int32_t attrType) {
    const ActorAttrData& data = *hero.CachedRaceData()->FindAttrData(attrType);
    const int32_t old = GetAttrLevel(hero, data);
    Ptr<ActorAttrSchema> attr = hero.FindAttr(attrType);
    // The list and attr share one object, so the level set on the next line reaches the hero. The
    // new entry starts with its type only; its level comes from old, which already includes the
    // default.
    if (!attr) hero.attrs.push_back(attr = std::make_shared<ActorAttrSchema>(ActorAttrSchema{attrType}));
    attr->level = old + 1;
    return {
        AnalyticsActionType::LevelUpActorAttr,
        data.GetCosts(old),
        {Updater::CreateActorAttrLevel(hero.race, attrType, attr->level), Updater::CreateTotalActorAttrLevelCount(attrType, attr->level)}};
}

// ---- runes ----

Obstacle ActorGrowth::ToLevelUpRuneCost(const ActorSchema& hero) {
    if (hero.runeCostLv >= ActorRows().maxActorRuneCostLevel) return "code.levelupactorrunecostlevelsequence.1";
    // The row is that of the level he has now; LevelUpRuneCost reads its price without a check.
    return ActorRows().FindActorRuneCostLevelData(RoleOf(hero), hero.runeCostLv) ? nullptr : NotOffered;
}
Deal ActorGrowth::LevelUpRuneCost(ActorSchema& hero) {
    // The lookup gets the level from before the increment: from 3 he pays by row 3 and ends at 4.
    return {AnalyticsActionType::LevelUpActorRuneCostLevel,
            ActorRows().FindActorRuneCostLevelData(RoleOf(hero), hero.runeCostLv++)->levelUpCosts};
}

// ---- awakening ----

namespace {

// The price belongs to the level he has, so it must be asked for before awkLevel goes up. A role
// without a row gives a null list, which ToAwaken turns into NotOffered.
GameResources AwakeningCosts(const ActorSchema& hero) {
    const ActorAwakeningTempleData* row = ActorRows().FindActorAwakeningTempleData(RoleOf(hero));
    return row ? row->MakeCosts(hero.race, hero.awkLevel) : nullptr;
}
// What the paid step and the opening of the temple have in common. Callers look at the highest
// awakening level themselves beforehand.
Obstacle ToAwaken(const ActorSchema& hero, const TeamSchema& team) {
    const RaceData* race = hero.CachedRaceData();
    if (!race || !race->awakeningData) return ActorGrowth::NotOffered;
    // Three things share one text: the top star, full refining at that star, and the conditions
    // set for his present awakening level.
    if (hero.grade < ActorRows().GetActorMaxGrade() || hero.encLevel < ActorRows().GetActorMaxEnchantLevel(hero.grade) ||
        !race->awakeningData->IsAllCondtionsSatisfied(hero.awkLevel, team))
        return "code.openawakeningtemplesequence.1";
    return AwakeningCosts(hero).IsNull() ? ActorGrowth::NotOffered : nullptr;
}
// The level goes up first, because the default skills are given for the places open at the new
// level. Costume and temple are left to the caller.
List<AchievementUpdater> RaiseAwakening(ActorSchema& hero) {
    ++hero.awkLevel;
    ActorSchemaUtil::SetDefaultAwkSkills(hero.race, hero.awkLevel, hero.awkSkills);
    return {Updater::CreateActorAwakeningLevel(hero.race, hero.awkLevel), Updater::CreateTotalActorAwakeningLevelCount(hero.awkLevel)};
}

}  // namespace

Obstacle ActorGrowth::ToOpenTemple(const ActorSchema& hero, const TeamSchema& team) {
    // An open temple has been paid for, so it isn't offered again until WinAwakening or a ticket
    // shuts it.
    return hero.isTempleOpened || hero.awkLevel >= ActorRows().maxAwakeningLevel ? NotOffered : ToAwaken(hero, team);
}
// The price is taken here and not after the battle; awkLevel stays the same until the battle is
// won.
Deal ActorGrowth::OpenTemple(ActorSchema& hero) {
    hero.isTempleOpened = true;
    return {AnalyticsActionType::OpenAwakeningTemple, AwakeningCosts(hero)};
}

Obstacle ActorGrowth::ToLevelUpAwakening(const ActorSchema& hero, const TeamSchema& team) {
    if (hero.awkLevel >= ActorRows().maxAwakeningLevel) return "code.levelupactorawakeninglevelsequence.1";
    if (const Obstacle obstacle = ToAwaken(hero, team)) return obstacle;
    // ToAwaken has already made sure of the race row and its awakeningData, so both can be
    // followed here.
    const bool isWonInBattle = !hero.CachedRaceData()->awakeningData->CanLevelUpAwkLevelWithoutBattle(hero.awkLevel);
    return isWonInBattle ? "code.levelupactorawakeninglevelsequence.2" : nullptr;
}
Deal ActorGrowth::LevelUpAwakening(ActorSchema& hero) {
    // Kept in a variable before RaiseAwakening runs: going from 2 to 3, the price is that of level
    // 2.
    const GameResources costs = AwakeningCosts(hero);
    return {AnalyticsActionType::LevelUpActorAwakeningLevel, costs, RaiseAwakening(hero)};
}

int32_t ActorGrowth::GetAwakeningStage(const ActorSchema& hero) {
    const RaceData* race = hero.CachedRaceData();
    if (!hero.isTempleOpened || hero.awkLevel >= ActorRows().maxAwakeningLevel || !race || !race->awakeningData) return 0;
    // Stages are kept by the level he has before the battle, and x is the stage id. A level
    // without an entry has no battle.
    const Ptr<Tuple2> stage = race->awakeningData->stageIdAndCustomLayoutsByLevel.ValueAt(hero.awkLevel);
    return stage ? stage->x : 0;
}
// There are no costs here, as OpenTemple took them. The temple shuts, so the next battle has to be
// opened and paid for again.
Deal ActorGrowth::WinAwakening(ActorSchema& hero) {
    hero.isTempleOpened = false;
    // Must stay ahead of RaiseAwakening, after which awkLevel is no longer 0.
    if (hero.awkLevel == 0) hero.costume = int32_t(CostumeType::Awakening);  // later he has chosen what he wears
    return {.counts = RaiseAwakening(hero)};
}

Obstacle ActorGrowth::ToUseGrowTicket(const ActorSchema& hero, int32_t itemType) {
    // Only the awakening level is compared; stars and refining don't matter, as the ticket sets
    // them. With a ticket for level 3, a hero at 2 may use it and one at 3 may not.
    const ItemData* ticket = RowOf::Item(itemType);
    if (!ticket || !ticket->actorGrowTicketData) return NotOffered;
    return hero.awkLevel < ticket->actorGrowTicketData->growAwkLevel ? nullptr : "code.useactorgrowticketsequence.1";
}
Deal ActorGrowth::UseGrowTicket(ActorSchema& hero, int32_t itemType) {
    // Both old values are overwritten below, but the costume and the achievements still need them.
    const int32_t oldGrade = hero.grade, oldAwkLevel = hero.awkLevel;
    hero.awkLevel = RowOf::Item(itemType)->actorGrowTicketData->growAwkLevel;
    hero.grade = ActorRows().GetActorMaxGrade();
    // The ceiling depends on the grade, so the grade has to be set first.
    hero.encLevel = ActorRows().GetActorMaxEnchantLevel(hero.grade);
    hero.encExp = 0;
    hero.isTempleOpened = false;
    if (oldAwkLevel == 0) hero.costume = int32_t(CostumeType::Awakening);
    // Runs after awkLevel is set, so places opened by all the skipped levels are filled at once.
    ActorSchemaUtil::SetDefaultAwkSkills(hero.race, hero.awkLevel, hero.awkSkills);
    return {AnalyticsActionType::UseActorGrowTicket,
            {GameResourceDataUtil::MakeMaterialCost(itemType, 1)},
            AchievementEvents::OfHeroRaised(hero, oldGrade, oldAwkLevel)};
}

// ---- awakening skills ----

Obstacle ActorGrowth::ToSelectAwkSkill(const ActorSchema& hero, int32_t sid, int32_t type) {
    // A clash of categories is no obstacle: FindAwkSkillInTheWay can name the other skill
    // beforehand, and SelectAwkSkill takes it out.
    if (!SkillSchemaUtil::IsAwkSkillSlotUnlocked(sid, hero.awkLevel)) return "code.selectactorawkskillsequence.1";
    const SkillData* skill = SkillRows().FindSkillData(type);
    if (!skill) return NotOffered;
    return skill->HasTag(int32_t(SkillTagType::Deactivate)) ? "code.selectactorawkskillsequence.2" : nullptr;
}
// Skills without a category clash with nothing; without the null check, two of them would count as
// the same.
static bool IsSameCategory(int32_t type, int32_t other) {
    const AwkSkillCategoryData* category = SkillRows().FindAwkCategoryDataBySkillType(type);
    return category && category == SkillRows().FindAwkCategoryDataBySkillType(other);
}
// The skill in the chosen place itself is passed over, since it gives way anyway.
Ptr<AwkSkillSchema> ActorGrowth::FindAwkSkillInTheWay(const ActorSchema& hero, int32_t sid, int32_t type) {
    for (const Ptr<AwkSkillSchema>& skill : hero.awkSkills)
        if (skill && skill->sid != sid && IsSameCategory(skill->type, type)) return skill;
    return nullptr;
}
void ActorGrowth::SelectAwkSkill(ActorSchema& hero, int32_t sid, int32_t type) {
    // Clears both the place and the category before adding; the other way round the new skill
    // would be erased too. If place 1 holds one skill and place 2 another of the new one's
    // category, choosing for place 1 removes both.
    std::erase_if(hero.awkSkills, [=](const auto& skill) { return !skill || skill->sid == sid || IsSameCategory(skill->type, type); });
    hero.awkSkills.push_back(std::make_shared<AwkSkillSchema>(AwkSkillSchema{sid, type}));
}
Obstacle ActorGrowth::ToUnselectAwkSkill(const ActorSchema& hero, int32_t sid) {
    return SkillSchemaUtil::IsAwkSkillSlotUnlocked(sid, hero.awkLevel) ? nullptr : "code.unselectactorawkskillsequence.1";
}
void ActorGrowth::UnselectAwkSkill(ActorSchema& hero, int32_t sid) {
    // An empty place is no error: then nothing goes but null entries.
    std::erase_if(hero.awkSkills, [sid](const auto& skill) { return !skill || skill->sid == sid; });
}

}  // namespace game
