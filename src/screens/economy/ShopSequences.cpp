/*
 * Leads the player through two deals: buying one product, and paying for a new set of goods. Both
 * are flows on RequestSequence, and their steps answer through a report, false where the deal is
 * refused or given up. A purchase keeps the product twice: as it hangs on the shelf, and as a
 * clone that the popup may change to the player's choice. The order sent to the server takes its
 * product id from the first and the choices from the second, together with the shop's times as
 * they were before the popup opened. The answer is booked through ShopDeals and then shown.
 */
#include "screens/economy/ShopSequences.h"

#include "account/economy/ShopDeals.h"
#include "account/economy/ShopDescTool.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/guild/GuildPermission.h"
#include "account/hero/CostumeManager.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "core/TimeUtil.h"
#include "data/GotchaRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RaceUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/record/Copy.h"
#include "screens/economy/GotchaPickViewParam.h"
#include "screens/economy/ShopUtil.h"
#include "screens/economy/UIChestPopup.h"
#include "screens/economy/UIGotchaCardRewardPopup.h"
#include "screens/economy/UIShopCostumeProductPopup.h"
#include "screens/economy/UIShopProductPopup.h"
#include "screens/guild/HouseLease.h"
#include "screens/parts/economy/ShopViewParam.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/HeroRequests.h"
#include "server/requests/ShopRequests.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"

namespace game {
namespace {

const List<Ptr<ShopEventSchema>>& Events() { return Session::Instance().TeamCache()->ShopEvents(); }

bool Is(const GameResourceData& product, GameResourceType type) { return product.type == int32_t(type); }
// An item product may still come without its item, so both are tested before the type is read.
bool IsEquipment(const GameResourceData& product) {
    return Is(product, GameResourceType::Item) && product.item && ItemTypeUtil::IsEquipment(product.item->type);
}
// 0 when the item is meant for no hero.
int32_t FirstHeroOf(const ItemSchema& item) { return item.heroes.empty() ? 0 : item.heroes[0]; }

// Puts the lists one behind another and keeps their order: two lists with a, b and with c give a,
// b, c.
GameResources Joined(const List<GameResources>& lists) {
    GameResources all = Empty;
    for (const GameResources& list : lists) all.insert(all.end(), list.begin(), list.end());
    return all;
}

}  // namespace

void BuyShopProductSequence::Run(const Ptr<ShopSchema>& shopSchema, const Ptr<GameResourceData>& gameResourceData, ResultCallback callback,
                                 Func<void()> onViewChange, int32_t selectedRaceType) {
    // A leased thing of the house is extended instead of bought. When HouseLease takes the matter
    // on, it has the callback, and no purchase begins.
    if (gameResourceData && HouseLease::Extend(*gameResourceData, callback)) return;
    // The flow has to be owned by a shared pointer, for its steps take shared_from_this to live on
    // while a popup is open or an answer is awaited.
    const auto flow = std::make_shared<BuyShopProductSequence>(shopSchema, gameResourceData, std::move(onViewChange));
    // Set before the flow starts, because Ask hands it to the popup as the first choice.
    flow->_selectedRaceType = selectedRaceType;
    flow->RunSequence(std::move(callback));
}

BuyShopProductSequence::BuyShopProductSequence(const Ptr<ShopSchema>& shopSchema, const Ptr<GameResourceData>& gameResourceData,
                                               Func<void()> onViewChange)
    : _shopSchema(shopSchema),
      _originalGameResourceData(gameResourceData),
      _clonedGameResourceData(Clone(gameResourceData)),
      _onViewChange(std::move(onViewChange)) {
    // The flow may be built without a shop or product; Ask then reports false. The discount below
    // reads both, so it has to stay behind this test.
    if (!_shopSchema || !_clonedGameResourceData) return;
    // Where the equipment is random, the popup mustn't show a bonus and heroes as if they were
    // settled. The clone alone loses them.
    if (ShopTypeUtil::HasRandomEquipmentReward(_shopSchema->type) && IsEquipment(*_clonedGameResourceData)) {
        _clonedGameResourceData->item->heroBonus = 0;
        _clonedGameResourceData->item->heroes = nullptr;
    }
    _isDiscountFlag = IsDiscountProduct();
}

const ShopData* BuyShopProductSequence::Data() const { return RowOf::Shop(_shopSchema->type); }
// Depends on the present time, so the same product can give another answer after the popup than
// before it.
bool BuyShopProductSequence::IsDiscountProduct() const {
    return Data() && Data()->IsValidDiscountTimeRange(_originalGameResourceData->tag, Now());
}

// ---- the question ----

bool BuyShopProductSequence::RefuseEarly(const ResultCallback& report) const {
    // Gives true so that a test can refuse and leave in one line. True from RefuseEarly means that
    // the report has been made already, and Ask must not make another.
    const auto refuse = [&report](const char* key) {
        Refuse(report, key);
        return true;
    };
    const GameResourceData& product = *_clonedGameResourceData;
    // In the shops of the house, the rank must allow buying at all, so this is asked before
    // anything about the product.
    if (ShopSchemaUtil::IsGuildShop(_shopSchema->type) && !GuildPermission::HasPermission(Team().guild.get(), "GuildShop"))
        return refuse("code.buyshopproductsequence.6");
    if (Is(product, GameResourceType::Costume) &&
        CostumeManager::IsWearable(Team(), product.raceAndCostume, true))  // also one that was earned
        return refuse("code.buyshopproductsequence.2");
    if (ShopSchemaUtil::HasForShow(product, Team())) return refuse("code.buyshopproductsequence.8");
    // The notice also says how long it is until new goods come, if a time is known; otherwise it
    // stands alone.
    if (product.stock < 1) {
        const String soldOut = Localizer::LT("code.uibuyshopproductcmd.1"), next = ShopDescTool::BuildRemaindTime(_shopSchema->type, Now());
        UIAlert::Show(next.empty() ? soldOut : Format("{0} {1}.", soldOut, next));
        report(false);
        return true;
    }
    const ShopData* data = Data();
    // A limit of -1 is none. With a limit of 10, nine purchases let him go on and ten end the flow
    // without a word, as does a shop without a row.
    if (data && (data->maxTotalBuyCnt == -1 || _shopSchema->CalcTotalBuyCnt(Now()) < data->maxTotalBuyCnt)) return false;
    report(false);
    return true;
}

void BuyShopProductSequence::Ask(ResultCallback report) {
    if (!_shopSchema || !_clonedGameResourceData) return report(false);
    // Kept from before the popup, so that the order names the shelf the player was looking at,
    // even if the shop gets other goods while he thinks.
    _lastResetTime = _shopSchema->lastResetTime;
    _lastRefreshTime = _shopSchema->lastRefreshTime;
    _lastOpenTime = _shopSchema->lastOpenTime;
    if (RefuseEarly(report)) return;
    // The popups hold this pointer in their callbacks, and with it the flow, until the player has
    // answered.
    const auto self = std::static_pointer_cast<BuyShopProductSequence>(shared_from_this());
    // A costume is bought singly and for nobody in particular, hence the fixed 1 and 0.
    if (Is(*_clonedGameResourceData, GameResourceType::Costume))
        return UIShopCostumeProductPopup::Show(_clonedGameResourceData, _isDiscountFlag, [self, report](UIPopupResult result) {
            self->CheckAnswer(report, result, 1, 0);
        }, _onViewChange);
    UIShopProductPopup::Show(_shopSchema->type, _clonedGameResourceData, _selectedRaceType,
                             [self, report](UIPopupResult result, int32_t count, int32_t race) {
        self->CheckAnswer(report, result, count, race);
    }, _onViewChange);
}

// Takes the answers of both popups. What Ask tested may no longer hold, so the shop and the
// product are tested once more, and after them the room for the goods.
void BuyShopProductSequence::CheckAnswer(const ResultCallback& report, UIPopupResult result, int32_t count, int32_t race) {
    if (result != UIPopupResult::Yes) return report(false);
    _buyCount = count;
    _selectedRaceType = race;
    // The popup may have been open for an hour. Of a sale that has ended since then it says so, and shows the usual price.
    _isDiscountFlag = IsDiscountProduct();
    if (!ShopSchemaUtil::IsShopOpened(_shopSchema.get(), Now())) return Refuse(report, "code.uibuyshopproductcmd.3");
    // The shop may have got other goods meanwhile, and then the product id isn't on its shelf any
    // more.
    if (!_shopSchema->GetProductByProductId(_clonedGameResourceData->tag)) return Refuse(report, "code.buyshopproductsequence.1");
    // Null means that all of it can be taken.
    const Ptr<GameResourceData> overflow = GameResourceDataUtil::GetNotAppliableGameResource(_clonedGameResourceData, Team(), Now());
    if (!overflow) return report(true);
    using Util = GameResourceNotAppliablePopupUtil;
    // The purchase ends here either way; the player may leave to make room and has to buy again
    // afterwards. The function to call on leaving is copied, so the popup doesn't need the flow
    // for it.
    Util::Show({overflow}, Util::RewardOption::OnlyMoveView, [report, left = _onViewChange](Util::Result answer) {
        if (answer == Util::Result::OverflowInventoryAndMoveView && left) left();
        report(false);
    });
}

// ---- the purchase ----

void BuyShopProductSequence::Execute(ResultCallback report) {
    const GameResourceData& wanted = *_clonedGameResourceData;
    GameRequest::BuyShopProduct::RequestData data;
    // For products with a choice, the choice goes along: for a draw the race picked in the popup,
    // for equipment its first hero and bonus. A rune sends 0 as its bonus, and other products send
    // no race from here.
    if (Data()->CanSelectEquipOps(wanted.tag)) {
        if (!IsEquipment(wanted)) {
            data.selectedRaceType = Is(wanted, GameResourceType::Gotcha) ? _selectedRaceType : 0;
        } else {
            data.selectedRaceType = FirstHeroOf(*wanted.item);
            data.selectedHeroBonusType = ItemTypeUtil::IsRune(wanted.item->type) ? 0 : wanted.item->heroBonus;
        }
    }
    // The popup must have turned the wildcard in the clone into the card of one hero. If it is
    // still a wildcard, nothing was chosen and no order goes out; otherwise its race replaces the
    // one set above.
    if (_originalGameResourceData->item && _originalGameResourceData->item->type == ItemTypeUtil::ActorCard_Wildcard) {
        if (wanted.item->type == ItemTypeUtil::ActorCard_Wildcard) return report(false);
        data.selectedRaceType = ItemTypeUtil::ActorCardTypeToRaceType(wanted.item->type);
    }
    data.guildId = Team().guildId;
    data.shopType = _shopSchema->type;
    data.productId = _originalGameResourceData->tag;
    data.buyCnt = _buyCount;
    data.lastResetTime = _lastResetTime;
    data.lastRefreshTime = _lastRefreshTime;
    data.lastOpenTime = _lastOpenTime;
    data.isDiscountFlag = _isDiscountFlag;
    // The first function books the purchase in the shop and gives back what ShopDeals::Buy
    // returns; the second shows it. The second holds the flow, since Present reads its members.
    Send<GameRequest::BuyShopProduct>(report, data, [this](const auto& answer, int64_t now) {
        return ShopDeals::Buy(*_shopSchema, _originalGameResourceData->tag, _buyCount, answer.rewards, Events(), now);
    }, [this, self = shared_from_this(), report](const auto& answer, const auto&) {
        // Shown before the report, so a popup with the content is already open when the caller
        // hears of the success. That popup may report again when it closes.
        Present(report, answer.rewards, answer.gotchaRewardsList);
        report(true);
    });
}

// Goes by the text of the last error, not by the type. True is given when a notice of its own has
// been shown; in the other cases false leaves the error to the caller.
bool BuyShopProductSequence::HandleError(GameResponseType) {
    if (GameClient::Instance().LastErrMsg() != "Shop_OutOfGuildWarRank") return false;
    const ShopRewardGroupData* group = Data() ? Data()->FindGroupDataByProductId(_originalGameResourceData->tag) : nullptr;
    if (!group || !group->unlockCond) return false;
    UIAlert::Show(ShopDescTool::BuildUnlockCondDesc(*group->unlockCond));
    return true;
}

// Runs after the purchase is booked, so nothing here can undo it. Costumes and plain goods get a
// short notice, draws a display that fits their kind.
void BuyShopProductSequence::Present(const ResultCallback& report, const GameResources& rewards, const List<GameResources>& draws) const {
    if (Is(*_originalGameResourceData, GameResourceType::Costume)) return OfferToWear(report);
    if (!Is(*_originalGameResourceData, GameResourceType::Gotcha)) {
        UISoundTable::PlaySound(UISoundType::ItemBuy);
        const bool isTheHouses = _shopSchema->type == int32_t(ShopType::GuildPub);
        return UIAlert::Tell(isTheHouses ? "ui.guild.bought" : "code.buyshopproductsequence.10");
    }
    const GotchaData* gotcha = RowOf::Gotcha(_originalGameResourceData->gotchaId);
    // Without a row there is nothing to show; the rewards are the player's all the same.
    if (!gotcha) return;
    switch (GotchaShowType(gotcha->showType)) {
        case GotchaShowType::Interactive: {
            const auto param = std::make_shared<GotchaPickViewParam>();
            param->gotchaData = gotcha;
            param->shopType = _shopSchema->type;
            param->shopProduct = _originalGameResourceData;
            // This view takes one list, so the rewards of all draws are joined in their order.
            param->rewardDatas = Joined(draws);
            GotchaPickViewParam::Show(param);
            break;
        }
        case GotchaShowType::StraightCard:
            // The race goes along so that another box bought from this popup can start with the
            // same choice.
            UIGotchaCardRewardPopup::Show(_shopSchema->type, _originalGameResourceData, draws, _selectedRaceType,
                                          [report](UIPopupResult) { report(true); });
            break;
        case GotchaShowType::Straight:
            UIGotchaRewardPopup::Show(rewards, draws, &UIRewardPopupUtil::ShowHeroesNext);
            break;
        // Draws of other kinds are given without a display.
        default:
            break;
    }
}

/// A new costume for somebody who is here can be put on at once.
void BuyShopProductSequence::OfferToWear(const ResultCallback& report) const {
    UISoundTable::PlaySound(UISoundType::ItemBuy);
    UIAlert::Tell("code.buyshopproductsequence.9");
    const auto [race, costume] = RaceTypeUtil::SplitRaceAndCostumeType(_originalGameResourceData->raceAndCostume);
    const Ptr<ActorSchema> hero = Team().FindActorByRaceType(race);
    // Nobody here can wear it. It stays bought, and no question is asked.
    if (!hero) return;
    UIMessagePopup::Show(Empty, Localizer::LT("code.buyshopproductsequence.7"), Empty, UIMessagePopup::OwnNo,
                         [report, hero, costume](UIPopupResult result) {
        // Without a yes there is no second report; the purchase itself was reported already.
        if (result != UIPopupResult::Yes) return;
        AskServer<GameRequest::ChangeCostume>({hero->_id, costume}, [=](const auto&) {
            UIAlert::Tell("code.uiactorchangecostumepopup.4");
            // Changed after the server has agreed, so a refused request leaves the hero in his old
            // costume.
            hero->costume = costume;
            report(true);
        });
    });
}

// ---- new goods by hand ----

void ResetShopSequence::Run(int32_t shopType, ResultCallback callback) { StartFlow<ResetShopSequence>(std::move(callback), shopType); }
// Runs the tests that need no question: the shop can be reset by hand, a reset is left, it has a
// price, and the player can pay it.
void ResetShopSequence::PreCheck(ResultCallback report) {
    const ShopData* data = RowOf::Shop(_shopType);
    const Ptr<ShopSchema> shop = Team().FindShopByShopType(_shopType);
    if (!data || !data->CanResetManually() || !shop) return report(false);
    const int32_t used = shop->CalcResetCnt(Now());
    // A limit of -1 is none. With a limit of 3, the resets 0, 1 and 2 used let him go on, and 3
    // refuses.
    if (data->resetData->manuallyResetCnt != -1 && used >= data->resetData->manuallyResetCnt)
        return Refuse(report, "code.resetshopsequence.1");
    // The price depends on how many resets were used, so the count has to be taken before it.
    const Ptr<GameResourceData> cost = data->GetManuallyResetCost(used);
    // A missing price doesn't mean that it is free: without one there is no reset.
    if (!cost || Is(*cost, GameResourceType::None)) return report(false);
    CheckResources(report, {cost});
}
void ResetShopSequence::Ask(ResultCallback report) {
    // Not tested for null here, because PreCheck ends the flow when the team has no such shop.
    const Ptr<ShopSchema> shop = Team().FindShopByShopType(_shopType);
    UIShopResetPopup::Show(_shopType, shop->CalcResetCnt(Now()), [report](UIPopupResult result) { report(result == UIPopupResult::Yes); });
}
void ResetShopSequence::Execute(ResultCallback report) {
    const Ptr<ShopSchema> shop = Team().FindShopByShopType(_shopType);
    // The shop is held by the function, so the new goods go into the same one that was found when
    // the request was sent.
    Send<GameRequest::ResetShop>(report, {Team().guildId, _shopType}, [shop](const auto& answer, int64_t now) {
        return ShopDeals::Reset(*shop, answer.products, now);
    }, [report](const auto&, const auto&) {
        UIAlert::Tell("code.resetshopsequence.2");
        report(true);
    });
}

}  // namespace game
