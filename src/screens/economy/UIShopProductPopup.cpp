/*
 * Shows one product of a shop, lets the player choose how many and for whom, and closes with Yes
 * once all checks have passed. _orgProduct is a copy that keeps the shop's amounts, and stock and
 * prices are read from it; _product is what is displayed and takes the total, the bonus and the
 * chosen hero or card. A new amount runs CountTogether and then ShowProduct, which redraws and
 * restarts the countdowns. On Yes, CheckWhenClose asks WhyNot, then CheckResources, then Confirm.
 * UIShopResetPopup applies a shorter check to the paid renewal of the goods.
 */
#include "screens/economy/UIShopProductPopup.h"

#include <algorithm>
#include <cmath>

#include "account/economy/AccountChanges.h"
#include "account/economy/CashShopProductSchemaUtil.h"
#include "account/economy/ShopDescTool.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/guild/GuildDeals.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/ThingUse.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/item/OptionPotentials.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "core/Numbers.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/PlanRecords.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/SoundTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/record/Copy.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "screens/economy/GotchaSequences.h"
#include "screens/guild/HouseLease.h"
#include "screens/guild/UIGuildSquareInfo.h"
#include "screens/item/ItemHeroBonusPopups.h"
#include "screens/item/ItemSelectionPopups.h"
#include "screens/item/UIItemPreviewPopup.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/LessAndMore.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIShopProductPopup, gameResourceInfo, labelRemainedStock, labelSelectedRuneActorName, labelTotal, labelOwned, labelUse, labelNext,
        labelWhen, sliderAmount, switcherCanSelectEquipOps, switcherCanBuyMore, switcherBonusOpsSelected, switcherCanSelectActorCard,
        switcherHasOptions, switcherIsLent, switcherCanBuy)
MAY_LACK(UIShopProductPopup, labelUse, sliderAmount, switcherCanBuyMore)
METHODS(UIShopProductPopup, SetBuyAmount, IncreaseProgressValue, DecreaseProgressValue, OnSelectHeroBonusBtn, OnSelectActorCardBtn,
        ShowOptions, ExtendExpireTime)
MEMBERS(UIShopResetPopup, infoPrice, labelRemainedResetCnt, switcherRamainedResetCount)

namespace {

bool IsYard(const GameResourceData& product) { return product.type == int32_t(GameResourceType::GuildSquare); }
/// One is enough for ever: there is no other use for it.
bool IsHadOnce(const GameResourceData& product) {
    return IsYard(product) || product.type == int32_t(GameResourceType::GuildMark) || ShopSchemaUtil::IsForShow(product);
}
// Points and other goods without an item are no equipment, so callers needn't test the item first.
bool IsEquipment(const GameResourceData& product) { return product.item && ItemTypeUtil::IsEquipment(product.item->type); }

/// Each kind of goods has a template of its own.
const char* TemplateOf(int32_t shopType, const GameResourceData& product) {
    switch (GameResourceType(product.type)) {
        case GameResourceType::Gotcha:
            // A draw looks different in some shops, so here the shop decides as well as the goods.
            return shopType == int32_t(ShopType::Glory)       ? "Ui/Popup/Shop/ShopGloryGotchaProductPopup"
                   : shopType == int32_t(ShopType::PetGotcha) ? "Ui/Popup/Shop/ShopPetGotchaProductPopup"
                                                              : "Ui/Popup/Shop/ShopGotchaProductPopup";
        case GameResourceType::Item:
            // Must come before the cards and the fall-through, or gear would get the template for
            // materials.
            if (IsEquipment(product))
                return ShopTypeUtil::HasRandomEquipmentReward(shopType) ? "Ui/Popup/Shop/ShopRandomEquipProductPopup"
                                                                        : "Ui/Popup/Shop/ShopFixedEquipProductPopup";
            if (product.item && ItemTypeUtil::IsActorCard(product.item->type)) return "Ui/Popup/Shop/ShopActorCardProductPopup";
            // Items that are neither gear nor cards share the template of the remaining goods.
            [[fallthrough]];
        default:
            return "Ui/Popup/Shop/ShopMaterialProductPopup";
    }
}

/// They can be bought on the spot.
bool IsForTitbits(const GameResources& lacking) { return lacking.size() == 1 && lacking[0]->type == int32_t(GameResourceType::PetCoin); }

/// So many copies. What doesn't stack stays single.
GameResources Copies(const Ptr<GameResourceData>& product, int32_t count) {
    // Three purchases of a stack of 10 give one entry of 30, while three swords give three entries
    // of their own.
    if (!IsEquipment(*product)) return GameResourceDataUtil::GetMultipliedResources({product}, count);
    GameResources all = Empty;
    for (int32_t i = 0; i < std::min(count, 1000); ++i) all.push_back(Clone(product));  // no bag holds more
    return all;
}

}  // namespace

UIShopProductPopup* UIShopProductPopup::Show(int32_t shopType, const Ptr<GameResourceData>& product, int32_t race, Callback callback,
                                             Func<void()> onViewChange) {
    // The callback has to be handed over before the popup exists, so it gets an empty holder that
    // is filled after opening. If the popup is gone when the result comes, it reports one piece
    // and no hero.
    const auto opened = std::make_shared<Ref<UIShopProductPopup>>();
    auto* popup = UIPopupBase::Show<UIShopProductPopup>(TemplateOf(shopType, *product), [opened, callback](UIPopupResult result) {
        UIShopProductPopup* self = opened->Get();
        callback(result, self ? self->_curCount : 1, self ? self->_selectedRaceType : 0);
    });
    if (!popup) return nullptr;
    *opened = popup;
    popup->Init(shopType, product, race, std::move(onViewChange));
    AccountChanges::Instance().Told.Add(popup, [popup](uint32_t) {  // midnight ends what an event adds
        // This order matters: ShowProduct draws the totals that CountTogether writes into
        // _product.
        popup->CountTogether();
        popup->ShowProduct();
    });
    return popup;
}

void UIShopProductPopup::Init(int32_t shopType, const Ptr<GameResourceData>& product, int32_t race, Func<void()> onViewChange) {
    _shopType = shopType;
    // Copied before anything below can write to the product. _product itself shares the caller's
    // object, so a card type or a hero chosen here is seen there as well.
    _orgProduct = Clone(product);
    _product = product;
    _selectedRaceType = race;
    // A hero given from outside needs no further confirmation. ChooseHero takes this back as soon
    // as the player picks one himself.
    _ignoreConfirmPopup = race != 0;
    _onViewChange = std::move(onViewChange);
    _curCount = 1;
    const bool canSelect = Data().CanSelectEquipOps(product->tag);
    Switch(switcherCanSelectEquipOps, canSelect);
    Switch(switcherBonusOpsSelected, canSelect && race != 0);
    if (race != 0) Write(labelSelectedRuneActorName, ActorDescTool::GetActorName(race));
    const bool isWildcard = product->item && product->item->type == ItemTypeUtil::ActorCard_Wildcard;
    Switch(switcherCanSelectActorCard, isWildcard);
    // With a supported hero given, the wildcard becomes his card at once. Otherwise it stays wild,
    // and WhyNot refuses until the player has chosen.
    if (isWildcard && CashShopProductSchemaUtil::DoesSupportActorRaceTypeForActorCardWildCard(race))
        product->item->type = ItemTypeUtil::ToActorCardType(race);
    Switch(switcherHasOptions, IsEquipment(*product) || IsYard(*product));
    Switch(switcherIsLent, HouseLease::IsLent(*product));
    Write(labelRemainedStock, StockText());
    CountTogether();
    ShowProduct();
    // The count is 1 already, so this sets the slider and its ends and returns before a second
    // redraw and the sound.
    if (sliderAmount) SetCount(1);
}

// Dereferenced without a test: the popup may only be opened for a shop type that has a row.
const ShopData& UIShopProductPopup::Data() const { return *RowOf::Shop(_shopType); }

String UIShopProductPopup::StockText() const {
    if (IsHadOnce(*_orgProduct)) return Localizer::LT("ui.market.once");
    const RewardGenData* gen = Data().GetRewardGenDataByProductId(_orgProduct->tag);
    // Without a stock in the shop's data there is nothing to compare with, so only the remaining
    // number is told.
    if (!gen || gen->stock == 0) return Localizer::LTFormat("code.uishopproductpopup.1", _orgProduct->stock);
    // With 3 of 5 left this reads "3/5"; above the threshold, words replace the numbers.
    const String left = _orgProduct->stock > ShopSchemaUtil::InfinityStockThreshold ? Localizer::LT("code.uishopproductpopup.6")
                                                                                    : Format("{0}/{1}", _orgProduct->stock, gen->stock);
    const PlanSchema* plan = Data().resetData ? Data().resetData->refreshPlan.get() : nullptr;
    const bool isDaily = plan && plan->repeatType == int32_t(PlanRepeatType::Daily);
    return Localizer::LTFormat(isDaily ? "code.uishopproductpopup.7" : "code.uishopproductpopup.8", left,
                               ShopDescTool::BuildPeriod(_shopType));
}

// ---- how many ----

int32_t UIShopProductPopup::CalcMaxBuyableCount() const {
    const Ptr<ShopSchema> shop = Team().FindShopByShopType(_shopType);
    // A limit of -1 means that the shop sets none for the total, and then the stock stands in.
    // With a limit of 10 and 7 already bought, 3 remain.
    const int32_t most = Data().maxTotalBuyCnt == -1 || !shop ? _orgProduct->stock : Data().maxTotalBuyCnt - shop->CalcTotalBuyCnt(Now());
    // The tightest bound wins: stock 5, 3 left in the shop and room for 4 give 3. The result can
    // be 0, so callers must not divide by it untested.
    return std::min({_orgProduct->stock, most, GuildDeals::RoomFor(Team().guild.get(), *_orgProduct)});
}

/// Halves go to the even number.
void UIShopProductPopup::SetBuyAmount() {
    // The slider gives a share of what can be bought. Half of 5 is 2.5 and becomes 2, half of 7 is
    // 3.5 and becomes 4; a 0 is raised to 1 by SetCount.
    if (sliderAmount) SetCount(int32_t(std::nearbyint(double(CalcMaxBuyableCount()) * double(sliderAmount->Value()))));
}

void UIShopProductPopup::SetCount(int32_t count) {
    // The count never falls below 1, even when nothing can be bought. The inner max is needed
    // because std::clamp is undefined when the upper bound lies below the lower one.
    const int32_t most = CalcMaxBuyableCount(), before = std::exchange(_curCount, std::clamp(count, 1, std::max(most, 1)));
    // Without anything to choose from the slider stands still: otherwise it would go on telling of its own change.
    if (sliderAmount && most > 0) sliderAmount->Set(float(_curCount) / float(most));
    ShowEnds(Object(), _curCount > 1, _curCount < most);
    Switch(switcherCanBuyMore, most > 1);
    const bool isEndless = _orgProduct->stock > ShopSchemaUtil::InfinityStockThreshold;
    // As most is the smallest of three bounds, being equal to the room means that the guild's
    // house is what limits the purchase, and the text says so.
    const bool fillsHouse = most == GuildDeals::RoomFor(Team().guild.get(), *_orgProduct);
    Write(labelRemainedStock,
          most < 2 || isEndless ? StockText()
          : fillsHouse          ? Localizer::LTFormat("ui.guild.roomfor", _curCount, most)
                                : Localizer::LTFormat("code.uishopproductpopup.13", _curCount, most, ShopDescTool::BuildPeriod(_shopType)));
    // Moving the slider makes it report its change, and that report arrives with the same count
    // and ends here. It also spares the redraw and the sound while a finger moves within one step.
    if (before == _curCount) return;
    CountTogether();
    ShowProduct();
    UISoundTable::PlaySound(UISoundType::Drag);
}

/// What is shown is what comes, also while an event covers some of the pieces.
void UIShopProductPopup::CountTogether() {
    // Always counted from the untouched original. With 100 coins a piece, three give 300 and going
    // back to two gives 200; counting from _product would multiply what was multiplied before.
    const GameResources all = Copies(_orgProduct, _curCount);
    if (all.empty()) return;
    if (GameResourceDataUtil::IsPointType(_product->type)) {
        const Ptr<ShopSchema> shop = Team().FindShopByShopType(_shopType);
        const auto& events = Session::Instance().TeamCache()->ShopEvents();
        const int32_t bonus = shop ? ShopSchemaUtil::GetEventBonus(*shop, _orgProduct->tag, events, _curCount, Now()) : 0;
        // Added in 64 bits, so that a large amount plus its bonus can't wrap before Saturated fits
        // it to the field.
        _product->point = Saturated(int64_t(all[0]->point) + bonus);
    }
    // For gear the first copy is a single piece, so its count doesn't grow with the amount.
    if (_product->item && all[0]->item) _product->item->count = all[0]->item->count;
}

int32_t UIShopProductPopup::PotentialTable() const {
    const RewardGenData* gen = Data().GetRewardGenDataByProductId(_orgProduct->tag);
    // -1 stands for no table; PotentialRange passes it on as a range of -1 to -1.
    return gen && gen->item ? gen->item->potentialTableType : -1;
}
Tuple2 UIShopProductPopup::PotentialRange() const {
    if (!IsEquipment(*_orgProduct) || PotentialTable() == -1) return {-1, -1};
    return PotentialsOfOptions(*_orgProduct->item, PotentialTable());
}
void UIShopProductPopup::ShowOptions() {
    // A yard has no item to preview, so it leaves here for a popup of its own.
    if (IsYard(*_product)) return UIGuildSquarePreviewPopup::Show(_product->guildSquare);
    const Tuple2 range = PotentialRange();
    if (_product->item) UIItemPreviewPopup::ShowCraft(_product->item, range.x, range.y);
}

void UIShopProductPopup::ExtendExpireTime() { HouseLease::Ask(*_orgProduct, {}); }

String UIShopProductPopup::NextPriceText() const {
    // At the limit there is no next piece whose price could be told.
    if (_curCount >= CalcMaxBuyableCount()) return Empty;
    const auto priceAt = [this](int32_t stock) {
        // The price of a single piece depends on how many are still in stock, so stepping the
        // stock down gives the price of each further one.
        const GameResources price = ShopSchemaUtil::GetPrices(Data(), _orgProduct->tag, stock, 1, Now());
        return price.empty() ? 0 : price[0]->item ? price[0]->item->count : price[0]->point;
    };
    // With 5 in stock and 2 chosen, left is 3: the third piece costs priceAt(3), the second
    // priceAt(4). The label speaks up only if the next one is dearer.
    const int32_t left = _orgProduct->stock - _curCount, next = priceAt(left);
    return next > priceAt(left + 1) ? Localizer::LTFormat("ui.market.next", next) : String(Empty);
}

/// What stacks is wanted or not by how much of it there is.
static String HowMuch(const GameResourceData& product) {
    const bool stacks = product.item && !ItemTypeUtil::IsEquipment(product.item->type);
    // Gear counts as 0 owned, so it never gets the words about what the player has.
    const int32_t total = product.item ? product.item->count : product.point, owned = stacks ? ViewCommonUtil::CountOwned(product) : 0;
    // A total of 30 with 12 owned names both numbers; a single piece with 12 owned names just the
    // 12.
    if (owned > 0)
        return total > 1 ? Localizer::LTFormat("ui.market.totalandowned", total, owned) : Localizer::LTFormat("ui.where.owned", owned);
    // A single piece of which none is owned leaves the line to the words about a lease.
    return total > 1 ? Localizer::LTFormat("ui.market.total", total) : HouseLease::Words(product);
}

void UIShopProductPopup::ShowProduct() {
    Write(labelTotal, HowMuch(*_product));
    Write(labelUse, _product->item ? GearUse::WordsForBuyer(*_product->item) : String(Empty));
    const GameResources price = ShopSchemaUtil::GetPrices(Data(), _orgProduct->tag, _orgProduct->stock, 1, Now());
    if (!price.empty()) Write(labelOwned, ViewCommonUtil::OwnedText(*price[0]));
    Write(labelNext, NextPriceText());
    // The same question decides on closing, so the button and the refusal can't disagree about the
    // rules.
    Switch(switcherCanBuy, WhyNot().empty());
    // CountDownDiscount writes to this field without testing it, so it must not be reached when
    // the field is missing.
    if (!gameResourceInfo) return;
    const auto param = std::make_shared<UIGameResourceInfoParam>();
    param->shopType = _shopType;
    param->shopProductId = _orgProduct->tag;
    param->buyCnt = _curCount;
    param->minEquipmentPoten = PotentialRange().x;
    param->maxEquipmentPoten = PotentialRange().y;
    const Ptr<ShopSchema> shop = Team().FindShopByShopType(_shopType);
    gameResourceInfo->SetTagActive(
        "EventBonus", ShopSchemaUtil::HasEvent(_shopType, shop.get(), Session::Instance().TeamCache()->ShopEvents(), 1, Now()).hasEvent);
    gameResourceInfo->SetSourceOnly(_product, param).Refresh();
    // This method runs again after every change, and both countdowns below hang on the same
    // object. Cleared once here, they can then be added side by side.
    TimeEventSystem::Attach(Object()).Clear();
    CountDownSale();
    CountDownDiscount();
}

// Empty means that no lock can be named. The first cause wins: a closed shop comes before a
// condition that isn't met.
String UIShopProductPopup::LockText() const {
    const Ptr<ShopSchema> shop = Team().FindShopByShopType(_shopType);
    if (shop && !ShopSchemaUtil::IsShopOpened(shop.get(), Now())) return Localizer::LT("code.uibuyshopproductcmd.3");  // he has left
    const int32_t id = _orgProduct->tag;
    // What the guild already has shows no condition, though WhyNot still turns it down if it isn't
    // unlocked.
    if (Data().IsUnlockedProduct(id, Team()) || GuildDeals::Has(Team().guild.get(), *_orgProduct)) return Empty;
    const ShopRewardGroupData* group = Data().FindGroupDataByProductId(id);
    // A locked product whose group states no condition also gives an empty text, which is why
    // WhyNot asks for the unlocking itself again.
    return group && group->unlockCond ? ShopDescTool::BuildUnlockCondDesc(*group->unlockCond) : String(Empty);
}

/// What it waits for, or how long one may still think about it.
void UIShopProductPopup::CountDownSale() {
    const ShopRewardGroupData* group = Data().FindGroupDataByProductId(_orgProduct->tag);
    // Both ends must be set; with one of them missing, the closing time of the shop counts
    // instead.
    const bool isForATime = group && group->startTime != 0 && group->endTime != 0;
    String text = LockText();
    // A lock hides the dates. Without one, the whole range is shown before the sale begins and
    // after it is over.
    if (text.empty() && isForATime && !Data().IsValidTimeRange(_orgProduct->tag, Now()))
        text = TimeFormatter::GetRangeDateString(group->startTime, group->endTime);
    Write(labelWhen, text);
    const int64_t end = isForATime ? group->endTime : ShopSchemaUtil::GetClosingTime(Team().FindShopByShopType(_shopType).get());
    // A text that is already there must not be overwritten by a countdown, and a time that has
    // passed needs none.
    if (!text.empty() || end <= Now()) return;
    const char* words = isForATime ? "code.uishoprewardgroupinfo.4" : "code.shopdesctool.2";
    const auto tell = [this, words](int64_t left) {
        Write(labelWhen, Localizer::LTFormat(words, TimeFormatter::GetRemainTimeString(left)));
    };
    tell(end - Now());  // above a battle's report no clock does
    TimeEventSystem::Attach(Object())
        .SetTimeout("Sale", TimeEventPriority::Medium, end - Now())
        .SetOnUpdate(tell)
        .SetOnTime([this](int64_t) {
        // Drawn anew at the end, so the label, the button and the timers all follow the sale that
        // has just run out.
        ShowProduct();
        return TimeEventOnTimeResult::StopRunning;
    });
}

/// When it is over, the button says the usual price.
void UIShopProductPopup::CountDownDiscount() {
    // Not cleared here, since CountDownSale may just have put its own timeout on the same object.
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    const ShopRewardGroupData* group = Data().FindGroupDataByProductId(_orgProduct->tag);
    if (!Data().IsValidDiscountTimeRange(_orgProduct->tag, Now()) || group->discountEndTime <= Now()) return;
    const auto tell = [this](int64_t left) { gameResourceInfo->SetRemainedDiscountTimeString(left); };
    // Told once by hand, so the time is there before the first tick.
    tell(group->discountEndTime - Now());
    times.SetTimeout("RemainedDiscountTime", TimeEventPriority::High, group->discountEndTime - Now())
        .SetOnUpdate(tell)
        .SetOnTime([this](int64_t) {
        ShowProduct();
        return TimeEventOnTimeResult::StopRunning;
    });
}

// ---- for whom ----

void UIShopProductPopup::OnSelectHeroBonusBtn() {
    // The selection popup may answer after this one is gone, hence the Ref. A race of 0 means that
    // nobody was chosen.
    const auto choose = [self = Ref(this)](int32_t heroBonusType, int32_t race) {
        if (self && race != 0) self->ChooseHero(heroBonusType, race);
    };
    if (!IsEquipment(*_product))  // a draw, which is no thing yet: also for whoever is still to come
        return UIItemActorCardSelectionPopup::Show(nullptr, [choose](int32_t race) { choose(0, race); }, Localizer::LT("ui.market.forwhom"),
                                                   _selectedRaceType, "Collection");
    const ItemSchema& gear = *_product->item;
    // Gear with several kinds of bonus asks for bonus and hero together. A missing table, -1, goes
    // in as 0.
    if (const ItemData* data = gear.CachedItemData(); data && !data->heroBonusTypes.empty())
        return UIItemHeroBonusOptionSelectionPopup::Show(_product->item, std::max(PotentialTable(), 0), gear.heroBonus,
                                                         gear.heroes.ValueAt(0), choose);
    // Here the type of the gear determines which heroes fit, so only the hero is asked for and the
    // bonus is passed as 0.
    UIItemActorCardSelectionPopup::Show(ItemSchemaUtil::FindBonusHeroes(gear.type), [choose](int32_t race) { choose(0, race); },
                                        UIItemActorCardSelectionPopup::TitleFor(gear.type), gear.heroes.ValueAt(0));
}
void UIShopProductPopup::ChooseHero(int32_t heroBonusType, int32_t race) {
    _selectedRaceType = race;
    // A choice made here can't be undone after buying, so Confirm has to ask again even if a hero
    // was given at the start.
    _ignoreConfirmPopup = false;
    if (IsEquipment(*_product)) {
        // Replaces whoever was chosen before, so gear has one hero at most from here. A draw has
        // no item to write to and keeps the choice in _selectedRaceType alone.
        _product->item->heroes = {race};
        _product->item->heroBonus = heroBonusType;
    }
    // Redraws after the hero is stored, so WhyNot already finds him and the button can open.
    ShowProduct();
    Write(labelSelectedRuneActorName, ActorDescTool::GetActorName(race));
    Switch(switcherBonusOpsSelected, true);
}

void UIShopProductPopup::OnSelectActorCardBtn() {
    List<int32_t> races = Empty;
    for (const auto& [race, data] : ActorRows().raceDataMap)
        if (CashShopProductSchemaUtil::DoesSupportActorRaceTypeForActorCardWildCard(race)) races.push_back(race);
    // Sorted, so the order of the list doesn't depend on how the map is walked.
    std::ranges::sort(races);
    UIItemActorCardSelectionPopup::Show(races, [self = Ref<UIShopProductPopup>(this)](int32_t race) {
        if (!self || race == 0) return;
        // Only the shown product changes; the original stays a wildcard, so prices still go by it
        // and the player may choose again.
        self->_product->item->type = ItemTypeUtil::ToActorCardType(race);
        self->ShowProduct();
    }, Localizer::LT("ui.market.whosecards"), ItemTypeUtil::ActorCardTypeToRaceType(_product->item->type));
}

// ---- Yes ----

String UIShopProductPopup::WhyNot() const {
    const ShopData& data = Data();
    const int32_t id = _orgProduct->tag;
    // The reasons are tried in order, lock, time, choice and money, and the first one found is
    // told. An empty result means that the purchase may go on.
    if (const String lock = LockText(); !lock.empty()) return lock;
    if (!data.IsUnlockedProduct(id, Team()) || !data.IsValidTimeRange(id, Now())) return Localizer::LT("code.uishopproductpopup.5");
    if (data.CanSelectEquipOps(id)) {
        // Gear carries its hero itself, while a draw knows him only through _selectedRaceType.
        const bool isForSomebody = IsEquipment(*_product) ? !_product->item->heroes.empty() : _selectedRaceType != 0;
        if (!isForSomebody) return Localizer::LT("code.uishopproductpopup.11");
    }
    if (_product->item && _product->item->type == ItemTypeUtil::ActorCard_Wildcard) return Localizer::LT("code.uishopproductpopup.12");
    const GameResources lacking = Lacking();
    // Pet coins alone are no reason to refuse, since CheckResources offers to get them. If
    // anything else is lacking too, the first entry is told.
    return lacking.empty() || IsForTitbits(lacking) ? String(Empty) : GameResourceNotAppliablePopupUtil::LackingText(*lacking[0]);
}

GameResources UIShopProductPopup::Lacking() const {
    // Asked for the whole amount, unlike the price in ShowProduct, which is for one piece: money
    // for one may not be enough for three.
    const GameResources costs = ShopSchemaUtil::GetPrices(Data(), _orgProduct->tag, _orgProduct->stock, _curCount, Now());
    return GameResourceDataUtil::GetNotAppliableGameResources(costs, Team(), Now());
}

void UIShopProductPopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    // Closing without buying needs no check at all.
    if (result != UIPopupResult::Yes) return answer(true);
    const String reason = WhyNot();
    if (reason.empty()) return CheckResources(answer);
    UIAlert::Show(reason);
    // Answering false keeps the popup open, so the player can change his choice.
    answer(false);
}

void UIShopProductPopup::CheckResources(const Func<void(bool)>& answer) {
    using Util = GameResourceNotAppliablePopupUtil;
    GameResources overflow;
    // Space is tested before money, so nobody is sent to charge coins for goods that wouldn't fit.
    // Gear counts piece by piece through Copies.
    if (!ViewCommonUtil::CheckBagSpace(Copies(_orgProduct, _curCount), overflow))
        return Util::Show(overflow, Util::RewardOption::OnlyMoveView, [answer, left = _onViewChange](Util::Result result) {
            // The opener is told only if the player really leaves for the other screen; the
            // purchase is off in both cases.
            if (result == Util::Result::OverflowInventoryAndMoveView && left) left();
            answer(false);
        });
    const GameResources lacking = Lacking();
    // WhyNot has let through either nothing lacking or pet coins alone, so whatever gets past this
    // line is a matter of pet coins.
    if (lacking.empty()) return Confirm(answer);
    // Nothing else: of all other money WhyNot has told.
    ChargePetCoinSequence::RunFor(lacking[0]->point, {this, [this, answer](bool done) { done ? Confirm(answer) : answer(false); }});
}

/// What was chosen for somebody can't be given to another.
void UIShopProductPopup::Confirm(const Func<void(bool)>& answer) {
    // Asks only where a hero can be chosen and was chosen in this popup; all other purchases go
    // straight through.
    if (!Data().CanSelectEquipOps(_orgProduct->tag) || _ignoreConfirmPopup) return answer(true);
    // A draw has no item yet, so type and bonus go in as 0 and the hero alone identifies the
    // choice.
    const Ptr<ItemSchema> item = IsEquipment(*_product) ? _product->item : nullptr;
    UIItemHeroBonusOptionConfirmPopup::Show(Localizer::LT("code.uishopproductpopup.10"), item ? item->type : 0, item ? item->heroBonus : 0,
                                            _selectedRaceType,
                                            ShopSchemaUtil::GetPrices(Data(), _orgProduct->tag, _orgProduct->stock, _curCount, Now()),
                                            [answer](UIPopupResult result) { answer(result == UIPopupResult::Yes); });
}

// ---- new goods ----

void UIShopResetPopup::Show(int32_t shopType, int32_t resetCnt, UIPopupCallback callback) {
    const ShopData* data = RowOf::Shop(shopType);
    // Nothing is opened here, so the callback must be answered by hand. The test also comes before
    // resetData is used below.
    if (!data || !data->CanResetManually()) return callback(UIPopupResult::No);
    auto* popup = UIPopupBase::Show<UIShopResetPopup>("Ui/Popup/Shop/ShopResetPopup", std::move(callback));
    if (!popup) return;
    // The price goes by how often the goods were renewed already, and it is kept for the check on
    // closing.
    popup->_price = data->GetManuallyResetCost(resetCnt);
    if (popup->infoPrice) popup->infoPrice->SetSource(popup->_price);
    const int32_t most = data->resetData->manuallyResetCnt;
    // With 5 allowed and 2 used this tells 3 of 5. A limit of -1 means none, and the switch below
    // turns on that.
    Write(popup->labelRemainedResetCnt, Localizer::LTFormat("code.uishopresetpopup.1", most - resetCnt, most));
    Switch(popup->switcherRamainedResetCount, most != -1);
}
void UIShopResetPopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    if (result != UIPopupResult::Yes) return answer(true);
    const GameResources lacking = GameResourceDataUtil::GetNotAppliableGameResources({_price}, Team(), Now());
    if (lacking.empty()) return answer(true);
    using Util = GameResourceNotAppliablePopupUtil;
    // After the popup about what is lacking, only its Ok lets the renewal go on; any other result
    // keeps this one open.
    Util::Show(lacking, Util::RewardOption::OnlyMoveView, [answer](Util::Result done) { answer(done == Util::Result::Ok); });
}

}  // namespace game
