/*
 * Finds out why costs or rewards couldn't be applied, tells the player, and gives the caller a
 * Result. Show tries the causes in a fixed order: lacking costs, a full purse, then rewards that
 * don't fit the bag; with none of them the result is Ok. Lacking energy can lead to the places
 * where it is found, if showLocations is set, and a full bag can lead to the bag view. PointUtil
 * asks beforehand whether points of one type would fit.
 */
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/Purses.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "screens/parts/item/BagViewParam.h"
#include "text/GameResourceDescTool.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using enum GameResourceType;
using Util = GameResourceNotAppliablePopupUtil;
using Items = List<Ptr<ItemSchema>>;

// Actor cards are named after their actor, so they are sorted out before the item's row is looked
// up. An item without a row gets the general words for materials.
String LackingItemText(const ItemSchema& item) {
    if (ItemTypeUtil::IsActorCard(item.type))
        return Localizer::LTFormat("Error_NotEnoughActorCard",
                                   ActorDescTool::GetActorName(ItemTypeUtil::ActorCardTypeToRaceType(item.type)));
    const ItemData* data = RowOf::Item(item.type);
    if (data && data->kindType == int32_t(ItemKindType::EventShopCost))
        return Localizer::LTFormat("Error_NotEnoughEventShopCostItem", ItemDescTool::GetItemName(item.type));
    return Localizer::LTFormat("Error_NotEnoughMaterial", ItemDescTool::GetItemName(item.type));
}

void ShowLacking(const GameResourceData& cost, const Util::Callback& callback) {
    const String text = Util::LackingText(cost);
    // Only energy opens the popup with places, and only when the hook is set. Everything else gets
    // a plain alert, or none if there are no words for it, and the callback hears OverCost either
    // way.
    if (cost.type != int32_t(Energy) || !Util::showLocations) {
        if (!text.empty()) UIAlert::Show(text);
        return callback(Util::Result::OverCost);
    }
    // The player may move on and so close the popup: the first answer counts.
    const auto isToldAlready = std::make_shared<bool>(false);
    // Moving on reports OverCostAndMoveView; if the popup then closes, its OverCost finds the flag
    // set and is dropped. The flag is shared because both callbacks hold their own copy of `tell`.
    const auto tell = [callback, isToldAlready](Util::Result result) {
        if (!std::exchange(*isToldAlready, true)) callback(result);
    };
    Util::showLocations(text, true, Energy, [tell] { tell(Util::Result::OverCostAndMoveView); },
                        [tell](UIPopupResult) { tell(Util::Result::OverCost); });
}

String BagTab(const Items& items) {
    const auto hasAny = [&](bool (*isKind)(int32_t)) {
        return std::ranges::any_of(items, [&](const auto& item) { return isKind(item->type); });
    };
    // In a mixed list the order of these tests decides, not the number of items: one rune among
    // three materials opens "Rune". What fits no test goes to "Consumable".
    if (hasAny(ItemTypeUtil::IsRune)) return "Rune";
    if (hasAny(ItemTypeUtil::IsElStone)) return "ElStone";
    if (hasAny(ItemTypeUtil::IsPet)) return "Pet";
    if (hasAny(ItemTypeUtil::IsEquipment)) return "Equip";
    return hasAny(ItemTypeUtil::IsMaterial) || hasAny(ItemTypeUtil::IsActorCard) ? "Material" : "Consumable";
}

void GoToBag(const String& tab) {
    ViewLoader& loader = ViewLoader::Instance();
    // With the bag already open only its tab changes, if somebody has set changeMode; no second
    // bag is put on top.
    if (loader.CurrentViewType() == ViewType::BagView) {
        if (*BagViewParam::changeMode) (*BagViewParam::changeMode)(tab);
        return;
    }
    const auto param = std::make_shared<BagViewParam>();
    param->startupMode = tab;
    loader.PushAndRemoveCurViewWhenNextPush(ViewType::BagView, param);
}

void ShowFullBag(const Items& items, Util::RewardOption option, const Util::Callback& callback) {
    // Rewards that contain no items have nothing to do with the bag, so no popup is shown for
    // them.
    if (items.empty()) return callback(Util::Result::Failed);
    // Ok offers neither button's words, OnlyMoveView only those for going to the bag, CanBattle
    // also those for going on.
    const bool canMove = option != Util::RewardOption::Ok, canGoOn = option == Util::RewardOption::CanBattle;
    const auto words = [](bool isUsed, const char* key) { return isUsed ? Localizer::LT(key) : String(Empty); };
    const String tab = BagTab(items), text = Localizer::LTFormat("code.gameresourceoverflowpopuputil.1", Localizer::LT("BagName_" + tab));
    UIMessagePopup* popup = UIMessagePopup::Show(Empty, text, words(canMove, "code.gameresourceoverflowpopuputil.4"),
                                                 words(canGoOn, "code.gameresourceoverflowpopuputil.5"), [=](UIPopupResult result) {
        // A popup left without Yes or No counts as Failed. Yes means moving only if that was
        // offered; under Ok it merely acknowledges and gives OverflowInventory, just as No does.
        if (result != UIPopupResult::Yes && result != UIPopupResult::No) return callback(Util::Result::Failed);
        if (result == UIPopupResult::No || !canMove) return callback(Util::Result::OverflowInventory);
        // The move comes before the callback here, whereas showLocations tells its caller before
        // the player goes.
        GoToBag(tab);
        callback(Util::Result::OverflowInventoryAndMoveView);
    });
    if (popup && canMove) popup->ShowCross();
}

/// The first money that has no room; null: there is none.
Ptr<GameResourceData> FullPurseOf(const GameResources& notAppliable) {
    for (const Ptr<GameResourceData>& reward : GameResourceDataUtil::GetRewards(notAppliable))
        if (GameResourceDataUtil::IsPointType(reward->type)) return reward;
    return nullptr;
}

}  // namespace

bool Util::IsPurseFull(const GameResources& notAppliable) { return FullPurseOf(notAppliable) != nullptr; }

String Util::LackingText(const GameResourceData& cost) {
    const auto type = GameResourceType(cost.type);
    // The key is built from the name of the type, as in "Error_NotEnoughGCoin", so a new purse
    // needs a text under its own name.
    if (FindPurse(type) || type == GCoin || type == ChessActorCard) return Localizer::LT(Format("Error_NotEnough{0}", type));
    return cost.type == int32_t(Item) && cost.item ? LackingItemText(*cost.item) : String(Empty);
}

String Util::WhatBrings(const GameResourceData& money) {
    const String lacking = LackingText(money);
    // "You need more Buttons. Battles bring them." has ". " at 21, so the text from 23 on is
    // returned. A single sentence ends without the space and gives an empty string.
    const size_t end = lacking.find(". ");
    return end == String::npos ? String(Empty) : String(lacking.substr(end + 2));
}

void Util::Show(const GameResources& notAppliable, RewardOption option, Callback callback) {
    // An empty callback is replaced by one that does nothing, so the paths below can call it
    // without a test.
    if (!callback) callback = [](Result) {};
    const GameResources costs = GameResourceDataUtil::GetCosts(notAppliable);
    if (!costs.empty()) return ShowLacking(*costs.front(), callback);

    if (const Ptr<GameResourceData> money = FullPurseOf(notAppliable)) {
        const String name = GameResourceDescTool::BuildName(GameResourceType(money->type));
        UIAlert::Refuse("code.gameresourcenotappliablepopuputil.2", name);
        return callback(Result::OverflowPoint);
    }
    const GameResources rewards = GameResourceDataUtil::GetRewards(notAppliable);
    // Money without room has been dealt with above. If what remains holds no items, ShowFullBag
    // answers Failed.
    if (!rewards.empty()) return ShowFullBag(GameResourceDataUtil::GetItemRewards(rewards), option, callback);
    callback(Result::Ok);
}

bool PointUtil::CanBuyPoint(GameResourceType type, int32_t amount) {
    // The reward is made only to ask whether it would fit; nothing is credited here.
    if (GameResourceDataUtil::CanApplyRewards({GameResourceDataUtil::MakePointReward(type, amount)}, Team())) return true;
    UIAlert::Refuse("code.pointutil.1", GameResourceDescTool::BuildName(type));
    return false;
}

}  // namespace game
