/*
 * Lets the player try costumes on the selected hero, change into one or buy it. The wardrobe holds
 * the choice, and its events lead to TryOn and ShowOffer, which set the switchers and the price,
 * while TryOn also dresses the background figure. Buying runs from BuyCostume, through a shop
 * refresh if one is due, to OpenPurchase. Two fields of Param() carry a costume, and a wish to buy
 * it, over to the next OnSelectedActor.
 */
#include "screens/hero/HeroViewContextCostume.h"

#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/RaceUtil.h"
#include "data/ShopRecords.h"
#include "engine/object/Members.h"
#include "screens/economy/ShopSequences.h"
#include "screens/hero/HeroSequences.h"
#include "server/AskServer.h"
#include "server/requests/ShopRequests.h"
#include "showcase/Reaction.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(HeroViewContextCostume, wardrobe, infoPrice, switcherIsWorn, switcherIsOwned, switcherBuyButton)
METHODS(HeroViewContextCostume, OnChangeCostume, OnBuyCostume, ChangeOrientationPortrait)

void HeroViewContextCostume::OnStartup() {
    if (!wardrobe) return;
    wardrobe->ChosenEvent.Add(this, [this] { TryOn(); });
    wardrobe->TimeIsUpEvent.Add(this, [this] { ShowOffer(); });
}

// Undoes OnStartup: the handlers hold a bare `this`, so they must be gone before this object is.
void HeroViewContextCostume::OnCleanup() {
    if (!wardrobe) return;
    wardrobe->ChosenEvent.RemoveAllOf(this);
    wardrobe->TimeIsUpEvent.RemoveAllOf(this);
    wardrobe->Clear();
}

void HeroViewContextCostume::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    // Taking the value resets it to -1, so a remembered costume is used for one call and doesn't
    // carry over to the next hero.
    if (wardrobe) wardrobe->Show(hero, std::exchange(Param()->startupSelectedCostumeType, -1));
    // Has to follow Show, because BuyCostume works on what the wardrobe has chosen.
    if (std::exchange(Param()->showBuyPopupImmediately, false)) BuyCostume(false);
}

void HeroViewContextCostume::TryOn() {
    const Ptr<ActorSchema> hero = Hero(), dressed = wardrobe->TriedOn();
    if (!hero || !dressed) return;
    Switch(switcherIsWorn, dressed->costume == hero->costume);
    Switch(switcherIsOwned, !wardrobe->Chosen()->isLocked);
    ShowOffer();
    View()->ChangeBackgroundActor(dressed, false, true);
}

/// What the chosen one costs now, where it is sold.
void HeroViewContextCostume::ShowOffer() {
    const Ptr<UIActorCostumeInfoSource> costume = wardrobe->Chosen();
    if (!costume) return;
    const auto [sold, product] = ItemRows().FindCostumeShopProductData(costume->raceType, costume->costumeType);
    if (infoPrice && product && product->price)
        infoPrice->SetSource(GameResourceDataUtil::MakePointCost(GameResourceType(product->price->type),
                                                                 UIActorCostumeInfo::GetPrice(sold, product, Now())));
    // A group with neither start nor end is on sale without limit. With a start of 0 and an end of
    // 500, the first test fails and IsInSaleTime decides.
    const bool isSold = sold && ((!sold->startTime && !sold->endTime) || UIActorCostumeInfo::IsInSaleTime(sold, Now()));
    Switch(switcherBuyButton, costume->isLocked && isSold);
}

void HeroViewContextCostume::OnChangeCostume() {
    const Ptr<ActorSchema> hero = Hero();
    if (!hero || !wardrobe || !wardrobe->Chosen()) return;
    // The result can arrive when the view is gone, hence the second test.
    ChangeCostumeSequence::Run(hero, wardrobe->Chosen()->costumeType, {this, [this](bool done) {
        if (!done || !View()) return;
        UIAlert::Tell("code.uiactorchangecostumepopup.4");
        if (Character* figure = View()->ViewBackgroundCharacter()) React(*figure, AnimationStateType::Tactics1, true);
    }});
}

void HeroViewContextCostume::OnAccountChanged() {
    if (!wardrobe) return;
    wardrobe->Refresh();
    if (!Hero() || !wardrobe->TriedOn()) return;
    // The hero's costume or the lock may have changed with the account, so both switchers are set
    // anew; the background figure is left as it is.
    Switch(switcherIsWorn, wardrobe->TriedOn()->costume == Hero()->costume);
    Switch(switcherIsOwned, !wardrobe->Chosen()->isLocked);
    ShowOffer();
}

void HeroViewContextCostume::ChangeOrientationPortrait() {
    // Captures the param and not `this`, so the choice made there is kept for OnSelectedActor.
    if (wardrobe) wardrobe->LookCloser([param = Param()](int32_t costume) { param->startupSelectedCostumeType = costume; });
}

/// The wardrobe's counter sells what was laid out for the company today.
void HeroViewContextCostume::BuyCostume(bool checkTime) {
    const Ptr<UIActorCostumeInfoSource> chosen = wardrobe ? wardrobe->Chosen() : nullptr;
    if (!Hero() || !chosen) return;
    const ShopRewardGroupData* sold = ItemRows().FindCostumeShopProductData(chosen->raceType, chosen->costumeType).groupData;
    if (checkTime && sold && sold->startTime && sold->endTime && !UIActorCostumeInfo::IsInSaleTime(sold, Now()))
        return UIAlert::Refuse("code.heroviewcontextcostume.3");
    const Ptr<ShopSchema> shop = Team().FindShopByShopType(int32_t(ShopType::Costume));
    if (!ShopSchemaUtil::DoesShopNeedRefresh(int32_t(ShopType::Costume), shop.get(), Now())) return OpenPurchase();
    // The new shop is stored even if this screen has gone, and before OpenPurchase, which looks
    // the shop up again.
    AskServer<GameRequest::RefreshShop>({Empty, int32_t(ShopType::Costume)},
                                        [self = Ref<HeroViewContextCostume>(this)](const auto& answer) {
        Team().SetShop(answer.newShop);
        if (self && self->View()) self->OpenPurchase();
    });
}

void HeroViewContextCostume::OpenPurchase() {
    const Ptr<ShopSchema> shop = Team().FindShopByShopType(int32_t(ShopType::Costume));
    const Ptr<UIActorCostumeInfoSource> chosen = wardrobe->Chosen();
    if (!shop || !chosen) return;
    // Race and costume type are joined into one number because the shop's products are matched by
    // that.
    const int32_t wanted = RaceTypeUtil::BuildRaceAndCostumeType(chosen->raceType, chosen->costumeType);
    for (const auto& product : shop->products) {
        if (!product || product->type != int32_t(GameResourceType::Costume) || product->raceAndCostume != wanted) continue;
        const auto bought = [this, costume = chosen->costumeType](bool done) {
            if (done && Hero()) wardrobe->Show(Hero(), costume);
        };
        // The first match ends the search; without one nothing opens. The last callback sets both
        // fields, so that the next OnSelectedActor shows this costume and goes on to buy it
        // without the sale time check.
        return BuyShopProductSequence::Run(shop, product, {this, bought}, [param = Param(), costume = chosen->costumeType] {
            param->startupSelectedCostumeType = costume;
            param->showBuyPopupImmediately = true;
        });
    }
}

/// What he only tried on goes back.
void HeroViewContextCostume::OnExit() {
    const Ptr<ActorSchema> hero = Hero();
    // If the hero wears 2 and 5 is chosen, the figure is dressed in 2 again; if both are 2,
    // nothing needs to change.
    if (hero && wardrobe && wardrobe->Chosen() && wardrobe->Chosen()->costumeType != hero->costume)
        View()->ChangeBackgroundActor(hero, false, true);
}

}  // namespace game
