/*
 * Shows one drawn reward as a card with a back and a face, moves it about, and shows a great one
 * alone in a popup. A card goes from Back through Turning to Front; PlayTurn starts only from
 * Back, and Ended alone leads to Front. OnTurnEnded follows at once, or after the popup has closed
 * when a great card is to be shown alone. SetGameResourceData puts everything back to face down,
 * so a card can be used again.
 */
#include "screens/economy/UIEffectGotchaCard.h"

#include <algorithm>

#include "account/item/ItemDescTool.h"
#include "account/item/ItemSchemaUtil.h"
#include "core/ByItself.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/chess/UIChessPiecePopups.h"
#include "ui/OptionalParts.h"
#include "ui/resource/ResourceLook.h"

namespace game {

MEMBERS(UIGotchaCardFace, sprFrame, sprIcon, sprRarity, texFace, labelName, labelAmount)
MAY_LACK(UIGotchaCardFace, labelName)
MEMBERS(UIEffectGotchaCard, rootBack, rootFront, rootGlow, rootShine, texBack, face)
METHODS(UIEffectGotchaCard, OnClick)
MEMBERS(UIGotchaCardHighlightPopup, face, labelName, labelRarity, labelDesc, rootCard)

namespace {

constexpr float Landing = 0.32f, HalfTurn = 0.15f;  // seconds
constexpr float Restless = 2;                       // degrees

int32_t RarityOf(const GameResourceData& reward) { return reward.item ? reward.item->rarity : 0; }

/// How well its options have come out for a thing of its kind.
int32_t PotentialOf(const GameResourceData& reward) {
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    return reward.item && items ? items->CalcItemBuffOpPotentialRank(ItemSchemaUtil::GetItemPotentialAvgRate(*reward.item)) : 0;
}
// These are bounds for the rank that PotentialOf gives, not for an item's rarity.
constexpr int32_t High = 3, VeryHigh = 5;

}  // namespace

// ---- the face ----

void UIGotchaCardFace::OnRefresh() {
    if (!Source()) return;
    const ResourceLook look = ResourceLook::Of(*Source());
    if (sprFrame) sprFrame->SetSprite(Format("card-{0}", look.rarity));
    look.ShowPicture(sprIcon.Get(), texFace.Get());
    // The frame goes by the look's rarity, but this mark by the item's own. What is no item has 0
    // here and hides the mark.
    const int32_t rarity = RarityOf(*Source());
    if (sprRarity) {
        sprRarity->Object().SetActive(rarity > 0);
        if (rarity > 0) sprRarity->SetSprite(Format("Frame_Icon_Equip_T{0}", rarity));
    }
    Write(labelName, look.name);
    Write(labelAmount, look.amount);
}

// ---- a card ----

void UIEffectGotchaCard::SetGameResourceData(const Ptr<GameResourceData>& data, int32_t gotchaId) {
    _res = data;
    _state = State::Back;
    if (rootBack) rootBack->SetActive(true);
    if (rootFront) rootFront->SetActive(false);
    if (rootGlow) rootGlow->SetActive(IsVeryHighCard());  // it can't quite keep its secret
    if (rootShine) rootShine->SetActive(false);
    if (texBack) texBack->SetPicture(GotchaAskPopupTextureTable::Instance().GetTexture(gotchaId));
    if (face) face->SetSource(data);
}

bool UIEffectGotchaCard::IsVeryHighCard() const {
    // Chess tokens never count. An actor card of chess goes by its point being 0, and everything
    // else needs an item rarity of 6 or more.
    if (!_res || _res->type == int32_t(GameResourceType::ChessToken)) return false;
    if (_res->type == int32_t(GameResourceType::ChessActorCard)) return _res->point == 0;
    return RarityOf(*_res) > 5;
}

void UIEffectGotchaCard::PlayAppear(Vec3 deck, Vec3 place, float size, float delay, Func<void()> landed) {
    // The size is kept because flinching and turning scale relative to it: a lone card at 1.9 is
    // lifted to 1.9 * 1.12 = 2.128, not to 1.12.
    _size = size;
    GameObject& card = Object();
    card.SetLocalPosition(deck);
    card.SetLocalScale(size * 0.5f);
    card.SetLocalAngles({0, 0, 40});
    Tweens& tweens = GetWorld().GetTweens();
    tweens.Scale(card, {size, size, 1}, {.seconds = Landing, .delay = delay, .ease = Ease::OutBack});
    tweens.Turn(card, {0, 0, 0}, {.seconds = Landing, .delay = delay, .ease = Ease::OutCubic});
    // All three tweens share delay and length, but only this one reports the end, so landed is
    // called once for the flight.
    tweens.Move(card, place, {.seconds = Landing, .delay = delay, .ease = Ease::OutCubic, .done = [this, landed] {
        UISoundTable::PlaySound(IsVeryHighCard()     ? UISoundType::GotchaAppearVeryHighCard
                                : _param.isBonusAnim ? UISoundType::GotchaAppearBonusAnimCard
                                                     : UISoundType::GotchaAppearNormalCard);
        landed();
    }});
}

void UIEffectGotchaCard::PlaySkipAnim(Vec3 place, float size) {
    // A flight cut off halfway may leave position, scale and angle anywhere between, so all three
    // are set outright.
    GetWorld().GetTweens().CancelAllOf(&Object());
    _size = size;
    Object().SetLocalPosition(place);
    Object().SetLocalScale(size);
    Object().SetLocalAngles({0, 0, 0});
}

void UIEffectGotchaCard::PlayTilt() {
    CancleTilt();
    _tilt = GetWorld().GetTweens().Run(&Object(), -Restless, Restless,
                                       {.seconds = 0.9f, .ease = Ease::InOutSine, .times = 0, .thereAndBack = true},
                                       [this](float angle) { Object().SetLocalAngles({0, 0, angle}); });
}
void UIEffectGotchaCard::CancleTilt() {
    // The angle is straightened only when a tilt was really running, so that a call at another
    // time does not disturb the card's angle.
    if (!GetWorld().GetTweens().IsRunning(_tilt)) return;
    GetWorld().GetTweens().Cancel(_tilt);
    Object().SetLocalAngles({0, 0, 0});
}

void UIEffectGotchaCard::PlayFlinch() {
    if (_state != State::Back) return;
    const float smaller = _size * 0.94f;
    GetWorld().GetTweens().Scale(Object(), {smaller, smaller, 1},
                                 {.seconds = 0.11f, .ease = Ease::OutQuad, .times = 2, .thereAndBack = true});
}

void UIEffectGotchaCard::OnClick() {
    if (_touchBlocked) return;
    if (_state == State::Back) PlayTurn(true);
    else if (_state == State::Front) OnClickItem(_res);
}

void UIEffectGotchaCard::PlayTurn(bool playSound) {
    if (_state != State::Back) return;
    // The state changes before the event and the tweens, so a second click or a call from a
    // listener finds the card no longer at Back and does nothing.
    _state = State::Turning;
    // The tilt writes the card's angles just as the turn does; both at once would fight over them.
    CancleTilt();
    OnTurnBegan();
    const bool isSpecial = IsVeryHighCard() || (_res && PotentialOf(*_res) >= High);
    if (playSound) UISoundTable::PlaySound(isSpecial ? UISoundType::GotchaSpecialCardOpen : UISoundType::GotchaNormalCardOpen);
    // A card that is switched off is turned at once, without tweens, and still reports its end.
    if (!Object().IsActive()) return Ended();
    // It is lifted, turns to its edge, and shows from there what is on it.
    Tweens& tweens = GetWorld().GetTweens();
    const float lifted = _size * 1.12f;
    tweens.Scale(Object(), {lifted, lifted, 1}, {.seconds = HalfTurn, .ease = Ease::OutQuad});
    tweens.Turn(Object(), {0, 90, 0}, {.seconds = HalfTurn, .ease = Ease::InQuad, .done = [this] {
        ShowFront();
        // At 90 degrees the card is seen edge on, and so it is at -90, which hides the jump and
        // the change of sides. Coming from -90 to 0, the front is not mirrored. The whole turn
        // takes 0.15 + 0.24 = 0.39 seconds.
        Object().SetLocalAngles({0, -90, 0});
        Tweens& back = GetWorld().GetTweens();
        back.Scale(Object(), {_size, _size, 1}, {.seconds = HalfTurn * 1.6f, .ease = Ease::InQuad});
        back.Turn(Object(), {0, 0, 0}, {.seconds = HalfTurn * 1.6f, .ease = Ease::OutBack, .done = [this] { Ended(); }});
    }});
}

void UIEffectGotchaCard::ShowFront() {
    if (rootBack) rootBack->SetActive(false);
    if (rootFront) rootFront->SetActive(true);
    const int32_t potential = _res ? PotentialOf(*_res) : 0;
    // The glow is only ever switched on here. A very high card has had it since it lay face down
    // and keeps it, even with a low potential.
    if (rootGlow && potential >= High) rootGlow->SetActive(true);
    if (rootShine) rootShine->SetActive(IsVeryHighCard() && potential >= VeryHigh);
}

void UIEffectGotchaCard::Ended() {
    // On an ordinary turn the front already shows and this changes nothing; it is needed where the
    // turn was cut short or had no tweens.
    ShowFront();
    _state = State::Front;
    if (!_param.playHighlightAnim || !IsVeryHighCard()) return OnTurnEnded();
    const ByItself happens;  // the finger may be on its way to the next card
    // The end of the turn is reported only when the popup closes, so the table does not count this
    // card before. The Ref guards against the card being gone by then.
    UIGotchaCardHighlightPopup::Show(_res, [card = Ref<UIEffectGotchaCard>(this)](UIPopupResult) {
        if (card) card->OnTurnEnded();
    });
}

/// Switched off in the middle of its turn, it lies there turned.
void UIEffectGotchaCard::OnDisable() {
    if (_state != State::Turning) return;
    // No popup may open for a card that is being hidden. With the highlight off, Ended reports the
    // turn at once and the table's count still comes out full.
    _param.playHighlightAnim = false;
    Ended();
}

// ---- alone ----

void UIGotchaCardHighlightPopup::Show(const Ptr<GameResourceData>& reward, UIPopupCallback callback) {
    // The reward must not be null here. Ended keeps to that, since IsVeryHighCard is false without
    // one. The chess popup's callback has no result to pass on, so Ok is given in its stead.
    if (reward->type == int32_t(GameResourceType::ChessActorCard))
        return UIChessActorCardHighlightPopup::Show(*reward, [callback] { callback(UIPopupResult::Ok); });
    if (auto* popup = UIPopupBase::Show<UIGotchaCardHighlightPopup>("Ui/Popup/Gotcha/GotchaCardHighlightPopup", std::move(callback)))
        popup->Init(reward);
}
void UIGotchaCardHighlightPopup::Init(const Ptr<GameResourceData>& reward) {
    UISoundTable::PlaySound(UISoundType::GotchaVeryHighCardOpenAnim);
    const ResourceLook look = ResourceLook::Of(*reward);
    if (face) face->SetSource(reward);
    Write(labelName, look.name);
    Write(labelRarity, reward->item ? ItemDescTool::BuildItemRarityName(reward->item->rarity) : String(Empty));
    Write(labelDesc, look.about);
    // The texts are set by now, so a layout without this root only loses the movement.
    if (!rootCard) return;
    // It turns towards the player, and then sways in the light.
    constexpr float Edge = -85, Sway = 9;  // degrees
    GameObject* card = rootCard.Get();
    const auto turn = [card](float angle) { card->SetLocalAngles({0, angle, 0}); };
    card->SetLocalScale(0.5f);
    Tweens& tweens = GetWorld().GetTweens();
    tweens.Scale(*card, {1, 1, 1}, {.seconds = 0.5f, .ease = Ease::OutBack});
    const auto sway = [card, turn] {
        card->GetWorld().GetTweens().Run(card, -Sway, Sway, {.seconds = 2.6f, .ease = Ease::InOutSine, .times = 0, .thereAndBack = true},
                                         turn);
    };
    // The first move ends at -9 degrees, just where the sway begins, so the card does not jump
    // between them. The sway starts from the done callback, as both write the same angle.
    tweens.Run(card, Edge, -Sway, {.seconds = 0.55f, .ease = Ease::OutCubic, .done = sway}, turn);
}

}  // namespace game
