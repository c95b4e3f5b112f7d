/*
 * Makes tooltip panels, places them beside their target and closes them. Create in the header
 * calls Make and Register; the caller then fills the panel and calls SetTarget, which measures it
 * and so has to come after the filling. A touch, a drag or the opener closes it through
 * CheckAndDestroy, which works once. The open tooltips of a world share the list _tooltips, whose
 * length lifts each new one above those before it.
 */
#include "ui/UITooltipBase.h"

#include <algorithm>

#include "core/VantorHelper.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UIScrollView.h"
#include "engine/ui/UISystem.h"
#include "engine/ui/UIToggle.h"
#include "ui/PopupLayer.h"
#include "ui/UITooltipOpener.h"

namespace game {
namespace {

PerWorld<List<Ref<UITooltipBase>>> _tooltips;

struct Bounds {
    // Starts inside out, so that the first corner sets both ends.
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    float z = 0;

    /// Of all that is seen on and below an object, in the world: neither rows that a list has out of sight, nor room that it leaves empty.
    explicit Bounds(const GameObject& object) {
        std::vector<UIWidget*> widgets;
        object.GetAllInChildren(widgets);
        const auto isEmpty = [](const UIWidget* widget) { return &widget->GetType() == &UIWidget::StaticType(); };
        // Widgets of exactly the type UIWidget count as empty room and are dropped, unless there
        // are no others: then they are the only measure of the object.
        if (!std::ranges::all_of(widgets, isEmpty)) std::erase_if(widgets, isEmpty);
        for (const UIWidget* widget : widgets) {
            Vec3 corners[4], clip[4];
            widget->WorldCorners(corners);
            const UIPanel* panel = widget->Object().GetInParent<UIPanel>();
            const bool isClipped = panel && panel->Clips();
            if (isClipped) panel->WorldCorners(clip);
            for (Vec3& c : corners) {
                // Corners are drawn in to the clipping panel. A row from y 90 to 130 under a panel
                // that ends at 100 counts as 90 to 100, and one wholly outside shrinks onto the
                // edge.
                if (isClipped) c = {std::clamp(c.x, clip[0].x, clip[2].x), std::clamp(c.y, clip[0].y, clip[2].y), c.z};
                low = {std::min(low.x, c.x), std::min(low.y, c.y)};
                high = {std::max(high.x, c.x), std::max(high.y, c.y)};
            }
        }
        const Vec3 place = object.Position();
        // With nothing to measure the box is the object's own position, as the inside-out start
        // would give a senseless place.
        if (widgets.empty()) low = high = {place.x, place.y};
        z = place.z;
    }
    Vec3 At(Pivot pivot) const {
        // The pivot as a share of each side: with x from 100 to 300, a share of 0.5 gives 200.
        const Vec2 share = PivotOffset(pivot);
        return {Lerp(low.x, high.x, share.x), Lerp(low.y, high.y, share.y), z};
    }
    bool Holds(const Vec3& place) const { return place.x >= low.x && place.x <= high.x && place.y >= low.y && place.y <= high.y; }
};

/// A touch tells what it is, and does nothing else.
bool OnlyTells(const UICollider& tile) {
    const UIToggle* choice = tile.Object().Get<UIToggle>();
    // A toggle that is disabled does not count as something a touch would do.
    return tile.Object().Get<UITooltipOpener>() && (!choice || !choice->Enabled());
}

/// Two entries of lists, or two tiles, that do the same when they are touched.
bool AreAlike(const UICollider& one, const UICollider& other) {
    // The same one is not its own like, so a touch on the tile that brought the tooltip is not
    // passed on to it as another click.
    if (&one == &other) return false;
    // Components are compared pair by pair, in their order, by type and by whether they are
    // enabled. A different number of them already makes the two unlike.
    const auto kind = [](const std::unique_ptr<Component>& part) { return std::pair(&part->GetType(), part->Enabled()); };
    return (OnlyTells(one) && OnlyTells(other)) ||
           std::ranges::equal(one.Object().Components(), other.Object().Components(), {}, kind, kind);
}

// The pivots are read as a grid of three rows: the number divided by 3 is the row, the remainder
// the column. FlipX turns 3 into 5, FlipY turns 1 into 7, and both leave 4, the middle, as it is.
Pivot FlipX(Pivot pivot) { return Pivot(int(pivot) / 3 * 3 + 2 - int(pivot) % 3); }
Pivot FlipY(Pivot pivot) { return Pivot((2 - int(pivot) / 3) * 3 + int(pivot) % 3); }

}  // namespace

RECORD_ENUM_NAMED(UITooltipParam::LayerType, "LayerType", Popup, Ui)
RECORD(UITooltipParam, opener, showTarget, showPosPivot, tooltipPivot, offset, limitPanel, customSortOrder, layerType)
MEMBERS(UITooltipBase, param)
METHODS(UITooltipBase, DestroySelf)

GameObject* UITooltipBase::Make(const Ptr<const Template>& prefab, const UITooltipParam& option) {
    World& world = Application::Instance()->GetWorld();
    PopupLayer* layer = option.layerType == UITooltipParam::LayerType::Popup ? PopupLayer::Instance() : nullptr;
    const UICamera* camera = world.Service<UISystem>().CameraOf(LayerUi);
    // Without a popup layer even a popup tooltip hangs below the camera and gets LayerUi. With
    // neither there is no place for it, and Create returns null.
    if (!layer && !camera) return nullptr;
    GameObject& object = prefab->Instantiate(world, layer ? &layer->Object() : &camera->Object());
    VantorHelper::SetLayer(object, layer ? LayerPopup : LayerUi);
    object.SetLocalPosition({});
    object.SetLocalScale(1);
    return &object;
}

void UITooltipBase::Register(const Ptr<UITooltipParam>& option) {
    param = option;
    std::vector<UIPanel*> panels;
    Object().GetAllInChildren(panels, true);
    if (!Object().Get<UIPanel>()) {  // a list in it has one, but what lies around that would stay below a popup
        // The added panel goes below those inside: inner depths of 3 and 5 leave lowest at 1 and
        // give it 0, an inner depth of -2 gives it -3.
        int lowest = 1;
        for (const UIPanel* panel : panels) lowest = std::min(lowest, panel->Depth());
        panels.push_back(&Object().Add<UIPanel>());
        panels.back()->SetDepth(lowest - 1);
    }
    // SetTarget always adds to these depths, not to the current ones, so calling it again does not
    // pile them up.
    for (UIPanel* panel : panels) _originalDepths.push_back({panel, panel->Depth()});
    _tooltips->push_back(this);
    UICollider* around = Object().Get<UICollider>();
    if (!around) return;
    // Whoever pulls or turns what lies below it has read it, and does that.
    around->Dragged.Add(this, [this](Vec2) {
        UISystem& ui = GetWorld().Service<UISystem>();
        // A copy, since the events handled below may change the current touch.
        const UITouch touch = *ui.CurrentTouch();
        // Has to come before Pick: it switches this panel off, so that Pick finds what lies below
        // and not this collider.
        GiveWay();
        const UICollider* below = ui.Pick(touch.downPosition);
        const UIDragForwarder* list = below ? below->Object().GetInParent<UIDragForwarder>() : nullptr;
        if (!list || !list->ScrollView()) return;  // a button would take a slip for a click
        // The drag is played again from its beginning, a press where the finger went down and then
        // a move to where it is now, so the list gets the whole way and not just the rest.
        InputEvent again;
        again.finger = touch.finger;
        again.kind = InputEvent::Kind::PointerDown;
        again.position = touch.downPosition;
        ui.Handle(again);
        again.kind = InputEvent::Kind::PointerMove;
        again.position = touch.position;
        ui.Handle(again);
    });
    around->Scrolled.Add(this, [this](float) {
        UISystem& ui = GetWorld().Service<UISystem>();
        InputEvent again;
        again.kind = InputEvent::Kind::Wheel;
        again.position = ui.CurrentTouch()->position;
        again.delta = ui.CurrentTouch()->delta;
        // Position and delta are read by now, and the panel is off before the wheel is handled
        // again, or it would meet this collider once more.
        GiveWay();
        ui.Handle(again);
    });
}

bool UITooltipBase::IsAnyShown() {
    return std::ranges::any_of(*_tooltips, [](const Ref<UITooltipBase>& one) { return one && !one->IsDying() && one->IsActive(); });
}

// ---- placing ----

void UITooltipBase::SetTarget(GameObject& target) {
    const UITouch* touch = GetWorld().Service<UISystem>().CurrentTouch();
    if (touch && !touch->longPressed) _touched = target.GetInParent<UICollider>();
    // The start, the reset of place and scale and the layouts all come before CalcPos, which works
    // with the size the panel has at that moment.
    GetWorld().StartPending();
    Object().SetLocalPosition({});
    Object().SetLocalScale(1);
    std::vector<UILayout*> layouts;  // its size depends on what it has to tell
    Object().GetAllInChildren(layouts);
    for (UILayout* layout : layouts) layout->Reposition();
    const GameObject& beside = param->showTarget ? *param->showTarget : target;
    Object().SetPosition(CalcPos(beside, param->showPosPivot, param->tooltipPivot));

    const UIRoot* root = target.GetInParent<UIRoot>();
    const UIPanel* limit = param->limitPanel ? param->limitPanel.Get() : root ? root->Object().Get<UIPanel>() : nullptr;
    // A copy, because ForceInBoundsPos may reverse it, while param is shared with the opener and
    // serves its next tooltip.
    Vec2 offset = param->offset;
    Vec3 corners[4];
    if (limit) {
        limit->WorldCorners(corners);
        Object().SetPosition(ForceInBoundsPos(beside, {corners[0].x, corners[0].y}, {corners[2].x, corners[2].y}, offset));
    }
    Object().SetLocalPosition(Object().LocalPosition() + Vec3{offset.x, offset.y, 0});
    // The other side may have too little room as well, and the offset may push the panel out
    // again; this last shift brings it back.
    if (limit) KeepWithin({corners[0].x, corners[0].y}, {corners[2].x, corners[2].y});

    const UIPanel* panel = target.GetInParent<UIPanel>();
    // This tooltip is already in the list and counts itself. Over a panel of depth 10 the first
    // adds 1011 to its own depths and the second 2011, which keeps the order of the panels inside
    // each.
    const int count = int(_tooltips->size());
    for (const PanelDepth& own : _originalDepths) {
        if (!own.panel) continue;
        own.panel->SetDepth(own.depth + (panel ? panel->Depth() + 1 : 1) + 1000 * count);
        own.panel->SetSortingOrder(param->customSortOrder + (panel ? panel->SortingOrder() : 0) + count + 1);
    }
}

Vec3 UITooltipBase::CalcPos(const GameObject& target, Pivot showPosPivot, Pivot tooltipPivot) const {
    // The way from the tooltip's own pivot point to its position, added to the target's point: a
    // target point at x 500, with the panel at 0 and its pivot point at -60, gives 560.
    return Bounds(target).At(showPosPivot) + (Object().Position() - Bounds(Object()).At(tooltipPivot));
}

Vec3 UITooltipBase::ForceInBoundsPos(const GameObject& target, Vec2 low, Vec2 high, Vec2& offset) const {
    const Bounds own(Object());
    Pivot at = param->showPosPivot, by = param->tooltipPivot;
    // Each axis turns by itself and takes its part of the offset along: too little room above
    // turns only the y side, and an offset of 8 becomes -8.
    if (own.low.x < low.x || own.high.x > high.x) {
        at = FlipX(at), by = FlipX(by);
        offset.x = -offset.x;
    }
    if (own.low.y < low.y || own.high.y > high.y) {
        at = FlipY(at), by = FlipY(by);
        offset.y = -offset.y;
    }
    return CalcPos(target, at, by);
}

void UITooltipBase::KeepWithin(Vec2 low, Vec2 high) {
    const Bounds own(Object());
    Vec3 place = Object().Position();
    // Moves by just what sticks out: a right edge at 900 with a limit of 850 moves it 50 to the
    // left. If it sticks out at both ends, the low one is brought in.
    if (own.low.x < low.x) place.x += low.x - own.low.x;
    else if (own.high.x > high.x) place.x -= own.high.x - high.x;
    if (own.low.y < low.y) place.y += low.y - own.low.y;
    else if (own.high.y > high.y) place.y -= own.high.y - high.y;
    Object().SetPosition(place);
}

// ---- closing ----

void UITooltipBase::Destroy(GameObject& object) {
    if (UITooltipBase* tooltip = object.Get<UITooltipBase>()) tooltip->CheckAndDestroy();
}

void UITooltipBase::GiveWay() {
    // The opener is told while it still has the tooltip in its list, as it raises its event only
    // for one it finds there.
    if (param && param->opener) param->opener->OnTooltipIsDestroyedSelf(*this);
    CheckAndDestroy();
    Object().SetActive(false);  // it lies over everything
}

void UITooltipBase::DestroySelf() {
    UISystem& ui = GetWorld().Service<UISystem>();
    const UITouch* touch = ui.CurrentTouch();
    // Measured before GiveWay, which switches the panel off; Pick comes after it, so that the
    // panel is not hit itself.
    const bool isBeside = touch && touch->camera && !Bounds(Object()).Holds(touch->camera->ToWorld(touch->position));
    GiveWay();
    UICollider* other = isBeside && _touched ? ui.Pick(touch->position) : nullptr;
    if (other && AreAlike(*_touched, *other)) other->Clicked();
}

void UITooltipBase::CheckAndDestroy() {
    if (_isDestroyed) return;
    _isDestroyed = true;
    for (const PanelDepth& own : _originalDepths)
        if (own.panel) own.panel->SetDepth(own.depth);
    // Taken out at once and not only in OnDestroy, so that a tooltip opened right after this one
    // is not lifted for it.
    std::erase(*_tooltips, Ref<UITooltipBase>(this));
    Object().Destroy();
}

void UITooltipBase::OnDestroy() {
    // Those that go with their scene must not lift later ones.
    std::erase_if(*_tooltips, [this](const Ref<UITooltipBase>& tooltip) { return !tooltip || tooltip == this; });
}

}  // namespace game
