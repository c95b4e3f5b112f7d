/*
 * Weighs what a piece of equipment or a card would do for a hero, and puts the answer for
 * equipment into words. A thing is weighed on a copy: PlaceFor finds the place, TryOn dresses the
 * copy, and the difference in battle power is the gain. GearUse::Of compares heroes for one thing,
 * BetterThing::For compares things for one hero, and InWords joins both into a notice. InBest
 * dresses a copy in a whole set, while UseOfCards goes through a hero's stages of growth.
 */
#include "account/hero/ThingUse.h"

#include "account/hero/ActorDescTool.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/hero/OutfitChoice.h"
#include "account/hero/SkillDescTool.h"
#include "account/item/ItemDescTool.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/TeamRecords.h"
#include "text/Localizer.h"

namespace game {

namespace {

constexpr int32_t All = 15;

// The thing must have its item data, since its kind decides the place; GearUse::Of and
// BetterThing::For make sure of that before they call.
int32_t PowerWith(const ActorSchema& hero, const ItemSchema& thing, int32_t preset = 0, int32_t applyFlag = All) {
    const int32_t place = PlaceFor(hero, ItemKindType(thing.CachedItemData()->kindType), preset);
    return ActorSchemaUtil::CalcBattlePower(*TryOn(hero, &thing, place, preset), preset, applyFlag);
}

bool IsGear(const ItemSchema& thing) { return thing.CachedItemData() && IsPlainGear(thing.type); }

}  // namespace

bool IsPlainGear(int32_t itemType) {
    return ItemTypeUtil::IsEquipment(itemType) && !ItemTypeUtil::IsRune(itemType) && !ItemTypeUtil::IsElStone(itemType) &&
           !ItemTypeUtil::IsPet(itemType);
}

// With no place free the answer is the first of the kind, so a gain is then measured against the
// piece worn there.
int32_t PlaceFor(const ActorSchema& hero, ItemKindType kind, int32_t presetIdx) {
    const int32_t free = hero.GetEmptyEquipSlotForItemKindType(int32_t(kind), presetIdx);
    return free != int32_t(EquipSlotType::None) ? free : int32_t(Global::GetFirstEquipSlotType(kind));
}

Ptr<ActorSchema> TryOn(const ActorSchema& hero, const ItemSchema* thing, int32_t place, int32_t presetIdx) {
    // The old piece comes off the copy before the new one goes on. The thing is copied as well,
    // because the caller only lends it.
    const Ptr<ActorSchema> tried = hero.Clone();
    if (const Ptr<ItemSchema> worn = tried->GetEquipItemSchemaAtSlot(place, presetIdx))
        ActorSchemaUtil::RemoveEquipItemFromActor(*tried, *worn, nullptr, presetIdx);
    if (thing) ActorSchemaUtil::SetEquipItemToActor(*tried, place, std::make_shared<ItemSchema>(*thing), nullptr, presetIdx);
    return tried;
}

GearUse GearUse::Of(const ItemSchema& thing, const TeamSchema& team) {
    GearUse use;
    const ItemData* data = thing.CachedItemData();
    const Ptr<SquadSchema> road = team.GetSquad(0);
    if (!data) return use;
    // Two rounds: heroes of squad 0 first, the others only if none of those gains. A hero of that
    // squad with 5 more power is thus named before another with 300. Without that squad the first
    // round passes over everybody and the second looks at all.
    for (const bool isOnTheRoad : {true, false}) {
        for (const Ptr<ActorSchema>& hero : team.actors) {
            if ((road && road->FindSquadSlotByActorId(hero->_id) != nullptr) != isOnTheRoad || !ItemSchemaUtil::CanEquip(thing, *hero))
                continue;
            use.canBeWorn = true;
            const int32_t gain = PowerWith(*hero, thing) - ActorSchemaUtil::CalcBattlePower(*hero, 0, All);
            // Only a real gain names a hero, and on a tie the earlier one stays. If the thing fits
            // but helps nobody, canBeWorn is true and hero null, which InWords tells apart from a
            // thing nobody can wear.
            if (gain > use.gain) use.hero = hero, use.gain = gain;
        }
        if (use.hero) break;
    }
    return use;
}

String GearUse::WhenLater(int32_t itemType) {
    const UnlockId content = ItemTypeUtil::IsRune(itemType)      ? UnlockId::Rune
                             : ItemTypeUtil::IsElStone(itemType) ? UnlockId::ElStone
                                                                 : UnlockId::None;
    if (content == UnlockId::None || !Session::HasInstance() || UnlockDescTool::IsUnlocked(int32_t(content))) return Empty;
    return Localizer::LTFormat("ui.gear.later", UnlockDescTool::BuildLockNotice(int32_t(content)));
}

/// Whoever is about to pay for a thing has perhaps one already that nobody wears.
static String WhatTheBagHas(const ItemSchema& forSale, const ActorSchema& hero) {
    const auto placeOf = [](const ItemSchema& item) {
        return Global::GetFirstEquipSlotType(ItemKindType(item.CachedItemData()->kindType));
    };
    List<Ptr<ItemSchema>> rivals = Empty;
    // IsGear has to come before placeOf, which reads the item data without a test.
    for (const Ptr<ItemSchema>& item : Team().items)
        if (IsGear(*item) && placeOf(*item) == placeOf(forSale)) rivals.push_back(item);
    const BetterThing own = BetterThing::For(hero, rivals);
    // Named whenever it makes this hero stronger, even if by less than the thing for sale. The
    // leading space lets InWords append it as it is.
    return own.thing ? " " + Localizer::LTFormat("ui.gear.inbag", ItemDescTool::GetItemName(own.thing->type), own.gain) : String(Empty);
}

/// Runes, glass and pets of one kind look much alike to whoever is about to pay.
static String MainEffect(const ItemSchema& thing) {
    const ItemData* data = ItemTypeUtil::IsEquipment(thing.type) ? thing.CachedItemData() : nullptr;
    if (!data) return Empty;
    for (const auto& option : data->buffOps)
        if (option->groupId == int32_t(ItemBuffOpGroupID::Primary))
            return Localizer::LTFormat("ui.gear.main", SkillDescTool::BuildAbilityName(ActorAbilityType(option->abilityType)));
    return Empty;
}

static String InWords(const ItemSchema& thing, bool isForSale) {
    // The order matters: a lock notice goes before all else, and whatever isn't plain gear has its
    // answer before GearUse::Of is asked.
    if (const String later = GearUse::WhenLater(thing.type); !later.empty()) return later;
    if (ItemTypeUtil::IsPet(thing.type)) {
        const String words = Localizer::LT("ItemKindDesc_Pet");
        return isForSale ? Format("{0}\n{1}", words, MainEffect(thing)) : words;
    }
    if (ItemTypeUtil::IsRune(thing.type) && !thing.heroes.empty())
        return Localizer::LTFormat("ui.forge.forhero", ActorDescTool::GetActorName(thing.heroes[0]));
    if (!IsGear(thing)) return isForSale ? MainEffect(thing) : String(Empty);
    if (!Session::HasInstance() || !Session::Instance().TeamPtr()) return Empty;
    const GearUse use = GearUse::Of(thing, Team());
    const String inBag = isForSale && use.hero ? WhatTheBagHas(thing, *use.hero) : String(Empty);
    const String words = use.hero ? Localizer::LTFormat("ui.gear.gains", ActorDescTool::GetActorName(use.hero->race), use.gain) + inBag
                         : use.canBeWorn ? Localizer::LT("ui.gear.nobetter")
                                         : Localizer::LT("ui.gear.nobody");
    const bool isHeld = ItemKindTypeUtil::IsWeapon(ItemKindType(thing.CachedItemData()->kindType));
    // The closing remark is left out for weapons, and also when a sentence about the bag stands
    // there already.
    return isHeld || !inBag.empty() ? words : Format("{0} {1}", words, Localizer::LT("ui.gear.unseen"));
}
String GearUse::Words(const ItemSchema& thing) { return InWords(thing, false); }
String GearUse::WordsForBuyer(const ItemSchema& thing) { return InWords(thing, true); }

BetterThing BetterThing::For(const ActorSchema& hero, const List<Ptr<ItemSchema>>& spare, int32_t presetIdx, int32_t presetApplyFlag) {
    BetterThing best;
    // Uses the same preset and flag as each trial, so the difference comes from the thing alone.
    // At 1000 now, things that make it 1030, 1050 and 1050 gain 30, 50 and 50; the second wins, as
    // a tie doesn't replace it.
    const int32_t now = ActorSchemaUtil::CalcBattlePower(hero, presetIdx, presetApplyFlag);
    for (const Ptr<ItemSchema>& thing : spare) {
        if (!thing || !IsGear(*thing) || !ItemSchemaUtil::CanEquip(*thing, hero)) continue;
        const int32_t gain = PowerWith(hero, *thing, presetIdx, presetApplyFlag) - now;
        if (gain > best.gain) best = {thing, gain};
    }
    return best;
}

Ptr<ActorSchema> InBest(const String& kind, const ActorSchema& hero, const List<Ptr<ItemSchema>>& spare, int32_t presetIdx) {
    const OutfitChoice::Change change = OutfitChoice::ToBest(kind, hero, spare, presetIdx);
    if (change.on.empty()) return nullptr;
    Ptr<ActorSchema> dressed;
    // All pieces come off before any goes on; the other way round, a place in both lists would
    // lose its new piece. Each TryOn starts from the copy before it, the first from the hero.
    for (const OutfitChoice::Piece& piece : change.off) dressed = TryOn(dressed ? *dressed : hero, nullptr, piece.slot, presetIdx);
    for (const OutfitChoice::Piece& piece : change.on) dressed = TryOn(dressed ? *dressed : hero, piece.item.get(), piece.slot, presetIdx);
    return dressed;
}

/// However far the hero is.
static bool HasLevelsLeft(const ActorSchema& hero) {
    return std::ranges::any_of(hero.CachedRaceData()->actorSkillList, [&hero](const auto& row) {
        const SkillData* skill = RowOf::Skill(row->skillType);
        if (!skill || ActorGrowth::IsOfCharacter(*skill)) return false;
        const Ptr<SkillSchema> own = hero.FindSkillById(skill->skillId);
        // Without a record of the skill, the level in the race's row counts: 1 of 10 leaves levels
        // to gain, 1 of 1 doesn't.
        return (own ? own->level : row->level) < skill->maxLevel;
    });
}

CardUse UseOfCards(int32_t cardType, const TeamSchema& team) {
    const Ptr<ActorSchema> hero = team.FindActorByRaceType(ItemTypeUtil::ActorCardTypeToRaceType(cardType));
    if (!hero) return CardUse::HeroIsMissing;
    const ActorBalanceData& rules = ActorRows();
    // Refining hides all other uses: skills and awakening are looked at only once encLevel has
    // reached the maximum for the grade.
    if (hero->encLevel < rules.GetActorMaxEnchantLevel(hero->grade)) return CardUse::Refining;
    const bool hasLevelsLeft = HasLevelsLeft(*hero);
    if (hero->grade < rules.GetActorMaxGrade()) return hasLevelsLeft ? CardUse::RefiningAfterNextStar : CardUse::NothingUntilNextStar;
    const bool canAwaken = hero->awkLevel < rules.maxAwakeningLevel;
    if (hasLevelsLeft) return canAwaken ? CardUse::SkillsAndAwakening : CardUse::SkillsAlone;
    return canAwaken ? CardUse::AwakeningAlone : CardUse::None;
}

}  // namespace game
