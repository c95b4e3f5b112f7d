/*
 * Runs the forge screens where the player picks things from a list and gives them up, either taken
 * apart for resources or mixed into one. The shared part fills the list from the team's items,
 * answers each choice and redraws cost, preview and button in Refresh; the modes supply the rules
 * through Takes, Most, CanJoin, CostsOf, Promise and Run. Control goes from OnEnter or a tab
 * change to Renew, from there and from each choice to Refresh, and from Go to Run. isRenewing is
 * shared by these steps and holds back handlers while the list or tabs are being rebuilt.
 */
#include "screens/item/ForgeViewContextPick.h"

#include <algorithm>
#include <functional>
#include <ranges>
#include <string_view>

#include "account/economy/GameResourceDataUtil.h"
#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "core/ByItself.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/item/CraftPopups.h"
#include "screens/item/ItemMakingSequences.h"
#include "screens/parts/item/CostList.h"
#include "screens/parts/item/UIEquipFilterPopup.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(ForgeViewContextPick, tabFilter, listMaterials, listRewards, labelGoldCost, labelSelectedMaterialNum, labelRewardKind,
        labelRewardLevel, labelNoMaterials, selectedItemTooltip, switcherByHasMaterials, switcherHasSelectedMat, switcherCanGo,
        switcherBySource)
MAY_LACK(ForgeViewContextPick, listRewards, labelRewardKind, labelRewardLevel)
METHODS(ForgeViewContextPick, ChangeFilter, ShowFilterPopup, OnSelectedMaterial, OnUnselectedMaterial, Go)
MEMBERS(ForgeViewContextDisassemble)
MEMBERS(ForgeViewContextRuneDisassemble)
MEMBERS(ForgeViewContextMix, infoResult, selectEffect)
MEMBERS(ForgeViewContextElStoneMix)
MEMBERS(ForgeViewContextPetMix)

namespace {

// Null when the item has no data, its kind can't be mixed, or its rarity has no row. Takes in the
// mix mode refuses such items, which is why the mix methods below dereference the row of a chosen
// thing without a test. A list that hasn't passed through Things must not be handed to them.
const ItemMixRarityData* MixRow(const ItemSchema& item) {
    const ItemData* data = item.CachedItemData();
    const ItemMixData* mix = data ? ItemRows().FindItemMixData(ItemKindType(data->kindType)) : nullptr;
    return mix ? mix->FindMixRarityData(item.rarity) : nullptr;
}
// The comparison counts as 1 or 0: a row with matRarity 3 promises rarity 4 if it upgrades, and 3
// otherwise.
int32_t RarityOfResult(const ItemMixRarityData& row) {
    return row.matRarity + (row.resultItemRarityType == int32_t(ResultItemRarityType::Upgrade));
}
// The level matters only where the row's condition is 1. Then, with a top level of 10, a thing at
// 9 is refused and one at 10 is taken; under another condition both pass.
bool IsGrownEnough(const ItemSchema& item, const ItemMixRarityData& row) {
    constexpr int32_t MaxLevel = 1;
    return row.materialLevelCondType != MaxLevel || item.level >= item.CachedMaxLevel();
}

}  // namespace

void ForgeViewContextPick::Alert(const char* key) {
    UISoundTable::PlaySound(UISoundType::Unable);
    UIAlert::Tell(key);
}

// ---- what all of them do ----

void ForgeViewContextPick::OnEnter() {
    View()->BackgroundCameraFocusBesideList();
    View()->HideNpcSpeech();
    // Taking the id also empties it, so the wish holds for one entry and the next one doesn't jump
    // to the same thing again.
    const String id = std::exchange(StartupId(), String(Empty));
    const Ptr<ItemSchema> wanted = id.empty() || id == NilId ? nullptr : Team().FindItemById(id);
    const ItemData* data = wanted ? wanted->CachedItemData() : nullptr;
    // While this is set ChangeFilter returns at once, so a tab reported during Init neither
    // overwrites the remembered filter nor builds the list before the Renew below.
    isRenewing = true;
    if (tabFilter) {  // opened for a thing, it begins where that thing is; lamp glass otherwise where the player was
        const String first = GetName() == "RuneDisassemble" ? "Rune"
                             : GetName() == "Disassemble"   ? (wanted && ItemTypeUtil::IsElStone(wanted->type) ? "ElStone" : "Equip")
                             : GetName() == "PetMix"        ? "Pet"
                                                            : "Acc";
        const String* remembered = Param()->startupFilters.Find(GetName());
        // The remembered tab is good enough unless a thing is wanted whose kind that tab doesn't
        // hold; then the default in first is used. ElStoneMix goes by neither: the wanted thing's
        // kind decides between its two tabs, or, with none wanted, the filter that is current
        // before Init.
        const bool isThere = remembered && (!data || EquipFilterContext::KindsOf(*remembered).Contains(ItemKindType(data->kindType)));
        const bool isMain = data ? data->kindType == int32_t(ItemKindType::ElStoneMain) : Filter() == "ElStoneMain";
        tabFilter->Init(GetName() == "ElStoneMix" ? String(isMain ? "ElStoneMain" : "ElStoneSub") : isThere ? *remembered : first);
    }
    isRenewing = false;
    Renew();
    // Things leaves out what is worn, so a search for it in the list would find nothing. The
    // player is told why instead, after the list has been filled.
    if (wanted && wanted->IsEquipped()) return Alert("code.forgeviewcontextenchant.2");  // it isn't among them
    if (wanted && listMaterials) listMaterials->SelectAndFocus([&](UIItemAllInOneListElem& elem) { return elem.Source() == wanted; });
}
void ForgeViewContextPick::OnAccountChanged() {
    // A change in what can be listed needs a new list. Otherwise, as when only the gold has
    // changed, the cost and the button are brought up to date and the list is left alone.
    if (listMaterials && listMaterials->Sources() != Things()) RenewAndKeep();
    else Refresh();
}
/// What is chosen stays so.
void ForgeViewContextPick::RenewAndKeep() {
    // Renew clears isRenewing at its end, so the callback sets it again for the selections that
    // are restored afterwards. Those still pass the checks in OnSelectedMaterial but skip its
    // sound and its Refresh; one Refresh follows when the flag is down. Callers must have checked
    // that listMaterials is there.
    listMaterials->KeepChosen([this] {
        Renew();
        isRenewing = true;
    });
    isRenewing = false;
    Refresh();
}

void ForgeViewContextPick::ChangeFilter(const String& filter) {
    if (isRenewing) return;
    // Kept under the screen's name, so that each mode comes back to its own tab.
    Param()->startupFilters[GetName()] = filter;
    Renew();
}

void ForgeViewContextPick::ShowFilterPopup() {
    if (!order) return;
    // The popup may answer after this screen has gone, so the callback holds a Ref and tests it
    // before use. There is nothing to show before the first Renew, which creates the order.
    UIEquipFilterPopup::Show(order, [mode = Ref<ForgeViewContextPick>(this)](bool canRenew) {
        if (mode && canRenew && mode->listMaterials) mode->RenewAndKeep();
    });
}

List<Ptr<ItemSchema>> ForgeViewContextPick::Things() const {
    List<Ptr<ItemSchema>> things = Empty;
    const List<ItemKindType> kinds = EquipFilterContext::KindsOf(Filter());
    for (const auto& item : Team().items) {
        const ItemData* data = item->CachedItemData();
        // Worn things never get in, and locked ones only where the mode shows them. Takes comes
        // last and adds the mode's own rule, such as having a mix row and enough levels.
        if (data && !item->IsEquipped() && (!item->locked || ShowsLocked()) && kinds.Contains(ItemKindType(data->kindType)) && Takes(*item))
            things.push_back(item);
    }
    return things;
}

// Asks the same of kind and mode as Things, but without regard to being worn or locked, and looks
// through the heroes' presets too. When the list is empty, true therefore means that suitable
// things exist but are held back, and false that there are none.
bool ForgeViewContextPick::AreInUse() const {
    const List<ItemKindType> kinds = EquipFilterContext::KindsOf(Filter());
    const auto suits = [&](const Ptr<ItemSchema>& item) {
        const ItemData* data = item->CachedItemData();
        return data && kinds.Contains(ItemKindType(data->kindType)) && Takes(*item);
    };
    return std::ranges::any_of(Team().items, suits) ||
           std::ranges::any_of(Team().actors, [&](const auto& hero) { return std::ranges::any_of(hero->GetAllPresetEquips(), suits); });
}

void ForgeViewContextPick::Renew() {
    if (!listMaterials) return;
    // Made once and then kept, so that what the player sets in the popup outlasts a change of tab.
    if (!order) {
        if (GetName() == "PetMix") order = std::make_shared<EquipPetFilterContext>();  // all pets have one potential, and so has lamp glass
        else if (GetName() == "ElStoneMix") order = std::make_shared<EquipElStoneFilterContext>();
        else order = std::make_shared<EquipFilterContext>();
        order->isAscending = true;
        order->compareIsNew = false;
    }
    isRenewing = true;
    listMaterials->customSorter = [sort = UIEquipFilterPopup::SorterOf(*order, ViewType::NoView)](List<Ptr<ItemSchema>>& things) {
        sort(things);
        // This must follow the sort and must be stable: locked things go to the end while both
        // groups keep their order. Sorted as A locked, B, C locked, D, the list becomes B, D, A,
        // C.
        std::ranges::stable_partition(things, [](const auto& item) { return !item->locked; });
    };
    // What is still to come of a long list comes when the page is seen again, before it has another order.
    listMaterials->postProcessor = [order = order](UIItemAllInOneListElem& elem) {
        elem.SetTagActive("Lock", elem.Source() && elem.Source()->locked);
        elem.SetTagActive("Potential", order->sorterType == "Potential");
    };
    const List<Ptr<ItemSchema>> things = Things();
    listMaterials->SetSourceList(things).Renew();
    isRenewing = false;
    Switch(switcherByHasMaterials, !things.empty());
    if (things.empty()) SayWhyEmpty();
    Refresh();
}

/// Not everything is to be had at the same place.
void ForgeViewContextPick::SayWhyEmpty() {
    static constexpr struct {
        const char *filter, *source, *words;
    } rows[] = {{"ElStone", "Boss", "ui.forge.noglass"},
                {"ElStoneMain", "Boss", "ui.forge.noglass"},
                {"ElStoneSub", "Cart", "ui.forge.nosideglass"},
                {"Pet", "Baskets", "ui.forge.nopets"}};
    // A tab without a row falls back to "Draws" and the general words. Being in use changes only
    // the words, not the source: on "ElStoneSub" with one worn the switch shows "Cart" and the
    // label says "ui.forge.inuse".
    const auto* row = std::ranges::find_if(rows, [this](const auto& one) { return Filter() == one.filter; });
    const bool isOwn = row != std::end(rows);
    Switch(switcherBySource, isOwn ? row->source : "Draws");
    Write(labelNoMaterials, Localizer::LT(AreInUse() ? "ui.forge.inuse" : isOwn ? row->words : "ui.forge.nomaterials"));
}

List<Ptr<ItemSchema>> ForgeViewContextPick::Chosen() const {
    List<Ptr<ItemSchema>> chosen = Empty;
    if (listMaterials)
        for (const UIItemAllInOneListElem* elem : listMaterials->SelectedElems()) chosen.push_back(elem->Source());
    return chosen;
}

void ForgeViewContextPick::OnSelectedMaterial(UIItemAllInOneListElem& elem) {
    List<Ptr<ItemSchema>> others = Chosen();
    // The new one is already among the selected when this is called, so it is taken out to judge
    // it against those before it. With a limit of 3, the third sees two others and stays, the
    // fourth sees three and is unselected. A limit of 0 means none.
    std::erase(others, elem.Source());
    const int32_t most = Most(others);
    const bool isFull = most > 0 && int32_t(others.size()) >= most;
    if (isFull) Alert("code.forgeviewcontextextract.2");
    // When full, CanJoin isn't asked, so the player gets one message and not two.
    if (isFull || !CanJoin(*elem.Source(), others))
        return listMaterials->Unselect([&elem](UIItemAllInOneListElem& other) { return &other == &elem; });
    if (isRenewing) return;
    UISoundTable::PlaySound(UISoundType::Impact_1);
    Refresh();
}
void ForgeViewContextPick::OnUnselectedMaterial(UIItemAllInOneListElem&) {
    if (!isRenewing) Refresh();
}

void ForgeViewContextPick::Refresh() {
    const List<Ptr<ItemSchema>> chosen = Chosen();
    const int32_t most = Most(chosen);
    const GameResources costs = CostsOf(chosen);
    const int32_t gold = GameResourceDataUtil::GetTotalPointCost(costs, GameResourceType::Gold);
    // With nothing chosen and nothing to pay the label stays blank, rather than speaking of a
    // price before there is a choice.
    if (chosen.empty() && gold == 0) Write(labelGoldCost, Empty);
    else WriteGoldCostOrFree(labelGoldCost, costs);
    Write(labelSelectedMaterialNum, most > 0 ? Localizer::LTFormat("ui.forge.chosen", chosen.size(), most) : String(Empty));
    Switch(switcherHasSelectedMat, !chosen.empty());
    if (selectedItemTooltip && !chosen.empty()) selectedItemTooltip->SetSource(chosen.back());
    if (listRewards) listRewards->SetSourceList(Preview(chosen)).Renew();
    const auto [kind, level] = Promise(chosen);
    Write(labelRewardKind, kind);
    Write(labelRewardLevel, level);
    // Gold is checked here together with the number chosen; OnAccountChanged leads back here, so
    // the button follows the purse.
    Switch(switcherCanGo, IsEnough(chosen) && Team().gold >= gold);
    ShowChoice(chosen);
}

void ForgeViewContextPick::Go() { Run(Chosen()); }

// ---- apart ----

bool ForgeViewContextDisassemble::Takes(const ItemSchema& item) const { return ItemRows().FindItemDisassembleData(item.type) != nullptr; }
GameResources ForgeViewContextDisassemble::CostsOf(const List<Ptr<ItemSchema>>& chosen) const {
    // Paid for each thing: ten chosen cost ten times the table's amount.
    return GameResourceDataUtil::GetMultipliedResources(ItemRows().GetItemDisassembleCosts(), int32_t(chosen.size()));
}
/// The server draws anew. Here each thing has a draw of its own, so that nobody chooses until he likes the numbers.
GameResources ForgeViewContextDisassemble::Preview(const List<Ptr<ItemSchema>>& chosen) const {
    GameResources all = Empty;
    for (const Ptr<ItemSchema>& item : chosen) {
        // The seed comes from the thing's own id and each has its own generator, so its numbers
        // stay the same when it is chosen again, or when others are added or chosen in another
        // order. One shared generator would make them depend on the selection.
        MersenneTwister random{int32_t(std::hash<std::string_view>()(item->_id.View()))};
        const GameResources rewards = ItemRows().DisassembleItems({item}, random);
        if (!rewards.IsNull()) all.insert(all.end(), rewards.begin(), rewards.end());
    }
    return GameResourceDataUtil::MergeGameResources(all);
}
/// What somebody has strengthened is soon among the others.
void ForgeViewContextDisassemble::Run(const List<Ptr<ItemSchema>>& chosen) {
    if (chosen.empty()) return Alert("code.disassembleitemssequence.1");
    List<Ptr<ItemSchema>> dear = Empty;
    // Anything above level 1 or awakened at all is asked about first. The whole choice is captured
    // by value, since the question may be answered after this method has returned.
    std::ranges::copy_if(chosen, std::back_inserter(dear), [](const auto& item) { return item->level > 1 || item->awkLevel > 0; });
    AskAboutDear("ui.forge.apart", dear, [this, chosen] { TakeApart(chosen); });
}
// Needs at least one thing, as it reads chosen[0]; Run has turned an empty choice away. That first
// thing is kept by pointer for ShowWork, because Renew rebuilds the list before it is shown.
void ForgeViewContextDisassemble::TakeApart(const List<Ptr<ItemSchema>>& chosen) {
    DisassembleItemsSequence::Run(chosen, {this, [this, first = chosen[0]](bool done, GameResources rewards) {
        if (!done) return;
        const ByItself happens;  // whoever takes more apart goes on where he was
        Renew();
        ShowWork(first, UISoundType::ItemDisassemble, [rewards] { UIRewardPopupUtil::ShowRewardPopupsInSequence(rewards, {}); });
    }});
}

// ---- several into one ----

bool ForgeViewContextMix::Takes(const ItemSchema& item) const {
    const ItemMixRarityData* row = MixRow(item);
    return row && IsGrownEnough(item, *row);
}
// The first chosen sets the number for the rest. Before that it is 0, which OnSelectedMaterial
// takes as no limit and Refresh as no counter to write.
int32_t ForgeViewContextMix::Most(const List<Ptr<ItemSchema>>& chosen) const { return chosen.empty() ? 0 : MixRow(*chosen[0])->reqMatNum; }
bool ForgeViewContextMix::CanJoin(const ItemSchema& item, const List<Ptr<ItemSchema>>& chosen) const {
    static constexpr const char* otherRarity[] = {"code.forgeviewcontextmix.1", "code.forgeviewcontextelstonemix.1",
                                                  "code.forgeviewcontextpetmix.1"};
    // The first thing sets the rarity that the others must share. A locked thing is refused even
    // as the first; if its rarity differs as well, the rarity is the reason given. MixKind picks
    // the words and must stay within the three entries.
    const char* whyNot = !chosen.empty() && chosen[0]->rarity != item.rarity ? otherRarity[MixKind()]
                         : item.locked                                       ? "code.uiitemselectionpopup.1"
                                                                             : nullptr;
    if (whyNot) Alert(whyNot);
    return !whyNot;
}
GameResources ForgeViewContextMix::CostsOf(const List<Ptr<ItemSchema>>& chosen) const {
    // One price for the whole mix, however many have been chosen so far, unlike taking apart.
    return chosen.empty() ? GameResources(Empty) : MixRow(*chosen[0])->costs;
}
std::pair<String, String> ForgeViewContextMix::Promise(const List<Ptr<ItemSchema>>& chosen) const {
    static constexpr const char* words[] = {"code.forgeviewcontextmix.", "code.forgeviewcontextelstonemix.",
                                            "code.forgeviewcontextpetmix."};
    const auto key = [this](int number) { return words[MixKind()] + std::to_string(number); };
    if (chosen.empty()) return {Empty, Localizer::LT(key(6))};
    const ItemMixRarityData& row = *MixRow(*chosen[0]);
    const bool isMain = chosen[0]->CachedItemData()->kindType == int32_t(ItemKindType::ElStoneMain);
    const int32_t rarity = RarityOfResult(row);
    // Levels 3, 7 and 5 give low 3 and high 7, written as a range with key 5; three things at
    // level 4 give a single number with key 4. A row whose result starts at level one ignores the
    // materials and promises 1.
    const auto [low, high] = row.resultItemLevelType == int32_t(ResultItemLevelType::One)
                                 ? std::ranges::minmax({1})
                                 : std::ranges::minmax(chosen | std::views::transform([](const auto& item) { return item->level; }));
    return {Localizer::LTFormat(key(isMain           ? 8
                                    : MixKind() == 1 ? 7
                                                     : 3)
                                    .c_str(),
                                ItemDescTool::GetRarityColorForText(rarity), ItemDescTool::BuildItemRarityName(rarity)),
            low == high ? Localizer::LTFormat(key(4).c_str(), low) : Localizer::LTFormat(key(5).c_str(), low, high)};
}
void ForgeViewContextMix::ShowChoice(const List<Ptr<ItemSchema>>& chosen) {
    if (infoResult) {
        infoResult->Object().SetActive(!chosen.empty());
        const auto result = std::make_shared<ItemSchema>();
        if (!chosen.empty()) result->type = chosen[0]->type, result->rarity = RarityOfResult(*MixRow(*chosen[0]));
        infoResult->SetSource(result);
    }
    // Refresh also runs when only the account has changed, so the effect goes by the count: from 2
    // to 3 plays the select effect, from 3 to 2 the unselect one, and an equal count plays
    // neither.
    const size_t before = std::exchange(chosenBefore, chosen.size());
    if (selectEffect && chosen.size() != before) chosen.size() > before ? selectEffect->OnSelect() : selectEffect->OnUnSelect();
}
/// What comes of them begins anew.
void ForgeViewContextMix::Run(const List<Ptr<ItemSchema>>& chosen) {
    if (!IsEnough(chosen)) return Mix(chosen);  // which says so
    const bool isAnew = MixRow(*chosen[0])->resultItemLevelType == int32_t(ResultItemLevelType::One);
    List<Ptr<ItemSchema>> dear = Empty;
    // Levels are lost only when the result starts at level one, so only then is a level above 1 a
    // reason to ask. Awakening is a reason in either case.
    std::ranges::copy_if(chosen, std::back_inserter(dear),
                         [isAnew](const auto& item) { return (isAnew && item->level > 1) || item->awkLevel > 0; });
    AskAboutDear("ui.forge.mixdear", dear, [this, chosen] { Mix(chosen); });
}
void ForgeViewContextMix::Mix(const List<Ptr<ItemSchema>>& chosen) {
    MixItemSequence::Run(chosen, MixItemSequence::MixKindType(MixKind()), {this, [this, chosen](bool done, Ptr<GameResourceData> made) {
        if (!done) return;
        const ByItself happens;
        // The list is renewed as soon as the mix is done, even if no item came back; only the
        // showing needs made->item. The callback holds its own copy of chosen, so the materials
        // can still be shown after they have left the list.
        Renew();
        if (!made || !made->item) return;
        const auto tell = [made] {
            UISoundTable::PlaySound(UISoundType::ItemPotenEnchantSuccess);
            UIItemCraftEffectPopup::Show(made->item, {});
        };
        ShowWork(chosen[0], UISoundType::Impact_1, tell, AsCosts(chosen));  // what comes of them is seen when it is done
    }});
}

}  // namespace game
