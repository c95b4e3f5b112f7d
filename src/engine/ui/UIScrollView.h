#pragma once

#include "engine/input/InputEvent.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/ui/UIBounds.h"
#include "engine/ui/UIWidget.h"

namespace engine {

class UIPanel;
class UISystem;

/// Moves the content of a clipping panel: by finger with momentum, by wheel, by code. Sits on the panel's object.
///
/// A touch reaches it through UIDragForwarder on whatever is touched, or by Press and Drag, which several views may get for one touch.
class UIScrollView : public Component {
    COMPONENT(UIScrollView, Component)
public:
    enum class Movement : int32_t { Horizontal, Vertical, Unrestricted, Custom };
    Movement movement = Movement::Vertical;
    Vec2 customMovement{1, 0};
    bool restrictWithinPanel = true;  // springs back from beyond the ends
    bool disableDragIfFits = true;
    float scrollWheelFactor = 60;
    Pivot contentPivot = Pivot::TopLeft;  // which end 'reset' shows

    Event<> Started;  // the content begins to move
    Event<> Rested;   // and has come to rest

    void Press(bool down);
    /// Follows the touch that is being told.
    void Drag();
    void Drag(Vec2 delta);
    void Scroll(float wheel);

    /// What the content covers below this object. Kept until it is invalidated.
    const UIBounds& Bounds();
    void InvalidateBounds() { boundsKnown = false; }
    bool Fits();                   // nothing to scroll
    bool Follows(Vec2 way) const;  // and not across it
    /// Back within the ends; true when something had to move.
    bool RestrictWithinBounds(bool atOnce);
    void ResetPosition();
    /// 0 at the left and top end, 1 at the other; works without scroll bars and is clamped.
    Vec2 DragAmount();
    void SetDragAmount(float x, float y);
    /// Brings a place below this object into the middle, as far as the ends allow.
    void CenterOn(Vec2 localPoint, bool atOnce = false);

    /// How far the content has moved from where it was authored.
    Vec2 Offset() const;
    void MoveBy(Vec2 delta);
    void StopMoving();
    void MoveTo(Vec2 offset, float seconds = 0.3f);
    Vec2 Ahead() const { return ahead; }  // what is left of the way there
    bool IsPressed() const { return pressed; }
    bool Glides() const;  // so fast that nobody can mean one of its entries

protected:
    void OnCreate() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    UIPanel& Panel() const { return *panel; }
    Rect Inner() const;  // of the region, where content rests: its soft edge is room for shadows and rings
    Vec2 Allowed(Vec2 delta) const;
    Vec2 Correction();  // what it takes to be within the ends
    void GatherMomentum();

    Ref<UIPanel> panel;
    Vec3 home;
    Vec2 momentum, pulled;  // the latter since the last frame
    double pulledAt = 0;
    Vec2 ahead;
    UIBounds bounds;
    bool boundsKnown = false, pressed = false, moving = false;
};

const EnumType* EnumNames(const UIScrollView::Movement*);

/// Shows how far a scroll view is, and how much of its content is seen; a finger on it moves the view. Hidden while all fits.
class UIScrollBar : public Component {
    COMPONENT(UIScrollBar, Component)
public:
    Ref<UIScrollView> view;
    Ref<UIWidget> track, thumb;

protected:
    void OnEnable() override;
    void OnLateUpdate() override;

private:
    void FollowTouch(bool begins);
    void MoveView();

    float grip = 0;  // from the thumb's middle to the finger that pulls it
    float goal = 0;  // where on the track the middle is to be
    bool isPulled = false;
};

/// Hands the touches of its collider on to a scroll view; without one set, to the nearest above.
class UIDragForwarder : public Component {
    COMPONENT(UIDragForwarder, Component)
public:
    UIScrollView* ScrollView() const;
    /// A strip in a row leaves the way down to the list around it, and what shows all that it has leaves every way.
    UIScrollView* Meant(Vec2 way) const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Hold(UIScrollView* view);

    Ref<UIScrollView> scrollView;
    Ref<UIScrollView> held;
    bool pulls = false;
};

/// Arrows, Page Up and Down, Home and End turn the list below the mouse, or else the largest that is free to be touched. Other keys do
/// nothing. False: no list turns that way. One at its end still takes the key.
bool TurnList(Key key, UISystem& ui, World& world);

}  // namespace engine
