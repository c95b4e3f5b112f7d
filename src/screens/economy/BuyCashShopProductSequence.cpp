#include "screens/economy/BuyCashShopProductSequence.h"

#include <algorithm>

#include "account/economy/CashShopProductSchemaUtil.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "engine/base/Hook.h"
#include "engine/json/Json.h"
#include "screens/item/ItemSelectionPopups.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "screens/social/ConfirmMailSequence.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/ShopRequests.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"

namespace game {
namespace {

using Util = CashShopProductSchemaUtil;

/// Takes the answer into the account, and gives the letters that are new.
List<Ptr<MailSchema>> Take(const GameRequest::BuyCashShopProduct::ResponseData& answer, const String& productId) {
    // Gathered before the answer is applied: once the account holds these letters, none of them
    // would count as new.
    List<Ptr<MailSchema>> fresh = Empty;
    for (const auto& mail : answer.newMails)
        if (mail && !FindRecord(Team().mails, &MailSchema::_id, mail->_id)) fresh.push_back(mail);
    const int64_t now = GameClient::Instance().LastTimestamp();
    CashShopAccumEventSchemaUtil::Renew(Team(), now);
    ApplyAnswer(answer);
    // Written after Renew and ApplyAnswer, so that the points of the answer are the ones that
    // stay.
    if (Team().cashShopAccumEvent) Team().cashShopAccumEvent->accumPoint = answer.accumPoint;
    const CashShopProductData* product = ItemRows().FindCashShopProductData(productId.View());
    if (product && product->unlockSeasonPassType > 0) SeasonPassUtil::Unlock(Team(), product->unlockSeasonPassType, now);
    // The caller gets the account's own objects where they exist, so that a later change to a
    // letter isn't made on a stray twin.
    for (auto& mail : fresh)  // the account may have taken a copy
        if (const auto own = FindRecord(Team().mails, &MailSchema::_id, mail->_id)) mail = own;
    return fresh;
}

bool IsInBox(const String& productId) {
    return std::ranges::any_of(Team().mails, [&productId](const Ptr<MailSchema>& mail) {
        // Letters that carry no shop reward give null here and are passed over.
        const Ptr<CashShopRewardMailData> about = CashShopRewardMailData::Of(*mail);
        return about && about->productId == productId;
    });
}

void TellWhereItIs(const String& productId) {
    const CashShopProductData* product = ItemRows().FindCashShopProductData(productId.View());
    if (product) UIAlert::Tell("ui.market.inmail", Localizer::LT(product->dispName));
}

// ---- receipts that the server hasn't taken yet, as this device keeps them: there may be several ----

struct Paid {
    String product, receipt;
    int32_t race = 0;
};
List<Paid> KeptReceipts() {
    List<Paid> kept = Empty;
    const String text = Session::Instance().TeamSaveData()->StoreReceipt();
    // Nothing saved and text that can't be parsed both end as an empty list.
    const Ptr<const Json> json = text.empty() ? nullptr : Json::Parse(text.View());
    if (!json) return kept;
    for (const Json& paid : *json) kept.push_back({String(paid["product"].Text()), String(paid["receipt"].Text()), paid["race"].Int()});
    return kept;
}
/// Of what has been paid and hasn't come yet; empty: there is none.
String WaitingReceipt(const String& productId) {
    const List<Paid> all = KeptReceipts();
    // The first match wins, so with two receipts for one product the one that was kept earlier is
    // used.
    const auto paid = std::ranges::find(all, productId, &Paid::product);
    return paid == all.end() ? String(Empty) : paid->receipt;
}
void KeepReceipts(const List<Paid>& all) {
    JsonWriter json;
    json.BeginList();
    for (const Paid& paid : all)
        json.BeginObject().Name("product").Text(paid.product).Name("receipt").Text(paid.receipt).Name("race").Int(paid.race).EndObject();
    // An empty list is saved as an empty string, not as "[]", which KeptReceipts takes for none
    // without parsing.
    Session::Instance().TeamSaveData()->SetStoreReceipt(all.empty() ? String(Empty) : String(json.EndList().Take()));
}
void ForgetReceipt(const String& receipt) {
    List<Paid> kept = KeptReceipts();
    // Goes by the receipt and not by the product, so other payments for the same product stay.
    std::erase_if(kept, [&](const Paid& paid) { return paid.receipt == receipt; });
    KeepReceipts(kept);
}

// Being built at file scope, this hooks in before anybody enters the main views, and each arrival
// then tries the leftovers again.
const Fills arrivals([] {
    EnterMainViewsUtil::onEntered().Add([](const EnterMainViewsUtil::Arrival&) { BuyCashShopProductSequence::HandInLeftOver(); });
});

}  // namespace

void BuyCashShopProductSequence::Run(const String& productId, ResultCallback callback) {
    StartFlow<BuyCashShopProductSequence>(std::move(callback), productId);
}

void BuyCashShopProductSequence::PreCheck(ResultCallback report) {
    using enum CashShopSaleState;
    const CashShopSaleState state = Util::GetSaleState(_productId.View(), Team(), Now());
    // These three states mean that the offer itself isn't there now; other refusals get the second
    // text.
    const bool isOver = state == NoProductData || state == Preparing || state == Expired;  // while he looked at it
    if (state != Ok) return Refuse(report, isOver ? "code.uicashshopproductpopup.1" : "code.uibuyshopproductcmd.1");
    // Without a wild card no hero has to be named, and _race stays 0.
    if (!Util::HasActorCardWildCard(_productId.View())) return report(true);
    List<int32_t> races = Empty;
    for (const auto& [race, data] : ActorRows().raceDataMap)
        if (Util::DoesSupportActorRaceTypeForActorCardWildCard(race)) races.push_back(race);
    // Sorted, so that the popup's order doesn't hang on that of the map.
    std::ranges::sort(races);
    // The popup answers later; the shared pointer keeps this sequence alive until then, because
    // the answer is stored in it.
    const auto self = std::static_pointer_cast<BuyCashShopProductSequence>(shared_from_this());
    UIItemActorCardSelectionPopup::Show(races, [self, report](int32_t race) {
        self->_race = race;
        // Race 0 stands for no choice and ends the purchase.
        report(race != 0);
    }, Localizer::LT("ui.market.whosecards"));
}

void BuyCashShopProductSequence::Ask(ResultCallback report) {
    // With a receipt waiting there is nothing left to pay, so no price is asked about either.
    if (askStore || !WaitingReceipt(_productId).empty()) return report(true);  // a real one asks by itself
    // Dereferenced unchecked: PreCheck has refused an id without product data.
    const CashShopProductData& product = *ItemRows().FindCashShopProductData(_productId.View());
    Question(report, "ui.market.trial", Localizer::LT(product.dispName), PriceOf(product));
}

String BuyCashShopProductSequence::PriceOf(const CashShopProductData& product) {
    const String listed = Format("StorePrice_{0}", product.dispPrice);
    return !askStore && Localizer::Contains(listed.View()) ? Localizer::LT(listed.View()) : product.dispPrice;
}

void BuyCashShopProductSequence::Execute(ResultCallback report) {
    // Holds copies and not the sequence, since a store may answer much later. An empty receipt
    // means that nothing was bought.
    const auto bought = [productId = _productId, race = _race, report](const String& receipt) {
        if (receipt.empty()) return report(false);
        // Taking it out before it is added again keeps one entry for each receipt, now with the
        // race chosen this time.
        ForgetReceipt(receipt);  // the store gives the same one again as long as it isn't handed in
        List<Paid> kept = KeptReceipts();
        kept.push_back({productId, receipt, race});
        // Saved before the server is asked: if the game closes or the line breaks during HandIn,
        // the receipt is still here for the next arrival.
        KeepReceipts(kept);
        HandIn(productId, receipt, race, [receipt, report](bool done) {
            // HandIn drops the receipt when it is settled, so one that is still kept after a
            // failure is one that will be tried again. Only then is the player told to expect it
            // later.
            if (!done && std::ranges::count(KeptReceipts(), receipt, &Paid::receipt))
                UIMessagePopup::Show(Localizer::LT("ui.market.later"), nullptr);
            report(done);
        });
    };
    // A kept receipt skips the store and goes the same way as a new one. Say the answer to the
    // first try was lost: buying the product again hands in the old receipt, and no second payment
    // is made.
    if (const String paid = WaitingReceipt(_productId); !paid.empty()) return bought(paid);  // nobody pays twice for it
    if (askStore) return askStore(_productId, bought);
    AskServer<GameRequest::BuyAtStandInStore>({_productId}, [bought](const auto& answer) { bought(answer.receipt); },
                                              [bought](GameResponseType type) {
        const bool hasNoStore = type == GameResponseType::NotFound;
        if (hasNoStore) UIAlert::Refuse("ui.market.nostore");
        // The empty receipt makes bought report a failure, so the flow ends here as well.
        bought(Empty);
        return hasNoStore;
    });
}

// Static and fed by its arguments alone, so that it also works for leftovers, when no sequence is
// running.
void BuyCashShopProductSequence::HandIn(const String& productId, const String& receipt, int32_t race, const ResultCallback& report) {
    AskServer<GameRequest::BuyCashShopProduct>({receipt, race}, [productId, receipt, report](const auto& answer) {
        ForgetReceipt(receipt);
        const List<Ptr<MailSchema>> letters = Take(answer, productId);
        const auto isMoney = [](const Ptr<MailSchema>& mail) { return Util::IsPlainMoney(*mail); };
        // Plain money is collected at once instead of waiting in the mail. One letter with
        // anything else sends all of them to the box. The check for empty is needed, as all_of is
        // true for an empty list.
        if (!letters.empty() && Util::GoesIntoPurse(productId.View()) && std::ranges::all_of(letters, isMoney))
            return ConfirmMailSequence::Run(letters, report);
        if (!letters.empty()) TellWhereItIs(productId);
        report(true);
    }, [productId, receipt, report](GameResponseType type) {
        // It has been handed in before, and its answer got lost: whoever paid is told where to look.
        const bool hasCome = type == GameResponseType::SpecifiedError && GameClient::Instance().LastErrMsg() == "Shop_NoReceipt";
        // Otherwise this receipt would be handed in, and turned down, on every arrival.
        if (hasCome) ForgetReceipt(receipt);
        if (hasCome && IsInBox(productId)) TellWhereItIs(productId);
        // Still a failure to the caller, even if the goods lie in the box, since this request
        // brought nothing.
        report(false);
        return hasCome;
    });
}

void BuyCashShopProductSequence::HandInLeftOver() {
    // KeptReceipts gives a list of its own, so HandIn may rewrite the saved one while this loop
    // runs.
    for (const Paid& paid : KeptReceipts()) HandIn(paid.product, paid.receipt, paid.race, {});
}

}  // namespace game
