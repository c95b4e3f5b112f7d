/*
 * Scrolls what lies below an object by moving the object and shifting its panel's clip offset the
 * other way. Fingers, wheel, scroll bar, arrows and keys all end in MoveBy; Correction tells how
 * far the content has to come back. A pull gathers momentum, which glides on in OnLateUpdate after
 * the release, and MoveTo glides to a goal by a tween. UIDragForwarder chooses among nested views
 * which one a touch or wheel moves, and TurnList turns keys into wheel events.
 */
#include "engine/ui/UIScrollView.h"

#include <algorithm>

#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISystem.h"

namespace engine {

constexpr float All = 1000;         // notches of a wheel
constexpr float AMove = 1 / 60.0f;  // seconds from one move of a finger to the next
// exp(-42 / 60) is about 0.5, which is the half named here.
constexpr float Forgets = 42;       // how fast it was: half of that in one move

RECORD_ENUM_NAMED(UIScrollView::Movement, "Movement", Horizontal, Vertical, Unrestricted, Custom)
MEMBERS(UIScrollView, movement, customMovement, restrictWithinPanel, disableDragIfFits, scrollWheelFactor, contentPivot, Started, Rested)
METHODS(UIScrollView, ResetPosition, InvalidateBounds)

void UIScrollView::OnCreate() {
    panel = Object().Get<UIPanel>();
    if (!panel) {
        panel = &Object().Add<UIPanel>();
        panel->SetClips(true);
    }
    // MoveBy changes position and clip offset by opposite amounts, so their sum is the unscrolled
    // place, even if the object starts out scrolled.
    home = Object().LocalPosition() + Vec3{panel->ClipOffset().x, panel->ClipOffset().y, 0};
}

void UIScrollView::OnDisable() {
    pressed = false;
    StopMoving();
}

Vec2 UIScrollView::Offset() const {
    const Vec3 at = Object().LocalPosition() - home;
    return {at.x, at.y};
}

Vec2 UIScrollView::Allowed(Vec2 delta) const {
    switch (movement) {
        case Movement::Horizontal:
            return {delta.x, 0};
        case Movement::Vertical:
            return {0, delta.y};
        case Movement::Unrestricted:
            return delta;
        case Movement::Custom:
            return {delta.x * customMovement.x, delta.y * customMovement.y};
    }
    return {};
}

// True when the way lies within about 45 degrees of the view's own. A vertical view follows (3,
// 4), as 4 / 5 is 0.8, but not (4, 3) with 0.6. A way of zero length is never followed.
bool UIScrollView::Follows(Vec2 way) const { return Length(Allowed(way)) > 0.7f * Length(way); }

void UIScrollView::MoveBy(Vec2 delta) {
    if (delta == Vec2()) return;
    // The object moves and its region stays where it was in the window.
    Object().SetLocalPosition(Object().LocalPosition() + Vec3{delta.x, delta.y, 0});
    Panel().SetClipOffset(Panel().ClipOffset() - delta);
}

Rect UIScrollView::Inner() const {
    const Rect region = Panel().ClipRect();
    const Vec2 soft = Panel().ClipSoftness();
    return {region.x + soft.x, region.y + soft.y, region.width - 2 * soft.x, region.height - 2 * soft.y};
}

const UIBounds& UIScrollView::Bounds() {
    // Measured below the object, so scrolling doesn't change them. Whoever changes the content has
    // to call InvalidateBounds.
    if (!boundsKnown) {
        bounds = BoundsOf(Object());
        boundsKnown = true;
    }
    return bounds;
}

bool UIScrollView::Fits() {
    const Vec2 content = Bounds().Size();
    const Rect view = Inner();
    const bool fitsX = content.x <= view.width + 0.5f, fitsY = content.y <= view.height + 0.5f;
    // A view that moves along one axis ignores the other; the remaining kinds must fit in both.
    return movement == Movement::Horizontal ? fitsX : movement == Movement::Vertical ? fitsY : fitsX && fitsY;
}

// How far the content must move to stand properly in the view, zero if it does. Content longer
// than the view may leave no gap at either end; an axis the view can't move along is not
// corrected.
Vec2 UIScrollView::Correction() {
    const UIBounds& b = Bounds();
    if (b.empty) return {};
    const Rect view = Inner();
    const auto axis = [](float low, float high, float viewLow, float viewHigh, float share) {
        // Content of 300 in a view of 400 with a share of 0.5 is put 50 from the beginning.
        if (high - low <= viewHigh - viewLow) return Lerp(viewLow - low, viewHigh - high, share);  // all of it, where the pivot says
        if (low > viewLow) return viewLow - low;
        if (high < viewHigh) return viewHigh - high;
        return 0.0f;
    };
    const Vec2 share = PivotOffset(contentPivot);
    return Allowed(
        {axis(b.min.x, b.max.x, view.x, view.x + view.width, share.x), axis(b.min.y, b.max.y, view.y, view.y + view.height, share.y)});
}

// Tells whether it moved or began to move anything. On false the caller has to end the movement
// itself; after a gliding return MoveTo raises Rested.
bool UIScrollView::RestrictWithinBounds(bool atOnce) {
    const Vec2 by = Correction();
    if (Length(by) < 0.5f) return false;
    if (atOnce) {
        StopMoving();
        MoveBy(by);
    } else {
        MoveTo(Offset() + by, 0.25f);
    }
    return true;
}

void UIScrollView::ResetPosition() {
    StopMoving();
    InvalidateBounds();
    const UIBounds& b = Bounds();
    if (b.empty) return;
    const Vec2 start = PivotOffset(contentPivot);
    // floor and ceil push a middle pivot to the start: 0.5 gives 0 for x and 1 - 1 = 0 for y,
    // which is left and top. A pivot at the right or the bottom gives 1.
    SetDragAmount(std::floor(start.x), 1 - std::ceil(start.y));  // what stands in the middle while it fits begins at its beginning
}

// 0 is the left or upper end, 1 the right or lower one. Content of 1000 in a view of 400 has 600
// to spare, so with 150 hidden at the left x is 0.25. An axis with nothing to spare gives 0.
Vec2 UIScrollView::DragAmount() {
    const UIBounds& b = Bounds();
    const Rect view = Inner();
    const float spareX = b.Size().x - view.width, spareY = b.Size().y - view.height;
    return {spareX > 0.5f ? Clamp01((view.x - b.min.x) / spareX) : 0,
            spareY > 0.5f ? Clamp01((b.max.y - view.y - view.height) / spareY) : 0};
}

void UIScrollView::SetDragAmount(float x, float y) {
    StopMoving();
    const UIBounds& b = Bounds();
    if (b.empty) return;
    const Rect view = Inner();
    const float spareX = std::max(b.Size().x - view.width, 0.0f), spareY = std::max(b.Size().y - view.height, 0.0f);
    // Content narrower than the view stands where the pivot puts it, whatever x says; content that
    // is too low stands at the top.
    const float beside = std::max(view.width - b.Size().x, 0.0f) * PivotOffset(contentPivot).x;
    MoveBy(Allowed({view.x + beside - b.min.x - spareX * Clamp01(x), view.y + view.height - b.max.y + spareY * Clamp01(y)}));
}

void UIScrollView::CenterOn(Vec2 point, bool atOnce) {
    const Rect view = Inner();
    const Vec2 by = Allowed({view.x + view.width / 2 - point.x, view.y + view.height / 2 - point.y});
    const Vec2 before = Offset();
    StopMoving();
    MoveBy(by);
    if (restrictWithinPanel) MoveBy(Correction());
    if (atOnce) return;
    const Vec2 goal = Offset();
    // The move was made in full only to learn where Correction lets it end. The content goes back
    // before anything is drawn and then glides to that goal.
    MoveBy(before - goal);
    MoveTo(goal);
}

// The goal is an offset as Offset() gives it. It isn't passed through Allowed here, so callers
// have to do that.
void UIScrollView::MoveTo(Vec2 goal, float seconds) {
    StopMoving();
    const Vec2 from = Offset();
    ahead = goal - from;
    moving = true;
    const auto follow = [this, from, goal](float share) {
        // Moves by the difference to where it should be now, so that small errors of the steps
        // don't add up.
        MoveBy(Lerp(from, goal, share) - Offset());
        ahead = goal - Offset();
    };
    const auto rest = [this] {
        moving = false;
        Rested();
    };
    // By the unscaled clock, so lists still glide while the game's time is slowed or stopped.
    GetWorld().GetTweens().Run(this, 0, 1, {.seconds = seconds, .ease = Ease::OutCubic, .clock = TweenClock::Unscaled, .done = rest},
                               follow);
}

// Also ends the tween that Scroll runs towards the end of a list. It raises no Rested of its own
// and leaves pressed as it is.
void UIScrollView::StopMoving() {
    GetWorld().GetTweens().CancelAllOf(this);
    momentum = pulled = ahead = {};
    moving = false;
}

bool UIScrollView::Glides() const {
    constexpr float Fast = 100;  // units a second
    return !pressed && Length(momentum) > Fast;
}

void UIScrollView::Press(bool down) {
    if (down == pressed) return;
    pressed = down;
    // A pull that came in the same frame as the release must count before the speed is judged.
    if (pulled != Vec2()) GatherMomentum();
    InvalidateBounds();
    const double now = GetWorld().Clock().unscaledTime;
    if (down) {
        // A finger that touches a gliding list holds it.
        StopMoving();
        pulledAt = now;
        return;
    }
    // A finger that rested before it let go shouldn't throw the list. Up to one move's time costs
    // nothing; 0.1 seconds more leave exp(-4.2), under 2 percent.
    momentum = momentum * exact::Exp(-std::max(float(now - pulledAt) - AMove, 0.0f) * Forgets);
    // Pulled beyond the end it glides back instead of on; MoveTo clears the momentum.
    if (restrictWithinPanel && RestrictWithinBounds(false)) return;
    if (Length(momentum) < 30) momentum = {};
}

void UIScrollView::Drag() {
    if (const UITouch* touch = GetWorld().Service<UISystem>().CurrentTouch()) Drag(touch->delta);
}

void UIScrollView::Drag(Vec2 delta) {
    if (!Enabled() || !pressed || (disableDragIfFits && Fits())) return;
    delta = Allowed(delta);
    if (delta == Vec2()) return;
    if (!moving) {
        moving = true;
        Started();
    }
    // Taken before the pull is weakened below, so momentum follows the finger and not the content.
    pulled = pulled + delta;
    if (restrictWithinPanel && Length(Correction()) > 1) delta = delta * 0.4f;  // harder to pull beyond the end
    MoveBy(delta);
}

// A positive wheel leads towards the beginning, a negative one towards the end. Each turn is
// corrected at once, so that a wheel doesn't pull beyond the ends as a finger can.
void UIScrollView::Scroll(float wheel) {
    InvalidateBounds();
    if (!Enabled() || Fits()) return;
    StopMoving();
    const float by = wheel * scrollWheelFactor;
    const auto turn = [this, way = movement == Movement::Horizontal ? Vec2{by, 0} : Allowed({0, -by})] {
        MoveBy(way);
        if (restrictWithinPanel) MoveBy(Correction());
    };
    turn();
    // -All or less means the very end. A list that makes entries as its end comes near grows
    // meanwhile, so the turn is repeated for a while. StopMoving ends this early.
    if (wheel > -All || !restrictWithinPanel) return;
    constexpr float Enough = 2;  // seconds: the rest of a long list is only made for whoever comes near it
    GetWorld().GetTweens().Run(this, 0, 1, {.seconds = Enough, .clock = TweenClock::Unscaled}, [turn](float) { turn(); });
}

/// By the time since the last move: a mouse tells of many in a frame, a finger on a fast screen only in every fourth.
void UIScrollView::GatherMomentum() {
    if (pulled == Vec2()) return;
    const WorldClock& clock = GetWorld().Clock();
    // The lower limits keep a pull that comes right after another from giving a huge speed, or a
    // division by zero.
    const float since = std::max({float(clock.unscaledTime - pulledAt), clock.unscaledDelta, 0.001f});
    // The longer the time, the more the new speed counts. 10 units in 1/60 of a second are 600 a
    // second; from rest, about half of that is taken, so 300. After four such frames without a
    // move the new speed would count for 94 percent.
    momentum = Lerp(momentum, std::exchange(pulled, {}) * (1 / since), 1 - exact::Exp(-since * Forgets));
    pulledAt = clock.unscaledTime;
}

void UIScrollView::OnLateUpdate() {
    if (pressed) GatherMomentum();
    if (pressed || momentum == Vec2()) return;
    const float seconds = GetWorld().Clock().unscaledDelta;
    MoveBy(momentum * seconds);
    // Falls to about 37 percent in 0.2 seconds, whatever the frame rate.
    momentum = momentum * exact::Exp(-seconds * 5);
    const bool beyond = restrictWithinPanel && Length(Correction()) > 40;
    // Goes on until it is slower than 20 units a second or more than 40 beyond the end. Then it
    // either glides back, and that raises Rested, or rests here.
    if (Length(momentum) >= 20 && !beyond) return;
    momentum = {};
    if (restrictWithinPanel && RestrictWithinBounds(false)) return;
    moving = false;
    Rested();
}

MEMBERS(UIScrollBar, view, track, thumb)

void UIScrollBar::OnEnable() {
    UICollider* collider = track ? track->Object().Get<UICollider>() : nullptr;
    if (!collider) return;
    collider->Pressed.RemoveAllOf(this);
    collider->Dragged.RemoveAllOf(this);
    collider->Pressed.Add(this, [this](bool down) {
        // Cleared on every press and release. It is set again only once the thumb has really been
        // moved, so a mere touch on it at the end doesn't start the scrolling below.
        const bool hasLetGo = std::exchange(isPulled, false);
        if (down) FollowTouch(true);
        else if (hasLetGo && view && view->DragAmount().y == 1) view->Scroll(-All);
    });
    collider->Dragged.Add(this, [this](Vec2) { FollowTouch(false); });
}

void UIScrollBar::OnLateUpdate() {
    if (!view || !track || !thumb) return;
    const UIPanel& panel = *view->Object().Get<UIPanel>();
    // Rings and shadows that reach into the soft edge, or a little beyond, aren't worth moving anything.
    constexpr float Ring = 10;
    const bool shown = view->IsActive() && !view->Fits() && view->Bounds().Size().y > panel.ClipSize().y + Ring;
    track->SetAlpha(shown ? 1 : 0);
    const Rect along = track->LocalRect();
    if (UICollider* collider = track->Object().Get<UICollider>()) {  // wider than the line: a mouse soon misses that
        constexpr float Beside = 6;
        collider->fitsWidget = !shown;
        collider->center = {along.x + along.width / 2, along.y + along.height / 2};
        collider->size = {along.width + 2 * Beside, along.height};
    }
    if (!shown) return;
    // The thumb shows which share of the content is in sight: 400 of 2000 give 0.2, so 80 on a
    // track of 400. It is never lower than 32, to remain easy to take.
    const float seen = Clamp01((panel.ClipSize().y - 2 * panel.ClipSoftness().y) / std::max(view->Bounds().Size().y, 1.0f));
    const float height = std::max(along.height * seen, 32.0f);
    thumb->SetHeight(int(height));
    // Comes after SetHeight, since MoveView reads the thumb's height, and before the thumb is
    // placed, since that reads the view's new position.
    if (isPulled) MoveView();  // a long list grows on the way
    // Counted from the track's top: with a track of 400, a thumb of 80 and the view half way, its
    // middle stands 40 + 160 = 200 below.
    thumb->Object().SetLocalPosition({0, along.y + along.height - height / 2 - (along.height - height) * view->DragAmount().y, 0});
}

/// Whoever takes the thumb pulls it from where it is; beside it, it comes to the finger.
void UIScrollBar::FollowTouch(bool begins) {
    const UITouch* touch = GetWorld().Service<UISystem>().CurrentTouch();
    if (!touch || !touch->camera || !view || view->Fits()) return;
    const Vec3 point = track->Object().WorldMatrix().Inverted().Point(touch->camera->ToWorld(touch->position));
    if (begins) {
        // How far from the thumb's middle the finger took it. It is kept for the whole pull, so
        // the thumb doesn't jump.
        grip = point.y - thumb->Object().LocalPosition().y;
        if (std::abs(grip) < float(thumb->Height()) / 2) return;
        grip = 0;
    }
    goal = point.y - grip;
    isPulled = true;
    MoveView();
}

void UIScrollBar::MoveView() {
    const Rect along = track->LocalRect();
    const float height = float(thumb->Height()), spare = std::max(along.height - height, 1.0f);
    // The reverse of how OnLateUpdate places the thumb, with the finger's goal as its middle.
    // Goals beyond the track are clamped to its ends.
    view->SetDragAmount(0, Clamp01((along.y + along.height - height / 2 - goal) / spare));
}

MEMBERS(UIDragForwarder, scrollView)
MAY_LACK(UIDragForwarder, scrollView)

UIScrollView* UIDragForwarder::ScrollView() const { return scrollView ? scrollView.Get() : Object().GetInParent<UIScrollView>(); }

static UIScrollView* Around(const UIScrollView& view) {
    // Starts above the view's own object, or the search could find the view itself again and never
    // end.
    const GameObject* above = view.Object().Parent();
    return above ? above->GetInParent<UIScrollView>() : nullptr;
}

// Goes from the nearest view outwards and takes the first that has something to scroll and follows
// the way. In a row inside a vertical list, a pull upwards goes to the list. If none follows, the
// nearest that doesn't fit is taken, then simply the nearest, which may be null.
UIScrollView* UIDragForwarder::Meant(Vec2 way) const {
    UIScrollView* other = nullptr;
    for (UIScrollView* view = ScrollView(); view; view = Around(*view)) {
        if (view->Fits()) continue;
        if (view->Follows(way)) return view;
        if (!other) other = view;
    }
    return other ? other : ScrollView();
}

void UIDragForwarder::Hold(UIScrollView* view) {
    if (view == held) return;
    const auto pullsToo = [this](const UITouch& touch) {  // another finger, from another row
        const UIDragForwarder* other = touch.down && touch.pressed ? touch.pressed->Object().Get<UIDragForwarder>() : nullptr;
        return other && other != this && other->held == held;
    };
    // held must still be the old view here, because pullsToo compares the other fingers' views
    // with it.
    if (held && std::ranges::none_of(GetWorld().Service<UISystem>().Touches(), pullsToo)) held->Press(false);
    held = view;
    if (held) held->Press(true);
}

void UIDragForwarder::OnEnable() {
    UICollider& collider = Object().GetOrAdd<UICollider>();
    collider.Pressed.RemoveAllOf(this);
    collider.Dragged.RemoveAllOf(this);
    collider.Scrolled.RemoveAllOf(this);
    collider.Pressed.Add(this, [this](bool down) {
        // The nearest view is held at once, so a touch stops its gliding before the direction is
        // known.
        Hold(down && Enabled() ? ScrollView() : nullptr);
        pulls = false;
    });
    collider.Dragged.Add(this, [this](Vec2 delta) {
        // The first move decides which view is meant, and it stays so until the finger lets go,
        // even if the direction changes.
        if (!std::exchange(pulls, true)) Hold(Enabled() ? Meant(delta) : nullptr);
        if (held) held->Drag(delta);
    });
    collider.Scrolled.Add(this, [this](float wheel) {  // two fingers on a laptop also stroke sideways
        const UITouch* turn = GetWorld().Service<UISystem>().CurrentTouch();
        const bool isSideways = turn && std::abs(turn->delta.x) > std::abs(turn->delta.y);
        // Meant may fall back on a view that doesn't follow the way. For a sideways stroke that is
        // checked below; an upright wheel may also turn a horizontal view.
        UIScrollView* view = Enabled() ? Meant(isSideways ? Vec2{1, 0} : Vec2{0, 1}) : nullptr;
        if (view && (!isSideways || view->Follows({1, 0}))) view->Scroll(isSideways ? -turn->delta.x : wheel);
    });
}

// Otherwise the view would stay pressed and neither glide nor come back.
void UIDragForwarder::OnDisable() { Hold(nullptr); }

namespace {

/// What a wheel turns there; null: nothing.
UIScrollView* ListAt(Vec2 place, Vec2 way, UISystem& ui) {
    const UICollider* touched = ui.Pick(place);
    const UIDragForwarder* forwarder = touched ? touched->Object().GetInParent<UIDragForwarder>() : nullptr;
    UIScrollView* view = forwarder ? forwarder->Meant(way) : touched ? touched->Object().GetInParent<UIScrollView>() : nullptr;
    // Sideways keys need a view that moves sideways; the others turn any view that has more to
    // show.
    return view && !view->Fits() && (way.x == 0 || view->Follows(way)) ? view : nullptr;
}

/// The middle of what is seen of it, in shares of the window.
Vec2 PlaceOf(const UIScrollView& view, UISystem& ui) {
    constexpr Vec2 Nowhere{-1, -1};
    const UICamera* camera = ui.CameraOf(view.Object().Layer());
    if (!camera) return Nowhere;
    Vec3 corners[4];
    view.Object().Get<UIPanel>()->WorldCorners(corners);
    return camera->InWindow((corners[0] + corners[2]) * 0.5f);
}

}  // namespace

// Turns a list by a key and tells whether it found one. The key becomes a wheel event at a place
// in the window, so it takes the same way as a real wheel.
bool TurnList(Key key, UISystem& ui, World& world) {
    const bool isSideways = key == Key::Left || key == Key::Right, isPage = key == Key::PageUp || key == Key::PageDown;
    if (!isSideways && !isPage && key != Key::Up && key != Key::Down && key != Key::Home && key != Key::End) return false;
    const Vec2 way = isSideways ? Vec2{1, 0} : Vec2{0, 1};

    InputEvent turn;
    turn.kind = InputEvent::Kind::Wheel;
    for (const UITouch& touch : ui.Touches())
        if (touch.finger == 0) turn.position = touch.position;
    const UIScrollView* list = ListAt(turn.position, way, ui);
    // Nothing to turn under the pointer: the largest list is taken that can be reached at its own
    // middle. One that is covered there by something else drops out, because ListAt finds another
    // view or none.
    if (!list) {
        std::vector<UIScrollView*> views;
        for (const auto& scene : world.Scenes())
            for (const auto& root : scene->Roots()) root->GetAllInChildren(views);
        for (const auto& root : world.KeptRoots()) root->GetAllInChildren(views);
        float largest = 0;
        for (const UIScrollView* view : views) {
            const Vec2 place = PlaceOf(*view, ui), size = view->Object().Get<UIPanel>()->ClipSize();
            if (size.x * size.y <= largest || ListAt(place, way, ui) != view) continue;
            largest = size.x * size.y;
            list = view;
            turn.position = place;
        }
    }
    if (!list) return false;
    const Vec2 seen = list->Object().Get<UIPanel>()->ClipSize();
    const float length = list->movement == UIScrollView::Movement::Horizontal ? seen.x : seen.y;
    // A page leaves one notch in sight for the reader: a length of 400 at 50 a notch gives 8 - 1 =
    // 7. Home and End use All, and for End that makes Scroll go on as the list grows.
    const float notches = key == Key::Home || key == Key::End ? All : isPage ? std::max(length / list->scrollWheelFactor - 1, 1.0f) : 1;
    const bool leadsOn = key == Key::Right || key == Key::Down || key == Key::PageDown || key == Key::End;
    // Downwards is negative, as for a wheel. Sideways is positive to the right, because the
    // forwarder turns the sign of a sideways stroke.
    turn.delta = isSideways ? Vec2{leadsOn ? notches : -notches, 0} : Vec2{0, leadsOn ? -notches : notches};
    ui.Handle(turn);
    return true;
}

}  // namespace engine
