/*
 * Raises the level of one thing by feeding it other items or enchant stones, and previews the
 * result before anything is paid. OnEnter settles the target and the filter, RenewForEnchantMode
 * and RenewMaterials fill the lists, and choices made there end in RefreshPreview, which works on
 * a clone and leaves the target alone. Materials() turns either way of feeding into one list, from
 * which the preview, the cost and the deed itself are taken. While isRenewing is set, events from
 * tabs and lists don't refresh the preview, so a rebuild ends in one refresh instead of many.
 */
#include "screens/item/ForgeViewContextEnchant.h"

#include <algorithm>
#include <cmath>

#include "account/economy/RewardPictures.h"
#include "account/item/ItemDeals.h"
#include "account/item/ItemDescTool.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/team/Session.h"
#include "core/ByItself.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Copy.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/item/ItemGrowthSequences.h"
#include "screens/item/UIItemUpgradePopup.h"
#include "screens/item/UIPetEnchantEffectPopup.h"
#include "screens/parts/item/CostList.h"
#include "screens/parts/item/UIEquipFilterPopup.h"
#include "showcase/UIEffectUtil.h"
#include "text/Localizer.h"
#include "ui/LessAndMore.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIProgressBarFiller.h"

namespace game {

MEMBERS(ForgeViewContextEnchant, tabMaterialList, infoBeforeTargetEquip, infoAfterTargetEquip, compareInfo, barFillerExp,
        labelEnchantCostGold, labelEmptyMaterialMsg, labelGainedExp, switcherHasEnchantMaterialEquip, switcherIsMaxLevel,
        switcherCanEnchantExcludeCost, switcherCanEnchantByCost, switcherCanEnchant, isSwitcherShowEnchantStoneList, flyingThings,
        targetEquipObj, listMaterialEquip, labelSelectedMaterialNum, listMaterialEnchantStone, sliderEnchantStoneAmount,
        labelUseEnchantStoneCount, switcherIsFromCart)
MAY_LACK(ForgeViewContextEnchant, switcherIsFromCart)
METHODS(ForgeViewContextEnchant, OnEnchant, ShowFilterPopup, OnChangeMaterialListFilterTab, OnSelectedMaterial, OnUnselectedMaterial,
        OnSelectedEnchantStone, OnChangedCountValue, AddedEnchantStoneBtn, SubtractEnchantStoneBtn, FindStone)
MEMBERS(ForgeViewContextRuneEnchant)
MEMBERS(ForgeViewContextElStoneEnchant)
MEMBERS(ForgeViewContextPetEnchant)

namespace {

/// Runes and lamp glass are fed with their like, side ones only with side ones.
const char* NameOfTheirLike(ItemKindType kind) {
    // The side kinds come first, before the general test for runes could claim one of them.
    return kind == ItemKindType::RuneSub      ? "code.uiiteminfo.7"
           : kind == ItemKindType::ElStoneSub ? "code.uiiteminfo.13"
           : ItemKindTypeUtil::IsRune(kind)   ? "BagName_Rune"
                                              : "BagName_ElStone";
}

int32_t ExpOf(const ItemSchema& item) { return ItemRows().CalcEnchantMaterialExpAmount(item.type, item.grade, item.rarity, item.level); }

}  // namespace

void ForgeViewContextEnchant::ResetPrivateVariables() {
    _targetEquip = _afterTargetEquip = stone = nullptr;
    filter = nullptr;
    stoneCount = mostStones = 0;
}

String& ForgeViewContextEnchant::StartupId() const {
    ForgeViewParam& param = *Param();
    const String& mode = GetName();
    // Hands out a reference into the parameter, not a copy. Any mode name that isn't listed shares
    // the field for equipment.
    return mode == "RuneEnchant"      ? param.runeEnchantContextParam.startupEnchantRuneId
           : mode == "ElStoneEnchant" ? param.elStoneEnchantContextParam.startupEnchantElStoneId
           : mode == "PetEnchant"     ? param.petEnchantContextParam.startupEnchantPetId
                                      : param.enchantContextParam.startupEnchantEquipId;
}

void ForgeViewContextEnchant::OnEnter() {
    // If nothing was asked for, a target that is already there stays. Without either, the view has
    // the player choose, and nothing below may run, since it uses the target unchecked.
    if (const Ptr<ItemSchema> wanted = TakeTarget(StartupId())) _targetEquip = wanted;
    if (!_targetEquip) return View()->ChooseThing();
    View()->RefreshTabMenuActives(*_targetEquip);
    View()->BackgroundCameraFocusBesideList();
    View()->HideNpcSpeech();
    const String& mode = GetName();
    // Made before RenewForEnchantMode, which reads the tab and the sorting from it.
    filter = mode == "RuneEnchant"      ? std::make_shared<EquipRuneFilterContext>()
             : mode == "ElStoneEnchant" ? std::make_shared<EquipElStoneFilterContext>()
                                        : std::make_shared<EquipFilterContext>();  // pets, too, are fed with clothes and trinkets
    filter->compareIsNew = false;
    filter->isAscending = true;
    const int32_t kind = StoneKind();
    // Begins with the stones if the player owns any of the fitting kind. Kind 0 means that the
    // thing takes none, and is ruled out so that it can't match a row by chance.
    if (std::ranges::any_of(Team().items, [kind](const auto& item) {
        const ItemData* data = item->CachedItemData();
        return kind != 0 && data && data->kindType == kind;
    }))
        filter->SetEquipType("EnchantStone");
    RenewForEnchantMode();
    // Taken after the lists were built, since building them resets the chosen stone and count. The
    // exchange clears it, so it serves one visit.
    const auto chosen = std::exchange(Param()->stones, {});
    const bool isForThis = chosen.thingId == NilId || chosen.thingId == _targetEquip->_id;  // NilId: brought from the bag
    const ItemData* wanted = RowOf::Item(chosen.type);
    if (!isForThis || !wanted || wanted->kindType != kind || !UsesStones()) return;
    // Selecting the stone proposes a count of its own, so the remembered one is set afterwards. A
    // remembered 0 leaves the proposal standing.
    RenewStones(chosen.type);
    if (chosen.count > 0) SetStoneCount(chosen.count);
}

/// Whoever went for money or for stones finds chosen what he went for.
void ForgeViewContextEnchant::OnExit() {
    if (!_targetEquip) return;
    Param()->prevContextEquipId = _targetEquip->_id;
    // Stored together with the id of the thing, by which OnEnter tells whether the choice still
    // belongs to its target. Type 0 stands for no stone.
    Param()->stones = {_targetEquip->_id, stone ? stone->type : 0, stoneCount};
}

/// 0: such things don't take stones.
int32_t ForgeViewContextEnchant::StoneKind() const {
    const ItemData* data = _targetEquip->CachedItemData();
    const List<int32_t>* usable = data ? ItemRows().FindUsableMatTypes(ItemKindType(data->kindType)) : nullptr;
    // The first stone kind among the usable ones wins; the rest of the screen works with one kind
    // per target.
    if (usable)
        for (const int32_t kind : *usable)
            if (ItemKindTypeUtil::IsEnchantStone(ItemKindType(kind))) return kind;
    return 0;
}

// ---- what it can be fed ----

void ForgeViewContextEnchant::RenewForEnchantMode() {
    if (!_targetEquip) return;
    // The preview gets its level and exp written into it, so it must be a copy and not the target.
    _afterTargetEquip = Clone(_targetEquip);
    stone = nullptr;
    // Keeps the tab's handler from rebuilding the materials during Init; they are rebuilt once,
    // right after. The handler still takes over the tab into the filter.
    isRenewing = true;
    if (tabMaterialList) tabMaterialList->Init(filter->EquipType());
    isRenewing = false;
    RenewMaterials();
}

void ForgeViewContextEnchant::OnChangeMaterialListFilterTab(const String& tab) {
    if (!filter) return;
    filter->SetEquipType(tab);
    if (!isRenewing) RenewMaterials();
}

/// What is chosen stays so.
void ForgeViewContextEnchant::OnAccountChanged() {
    if (!_targetEquip) return;
    if (UsesStones()) {
        // Copied first, because RenewStones selects anew and so overwrites both. SetStoneCount
        // then cuts the count to what can still be used: 8 chosen with 5 left becomes 5.
        const int32_t type = stone ? stone->type : 0, count = stoneCount;
        RenewStones(type);
        if (count > 0) SetStoneCount(count);
    } else if (listMaterialEquip && listMaterialEquip->Sources() != Food()) {
        // The list is rebuilt only when the set of edible things has changed; otherwise the scroll
        // and the choice needn't be touched.
        RenewAndKeep();
    } else {
        // The food is the same, but gold or the target itself may have changed, and the cost and
        // the switches depend on them.
        RefreshPreview(true);
    }
}
void ForgeViewContextEnchant::RenewAndKeep() {
    listMaterialEquip->KeepChosen([this] {
        RenewMaterials();
        // RenewMaterials has just cleared the flag. It is set again so that selecting the former
        // things anew neither lets pictures fly nor refreshes the preview for each of them; one
        // refresh follows at the end.
        isRenewing = true;
    });
    isRenewing = false;
    RefreshPreview(true);
}

List<Ptr<ItemSchema>> ForgeViewContextEnchant::Food() const {
    const ItemData* data = _targetEquip->CachedItemData();
    const List<int32_t>* usable = data ? ItemRows().FindUsableMatTypes(ItemKindType(data->kindType)) : nullptr;
    // Depends on the target's own type and grade, so the same item may be food for one thing and
    // not for another.
    const int32_t leastGrade = ItemRows().FindEnchantMatMinGrade(_targetEquip->type, _targetEquip->grade);
    List<Ptr<ItemSchema>> food = Empty;
    for (const auto& item : Team().items) {
        const ItemData* kind = item->CachedItemData();
        // Stones have their own list, and the target must not eat itself, which is told by
        // identity and not by type. Locked items stay in and are refused when selected, so that
        // the player learns why.
        if (kind && usable && usable->Contains(kind->kindType) && !ItemTypeUtil::IsEnchantStone(item->type) && item != _targetEquip &&
            !item->IsEquipped() && item->grade >= leastGrade)
            food.push_back(item);
    }
    return food;
}

void ForgeViewContextEnchant::RenewMaterials() {
    Switch(isSwitcherShowEnchantStoneList, UsesStones());
    // The former stone and count go before the lists change; with stones in use RenewStones
    // chooses again further down.
    stone = nullptr;
    stoneCount = 0;
    isRenewing = true;
    if (listMaterialEquip) {
        const ItemData* data = _targetEquip->CachedItemData();
        const List<int32_t>* usable = data ? ItemRows().FindUsableMatTypes(ItemKindType(data->kindType)) : nullptr;
        listMaterialEquip->customSorter = UIEquipFilterPopup::SorterOf(*filter, ViewType::NoView);
        // With stones in use this list gets no sources, so it needs no filter of kinds either.
        listMaterialEquip->kindTypeFilters = UsesStones() ? List<ItemKindType>(Empty) : filter->Kinds();
        // What is still to come of a long list comes when the page is seen again, before it has another filter.
        listMaterialEquip->postProcessor = [filter = filter](UIItemAllInOneListElem& elem) {
            elem.SetTagActive("Lock", elem.Source() && elem.Source()->locked);
            elem.SetTagActive("Potential", filter->sorterType == "Potential");
        };
        listMaterialEquip->SetSourceList(UsesStones() ? List<Ptr<ItemSchema>>(Empty) : Food()).Renew();
        // The words about lacking material concern this list alone. In stone mode it is empty on
        // purpose, and the switch is on regardless.
        Switch(switcherHasEnchantMaterialEquip, UsesStones() || listMaterialEquip->FilteredSourceCount() > 0);
        const String rarities =
            Format("{0}-{1} ", ItemDescTool::BuildItemRarityName(1), ItemDescTool::BuildItemRarityName(ItemRows().GetMaxRarity()));
        String kinds = ItemDescTool::BuildItemKindTypeName(usable ? *usable : List<int32_t>(Empty));
        // Some usable kinds yield no name of their own; then the text names their like, so that
        // the sentence has no gap.
        if (kinds.empty()) kinds = Localizer::LT(NameOfTheirLike(data ? ItemKindType(data->kindType) : ItemKindType::None));
        Write(labelEmptyMaterialMsg, Localizer::LTFormat("code.forgeviewcontextenchant.4", rarities, kinds));
        Switch(switcherIsFromCart, data && data->kindType == int32_t(ItemKindType::ElStoneSub));
    }
    // Must be off before RenewStones: selecting a stone leads to SetStoneCount and RefreshPreview,
    // which returns at once while the flag is set.
    isRenewing = false;
    if (UsesStones()) RenewStones();
    RefreshPreview(true);
}

/// All that such a thing takes, also those that the player hasn't got.
void ForgeViewContextEnchant::RenewStones(int32_t wantedType) {
    if (!listMaterialEnchantStone) return;
    const int32_t kind = StoneKind();
    List<Ptr<ItemSchema>> stones = Empty;
    for (const ItemData* data : ItemRows().FindItemDatasByKindType(ItemKindType(kind))) {
        // An owned stack is used itself, with its real count. For the others a material with count
        // 0 is made, so that the stone can be seen and FindStone can tell where to get it.
        const Ptr<ItemSchema> owned = Team().FindItemByItemType(data->itemType);
        if (const Ptr<ItemSchema> one = owned ? owned : ItemSchemaUtil::CreateMaterial(data->itemType, 0)) stones.push_back(one);
    }
    listMaterialEnchantStone->SetSourceList(stones).Renew();
    // A wanted type is taken even with none left. Without one it is the first that the player
    // owns: counts of 0, 5 and 3 give the second. If neither is found, the first of the list is
    // selected.
    const auto first =
        std::ranges::find_if(stones, [wantedType](const auto& one) { return wantedType != 0 ? one->type == wantedType : one->count > 0; });
    const Ptr<ItemSchema> chosen = first != stones.end() ? *first : stones.empty() ? nullptr : stones[0];
    listMaterialEnchantStone->Select([&chosen](UIItemListElem& elem) { return elem.Source() == chosen; });
}
void ForgeViewContextEnchant::FindStone() {
    if (stone) ShowPlacesOf(stone->type);
}

void ForgeViewContextEnchant::ShowFilterPopup() {
    if (!filter) return;
    // The filter sorts and sifts items, and there are none in the list while stones are used.
    if (UsesStones()) return UIAlert::Refuse("code.forgeviewcontextenchantmodeenchant.1");
    // The Ref covers a popup that answers after this mode is gone. RenewAndKeep holds on to what
    // was already selected.
    UIEquipFilterPopup::Show(filter, [mode = Ref<ForgeViewContextEnchant>(this)](bool canRenew) {
        if (mode && canRenew && mode->listMaterialEquip) mode->RenewAndKeep();
    });
}

// ---- choosing ----

void ForgeViewContextEnchant::OnSelectedMaterial(UIItemAllInOneListElem& elem) {
    const Ptr<ItemSchema> item = elem.Source();
    // The element already counts as selected here, hence > and not >=: with a MaxMaterials of 10
    // the eleventh is refused. _afterTargetEquip doesn't include this item yet, so the one that
    // reaches the top level is accepted and the next is turned away.
    const char* whyNot =
        item->locked         ? "code.forgeviewcontextenchant.6"
        : item->IsEquipped() ? "code.forgeviewcontextenchant.2"
        : ItemRows().IsMaxEnchant(*_targetEquip, *_afterTargetEquip) || listMaterialEquip->SelectedElems().size() > size_t(MaxMaterials)
            ? "code.forgeviewcontextenchant.1"
            : nullptr;
    if (whyNot) {
        UISoundTable::PlaySound(UISoundType::Unable);
        UIAlert::Tell(whyNot);
        // Takes back this one element; the others stay selected.
        return listMaterialEquip->Unselect([&elem](UIItemAllInOneListElem& other) { return &other == &elem; });
    }
    // Comes after the checks, so things selected again during a renewal are still refused if they
    // have been locked or put on meanwhile.
    if (isRenewing) return;
    Fly(elem.Object(), *item);
    RefreshPreview(false);
}
void ForgeViewContextEnchant::Fly(const GameObject& from, const ItemSchema& item) {
    // The sprites take turns, so quick choices can be in the air together. With three of them the
    // flights use 0, 1, 2 and then 0 again, and a fourth at once takes the first one over.
    const Ref<UISprite> sprite = flyingThings.empty() ? nullptr : flyingThings[flights++ % flyingThings.size()];
    if (!sprite || !targetEquipObj) return;
    sprite->SetSprite(RewardPictures::OfItem(item.type, item.rarity));
    sprite->Object().SetActive(true);
    const Vec3 start = from.Position(), end = targetEquipObj->Position();
    // The control point of the curve below, not its peak. It lies 0.4 of the distance above the
    // middle; at t = 0.5 it weighs one half, so the picture passes 0.2 of the distance above the
    // straight line.
    const Vec3 above = (start + end) * 0.5f + Vec3{0, Length(end - start) * 0.4f, 0};
    // The points are captured as values, so the flight goes on if the list scrolls or refills.
    // Sprite and target are tested again because they may be gone before it ends.
    GetWorld().GetTweens().Run(&sprite->Object(), 0, 1,
                               {.seconds = 0.45f,
                                .ease = Ease::InOutCubic,
                                .done =
                                    [sprite, target = targetEquipObj] {
        if (sprite) sprite->Object().SetActive(false);
        if (!target) return;
        UISoundTable::PlaySound(UISoundType::Impact_1);
        UIEffectUtil::PushMotion(*target, 1.1f, 0.3f, Ease::OutCubic);
    }},
                               [sprite, start, above, end](float t) {
        // A quadratic curve: the weights u * u, 2 * u * t and t * t add up to 1, giving start at t
        // = 0 and end at t = 1.
        const float u = 1 - t;
        if (sprite) sprite->Object().SetPosition(start * (u * u) + above * (2 * u * t) + end * (t * t));
    });
}

void ForgeViewContextEnchant::OnUnselectedMaterial(UIItemAllInOneListElem&) {
    if (!isRenewing) RefreshPreview(false);
}

int32_t ForgeViewContextEnchant::CountStonesTo(int32_t level, const ItemSchema& item, int32_t expOfStone) {
    // Starts below zero by what the item has already gained in its level, and is 64 bits wide
    // since it sums over many levels.
    int64_t needed = -item.exp;
    // Stops at the item's top level, even if a higher one was asked for. That is why callers may
    // pass item.level + 1 without a check.
    for (int32_t next = item.level; next < std::min(level, item.CachedMaxLevel()); ++next)
        needed += ItemRows().CalcRequiredEnchantExpAmount(item.type, item.grade, item.rarity, next);
    // Rounded up. With 40 exp in hand and levels that need 100 and 150, 210 are missing; stones of
    // 50 give (210 + 49) / 50 = 5, as four would bring just 200. A stone worth nothing, or nothing
    // missing, gives 0.
    return expOfStone > 0 && needed > 0 ? int32_t((needed + expOfStone - 1) / expOfStone) : 0;
}

void ForgeViewContextEnchant::OnSelectedEnchantStone(UIItemListElem& elem) {
    stone = elem.Source();
    const ItemSchema& item = *_targetEquip;
    // The slider's upper end: no more than lead to the top level, and no more than are owned. It
    // has to be set before SetStoneCount, which cuts to it.
    mostStones = stone ? std::min(CountStonesTo(item.CachedMaxLevel(), item, ExpOf(*stone)), stone->count) : 0;
    stoneCount = 0;
    // Proposes as many as the next level takes. If fewer are owned, SetStoneCount lowers it.
    SetStoneCount(stone ? CountStonesTo(item.level + 1, item, ExpOf(*stone)) : 1);
}
void ForgeViewContextEnchant::OnChangedCountValue() {
    // The slider runs from 0 to 1 over mostStones. At 0.3 of 8 this is 2.4 and so 2 stones.
    const int32_t count = int32_t(std::nearbyint(sliderEnchantStoneAmount->Value() * float(mostStones)));
    // Compared after the same clamping as in SetStoneCount, so a slider at 0 counts as 1 stone.
    // When the number stays the same, the handle just moves to its exact place and the preview
    // isn't worked out again.
    if (std::min(std::max(count, 1), mostStones) != stoneCount) SetStoneCount(count);
    else ShowStoneCount();  // it tells of what code sets, too
}
void ForgeViewContextEnchant::ShowStoneCount() {
    // Without usable stones the slider rests at 0, which also avoids dividing by zero.
    if (sliderEnchantStoneAmount) sliderEnchantStoneAmount->Set(mostStones > 0 ? float(stoneCount) / float(mostStones) : 0);
}
void ForgeViewContextEnchant::SetStoneCount(int32_t count) {
    // The order matters: at least 1 first, then at most mostStones. With mostStones at 0 this
    // gives 0; the other way round it would claim 1 stone that can't be used.
    stoneCount = std::min(std::max(count, 1), mostStones);
    ShowStoneCount();
    ShowEnds(Object(), stoneCount > 1, stoneCount < mostStones);
    Write(labelUseEnchantStoneCount, mostStones > 0 ? Localizer::LTFormat("ui.forge.stones", stoneCount, mostStones)
                                                    : Localizer::LT("code.forgeviewcontextenchantmodeenchant.3"));
    RefreshPreview(false);
}

/// A stack that is used several times stands for as many of one piece.
List<Ptr<ItemSchema>> ForgeViewContextEnchant::Materials() const {
    List<Ptr<ItemSchema>> materials = Empty;
    // Selected items are handed over themselves, not copied, unlike the stones below.
    if (!UsesStones()) {
        for (const UIItemAllInOneListElem* elem : listMaterialEquip->SelectedElems()) materials.push_back(elem->Source());
    } else if (stone) {
        for (int32_t i = 0; i < stoneCount; ++i) {
            // Clones, because the count is changed and the player's stack must keep its own. Three
            // used from a stack of 20 become three entries with count 1, so exp and cost are
            // reckoned per stone.
            materials.push_back(Clone(stone));
            materials.back()->count = 1;
        }
    }
    return materials;
}

// ---- what comes of it ----

static String AmountOf(const UIItemBuffOpInfo& option) {
    return option.Source() ? ItemDescTool::BuildItemBuffOpAmount(option.Source()->abilityType, option.Source()->amount) : String(Empty);
}

void ForgeViewContextEnchant::RefreshPreview(bool isInstant) {
    if (!_targetEquip || isRenewing) return;
    const ItemSchema& item = *_targetEquip;
    const List<Ptr<ItemSchema>> materials = Materials();
    // levelBefore comes from the preview shown until now and must be read before that is replaced;
    // the bar fills from there, not from the target's real level.
    const int32_t gained = ItemRows().CalcEnchantTotalMaterialExpAmount(item.type, materials), levelBefore = _afterTargetEquip->level;
    const auto grown = ItemRows().CalcNewItemLevelAndExp(item.type, item.grade, item.rarity, item.level, item.exp, gained);
    _afterTargetEquip = Clone(_targetEquip);  // its traits may have changed, too
    // With nothing gained the clone keeps the target's own numbers.
    if (gained > 0) _afterTargetEquip->level = grown.level, _afterTargetEquip->exp = grown.exp;
    if (infoBeforeTargetEquip) infoBeforeTargetEquip->SetSource(_targetEquip);
    if (infoAfterTargetEquip) {
        infoAfterTargetEquip->Object().SetActive(_afterTargetEquip->level > item.level);  // else it would say the same numbers again
        infoAfterTargetEquip->SetSource(_afterTargetEquip);
        const auto* now = infoBeforeTargetEquip ? infoBeforeTargetEquip->Object().GetInChildren<UIItemBuffOpInfo>() : nullptr;
        auto* then = infoAfterTargetEquip->Object().GetInChildren<UIItemBuffOpInfo>();
        // Compared as written and not as numbers: two amounts that round to the same text would
        // look like no gain. Both infos must have their sources by now.
        if (now && then && AmountOf(*now) == AmountOf(*then)) then->Object().SetActive(false);  // a plain pet's first levels: 0.8%, 0.8%
    }
    if (compareInfo) compareInfo->SetSource(std::make_shared<UIItemCompareInfoSource>(_afterTargetEquip, _targetEquip));
    // The need shown is that of the previewed level, matching newExp, which counts within that
    // level.
    if (barFillerExp)
        barFillerExp->Fill({.maxExp = ItemRows().CalcRequiredEnchantExpAmount(item.type, item.grade, item.rarity, _afterTargetEquip->level),
                            .newExp = _afterTargetEquip->exp,
                            .newLevel = _afterTargetEquip->level,
                            .oldLevel = levelBefore,
                            .maxLevel = item.CachedMaxLevel()},
                           isInstant);
    Write(labelGainedExp, gained > 0 ? Format("+{0:N0}", gained) : String(Empty));
    // The limit concerns selected items. Stones are counted beside their slider, so here they show
    // as 0.
    Write(labelSelectedMaterialNum, Localizer::LTFormat("ui.forge.chosen", UsesStones() ? 0 : materials.size(), MaxMaterials));

    // Worked out from the same materials as the gain, and from the target as it is now, not from
    // the preview.
    const int32_t cost = ItemRows().CalcEnchantCostResult(materials, item.type, item.rarity, item.level, item.exp);
    WriteGoldCost(labelEnchantCostGold, cost);
    // Asks about the target and not the preview: a choice that would reach the top level must
    // still be allowed.
    const bool isMax = ItemRows().IsMaxEnchant(item);
    Switch(switcherCanEnchantByCost, Team().gold >= cost);
    Switch(switcherIsMaxLevel, isMax);
    Switch(switcherCanEnchantExcludeCost, !isMax && !materials.empty());
    // The two reasons have switches of their own so that the view can show which one fails; this
    // one needs both, gold and something to feed.
    Switch(switcherCanEnchant, !isMax && !materials.empty() && Team().gold >= cost);
}

/// Runes and glass ring, iron clanks.
static UISoundType SoundOf(const ItemSchema& item) {
    return ItemTypeUtil::IsRune(item.type) || ItemTypeUtil::IsElStone(item.type) ? UISoundType::RuneEnchant : UISoundType::ItemEnchant;
}

void ForgeViewContextEnchant::OnEnchant() {
    if (!_targetEquip) return;
    // Stones are there to be used up, so nothing is asked about them.
    const List<Ptr<ItemSchema>> materials = UsesStones() ? List<Ptr<ItemSchema>>(Empty) : Materials();
    List<Ptr<ItemSchema>> rarer = Empty, awake = Empty;
    for (const auto& item : materials) {
        // Against a target of rarity 3, things of rarity 4, 5 and 3 give the first two, and the
        // sort below puts 5 before 4. Those of the same rarity keep the order in which they were
        // selected.
        if (item->rarity > _targetEquip->rarity) rarer.push_back(item);
        if (item->awkLevel > 0) awake.push_back(item);  // what it was awakened with is gone with it, while levels feed the other one
    }
    std::ranges::stable_sort(rarer, std::greater(), &ItemSchema::rarity);
    // One question at most: if anything is rarer than the target the player is asked about that,
    // and awakened things are named only when nothing is.
    AskAboutDear(rarer.empty() ? "ui.forge.awake" : "ui.forge.dear", rarer.empty() ? awake : rarer, [this] { Enchant(); });
}
void ForgeViewContextEnchant::Enchant() {
    // Tested again, as the answer may come later than the click.
    if (!_targetEquip) return;
    // Copied before the sequence runs, because afterwards the target has its new level. The copy
    // shows whether a level was gained and what the thing was like.
    const Ptr<ItemSchema> before = Clone(_targetEquip);
    const List<Ptr<ItemSchema>> materials = Materials();
    // The stone's type is captured now, since the renewal in the callback clears the chosen stone.
    EnchantItemSequence::Run(_targetEquip, materials, {this, [this, before, materials, used = stone ? stone->type : 0](bool done) {
        if (!done || !_targetEquip) return;  // the player may have left
        {
            // Lives to the end of the braces, so that it spans the renewal but not the sound and
            // the popup after it.
            const ByItself happens;
            RenewForEnchantMode();
            // If that type is used up, the stone picked by the renewal itself stays selected.
            if (UsesStones() && Team().FindItemByItemType(used)) RenewStones(used);  // he goes on with the same ones
        }
        // Exp without a new level gets a sound and no show, so small feedings can follow each
        // other quickly.
        if (_targetEquip->level == before->level) return UISoundTable::PlaySound(SoundOf(*before));
        ShowEnchanted(before, materials);
    }});
}

void ForgeViewContextEnchant::ShowEnchanted(const Ptr<ItemSchema>& before, const List<Ptr<ItemSchema>>& materials) {
    // The popup reads _targetEquip when it opens after the work, so it shows the thing as it is by
    // then, beside the copy from before.
    ShowWork(before, SoundOf(*before), [this, before] { UIItemUpgradePopup::Show(before, _targetEquip); }, AsCosts(materials));
}
/// Nobody hammers a pet.
void ForgeViewContextPetEnchant::ShowEnchanted(const Ptr<ItemSchema>& before, const List<Ptr<ItemSchema>>&) {
    // Goes straight to the pet's own popup, without ShowWork and without the materials.
    UIPetEnchantEffectPopup::Show(before, _targetEquip, nullptr);
}

}  // namespace game
