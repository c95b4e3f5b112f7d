/*
 * Works out how many heroes can be improved and how many things can be upgraded, made, collected
 * or looked at for the first time. Most checks judge a single hero or item, and two small
 * templates apply them either to the one that the badge names or to the whole team, adding up the
 * results. A check typically passes through unlocks and balance data first and asks about costs
 * last. Stacks, full bags, recipes and alchemy slots go through their lists with filters of their
 * own. Everything is read anew at each call, so no order of calls is needed between the badges.
 */
#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/SkillSchemaUtil.h"
#include "account/hero/ThingUse.h"
#include "account/item/ItemDeals.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/TeamRecords.h"
#include "screens/parts/item/CostList.h"
#include "screens/parts/notifier/NotifierContexts.h"

// What heroes can grow into, and what is new in the bag.

namespace game {
namespace {

/// Over the one that the badge asks about, or over all.
template <auto check>
int32_t Heroes(const ActorContext& context) {
    // A named hero is judged alone and needn't belong to the team.
    if (context.actor) return check(*context.actor);
    // This is a sum of results, not a number of heroes, since a check may return more than 1. Two
    // heroes with 2 and 1 open awakening slots give 3.
    int32_t count = 0;
    for (const auto& hero : Team().actors)
        if (hero) count += check(*hero);
    return count;
}
template <auto check>
int32_t Items(const ItemContext& context) {
    // Same contract as for heroes: a named item is judged by itself, and without one the results
    // of all items that aren't null are added up.
    if (context.item) return check(*context.item);
    int32_t count = 0;
    for (const auto& item : Team().items)
        if (item) count += check(*item);
    return count;
}

bool CanTrain(const ActorSchema& hero) {
    // The filter is a set of bits, and a single one of them bars training. A hero without race
    // data can't train either, so callers may use CachedRaceData() unchecked once this has
    // returned true.
    const RaceData* race = hero.CachedRaceData();
    return race && !(race->contentsFilter & int32_t(RaceContentsFilter::NoTraining));
}

const Notifies<ActorContext> enchant(NotifierType::ActorEnchantable, Heroes<[](const ActorSchema& hero) {
                                         const ActorBalanceData* rules = BalanceManager::GetActorBalanceData();
                                         // The row belongs to the hero's present grade, so the
                                         // highest level and the costs change when the hero
                                         // evolves.
                                         const ActorEnchantData* data = rules ? rules->GetEnchantData(hero.grade) : nullptr;
                                         // The null test for data has to stand before the
                                         // comparison of levels, which reads from it. A hero
                                         // already at the grade's highest level is out.
                                         if (!UnlockDescTool::IsUnlocked(UnlockId::ActorEnchant) || !data || !CanTrain(hero) ||
                                             hero.encLevel >= data->maxEnchantLevel)
                                             return 0;
                                         // Cards are ordinary items whose type is derived from the
                                         // race. Having none is the same as having too few: with
                                         // reqCardNum 5, both no stack and a stack of 4 give 0.
                                         const Ptr<ItemSchema> cards = Team().FindItemByItemType(ItemTypeUtil::ToActorCardType(hero.race));
                                         return cards && cards->count >= data->reqCardNum && HasThings(data->costs) ? 1 : 0;
                                     }>);

const Notifies<ActorContext> evolve(NotifierType::ActorEvolvable, Heroes<[](const ActorSchema& hero) {
                                        const ActorBalanceData* rules = BalanceManager::GetActorBalanceData();
                                        // The counterpart to enchanting: the hero must have
                                        // reached the highest enchant level of the present grade,
                                        // and there must be a grade above it. If that level is 10,
                                        // a hero at 9 isn't ready and one at 10 is.
                                        if (!UnlockDescTool::IsUnlocked(UnlockId::ActorEvolve) || !rules || !CanTrain(hero) ||
                                            hero.grade >= rules->GetActorMaxGrade() ||
                                            hero.encLevel < rules->GetActorMaxEnchantLevel(hero.grade))
                                            return 0;
                                        // The race data needs no test here, because CanTrain has
                                        // already refused heroes without it.
                                        const auto* costs = rules->GetEvolutionCosts(hero.grade, hero.CachedRaceData()->roleType);
                                        return costs && HasThings(*costs) ? 1 : 0;
                                    }>);

const Notifies<ActorContext> awakeningSkills(NotifierType::ActorAwkSkill, Heroes<[](const ActorSchema& hero) {
                                                 const SkillBalanceData* rules = BalanceManager::GetSkillBalanceData();
                                                 // Counts slots, so one hero can add several. A slot
                                                 // counts if it isn't fixed, the hero's awkLevel has
                                                 // opened it and no skill is recorded under its id;
                                                 // each such true adds 1.
                                                 int32_t open = 0;
                                                 if (UnlockDescTool::IsUnlocked(UnlockId::ActorSkill) && rules)
                                                     for (const auto& slot : rules->awkSkillUnlockDatas)
                                                         open += !slot->isFixed &&
                                                                 SkillSchemaUtil::IsAwkSkillSlotUnlocked(slot->sid, hero.awkLevel) &&
                                                                 !hero.FindAwkSkillById(slot->sid);
                                                 return open;
                                             }>);

/// A skill that never grew has no record yet.
bool CanLevelUpSkill(const ActorSchema& hero, const SkillData& skill) {
    using enum SkillTagType;
    // Only these four bits matter to the comparison below. Other tags on the skill are masked out
    // and can't disturb it.
    constexpr int32_t Slots = int32_t(DefaultSlot) | int32_t(UltimateSlot) | int32_t(PassiveSlot) | int32_t(SpecialSlot);
    // Skills tagged Equip stay as they are, and so do those with DefaultSlot as their only slot.
    // One tagged with both DefaultSlot and UltimateSlot differs from the plain default and may
    // grow.
    const bool staysAsItIs = skill.HasTag(int32_t(Equip)) || (skill.tag & Slots) == int32_t(DefaultSlot);
    // ToLevelUpSkill yields something when there is an obstacle to one more level, hence the
    // negation. After that, at least one level must also be possible for the team at this moment.
    return !staysAsItIs && CanTrain(hero) && !ActorGrowth::ToLevelUpSkill(hero, skill.skillId, 1) &&
           SkillRows().GetMaxSkillLevelUpCount(Team(), hero, skill.type, Now()) > 0;
}
/// Heroes count once, however many of their skills can grow.
int32_t CanLevelUpSkills(const ActorSchema& hero) {
    const RaceData* race = hero.CachedRaceData();
    const SkillBalanceData* rules = BalanceManager::GetSkillBalanceData();
    return race && rules && UnlockDescTool::IsUnlocked(UnlockId::ActorSkill) &&
           std::ranges::any_of(race->actorSkillList, [&](const auto& entry) {
        // The race lists the skills by type, and those without a row or belonging to the character
        // are passed over. The search ends at the first that can grow, so the result is 0 or 1.
        const SkillData* skill = rules->FindSkillData(entry->skillType);
        return skill && !ActorGrowth::IsOfCharacter(*skill) && CanLevelUpSkill(hero, *skill);
    });
}
const Notifies<ActorContext> skillLevels(NotifierType::ActorSkillLevelUp, Heroes<CanLevelUpSkills>);
// This type of badge has two entries, told apart by the class of their context: the one above sums
// over heroes, this one answers for one hero and, if wanted, one skill.
const Notifies<ActorSkillContext> skillLevel(NotifierType::ActorSkillLevelUp, [](const ActorSkillContext& context) -> int32_t {
    if (!context.actor || !UnlockDescTool::IsUnlocked(UnlockId::ActorSkill)) return 0;
    // A skillType of 0 asks about the hero as a whole. Any other is looked up and judged alone,
    // and an unknown one gives 0.
    if (context.skillType == 0) return CanLevelUpSkills(*context.actor);
    const SkillData* skill = RowOf::Skill(context.skillType);
    return skill && CanLevelUpSkill(*context.actor, *skill);
});

int32_t CanLevelUpAttr(const ActorSchema& hero, int32_t attrType) {
    // Race data is fetched before CanTrain has run, so it is tested here.
    const ActorAttrData* attr = hero.CachedRaceData() ? hero.CachedRaceData()->FindAttrData(attrType) : nullptr;
    // The costs depend on the level that the attribute has now, which is why they are worked out
    // for the hero and not read from a fixed list. They come last, after everything that could
    // forbid the step.
    return attr && UnlockDescTool::IsUnlocked(UnlockId::ActorAttr) && CanTrain(hero) &&
                   !ActorGrowth::ToLevelUpAttr(hero, attrType, Team()) && HasThings(attr->GetCosts(ActorGrowth::GetAttrLevel(hero, *attr)))
               ? 1
               : 0;
}
int32_t CanLevelUpAttrs(const ActorSchema& hero) {
    int32_t count = 0;
    // Each attribute counts by itself, so a hero can add up to 3, unlike with skills.
    for (const ActorAttrType type : {ActorAttrType::Rage, ActorAttrType::Friendship, ActorAttrType::Monster})
        count += CanLevelUpAttr(hero, int32_t(type));
    return count;
}
const Notifies<ActorContext> character(NotifierType::ActorAttributeLevelUp, Heroes<CanLevelUpAttrs>);
const Notifies<ActorAttributeContext> attribute(NotifierType::ActorAttributeLevelUp, [](const ActorAttributeContext& context) {
    if (!context.actor) return 0;
    // The value -1 stands for all attributes of the hero, any other for the one of that type.
    return context.attributeType == -1 ? CanLevelUpAttrs(*context.actor) : CanLevelUpAttr(*context.actor, context.attributeType);
});

const Notifies<ActorContext> awakening(NotifierType::ActorAwakening, Heroes<[](const ActorSchema& hero) {
                                           if (!UnlockDescTool::IsUnlocked(UnlockId::ActorAwaken) || !CanTrain(hero)) return 0;
                                           if (ActorGrowth::GetAwakeningStage(hero) != 0) return 1;  // paid, and not fought yet
                                           // Only when both ways are barred is there nothing to
                                           // do. If either the temple can be opened or the
                                           // awakening level raised, the costs below decide.
                                           if (ActorGrowth::ToOpenTemple(hero, Team()) && ActorGrowth::ToLevelUpAwakening(hero, Team()))
                                               return 0;
                                           const ActorBalanceData* rules = BalanceManager::GetActorBalanceData();
                                           const auto* temple = rules->FindActorAwakeningTempleData(hero.CachedRaceData()->roleType);
                                           // The costs are put together from the race and the
                                           // present awakening level, on the basis of the temple
                                           // row for the hero's role.
                                           return temple && HasThings(temple->MakeCosts(hero.race, hero.awkLevel)) ? 1 : 0;
                                       }>);

// ---- new things ----

template <UnlockId unlock, auto isKind>
int32_t IsNewKind(const ItemSchema& item) {
    // Both the kind and the unlock are template arguments, so each use is a function of its own
    // that fits into Items. The kind is tested first, which keeps items of other kinds out of the
    // rest.
    return isKind(item.type) && item.IsNew() && UnlockDescTool::IsUnlocked(unlock) ? 1 : 0;
}
// Lambdas without captures can serve as template arguments, which is how these three reach
// IsNewKind.
constexpr auto IsRune = [](int32_t type) { return ItemTypeUtil::IsRune(type); };
constexpr auto IsGlass = [](int32_t type) { return ItemTypeUtil::IsElStone(type); };
constexpr auto IsPet = [](int32_t type) { return ItemTypeUtil::IsPet(type); };

const Notifies<ItemContext> newGear(NotifierType::EquipNew, [](const ItemContext& context) {
    // The switch is read at every call, so it takes effect at once. It silences gear and runes;
    // glass and pets don't consult it.
    return *NotifierManager::SuppressEquipNew ? 0 : Items<IsNewKind<UnlockId::Equip, IsPlainGear>>(context);
});
const Notifies<ItemContext> newRunes(NotifierType::RuneNew, [](const ItemContext& context) {
    return *NotifierManager::SuppressEquipNew ? 0 : Items<IsNewKind<UnlockId::Rune, IsRune>>(context);
});
const Notifies<ItemContext> newGlass(NotifierType::ElStoneNew, Items<IsNewKind<UnlockId::ElStone, IsGlass>>);
const Notifies<ItemContext> newPets(NotifierType::PetNew, Items<IsNewKind<UnlockId::Pet, IsPet>>);

template <bool runes>
int32_t CanUpgrade(const ItemSchema& item) {
    const ItemBalanceData* rules = BalanceManager::GetItemBalanceData();
    // Comparing IsRune with the template argument splits equipment into two halves without
    // overlap, so no item counts for both badges. Both depend on the same unlock.
    return rules && ItemTypeUtil::IsEquipment(item.type) && ItemTypeUtil::IsRune(item.type) == runes &&
                   UnlockDescTool::IsUnlocked(UnlockId::EquipEnchant) &&
                   rules->CanUpgradeItem(item.type, item.rarity, item.level) == ItemBalanceData::CanUpgradeItemResult::Ok
               ? 1
               : 0;
}
const Notifies<ItemContext> gearUpgrades(NotifierType::EquipUpgradable, Items<CanUpgrade<false>>);
const Notifies<ItemContext> runeUpgrades(NotifierType::RuneUpgradable, Items<CanUpgrade<true>>);

const Notifies<StackableItemContext> newStacks(NotifierType::StackableItemNew, [](const StackableItemContext& context) {
    const TeamSaveData* seen = Session::Instance().TeamSaveData();
    const auto isNew = [seen](int32_t type) {
        // Whether a stack is new is kept in the save for each type, not in the item. Without a
        // save nothing is new.
        return seen && ItemTypeUtil::IsStackable(type) && !seen->LoadLatestStackableItemChecked(type);
    };
    // The value -1 means that no single type was named. A named one is answered without looking
    // whether the team holds any of it.
    if (context.itemType != -1) return int32_t(isNew(context.itemType));
    return int32_t(std::ranges::count_if(Team().items, [&](const Ptr<ItemSchema>& item) {
        const ItemData* data = item->CachedItemData();
        // With no kinds asked, an item passes even without data. Once kinds are given, an item
        // without data has no kind to compare and is left out.
        return (context.itemKindTypes.empty() || (data && context.itemKindTypes.Contains(ItemKindType(data->kindType)))) &&
               isNew(item->type);
    }));
});

/// Stacks count with all that lies in them. What was counted for one kind isn't counted again for the next.
const Notifies<BagContext> fullBags(NotifierType::BagFull, [](const BagContext& context) {
    const ItemBalanceData* rules = BalanceManager::GetItemBalanceData();
    List<Ptr<ItemSchema>> items = Team().items;
    for (const ItemKindType kind : context.itemKindTypes) {
        const int32_t bag = rules ? rules->GetBagIdByItemKindType(kind) : 0, size = Team().GetBagSize(bag);
        int64_t sum = 0;
        // The predicate does two jobs: it adds up the counts of items in this bag and removes them
        // from the list. A second kind that leads to the same bag therefore finds a sum of 0.
        std::erase_if(items, [&](const Ptr<ItemSchema>& item) {
            if (bag != 0 && rules->GetBagIdByItemType(item->type) != bag) return false;
            if (bag != 0) sum += item->count;
            return true;
        });
        // Reaching the size is already full: stacks of 60 and 45 make 105 in a bag of 100. A size
        // of -1 never counts as full.
        if (size != -1 && sum >= size) return 1;
    }
    return 0;
});

/// A thing that is good enough to start from, or a recipe that one has learnt. Costs come later.
int32_t CanCraft(const ItemCraftData* recipe) {
    // Accepting null lets the callers pass on the result of FindCraftData without a test of their
    // own.
    if (!recipe) return 0;
    const auto type = ItemCraftType(recipe->craftType);
    const bool isGear = type == ItemCraftType::ExclusiveWeapon || type == ItemCraftType::RareEquipment;
    // Gear and meals have unlocks of their own, and every other craft type falls under Alchemy.
    if (!UnlockDescTool::IsUnlocked(isGear ? UnlockId::EquipCraft : type == ItemCraftType::Meal ? UnlockId::Meal : UnlockId::Alchemy))
        return 0;
    if (!isGear) return recipe->IsAllConditionsSatisfied(Team());
    // One fitting piece suffices, and the recipe counts once however many there are. Locked or
    // worn pieces can't be the one to start from.
    return std::ranges::any_of(Team().items, [recipe](const Ptr<ItemSchema>& item) {
        return ItemDeals::IsMainPiece(*item, *recipe) && !item->locked && !item->IsEquipped();
    });
}
const Notifies<ItemCraftContext> crafts(NotifierType::ItemCraft, [](const ItemCraftContext& context) {
    const ItemBalanceData* rules = BalanceManager::GetItemBalanceData();
    int32_t count = 0;
    if (!rules) return 0;
    // For named items craftType plays no part. It filters only when the list is empty, where -1
    // lets every recipe through.
    for (const int32_t type : context.itemTypes) count += CanCraft(rules->FindCraftData(type));
    if (context.itemTypes.empty())
        for (const auto& recipe : rules->itemCraftDatas)
            if (context.craftType == -1 || recipe->craftType == context.craftType)
                count += CanCraft(rules->FindCraftData(recipe->targetItemType));
    return count;
});

const Notifies<AlchemyContext> alchemy(NotifierType::Alchemy, [](const AlchemyContext& context) {
    // The time is taken once, so all slots are measured at the same moment.
    const int64_t now = Now();
    // An empty slotIdxs asks about all slots. The first with a reward ends the search, so the
    // answer is 0 or 1 and not a number of slots.
    for (const auto& slot : Team().alchemies)
        if (slot && (context.slotIdxs.empty() || context.slotIdxs.Contains(slot->slotIdx)) &&
            Team().GetAlchemyRewardCount(slot->slotIdx, now) > 0)
            return 1;
    return 0;
});

}  // namespace
}  // namespace game
