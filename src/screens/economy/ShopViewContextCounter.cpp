/*
 * Runs the market's counters with one class and two tables, both matched against GetName(): one
 * gives a counter its shop type, stage, keeper, words and order, the other its filter tabs.
 * OnStartup hooks filter, order and element set-up into the product list, OnEnter dresses the
 * stage, and OnRefresh hands over the shop's goods, then counts them and sets the timers. A timer
 * that runs out asks for a new Refresh, and so does a purchase. The timers live in one
 * TimeEventSystem on the counter's object, which is cleared before it is filled again and when the
 * player leaves.
 */
#include "screens/economy/ShopViewContextCounter.h"

#include <algorithm>
#include <cstdlib>
#include <tuple>

#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/GotchaDataUtil.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/guild/GuildDeals.h"
#include "account/hero/CostumeManager.h"
#include "account/hero/ThingUse.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "core/ByItself.h"
#include "core/TimeUtil.h"
#include "data/GotchaRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/Keeper.h"
#include "data/RaceUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Sort.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/render/Renderer.h"
#include "engine/scenery/PlaceView.h"
#include "engine/text/TextLayout.h"
#include "screens/economy/GotchaPopups.h"
#include "screens/economy/ShopSequences.h"
#include "screens/economy/UISpecialShopPopup.h"
#include "screens/guild/HouseLease.h"
#include "screens/parts/menu/UIMoney.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/AskPlayer.h"
#include "ui/OptionalParts.h"
#include "ui/ViewLoader.h"

namespace game {

// The named counters below list no members of their own: what sets them apart comes from the row
// that Row() finds.
MEMBERS(ShopViewContextCounter, tabFilter, labelBuyableProductCount, labelSpeech, labelRate, switcherAdmobShop)
MAY_LACK(ShopViewContextCounter, labelRate, switcherAdmobShop)
METHODS(ShopViewContextCounter, OnSelectedProduct, OnChangeFilterTab, ShowChanceInfoPopup, OnPackageShopBtn, OnAdmobShopClicked)
MEMBERS(ShopViewContextHonor)
MEMBERS(ShopViewContextWanderer)
MEMBERS(ShopViewContextMileage)
MEMBERS(ShopViewContextRaid)
MEMBERS(ShopViewContextGlory)
MEMBERS(ShopViewContextHonorGotcha)
MEMBERS(ShopViewContextPetGotcha)
MEMBERS(ShopViewContextEvent)
MEMBERS(ShopViewContextCostume)
MEMBERS(ShopViewContextDev)
MEMBERS(ShopViewContextGuildPub)

/// What one counter has that the others haven't.
struct Counter {
    // Compared with GetName(). The same name also picks the filters, the remembered filter tab and
    // the greeting text, so a new name has to be carried into those as well.
    const char* name;  // the tab's
    ShopType type;
    // Counters may share a stage and differ in place: Honor and Event both stand in "ShopHonor",
    // one in the green room, the other at the stall. With a null place the stage is left as it
    // comes.
    const char *stage, *place;    // `place`: of those that share a stage
    int32_t keeper;               // a race
    // A text key with a gap that CountBuyable fills with 1 or 2. Null means that the counter shows
    // no count.
    const char* count = nullptr;  // the words for what is left to buy
    // A function rather than the sorter itself, so the table need not wait for a sorter to be
    // built. Null leaves the list without a custom order.
    const UIGameResourceListSorter::Sorter& (*sorter)() = nullptr;
    bool forgets = false;           // what was bought last is brought into view once, not always
    UnlockId use = UnlockId::None;  // what its goods are for: whoever can't do that yet is told so
};

namespace {

/// What is on sale now stands first, then what comes, then what is over: the nearest first.
const UIGameResourceListSorter::Sorter& SeasonSorter() {
    // Static, because a reference to it is handed out. The shop's row and the time are looked up
    // inside, so each sort works with present values.
    static const UIGameResourceListSorter::Sorter sorter = [](GameResources& products) {
        const ShopData* shop = RowOf::Shop(int32_t(ShopType::Event));
        if (!shop) return;
        // The time is taken once per sort. If it moved on between two comparisons, the order could
        // contradict itself.
        engine::Sort(products, [shop, now = Now()](const auto& a, const auto& b) {
            const auto season = [&](const GameResourceData& product) {
                const ShopRewardGroupData* group = shop->FindGroupDataByProductId(product.tag);
                const int64_t wait = group ? group->startTime - now : 0;
                // False sorts before true, so the fields read: on sale, still to come, nearest
                // start. At now = 1000, goods on sale since 900 give (false, true, 100), a start
                // at 1100 gives (true, false, 100), one at 1300 gives (true, false, 300), and
                // goods that began at 400 and are over give (true, true, 600); they stand in that
                // order. Nearness counts from the start, also for what is over.
                return std::tuple{!shop->IsValidTimeRange(product.tag, now), wait <= 0, std::abs(wait)};
            };
            return season(*a) < season(*b);
        });
    };
    return sorter;
}

using Sorter = UIGameResourceListSorter;

// The first row is also what Row() falls back on for a name that isn't listed, so moving it
// changes that fallback.
const Counter counters[] = {
    {"Honor", ShopType::Honor, "ShopHonor", "stage-green-room", Keeper::Ovato},
    {"Wanderer", ShopType::Wanderer, "ShopWanderer", nullptr, Keeper::Barro},
    {"Mileage", ShopType::Mileage, "ShopInn", nullptr, Keeper::Posset, "code.shopviewcontextmileage.{0}", Sorter::ShopMileageProductSorter,
     true},
    {"Raid", ShopType::Raid, "RaidOffice", "stage-watch", Keeper::Ledga},
    {"Glory", ShopType::Glory, "ShopGlory", nullptr, Keeper::Ovato, "code.shopviewcontextglory.{0}"},
    {"HonorGotcha", ShopType::HonorGotcha, "ShopHonor", "stage-green-room", Keeper::Ovato},
    {"PetGotcha", ShopType::PetGotcha, "ShopInn", nullptr, Keeper::Posset, "code.shopviewcontextpetgotcha.{0}", nullptr, false,
     UnlockId::Pet},
    {"Event", ShopType::Event, "ShopHonor", "stage-stall", Keeper::Skitta, "code.shopviewcontextevent.{0}", SeasonSorter},
    {"Costume", ShopType::Costume, "Inn", "stage-wardrobe", Keeper::Posset, "code.shopviewcontextcostume.{0}",
     Sorter::ShopCostumeProductSorter, true},
    {"Dev", ShopType::Dev, "ShopHonor", "stage-green-room", Keeper::Ovato},
    {"GuildPub", ShopType::GuildPub, "RaidOffice", "stage-pub", Keeper::Gavla, nullptr, Sorter::ShopGuildPubProductSorter, true},
};

// ---- filters ----

int32_t TypeOf(const GameResourceData& product) {
    // 0 stands for "not an item", and the filters pass it on to ItemTypeUtil like a type.
    return product.type == int32_t(GameResourceType::Item) && product.item ? product.item->type : 0;
}
ItemKindType KindOf(const GameResourceData& product) {
    // A type other than 0 proves that product.item is set, so this test must come before the item
    // is followed. Without cached data the kind is 0.
    const ItemData* item = TypeOf(product) ? product.item->CachedItemData() : nullptr;
    return ItemKindType(item ? item->kindType : 0);
}
bool IsAmong(ItemKindType kind, std::initializer_list<ItemKindType> kinds) { return std::ranges::find(kinds, kind) != kinds.end(); }
bool IsGotcha(const GameResourceData& product) {
    // Either the box itself or an item that is a ticket for one.
    return product.type == int32_t(GameResourceType::Gotcha) || ItemTypeUtil::IsGotchaTicket(TypeOf(product));
}
bool IsGear(const GameResourceData& product) { return ItemTypeUtil::IsEquipment(TypeOf(product)); }
bool IsCard(const GameResourceData& product) { return ItemTypeUtil::IsActorCard(TypeOf(product)); }

/// What a box gives, by the first thing in it.
ItemKindType KindInBox(const GameResourceData& product) {
    if (product.type != int32_t(GameResourceType::Gotcha)) return ItemKindType(0);
    const GotchaData* gotcha = RowOf::Gotcha(product.gotchaId);
    // Each level is tested before its first entry is taken. A box with nothing to look at answers
    // kind 0, which the "Equip" filter of HonorGotcha rules out by name; otherwise such a box
    // would pass there for being no rune.
    if (!gotcha || !gotcha->table || gotcha->table->groupPacks.empty() || gotcha->table->groupPacks[0]->groups.empty())
        return ItemKindType(0);
    const auto& units = gotcha->table->groupPacks[0]->groups[0]->units;
    const ItemData* item = !units.empty() && units[0]->item ? RowOf::Item(units[0]->item->itemType) : nullptr;
    return ItemKindType(item ? item->kindType : 0);
}

using Kind = ItemKindType;
// Counter and key together pick the row, since a key such as "Gotcha" or "CraftMatKind" occurs at
// more than one counter.
const struct Filter {
    const char *counter, *key;
    bool (*keeps)(const GameResourceData& product);
} filters[] = {
    {"Honor", "Point", [](const auto& p) { return GameResourceDataUtil::IsPointType(p.type); }},
    {"Honor", "Material", [](const auto& p) { return ItemTypeUtil::IsUpgradeMaterial(TypeOf(p)); }},
    {"Honor", "Gotcha", IsGotcha},
    {"Honor", "Growing",
     [](const auto& p) {
    // Cards and three sorts of material share this tab; one match is enough.
    const int32_t type = TypeOf(p);
    return IsCard(p) || ItemTypeUtil::IsEvolutionMaterial(type) || ItemTypeUtil::IsAwakenMaterial(type) ||
           ItemTypeUtil::IsAttrMaterial(type);
}},
    {"Wanderer", "Equipment", [](const auto& p) { return IsGear(p) && !ItemTypeUtil::IsRune(TypeOf(p)); }},
    {"Wanderer", "Rune", [](const auto& p) { return ItemTypeUtil::IsRune(TypeOf(p)); }},
    {"Wanderer", "EvolutionMatKind", [](const auto& p) { return IsCard(p) || IsAmong(KindOf(p), {Kind::EvolutionMat, Kind::Meal}); }},
    {"Wanderer", "CraftMatKind",
     [](const auto& p) {
    return IsAmong(KindOf(p), {Kind::CraftMat, Kind::EnchantStoneWeapon, Kind::EnchantStoneArmor, Kind::EnchantStoneAccessory,
                               Kind::EnchantStoneRune});
}},
    {"Raid", "Equip", IsGear},
    {"Raid", "RaidMatKind", [](const auto& p) { return KindOf(p) == Kind::RaidMat; }},
    {"Raid", "CraftMatKind", [](const auto& p) { return KindOf(p) == Kind::CraftMat; }},
    {"Raid", "ActorCard", IsCard},
    {"Raid", "Gotcha", IsGotcha},
    {"GuildPub", "Square", [](const auto& p) { return p.type == int32_t(GameResourceType::GuildSquare); }},
    {"GuildPub", "Mark", [](const auto& p) { return p.type == int32_t(GameResourceType::GuildMark); }},
    {"GuildPub", "Ornament", [](const auto& p) { return p.type == int32_t(GameResourceType::GuildOrnament); }},
    {"HonorGotcha", "RuneSub", [](const auto& p) { return KindInBox(p) == Kind::RuneSub; }},
    {"HonorGotcha", "RuneMain", [](const auto& p) { return KindInBox(p) == Kind::RuneMain; }},
    {"HonorGotcha", "Equip",
     [](const auto& p) { return KindInBox(p) != Kind(0) && KindInBox(p) != Kind::RuneMain && KindInBox(p) != Kind::RuneSub; }},
};

}  // namespace

// The reference points into a static table and so outlives the counter. OnEnter counts on that
// when its callback keeps `row` by reference.
const Counter& ShopViewContextCounter::Row() const {
    const auto* row = std::ranges::find_if(counters, [this](const Counter& one) { return GetName() == one.name; });
    return row == std::end(counters) ? counters[0] : *row;
}
int32_t ShopViewContextCounter::ShopType() const { return int32_t(Row().type); }

// ---- coming and going ----

void ShopViewContextCounter::OnStartup() {
    if (!listProduct) return;
    // The three hooks read the counter's state when they are called, not now. That is why a change
    // of tab need only set `filter` and renew the list.
    listProduct->postProcessor = [this](UIGameResourceListElem& elem) { SetUp(elem); };
    if (Row().sorter) listProduct->customSorter = Row().sorter();
    listProduct->customFilter = [this](const GameResources& products) {
        const auto* row =
            std::ranges::find_if(filters, [this](const Filter& one) { return filter == one.key && GetName() == one.counter; });
        // A key without a row, such as "All", lets the whole list through untouched.
        if (row == std::end(filters)) return products;
        GameResources kept = Empty;
        for (const auto& product : products)
            if (product && row->keeps(*product)) kept.push_back(product);
        return kept;
    };
}

void ShopViewContextCounter::OnEnter() {
    const Counter& row = Row();
    // The stage may be ready only after the player has gone on. The callback therefore holds a Ref
    // and gives up if the counter is gone or inactive, or no stage stands; otherwise a keeper
    // could turn up at another counter.
    ViewBackgroundManager::Instance().ChangeBackground(row.stage, [tab = Ref<ShopViewContextCounter>(this), &row] {
        ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
        if (!tab || !tab->Object().IsActive() || !stage.Current()) return;
        if (PlaceView* place = row.place ? stage.Current()->Object().Get<PlaceView>() : nullptr) place->Show(row.place);
        // Whoever stood here before has to go first, or two keepers would share the stage.
        stage.ClearActors();
        // Made up for the stage alone: of this actor just the race is filled in here.
        const auto keeper = std::make_shared<ActorSchema>();
        keeper->race = row.keeper;
        tab->_backgroundActor = stage.CreateActor(0, keeper, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default));
        if (tab->_backgroundActor) tab->_backgroundActor->AnimationSystem().ChangeState(AnimationStateType::Appear1);
    });
    if (row.type != game::ShopType::Wanderer) Greet();  // whether he is there, the servers tell with his goods
    // The rate is worked out as the crystal cost of a charge made for 1, so the label follows the
    // cost calculation and holds no number of its own.
    const GameResources oneTitbit = GotchaDataUtil::MakePetCoinCharge(1);
    Write(labelRate,
          Localizer::LTFormat("ui.gotcha.petrate", GameResourceDataUtil::GetTotalPointCost(oneTitbit, GameResourceType::Crystal)));
    // What is bought at the purses above may be what is paid with here.
    UIMoney::AddOnBuyPointSuccessCallback(this, [this] {
        // Lives as long as the Refresh below it. OnRefresh asks ByItself::Happens() and then
        // leaves the list where the player has scrolled it.
        const ByItself happens;
        Refresh();
    });
    // Drops the counts kept from earlier, so a visit to this counter starts without them.
    if (row.type == game::ShopType::Event) Session::Instance().TeamCache()->ClearAllCachedEventShopCostCount();
    RefreshAdmobShopButton();
    // OnChangeFilterTab leaves the chosen tab here under the counter's name. `filter` must be set
    // before Init, which is given it as the tab to start with.
    const String* remembered = Param()->startupFilters.Find(GetName());
    filter = remembered ? *remembered : String("All");
    if (tabFilter) tabFilter->Init(filter);
}

void ShopViewContextCounter::OnExit() {
    // The counterpart to OnEnter. The callback holds a bare `this`, so if it stayed registered, a
    // purchase made elsewhere would still refresh this counter.
    UIMoney::RemoveOnBuyPointSuccessCallback(this);
    TimeEventSystem::Attach(Object()).Clear();
    ViewBackgroundManager::Instance().ClearActors();
}

void ShopViewContextCounter::ForcePlayModelAction(const String& stateName) {
    if (!_backgroundActor || stateName.empty()) return;
    IAnimationSystem& animation = _backgroundActor->AnimationSystem();
    // An action starts from a stay state and from no other, so a touch doesn't cut into a movement
    // under way. In that case the call does nothing.
    if (AnimationStateUtility::IsStayState(animation.CurState())) animation.ChangeState(AnimationStateUtility::Parse(stateName));
}

// ---- the goods ----

/// How a costume stands with the company.
static const char* StateInWardrobe(const ShopData& data, const GameResourceData& product) {
    const TeamSchema& team = Team();
    // The order of the tests decides: what is owned beats a discount, and a discount beats the
    // season. A costume that is both discounted and in season therefore answers "InDiscountTime".
    if (CostumeManager::IsWearable(team, product.raceAndCostume, true)) return "Unlocked";
    if (data.IsValidDiscountTimeRange(product.tag, Now())) return "InDiscountTime";
    const ShopRewardGroupData* group = data.FindGroupDataByProductId(product.tag);
    // A season needs both ends. With 0 at either one the costume counts as sold without limit, the
    // same rule that SetTimes follows.
    if (group && group->startTime != 0 && group->endTime != 0)
        return data.IsValidTimeRange(product.tag, Now()) ? "InBuyableTime" : "OutOfDate";
    const RaceData* race = RowOf::Race(RaceTypeUtil::GetRaceType(product.raceAndCostume));
    const auto* costume = race ? race->FindCostumeData(RaceTypeUtil::GetCostumeType(product.raceAndCostume)) : nullptr;
    return costume && !costume->condDatas.empty() ? "Condition" : "Locked";  // who has earned it wears it already
}

// Runs for an element that may have shown other goods before, so the tags of the branch taken are
// switched off as well as on.
void ShopViewContextCounter::SetUp(UIGameResourceListElem& elem) {
    const ShopData* data = RowOf::Shop(ShopType());
    const Ptr<GameResourceData> product = elem.Source();
    if (!data || !product) return;
    const ShopRewardGroupData* group = data->FindGroupDataByProductId(product->tag);
    // A discount that holds but has no end ahead gets no countdown. SetTimes starts its timer on
    // the same condition; change both together, or the tag shows without a running time.
    const bool discountEnds = data->IsValidDiscountTimeRange(product->tag, Now()) && group->discountEndTime > Now();
    const auto param = std::make_shared<UIGameResourceInfoParam>();
    param->shopType = ShopType();
    param->shopProductId = product->tag;
    elem.SetParamOnly(param);
    if (product->type == int32_t(GameResourceType::Costume)) {
        // The answers are string literals, so the view stays valid, and as a string_view it
        // compares text and not addresses.
        const std::string_view state = StateInWardrobe(*data, *product);
        // One of the four is lit at most. "InBuyableTime" and "OutOfDate" light none of them and
        // show under "ForATime" instead.
        for (const char* tag : {"Unlocked", "InDiscountTime", "Condition", "Locked"}) elem.SetTagActive(tag, state == tag);
        elem.SetTagActive("Priced", state != "Unlocked");
        elem.SetTagActive("ForATime", state == "InBuyableTime" || state == "OutOfDate");
        elem.SetTagActive("DiscountEnds", discountEnds && state == "InDiscountTime");
        return;
    }
    elem.SetTagActive("DiscountEnds", discountEnds);
    const TeamSchema& team = Team();
    // What the house has it may keep, whatever its rank is now.
    const bool isInHouse = GuildDeals::Has(team.guild.get(), *product);
    const bool isUnlocked = isInHouse || data->IsUnlockedProduct(product->tag, team);
    elem.SetTagActive("Locked", !isUnlocked);
    const bool isForWhom = data->CanSelectEquipOps(product->tag);
    // What hangs on stock, house or time is given as a function, so it is worked out when asked
    // and follows a purchase. What was settled in this run, such as isForWhom, is kept by value.
    elem.SetTagActivator("ForWhom", [product, isForWhom] { return isForWhom && product->stock > 0; });
    // A thing in the house counts as taken once there is no room for another; with room for 1 more
    // it can still be bought. Team() is asked again inside, so the answer doesn't rest on the
    // reference fetched above.
    const auto isTaken = [product, isInHouse] { return isInHouse && GuildDeals::RoomFor(Team().guild.get(), *product) < 1; };
    const auto isHad = [product] { return ShopSchemaUtil::HasForShow(*product, Team()); };
    elem.SetTagActivator("InHouse", isTaken);
    elem.SetTagActivator("TimeIsUp", [product] { return HouseLease::IsOver(*product); });
    elem.SetTagActivator("Had", isHad);
    // The last explanation left for an empty shelf. With stock 0, an unlocked product that is
    // neither had nor taken shows "SoldOut"; if the player has it, "Had" shows alone.
    elem.SetTagActivator("SoldOut",
                         [product, isUnlocked, isTaken, isHad] { return isUnlocked && product->stock < 1 && !isTaken() && !isHad(); });
    // True before the season and after it alike, since it asks just whether now lies outside the
    // range.
    const auto isToCome = [product, isUnlocked, data] { return isUnlocked && !data->IsValidTimeRange(product->tag, Now()); };
    elem.SetTagActivator("InvalidTimeRange", isToCome);
    elem.SetTagActivator("OnSale", [product, isTaken, isHad] { return product->stock > 0 || isTaken() || isHad(); });
    const bool isCard =
        product->item && ItemTypeUtil::IsActorCard(product->item->type) && product->item->type != ItemTypeUtil::ActorCard_Wildcard;
    // Wildcards and things that are no cards get Refining without a look at the team, which keeps
    // both "Refined" and "NotYet" dark.
    const CardUse use = isCard ? UseOfCards(product->item->type, team) : CardUse::Refining;
    // Three outcomes: a missing hero lights "NotYet", Refining lights nothing, and whatever else
    // UseOfCards answers lights "Refined". Both tags also need stock.
    const bool isMissing = use == CardUse::HeroIsMissing, isRefined = use != CardUse::Refining && !isMissing;
    elem.SetTagActivator("Refined", [product, isRefined] { return product->stock > 0 && isRefined; });
    elem.SetTagActivator("NotYet", [product, isMissing] { return product->stock > 0 && isMissing; });
    // Captures by value, the small functions above included, because this one is called after
    // SetUp's locals are gone. Stock isn't asked, so a sold-out product keeps its price.
    elem.SetTagActivator("Priced", [=] { return isUnlocked && !isTaken() && !isHad() && !isToCome(); });
}

// Of the rows above just PetGotcha names a use, so the other counters answer false at the first
// test.
bool ShopViewContextCounter::IsForLater() const { return Row().use != UnlockId::None && !UnlockDescTool::IsUnlocked(int32_t(Row().use)); }
/// In one colour: those of a lock's notice are too pale for paper.
static String WhenUseful(UnlockId use) { return StripMarkup(UnlockDescTool::BuildLockNotice(use).View()); }
void ShopViewContextCounter::Greet() {
    // Goods there are, but the filter has kept none. The list has to be renewed before Greet is
    // called, or this speaks of the former tab.
    const bool hasNoneOfThose = listProduct && !listProduct->Sources().empty() && listProduct->FilteredSources().empty();
    // Goes before the word about an empty filter: that the goods are of no use yet matters more
    // than which of them show.
    if (IsForLater()) Write(labelSpeech, Localizer::LT("ui.market.petslater") + "\n" + WhenUseful(Row().use));
    else if (hasNoneOfThose) Write(labelSpeech, Localizer::LT("ui.market.noneofthose"));
    else Write(labelSpeech, Localizer::LT(Format("ui.market.says.{0}", GetName())));
}

void ShopViewContextCounter::OnRefresh() {
    const Ptr<ShopSchema> shop = ShopView::FindShopByShopType(ShopType());
    // Closing hours count for the Wanderer alone; the other counters show their goods without
    // asking whether the shop is open.
    const bool isAway = ShopType() == int32_t(game::ShopType::Wanderer) && !ShopSchemaUtil::IsShopOpened(shop.get(), Now());
    const bool hasGoods = shop && RowOf::Shop(ShopType()) && !isAway;
    if (tabFilter) tabFilter->Object().SetActive(!isAway);  // nobody sorts an empty shelf
    if (!hasGoods) OnClear();
    else if (listProduct) listProduct->SetSourceList(shop->products).Renew();
    if (isAway) Write(labelSpeech, Localizer::LT("ui.market.away"));
    else Greet();
    // CountBuyable and SetTimes follow the shop's row without a test of their own. This return is
    // what makes sure of it for them.
    if (!listProduct || !hasGoods) return;
    int32_t& wanted = Param()->costumeContextParam.startupSelectedRaceAndCostumeType;
    // The wish is used up as it is read: with 12 in the slot the list goes to costume 12 and the
    // slot turns to -1, so the next refresh doesn't jump there again. At other counters the slot
    // stays untouched for the Costume counter to find. Failing a wish, the list returns to the
    // product chosen last.
    if (const int32_t costume = ShopType() == int32_t(game::ShopType::Costume) ? std::exchange(wanted, -1) : -1; costume != -1)
        listProduct->SelectAndFocus([costume](UIGameResourceListElem& elem) { return elem.Source()->raceAndCostume == costume; });
    else if (_curSelectedProductSource && !ByItself::Happens())
        listProduct->Focus([this](UIGameResourceListElem& elem) { return elem.Source() == _curSelectedProductSource; });
    CountBuyable();
    SetTimes();
}
void ShopViewContextCounter::OnClear() {
    // The timers go with the goods, for they write into the elements of the list.
    TimeEventSystem::Attach(Object()).Clear();
    if (listProduct) listProduct->Clear();
}

void ShopViewContextCounter::CountBuyable() {
    if (!labelBuyableProductCount || !Row().count) return;
    const ShopData& data = *RowOf::Shop(ShopType());
    int32_t count = 0;
    // Counts the whole shelf and not the filtered part, so the number stays the same from tab to
    // tab.
    for (const auto& product : listProduct->Sources()) {
        const TeamSchema& team = Team();
        // Costumes are judged by the wardrobe, other goods by HasForShow; a raceAndCostume of 0
        // marks the latter.
        const bool isOwned = product->raceAndCostume != 0 ? CostumeManager::IsWearable(team, product->raceAndCostume, true)
                                                          : ShopSchemaUtil::HasForShow(*product, team);
        count += product->stock > 0 && !isOwned && data.IsValidTimeRange(product->tag, Now());
    }
    // Two steps: the first picks the wording, the second puts in the number. For the pets' counter
    // 3 goods give the key "code.shopviewcontextpetgotcha.2" with 3, and none give
    // "code.shopviewcontextpetgotcha.1" with 0.
    labelBuyableProductCount->SetText(Localizer::LTFormat(Format(Row().count, count > 0 ? 2 : 1), count));
    if (labelRate) labelRate->Object().SetActive(count > 0);  // nobody lacks money for what is sold out
}

/// How long a discount holds, and how long a thing is sold. Set anew after each renewal: elements are used again for other goods.
void ShopViewContextCounter::SetTimes() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    // This also removes "FestivalEnd", which is why CountDownToNextFestival has to follow at the
    // end.
    times.Clear();
    const ShopData& data = *RowOf::Shop(ShopType());
    const int64_t now = Now();
    // Stops the timer that called it, since the refreshed goods get new ones.
    const auto renew = [this](int64_t) {
        Refresh();
        return TimeEventOnTimeResult::StopRunning;
    };
    // Looks for the nearest start ahead, of a season or a discount. At now = 1000 the starts 900,
    // 1200 and 1500 give 1200 and so a timeout of 200. A start of 0 is past and drops out, and
    // with nothing ahead no timer is set.
    int64_t next = TimeUtil::Never;
    for (const auto& group : data.groups)
        for (const int64_t start : {group->startTime, group->discountStartTime})
            if (start > now) next = std::min(next, start);
    if (next != TimeUtil::Never) times.SetTimeout("NextFestival", TimeEventPriority::Medium, next - now).SetOnTime(renew);
    for (UIGameResourceListElem* elem : listProduct->ContElems()) {
        const ShopRewardGroupData* group = elem && elem->Source() ? data.FindGroupDataByProductId(elem->Source()->tag) : nullptr;
        if (!group) continue;
        // The tag goes into the timer's name, so products side by side don't share one: product 7
        // runs under "RemainedDiscountTime_7".
        const int32_t id = elem->Source()->tag;
        if (data.IsValidDiscountTimeRange(id, now) && group->discountEndTime > now)
            times.SetTimeout(Format("RemainedDiscountTime_{0}", id), TimeEventPriority::High, group->discountEndTime - now)
                .SetOnUpdate([elem = Ref<UIGameResourceListElem>(elem)](int64_t left) {
                if (elem) elem->SetRemainedDiscountTimeString(left);
            }).SetOnTime(renew);
        // One missing end is enough to count as unlimited, and then no timer is needed for the
        // sale.
        if (group->startTime == 0 || group->endTime == 0) {
            elem->SetBuyableUnlimitedString();
        } else if (!data.IsValidTimeRange(id, now)) {
            // Out of season the whole range is shown, whether it lies ahead or behind.
            elem->SetBuyableRangeString(group->startTime, group->endTime);
        } else {
            // Runs to the end of the sale: an end at 1600 seen at 1000 gives 600. The renewal then
            // moves the product out of season. The element is held by a Ref and tested, as it may
            // be gone before the time is up.
            times.SetTimeout(Format("RemainedBuyableTime_{0}", id), TimeEventPriority::Medium, group->endTime - now)
                .SetOnUpdate([elem = Ref<UIGameResourceListElem>(elem)](int64_t left) {
                if (elem) elem->SetRemainedBuyableTimeString(left);
            }).SetOnTime(renew);
        }
    }
    CountDownToNextFestival();
}

/// Which festival's money the player has to spend first, and for how long it is still taken.
void ShopViewContextCounter::CountDownToNextFestival() {
    // Without the label there is no search; the null shelf then leads to -1 and to a Write that
    // does nothing.
    const ShopRewardGroupData* shelf = labelEndTime ? ShopSchemaUtil::FindUrgentEventShelf(Team(), Now()) : nullptr;
    const int32_t money = shelf ? ShopSchemaUtil::GetMoneyOf(*shelf) : -1;
    // Empties the label, so the countdown of a festival that is over doesn't stay on it.
    if (money == -1) return Write(labelEndTime, Empty);
    // The end time is read from the shelf now and the callback keeps just the number of the money,
    // so it doesn't depend on the shelf later. Money 5 would take its words from "EventShopEnd_5".
    TimeEventSystem::Attach(Object())
        .SetTimeout("FestivalEnd", TimeEventPriority::Medium, shelf->endTime - Now())
        .SetOnUpdate([this, money](int64_t left) {
        Write(labelEndTime, Localizer::LTFormat(Format("EventShopEnd_{0}", money), TimeFormatter::GetRemainTimeString(left)));
    });
}

// ---- what the player does ----

void ShopViewContextCounter::OnSelectedProduct(UIGameResourceListElem& elem) {
    // Noted before anything is asked or bought, so that a later OnRefresh can bring the list back
    // to it.
    const Ptr<GameResourceData> product = _curSelectedProductSource = elem.Source();
    if (!IsForLater()) return Buy(product);
    // The question is answered later, when the element may show something else; hence the product
    // is kept and not the element.
    AskPlayer(*this, Localizer::LTFormat("ui.market.buyforlater", WhenUseful(Row().use)), [this, product] { Buy(product); });
}
void ShopViewContextCounter::Buy(const Ptr<GameResourceData>& product) {
    BuyShopProductSequence::Run(ShopView::FindShopByShopType(ShopType()), product,
                                {this,
                                 [this](bool isBought) {
        if (isBought) {
            const ByItself happens;  // whoever buys on goes on where he was
            // From the inside out: the list, then this counter with its count and timers, then the
            // view, which may ask the server for newer goods.
            listProduct->Refresh();
            Refresh();
            if (View()) View()->Refresh();
            UISoundTable::PlaySound(UISoundType::Gold);
        }
        // Stands outside the test for a purchase, so at counters that forget, the choice is
        // dropped after a purchase that came to nothing too.
        if (Row().forgets) _curSelectedProductSource = nullptr;
    }},
                                // Whoever looks at a costume elsewhere finds it again on his way back.
                                [param = Param(), costume = product->raceAndCostume] {
        // Left in the shared parameters, where OnRefresh of the Costume counter picks it up. 0 is
        // no costume and mustn't overwrite a wish already there.
        if (costume != 0) param->costumeContextParam.startupSelectedRaceAndCostumeType = costume;
    });
}

void ShopViewContextCounter::OnChangeFilterTab(const String& tab) {
    // Sets the present filter and the remembered one together, so OnEnter opens the same tab next
    // time.
    filter = Param()->startupFilters[GetName()] = tab;
    if (!listProduct || listProduct->Sources().empty()) return;
    // The order counts: renewing hands the elements other goods, SetTimes then ties its timers to
    // those, and Greet looks at what the filter has left. The count of buyable goods needs no
    // update, as it takes no notice of the filter.
    listProduct->Renew();
    SetTimes();
    Greet();
}

void ShopViewContextCounter::ShowChanceInfoPopup() {
    constexpr int32_t OvatosBox = 60001;
    UIGotchaChanceInfoPopup::Show(OvatosBox, nullptr);
}
/// Some of the money that is paid with here comes for an advert.
void ShopViewContextCounter::RefreshAdmobShopButton() { Switch(switcherAdmobShop, UIAdmobShopPopup::HasOffers(GameResourceType::PetCoin)); }
void ShopViewContextCounter::OnAdmobShopClicked() {
    // The popup may outlast the counter, so the answer goes through a Ref that is tested. The
    // button is looked at again because the offers may have been used up meanwhile.
    UIAdmobShopPopup::Show([tab = Ref<ShopViewContextCounter>(this)](UIPopupResult) {
        if (tab) tab->RefreshAdmobShopButton();
    });
}
void ShopViewContextCounter::OnPackageShopBtn() { ViewLoader::Instance().Push(ViewType::PackageShopView); }

}  // namespace game
