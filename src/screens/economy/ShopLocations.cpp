// Shops, as places where things can be got.

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/ShopDescTool.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/guild/GuildDeals.h"
#include "account/hero/CostumeManager.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/GotchaRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "screens/economy/ShopSequences.h"
#include "screens/economy/ShopUtil.h"
#include "screens/guild/HouseLease.h"
#include "screens/parts/economy/Locations.h"
#include "screens/parts/menu/Ways.h"
#include "server/AskServer.h"
#include "server/requests/ShopRequests.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {
namespace {

// Energy and gold go by one common name in Look, and Go hands them to Ways::specialShop before it
// looks at the team's own shops.
constexpr bool IsRefill(int32_t shopType) { return shopType == int32_t(ShopType::Energy) || shopType == int32_t(ShopType::Gold); }

// Goes by the candidate tables, that is, by all that may ever hang there, and stops at the first
// hit. A shop that passes may still have nothing of it today; Look finds that out.
bool Sells(const ShopData& shop, const LocationWish& wish) {
    for (const auto& group : shop.groups)
        for (const auto& table : group->productCandidateTables)
            if (wish.IsIn(table->products)) return true;
    return false;
}

// Puts a shop in at most once, however many of its tables match. The shop type given here comes
// back as place.id in Look and Go.
void Find(const LocationWish& wish, LocationKind::Places& places) {
    for (const Ptr<ShopData>& shop : ItemRows().shopDatas)
        if (shop->shopType != int32_t(ShopType::Dev) && Sells(*shop, wish)) LocationKind::Add(places, shop->shopType);
}

bool IsWanted(const GameResourceData& product, const LocationWish& wish) {
    // Must come before the comparison of types: a draw can hold the wished thing though its own
    // type is another, so a wish for an item may be met by a product of type Gotcha.
    if (product.type == int32_t(GameResourceType::Gotcha)) return wish.IsInGotcha(product.gotchaId);
    if (product.type != int32_t(wish.type)) return false;
    switch (wish.type) {
        // Three kinds of item will do: the very thing, a wildcard card when any actor card is
        // wished for, and a ticket for a draw that holds the thing.
        case GameResourceType::Item:
            return product.item && (product.item->type == wish.subject ||
                                    (product.item->type == ItemTypeUtil::ActorCard_Wildcard && ItemTypeUtil::IsActorCard(wish.subject)) ||
                                    (ItemTypeUtil::IsGotchaTicket(product.item->type) &&
                                     wish.IsInGotcha(ItemTypeUtil::GotchaTicketTypeToGotchaId(product.item->type))));
        case GameResourceType::GuildSquare:
            return product.guildSquare == wish.subject;
        case GameResourceType::GuildOrnament:
            return product.guildOrnament == wish.subject;
        case GameResourceType::Costume:
            return product.raceAndCostume == wish.subject;
        // Types without a subject of their own match as soon as the type does.
        default:
            return true;
    }
}

/// What can be bought there now; null: nothing.
Ptr<GameResourceData> Goods(const ShopSchema* own, const UILocationInfoSource& place) {
    // A team that has no such shop yet passes null, and the answer is null as well.
    const ShopData* shop = own ? RowOf::Shop(place.id) : nullptr;
    // A limit of -1 means that there is none. With a limit of 5 and 5 pieces bought, the whole
    // shop has nothing more to give, whatever its stock.
    if (!shop || (shop->maxTotalBuyCnt != -1 && own->CalcTotalBuyCnt(Now()) >= shop->maxTotalBuyCnt)) return nullptr;
    const TeamSchema& team = Team();
    // The first product in the order of the shelf that passes every test is taken. Go calls this
    // again, so both agree as long as shelf, time and team haven't changed.
    for (const Ptr<GameResourceData>& product : own->products)
        if (product && product->stock > 0 && IsWanted(*product, place.wish) && shop->IsUnlockedProduct(product->tag, team) &&
            shop->IsValidTimeRange(product->tag, Now()) && GuildDeals::RoomFor(team.guild.get(), *product) > 0)
            return product;
    return nullptr;
}
/// By the rows, for the shelves aren't filled yet: what of it they may hold today.
std::vector<const RewardGenData*> Expected(const ShopData& shop, const LocationWish& wish) {
    // These are plain pointers into the shop's rows and own nothing; Look uses them at once and
    // keeps none.
    std::vector<const RewardGenData*> expected;
    for (int32_t i = 0; i < int32_t(shop.groups.size()); ++i) {
        // The first product id of a group stands for the whole group: outside its time range, none
        // of its tables is looked at.
        if (!shop.IsValidTimeRange(ShopData::MakeProductId(i, 0, 0), Now())) continue;
        // IsIn takes a list and says whether something in it matches, so each product is put into
        // a list of its own to learn which one it was.
        for (const auto& table : shop.groups[size_t(i)]->productCandidateTables)
            for (const Ptr<RewardGenData>& product : table->products)
                if (wish.IsIn({product})) expected.push_back(product.get());
    }
    return expected;
}
/// It sells cards, and the thing is on some of them. Where the buyer chooses, he gets it.
bool IsByLuck(const GameResourceData& product, const LocationWish& wish) {
    // 0 means that the product is no item, and then its gotchaId is used further down.
    const int32_t item = product.item ? product.item->type : 0;
    // The thing itself is certain, and so is an item that is no ticket, such as a wildcard card.
    // What gets past this line is a ticket or a draw without an item.
    if (item != 0 && (item == wish.subject || !ItemTypeUtil::IsGotchaTicket(item))) return false;
    const GotchaData* draw = RowOf::Gotcha(item != 0 ? ItemTypeUtil::GotchaTicketTypeToGotchaId(item) : product.gotchaId);
    // A draw without a row counts as certain, since nothing can be said about its kind.
    return draw && draw->showType != int32_t(GotchaShowType::Select);
}
/// What the house has already, for a time.
Ptr<GameResourceData> Lent(const ShopSchema* own, const UILocationInfoSource& place) {
    // Something that can be bought goes before an extension: as long as Goods finds a product,
    // nothing is reported as lent.
    if (!own || !ShopSchemaUtil::IsGuildShop(place.id) || Goods(own, place)) return nullptr;
    for (const Ptr<GameResourceData>& product : own->products)
        if (product && IsWanted(*product, place.wish) && HouseLease::IsLent(*product)) return product;
    return nullptr;
}

LocationContext Look(const UILocationInfoSource& place) {
    LocationContext context;
    context.name = IsRefill(place.id) ? Localizer::LT("code.uilocationinfo.6") : ShopDescTool::BuildShopName(place.id);
    if (place.id == int32_t(ShopType::GuildPub)) context.sprite = "Main2_Icon_Camp_GuildShop";
    context.unlockId = UnlockId(ShopUtil::GetUnlockId(place.id));
    context.isUnlocked = context.unlockId == UnlockId::None || UnlockDescTool::IsUnlocked(int32_t(context.unlockId));
    context.actionType = LocationContext::ActionType::Buy;
    // Returns a copy of the context as it is at that moment, so whatever a case wants to tell
    // besides its text has to be set before it calls this.
    const auto say = [&context](const char* key) {
        context.desc = Localizer::LT(key);
        return context;
    };
    if (!context.isUnlocked) return say("code.uilocationinfo.21");
    const int64_t now = Now();
    // The team may not have the shop yet; then 0 stands in for its last opening, and the later
    // helpers are given null.
    const Ptr<ShopSchema> own = Team().FindShopByShopType(place.id);
    if (!ShopSchemaUtil::IsShopOpened(place.id, own ? own->lastOpenTime : 0, now)) {
        if (place.id == int32_t(ShopType::Wanderer)) context.whyNot = Localizer::LT("ui.market.cartaway");
        return say("code.uilocationinfo.24");
    }
    // The goods that the team holds for this shop are out of date here, so the answer comes from
    // the rows, and the action is to look, not to buy.
    if (ShopSchemaUtil::DoesShopNeedRefresh(place.id, own.get(), now)) {
        const auto goods = Expected(*RowOf::Shop(place.id), place.wish);
        // One product that is free or affordable is enough. With no goods at all this gives false.
        context.canPay = std::ranges::any_of(
            goods, [&](const RewardGenData* one) { return !one->price || GameResourceDataUtil::CanPayCost(one->price, Team(), now); });
        if (goods.empty()) return say("code.uilocationinfo.39");  // another festival's
        context.actionType = LocationContext::ActionType::Check;
        context.isActable = context.canGetNow = true;
        return say("code.uilocationinfo.38");
    }
    // The place stays actable even when the lease can't be extended now; canGetNow and the text
    // make the difference.
    if (const Ptr<GameResourceData> lent = Lent(own.get(), place)) {
        context.actionType = LocationContext::ActionType::Extend;
        context.isActable = true;
        context.canGetNow = HouseLease::CanExtend(*lent);
        return say(context.canGetNow ? "code.uilocationinfo.7" : "code.uilocationinfo.8");
    }
    // Asked before the shelf, so that a costume the team can wear already isn't offered again.
    if (place.wish.type == GameResourceType::Costume && CostumeManager::IsWearable(Team(), place.wish.subject, true))
        return say("code.uigameresourceinfo.12");
    const Ptr<GameResourceData> goods = Goods(own.get(), place);
    context.isActable = context.canGetNow = goods != nullptr;
    // Whether he can pay is worked out for a product that was found; without one there is no price
    // to ask about.
    if (goods)
        context.canPay = GameResourceDataUtil::CanPayCosts(
            ShopSchemaUtil::GetPrices(*RowOf::Shop(place.id), goods->tag, goods->stock, 1, now), Team(), now);
    if (goods && IsByLuck(*goods, place.wish)) return say("code.uilocationinfo.3");
    return say(context.canGetNow ? "code.uilocationinfo.22" : "code.uilocationinfo.39");
}

// Decides anew by the present time, in the same order as Look: new goods first, then an extension,
// then a purchase. A change of order in one of them needs the same change in the other, or the
// button does something else than its text says.
void Go(const UILocationInfoSource& place, const LocationCallback& callback) {
    if (IsRefill(place.id)) {
        const char* product = place.id == int32_t(ShopType::Energy) ? "Energy" : "Gold";
        // Whatever was done there, the caller hears the same result when it calls back.
        return Ways::specialShop(product, [callback] {
            if (callback) callback(LocationResult::OkButNoViewChange);
        });
    }
    const Ptr<ShopSchema> own = Team().FindShopByShopType(place.id);
    // Here nothing is bought. The new goods are put into the team, the player is told, and he
    // chooses again with a fresh Look.
    if (ShopSchemaUtil::DoesShopNeedRefresh(place.id, own.get(), Now())) {
        const auto report = [callback](LocationResult result) {
            if (callback) callback(result);
        };
        AskServer<GameRequest::RefreshShop>({Team().guildId, place.id}, [report](const auto& answer) {
            Team().SetShop(answer.newShop);
            UIAlert::Tell("code.uilocationutil.7");
            report(LocationResult::OkButNoViewChange);
        }, [report] { report(LocationResult::Fail); });
        return;
    }
    // Lent gives null whenever Goods has something, so the two don't compete. A lent product goes
    // through the same call below, where BuyShopProductSequence::Run tries to extend the lease
    // before it sells.
    const Ptr<GameResourceData> lent = Lent(own.get(), place), product = lent ? lent : Goods(own.get(), place);
    const Func<void(bool)> bought = [callback](bool isBought) {
        if (callback) callback(isBought ? LocationResult::OkButNoViewChange : LocationResult::Fail);
    };
    // The shelf may have changed since Look, so an empty one is told to the player and reported as
    // a failure.
    if (!product) {
        SayNotOpenYet();
        return bought(false);
    }
    // A wildcard card becomes the card of one hero, and the wish already says whose. For other
    // products 0 is passed, which chooses nobody.
    const bool isWildcard = product->item && product->item->type == ItemTypeUtil::ActorCard_Wildcard;
    BuyShopProductSequence::Run(own, product, bought, nullptr,
                                isWildcard ? ItemTypeUtil::ActorCardTypeToRaceType(place.wish.subject) : 0);
}

// Ties the three functions together: Find offers the shops, Look describes one of them, and Go
// acts on it.
const LocationKind shops(
    {.type = UILocationType::Shop, .order = 60, .sprite = "Main_Icon_Camp_Town", .find = Find, .look = Look, .go = Go});

}  // namespace
}  // namespace game
