/*
 * Shows whose turn is near as a row of portraits, one for each piece, that move with the action
 * gauges. Show ties portraits to the player's bodies and puts them in place at once; from then on
 * OnUpdate works out new goals and eases towards them until Hide clears _player. OnTurnStart and
 * OnTurnEnd change who is in turn, which decides the order, the size and the glow.
 * CalcDesiredPositions writes only goals, and its callers move the objects.
 */
#include "screens/chess/UIChessTurnOrder.h"

#include <algorithm>
#include <tuple>

#include "data/tables/ColorTable.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UISprite.h"
#include "showcase/UIEffectUtil.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIChessTurnPortrait, texPortrait, sprBorder, sprBg, stateBlocked, stateInTurn)
MEMBERS(UIChessTurnOrder, root, portraits, smallPortraitScale, portraitWidth, portraitSpacing, startX, endX, endMargin)

void UIChessTurnPortrait::Show(const ChessActorBody& shown, bool isOwn) {
    body = const_cast<ChessActorBody*>(&shown);
    if (texPortrait) texPortrait->SetPicture(ChessPortraitTable::Instance().GetTexture(shown.Race(), 0));
    const Color side = ColorTable::GetColor(isOwn ? ColorType::CombatGauge_PlayerHp : ColorType::CombatGauge_EnemyHp);
    if (sprBorder) sprBorder->SetColor(side);
    // Its own side gets its colour moved 40% towards white, so a channel of 0.5 becomes 0.7; the
    // other side has a separate colour in the table.
    sprBg->SetColor(isOwn ? Lerp(side, Color{1, 1, 1, 1}, 0.4f) : ColorTable::GetColor(ColorType::CombatGauge_EnemyHpSub));
    ShowTurn(false, isOwn);
}
void UIChessTurnPortrait::ShowTurn(bool isOn, bool isOwn) {
    game::Show(stateInTurn, isOn);
    // The old effect goes first, so turning it on twice leaves one and not two. With isOn false,
    // isOwn has no effect.
    if (_turnEffect) _turnEffect->Destroy();
    _turnEffect = !isOn ? nullptr
                        : UIEffectUtil::AttachEffect(isOwn ? "Effect/UX/TacticsBattle/Effect_UI_TacticsBattle_TurnAlly_02"
                                                           : "Effect/UX/TacticsBattle/Effect_UI_TacticsBattle_TurnOpponent_02",
                                                     Object(), Object().Layer());
}

UIChessTurnPortrait* UIChessTurnOrder::Find(int32_t battleActorId) const {
    for (const auto& portrait : portraits)
        if (portrait && portrait->body && portrait->body->BattleActorId == battleActorId) return portrait.Get();
    return nullptr;
}

void UIChessTurnOrder::Show(ChessBattlePlayer& player, int32_t battleActorIdInTurn) {
    _player = &player;
    _battleActorIdInTurn = battleActorIdInTurn;
    game::Show(root, true);
    for (size_t i = 0; i < portraits.size(); ++i) {
        UIChessTurnPortrait& portrait = *portraits[i];
        // Portraits beyond the number of bodies are switched off and lose their body, so later
        // passes skip them. Bodies beyond the number of portraits aren't shown.
        const bool exists = i < player.Bodies().size();
        portrait.Object().SetActive(exists);
        portrait.body = nullptr;
        if (exists) portrait.Show(*player.Bodies()[i], player.Bodies()[i]->ClientId() == player.MyClientId());
    }
    CalcDesiredPositions();
    for (const auto& portrait : portraits) {
        // The speeds carry over between calls of SmoothDamp; left as they were, they would make a
        // portrait drift from the place it is given here.
        portrait->speed = portrait->scaleSpeed = 0;
        portrait->Object().SetLocalPosition({portrait->goal, 0, 0});
        portrait->Object().SetLocalScale(std::max(0.001f, portrait->goalScale));
    }
}
void UIChessTurnOrder::Hide() {
    _player = nullptr;
    game::Show(root, false);
}

void UIChessTurnOrder::OnTurnStart(int32_t invokerId) {
    // Set even when no portrait is found, as the order and the goals depend on it.
    _battleActorIdInTurn = invokerId;
    UIChessTurnPortrait* portrait = Find(invokerId);
    if (portrait && _player) portrait->ShowTurn(true, portrait->body->ClientId() == _player->MyClientId());
}
void UIChessTurnOrder::OnTurnEnd(int32_t invokerId) {
    _battleActorIdInTurn = 0;
    if (UIChessTurnPortrait* portrait = Find(invokerId)) portrait->ShowTurn(false, false);
}

/// By gauge, and then pushed apart: nobody hides another.
void UIChessTurnOrder::CalcDesiredPositions() {
    _order.clear();
    for (const auto& portrait : portraits) {
        if (!portrait || !portrait->body) continue;
        // A piece with less than 1 hp keeps this goal and stays out of _order, so it shrinks where
        // it stands and takes no room from others.
        portrait->goalScale = 0;
        if (portrait->body->Hp >= 1) _order.push_back(portrait.Get());
    }
    const auto key = [this](const UIChessTurnPortrait* portrait) {
        const ChessActorBody& body = *portrait->body;
        // Smaller keys come first: false sorts before true, so the piece in turn leads, and the
        // negated gauge puts 80 before 50. Side and order settle equal gauges, so that portraits
        // don't swap places from frame to frame.
        return std::tuple(body.BattleActorId != _battleActorIdInTurn, -body.ActionGauge, body.ClientId(), body.Order());
    };
    std::sort(_order.begin(), _order.end(), [&](const auto* a, const auto* b) { return key(a) < key(b); });
    for (UIChessTurnPortrait* portrait : _order) {
        const bool isInTurn = portrait->body->BattleActorId == _battleActorIdInTurn;
        portrait->goalScale = isInTurn ? 1 : smallPortraitScale;
        // A gauge at 0 stands at startX and a full one at endX + endMargin, short of the place
        // kept for the piece in turn. With startX 400, endX 0 and a margin of 40, half a gauge
        // gives 220.
        portrait->goal = isInTurn ? endX : Lerp(startX, endX + endMargin, Clamp01(portrait->body->ActionGaugePercent()));
    }
    // The distance between two neighbours' centres: with scales 1 and 0.5, a width of 100 and a
    // spacing of 10 it is 10 + 1.5 * 100 / 2 = 85.
    const auto apart = [this](size_t i) { return portraitSpacing + (_order[i]->goalScale + _order[i + 1]->goalScale) * portraitWidth / 2; };
    // Goals grow from the front of the order towards startX. This pass pushes later ones back, so
    // 350 and 360 at a distance of 85 become 350 and 435.
    for (size_t i = 0; i + 1 < _order.size(); ++i) _order[i + 1]->goal = std::max(_order[i + 1]->goal, _order[i]->goal + apart(i));
    if (!_order.empty()) _order.back()->goal = std::min(_order.back()->goal, startX);
    // The last one was just held at startX, and this pass pulls those before it forward: with
    // startX 400 the pair becomes 315 and 400. It begins at the last but one, and the min keeps
    // the unsigned index from wrapping when the order is empty.
    for (size_t i = _order.size() - std::min<size_t>(_order.size(), 1); i-- > 0;)
        _order[i]->goal = std::min(_order[i]->goal, _order[i + 1]->goal - apart(i));
}

void UIChessTurnOrder::OnUpdate() {
    constexpr float Smooth = 0.1f;
    if (!_player) return;
    CalcDesiredPositions();
    // The easing follows the time passed since the last frame, not the number of frames.
    const float seconds = GetWorld().Clock().delta;
    for (const auto& portrait : portraits) {
        if (!portrait || !portrait->body) continue;
        GameObject& object = portrait->Object();
        object.SetLocalPosition({SmoothDamp(object.LocalPosition().x, portrait->goal, portrait->speed, Smooth, 1e9f, seconds), 0, 0});
        // The floor keeps the scale above zero even for a fallen piece, whose goal is 0.
        object.SetLocalScale(
            std::max(0.001f, SmoothDamp(object.LocalScale().x, portrait->goalScale, portrait->scaleSpeed, Smooth, 1e9f, seconds)));
        game::Show(portrait->stateBlocked, portrait->body->HasCC());
    }
}

}  // namespace game
