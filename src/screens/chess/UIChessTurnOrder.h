#pragma once

#include "chess/show/ChessBattlePlayer.h"

namespace engine {
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

class UIChessTurnPortrait : public Component {
    COMPONENT(UIChessTurnPortrait, Component)
public:
    void Show(const ChessActorBody& body, bool isOwn);
    void ShowTurn(bool isOn, bool isOwn);

    // Where it glides to.
    Ref<ChessActorBody> body;
    float goal = 0, goalScale = 1, speed = 0, scaleSpeed = 0;
    Ref<GameObject> stateBlocked;

private:
    Ref<UITexture> texPortrait;
    Ref<UISprite> sprBorder, sprBg;
    Ref<GameObject> stateInTurn, _turnEffect;
};

/// Who comes when: the one in turn in front, the others as far behind as their gauges are empty.
class UIChessTurnOrder : public Component {
    COMPONENT(UIChessTurnOrder, Component)
public:
    void Show(ChessBattlePlayer& player, int32_t battleActorIdInTurn);
    void Hide();
    void OnTurnStart(int32_t invokerId);
    void OnTurnEnd(int32_t invokerId);

protected:
    void OnUpdate() override;

private:
    void CalcDesiredPositions();
    UIChessTurnPortrait* Find(int32_t battleActorId) const;

    Ref<GameObject> root;
    List<Ref<UIChessTurnPortrait>> portraits;
    float smallPortraitScale = 0.68f, portraitWidth = 68, portraitSpacing = 5, startX = 300, endX = -290, endMargin = 84;
    Ref<ChessBattlePlayer> _player;
    std::vector<UIChessTurnPortrait*> _order;  // kept for its memory
    int32_t _battleActorIdInTurn = 0;
};

}  // namespace game
