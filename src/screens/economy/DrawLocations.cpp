// Tickets in the bag, Orrela's table and the shop of Chalk and Pegs, as places where things can be got.

#include <algorithm>

#include "account/economy/GotchaDescTool.h"
#include "account/item/ItemDescTool.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/GotchaRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "screens/economy/GotchaPopups.h"
#include "screens/parts/economy/Locations.h"
#include "screens/parts/economy/ShopViewParam.h"
#include "screens/parts/item/BagViewParam.h"
#include "text/Localizer.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using Places = LocationKind::Places;

// ---- tickets ----

template <class Gives>
void FindTickets(Places& places, const Gives& gives) {
    // Adds one place for each fitting entry in the bag, not for each ticket: a stack of five is
    // one place. The item's _id goes along so that GoToTicket can choose that very stack.
    for (const auto& item : Team().items)
        if (gives(item->type)) LocationKind::Add(places, item->type).itemId = item->_id;
}

void FindDrawTickets(const LocationWish& wish, Places& places) {
    if (wish.type != GameResourceType::Item) return;
    // A ticket counts only if the draw that it belongs to can give what is wished for.
    FindTickets(places, [&](int32_t type) {
        return ItemTypeUtil::IsGotchaTicket(type) && wish.IsInGotcha(ItemTypeUtil::GotchaTicketTypeToGotchaId(type));
    });
}
void FindPieceTickets(const LocationWish& wish, Places& places) {
    // Null stands for two cases, another kind of wish and missing balance data, and both find
    // nothing.
    const ChessBalanceData* chess = wish.type == GameResourceType::ChessActorCard ? BalanceManager::GetChessBalanceData() : nullptr;
    if (!chess) return;
    FindTickets(places, [&](int32_t type) {
        const ChessActorRewardTicketData* ticket = chess->FindChessActorRewardTicketData(type);
        // The ticket must be one for hero cards, and the wished hero must be among its units. A
        // ticket of another type is left out even if it lists him.
        return ticket && ticket->ticketType == int32_t(ChessActorRewardTicketType::ActorCard) &&
               std::ranges::any_of(ticket->unitDatas, [&](const auto& unit) { return unit->race == wish.subject; });
    });
}

LocationContext LookAtTicket(const UILocationInfoSource& place) {
    LocationContext context;
    context.isUnlocked = true;
    // Counted anew on every look, because the tickets may have been used up since the place was
    // found. The type is counted here, not the single stack.
    context.isActable = context.canGetNow = Team().CountItemByItemType(place.id) > 0;
    context.name = ItemDescTool::GetItemName(place.id);
    context.desc = Localizer::LT("code.uilocationinfo.1");
    return context;
}

/// To the bag, where the ticket lies chosen.
void GoToTicket(const UILocationInfoSource& place, const LocationCallback& callback) {
    constexpr const char* Tab = "Consumable";
    // Tells the draw popup in advance which hero or thing was wished for. Tickets for pieces have
    // no such draw and pass straight on to the bag.
    if (ItemTypeUtil::IsGotchaTicket(place.id))
        if (const GotchaData* draw = RowOf::Gotcha(ItemTypeUtil::GotchaTicketTypeToGotchaId(place.id)))
            UISelectGotchaPopup::BeginWith(*draw, place.wish.subject);
    // From elsewhere the bag is opened with a fresh parameter, which names both the tab and the
    // stack to choose.
    if (ViewLoader::Instance().CurrentViewType() != ViewType::BagView) {
        const auto param = std::make_shared<BagViewParam>();
        param->startupMode = Tab;
        param->consumableContextParam.startupConsumableId = place.itemId;
        return UILocationUtil::GoToView(ViewType::BagView, param, callback);
    }
    // The bag is open already, so no view is loaded. The parameter of the topmost view is changed
    // in place instead; the cast gives null if it is of another type.
    const auto& stack = ViewLoader::Instance().ViewStack();
    auto* param = stack.empty() ? nullptr : dynamic_cast<BagViewParam*>(stack.back()->viewParam.get());
    // Set before changeMode is called, so that the stack is known by the time the tab is shown.
    if (param) param->consumableContextParam.startupConsumableId = place.itemId;
    const Func<void(const String&)>& changeMode = *BagViewParam::changeMode;
    if (changeMode) changeMode(Tab);
    // Without a changeMode hook the tab can't be switched, and the caller hears Fail. With one he
    // learns that it worked though no view was changed.
    if (callback) callback(changeMode ? LocationResult::OkButNoViewChange : LocationResult::Fail);
}

// Objects at file scope enter the kinds of places by being built. Both ticket kinds share look and
// go, and differ in how they are found.
const LocationKind drawTickets({.type = UILocationType::GotchaTicket,
                                .order = 50,
                                .sprite = "Main2_Icon_Camp_Bag",
                                .find = FindDrawTickets,
                                .look = LookAtTicket,
                                .go = GoToTicket});
const LocationKind pieceTickets({.type = UILocationType::ChessActorRewardTicket,
                                 .order = 51,
                                 .sprite = "Main2_Icon_Camp_Bag",
                                 .find = FindPieceTickets,
                                 .look = LookAtTicket,
                                 .go = GoToTicket});

// ---- tables ----

/// Which of Orrela's have it on a card: from the others one would draw in vain.
String DecksWith(const LocationWish& wish) {
    // Joins the names of the fitting groups: two of them, A and B, give "A, B". One fitting draw
    // is enough for its group, which is named once. Empty means that none has it, and FindOrrela
    // relies on that.
    String decks;
    for (const auto& group : GotchaRows().specialGotchaGroups)
        if (std::ranges::any_of(group->gotchaIds, [&wish](int32_t id) { return wish.IsInGotcha(id); })) {
            const String name = GotchaDescTool::BuildSpecialGotchaGroupName(group->groupId);
            decks = decks.empty() ? name : Format("{0}, {1}", decks, name);
        }
    return decks;
}
void FindOrrela(const LocationWish& wish, Places& places) {
    // The place is added once, however many groups fit; their names are put together again in
    // LookAtOrrela.
    if (wish.type == GameResourceType::Item && !DecksWith(wish).empty()) LocationKind::Add(places);
}
void FindPieceShop(const LocationWish& wish, Places& places) {
    // Any wish for a hero's card leads here; whether the shop has that hero on offer isn't looked
    // at.
    if (wish.type == GameResourceType::ChessActorCard) LocationKind::Add(places);
}

// The unlock is a template argument so that each table gets a plain function that fits the look
// field without a capture.
template <UnlockId content>
LocationContext LookAtTable(const UILocationInfoSource&) {
    LocationContext context;
    context.unlockId = content;
    // A table that is open can be used at once: the three flags go together, and the player's
    // money isn't considered.
    context.isUnlocked = context.isActable = context.canGetNow = UnlockDescTool::IsUnlocked(int32_t(content));
    // Every content but Chess gets the name of the draw shop, so a third table would need a case
    // of its own.
    context.name = Localizer::LT(content == UnlockId::Chess ? "code.uilocationinfo.12" : "commonstring.word.shoptype_gotcha");
    context.desc = Localizer::LT(context.isUnlocked ? "code.uilocationinfo.3" : "code.uilocationinfo.21");
    return context;
}

LocationContext LookAtOrrela(const UILocationInfoSource& place) {
    LocationContext context = LookAtTable<UnlockId::GotchaShop>(place);
    // Only an open table names its decks; a locked one keeps the text that LookAtTable chose for
    // it.
    if (context.isUnlocked) context.desc = Localizer::LTFormat("ui.where.decks", DecksWith(place.wish));
    return context;
}

void GoToOrrela(const UILocationInfoSource&, const LocationCallback& callback) {
    const auto param = std::make_shared<ShopViewParam>();
    // The mode is given twice, in the parameter for the view and as the last argument of GoToView.
    param->startupMode = "SpecialGotcha";
    UILocationUtil::GoToView(ViewType::ShopView, param, callback, param->startupMode);
}
void GoToPieceShop(const UILocationInfoSource&, const LocationCallback& callback) {
    UILocationUtil::GoToView(ViewType::ChessShopView, nullptr, callback);
}

const LocationKind orrela({.type = UILocationType::SpecialGotcha,
                           .order = 130,
                           .sprite = "Main_Icon_Camp_Town",
                           .find = FindOrrela,
                           .look = LookAtOrrela,
                           .go = GoToOrrela});
const LocationKind pieceShop({.type = UILocationType::ChessShop,
                              .order = 140,
                              .sprite = "Main_Icon_Camp_Town",
                              .find = FindPieceShop,
                              .look = LookAtTable<UnlockId::Chess>,
                              .go = GoToPieceShop});

}  // namespace
}  // namespace game
