// What heroes wear, and how it grows. The rules are the client's own; what a client says is only a wish.

#include <algorithm>

#include "account/hero/ActorSchemaUtil.h"
#include "account/item/ItemDeals.h"
#include "account/item/ItemGrowth.h"
#include "account/item/ItemSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/Global.h"
#include "data/ItemTypeUtil.h"
#include "engine/record/Copy.h"
#include "sandbox/Payment.h"
#include "sandbox/answers/Things.h"
#include "server/requests/ItemRequests.h"

namespace game {
namespace {

// Answers requests to wear, lock, level, awaken and reroll items. A handler finds the item through
// ItemOf, checks the wish against the balance data with Demand, and for the growing of items hands
// a deal to Agree. Chance is drawn here from a new seed, and what was drawn goes both into the
// answer and into the deal, so that client and record tell the same story. Rerolled options are
// only offered at first; confirmOptions settles them in a later request.
void Demand(bool holds, const char* otherwise = "Item_NotPossible") {
    if (!holds) throw Refusal(otherwise);
}

// Says false instead of throwing, so that ForEachUnit can pass over one unfit item and go on with
// the rest. The checks come before the only step that changes the hero.
bool PutOn(ActorSchema& hero, const Ptr<ItemSchema>& item, int32_t slot, int32_t presetIdx, TeamSchema& team) {
    const ItemData* data = item->CachedItemData();
    if (!data || !ItemSchemaUtil::CanEquip(*item, hero) || hero.GetEquipItemById(item->_id, presetIdx)) return false;
    // An item worn by another hero is refused, but one this hero wears in a different preset may
    // be used here as well.
    if (item->IsEquipped() && item->actorId != hero._id) return false;
    if (!Global::CanEquipToSlotOfKindType(ItemKindType(data->kindType), EquipSlotType(slot))) return false;
    const Ptr<ItemSchema> old = hero.GetEquipItemSchemaAtSlot(slot, presetIdx);
    // The item now in the slot is passed along because it makes room for the new one; it is null
    // when the slot is empty.
    if (ActorSchemaUtil::IsOverCost(*item, old.get(), hero, presetIdx)) return false;
    return ActorSchemaUtil::ReplaceEquipItemOfActor(hero, slot, item, team, presetIdx);
}

/// The answer names what was done; when nothing was, it is an error.
template <class Sent, class Answer, class Do>
void ForEachUnit(Caller& caller, const Sent& sent, Answer& answer, Do done) {
    Demand(EquipPresetIdxUtil::IsCorrectEquipPresetIdx(sent.presetIdx));
    const Ptr<ActorSchema> hero = caller.Team().FindActor(sent.actorId);
    Demand(hero != nullptr, "Actor_Gone");
    for (const auto& unit : sent.units) {
        // The item is looked up before the work is tried, and a unit that is null or could not be
        // done is left out of the answer.
        if (!unit || !done(*hero, ItemOf(caller, unit->itemId), *unit)) continue;
        // The element type is read off the answer's own list, which lets one template serve both
        // equip and unequip. Inside decltype nothing is run, so units[0] does no harm on an empty
        // list.
        answer.units.push_back(std::make_shared<typename std::decay_t<decltype(*answer.units[0])>>());
        answer.units.back()->reqUnit = unit;
    }
    // What was done before a failed unit stays done: if the second of three fails, the answer
    // names the other two. Only when none worked is it an error.
    Demand(!answer.units.empty());
}

const Answers<GameRequest::EquipItem> equip([](Caller& caller, const auto& sent, auto& answer) {
    ForEachUnit(caller, sent, answer, [&](ActorSchema& hero, const Ptr<ItemSchema>& item, const auto& unit) {
        return PutOn(hero, item, unit.slot, sent.presetIdx, caller.Team());
    });
});
const Answers<GameRequest::UnequipItem> unequip([](Caller& caller, const auto& sent, auto& answer) {
    ForEachUnit(caller, sent, answer, [&](ActorSchema& hero, const Ptr<ItemSchema>& item, const auto&) {
        return ActorSchemaUtil::RemoveEquipItemFromActor(hero, *item, &caller.Team(), sent.presetIdx);
    });
});

const Answers<GameRequest::LockItem> lock([](Caller& caller, const auto& sent, auto&) {
    ItemOf(caller, sent.itemId)->locked = sent.locked;
});

// ---- levels and rarity ----

const Answers<GameRequest::EnchantItem> enchant([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ItemSchema> item = ItemOf(caller, sent.itemId);
    const ItemData* data = item->CachedItemData();
    // The order matters: data is tested for null before it is asked anything.
    Demand(ItemTypeUtil::IsEquipment(item->type) && data && !data->IsNotEnchantable() && item->level < ItemGrowth::GetLevelCap(*item));
    // This may be null for a kind that takes no materials; the loop below then refuses whatever
    // was sent.
    const List<int32_t>* usable = ItemRows().FindUsableMatTypes(ItemKindType(data->kindType));

    List<String> ids = Empty;
    for (const auto& material : sent.materialDatas) ids.push_back(material->_id);
    // The loop pairs held[i] with materialDatas[i], so it relies on getting one item for each id,
    // in the order of the ids.
    const List<Ptr<ItemSchema>> held = SpareItemsOf(caller, ids);
    List<Ptr<ItemSchema>> materials = Empty;  // as many of each as are used
    for (size_t i = 0; i < held.size(); ++i) {
        const int32_t count = sent.materialDatas[i]->count;
        const ItemData* kind = held[i]->CachedItemData();
        // An item cannot be fed to itself, and the count must fit the stack: of 5 held, 1 to 5 may
        // be used.
        Demand(held[i] != item && kind && usable && usable->Contains(kind->kindType) && count >= 1 && count <= held[i]->count);
        // A copy is taken because its count is overwritten next; writing to the held item would
        // change the player's stack.
        materials.push_back(Clone(held[i]));
        materials.back()->count = count;
    }
    MersenneTwister random(NewSeed());
    // The client is told the very seed the deal is worked out with, so both can come to the same
    // result.
    answer.randSeed = random.Next();
    Agree(caller, answer, ItemDeals::Enchant(caller.Team(), *item, materials, answer.randSeed));
});

const Answers<GameRequest::UpgradeItem> upgrade([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ItemSchema> item = ItemOf(caller, sent.matItemId);
    Demand(ItemRows().CanUpgradeItem(item->type, item->rarity, item->level) == ItemBalanceData::CanUpgradeItemResult::Ok);
    Agree(caller, answer, ItemDeals::Upgrade(*item));
});

/// Another one of its type, matched to the same heroes where the rules ask for that.
Ptr<ItemSchema> TwinOf(Caller& caller, const ItemSchema& item, const String& id, bool needsSameHeroes) {
    const Ptr<ItemSchema> twin = SpareItemOf(caller, id);
    Demand(twin->type == item.type && twin->_id != item._id);
    // Where it is asked for, the twin must know each hero of the item but may know more: for
    // heroes 3 and 7, a twin with 3, 7 and 9 will do.
    for (const int32_t hero : item.heroes) Demand(!needsSameHeroes || twin->heroes.Contains(hero));
    return twin;
}

const Answers<GameRequest::LevelUpItemAwakeningLevel> awaken([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ItemSchema> item = ItemOf(caller, sent.itemId);
    Demand(ItemSchemaUtil::CanAwakening(item->type, item->awkLevel));
    // A free awakening keeps this value and needs no material, which then stays null all the way
    // into the deal.
    answer.success = true;
    Ptr<ItemSchema> material;
    if (!ItemGrowth::IsAwakeningFree(*item)) {
        const ItemAwakeningLevelData& row = *ItemRows().itemAwakeningData->FindItemData(item->type)->FindLevelData(item->awkLevel);
        material = TwinOf(caller, *item, sent.matId, row.reqSameActorBonusRaceForSameItemCost);
        MersenneTwister random(NewSeed());
        // The chance is looked up in the row of the item's present level and depends on how far
        // the material itself was awakened.
        answer.success = row.GetAwkLevelUpResultRandomly(material->awkLevel, random);
    }
    // A failed try goes to Agree as well, with success false, and is not a refusal.
    Agree(caller, answer, ItemDeals::Awaken(caller.Team(), *item, material, answer.success));
});

// ---- potentials and options ----

const Answers<GameRequest::EnchantItemPotential> enchantPotential([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ItemSchema> item = ItemOf(caller, sent.itemId);
    Demand(ItemSchemaUtil::CanEnchantItemPotential(*item, sent.targetIdx));
    // The row is chosen by the option now at targetIdx, so that option decides whether a twin has
    // to be given up.
    const ItemPotentialEnchantRankData& row =
        *ItemRows().itemPotentialEnchantData->FindItemData(item->type)->FindRankDataByOpSeed(item->ops[size_t(sent.targetIdx)]);
    const Ptr<ItemSchema> material =
        row.reqSameItemCost ? TwinOf(caller, *item, sent.matId, row.reqSameActorBonusRaceForSameItemCost) : nullptr;
    MersenneTwister random(NewSeed());
    answer.enchantedOp = ItemSchemaUtil::EnchantItemPotential(item->type, item->ops, material ? material->ops : List<int32_t>(Empty),
                                                              sent.targetIdx, random);
    // Here -1 means that no new option came out; refusing now keeps the deal from being made for
    // nothing.
    Demand(answer.enchantedOp != -1);
    Agree(caller, answer, ItemDeals::EnchantPotential(caller.Team(), *item, material, sent.targetIdx, answer.enchantedOp));
});

const Answers<GameRequest::ChargeItemPotenEncDur> chargePotential([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ItemSchema> item = ItemOf(caller, sent.itemId);
    const ItemPotentialEnchantData& rules = *ItemRows().itemPotentialEnchantData;
    // An item without this record has not been charged yet and may be. With a limit of 3, a count
    // of 2 passes and 3 is refused.
    Demand(!item->potenEnc || item->potenEnc->chargeCnt < rules.maxDurabilityChargeCnt);
    Agree(caller, answer, ItemDeals::ChargePotentialDurability(*item));
});
const Answers<GameRequest::ChargeItemOpDur> chargeOptions([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ItemSchema> item = ItemOf(caller, sent.itemId);
    const ItemOpChangeData& rules = *ItemRows().itemOpChangeData;
    // Options keep their own charge count and limit, apart from those of potentials.
    Demand(!item->opChange || item->opChange->chargeCnt < rules.maxDurabilityChargeCnt);
    Agree(caller, answer, ItemDeals::ChargeOpDurability(*item));
});

// Tells whether the option at idx has anything to change into. Both kinds of reroll ask this
// first, so that nobody pays for a change that cannot happen.
bool HasOtherOption(const ItemSchema& item, int32_t idx) {
    return !ItemSchemaUtil::GetOpChangeCandidateIdxs(item.type, item.heroBonus, item.ops, idx).empty();
}

const Answers<GameRequest::TryItemOpChangeSpecial> changeOne([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ItemSchema> item = ItemOf(caller, sent.itemId);
    // The two must agree both ways: full mileage has to be used, and mileage that is not full
    // cannot be claimed.
    Demand(ItemSchemaUtil::CanChangeItemOpSpecial(*item, sent.targetIdx) && HasOtherOption(*item, sent.targetIdx) &&
           sent.useMileage == ItemGrowth::HasFullOpChangeMileage(*item));
    MersenneTwister random(NewSeed());
    answer.changedOps = ItemSchemaUtil::ChangeOps(random, item->type, item->rarity, item->heroBonus, item->ops, sent.targetIdx);
    // The new options go into the deal as an offer, with the index of the one that changed.
    Agree(caller, answer, ItemDeals::OfferOps(*item, answer.changedOps, sent.targetIdx));
});
const Answers<GameRequest::TryItemOpChangeNormal> changeAll([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ItemSchema> item = ItemOf(caller, sent.itemId);
    MersenneTwister random(NewSeed());
    // Starting from a copy keeps the options that may not change at their places.
    answer.changedOps = item->ops;
    bool any = false;
    for (int32_t i = 0; i < int32_t(item->ops.size()); ++i) {
        if (!ItemSchemaUtil::CanChangeItemOpNormal(*item, i) || !HasOtherOption(*item, i)) continue;
        any = true;
        // Each change works on the outcome of the one before, so that earlier changes are kept and
        // taken into account.
        answer.changedOps = ItemSchemaUtil::ChangeOps(random, item->type, item->rarity, item->heroBonus, answer.changedOps, i);
    }
    Demand(any);
    // The -1 stands where changeOne gives an index, since no single option was picked.
    Agree(caller, answer, ItemDeals::OfferOps(*item, answer.changedOps, -1));
});
const Answers<GameRequest::ConfirmItemOp> confirmOptions([](Caller& caller, const auto& sent, auto&) {
    const Ptr<ItemSchema> item = ItemOf(caller, sent.itemId);
    // Without an offer still waiting there is nothing to confirm, so a second confirmation cannot
    // go through once the offer is gone.
    Demand(item->opChange && !item->opChange->changedOps.IsNull());
    ItemGrowth::ConfirmOps(*item, sent.changeToNewOp);
});

}  // namespace
}  // namespace game
