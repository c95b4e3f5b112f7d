/*
 * Shows a shelf of recipes and, once one is picked, the single thing with its variants, its hero
 * and its costs, and then has it made. Picking runs through ShowTarget and ChooseHero down to
 * RenewMaterialList, so a change of variant or hero works out the costs anew. The specimen, the
 * chosen hero and the player's own item that goes in are the state from which Choice and Costs are
 * derived, for display as for making. What has to outlast the screen lies in the view's parameter:
 * OnCleanup and FindMaterial write there, OnEnter takes it out again. In code the three subclasses
 * differ by GetName() alone.
 */
#include "screens/item/ForgeViewContextCraft.h"

#include <algorithm>
#include <map>

#include "account/economy/RewardSources.h"
#include "account/hero/ActorDescTool.h"
#include "account/item/ItemDeals.h"
#include "account/item/ItemDescTool.h"
#include "account/item/OptionPotentials.h"
#include "account/team/Session.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Hook.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/item/CraftPopups.h"
#include "screens/item/ItemMakingSequences.h"
#include "screens/item/ItemSelectionPopups.h"
#include "screens/item/UIItemPreviewPopup.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/hero/UIActorListSorter.h"
#include "screens/parts/item/CostList.h"
#include "screens/parts/menu/Tutorials.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "text/Localizer.h"
#include "ui/AskPlayer.h"
#include "ui/OptionalParts.h"
#include "ui/ViewLoader.h"
#include "ui/resource/OwnLook.h"

namespace game {

MEMBERS(ForgeViewContextCraft, switcherMode, listEquipments, tabRarityFilter, infoTargetEquipment, listMaterial, labelGoldCost, infoTooltip,
        switcherIsSelectedMaterial, switcherCanCraft, listTarget, tabSubFilter, infoRecipe, switcherHasRecipe, switcherHasReady,
        switcherCanSelectHero, switcherHasHero, textureSelectedActorPort, labelSelectedActorRaceName)
MAY_LACK(ForgeViewContextCraft, tabSubFilter)
METHODS(ForgeViewContextCraft, OnSelectedEquipment, OnChangeEquipFilterTab, OnChangeSubFilter, OnSelectedHeroRace, OnForgetHero,
        OnSelectedTarget, LookCloser, OnSelectedMaterial, OnUnselectedMaterial, FindMaterial, OnCraftExclusiveItem)
MEMBERS(ForgeViewContextExclusive)
MEMBERS(ForgeViewContextRare)
MEMBERS(ForgeViewContextRuneCraft)

namespace {

// Specimen, ChooseHero and LookCloser share this table type, so the sample and the range of
// potentials shown with it rest on the same table.
constexpr int32_t CraftPotentials = 201;
// Added to GetName() as a key of startupFilters, so "Rare.Kind" and "RuneCraft.Kind" are
// remembered apart.
constexpr const char *Rarity = ".Rarity", *Kind = ".Kind";  // the chips over a mode's shelf

/// What a sub-filter keeps: all whose tag, position or kind shares something with it.
bool Passes(const ItemData& data, const String& subFilter) {
    // One shared bit is enough to pass. Attack is 1 | 2 and takes both kinds of attack; a thing
    // whose reqPositionType is 12 shows under MeleeAttacker (4) and under RangedAttacker (8).
    static const struct {
        const char* key;
        int32_t ItemData::* member;
        int32_t bits;
    } filters[] = {
        {"PhysicalAtk", &ItemData::matchingTag, 1},
        {"MagicAtk", &ItemData::matchingTag, 2},
        {"Attack", &ItemData::matchingTag, 3},
        {"Defense", &ItemData::matchingTag, 4},
        {"PureTanker", &ItemData::reqPositionType, 1},
        {"OffensiveTanker", &ItemData::reqPositionType, 2},
        {"MeleeAttacker", &ItemData::reqPositionType, 4},
        {"RangedAttacker", &ItemData::reqPositionType, 8},
        {"PureSuport", &ItemData::reqPositionType, 16},
        {"AttackSupport", &ItemData::reqPositionType, 32},
    };
    // Role names are tried before the keys of the table. A thing whose exclusiveRaceType has no
    // race row passes for All but for no single role.
    if (int32_t role = 0; EnumTypeOf<ActorRoleType>()->Parse(subFilter, role)) {  // heroes' own weapons
        const RaceData* race = RowOf::Race(data.exclusiveRaceType);
        return role == int32_t(ActorRoleType::All) || (race && race->roleType == role);
    }
    // Kinds are compared whole and not by bits, hence they stay out of the table.
    if (subFilter == "RuneMain") return data.kindType == int32_t(ItemKindType::RuneMain);
    if (subFilter == "RuneSub") return data.kindType == int32_t(ItemKindType::RuneSub);
    const auto* filter = std::ranges::find_if(filters, [&](const auto& one) { return subFilter == one.key; });
    // A key that is found nowhere keeps everything, so an unknown chip can't empty the shelf. For
    // a known one, matchingTag 4 under Attack gives 4 & 3 = 0, and the thing is dropped.
    return filter == std::end(filters) || (data.*filter->member & filter->bits) != 0;
}

/// As it may turn out.
Ptr<ItemSchema> Specimen(const ItemData& data) {
    // Seeded from the clock at every call, so a specimen is a sample: nothing may count on its
    // rolled values being the same the next time.
    MersenneTwister random{int32_t(Now())};
    const EquipmentParam param{.itemType = data.itemType, .rarity = data.minRarity, .level = 1, .potentialTableType = CraftPotentials};
    // Callers write into the specimen without a null check. When no default equipment can be made,
    // a bare item with type, grade and rarity takes its place.
    if (Ptr<ItemSchema> item = ItemSchemaUtil::CreateDefaultEquipment(param, random)) return item;
    const auto item = std::make_shared<ItemSchema>();
    item->type = data.itemType;
    item->grade = 1;
    item->rarity = data.minRarity;
    return item;
}

}  // namespace

void ForgeViewContextCraft::ResetPrivateVariables() {
    _curMode = ModeType::Select;
    _targetEquipment = _customItemCost = nullptr;
    _selectedMatElem = nullptr;
    _selectedRaceType = 0;
}

ForgeViewContextCraft::Kept ForgeViewContextCraft::KeptForMe() const {
    // The members of Kept are references into the parameter, so assigning to them writes the
    // parameter itself, even through a const Kept. Exclusive has a set of its own, while Rare and
    // RuneCraft fall through to the same one.
    if (GetName() == "Exclusive") {
        auto& own = Param()->exclusiveContextParam;
        return {own.startupExclusiveType, own.startupMaterialType, own.startupFocusingItemType, own.startupItemCostId};
    }
    auto& rare = Param()->rareContextParam;
    return {rare.startupEquipmentType, rare.startupMaterialType, rare.startupFocusingEquipmentType, rare.startupItemCostId};
}

void ForgeViewContextCraft::OnEnter() {
    const Kept kept = KeptForMe();
    // -1 stands for nothing kept. A type without a row also gives null here, and the player then
    // lands on the shelf.
    const ItemData* wanted = kept.target == -1 ? nullptr : ItemRows().FindItemData(kept.target);
    // What was kept is good for one visit: it is read and cleared together, else the next visit
    // would open the same thing again.
    const int32_t material = std::exchange(kept.material, -1);
    const String customItem = std::exchange(kept.customItem, String());
    kept.target = -1;
    // Set before the tabs are initialised, because both tab handlers rebuild the shelf in Select
    // mode and must leave it alone when a thing is to be opened.
    _curMode = wanted ? ModeType::Craft : ModeType::Select;
    const auto chip = [this](const char* which, const char* first) {
        const String* last = Param()->startupFilters.Find(GetName() + which);
        return last ? *last : String(first);
    };
    const String kind = chip(Kind, "All");
    // A remembered kind that would hide the wanted thing gives way to All, and the rarity tab
    // follows the thing. So it is on the shelf when the player steps back from it.
    if (tabSubFilter) tabSubFilter->Init(!wanted || Passes(*wanted, kind) ? kind : String("All"));
    if (tabRarityFilter) tabRarityFilter->Init(wanted ? String(std::to_string(wanted->minRarity)) : chip(Rarity, "4"));
    if (!wanted) return ShowRecipes();
    // ShowTarget forgets the hero and the player's own item, so both are put back after it and not
    // before.
    ShowTarget(wanted->itemType);
    if (const int32_t race = std::exchange(Param()->startupCraftRaceType, 0); race != 0) ChooseHero(race);
    if (!customItem.empty()) {
        _customItemCost = Team().FindItemById(customItem);
        RenewMaterialList();
    }
    // Comes last, since each RenewMaterialList on the way here drops the selection and picks a
    // missing material by itself.
    if (material != -1) SelectMaterial(material);
}

/// Whoever comes back finds the thing that he was making as he left it. Only the mode that was open knows.
void ForgeViewContextCraft::OnCleanup() {
    // Rare and RuneCraft share their fields, and the chosen hero has one field for all modes. A
    // mode that isn't open would overwrite what the open one has stored.
    if (View()->OpenMode() != GetName()) return;
    if (_curMode != ModeType::Craft || !_targetEquipment) return;
    const Kept kept = KeptForMe();
    kept.target = _targetEquipment->type;
    kept.customItem = _customItemCost ? _customItemCost->_id : String();
    Param()->startupCraftRaceType = _selectedRaceType;
}

void ForgeViewContextCraft::OnViewBackgroundChanged() {
    // While one thing is being made it stays as it is; going back to the shelf would throw away
    // the chosen hero and item.
    if (_curMode == ModeType::Select) ShowRecipes();
}

// ---- the shelf of recipes ----

bool ForgeViewContextCraft::ChangeSelectMode() {
    // False tells the caller that the shelf was already showing and nothing was done here.
    if (_curMode != ModeType::Craft) return false;
    // The shelf lists a recipe under its targetItemType, so that is what is remembered, not the
    // variant chosen from selectableItemTypes. It has to happen before ShowRecipes, which clears
    // the target and with it Recipe().
    if (Recipe()) KeptForMe().focus = Recipe()->targetItemType;
    ShowRecipes();
    return true;
}

void ForgeViewContextCraft::ShowRecipes() {
    _curMode = ModeType::Select;
    _targetEquipment = nullptr;
    Param()->hasSeenRecipes = true;
    if (switcherMode) switcherMode->Switch("Select");
    RenewEquipmentList();
    View()->BackgroundCameraFocusLeft([this] {
        View()->ShowNpcSpeech(Localizer::LT(GetName() == "Exclusive"   ? "code.forgeviewcontextexclusive.2"
                                            : GetName() == "RuneCraft" ? "code.forgeviewcontextrunecraft.2"
                                                                       : "code.forgeviewcontextrare.3"));
    });
}

/// He also finds the shelf so again, from another mode or another screen.
void ForgeViewContextCraft::OnChangeEquipFilterTab(const String& rarity) {
    // Remembered in either mode, though the shelf is rebuilt only while it shows; ShowRecipes
    // rebuilds it anyway on the way back.
    Param()->startupFilters[GetName() + Rarity] = rarity;
    if (_curMode == ModeType::Select) RenewEquipmentList();
}
void ForgeViewContextCraft::OnChangeSubFilter(const String& kind) {
    Param()->startupFilters[GetName() + Kind] = kind;
    if (_curMode == ModeType::Select) RenewEquipmentList();
}

void ForgeViewContextCraft::RenewEquipmentList() {
    if (!listEquipments) return;
    // atoi gives 0 for a tab whose source is no number, and 0 means that rarity doesn't matter.
    const int32_t rarity = tabRarityFilter ? std::atoi(tabRarityFilter->Source().c_str()) : 0;
    List<Ptr<ItemSchema>> things = Empty;
    // Gathered for every rarity that passes the kind filter, not just the chosen one, since the
    // badges on the other tabs have to know their things too.
    std::map<int32_t, Ptr<ItemCraftContext>> ofRarity;
    for (const auto& recipe : ItemRows().itemCraftDatas) {
        const ItemData* data = ItemRows().FindItemData(recipe->targetItemType);
        // Three reasons to skip a recipe: its thing has no row, the kind chip excludes it, or it
        // belongs to the shelf of another mode.
        if (!data || !Passes(*data, tabSubFilter ? tabSubFilter->Source() : String("All")) ||
            ForgeViewParamUtil::GetStartupModeFromCraftItem(data->itemType) != GetName())
            continue;
        if (rarity == 0 || data->minRarity == rarity) things.push_back(Specimen(*data));
        Ptr<ItemCraftContext>& about = ofRarity[data->minRarity];
        if (!about) about = std::make_shared<ItemCraftContext>();
        about->itemTypes.push_back(data->itemType);
    }
    for (const auto& [which, about] : ofRarity) {
        const auto* tab = tabRarityFilter ? tabRarityFilter->GetTabConfigBySource(std::to_string(which)) : nullptr;
        auto* badge = tab && tab->gameObject ? tab->gameObject->GetInChildren<UIItemCraftContextNotifier>(true) : nullptr;
        if (badge) badge->SetContext(about);
    }
    Switch(switcherHasRecipe, !things.empty());
    // Set before the list is renewed below, so that the new elements already get their marks.
    // OnAccountChanged runs the same function again when the marks may have changed.
    listEquipments->postProcessor = [](UIItemListElem& elem) {
        const ItemCraftData* recipe = elem.Source() ? ItemRows().FindCraftData(elem.Source()->type) : nullptr;
        elem.SetTagActive("Locked", recipe && !recipe->IsAllConditionsSatisfied(Team()));
        elem.SetTagActive("Ready", recipe && UIItemCraftInfo::IsReady(*recipe));
        auto* badge = elem.Object().GetInChildren<UIItemCraftContextNotifier>(true);
        if (!badge || !elem.Source()) return;
        const auto context = std::make_shared<ItemCraftContext>();
        context->itemTypes = {elem.Source()->type};
        badge->SetContext(context);
    };
    // Sorted before the list gets its sources; the other modes keep the order of the recipe table.
    if (GetName() == "Exclusive") UIActorListSorter::ExclusiveWeaponSorter({}, false)(things);
    listEquipments->SetSourceList(things).Renew();
    ShowHint();
    // The focus is used once and then cleared, else each later change of a filter would pull the
    // list back to the same thing.
    if (const int32_t focus = std::exchange(KeptForMe().focus, -1); focus != -1)
        listEquipments->Focus([focus](UIItemListElem& elem) { return elem.Source() && elem.Source()->type == focus; });
}

/// What the mark on a recipe means is only said where one has it.
void ForgeViewContextCraft::ShowHint() {
    // The shelf is filled from recipes alone, which is why the found recipe is used without a null
    // check. Sources of another origin would break that. Both callers have made sure of
    // listEquipments beforehand.
    Switch(switcherHasReady, std::ranges::any_of(listEquipments->Sources(), [](const auto& one) {
        return UIItemCraftInfo::IsReady(*ItemRows().FindCraftData(one->type));
    }));
}

void ForgeViewContextCraft::OnSelectedEquipment(UIItemListElem& elem) {
    if (elem.Source()) ShowTarget(elem.Source()->type);
}

// ---- the one thing ----

const ItemCraftData* ForgeViewContextCraft::Recipe() const {
    // Looked up at each call and not stored, so it follows when OnSelectedTarget puts another
    // variant in place.
    return _targetEquipment ? ItemRows().FindCraftData(_targetEquipment->type) : nullptr;
}
ItemCraftData::Choice ForgeViewContextCraft::Choice() const {
    // Two ways to name the same hero: by his race, or by the bonus that ChooseHero wrote into the
    // specimen, with the race left at 0. Needs a target and a recipe; callers check both first.
    const ItemCraftData::Choice byCards{0, _selectedRaceType}, byBonus{_targetEquipment->heroBonus, 0};
    const ItemHeroBonusData* bonus = ItemRows().FindHeroBonusData(byBonus.heroBonusType);
    // The bonus can stand in for the hero only if the recipe sells it and exactly one hero has it.
    // With two heroes in reqHeroRaceTypes it wouldn't say which of them is meant.
    if (_selectedRaceType == 0 || !Recipe()->canSelectItemBonusOps || !bonus || bonus->reqHeroRaceTypes.size() != 1) return byCards;
    const GameResources costs = Recipe()->GetCosts(byCards, _customItemCost, 1);
    // Only cards count here. With 10 cards needed and 7 owned the bonus is taken; with 10 owned it
    // stays with the cards, even if other materials are short.
    const bool hasCards = std::ranges::none_of(costs, [](const auto& cost) {
        return cost->item && ItemTypeUtil::IsActorCard(cost->item->type) &&
               Team().CountItemByItemType(cost->item->type) < cost->item->count;
    });
    return hasCards ? byCards : byBonus;
}
GameResources ForgeViewContextCraft::Costs() const {
    // The recipe is tested first because Choice() uses it unchecked.
    return Recipe() ? Recipe()->GetCosts(Choice(), _customItemCost, 1) : GameResources(Empty);
}

void ForgeViewContextCraft::ShowTarget(int32_t itemType) {
    // The row is used unchecked, so itemType must be one that has item data. The callers hand over
    // types for which they have a row or a specimen.
    _targetEquipment = Specimen(*ItemRows().FindItemData(itemType));
    _curMode = ModeType::Craft;
    // The item was chosen for the former recipe. It is dropped before ChooseHero, which works out
    // the costs with it.
    _customItemCost = nullptr;
    if (switcherMode) switcherMode->Switch("Craft");
    Switch(switcherCanSelectHero, Recipe() && Recipe()->canSelectRaceTypeOps);
    // Needed even though no hero is chosen: this call also fills the target's info and the list of
    // materials.
    ChooseHero(0);
    if (listTarget) {
        List<Ptr<ItemSchema>> things = Empty;
        // With a single possible thing there is nothing to choose, and the list gets emptied so
        // that it doesn't show the variants of the recipe before.
        if (Recipe() && Recipe()->selectableItemTypes.size() > 1)
            for (const int32_t type : Recipe()->selectableItemTypes)
                if (const ItemData* data = ItemRows().FindItemData(type)) things.push_back(Specimen(*data));
        listTarget->SetSourceList(things).Renew();
        listTarget->Select([itemType](UIItemListElem& elem) { return elem.Source()->type == itemType; });
    }
    View()->BackgroundCameraFocusCenter();
    View()->HideNpcSpeech();
}
void ForgeViewContextCraft::OnSelectedTarget(UIItemListElem& elem) {
    const ItemData* data = elem.Source() ? elem.Source()->CachedItemData() : nullptr;
    // ShowTarget selects the current thing in this list itself. Without the comparison of types
    // that would roll a second specimen and renew everything once more.
    if (!data || !_targetEquipment || data->itemType == _targetEquipment->type) return;
    _targetEquipment = Specimen(*data);
    // The hero is kept, but the bonus depends on the type of the thing, so he has to be applied to
    // the new specimen.
    ChooseHero(_selectedRaceType);
}

void ForgeViewContextCraft::ChooseHero(int32_t race) {
    if (!_targetEquipment) return;
    _selectedRaceType = race;
    _targetEquipment->heroes = race != 0 ? List<int32_t>{race} : List<int32_t>(Empty);
    // Choice() reads the bonus from the specimen, so it has to be written before the costs are
    // renewed at the end.
    _targetEquipment->heroBonus = ItemSchemaUtil::FindHeroBonusFor(_targetEquipment->type, race);
    Switch(switcherHasHero, race != 0);
    if (race != 0 && textureSelectedActorPort) textureSelectedActorPort->SetPicture(OwnLook::Face(race));
    if (labelSelectedActorRaceName)
        labelSelectedActorRaceName->SetText(race != 0 ? ActorDescTool::GetActorName(race) : Localizer::LT("code.forgeviewcontextrare.4"));
    if (infoTargetEquipment) {
        // Taken after the hero and his bonus are in the specimen, from which the range is worked
        // out.
        const Tuple2 range = PotentialsOfOptions(*_targetEquipment, CraftPotentials);
        const auto about = std::make_shared<UIItemInfoParam>();
        about->minEquipmentPoten = range.x;
        about->maxEquipmentPoten = range.y;
        infoTargetEquipment->SetSource(_targetEquipment, about);
    }
    RenewMaterialList();
}
void ForgeViewContextCraft::OnSelectedHeroRace() {
    if (!_targetEquipment) return;
    UIItemActorCardSelectionPopup::Show(ItemSchemaUtil::FindBonusHeroes(_targetEquipment->type),
                                        [mode = Ref<ForgeViewContextCraft>(this)](int32_t race) {
        // The popup may outlast this mode, hence the Ref. A race of 0 changes nothing; a hero is
        // given up through OnForgetHero.
        if (mode && race != 0) mode->ChooseHero(race);
    }, UIItemActorCardSelectionPopup::TitleFor(_targetEquipment->type), _selectedRaceType);
}
void ForgeViewContextCraft::LookCloser() {
    if (!_targetEquipment) return;
    const Tuple2 range = PotentialsOfOptions(*_targetEquipment, CraftPotentials);
    UIItemPreviewPopup::ShowCraft(_targetEquipment, range.x, range.y);
}

// ---- what it takes ----

void ForgeViewContextCraft::RenewMaterialList() {
    if (!Recipe()) return;
    const GameResources costs = Costs();
    WriteGoldCost(labelGoldCost, costs);
    // A recipe that asks for one of the player's own things can't be made until he has named it,
    // whatever else he can pay.
    const bool lacksCustom = !Recipe()->customItemCostTypes.empty() && !_customItemCost;
    Switch(switcherCanCraft,
           !lacksCustom && Recipe()->IsAllConditionsSatisfied(Team()) && GameResourceDataUtil::CanPayCosts(costs, Team(), Now()));
    if (infoRecipe) infoRecipe->SetSource(Recipe());

    // Dropped before the list is refilled, so that no element of the former costs still counts as
    // chosen.
    _selectedMatElem = nullptr;
    Switch(switcherIsSelectedMaterial, false);
    ListCosts(listMaterial, costs);
    MarkEmptyPlace();
    // Last, because it selects among the elements that ListCosts has just put there.
    SelectMissingMaterial();
}

void ForgeViewContextCraft::OnAccountChanged() {
    if (_curMode == ModeType::Select) {
        if (!listEquipments) return;
        // The marks are worked out again, but the sources stay: a rebuilt shelf would roll new
        // specimens.
        listEquipments->PostProcessAllElems();
        listEquipments->RefreshAllTagsOfElems();
        return ShowHint();
    }
    // The place for the player's own item isn't selected again afterwards, because
    // OnSelectedMaterial answers that with a popup. The type is read now since RenewMaterialList
    // clears the selection.
    const bool isForPlayer = _selectedMatElem && _selectedMatElem->Source()->tag == int32_t(GameResourceTag::CustomItemCost);
    const int32_t material = isForPlayer ? -1 : SelectedMaterialType();
    RenewMaterialList();
    if (material != -1) SelectMaterial(material);
}

/// It has a badge while the player has something that can go in there.
void ForgeViewContextCraft::MarkEmptyPlace() {
    for (UIGameResourceListElem* elem : listMaterial ? listMaterial->ContElems() : List<UIGameResourceListElem*>(Empty)) {
        // A cost without an item is the place that is still empty; the others get no context here.
        auto* badge = elem && !elem->Source()->item ? elem->Object().GetInChildren<UIItemCraftContextNotifier>(true) : nullptr;
        if (!badge) continue;
        const auto about = std::make_shared<ItemCraftContext>();
        about->itemTypes = {_targetEquipment->type};
        badge->SetContext(about);
    }
}

void ForgeViewContextCraft::SelectMissingMaterial() {
    if (!listMaterial) return;
    bool isFound = false;
    listMaterial->Select([&isFound](UIGameResourceListElem& elem) {
        const GameResourceData& cost = *elem.Source();
        // The own item is left out, as selecting its place would open the popup unasked. Of the
        // missing ones the first wins: for it exchange returns false and sets the flag, so a
        // second one gets !true. If nothing is missing, nothing is selected.
        const bool isMissing = cost.item && cost.tag != int32_t(GameResourceTag::CustomItemCost) && cost.item->count < elem.RequiredAmount;
        return isMissing && !std::exchange(isFound, true);
    });
}

int32_t ForgeViewContextCraft::SelectedMaterialType() const {
    const GameResourceData* cost = _selectedMatElem ? _selectedMatElem->Source().get() : nullptr;
    // -1 covers both no selection and a cost that is no item, so callers have one value to test.
    return cost && cost->item ? cost->item->type : -1;
}
void ForgeViewContextCraft::SelectMaterial(int32_t itemType) {
    if (listMaterial)
        listMaterial->Select([itemType](UIGameResourceListElem& elem) {
            return elem.Source() && elem.Source()->item && elem.Source()->item->type == itemType;
        });
}

void ForgeViewContextCraft::OnSelectedMaterial(UIGameResourceListElem& elem) {
    _selectedMatElem = &elem;
    const GameResourceData& cost = *elem.Source();
    if (cost.tag == int32_t(GameResourceTag::CustomItemCost)) {
        const String chosen = _customItemCost ? _customItemCost->_id : String(Empty);
        UIItemCraftCustomItemCostSelectPopup::Choose(_targetEquipment->type, chosen, {this, [this](String id) {
            // An empty id leaves the former choice in place. The place is unselected after that,
            // so that it can be selected again to open the popup once more.
            if (!id.empty()) _customItemCost = Team().FindItemById(id);
            listMaterial->UnselectAll();
            RenewMaterialList();
        }});
        return;
    }
    if (cost.item && infoTooltip) infoTooltip->SetSource(cost.item);
    Switch(switcherIsSelectedMaterial, cost.item != nullptr);
}
void ForgeViewContextCraft::OnUnselectedMaterial(UIGameResourceListElem& elem) {
    // The call for the old element may come after the new one was selected; then it must not clear
    // the new selection.
    if (_selectedMatElem.Get() != &elem) return;
    _selectedMatElem = nullptr;
    Switch(switcherIsSelectedMaterial, false);
}

void ForgeViewContextCraft::FindMaterial() {
    const int32_t material = SelectedMaterialType();
    if (material == -1) return;
    const Ref<ForgeViewContextCraft> self = this;
    // Writes down the material when the popup calls back, so that OnEnter selects it on return.
    // The popup may outlive the mode, hence the Ref.
    UIGameResourceLocationInfoPopup::Show(_selectedMatElem->Source(), [self, material] {
        if (self) self->KeptForMe().material = material;
    });
}

void ForgeViewContextCraft::OnCraftExclusiveItem() {
    if (!_targetEquipment || !Recipe()) return;
    // Asks only when the item is awakened further than the recipe demands. With a demanded level
    // of 2, an item at 2 goes in at once and one at 3 needs a yes.
    if (!_customItemCost || _customItemCost->awkLevel <= Recipe()->customItemCostAwkLevel) return Make();
    AskPlayer(*this, Localizer::LTFormat("ui.forge.goesin", ItemDescTool::GetItemName(_customItemCost->type)), [this] { Make(); });
}
void ForgeViewContextCraft::Make() {
    // Tested again, as the answer to the question may come after the target has changed.
    if (!_targetEquipment || !Recipe()) return;
    // The same Choice() that Costs() uses, so what is paid is what the list showed.
    const ItemCraftData::Choice wanted = Choice();
    CraftItemSequence::Run(_targetEquipment->type, wanted.heroBonusType, wanted.raceType, _customItemCost, 1,
                           {this, [this](bool done, Ptr<GameResourceData> made) {
        if (!done) return;
        // Cleared before the renewal, else the costs would be worked out with an item that the
        // player no longer has.
        _customItemCost = nullptr;  // it is in there now
        RenewMaterialList();
        if (made && made->item) PlayCraftEffect(made->item, [this] { ChangeSelectMode(); });
    }});
}

void ForgeViewContextCraft::PlayCraftEffect(const Ptr<ItemSchema>& item, Func<void()> seen) {
    const UISoundType sound = ItemTypeUtil::IsRune(item->type) ? UISoundType::RuneUpgrade : UISoundType::ItemCraft;  // nobody saws stone
    ShowWork(item, sound, [this, item, seen] {
        // If the player has left meanwhile, the callback is dropped, so that it doesn't work on a
        // mode that isn't showing.
        UIItemCraftEffectPopup::Show(item, {this, [this, seen](UIPopupResult) {
            if (Object().IsActive()) seen();
        }});
    });
}

/// Lessons show what the player will only make later.
static const Fills playsForLessons([] {
    // The result says whether the effect could start at all: the forge must be the current view,
    // with its Exclusive mode showing and a known item type. The show uses a specimen, and nothing
    // is made or paid. On false, done isn't called.
    Tutorials::playCraftEffect = [](int32_t itemType, Func<void(bool)> done) {
        const ForgeView* forge = dynamic_cast<ForgeView*>(ViewLoader::Instance().CurrentView());
        auto* mode = forge ? forge->GetCurrentViewContext<ForgeViewContextExclusive>() : nullptr;
        const ItemData* data = ItemRows().FindItemData(itemType);
        if (mode && data) mode->PlayCraftEffect(Specimen(*data), [done] { done(true); });
        return mode && data;
    };
});

}  // namespace game
