/*
 * Carries out each way in which a thing grows as a flow of its own. Run starts it, PreCheck tests
 * rules and costs, and Execute sends the request and then makes the same change to the thing held
 * here, mostly through ItemDeals. Later steps read records and indexes that PreCheck has tested,
 * so they must not run without it. The thing is changed in place, so a screen that holds the same
 * pointer sees the result once the flow reports.
 */
#include "screens/item/ItemGrowthSequences.h"

#include <algorithm>

#include "account/item/ItemDeals.h"
#include "account/item/ItemGrowth.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "engine/render/Renderer.h"
#include "screens/chat/ChatNotifierItemOptain.h"
#include "server/requests/ItemRequests.h"
#include "ui/UINoticePopup.h"

namespace game {
namespace {

// Tells the reason in a popup and ends the flow as not done. The report must follow, or the caller
// would go on waiting.
void Notice(const RequestSequence::ResultCallback& report, const char* key) {
    UINoticePopup::Show(Localizer::LT(key));
    report(false);
}

}  // namespace

// Needs a material, so callers test `_mat` first. Heroes 3 and 5 are suited by a material for 3, 5
// and 9, but not by one for 3 alone. A thing matched to no hero takes any material.
bool ItemSequence::SuitsSameHeroes() const {
    return std::ranges::all_of(_item->heroes, [this](int32_t race) { return _mat->heroes.Contains(race); });
}

// ---- feeding ----

void EnchantItemSequence::Run(const Ptr<ItemSchema>& item, const List<Ptr<ItemSchema>>& materials, ResultCallback callback) {
    StartFlow<EnchantItemSequence>(std::move(callback), item, materials);
}

void EnchantItemSequence::PreCheck(ResultCallback report) {
    const ItemData* data = _item ? _item->CachedItemData() : nullptr;
    if (!data || data->IsNotEnchantable()) return report(false);
    if (std::ranges::any_of(_materialSchemas, &ItemSchema::locked)) return Refuse(report, "code.enchantitemsequence.1");
    if (std::ranges::any_of(_materialSchemas, &ItemSchema::IsEquipped)) return Refuse(report, "code.forgeviewcontextenchant.2");
    // May be null where the kind has no list; then each material fails below, while an empty
    // choice gets past the loop.
    const List<int32_t>* usable = ItemRows().FindUsableMatTypes(ItemKindType(data->kindType));
    for (const auto& material : _materialSchemas) {
        const ItemData* kind = material->CachedItemData();
        if (!kind || !usable || !usable->Contains(kind->kindType)) return report(false);
    }
    const int32_t cap = ItemGrowth::GetLevelCap(*_item);
    if (cap == 0 || !ItemTypeUtil::IsEquipment(_item->type)) return Notice(report, "code.uienchantitemcmd.1");
    // With a cap of 40, a thing at level 39 needs at least one material and then the costs. At 40
    // nothing more can be fed: below the highest grade of its rarity the flow ends silently, at
    // that grade a notice says why.
    if (_item->level < cap && _materialSchemas.empty()) return Refuse(report, "code.enchantitemsequence.2");
    if (_item->level < cap) return CheckResources(report, ItemDeals::GetEnchantCosts(*_item, _materialSchemas));
    if (_item->grade < ItemRows().GetMaxGradeByRarity(_item->rarity)) return report(false);
    Notice(report, "code.uienchantitemcmd.7");
}

void EnchantItemSequence::Execute(ResultCallback report) {
    using Material = GameRequest::EnchantItem::MaterialData;
    List<Ptr<Material>> used = Empty;
    for (const auto& material : _materialSchemas) {
        // Copies of one stack share an id and are sent as one entry: a, a and b with one piece
        // each become a with 2 and b with 1. The deal below still gets the list as it was chosen.
        const auto same = std::ranges::find(used, material->_id, [](const auto& one) { return one->_id; });
        if (same != used.end()) (*same)->count += material->count;
        else used.push_back(std::make_shared<Material>(Material{material->_id, material->count}));
    }
    Send<GameRequest::EnchantItem>(report, {_item->_id, used}, [this](const auto& answer, int64_t) {
        // The seed comes from the server, so what is worked out here follows its roll and not one
        // of our own.
        return ItemDeals::Enchant(Team(), *_item, _materialSchemas, answer.randSeed);
    });
}

// ---- rarity ----

void UpgradeItemSequence::Run(const Ptr<ItemSchema>& item, ResultCallback callback) {
    StartFlow<UpgradeItemSequence>(std::move(callback), item);
}
void UpgradeItemSequence::PreCheck(ResultCallback report) {
    using Answer = ItemBalanceData::CanUpgradeItemResult;
    switch (ItemRows().CanUpgradeItem(_item->type, _item->rarity, _item->level)) {
        case Answer::NoData:
            return Refuse(report, "code.upgradeitemsequence.1");
        case Answer::NotEnoughLevel:
            return Refuse(report, "code.upgradeitemsequence.2");
        case Answer::Ok:
            // A missing row was answered by NoData above, so it is read here without a test.
            return CheckResources(
                report, ItemRows().FindItemUpgradeData(_item->type, _item->rarity)->MakeCosts(_item->type, _item->rarity, _item->heroes));
    }
}
void UpgradeItemSequence::Execute(ResultCallback report) {
    // The second callback replaces the plain report: it runs the chat check on the thing first and
    // then has to report by itself. It holds its own pointer to the thing.
    Send<GameRequest::UpgradeItem>(report, {_item->_id}, [this](const auto&, int64_t) { return ItemDeals::Upgrade(*_item); },
                                   [report, item = _item](const auto&, const auto&) {
        ChatNotifierItemOptain::CheckAndNotify(*item, ChatNotifierItemOptain::ItemOptainType::Upgrade);
        report(true);
    });
}

// ---- awakening ----

void LevelUpItemAwakeningLevelSequence::Run(const Ptr<ItemSchema>& item, const Ptr<ItemSchema>& mat, ResultCallback callback) {
    StartFlow<LevelUpItemAwakeningLevelSequence>(std::move(callback), item, mat);
}
void LevelUpItemAwakeningLevelSequence::PreCheck(ResultCallback report) {
    if (_item->awkLevel >= ItemRows().itemAwakeningData->maxAwkLevel) return Refuse(report, "code.levelupitemawakeninglevelsequence.3");
    if (!ItemSchemaUtil::CanAwakening(_item->type, _item->awkLevel)) return report(false);
    // A free awakening takes neither twin nor costs, so this has to come before both tests. `_mat`
    // may then be null, and an empty id is sent for it.
    if (ItemGrowth::IsAwakeningFree(*_item)) return report(true);
    if (!_mat) return Refuse(report, "code.levelupitemawakeninglevelsequence.4");
    if (_mat->type != _item->type) return report(false);
    // Read by the present level: going from 2 to 3 uses the row of 2. Neither lookup is tested, so
    // this must stay behind CanAwakening.
    const ItemAwakeningLevelData& row = *ItemRows().itemAwakeningData->FindItemData(_item->type)->FindLevelData(_item->awkLevel);
    if (row.reqSameActorBonusRaceForSameItemCost && !SuitsSameHeroes()) return Refuse(report, "code.levelupitemawakeninglevelsequence.5");
    CheckResources(report, row.costs);
}
void LevelUpItemAwakeningLevelSequence::Execute(ResultCallback report) {
    Send<GameRequest::LevelUpItemAwakeningLevel>(report, {_item->_id, IdOf(_mat)}, [this](const auto& answer, int64_t) {
        // The server decides whether the try succeeds; a failure is handed to the deal as well.
        return ItemDeals::Awaken(Team(), *_item, _mat, answer.success);
    });
}

// ---- potential ----

void EnchantItemPotentialSequence::Run(const Ptr<ItemSchema>& item, const Ptr<ItemSchema>& mat, int32_t targetIdx,
                                       PotentialCallback callback) {
    // Started by hand, since the caller needs three outcomes where a flow reports only two. Not
    // done becomes Error; done is split by `_success` into Success and Failed. The bare pointer
    // avoids a flow that would keep itself alive through its own callback.
    const auto flow = std::make_shared<EnchantItemPotentialSequence>(item, mat, targetIdx);
    flow->RunSequence([callback, flow = flow.get()](bool done) {
        callback(!done ? ResultType::Error : flow->_success ? ResultType::Success : ResultType::Failed);
    });
}
void EnchantItemPotentialSequence::PreCheck(ResultCallback report) {
    // Has to come first, because the index is used on the options right below: a -1 cast to size_t
    // would point far outside the list.
    if (!ItemSchemaUtil::CanEnchantItemPotential(*_item, _targetIdx)) return Refuse(report, "code.enchantitempotentialsequence.1");
    const ItemPotentialEnchantItemData* data = ItemRows().itemPotentialEnchantData->FindItemData(_item->type);
    const ItemPotentialEnchantRankData* row = data ? data->FindRankDataByOpSeed(_item->ops[size_t(_targetIdx)]) : nullptr;
    if (!row) return report(false);
    // A twin is looked at only where the row asks for one; it then has to be of the same type and,
    // if the row says so, suit the same heroes.
    if (row->reqSameItemCost) {
        if (!_mat) return Refuse(report, "code.enchantitempotentialsequence.2");
        if (_mat->type != _item->type || (row->reqSameActorBonusRaceForSameItemCost && !SuitsSameHeroes()))
            return Refuse(report, "code.enchantitempotentialsequence.3");
    }
    CheckResources(report, row->costs);
}
void EnchantItemPotentialSequence::Execute(ResultCallback report) {
    Send<GameRequest::EnchantItemPotential>(report, {_item->_id, IdOf(_mat), _targetIdx}, [this](const auto& answer, int64_t) {
        // Compared before the deal writes the new option; afterwards both would be equal and each
        // try would count as failed. If 812 comes back as 812 the try failed, as 813 it succeeded.
        _success = answer.enchantedOp != _item->ops[size_t(_targetIdx)];
        return ItemDeals::EnchantPotential(Team(), *_item, _mat, _targetIdx, answer.enchantedOp);
    });
}

// ---- another option ----

void TryItemOpChangeSpecialSequence::Run(const Ptr<ItemSchema>& item, int32_t changeIdx, ResultCallback callback) {
    StartFlow<TryItemOpChangeSpecialSequence>(std::move(callback), item, changeIdx);
}
void TryItemOpChangeSpecialSequence::PreCheck(ResultCallback report) {
    if (!ItemSchemaUtil::CanChangeItemOpSpecial(*_item, _changeIdx)) return Refuse(report, "code.tryitemopchangespecialsequence.1");
    // Full mileage takes the place of the costs, so they aren't even looked at.
    if (ItemGrowth::HasFullOpChangeMileage(*_item)) return report(true);
    CheckResources(report, ItemRows().itemOpChangeData->GetSpecialCosts(_item->type, _item->heroes));
}
void TryItemOpChangeSpecialSequence::Execute(ResultCallback report) {
    // Mileage is asked again here, before the deal, so that the request says the same as the check
    // did. The new options are only offered; ConfirmItemOpSequence settles which stay.
    Send<GameRequest::TryItemOpChangeSpecial>(
        report, {_item->_id, _changeIdx, ItemGrowth::HasFullOpChangeMileage(*_item)},
        [this](const auto& answer, int64_t) { return ItemDeals::OfferOps(*_item, answer.changedOps, _changeIdx); });
}

void ConfirmItemOpSequence::Run(const Ptr<ItemSchema>& item, bool changeToNewOp, ResultCallback callback) {
    StartFlow<ConfirmItemOpSequence>(std::move(callback), item, changeToNewOp);
}
void ConfirmItemOpSequence::PreCheck(ResultCallback report) {
    // No record means that nothing was ever offered, null options that no offer waits now. Ask and
    // Execute rely on both being there.
    if (!_item->opChange || _item->opChange->changedOps.IsNull()) return Refuse(report, "code.confirmitemopsequence.1");
    report(true);
}
void ConfirmItemOpSequence::Ask(ResultCallback report) {
    const ItemOpChangeSchema& change = *_item->opChange;
    // With -1 no single option was the target, so there is no group to compare and another
    // question is put.
    if (change.lastTargetIdx == -1) return Question(report, "code.confirmitemopsequence.3");
    // Keeping the old options fixes nothing, and once an index is fixed there is nothing left to
    // warn of.
    if (!_changeToNewOp || change.fixedIdx != -1) return report(true);
    // The choice is tried on a copy, so the thing stays untouched if the player says no.
    const Ptr<ItemSchema> after = Clone(_item);
    ItemGrowth::ConfirmOps(*after, true);
    // Asks if keeping the new option would shut out another that could still change. With target
    // 1, an option 0 that has candidates and is of another group brings up the question; options
    // without candidates, or of the target's group, don't.
    for (int32_t i = 0; i < int32_t(after->ops.size()); ++i)
        if (!ItemSchemaUtil::GetOpChangeCandidateIdxs(after->type, after->heroBonus, after->ops, i).empty() &&
            !ItemSchemaUtil::IsSameGroupBuffOp(after->type, after->heroBonus, after->setBonus, after->ops[size_t(i)],
                                               after->ops[size_t(change.lastTargetIdx)]))
            return Question(report, "ui.forge.fixes");
    report(true);
}
void ConfirmItemOpSequence::Execute(ResultCallback report) {
    Send<GameRequest::ConfirmItemOp>(report, {_item->_id, _changeToNewOp}, [this](const auto&, int64_t) {
        ItemGrowth::ConfirmOps(*_item, _changeToNewOp);
        // Confirming costs nothing, so the deal is empty.
        return Deal();
    });
}

// ---- durability ----

void ChargeItemOpDurSequence::Run(const Ptr<ItemSchema>& item, ResultCallback callback) {
    StartFlow<ChargeItemOpDurSequence>(std::move(callback), item);
}
void ChargeItemOpDurSequence::PreCheck(ResultCallback report) {
    const ItemOpChangeData& rules = *ItemRows().itemOpChangeData;
    // Without a record it was never charged, which passes. With a limit of 3, counts 0 to 2 go on
    // to the costs and 3 is refused.
    if (_item->opChange && _item->opChange->chargeCnt >= rules.maxDurabilityChargeCnt)
        return Refuse(report, "code.chargeitemopdursequence.1");
    CheckResources(report, rules.durabilityChargeCosts);
}
void ChargeItemOpDurSequence::Execute(ResultCallback report) {
    Send<GameRequest::ChargeItemOpDur>(report, {_item->_id},
                                       [this](const auto&, int64_t) { return ItemDeals::ChargeOpDurability(*_item); });
}

void ChargeItemPotenEncDurSequence::Run(const Ptr<ItemSchema>& item, ResultCallback callback) {
    StartFlow<ChargeItemPotenEncDurSequence>(std::move(callback), item);
}
void ChargeItemPotenEncDurSequence::PreCheck(ResultCallback report) {
    const ItemPotentialEnchantData& rules = *ItemRows().itemPotentialEnchantData;
    // Counted in a record of its own with its own limit, so charges for changing options don't use
    // these up.
    if (_item->potenEnc && _item->potenEnc->chargeCnt >= rules.maxDurabilityChargeCnt)
        return Refuse(report, "code.chargeitempotenencdursequence.1");
    CheckResources(report, rules.durabilityChargeCosts);
}
void ChargeItemPotenEncDurSequence::Execute(ResultCallback report) {
    Send<GameRequest::ChargeItemPotenEncDur>(report, {_item->_id},
                                             [this](const auto&, int64_t) { return ItemDeals::ChargePotentialDurability(*_item); });
}

}  // namespace game
