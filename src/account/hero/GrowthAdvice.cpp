/*
 * Finds the one step that would raise battle power most among some heroes. For each way and hero
 * it takes the step on a clone, compares the power before and after in the same outfit, and keeps
 * the larger gain; the team and the real heroes are only read. Steps that can be done at once
 * compete apart from goals to save for, and a goal wins only by a wide margin. Words and Tab then
 * turn the result into a sentence and a page.
 */
#include "account/hero/GrowthAdvice.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/ActorPower.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/hero/OutfitChoice.h"
#include "account/hero/ThingUse.h"
#include "account/item/ItemDeals.h"
#include "account/item/ItemDescTool.h"
#include "account/item/ItemGrowth.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/progress/UnlockDescTool.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/ForgeRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/OwnWeapon.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "text/GameResourceDescTool.h"
#include "text/Localizer.h"

namespace game {
namespace {

using Way = GrowthAdvice::Way;

// Each way but None needs a row, because Words and Take use what Find returns without a check. The
// rows are also the order of trial: a later one must gain strictly more, so the upper row stays on
// a tie. `tab` is the page to open and also the key by which OutfitOf picks the slots to look at.
const struct {
    Way way;
    const char *words, *tab;  // without words of its own: what its tab is called
    UnlockId unlock;
} Ways[] = {
    {Way::Thing, "ui.advice.thing", "Equip", UnlockId::Equip},
    {Way::Gear, "ui.advice.gear", "Equip", UnlockId::Equip},
    {Way::Runes, nullptr, "Rune", UnlockId::Rune},
    {Way::LampGlass, nullptr, "ElStone", UnlockId::ElStone},
    {Way::Pet, nullptr, "Pet", UnlockId::Pet},
    {Way::Forge, "ui.advice.forge", "Equip", UnlockId::EquipEnchant},
    {Way::Star, "ui.advice.star", "Evolution", UnlockId::ActorEvolve},
    {Way::StarAndCards, "ui.advice.starandcards", "Evolution", UnlockId::ActorEvolve},
    {Way::Refining, "ui.advice.refining", "Enchant", UnlockId::ActorEnchant},
    {Way::Polish, "ui.advice.polish", "LevelUp", UnlockId::ActorLevelUp},
    {Way::Skill, nullptr, "Skill", UnlockId::ActorSkill},
    {Way::Character, nullptr, "Attribute", UnlockId::ActorAttr},
    {Way::OwnWeapon, "ui.advice.ownweapon", "Equip", UnlockId::EquipCraft},
    {Way::SaveForAStar, "ui.advice.savestar", "Evolution", UnlockId::ActorEvolve},
    {Way::SaveForRefining, "ui.advice.savecards", "Enchant", UnlockId::ActorEnchant},
    {Way::Awakening, "ui.advice.awakening", "Awakening", UnlockId::ActorAwaken},
};
// The rows have an unnamed type, so the null is cast to a row pointer; `auto` needs the same type
// from both returns.
const auto* Find(Way way) {
    for (const auto& row : Ways)
        if (row.way == way) return &row;
    return static_cast<decltype(&Ways[0])>(nullptr);
}

// Without a calculator every power is 0, so the differences are 0 too and no step tried on a clone
// counts as a gain.
int32_t PowerOf(const ActorSchema& hero, int32_t outfit = 0) {
    return ActorPower::current ? ActorPower::current->CalcActorBattlePower(hero, {.equipPresetIdx = outfit}) : 0;
}

/// Where he has no gear of his own he wears the road's, all of it: it is there that more helps. So with runes, lamp glass and pets.
int32_t OutfitOf(const ActorSchema& hero, int32_t asked, const char* tab) {
    // Decided for each tab by itself: in outfit 2 with runes but no gear, runes are weighed in 2
    // and gear in 0.
    const auto isWorn = [&](EquipSlotType slot) { return hero.GetEquipItemSchemaAtSlot(int32_t(slot), asked) != nullptr; };
    return std::ranges::any_of(OutfitChoice::Slots(tab), isWorn) ? asked : 0;
}
/// What lies in the bag, and what he wears in other outfits only.
List<Ptr<ItemSchema>> SpareFor(const ActorSchema& hero, const TeamSchema& team, int32_t outfit) {
    List<Ptr<ItemSchema>> spare(team.items.begin(), team.items.end());
    // Outfit 0 is offered the bag only. For another one, what it wears itself is left out, as that
    // is no spare.
    if (outfit != 0)
        for (const auto& item : hero.GetAllPresetEquips())
            if (item && !hero.GetEquipItemById(item->_id, outfit)) spare.push_back(item);
    return spare;
}

/// As far as so many cards lead, if none of them counts for more. False: not to the next level.
bool Refine(ActorSchema& hero, int32_t times) {
    // Counts plain experience, without lucky draws: 5 times at 10 each add 50. The hero's grade
    // must have a row.
    const ActorEnchantData& row = *ActorRows().GetEnchantData(hero.grade);
    const int32_t before = hero.encLevel;
    const auto after = row.expTable->CalcNewLevelAndExp(before, row.maxEnchantLevel, hero.encExp, times * row.increaseExp);
    hero.encLevel = after.level;
    hero.encExp = after.exp;
    return hero.encLevel > before;
}

/// With all that is in the bag. False: not to the next level.
bool Polish(ActorSchema& hero, const TeamSchema& team) {
    // Summed in 64 bits because count times amount can pass the 32-bit range, then cut to
    // INT32_MAX for the table. Nothing leaves the bag; only the copy's level and experience
    // change.
    int64_t exp = 0;
    for (const Ptr<ItemSchema>& item : team.items)
        if (ItemTypeUtil::IsExpPotion(item->type) && item->CachedItemData())
            exp += int64_t(item->count) * item->CachedItemData()->expAmount;
    const int32_t before = hero.level;
    if (before >= hero.MaxLevel()) return false;
    const auto after =
        ActorRows().expTableData->CalcNewLevelAndExp(before, hero.MaxLevel(), hero.exp, int32_t(std::min<int64_t>(exp, INT32_MAX)));
    hero.level = after.level;
    hero.exp = after.exp;
    return hero.level > before;
}

/// What nobody wears, the plainest first, as many as the forge takes at once.
List<Ptr<ItemSchema>> Scraps(const ItemSchema& forWhat, const TeamSchema& team) {
    constexpr size_t Many = 10;
    const ItemData* kind = forWhat.CachedItemData();
    const List<int32_t>* usable = kind ? ItemRows().FindUsableMatTypes(ItemKindType(kind->kindType)) : nullptr;
    List<Ptr<ItemSchema>> scraps = Empty;
    // Clones are collected, since the counts are trimmed below and the team's own items must keep
    // theirs. Without a list of usable kinds nothing qualifies.
    for (const Ptr<ItemSchema>& spare : team.items)
        if (usable && spare->CachedItemData() && usable->Contains(spare->CachedItemData()->kindType) && !spare->locked &&
            !spare->IsEquipped())
            scraps.push_back(Clone(spare));
    // Sorting by rarity and then level has to come before the cut, so that the plainest ten
    // entries stay. After it the count within each entry is cut to ten as well: a stack of 25 goes
    // in as 10.
    std::ranges::sort(scraps, {}, [](const auto& spare) { return std::pair(spare->rarity, spare->level); });
    if (scraps.size() > Many) scraps.resize(Many);
    for (const Ptr<ItemSchema>& spare : scraps) spare->count = std::min(spare->count, int32_t(Many));
    return scraps;
}

/// The worn thing that gains most.
template <class CanPay>
Ptr<ActorSchema> Strengthen(const ActorSchema& hero, const TeamSchema& team, int32_t outfit, CanPay canPay) {
    Ptr<ActorSchema> best;
    for (const EquipSlotType slot : OutfitChoice::Slots("Equip")) {
        const Ptr<ItemSchema> worn = hero.GetEquipItemSchemaAtSlot(int32_t(slot), outfit);
        if (!worn || worn->CachedItemData()->IsNotEnchantable() || worn->level >= ItemGrowth::GetLevelCap(*worn)) continue;
        const auto scraps = Scraps(*worn, team);
        if (scraps.empty() || !canPay(ItemDeals::GetEnchantCosts(*worn, scraps))) continue;
        const Ptr<ItemSchema> better = Clone(worn);
        ItemGrowth::Enchant(*better, scraps, 1);
        const Ptr<ActorSchema> tried = hero.Clone();
        // The old thing has to go first, because a taken place refuses the new one. The null team
        // keeps the bag out of the trial.
        ActorSchemaUtil::RemoveEquipItemFromActor(*tried, *tried->GetEquipItemSchemaAtSlot(int32_t(slot), outfit), nullptr, outfit);
        ActorSchemaUtil::SetEquipItemToActor(*tried, int32_t(slot), better, nullptr, outfit);
        // The first candidate is kept even if it gains nothing; For drops it then.
        if (!best || PowerOf(*tried, outfit) > PowerOf(*best, outfit)) best = tried;
    }
    return best;
}

/// With the weapon by which he is known, if he has none and the forge can make it now: as it is at least.
template <class CanPay>
Ptr<ActorSchema> WithOwnWeapon(const ActorSchema& hero, const TeamSchema& team, int32_t outfit, CanPay canPay) {
    constexpr int32_t Place = int32_t(EquipSlotType::ExcWeapon);
    const ItemData* own = OwnWeapon::Of(hero.race);
    const ItemCraftData* recipe = own ? ItemRows().FindCraftData(own->itemType) : nullptr;
    if (!recipe || hero.GetEquipItemSchemaAtSlot(Place, outfit) || !recipe->IsAllConditionsSatisfied(team) ||
        !canPay(recipe->GetCosts({}, nullptr, 1)))
        return nullptr;
    // The generator starts from the same seed at each call and every option's seed is set to 0, so
    // the advice doesn't change with luck from one call to the next.
    MersenneTwister luck(1);
    const Ptr<ItemSchema> weapon = recipe->GetRewards(own->itemType, {}, 1, 0, luck).front()->item;
    for (int32_t& op : weapon->ops) op = ItemSchemaUtil::SetItemOpSeed(op, 0);
    return TryOn(hero, weapon.get(), Place, outfit);
}

/// What the forge has worked on.
Ptr<ItemSchema> FindStrengthened(const ActorSchema& before, const ActorSchema& after, int32_t outfit) {
    for (const EquipSlotType slot : OutfitChoice::Slots("Equip")) {
        const Ptr<ItemSchema> worn = before.GetEquipItemSchemaAtSlot(int32_t(slot), outfit);
        if (worn && worn->level < after.GetEquipItemSchemaAtSlot(int32_t(slot), outfit)->level) return worn;
    }
    return nullptr;
}

/// The star, then as much refining as can be paid beside it. Returns what all of it costs.
GameResources EvolveAndRefine(ActorSchema& hero, const TeamSchema& team, int64_t now) {
    // The star comes first, so that refining is counted and priced for the hero as the star leaves
    // him.
    const GameResources star = ActorGrowth::Evolve(hero).costs;
    GameResources costs(star.begin(), star.end());
    if (ActorGrowth::ToEnchant(hero)) return costs;
    // This count knows nothing of the star's price, so it is only where to start. It goes down
    // until both can be paid together: if 8 times can be paid alone but only 5 beside the star,
    // then 8, 7 and 6 fail and 5 is taken.
    for (int32_t times = ActorRows().CalcEnchantTimesByCosts(hero, team, now); times > 0; --times) {
        const GameResources refining = ActorGrowth::GetEnchantCosts(hero, times);
        GameResources both(star.begin(), star.end());
        both.insert(both.end(), refining.begin(), refining.end());
        if (!GameResourceDataUtil::CanPayCosts(both, team, now)) continue;
        Refine(hero, times);
        return both;
    }
    // No refining fits beside the star. Its own price comes back unchecked, so the caller has to
    // ask whether the team can pay it.
    return costs;
}

/// The skill, or the side of his character, that gains most as far as the company can pay for it.
struct Lesson {
    Ptr<ActorSchema> after;  // null: none
    int32_t id = 0;
    // The first one tried is taken whatever it gains; after that only a larger power replaces it,
    // so a tie keeps the earlier.
    void Compare(const Ptr<ActorSchema>& tried, int32_t what, int32_t outfit) {
        if (!after || PowerOf(*tried, outfit) > PowerOf(*after, outfit)) *this = {tried, what};
    }
};
Lesson LearnSkill(const ActorSchema& hero, const TeamSchema& team, int64_t now, int32_t outfit) {
    Lesson best;
    for (const auto& row : hero.CachedRaceData()->actorSkillList) {
        const SkillData* skill = RowOf::Skill(row->skillType);
        if (!skill || ActorGrowth::IsOfCharacter(*skill)) continue;
        // A skill is judged by all the levels that the count allows now, raised in one go, whereas
        // TrainCharacter raises each side by a single step.
        const int32_t levels = SkillRows().GetMaxSkillLevelUpCount(team, hero, skill->type, now);
        if (levels == 0 || ActorGrowth::ToLevelUpSkill(hero, skill->skillId, levels)) continue;
        const Ptr<ActorSchema> tried = hero.Clone();
        ActorGrowth::LevelUpSkill(*tried, skill->skillId, levels);
        best.Compare(tried, skill->skillId, outfit);
    }
    return best;
}
template <class CanPay>
Lesson TrainCharacter(const ActorSchema& hero, const TeamSchema& team, int32_t outfit, CanPay canPay) {
    Lesson best;
    for (const auto& side : hero.CachedRaceData()->attrDatas) {
        if (ActorGrowth::ToLevelUpAttr(hero, side->attrType, team)) continue;
        const Ptr<ActorSchema> tried = hero.Clone();
        // LevelUpAttr changes the clone and tells the price in one call, so the step is taken
        // first and the clone dropped if the team can't pay.
        if (canPay(ActorGrowth::LevelUpAttr(*tried, side->attrType).costs)) best.Compare(tried, side->attrType, outfit);
    }
    return best;
}

/// Takes the step with a copy of the hero. False: it can't be done now.
bool Take(Way way, Ptr<ActorSchema>& copy, const TeamSchema& team, int64_t now, int32_t outfit, int32_t& lesson) {
    // Refers to the clone that `copy` holds on entry. Cases that put another hero into `copy` must
    // not touch `hero` afterwards, because the old clone may be gone by then.
    ActorSchema& hero = *copy;
    const auto canPay = [&](const GameResources& costs) {
        return GameResourceDataUtil::GetNotAppliableGameResources(costs, team, now).empty();
    };
    const auto learn = [&](const Lesson& best) {
        lesson = best.id;
        copy = best.after;
        return copy != nullptr;
    };
    switch (way) {
        case Way::Gear:
        case Way::Runes:
        case Way::LampGlass:
        case Way::Pet:
            copy = InBest(Find(way)->tab, hero, SpareFor(hero, team, outfit), outfit);
            return copy != nullptr;
        case Way::Skill:
            return learn(LearnSkill(hero, team, now, outfit));
        case Way::Character:
            return learn(TrainCharacter(hero, team, outfit, canPay));
        case Way::Forge:
            copy = Strengthen(hero, team, outfit, canPay);
            return copy != nullptr;
        case Way::OwnWeapon:
            copy = WithOwnWeapon(hero, team, outfit, canPay);
            return copy != nullptr;
        case Way::Star:
            // ToEvolve answers with something only when the step is refused, hence the negation.
            // It has to be asked before Evolve, which changes the hero while it tells the price.
            return !ActorGrowth::ToEvolve(hero) && canPay(ActorGrowth::Evolve(hero).costs);
        case Way::StarAndCards:
            // If no refining fits, the gain equals that of Way::Star for the same hero, and the
            // row tried earlier keeps its place.
            return !ActorGrowth::ToEvolve(hero) && canPay(EvolveAndRefine(hero, team, now));
        case Way::SaveForAStar:
            // Payment isn't asked here, since this is a goal to save for; Lacks names afterwards
            // what is wanting.
            if (ActorGrowth::ToEvolve(hero)) return false;
            ActorGrowth::Evolve(hero);
            return true;
        case Way::SaveForRefining:
            if (ActorGrowth::ToEnchant(hero)) return false;
            // Weighed as if refined to the top of his grade, however many cards that takes. Lacks
            // prices the same goal.
            hero.encLevel = ActorRows().GetActorMaxEnchantLevel(hero.grade);
            return true;
        case Way::Awakening:  // its page says what it takes
            if (hero.awkLevel >= ActorRows().maxAwakeningLevel || hero.grade < ActorRows().GetActorMaxGrade() ||
                hero.encLevel < ActorRows().GetActorMaxEnchantLevel(hero.grade))
                return false;
            // One level at a time, and only for a hero of the top grade who is fully refined.
            ++hero.awkLevel;
            return true;
        case Way::Refining:
            return !ActorGrowth::ToEnchant(hero) && Refine(hero, ActorRows().CalcEnchantTimesByCosts(hero, team, now));
        case Way::Polish:
            return Polish(hero, team);
        case Way::Thing:  // told by name
        case Way::None:
            break;
    }
    return false;
}

}  // namespace

/// The first of what is wanting: materials are rarer than Buttons.
static String Lacks(Way way, const ActorSchema& hero, const TeamSchema& team, int64_t now) {
    if (way == Way::Awakening) return Empty;
    // Refining is priced for all the times that remain in this grade. Evolve gets a clone because
    // it would change the hero it is given.
    const GameResources costs =
        way == Way::SaveForRefining
            ? ActorGrowth::GetEnchantCosts(hero, ActorRows().CalcRemainedEnchantTimes(hero.grade, hero.encLevel, hero.encExp))
            : ActorGrowth::Evolve(*hero.Clone()).costs;
    const GameResources lacks = GameResourceDataUtil::GetNotAppliableGameResources(costs, team, now);
    if (lacks.empty()) return Empty;
    // Only the last entry of the list is told: by count and name if it is an item, else by points.
    // Hero cards have a wording of their own.
    const GameResourceData& last = *lacks.back();
    if (!last.item) return Localizer::LTFormat("ui.advice.lacks", last.point, GameResourceDescTool::BuildName(GameResourceType(last.type)));
    return Localizer::LTFormat(ItemTypeUtil::IsActorCard(last.item->type) ? "ui.advice.lackscards" : "ui.advice.lacks", last.item->count,
                               ItemDescTool::GetItemName(last.item->type));
}

GrowthAdvice GrowthAdvice::For(const List<Ptr<ActorSchema>>& heroes, const TeamSchema& team, int64_t now, int32_t outfit) {
    constexpr int32_t Little = 4, LittleForNothing = 20;  // times less than what one could gather for
    constexpr int32_t WorthItsPrice = 2;                  // times what would cost nothing
    GrowthAdvice atOnce, later;
    for (const auto& row : Ways) {
        // The order of the enum matters here: ways before SaveForAStar compete as steps for now,
        // the others as goals. Likewise those from Forge on count as paid.
        GrowthAdvice& best = row.way < Way::SaveForAStar ? atOnce : later;
        const bool isPaid = row.way >= Way::Forge;
        if (!UnlockDescTool::IsUnlocked(int32_t(row.unlock))) continue;
        for (const Ptr<ActorSchema>& hero : heroes) {
            const int32_t own = hero ? OutfitOf(*hero, outfit, row.tab) : 0;
            if (row.way == Way::Thing) {
                // What "Wear the best" leaves in the bag would only be taken off again.
                const BetterThing better =
                    hero ? BetterThing::For(*hero, OutfitChoice::BestGear(*hero, SpareFor(*hero, team, own), own), own) : BetterThing();
                // `hero` is dereferenced only past this line, so the default BetterThing made for
                // a null entry must not have a positive gain.
                if (better.gain <= best.gain) continue;
                const int32_t place = PlaceFor(*hero, ItemKindType(better.thing->CachedItemData()->kindType), own);
                best = {row.way, hero, better.gain, better.thing, Empty, TryOn(*hero, better.thing.get(), place, own), own};
                continue;
            }
            Ptr<ActorSchema> copy = hero ? hero->Clone() : nullptr;
            int32_t lesson = 0;
            if (!copy || !Take(row.way, copy, team, now, own, lesson)) continue;
            const int32_t gain = PowerOf(*copy, own) - PowerOf(*hero, own);
            // A paid step must gain more than twice as much as a free one: against 100 for
            // nothing, 200 is dropped and 201 wins. Between two paid or two free steps any larger
            // gain is enough.
            if (gain <= best.gain * (isPaid && best.CostsNothing() ? WorthItsPrice : 1)) continue;
            // Replaces the whole record, so that the thing or lesson of an earlier best doesn't
            // linger. What this way has to name is filled in afterwards.
            best = {row.way, hero, gain, nullptr, Empty, copy, own};
            if (row.way == Way::Forge) best.thing = FindStrengthened(*hero, *copy, own);
            if (row.way == Way::OwnWeapon) best.thing = copy->GetEquipItemSchemaAtSlot(int32_t(EquipSlotType::ExcWeapon), own);
            (row.way == Way::Character ? best.side : best.skill) = lesson;
        }
    }
    // A goal must gain more than 4 times the best step for now, or more than 20 times a free one:
    // 100 for nothing holds against 2000, but not against 2001. With no gain on either side
    // `atOnce` goes back as it was made, so the lines below run only when a goal and its hero were
    // found.
    if (later.gain <= atOnce.gain * (atOnce.CostsNothing() ? LittleForNothing : Little)) return atOnce;
    later.lacks = Lacks(later.way, *later.hero, team, now);
    return later;
}

// Measured in outfit 0, without asking whether the refining is allowed or can be paid. It is 0
// when the experience doesn't reach the next level.
int32_t GainOfRefining(const ActorSchema& hero, int32_t times) {
    const Ptr<ActorSchema> refined = hero.Clone();
    return Refine(*refined, times) ? PowerOf(*refined) - PowerOf(hero) : 0;
}

StarGain StarGain::Of(const ActorSchema& hero, const TeamSchema& team, int64_t now) {
    // Two clones, because both trials start from the hero as he is. ToEvolve isn't asked here, so
    // the caller must know that a star is possible. The second gain includes refining only as far
    // as it can be paid beside the star; with none, both gains are equal.
    const Ptr<ActorSchema> plain = hero.Clone(), refined = hero.Clone();
    ActorGrowth::Evolve(*plain);
    EvolveAndRefine(*refined, team, now);
    return {PowerOf(*plain) - PowerOf(hero), PowerOf(*refined) - PowerOf(hero)};
}

String GrowthAdvice::Words() const {
    if (way == Way::None) return Empty;
    const auto& row = *Find(way);
    // Ways without words share the sentence for a thing, with the name of what the row unlocks in
    // place of the item's.
    if (!row.words) return Localizer::LTFormat("ui.advice.thing", gain, UnlockDescTool::BuildUnlockContentName(int32_t(row.unlock)));
    // One argument serves two kinds of sentence: the thing's name if there is one, else `lacks`,
    // which is empty for steps that can be done at once.
    return Localizer::LTFormat(row.words, gain, thing ? ItemDescTool::GetItemName(thing->type) : lacks);
}
// Way::None has no row, so without advice the basic page is named.
const char* GrowthAdvice::Tab() const { return Find(way) ? Find(way)->tab : "Basic"; }

}  // namespace game
