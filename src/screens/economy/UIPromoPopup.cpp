/*
 * Runs the promotions as a chain of popups and takes the player from a poster to what it
 * advertises. ShowSequentially filters the list once and gives it to ShowFrom, which opens the
 * popup for one index and goes on to the next when that one closes with Yes. Any other result ends
 * the chain, and the callback hears false. Two marks limit repetition: a time in TeamCache for the
 * whole round, and a mark for today in TeamSaveData for a single promotion, stored under KeyOf.
 */
#include "screens/economy/UIPromoPopup.h"

#include "account/economy/CashShopProductSchemaUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/NotificationRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "platform/PlatformPlugin.h"
#include "screens/camp/CampViewParam.h"
#include "screens/parts/economy/ShopViewParam.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UINetPicture.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIPromoPopup, texImage, infoCashShopProduct, labelTitles, labelSubTitles, labelEndTime, switcherIsProduct)
METHODS(UIPromoPopup, OnAction, OnClickHideToday)

namespace {

// The filter, the layout and the click all compare a promotion's action with this, so they agree
// on what counts as a product.
constexpr const char* Product = "OpenProductPopup";

const EnterMainViewsUtil::Greets greeting(EnterMainViewsUtil::Greeting::Promos, [](const EnterMainViewsUtil::Answer& answer,
                                                                                   Func<void(bool)> done) {
    const auto* camp = ViewLoader::Instance().GetViewParam<CampViewParam>(ViewType::CampView);
    // The answer is true although nothing was shown, so the greetings after this one still get
    // their turn.
    if (!camp || !camp->isBackFromPage) return done(true);  // first he sees his own fire
    // Whatever the player did with them, the next greeting comes, unless he has gone on.
    UIPromoPopup::ShowSequentially(answer.promos, [done](bool) { done(ViewLoader::Instance().CurrentViewType() == ViewType::CampView); });
});

/// Several may have no picture: then what they lead to tells them apart.
String KeyOf(const PromoActionData& promo) { return promo.imageUrl.empty() ? String(promo.action + promo.param) : promo.imageUrl; }

bool IsWorthShowing(const PromoActionData& promo) {
    const auto state = [&] { return CashShopProductSchemaUtil::GetSaleState(promo.param.View(), Team(), Now()); };
    // The state is a lambda because param names a product only for this action; for the others the
    // lookup is never made.
    if (promo.action == Product && state() != CashShopSaleState::Ok) return false;
    // Must ask with the same key that ShowFrom and OnClickHideToday store, or a hidden promotion
    // would come back.
    return Session::Instance().TeamSaveData()->ShouldShowPromoPopup(KeyOf(promo));
}

/// "banner/summer_sale.png" has its words below "summer_sale".
String BannerKey(const String& imageUrl) {
    // Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole name is kept.
    std::string name = imageUrl.substr(imageUrl.rfind('/') + 1);
    if (const size_t dot = name.rfind('.'); dot != name.npos) name.resize(dot);
    return name;
}
/// Empty where nobody has written any.
String WordsOf(const String& key) {
    // A text equal to its key counts as missing, so a label stays blank instead of showing
    // "summer_sale_ImageBanner_Title2".
    const String text = Localizer::LT(key);
    return text == key ? String(Empty) : text;
}

}  // namespace

void UIPromoPopup::ShowSequentially(const List<Ptr<PromoActionData>>& promos, Func<void(bool)> callback) {
    if (promos.IsNull()) return callback(true);
    TeamCache& cache = *Session::Instance().TeamCache();
    const int64_t now = Now(), last = cache.LastShownPromoPopupTime;
    const bool isSameDay = TimeUtil::GetServerDateTime(last).Midnight() == TimeUtil::GetServerDateTime(now).Midnight();
    // Both must hold to skip the round. With a delay of three hours, a round at 10:00 blocks one
    // at 12:00, but one at 23:00 doesn't block 00:30, because the server's day has changed.
    if (isSameDay && now - last < NotificationRows().showPromoPopupDelay) return callback(true);
    // Stamped before the filter runs, so a round in which nothing passes starts the delay as well.
    cache.LastShownPromoPopupTime = now;
    const auto shown = std::make_shared<List<Ptr<PromoActionData>>>(Empty);
    for (const auto& promo : promos)
        if (promo && IsWorthShowing(*promo)) shown->push_back(promo);
    ShowFrom(shown, 0, callback);
}

void UIPromoPopup::ShowFrom(const Ptr<List<Ptr<PromoActionData>>>& promos, size_t index, const Func<void(bool)>& callback) {
    if (index == promos->size()) return callback(true);
    // The list and the callback are captured by value, since the references passed in are gone by
    // the time the popup closes.
    auto* popup = UIPopupBase::Show<UIPromoPopup>("Ui/Popup/PromoPopup", [promos, index, callback](UIPopupResult result) {
        if (result == UIPopupResult::Yes) ShowFrom(promos, index + 1, callback);
        else callback(false);
    });
    if (!popup) return callback(false);
    popup->Init((*promos)[index]);
    Session::Instance().TeamSaveData()->DisablePromoPopupToday(KeyOf(*(*promos)[index]));  // whoever signs in again has seen it
}

void UIPromoPopup::Init(const Ptr<PromoActionData>& promo) {
    _promo = promo;
    UINetPicture::Show(texImage, promo->imageUrl);
    // Stays null when the product has no row; the popup then looks like a plain poster.
    const CashShopProductData* product = promo->action == Product ? ItemRows().FindCashShopProductData(promo->param.View()) : nullptr;
    Switch(switcherIsProduct, product != nullptr);
    if (product && infoCashShopProduct) infoCashShopProduct->SetSource(product);
    const String key = BannerKey(promo->imageUrl);
    // Labels count from 1 in the keys, so the second title reads "..._Title2". A product or an
    // empty key blanks them all.
    const auto write = [&key, product](const List<Ref<UILabel>>& labels, const char* format) {
        for (size_t i = 0; i < labels.size(); ++i)
            if (labels[i]) labels[i]->SetText(product || key.empty() ? String(Empty) : WordsOf(Format(format, key, i + 1)));
    };
    write(labelTitles, "{0}_ImageBanner_Title{1}");
    write(labelSubTitles, "{0}_ImageBanner_SubTitle{1}");
    write({labelEndTime}, "{0}_ImageBanner_EndTime");
}

void UIPromoPopup::OnAction() {
    const String action = _promo->action, param = _promo->param;
    ViewLoader& views = ViewLoader::Instance();
    if (action == "CostumeShop") {
        No();
        const auto shop = std::make_shared<ShopViewParam>();
        shop->startupMode = "Costume";
        views.Push(ViewType::ShopView, shop);
    } else if (action == Product && !param.empty()) {
        // The product popup may outlive this one, hence the Ref. Its Yes becomes ours and lets the
        // next promotion come.
        UICashShopProductPopup::Show(param, [self = Ref<UIPromoPopup>(this)](UIPopupResult result) {
            if (self && result == UIPopupResult::Yes) self->Yes();
        });
    } else if (action == "MoveToPackageShop") {
        // Asked before No(), so the poster stays open and the chain unbroken while that shop is
        // closed.
        if (!UICashShopProductPopup::IsShopOpen(CashShopProductType::Special)) return;
        No();
        views.Push(ViewType::PackageShopView);
    } else if (action == "OpenGoldShopPopup") {
        Ways::specialShop("Gold", nullptr);
    } else if (action == "OpenEnergyShopPopup") {
        Ways::specialShop("Energy", nullptr);
    } else if (action == "OpenURL" && !param.empty()) {
        OpenAddress(param);
    }
}

void UIPromoPopup::OnClickHideToday() {
    Session::Instance().TeamSaveData()->DisablePromoPopupToday(KeyOf(*_promo));
    Close();
}

}  // namespace game
