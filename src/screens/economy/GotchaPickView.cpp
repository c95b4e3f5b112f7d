/*
 * Lets the player watch a draw being laid out and turn its cards. OnStartup hands the rewards to
 * effectGotcha; known cards are then laid and turned at once, while new ones wait for the amber
 * scene, a chain of tweens from ShowAmber over BurstAmber to Deal. Finished follows when the cards
 * lie there, and the handler for the last turned card sets _isPickCompleted. That flag decides
 * whether the player may go back, push another view or draw again. The chain's timers belong to
 * the view, so a skip or the cleanup can cancel them.
 */
#include "screens/economy/GotchaPickView.h"

#include "account/economy/GotchaDescTool.h"
#include "account/hero/ThingUse.h"
#include "account/team/Session.h"
#include "data/HeroRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/economy/GotchaPopups.h"
#include "screens/economy/GotchaSequences.h"
#include "screens/economy/Orrela.h"
#include "screens/economy/ShopSequences.h"
#include "screens/progress/UIAchievementAlert.h"
#include "showcase/ViewBackgroundManager.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"
#include "ui/resource/ResourceLook.h"

namespace game {

MEMBERS(GotchaPickView, effectGotcha, gotchaInfo, shopProductInfo, starsOn, labelTitle, labelAbout, sprFlash, switcherIsShopProduct,
        switcherIsFinishedGotchaAnim, switcherIsOpendAllCards, switcherIsOneTime, switcherIsSkippable, switcherHasBonusGotcha)
METHODS(GotchaPickView, OnSkipBtn, OnAutoPickBtn, OnPickOneMoreBtn, Leave)

static const Screen<GotchaPickView> screen({.music = SoundCategory::None, .bar = Bar::None});

namespace {

// Seconds. The first card lies there within three.
constexpr float HerGesture = 0.9f, Sleeping = 1.1f, Waking = 0.12f;
constexpr Color Dark{0.02f, 0.02f, 0.06f, 1}, Bright{1, 0.96f, 0.85f, 1};

}  // namespace

// Cards drawn from this very screen replace those that lie there, so a row of draws leaves one
// view on the stack and Leave goes back to where the first draw began.
void GotchaPickViewParam::Show(const Ptr<GotchaPickViewParam>& cards) {
    UIEffectGotcha::KeepInMind({cards->rewardDatas, cards->bonusRewardDatas});  // also on the way to her
    ViewLoader& views = ViewLoader::Instance();
    if (views.CurrentViewType() == ViewType::GotchaPickView) views.ChangeCurrent(ViewType::GotchaPickView, cards);
    else views.Push(ViewType::GotchaPickView, cards);
}

void GotchaPickView::ResetPrivateVariables() {
    _amber = nullptr;
    _isPickCompleted = false;
}

void GotchaPickView::OnStartup() {
    UIAchievementAlert::Suppress(*this);  // nothing slides over the cards, nor over her face
    const GotchaPickViewParam& param = *Param();
    Switch(switcherIsShopProduct, param.shopProduct != nullptr);
    Switch(switcherIsFinishedGotchaAnim, false);
    Switch(switcherIsOpendAllCards, false);
    Switch(switcherIsOneTime, param.isOneTime);
    Switch(switcherIsSkippable, true);
    Switch(switcherHasBonusGotcha, false);
    if (labelTitle && param.gotchaData) labelTitle->SetText(GotchaDescTool::BuildName(GotchaID(param.gotchaData->gotchaId)));
    if (sprFlash) sprFlash->Object().SetActive(false);
    Write(labelAbout, Empty);  // of the card before

    const bool isKnown = param.skipEffectAndTurnAllCards;
    Orrela::Enter(isKnown ? Orrela::BesideCards : Orrela::OnHer, AnimationStateType::Action1);
    // Finished sees the missing effect and declares the pick completed, otherwise CheckWhenBack
    // would hold the player here.
    if (!effectGotcha) return Finished();  // there is always a way out
    effectGotcha->starsOn = starsOn;
    // Both events are cleared first, so a second startup with the same effect doesn't leave two
    // handlers that would each run.
    effectGotcha->OnNotSkippable.Clear();
    effectGotcha->OnNotSkippable.Add(this, [this] { Switch(switcherIsSkippable, false); });
    effectGotcha->OnAllCardsTurnComplete.Clear();
    effectGotcha->OnAllCardsTurnComplete.Add(this, [this] {
        _isPickCompleted = true;
        Param()->skipEffectAndTurnAllCards = true;  // whoever comes back to these cards finds them turned
        Switch(switcherIsOpendAllCards, true);
        TellOfTheOnlyOne();
    });
    effectGotcha->Lay({param.rewardDatas, param.bonusRewardDatas, param.bonusCnt, param.gotchaData ? param.gotchaData->gotchaId : 0},
                      [self = Ref<GotchaPickView>(this)] {
        if (self) self->Finished();
    });
    if (effectGotcha->Count() == 0) return effectGotcha->Skip();
    // Known cards come without flash, amber or sound. Skip has to come before OnAutoPickBtn: cards
    // are turned once they lie.
    if (isKnown) {
        ShowTable(0);
        effectGotcha->Skip();
        return OnAutoPickBtn();
    }
    UISoundTable::PlaySound(UISoundType::GotchaPickAnim);
    Orrela::TurnCard();
    // With the amber it takes 0.9 + 1.1 + 0.12 = 2.12 seconds from here to Deal; without it
    // ShowAmber deals after 0.9.
    GetWorld().GetTweens().After(this, HerGesture, [this] { ShowAmber(); });
}

void GotchaPickView::OnCleanup() {
    UIAchievementAlert::Unsuppress(*this);
    // Before the amber goes: a step still waiting would otherwise run in a view that is being
    // left.
    GetWorld().GetTweens().CancelAllOf(this);
    UISoundTable::StopSound(UISoundType::GotchaPickAnim);
    if (_amber) _amber->Destroy();
    if (effectGotcha) effectGotcha->Clear();
    ViewBackgroundManager::Leave();  // some cards are turned far from her tent
}

// ---- the way to the cards ----

/// Something sleeps in it, and doesn't like what she has just turned.
void GotchaPickView::ShowAmber() {
    _amber = Orrela::LayAmber();
    if (!_amber) return Deal();
    Orrela::LookThrough(Orrela::OnCushion);
    Flash(Dark, 0.3f);
    Tweens& tweens = GetWorld().GetTweens();
    // It rocks three degrees to either side, 0.055 seconds a swing, and begins at 0.35, just after
    // the dark flash of 0.3 has faded.
    tweens.Run(_amber.Get(), -3, 3, {.seconds = 0.055f, .delay = 0.35f, .ease = Ease::InOutSine, .times = 0, .thereAndBack = true},
               [lump = _amber.Get()](float angle) { lump->SetLocalAngles({0, 0, angle}); });
    // It swells for 1.1 - 0.3 = 0.8 seconds after a delay of 0.3, so it is largest in the moment
    // when BurstAmber is due.
    tweens.Scale(*_amber, {1.25f, 1.25f, 1.25f}, {.seconds = Sleeping - 0.3f, .delay = 0.3f, .ease = Ease::InCubic});
    tweens.After(this, Sleeping, [this] { BurstAmber(); });
}
void GotchaPickView::BurstAmber() {
    if (_amber) _amber->Destroy();
    Orrela::BurstAmber();
    GetWorld().GetTweens().After(this, Waking, [this] { Deal(); });
}
void GotchaPickView::Deal() {
    ShowTable(0.45f);
    if (effectGotcha) effectGotcha->PlayAnim();
}

// Zero stands for no flash, as for known cards; Deal asks for 0.45 seconds and a skip for 0.3. The
// bonus switch is set here and not at the start, so it tells of no bonus before the table is seen.
void GotchaPickView::ShowTable(float flash) {
    Orrela::LookThrough(Orrela::BesideCards);
    Switch(switcherHasBonusGotcha, Param()->bonusCnt > 0);
    Write(labelAbout, Empty);
    if (flash > 0) Flash(Bright, flash);
}

/// Covers a change of place, and goes.
void GotchaPickView::Flash(Color color, float seconds) {
    if (!sprFlash) return;
    sprFlash->Object().SetActive(true);
    sprFlash->SetColor(color);
    // The tween belongs to the sprite and holds no pointer to the view. InQuad fades slowly at
    // first: halfway through, alpha is still 1 - 0.25 = 0.75.
    GetWorld().GetTweens().Run(sprFlash.Get(), 1, 0,
                               {.seconds = seconds, .ease = Ease::InQuad, .done = [flash = sprFlash] { flash->Object().SetActive(false); }},
                               [flash = sprFlash](float alpha) { flash->SetAlpha(alpha); });
}

/// All lie there: the player may turn them.
void GotchaPickView::Finished() {
    Switch(switcherIsSkippable, false);
    Switch(switcherIsFinishedGotchaAnim, true);
    if (Param()->shopProduct && shopProductInfo) {
        const auto shop = std::make_shared<UIGameResourceInfoParam>();
        shop->shopType = Param()->shopType;
        shopProductInfo->SetSourceOnly(Param()->shopProduct, shop).Refresh();
    } else if (gotchaInfo) {
        gotchaInfo->SetSource(Param()->gotchaData);
        AwaitFreeCard();
    }
    // With an effect the pick is completed by turning the last card. Without one nobody can turn
    // any, so it is completed here.
    if (effectGotcha) return;
    _isPickCompleted = true;
    UIEffectGotcha::KeepInMind({});
    Switch(switcherIsOpendAllCards, true);
}

/// The next one may cost nothing by the time that he takes it.
void GotchaPickView::AwaitFreeCard() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    times.Clear();
    const GotchaData* gotcha = Param()->gotchaData;
    if (!gotcha || !gotcha->freePickCntResetPlan) return;
    // KeepRunning leaves the timer on after the first new period. It refreshes gotchaInfo
    // unchecked, since Finished calls this only where there is one.
    times.SetPlanStartTime("FreeCard", TimeEventPriority::Medium, gotcha->freePickCntResetPlan).SetOnTime([this](int64_t) {
        gotchaInfo->Refresh();
        return TimeEventOnTimeResult::KeepRunning;
    });
}

/// What it is for. Of many each tells it when it is touched.
void GotchaPickView::TellOfTheOnlyOne() {
    const GameResources& drawn = Param()->rewardDatas;
    if (drawn.size() != 1) return;
    const String about = ResourceLook::Of(*drawn[0]).about, use = drawn[0]->item ? GearUse::Words(*drawn[0]->item) : String(Empty);
    // How many tickets are left matters where another draw can follow, so not for a bought or a
    // single one.
    const bool offersAnother = !Param()->isOneTime && !Param()->shopProduct && Param()->gotchaData;
    const String held = offersAnother ? TellHeldCards(*Param()->gotchaData) : String(Empty);
    String words = about;
    for (const String& line : {use, held})
        if (!line.empty()) words = Format("{0}\n{1}", words, line);
    Write(labelAbout, words);
}

// ---- what the player does ----

void GotchaPickView::OnSkipBtn() {
    if (!effectGotcha || effectGotcha->IsLaid()) return;
    // Otherwise a waiting BurstAmber or Deal would still come, and play the laying of cards that
    // Skip has already dealt with.
    GetWorld().GetTweens().CancelAllOf(this);
    UISoundTable::StopSound(UISoundType::GotchaPickAnim);
    UISoundTable::PlaySound(UISoundType::GotchaPickAnimSkip);
    if (_amber) _amber->Destroy();
    ShowTable(0.3f);
    effectGotcha->Skip();
}

/// Of many cards none is looked at alone. A single great one is.
void GotchaPickView::OnAutoPickBtn() {
    // True for one new card; false for ten, and for one that was turned before.
    if (effectGotcha) effectGotcha->AutoPick(Param()->rewardDatas.size() == 1 && !Param()->skipEffectAndTurnAllCards);
}

void GotchaPickView::OnPickOneMoreBtn() {
    if (!_isPickCompleted || Param()->isOneTime) return;
    if (Param()->shopProduct) return BuyOneMore();
    if (!Param()->gotchaData) return;
    UIGotchaCoinChargePopup::CheckAndShow(Param()->gotchaData, {this, [this](bool canDraw) {
        if (canDraw) GotchaSequence::Run(Param()->gotchaData, {});
    }});
}

void GotchaPickView::BuyOneMore() {
    if (Param()->shopProduct->stock < 1) return UIAlert::Refuse("code.uibuyshopproductcmd.1");
    const Ptr<ShopSchema> shop = Team().FindShopByShopType(Param()->shopType);
    const Ptr<GameResourceData> product = shop ? shop->GetProductByProductId(Param()->shopProduct->tag) : nullptr;
    if (!product) return;
    BuyShopProductSequence::Run(shop, product, {});
}

/// Whoever wants to be through with them is led there: first he sees what he has drawn.
void GotchaPickView::CheckWhenBack(Func<void(bool)> callback) {
    // Three presses lead out: the first lays the cards, the second turns them, the third leaves.
    // The answer to a press that lays or turns is no, even if it completes the pick.
    if (_isPickCompleted) return callback(true);
    if (effectGotcha && effectGotcha->IsLaid()) OnAutoPickBtn();
    else OnSkipBtn();
    callback(false);
}
void GotchaPickView::Leave() { ViewLoader::Instance().BackToPrev(); }

}  // namespace game
