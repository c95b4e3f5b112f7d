/*
 * Offers the ways into the forge that suit one item and opens the forge on it. Show passes the
 * item to Init, which asks MenuOf for the entries to activate, sets the switchers by the Can
 * methods and starts FadeIn. Two questions stay apart: the Available methods ask whether the
 * tables have anything for such an item, the Can methods whether its state and the unlocks allow
 * it now. A button handler goes on to Go, which fills a ForgeViewParam, calls the callback and
 * pushes the forge view. ForgeViewParamUtil builds such parameters for growth advice too.
 */
#include "screens/parts/item/UIForgeQuickMenuPopup.h"

#include <algorithm>

#include "account/hero/GrowthAdvice.h"
#include "account/item/ItemDeals.h"
#include "account/item/TraitLimits.h"
#include "account/progress/UnlockDescTool.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/RewardRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UIGrid.h"
#include "screens/parts/item/ForgeViewParam.h"
#include "screens/parts/item/UIItemInfo.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

RECORD_ENUM(ForgeQuickSubType, None, EquipEnchant, EquipUpgrade, RuneEnchant, RuneUpgrade, Disassemble, UpgradeCraft, EquipPotenEnc,
            EquipOpChange, RunePotenEnc, RuneOpChange, EquipAwakening, RuneAwakening, Mix, ElStoneEnchant, PetEnchant, ElStoneMix, PetMix)
RECORD_IN(UIForgeQuickMenuPopup, MenuConfig, type, fadeIn)
MEMBERS(UIForgeQuickMenuPopup, infoThing, grid, fadeInInterval, fadeInTime, menuConfigs, switcherEnchantBtnEnabled,
        switcherUpgradeBtnEnabled, switcherAwakeningBtnEnabled, switcherDisassembleBtnEnabled, switcherUpgradeCraftBtnEnabled,
        switcherOpChangeBtnEnabled, switcherMixBtnEnabled, switcherIsForgeOpen)
METHODS(UIForgeQuickMenuPopup, OnEnchant, OnUpgrade, OnEnchantPotential, OnChangeOp, OnAwakening, OnDisassemble, OnUpgradeCraft, OnMix)

namespace {

using Type = ForgeQuickSubType;
using Popup = UIForgeQuickMenuPopup;

/// The first reason that holds is told, if anybody wants to hear it.
bool Refuses(bool holds, const char* key, bool showAlert) {
    // The result is the same with or without the alert. Callers chain the negated result with &&,
    // so the first reason that holds ends the chain and a press brings one message at most.
    if (holds && showAlert) UIAlert::Refuse(key);
    return holds;
}
bool IsClosed(UnlockId unlock, bool showAlert) {
    if (UnlockDescTool::IsUnlocked(unlock)) return false;
    if (showAlert) UIAlert::Show(UnlockDescTool::BuildLockNotice(unlock));
    return true;
}

}  // namespace

Ptr<ForgeViewParam> ForgeViewParamUtil::ToFollow(const GrowthAdvice& advice) {
    // Other ways of advice have no forge mode here, so callers must be ready for null. For these
    // two, advice.thing has to be set.
    if (advice.way != GrowthAdvice::Way::Forge && advice.way != GrowthAdvice::Way::OwnWeapon) return nullptr;
    const auto param = std::make_shared<ForgeViewParam>();
    if (advice.way == GrowthAdvice::Way::Forge) {
        param->startupMode = "Enchant";
        param->enchantContextParam.startupEnchantEquipId = advice.thing->_id;
    } else {
        param->startupMode = "Exclusive";
        param->exclusiveContextParam.startupExclusiveType = advice.thing->type;
    }
    return param;
}
String ForgeViewParamUtil::GetStartupModeFromCraftItem(int32_t itemType) {
    const ItemData* data = ItemRows().FindItemData(itemType);
    // A type without a data row counts as None, and a kind that no line below matches gives an
    // empty mode. Treasures share the accessory mode.
    const auto kind = data ? ItemKindType(data->kindType) : ItemKindType::None;
    return ItemKindTypeUtil::IsNormalWeapon(kind)                                      ? "NormalWeapon"
           : ItemKindTypeUtil::IsArmor(kind)                                           ? "SetArmor"
           : ItemKindTypeUtil::IsAccessory(kind) || ItemKindTypeUtil::IsTreasure(kind) ? "Accessory"
           : ItemKindTypeUtil::IsExcWeapon(kind)                                       ? "Exclusive"
           : ItemKindTypeUtil::IsRune(kind)                                            ? "RuneCraft"
                                                                                       : "";
}

// ---- what there is for a thing ----

bool Popup::IsEnchantAvalilable(const ItemSchema& item) {
    const ItemData* data = item.CachedItemData();
    return data && !data->IsNotEnchantable();
}
bool Popup::IsUpgradeAvailable(const ItemSchema& item) {
    // Only NoData hides the way. Any other result keeps the entry in the menu, and CanUpgrade
    // decides whether it can be used.
    return ItemRows().CanUpgradeItem(item.type, item.rarity, item.level) != ItemBalanceData::CanUpgradeItemResult::NoData;
}
bool Popup::IsPotentialEnchantAvailable(const ItemSchema& item) {
    return ItemRows().itemPotentialEnchantData->FindItemData(item.type) != nullptr;
}
bool Popup::IsOpChangeAvailable(const ItemSchema& item) {
    const ItemOpChangeData& data = *ItemRows().itemOpChangeData;
    return data.normalOpChangeCostsByItemTypes.Contains(item.type) || data.specialOpChangeCostsByItemTypes.Contains(item.type);
}
bool Popup::IsDisassembleAvailable(const ItemSchema& item) { return ItemRows().FindItemDisassembleData(item.type) != nullptr; }
bool Popup::IsAwakeningAvailable(const ItemSchema& item) { return ItemRows().itemAwakeningData->FindItemData(item.type) != nullptr; }
bool Popup::IsMixAvailable(const ItemSchema& item) {
    const ItemData* data = item.CachedItemData();
    const ItemMixData* mix = data ? ItemRows().FindItemMixData(ItemKindType(data->kindType)) : nullptr;
    return mix && mix->FindMixRarityData(item.rarity);
}
List<const ItemCraftData*> Popup::FindUpgradeCraftDatas(const ItemSchema& item) {
    List<const ItemCraftData*> found = Empty;
    // A recipe for the item's own type is left out. With customItemCostRarity 3, an item of rarity
    // 3 or 4 is found and one of rarity 2 isn't. The pointers returned are still owned by
    // ItemRows.
    for (const auto& recipe : ItemRows().itemCraftDatas)
        if (recipe->targetItemType != item.type && recipe->customItemCostTypes.Contains(item.type) &&
            item.rarity >= recipe->customItemCostRarity)
            found.push_back(recipe.get());
    return found;
}
const char* Popup::WhatLeadsOn(const ItemSchema& item) {
    // An upgrade goes before a recipe when both exist. CanEnchant uses these words at the highest
    // enchant level.
    if (ItemRows().FindItemUpgradeData(item.type, item.rarity)) return "ui.forge.limit.upgrade";
    return FindUpgradeCraftDatas(item).empty() ? nullptr : "ui.forge.limit.more";
}

List<Type> Popup::MenuOf(const ItemSchema& item) {
    const bool isRune = ItemTypeUtil::IsRune(item.type), isElStone = ItemTypeUtil::IsElStone(item.type),
               isPet = ItemTypeUtil::IsPet(item.type);
    // Picks the type by family, runes first. An el-stone that can be enchanted and mixed gets
    // ElStoneEnchant and ElStoneMix, while a rune is mixed under the general Mix.
    const auto own = [&](Type rune, Type elStone, Type pet, Type other) {
        return isRune ? rune : isElStone ? elStone : isPet ? pet : other;
    };
    const struct {
        bool isAvailable;
        Type type;
    } ways[] = {
        {IsEnchantAvalilable(item), own(Type::RuneEnchant, Type::ElStoneEnchant, Type::PetEnchant, Type::EquipEnchant)},
        {IsUpgradeAvailable(item), isRune ? Type::RuneUpgrade : Type::EquipUpgrade},
        {IsPotentialEnchantAvailable(item), isRune ? Type::RunePotenEnc : Type::EquipPotenEnc},
        {IsOpChangeAvailable(item), isRune ? Type::RuneOpChange : Type::EquipOpChange},
        {IsDisassembleAvailable(item), Type::Disassemble},
        {!FindUpgradeCraftDatas(item).empty(), Type::UpgradeCraft},
        {IsAwakeningAvailable(item), isRune ? Type::RuneAwakening : Type::EquipAwakening},
        {IsMixAvailable(item), own(Type::Mix, Type::ElStoneMix, Type::PetMix, Type::Mix)},
    };
    List<Type> menu = Empty;
    for (const auto& way : ways)
        if (way.isAvailable) menu.push_back(way.type);
    return menu;
}

// ---- the popup ----

void Popup::Show(const Ptr<ItemSchema>& itemSchema, Func<void()> callback) {
    if (!itemSchema) return;
    if (auto* popup = UIPopupBase::Show<UIForgeQuickMenuPopup>("Ui/Popup/Forge/ForgeQuickMenuPopup"))
        popup->Init(itemSchema, std::move(callback));
}

void Popup::Init(const Ptr<ItemSchema>& itemSchema, Func<void()> callback) {
    // Set before anything else, since the Can methods below read it without a null check. Show has
    // already turned away a null item.
    _itemSchema = itemSchema;
    _onMoveForgeViewCallback = std::move(callback);
    if (infoThing) infoThing->SetSource(_itemSchema);
    const List<Type> menu = MenuOf(*_itemSchema);
    for (const auto& config : menuConfigs) {
        // Entries start out transparent even when active, and FadeIn brings them up.
        config->fadeIn->SetAlpha(0);
        config->fadeIn->Object().SetActive(menu.Contains(config->type));
    }
    // Asked with false, the checks stay silent while the popup opens. The button handlers ask
    // again with true, so a press explains a refusal.
    Switch(switcherEnchantBtnEnabled, CanEnchant(false));
    Switch(switcherUpgradeBtnEnabled, CanUpgrade(false));
    Switch(switcherAwakeningBtnEnabled, CanAwaken(false));
    Switch(switcherDisassembleBtnEnabled, CanDisassemble(false));
    Switch(switcherUpgradeCraftBtnEnabled, CanBecomeMore(false));
    Switch(switcherOpChangeBtnEnabled, CanChangeOp(false));
    Switch(switcherMixBtnEnabled, CanMix(false));
    Switch(switcherIsForgeOpen, !IsClosed(UnlockId::EquipEnchant, false));
    // Comes after the entries were switched on or off, so the grid lays out the final set.
    if (grid) grid->Reposition();
    GetWorld().Start(*this, FadeIn());
}

Routine Popup::FadeIn() {
    for (const auto& config : menuConfigs) {
        // A hidden entry takes no turn and causes no wait. With an interval of 0.1 and a time of
        // 0.5, the third visible entry starts after about 0.2 seconds and is done after about 0.7,
        // so the fades overlap.
        if (!config->fadeIn->Object().ActiveSelf()) continue;
        // The unscaled clock keeps the fade going while game time is slowed or stopped.
        GetWorld().GetTweens().Run(this, 0, 1, {.seconds = fadeInTime, .clock = TweenClock::Unscaled},
                                   [entry = config->fadeIn](float share) {
            // The tween outlives this turn of the loop, so it holds its own Ref and checks at each
            // step that the widget is still there.
            if (entry) entry->SetAlpha(share);
        });
        co_await UnscaledSeconds(fadeInInterval);
    }
}

bool Popup::CanEnchant(bool showAlert) const {
    // At the highest level the refusal names what comes next, an upgrade or a recipe, and falls
    // back to general words when there is neither.
    const char* more = WhatLeadsOn(*_itemSchema);
    return !IsClosed(UnlockId::EquipEnchant, showAlert) &&
           !Refuses(ItemRows().IsMaxEnchant(*_itemSchema), more ? more : "code.uibagviewiteminfo.1", showAlert);
}
bool Popup::CanUpgrade(bool showAlert) const {
    const ItemData* data = _itemSchema->CachedItemData();
    // Missing data refuses just as the highest rarity does. With maxRarity 5, rarity 4 passes and
    // rarity 5 is refused.
    return !IsClosed(UnlockId::EquipEnchant, showAlert) &&
           !Refuses(!data || _itemSchema->rarity >= data->maxRarity, "code.uiforgequickmenupopup.9", showAlert);
}
bool Popup::CanAwaken(bool showAlert) const {
    // Having no awakening data is told apart from having reached maxAwkLevel, which is one limit
    // for all items.
    return !IsClosed(UnlockId::EquipEnchant, showAlert) &&
           !Refuses(!IsAwakeningAvailable(*_itemSchema), "code.uiforgequickmenupopup.8", showAlert) &&
           !Refuses(_itemSchema->awkLevel >= ItemRows().itemAwakeningData->maxAwkLevel, "code.uiforgequickmenupopup.10", showAlert);
}
bool Popup::CanBeSpared(bool showAlert) const {
    return !Refuses(_itemSchema->IsEquipped(), "code.uiforgequickmenupopup.3", showAlert) &&
           !Refuses(_itemSchema->locked, "code.uiforgequickmenupopup.4", showAlert);
}
bool Popup::CanDisassemble(bool showAlert) const { return !IsClosed(UnlockId::EquipCraft, showAlert) && CanBeSpared(showAlert); }
bool Popup::CanMix(bool showAlert) const { return !IsClosed(UnlockId::EquipEnchant, showAlert) && CanBeSpared(showAlert); }
/// The recipe says how far it has to be: awakening takes twins, and nobody is sent for them who needs none.
bool Popup::CanBecomeMore(bool showAlert) const {
    const List<const ItemCraftData*> recipes = FindUpgradeCraftDatas(*_itemSchema);
    // Without a recipe the answer is a silent no, even with showAlert.
    if (recipes.empty()) return false;
    // The first recipe is judged because OnUpgradeCraft opens that one. Its customItemCostAwkLevel
    // chooses the words: above 0 they are about awakening, otherwise about the level.
    const char* howFar = recipes[0]->customItemCostAwkLevel > 0 ? "code.uiforgequickmenupopup.11" : "ui.forge.limit.level";
    return !Refuses(!ItemDeals::IsMainPiece(*_itemSchema, *recipes[0]), howFar, showAlert) &&
           !Refuses(_itemSchema->IsEquipped(), "code.uiforgequickmenupopup.12", showAlert) &&
           !Refuses(_itemSchema->locked, "code.uiforgequickmenupopup.13", showAlert);
}

/// Plain things have nothing but what they are made for.
bool Popup::CanChangeOp(bool showAlert) const {
    const ItemSchema& item = *_itemSchema;
    bool hasAny = false;
    // One trait is enough: its limit must not be Never, and it must have at least one candidate to
    // change into. An item without ops leaves hasAny false and is refused.
    for (int32_t i = 0; i < int32_t(item.ops.size()); ++i)
        hasAny |= TraitLimits::OfChange(item, i) != TraitLimit::Never &&
                  !ItemSchemaUtil::GetOpChangeCandidateIdxs(item.type, item.heroBonus, item.ops, i).empty();
    return !IsClosed(UnlockId::EquipEnchant, showAlert) && !Refuses(!hasAny, "ui.forge.notraits", showAlert);
}

// ---- the ways ----

void Popup::Go(const char* mode, const Func<void(ForgeViewParam&, const String&)>& aim) {
    const auto param = std::make_shared<ForgeViewParam>();
    param->startupMode = mode;
    // The parameter is complete before the callback runs, and nothing after the callback reads the
    // popup's members. Keep that order, since the callback is free to change the popup.
    aim(*param, _itemSchema->_id);
    if (_onMoveForgeViewCallback) _onMoveForgeViewCallback();
    ViewLoader::Instance().Push(ViewType::ForgeView, param);
}

void Popup::OnEnchant() {
    // An unavailable way ends silently, as its entry isn't shown, while a refusal by CanEnchant is
    // told. Each family has its own mode and its own field for the id, and the two must match.
    if (!IsEnchantAvalilable(*_itemSchema) || !CanEnchant(true)) return;
    const int32_t type = _itemSchema->type;
    if (ItemTypeUtil::IsRune(type))
        Go("RuneEnchant", [](auto& param, auto& id) { param.runeEnchantContextParam.startupEnchantRuneId = id; });
    else if (ItemTypeUtil::IsElStone(type))
        Go("ElStoneEnchant", [](auto& param, auto& id) { param.elStoneEnchantContextParam.startupEnchantElStoneId = id; });
    else if (ItemTypeUtil::IsPet(type))
        Go("PetEnchant", [](auto& param, auto& id) { param.petEnchantContextParam.startupEnchantPetId = id; });
    else Go("Enchant", [](auto& param, auto& id) { param.enchantContextParam.startupEnchantEquipId = id; });
}
void Popup::OnUpgrade() {
    if (!IsUpgradeAvailable(*_itemSchema) || !CanUpgrade(true)) return;
    if (ItemTypeUtil::IsRune(_itemSchema->type))
        Go("RuneUpgrade", [](auto& param, auto& id) { param.runeUpgradeContextParam.startupUpgradeRuneId = id; });
    else Go("Upgrade", [](auto& param, auto& id) { param.upgradeContextParam.startupUpgradeEquipId = id; });
}
void Popup::OnEnchantPotential() {
    // No Can method stands behind this way: beyond the potential data only the unlock is asked.
    if (!IsPotentialEnchantAvailable(*_itemSchema) || IsClosed(UnlockId::EquipEnchant, true)) return;
    if (ItemTypeUtil::IsRune(_itemSchema->type))
        Go("RunePotenEnchant", [](auto& param, auto& id) { param.runePotenEnchantContextParam.startupPotentialEquipId = id; });
    else Go("PotenEnchant", [](auto& param, auto& id) { param.potenEnchantContextParam.startupPotentialEquipId = id; });
}
void Popup::OnChangeOp() {
    if (!IsOpChangeAvailable(*_itemSchema) || !CanChangeOp(true)) return;
    if (ItemTypeUtil::IsRune(_itemSchema->type))
        Go("RuneOpChange", [](auto& param, auto& id) { param.runeOpChangeContextParam.startupOpChangeEquipId = id; });
    else Go("OpChange", [](auto& param, auto& id) { param.opChangeContextParam.startupOpChangeEquipId = id; });
}
void Popup::OnAwakening() {
    if (!IsAwakeningAvailable(*_itemSchema) || !CanAwaken(true)) return;
    if (ItemTypeUtil::IsRune(_itemSchema->type))
        Go("RuneAwakening", [](auto& param, auto& id) { param.runeAwakeningContextParam.startupEquipId = id; });
    else Go("Awakening", [](auto& param, auto& id) { param.awakeningContextParam.startupEquipId = id; });
}
void Popup::OnDisassemble() {
    if (!IsDisassembleAvailable(*_itemSchema) || !CanDisassemble(true)) return;
    // Runes have a mode of their own here; el-stones and pets go with the equipment.
    if (ItemTypeUtil::IsRune(_itemSchema->type))
        Go("RuneDisassemble", [](auto& param, auto& id) { param.runeDisassembleContextParam.startupMaterialId = id; });
    else Go("Disassemble", [](auto& param, auto& id) { param.disassembleContextParam.startupMaterialId = id; });
}
void Popup::OnMix() {
    if (!IsMixAvailable(*_itemSchema) || !CanMix(true)) return;
    // Here el-stones and pets have their own modes and runes go with the equipment, just as in
    // MenuOf.
    if (ItemTypeUtil::IsElStone(_itemSchema->type))
        Go("ElStoneMix", [](auto& param, auto& id) { param.elStoneMixContextParam.startupMaterialElStoneId = id; });
    else if (ItemTypeUtil::IsPet(_itemSchema->type))
        Go("PetMix", [](auto& param, auto& id) { param.petMixContextParam.startupMaterialPetId = id; });
    else Go("Mix", [](auto& param, auto& id) { param.mixContextParam.startupMaterialEquipId = id; });
}

/// Of several recipes the first: each is shown by the forge, where others can be chosen.
void Popup::OnUpgradeCraft() {
    if (!CanBecomeMore(true)) return;
    // CanBecomeMore has made sure of at least one recipe. The list is a temporary, but the
    // reference is to the row owned by ItemRows and outlasts it.
    const ItemCraftData& recipe = *FindUpgradeCraftDatas(*_itemSchema)[0];
    // The mode follows the kind of the target, while craftType chooses which context gets the
    // target and the id of the piece to spend. The String behind c_str() lives until Go returns.
    Go(ForgeViewParamUtil::GetStartupModeFromCraftItem(recipe.targetItemType).c_str(), [&recipe](auto& param, auto& id) {
        if (recipe.craftType == int32_t(ItemCraftType::ExclusiveWeapon)) {
            param.exclusiveContextParam.startupExclusiveType = recipe.targetItemType;
            param.exclusiveContextParam.startupItemCostId = id;
        } else {
            param.rareContextParam.startupEquipmentType = recipe.targetItemType;
            param.rareContextParam.startupItemCostId = id;
        }
    });
}

}  // namespace game
