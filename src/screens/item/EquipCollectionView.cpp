/*
 * Shows the collection books: shelves of item kinds, the collected ones in colour and the rest as
 * shadows, with the gathered share in percent. One view serves four books, and mainViewType in
 * Param picks the texts, background, categories and tab bar. OnStartup sees that the account's
 * collection is loaded before OpenBook sets the tab and looks for a wanted thing. OnSelectCategory
 * builds shelves and rates, while a selected thing goes from its shelf to SelectThing, which shows
 * its details. Page and choice are kept in Param, so that a reopened book finds them again.
 */
#include "screens/item/EquipCollectionView.h"

#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/RewardPictures.h"
#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "data/BalanceManager.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/item/UIItemPreviewPopup.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "server/AskServer.h"
#include "server/requests/ItemRequests.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"

namespace game {

MEMBERS(UIEquipCollectionThing, sprIcon, sprRarity)
MEMBERS(UIEquipCollectionThingList)
MEMBERS(UIEquipCollectionShelf, labelName, listThing)
METHODS(UIEquipCollectionShelf, OnSelectThing)
MEMBERS(UIEquipCollectionShelfList)
MEMBERS(EquipCollectionView, switchByCollectionViewType, equipTabMode, runeTabMode, elStoneTabMode, petTabMode, listSet, listRow,
        barGatherRate, labelLocalGatherRate, labelTotalGatherRate, npcSpeech, switcherByAnyEquipDetail, infoTargetEquipment)
METHODS(EquipCollectionView, OnSelectCategory, LookCloser, FindIt)

namespace {

// ThingsInSet decides which of the two lists shows a page, ThingsInRow where a long tab is broken
// into another shelf.
constexpr size_t ThingsInSet = 4, ThingsInRow = 9;

// The binary search needs EquipCollection to be in ascending order. Without a team cache
// everything counts as missing.
bool IsCollected(int32_t itemType) {
    TeamCache* account = Session::Instance().TeamCache();
    return account && std::ranges::binary_search(account->EquipCollection(), itemType);
}

/// What differs from book to book.
struct Book {
    const char *title, *speech, *total, *stage;
    // A pointer to the getter of the book's categories; CategoryDatas calls it on the collection
    // data.
    const List<const EquipCollectionCategoryData*>& (EquipCollectionData::*categories)() const;
};
const Book& BookOf(const EquipCollectionViewParam* param) {
    using Data = EquipCollectionData;
    // The order is that of the mainViewType values and must match the tabs array in OpenBook.
    static const Book books[] = {
        {"code.uitopbar.41", "code.equipcollectionview.1", "code.equipcollectionviewcontextcommon.5", "EquipCollection",
         &Data::EquipCategories},
        {"code.uitopbar.42", "code.equipcollectionview.2", "code.equipcollectionviewcontextcommon.7", "RuneCollection",
         &Data::RuneCategories},
        {"code.uitopbar.63", "code.equipcollectionview.3", "code.equipcollectionviewcontextcommon.11", "RuneCollection",
         &Data::ElStoneCategories},
        {"code.uitopbar.64", "code.equipcollectionview.4", "code.equipcollectionviewcontextcommon.12", "RuneCollection",
         &Data::PetCategories},
    };
    // The mask keeps the index within the four books; no param means the first.
    return books[param ? size_t(param->mainViewType) & 3 : 0];
}

ScreenTitle Title(const ScreenState& state) { return BookOf(state.Param<EquipCollectionViewParam>()).title; }
const Screen<EquipCollectionView> screen({.title = Title, .hasPurses = false});

}  // namespace

// ---- shelves ----

void UIEquipCollectionThing::OnRefresh() {
    const ItemData* data = ItemRows().FindItemData(Source());
    if (!sprIcon || !data) return;
    sprIcon->SetSprite(RewardPictures::OfItem(Source(), data->minRarity));
    if (sprRarity) sprRarity->SetSprite(ItemDescTool::GetRarityIconSpriteName("", data->minRarity));
    const bool isOurs = IsCollected(Source());
    sprIcon->SetGray(!isOurs);
    sprIcon->SetColor(isOurs ? Color{1, 1, 1, 1} : Color{0.3f, 0.28f, 0.36f, 1});  // steel is grey, too: what is missing is a shadow
}

void UIEquipCollectionShelf::OnRefresh() {
    if (!Source()) return;
    if (labelName) {
        const List<int32_t>& counted = Source()->counted;
        // ShelvesOf fills counted only for the first shelf of an ordinary tab, which then reads
        // like "name  7/20". Sets and continued rows show the bare name, and an empty name hides
        // its plate.
        labelName->SetText(counted.empty()
                               ? Source()->name
                               : Format("{0}  {1}/{2}", Source()->name, std::ranges::count_if(counted, IsCollected), counted.size()));
        if (GameObject* plate = labelName->Object().Parent()) plate->SetActive(!Source()->name.empty());
    }
    if (listThing) listThing->SetSourceList(Source()->itemTypes).Renew();
}
void UIEquipCollectionShelf::OnSelectThing(UIEquipCollectionThing& thing) {
    if (auto* view = Object().GetInParent<EquipCollectionView>()) view->SelectThing(thing.Source());
}

// Makes one page's shelves. A SetArmor tab gives a shelf for each set bonus, any other tab gives
// rows of up to ThingsInRow.
EquipCollectionView::Shelves EquipCollectionView::ShelvesOf(const EquipCollectionCategoryData& category) {
    Shelves shelves = Empty;
    // The returned reference outlives further calls, since each source is on the heap and only its
    // pointer moves when shelves grows.
    const auto add = [&shelves](const String& name) -> List<int32_t>& {
        shelves.push_back(std::make_shared<UIEquipCollectionShelfSource>(UIEquipCollectionShelfSource{name, Empty}));
        return shelves.back()->itemTypes;
    };
    for (const auto& tab : category.tabs) {
        const auto view = EquipCollectionTabViewType(tab->tabViewType);
        if (view == EquipCollectionTabViewType::RunePack && tab == category.tabs[0]) continue;  // has all of the others together
        if (view == EquipCollectionTabViewType::SetArmor) {
            List<int32_t> sets = Empty;
            for (const int32_t type : tab->tabItemTypes) {
                const ItemData* data = ItemRows().FindItemData(type);
                // A thing with several set bonuses lands on the shelf of each.
                for (const int32_t set : data ? data->setBonusTypes : List<int32_t>(Empty)) {
                    auto known = std::ranges::find(sets, set);
                    if (known == sets.end()) {
                        add(ItemDescTool::BuildItemSetName(set));
                        sets.push_back(set);
                        known = sets.end() - 1;
                    }
                    // Sets and this tab's shelves grow together, so both are counted from the end;
                    // earlier tabs may have shelves in front. With 5 shelves, 3 sets and the
                    // second set found, the distance is 2 and the index 3.
                    shelves[shelves.size() - size_t(sets.end() - known)]->itemTypes.push_back(type);
                }
            }
            continue;
        }
        List<int32_t>* row = nullptr;
        for (const int32_t type : tab->tabItemTypes) {
            if (!ItemRows().FindItemData(type)) continue;
            // The first shelf waits for the first known type, so a tab without one leaves no
            // empty, named shelf.
            if (!row) {
                row = &add(Localizer::LT(tab->tabNameKey));
                shelves.back()->counted = tab->tabItemTypes;
            } else if (row->size() == ThingsInRow) {
                // Opened only when another thing has to go in: 20 things make rows of 9, 9 and 2,
                // while 18 make two rows and no empty third.
                row = &add(Empty);
            }
            row->push_back(type);
        }
    }
    return shelves;
}

// The percentage of different types collected. Duplicates are dropped first, as a type may stand
// in several lists. The division rounds down, so 2 of 3 gives 66, and 100 appears only when
// nothing is missing; an empty list gives 0.
int32_t EquipCollectionView::GatherRate(const List<int32_t>& itemTypes) {
    List<int32_t> types = itemTypes;
    std::ranges::sort(types);
    types.erase(std::unique(types.begin(), types.end()), types.end());
    return types.empty() ? 0 : int32_t(std::ranges::count_if(types, IsCollected) * 100 / int64_t(types.size()));
}

// ---- the screen ----

const List<const EquipCollectionCategoryData*>& EquipCollectionView::CategoryDatas() const {
    return (ItemRows().equipCollectionData.get()->*BookOf(Param()).categories)();
}

void EquipCollectionView::OnStartup() {
    const Book& book = BookOf(Param());
    ViewBackgroundManager::Instance().ChangeBackground(book.stage, nullptr);
    if (switchByCollectionViewType) switchByCollectionViewType->Switch(int32_t(Param()->mainViewType));
    Write(npcSpeech, Localizer::LT(book.speech));
    ShowChoice();
    AccountChanges::Instance().Told.Add(this, [this](uint32_t) {  // mail that is opened over the book brings things
        // Many changes don't touch the book. It is rebuilt only if the collection's size differs
        // from the one noted by the last OpenBook.
        if (Session::Instance().TeamCache()->EquipCollection().size() == collected) return;
        // Must precede OpenBook, which takes the wanted thing from Param; otherwise the player's
        // choice would be lost with the rebuilt page.
        KeepChoice();
        OpenBook();
    });
    TeamCache& cache = *Session::Instance().TeamCache();
    if (cache.IsEquipCollectionValid()) return OpenBook();
    // The answer may come after the screen has closed. The cache is filled in any case, but the
    // book opens only if the view still exists and is started.
    AskServer<GameRequest::GetEquipCollection>({}, [view = Ref(this)](const auto& answer) {
        Session::Instance().TeamCache()->InitEquipCollection(answer.items);
        if (view && view->IsStarted()) view->OpenBook();
    });
}
/// Whoever comes back finds the same thing chosen.
void EquipCollectionView::OnCleanup() {
    // The subscription captured a bare this, so it has to go before the view does.
    AccountChanges::Instance().Told.RemoveAllOf(this);
    KeepChoice();
    for (const auto& list : {listSet, listRow})
        if (list) list->Clear();
    ViewBackgroundManager::Leave();
}

void EquipCollectionView::KeepChoice() {
    // HeroBonus gives 0 unless the sought thing is still chosen, so the bonus isn't handed on to a
    // different one.
    Param()->startupItemHeroBonusType = HeroBonus();
    Param()->startupItemType = selected;
}

/// On the page where the player was, or to which he was sent.
void EquipCollectionView::OpenBook() {
    EquipCollectionViewParam& param = *Param();
    collected = Session::Instance().TeamCache()->EquipCollection().size();
    const auto& categories = CategoryDatas();
    if (categories.empty()) return;
    const Ref<UITabString> tabs[] = {equipTabMode, runeTabMode, elStoneTabMode, petTabMode};
    const Ref<UITabString>& tab = tabs[size_t(param.mainViewType) & 3];
    // The tab comes before the search below, which needs the shelves of the right page. An empty
    // startupMode means the first category.
    if (tab) tab->Init(param.startupMode.empty() ? categories[0]->categoryNameKey : param.startupMode);
    // Taken out of Param so that it works once; KeepChoice writes it anew. The copy in sought
    // tells HeroBonus which thing the bonus belongs to.
    const int32_t wanted = sought = std::exchange(param.startupItemType, 0);
    if (wanted == 0) return;
    // A page fills just one of the two lists, so both are searched. The return stops at the first
    // match, and a thing that belongs to two sets is selected on one shelf only.
    for (const auto& list : {listSet, listRow}) {
        const auto has = [wanted](UIEquipCollectionShelf& shelf) { return shelf.Source() && shelf.Source()->itemTypes.Contains(wanted); };
        if (!list) continue;
        list->Focus(has);
        for (UIEquipCollectionShelf* shelf : list->ContElems())
            if (shelf && has(*shelf) && shelf->Things())
                return shelf->Things()->Select([wanted](UIEquipCollectionThing& thing) { return thing.Source() == wanted; });
    }
}

void EquipCollectionView::OnSelectCategory(const String& key) {
    const auto& categories = CategoryDatas();
    const auto category = std::ranges::find(categories, key, [](const auto* one) { return one->categoryNameKey; });
    if (category == categories.end()) return;
    Param()->startupMode = key;
    // The shelves are about to be replaced, so the old choice and its details go first.
    selected = 0;
    ShowChoice();

    const Shelves shelves = ShelvesOf(**category);
    // One long shelf moves the whole page: sizes 4 and 3 go to listSet, 4 and 6 to listRow. The
    // other list gets an empty source, or it would keep the previous page.
    const bool areSmall = std::ranges::all_of(shelves, [](const auto& shelf) { return shelf->itemTypes.size() <= ThingsInSet; });
    if (listSet) listSet->SetSourceList(areSmall ? shelves : Shelves(Empty)).Renew();
    if (listRow) listRow->SetSourceList(areSmall ? Shelves(Empty) : shelves).Renew();

    const int32_t rate = GatherRate((*category)->CategoryItemTypes());
    // The bar takes a fraction, the labels whole percents: 66 becomes 0.66.
    if (barGatherRate) barGatherRate->Set(float(rate) / 100);
    if (labelLocalGatherRate) labelLocalGatherRate->SetText(Localizer::LTFormat((*category)->collectionRateKey.c_str(), rate));
    if (!labelTotalGatherRate) return;
    // Categories may overlap; GatherRate counts a repeated type once, so the total isn't the
    // average of the pages' rates.
    List<int32_t> all = Empty;
    for (const auto* one : categories) all.insert(all.end(), one->CategoryItemTypes().begin(), one->CategoryItemTypes().end());
    labelTotalGatherRate->SetText(Localizer::LTFormat(BookOf(Param()).total, GatherRate(all)));
}

// With a thing chosen, going back only closes its details and the callback hears false; with none
// chosen it hears true. The answer must be worked out before SelectThing(0) clears the choice.
void EquipCollectionView::CheckWhenBack(Func<void(bool)> callback) {
    const bool leaves = selected == 0;
    for (const auto& list : {listSet, listRow})
        for (UIEquipCollectionShelf* shelf : list ? list->ContElems() : List<UIEquipCollectionShelf*>(Empty))
            if (shelf && shelf->Things()) shelf->Things()->UnselectAll();
    SelectThing(0);
    callback(leaves);
}

void EquipCollectionView::SelectThing(int32_t itemType) {
    selected = itemType;
    ShowChoice();
}
void EquipCollectionView::ShowChoice() {
    Switch(switcherByAnyEquipDetail, selected != 0);
    const ItemData* data = selected != 0 ? ItemRows().FindItemData(selected) : nullptr;
    if (!data || !infoTargetEquipment) return;
    // A sample built from the kind at its lowest rarity, since a book shows kinds and not the
    // player's own pieces. FindIt later reads this same sample back from infoTargetEquipment.
    const auto item = std::make_shared<ItemSchema>();
    item->type = selected;
    item->rarity = data->minRarity;
    infoTargetEquipment->SetSource(item);
}

/// Of the one for which the player was sent here; others have theirs, or none.
int32_t EquipCollectionView::HeroBonus() const { return selected == sought ? Param()->startupItemHeroBonusType : 0; }
void EquipCollectionView::LookCloser() {
    if (selected != 0) UIItemPreviewPopup::ShowCollected(selected, HeroBonus());
}
void EquipCollectionView::FindIt() {
    if (selected != 0 && infoTargetEquipment)
        UIGameResourceLocationInfoPopup::Show(GameResourceDataUtil::MakeItemReward(infoTargetEquipment->Source()));
}

}  // namespace game
