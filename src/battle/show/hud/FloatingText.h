#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"
#include "engine/object/Ease.h"
#include "engine/object/Ref.h"

namespace engine {
class UILabel;
}

namespace game {

class HudSight;

/// A number or a few words that come up over a fighter or a place, and go. HudRoot moves them and uses them again.
class FloatingText : public Component {
    COMPONENT(FloatingText, Component)
public:
    /// How it looks and moves, out of a table's row, which outlives it. Curves go by seconds.
    struct Look {
        float size = 20, scale = 1;
        Color color;
        int32_t letterSpacing = 0;
        const Curve *rises = nullptr, *grows = nullptr, *fades = nullptr, *drifts = nullptr;
        float driftWeight = 0;
        float stays = 0;     // before it rises and fades
        float follows = -1;  // as long as it lives; else so many seconds
        bool loops = false;
    };
    /// Those of one pile make room for the next one.
    struct Pile {
        Ref<GameObject> of;  // null: it is in none
        int32_t kind = 0;
        float spacing = 0;  // by which the others climb
    };

    void Begin(const Look& newLook, const String& text, GameObject* followed, Vec3 from, const Pile& inPile, int32_t ownId, double now);
    /// False: it is over.
    bool Advance(const HudSight& sight, double now, float alpha);
    void Climb(float units) { raised += units; }
    void Restart(double now) { began = now; }
    const Pile& InPile() const { return pile; }
    int32_t Id() const { return id; }
    Vec3 Place() const { return place; }
    double Began() const { return began; }
    String Words() const;
    /// The room that it takes, in the world as the battle's camera sees it.
    static Vec2 RoomOf(const String& words, float size);
    Vec2 Room() const { return room; }
    /// Where it is seen, in the interface's world.
    Rect OnScreen() const;
    /// Fades for as long as another one lies over it.
    void Yield(bool yields, float seconds);
    /// Of somebody whom the dark around a great moment doesn't hide.
    bool IsInLight() const;

private:
    Ref<UILabel> label;
    Look look;
    Pile pile;
    int32_t id = 0;  // above 0: its maker finds it again
    Ref<GameObject> target;
    Vec3 offset, place;  // from the target; where it was last
    Vec2 room;
    double began = 0;
    float raised = 0, clear = 1;
};

}  // namespace game
