/*
 * Shows one costume on a turning model, with its price and the time left, and asks for consent
 * before closing with Yes. Init fills the labels and the model, then ShowPrice and
 * SetTimeEventSystem bring price and countdown up to date; both run again when the countdown ends.
 * _isDiscountFlag ties these together: it selects the price, the end time and the words of the
 * countdown, and CheckWhenClose compares it once more. Buy merely checks time and money before
 * Yes; the questions to the player follow in CheckWhenClose, whose answer decides whether the
 * popup may close.
 */
#include "screens/economy/UIShopCostumeProductPopup.h"

#include "account/hero/ActorDescTool.h"
#include "account/team/RozoAndPetUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/RaceUtil.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "screens/parts/hero/UIActorCostumeConditionInfo.h"
#include "showcase/PortraitModelView.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIShopCostumeProductPopup, modelViewer, infoPrice, infoTooMuch, labelName, labelHero, labelRemainedTime, labelOwned, labelEarned,
        switcherIsRemainedTime, switcherCanBuy, switcherIsNear)
METHODS(UIShopCostumeProductPopup, Buy, GoToPortraitModelView, OnTouch, OnDrag, OnToggleZoom, OnPinch)

namespace {

// By himself he needs about 14 seconds for a full turn (360 / 26). A drag of 300 units turns him
// by 180 degrees.
constexpr float TurnsBySecond = 26, TurnsByUnit = 0.6f;  // degrees

// May be null when the shop has no row, so Group, Price and Buy test it before use.
const ShopData* Wardrobe() { return RowOf::Shop(int32_t(ShopType::Costume)); }

/// Some can be earned, too: nobody pays for what would have come by itself without knowing it.
String HowToEarn(int32_t race, int32_t costume) {
    const RaceData* hero = RowOf::Race(race);
    const RaceData_CostumeData* data = hero ? hero->FindCostumeData(costume) : nullptr;
    // An unknown hero, an unknown costume and one without conditions all end in an empty text,
    // which blanks the label.
    if (!data || data->condDatas.empty()) return Empty;
    // Of several conditions the first is the one named.
    return Localizer::LTFormat("ui.market.earnedtoo", UIActorCostumeConditionListElem::Words(*data->condDatas[0]));
}

}  // namespace

void UIShopCostumeProductPopup::Show(const Ptr<GameResourceData>& product, bool isDiscountFlag, UIPopupCallback callback,
                                     Func<void()> onViewChange) {
    if (auto* popup = UIPopupBase::Show<UIShopCostumeProductPopup>("Ui/Popup/Shop/ShopCostumeProductPopup", std::move(callback)))
        popup->Init(product, isDiscountFlag, std::move(onViewChange));
}

void UIShopCostumeProductPopup::Init(const Ptr<GameResourceData>& product, bool isDiscountFlag, Func<void()> onViewChange) {
    // Product and flag must be set before ShowPrice and SetTimeEventSystem, which read them
    // through Price and Group.
    _product = product;
    _isDiscountFlag = isDiscountFlag;
    _onViewChange = std::move(onViewChange);
    const auto [race, costume] = RaceTypeUtil::SplitRaceAndCostumeType(product->raceAndCostume);
    Write(labelName, ActorDescTool::GetCostumeName(race, costume));
    Write(labelHero, ActorDescTool::GetActorName(race));
    Write(labelEarned, HowToEarn(race, costume));
    if (modelViewer) {
        const String pose = ActorRows().GetCostumeTacticsAnimName(race, costume);
        modelViewer->SetActorRaceType(race, costume);
        modelViewer->Refresh();
        // An empty name leaves the model in the state it has after Refresh.
        if (!pose.empty()) modelViewer->ChangeCharacterState(pose);
        modelViewer->ShowSideKicks(false);  // the costume is what's for sale
    }
    Switch(switcherIsNear, _isNear);
    ShowPrice();
    SetTimeEventSystem();
}

const ShopRewardGroupData* UIShopCostumeProductPopup::Group() const {
    return Wardrobe() ? Wardrobe()->FindGroupDataByProductId(_product->tag) : nullptr;
}
Ptr<GameResourceData> UIShopCostumeProductPopup::Price() const {
    // Worked out anew on each call from the stock, the time and the flag, so no price is kept that
    // could grow stale. The flag goes in negated.
    return Wardrobe() ? Wardrobe()->GetPriceByProductId(_product->tag, _product->stock, Now(), !_isDiscountFlag) : nullptr;
}
void UIShopCostumeProductPopup::ShowPrice() {
    for (const auto& info : {infoPrice, infoTooMuch})
        if (info) info->SetSource(Price());
    if (Price()) Write(labelOwned, ViewCommonUtil::OwnedText(*Price()));
    // Null means that nothing is lacking, hence the negation. Buy makes the same call, so the
    // switch and the click follow one rule.
    Switch(switcherCanBuy, !GameResourceDataUtil::GetNotAppliableGameResource(Price(), Team(), Now()));
}

// ---- he turns ----

void UIShopCostumeProductPopup::OnUpdate() {
    constexpr float FaceToFace = 4;  // first one sees him from the front
    _seen += GetWorld().Clock().delta;
    // A finger stops the turning but not the count of seconds, so after a long hold he moves on at
    // once. Multiplying by the delta keeps the speed independent of the frame rate.
    if (modelViewer && !_isHeld && _seen > FaceToFace) modelViewer->RotateModel(TurnsBySecond * GetWorld().Clock().delta, false);
}
void UIShopCostumeProductPopup::OnDrag(Vec2 delta) {
    if (modelViewer) modelViewer->RotateModel(delta.x * TurnsByUnit, false);
}

void UIShopCostumeProductPopup::OnToggleZoom() {
    const float from = _isNear ? 1.0f : 0.0f;
    // Flipped before the movement begins, so a second call in the middle of it already leads back.
    _isNear = !_isNear;
    Switch(switcherIsNear, _isNear);
    // Without this, two movements could set the zoom at the same time.
    GetWorld().GetTweens().CancelAllOf(this);
    GetWorld().GetTweens().Run(this, from, 1 - from, {.seconds = 0.35f, .ease = Ease::InOutSine}, [this](float rate) {
        if (modelViewer) modelViewer->UseZoom(rate);
    });
}
void UIShopCostumeProductPopup::OnPinch(float wider) {
    constexpr float Enough = 30;  // units: fingers that only lie there move a little, too
    // A change of direction starts the sum again: after 20 apart, 5 together gives -5 and not 15.
    _pinched = _pinched * wider < 0 ? wider : _pinched + wider;
    if (std::abs(_pinched) < Enough) return;
    // The sum returns to 0 whether or not anything changes. At 35 the fingers went apart, which
    // means nearer, so the zoom toggles only if he is still far; at -35 only if he is near.
    if ((std::exchange(_pinched, 0) > 0) != _isNear) OnToggleZoom();
}

// ---- how long ----

void UIShopCostumeProductPopup::SetTimeEventSystem() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    // The method calls itself when time is up, so the old timeout has to go first.
    times.Clear();
    const ShopRewardGroupData* group = Group();
    if (!group) return;
    // In a sale its end counts. Otherwise a group without a start, or one not yet begun, gives 0,
    // which lies before now and so means no countdown.
    const int64_t end = _isDiscountFlag ? group->discountEndTime : group->startTime == 0 || Now() < group->startTime ? 0 : group->endTime;
    if (switcherIsRemainedTime) switcherIsRemainedTime->Switch(end > Now());
    if (end <= Now()) return;
    const char* words = _isDiscountFlag ? "code.uishopcostumeproductpopup.3" : "code.uishopcostumeproductpopup.4";
    times.SetTimeout("RemainedTime", TimeEventPriority::High, end - Now())
        .SetOnUpdate([this, words](int64_t left) {
        Write(labelRemainedTime, Localizer::LTFormat(words, TimeFormatter::GetRemainTimeString(left)));
    }).SetOnTime([this](int64_t) {
        // The flag falls first, because the price and the next countdown both depend on it: after
        // a sale the group's own end takes over. Once that has passed too, the next run finds no
        // time left and sets nothing.
        _isDiscountFlag = false;
        ShowPrice();
        SetTimeEventSystem();
        return TimeEventOnTimeResult::StopRunning;
    });
}

void UIShopCostumeProductPopup::GoToPortraitModelView() {
    const auto param = std::make_shared<PortraitModelViewParam>();
    param->actorSchema = std::make_shared<ActorSchema>();
    const auto [race, costume] = RaceTypeUtil::SplitRaceAndCostumeType(_product->raceAndCostume);
    param->actorSchema->race = race;
    param->actorSchema->costume = costume;
    // The opener hears of the move before this popup closes and the new screen is pushed.
    if (_onViewChange) _onViewChange();
    Close();
    ViewLoader::Instance().Push(ViewType::PortraitModelView, param);
}

// ---- the purchase ----

void UIShopCostumeProductPopup::Buy() {
    if (!Wardrobe()) return;
    if (!Wardrobe()->IsValidTimeRange(_product->tag, Now())) return UIAlert::Refuse("code.uishopcostumeproductpopup.1");
    const Ptr<GameResourceData> lacking = GameResourceDataUtil::GetNotAppliableGameResource(Price(), Team(), Now());
    if (!lacking) return Yes();
    using Util = GameResourceNotAppliablePopupUtil;
    // The result is ignored: this popup stays open, and the player can press again once he has
    // enough.
    Util::Show({lacking}, Util::RewardOption::OnlyMoveView, [](Util::Result) {});
}

void UIShopCostumeProductPopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    if (result != UIPopupResult::Yes) return answer(true);
    const auto [race, costume] = RaceTypeUtil::SplitRaceAndCostumeType(_product->raceAndCostume);
    const String question = Localizer::LTFormat("code.uishopcostumeproductpopup.2", Price()->point,
                                                ActorDescTool::GetCostumeName(race, costume), ActorDescTool::GetActorName(race));
    // Who agreed to the price of a sale that has ended meanwhile sees the new one first.
    const auto agree = [answer, self = Ref(this), wasInSale = _isDiscountFlag](UIPopupResult said) {
        answer(said == UIPopupResult::Yes && self && self->_isDiscountFlag == wasInSale);
    };
    // Bound to the question as it was worded when the player pressed, while agree looks at the
    // sale again after his reply.
    const auto confirm = [agree, question] { UIMessagePopup::Show(Empty, question, Empty, UIMessagePopup::OwnNo, agree); };
    const bool isAlwaysThere = race == RozoAndPetUtil::RozoRaceType || race == RozoAndPetUtil::CatRaceType;
    // A hero who isn't in the team costs a second question: first whether to buy for somebody
    // absent, then the price. A No to either answers false. The two races above skip the first
    // one.
    if (isAlwaysThere || Team().FindActorByRaceType(race)) return confirm();
    UIMessagePopup::Show(Empty, Localizer::LTFormat("code.uishopproductpopup.4", ActorDescTool::GetActorName(race)), Empty,
                         UIMessagePopup::OwnNo,
                         [answer, confirm](UIPopupResult said) { said == UIPopupResult::Yes ? confirm() : answer(false); });
}

}  // namespace game
