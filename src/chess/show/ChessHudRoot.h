#pragma once

#include "battle/show/hud/HudSight.h"
#include "battle/show/hud/UIHpBar.h"
#include "chess/show/ChessActorBody.h"
#include "chess/show/UIChessEffectList.h"

namespace engine {
class UILabel;
class UISprite;
class UIWidget;
}  // namespace engine

namespace game {

/// A piece's attribute, its life with shield and gauge, and what strengthens or weakens it. It stands over its head.
class ChessActorHud : public Component {
    COMPONENT(ChessActorHud, Component)
public:
    void Init(ChessActorBody& body, bool isOwn);
    ChessActorBody* Body() const { return _body.Get(); }
    void RefreshEffectList();
    void UpdateHpBar(float seconds);
    /// Where an arrow has room on it, from its middle: beside what changes the piece, or above that once there is much of it.
    Vec3 Top() const;

private:
    Ref<UIHpBar> bar;
    Ref<UISprite> sprAttr, sprActionGauge;
    Ref<UIChessEffectList> effectList;
    Ref<ChessActorBody> _body;
    UIHpBar::Trail _trail;
    size_t _effects = 0;
};

/// Over a dead piece that will stand up again: in how many turns.
class ChessResurrectionMark : public Component {
    COMPONENT(ChessResurrectionMark, Component)
public:
    void SetRemainedTurn(int32_t turns);

private:
    Ref<UILabel> labelRemainedTurn;
};

enum class ChessIndicatorType : int32_t { Friend, StrongEnemy, WeakEnemy, NormalEnemy };
/// The arrow over somebody whom a skill can reach.
class ChessIndicator : public Component {
    COMPONENT(ChessIndicator, Component)
public:
    void SetType(ChessIndicatorType type);

private:
    Ref<UISprite> sprIndicator;
};

/// All that the interface shows over pieces. Numbers and words are HudRoot's, which stands beside it.
class ChessHudRoot : public Component {
    COMPONENT(ChessHudRoot, Component)
public:
    static ChessHudRoot* Instance();
    void Clear();

    void AddActorHud(ChessActorBody& body, bool isOwn);
    void RemoveActorHud(const ChessActorBody& body) { Remove(Kind::Hud, &body); }
    void RefreshEffectList(const ChessActorBody& body);
    void UpdateResurrectionMark(ChessActorBody& body, int32_t remainedTurn);
    void RemoveResurrectionMark(const ChessActorBody& body) { Remove(Kind::Mark, &body); }
    void AddIndicator(ChessActorBody& body, ChessIndicatorType type);
    void ClearIndicators() { Remove(Kind::Indicator, nullptr); }
    const HudSight& Sight() const { return _sight; }

protected:
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    enum class Kind : uint8_t { Hud, Mark, Indicator, Count };
    struct Thing {
        Kind kind;
        Ref<GameObject> object;
        Ref<ChessActorBody> body;
    };
    GameObject* Add(Kind kind, ChessActorBody& body);
    GameObject* Find(Kind kind, const ChessActorBody& body) const;
    Vec3 PlaceOf(Kind kind, const ChessActorBody& body) const;
    void Remove(Kind kind, const ChessActorBody* body);  // null: all of them

    HudSight _sight;
    std::vector<Thing> _things;
    std::vector<Ref<GameObject>> _idle[size_t(Kind::Count)];  // used again, the first one first
};

}  // namespace game
