#include "screens/economy/GotchaPickView.h"

#include <algorithm>

#include "account/economy/GotchaDescTool.h"
#include "account/team/Session.h"
#include "core/MersenneTwister.h"
#include "core/VantorHelper.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/economy/GotchaPopups.h"
#include "screens/economy/GotchaSequences.h"
#include "screens/economy/Orrela.h"
#include "screens/economy/ShopSequences.h"
#include "screens/economy/UILocationInfo.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UILoader.h"
#include "ui/UISpawnPool.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(GotchaPickView, rootCards, gotchaInfo, shopProductInfo, starsOn, labelTitle, switcherIsShopProduct, switcherIsFinishedGotchaAnim,
        switcherIsOpendAllCards, switcherIsOneTime, switcherIsSkippable, switcherHasBonusGotcha)
METHODS(GotchaPickView, OnSkipBtn, OnAutoPickBtn, OnPickOneMoreBtn, Leave)

static const Screen<GotchaPickView> screen({.music = SoundCategory::None, .bar = Bar::None});

namespace {

void Switch(const Ptr<UISwitcherByBool>& switcher, bool value) {
    if (switcher) switcher->Switch(value);
}

// From the middle of the table, in units. Orrela holds the deck at the left.
constexpr float Left = -108, Step = 160, Row = 206;
constexpr Vec3 Deck{-330, -60, 0};
constexpr float Greeting = 0.55f, Between = 0.09f, BeforeBonus = 0.35f;

}  // namespace

void GotchaPickView::ResetPrivateVariables() {
    _cards = _bonusCards = Empty;
    _landed = _turned = _stars = 0;
    _isPickCompleted = _isFinished = false;
}

GotchaPickView::Place GotchaPickView::PlaceOf(size_t index, size_t count, bool isBonus) {
    const float middle = Left + 2 * Step;
    if (isBonus) return {{middle - 140 + 120 * float(index), -206, 0}, 0.62f};
    if (count == 1) return {{middle, 40, 0}, 1.9f};
    const size_t row = index / 5, inRow = std::min<size_t>(count - row * 5, 5);
    const float first = middle - Step * float(inRow - 1) / 2, top = count <= 5 ? 60.0f : 172.0f;
    return {{first + Step * float(index % 5), top - Row * float(row), 0}, 1};
}

void GotchaPickView::OnStartup() {
    const GotchaPickViewParam& param = *Param();
    Switch(switcherIsShopProduct, param.shopProduct != nullptr);
    Switch(switcherIsFinishedGotchaAnim, false);
    Switch(switcherIsOpendAllCards, false);
    Switch(switcherIsOneTime, param.isOneTime);
    Switch(switcherIsSkippable, true);
    Switch(switcherHasBonusGotcha, param.bonusCnt > 0);
    if (labelTitle && param.gotchaData) labelTitle->SetText(GotchaDescTool::BuildName(GotchaID(param.gotchaData->gotchaId)));
    for (const auto& star : starsOn)
        if (star) star->SetActive(false);
    Orrela::Enter(2, AnimationStateType::Action1);

    LayCards(param.rewardDatas, false);
    LayCards(param.bonusRewardDatas, true);
    if (_cards.empty() && _bonusCards.empty()) return Finished();  // there is always a way out
    PickStars();
    UISoundTable::PlaySound(UISoundType::GotchaPickAnim);
    if (!param.skipEffectAndTurnAllCards) return Deal();
    OnSkipBtn();
    OnAutoPickBtn();
}

void GotchaPickView::OnCleanup() {
    for (const auto* cards : {&_cards, &_bonusCards})
        for (const auto& card : *cards)
            if (card) UISpawnPool::Despawn(&card->Object());
    _cards = _bonusCards = Empty;
    Orrela::Leave();
}

// ---- the cards ----

void GotchaPickView::LayCards(const GameResources& rewards, bool isBonus) {
    const Ptr<const Template> prefab = UILoader::LoadPrefab("ui/prefab/UIEffectGotchaCard");
    for (const auto& reward : rewards) {
        GameObject* object = reward && rootCards ? UISpawnPool::Spawn(prefab, rootCards.Get()) : nullptr;
        UIEffectGotchaCard* card = object ? object->Get<UIEffectGotchaCard>() : nullptr;
        if (!card) continue;
        VantorHelper::SetLayer(*object, rootCards->Layer());
        card->SetParam({.isBonusGotcha = isBonus, .playHighlightAnim = true});
        card->SetGameResourceData(reward, Param()->gotchaData ? Param()->gotchaData->gotchaId : 0);
        card->SetTouchBlock(true);
        card->OnTurnEnded.Clear();
        card->OnTurnEnded.Add([this] { CardTurned(); });
        card->OnClickItem.Clear();
        card->OnClickItem.Add([this](const Ptr<GameResourceData>& thing) {
            if (_isPickCompleted) UIGameResourceLocationInfoPopup::Show(thing);
        });
        object->SetActive(false);
        (isBonus ? _bonusCards : _cards).push_back(card);
    }
}

/// Some of the plain cards light a star each as they land.
void GotchaPickView::PickStars() {
    List<size_t> plain = Empty;
    for (size_t i = 0; i < _cards.size(); ++i)
        if (!_cards[i]->IsVeryHighCard()) plain.push_back(i);
    const size_t wanted = std::min({size_t(std::max(0, Param()->bonusCnt)), plain.size(), starsOn.size()});
    Shuffle(MersenneTwister::Instance(), plain);
    for (size_t i = 0; i < wanted; ++i) {
        UIEffectGotchaCardParam param = _cards[plain[i]]->Param();
        param.isBonusAnim = true;
        _cards[plain[i]]->SetParam(param);
    }
}

void GotchaPickView::Deal() {
    for (size_t i = 0; i < _cards.size(); ++i) {
        const Place place = PlaceOf(i, _cards.size(), false);
        _cards[i]->Object().SetActive(true);
        _cards[i]->PlayAppear(Deck, place.at, place.size, Greeting + Between * float(i), [view = Ref<GotchaPickView>(this), i] {
            if (view && !view->_isFinished) view->Landed(i);
        });
    }
    if (_cards.empty()) ShowBonusCards();
}

void GotchaPickView::Landed(size_t index) {
    if (_cards[index]->Param().isBonusAnim && _stars < starsOn.size()) {
        if (GameObject* star = starsOn[_stars++].Get()) {
            star->SetActive(true);
            star->SetLocalScale(1.8f);
            GetWorld().GetTweens().Scale(*star, {1, 1, 1}, {.seconds = 0.3f, .ease = Ease::OutBack});
        }
    }
    if (++_landed == _cards.size()) ShowBonusCards();
}

void GotchaPickView::ShowBonusCards() {
    Switch(switcherIsSkippable, false);
    if (_bonusCards.empty()) return Finished();
    UISoundTable::PlaySound(UISoundType::GotchaAppearBonusCard);
    const auto landed = std::make_shared<size_t>(0);
    for (size_t i = 0; i < _bonusCards.size(); ++i) {
        const Place place = PlaceOf(i, _bonusCards.size(), true);
        _bonusCards[i]->Object().SetActive(true);
        _bonusCards[i]->PlayAppear(Deck, place.at, place.size, BeforeBonus, [view = Ref<GotchaPickView>(this), landed] {
            if (view && !view->_isFinished && ++*landed == view->_bonusCards.size()) view->Finished();
        });
    }
}

/// All lie there: the player may turn them.
void GotchaPickView::Finished() {
    if (std::exchange(_isFinished, true)) return;
    Switch(switcherIsSkippable, false);
    Switch(switcherIsFinishedGotchaAnim, true);
    for (const auto* cards : {&_cards, &_bonusCards})
        for (const auto& card : *cards) card->SetTouchBlock(false);
    if (Param()->shopProduct && shopProductInfo) {
        const auto shop = std::make_shared<UIGameResourceInfoParam>();
        shop->shopType = Param()->shopType;
        shopProductInfo->SetSourceOnly(Param()->shopProduct, shop).Refresh();
    } else if (gotchaInfo) {
        gotchaInfo->SetSource(Param()->gotchaData);
    }
    if (!_cards.empty() || !_bonusCards.empty()) return;
    _isPickCompleted = true;
    Switch(switcherIsOpendAllCards, true);
}

void GotchaPickView::CardTurned() {
    if (++_turned < _cards.size() + _bonusCards.size()) return;
    _isPickCompleted = true;
    Switch(switcherIsOpendAllCards, true);
}

// ---- what the player does ----

void GotchaPickView::OnSkipBtn() {
    if (_isFinished) return;
    UISoundTable::PlaySound(UISoundType::GotchaPickAnimSkip);
    const auto lay = [](const List<Ref<UIEffectGotchaCard>>& cards, bool isBonus) {
        for (size_t i = 0; i < cards.size(); ++i) {
            const Place place = PlaceOf(i, cards.size(), isBonus);
            cards[i]->Object().SetActive(true);
            cards[i]->PlaySkipAnim(place.at, place.size);
        }
    };
    lay(_cards, false);
    lay(_bonusCards, true);
    for (size_t i = 0; i < starsOn.size(); ++i)
        if (starsOn[i]) starsOn[i]->SetActive(int32_t(i) < Param()->bonusCnt);
    Finished();
}

/// Of many cards none is looked at alone. A single great one is.
void GotchaPickView::OnAutoPickBtn() {
    if (!_isFinished || _isPickCompleted) return;
    UISoundTable::PlaySound(UISoundType::GotchaCradAllOpen);
    const bool isSingle = _cards.size() == 1 && !Param()->skipEffectAndTurnAllCards;
    for (const auto* cards : {&_cards, &_bonusCards})
        for (const auto& card : *cards) {
            if (card->CurState() != UIEffectGotchaCard::State::Back) continue;
            UIEffectGotchaCardParam param = card->Param();
            param.playHighlightAnim = isSingle && !param.isBonusGotcha;
            card->SetParam(param);
            card->PlayTurn(false);
        }
}

/// Whoever comes back to these cards finds them turned.
void GotchaPickView::ShowAgainAsItIs() { Param()->skipEffectAndTurnAllCards = true; }

void GotchaPickView::OnPickOneMoreBtn() {
    if (!_isPickCompleted || Param()->isOneTime) return;
    if (Param()->shopProduct) return BuyOneMore();
    if (!Param()->gotchaData) return;
    ShowAgainAsItIs();
    UIGotchaCoinChargePopup::CheckAndShow(Param()->gotchaData, {this, [this](bool canDraw) {
                                                                    if (canDraw) GotchaSequence::Run(Param()->gotchaData, {});
                                                                }});
}

void GotchaPickView::BuyOneMore() {
    if (Param()->shopProduct->stock < 1) return UIAlert::Show(Localizer::LT("code.uibuyshopproductcmd.1"));
    const Ptr<ShopSchema> shop = Session::Instance().Team().FindShopByShopType(Param()->shopType);
    const Ptr<GameResourceData> product = shop ? shop->GetProductByProductId(Param()->shopProduct->tag) : nullptr;
    if (!product) return;
    ShowAgainAsItIs();
    BuyShopProductSequence::Run(shop, product, {});
}

void GotchaPickView::Leave() { ViewLoader::Instance().BackToPrev(); }

}  // namespace game
