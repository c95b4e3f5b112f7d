/*
 * Fits the table's panels to the visible area and lets one touch on a cell reach several scroll
 * views. Init finds the panels and views, clips the panels, and replaces the drag forwarders below
 * the views with components that report touches back here through hooks. A press goes to all
 * views; the first drag decides for one direction, and the views of the other are let go. All
 * cells share that one decision until release. Init must follow when cells are made anew, as these
 * have no hooks yet and their sizes may differ; UIGridTable::Renew sees to it.
 */
#include "ui/UIGridTableScroller.h"

#include <algorithm>
#include <cmath>

#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIBounds.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UIScrollView.h"

namespace game {

MEMBERS(UIGridTableDragScroller)
MEMBERS(UIGridTableScroller, widgetLimitArea, panelFixed)

void UIGridTableDragScroller::OnEnable() {
    UICollider& collider = Object().GetOrAdd<UICollider>();
    // Enabling can come repeatedly; a handler left from before would pass each drag on twice.
    collider.Pressed.RemoveAllOf(this);
    collider.Dragged.RemoveAllOf(this);
    collider.Scrolled.RemoveAllOf(this);
    collider.Pressed.Add(this, [this](bool down) {
        if (IsActive() && onPress) onPress(down);
    });
    collider.Dragged.Add(this, [this](Vec2 delta) {
        if (IsActive() && onDrag) onDrag(delta);
    });
    collider.Scrolled.Add(this, [this](float wheel) {
        if (IsActive() && onScroll) onScroll(wheel);
    });
}

void UIGridTableDragScroller::OnDisable() {
    // A cell hidden under the finger may get no release, so its views are let go here.
    if (onDisable) onDisable(canMoveHorizontal, canMoveVertical);
}

namespace {

void Press(const List<Ref<UIScrollView>>& views, bool down) {
    for (const Ref<UIScrollView>& view : views)
        if (view) view->Press(down);
}

bool IsInVerticalView(const UIPanel& panel) {
    // The search starts above the panel, so a scroll view on the panel itself doesn't count as the
    // outer one.
    const GameObject* above = panel.Object().Parent();
    const UIScrollView* outer = above ? above->GetInParent<UIScrollView>() : nullptr;
    return outer && outer->movement == UIScrollView::Movement::Vertical;
}

}  // namespace

void UIGridTableScroller::Init() {
    _isStartedDrag = _isHorizontal = false;
    FindPanels();
    SettingPanels();
}

void UIGridTableScroller::ToFirstRow() {
    for (const Ref<UIScrollView>& view : _verticalScrollViews)
        if (view) view->ResetPosition();
}

void UIGridTableScroller::FindPanels() {
    // Searched once: a second run would add the same views to the lists again, and each drag would
    // move them twice.
    if (!_panels.empty()) return;
    std::vector<UIPanel*> panels;
    std::vector<UIScrollView*> views;
    Object().GetAllInChildren(panels);
    Object().GetAllInChildren(views);
    _panels = List<Ref<UIPanel>>(panels.begin(), panels.end());
    for (UIScrollView* view : views) {
        if (view->movement == UIScrollView::Movement::Horizontal) _horizontalScrollViews.push_back(view);
        if (view->movement == UIScrollView::Movement::Vertical) _verticalScrollViews.push_back(view);
    }
}

void UIGridTableScroller::SettingPanels() {
    for (const Ref<UIPanel>& panel : _panels) {  // all back to their starts, before any is measured
        if (!panel || !panel->Object().Find("Grid")) continue;
        panel->Object().SetLocalPosition({});
        panel->SetClipOffset({});
    }
    for (const Ref<UIPanel>& panel : _panels)
        if (panel) FitPanel(*panel);
    for (const auto* views : {&_horizontalScrollViews, &_verticalScrollViews})
        for (const Ref<UIScrollView>& view : *views) {
            if (!view) continue;
            view->StopMoving();
            // The cells may have changed, so bounds measured for the earlier ones no longer hold.
            view->InvalidateBounds();
            CreateTableDragScroller(*view);
        }
    if (!panelFixed) return;
    const UIBounds corner = BoundsOf(panelFixed->Object());
    panelFixed->SetClip(corner.Center(), corner.Size());
}

void UIGridTableScroller::FitPanel(UIPanel& panel) {
    GameObject* grid = panel.Object().Find("Grid");
    if (!grid || !widgetLimitArea) return;
    const UIBounds content = BoundsOf(*grid, panel.Object());
    if (content.empty) return;
    Vec3 corners[4];
    widgetLimitArea->WorldCorners(corners);
    // Content and corners must be compared in the same space, the panel's.
    const Mat4 into = panel.Object().WorldMatrix().Inverted();
    const Vec3 low = into.Point(corners[0]), high = into.Point(corners[2]);
    // The clip is what area and content share: an area from -300 to 300 and content from 0 to 500
    // give 0 to 300, so centre 150 and width 300.
    Vec2 min{std::clamp(low.x, content.min.x, content.max.x), std::clamp(low.y, content.min.y, content.max.y)};
    Vec2 max{std::clamp(high.x, content.min.x, content.max.x), std::clamp(high.y, content.min.y, content.max.y)};
    if (IsInVerticalView(panel)) {  // the outer view cuts the rows; this region moves with them
        min.y = content.min.y;
        max.y = content.max.y;
    }
    panel.SetClip((min + max) * 0.5f, max - min);
}

/// Cells know only one scroll view by themselves.
void UIGridTableScroller::CreateTableDragScroller(UIScrollView& scrollView) {
    std::vector<UIDragForwarder*> forwarders;
    scrollView.Object().GetAllInChildren(forwarders);
    for (UIDragForwarder* forwarder : forwarders) {
        GameObject& touched = forwarder->Object();
        touched.GetOrAdd<UIGridTableDragScroller>();
        forwarder->GetWorld().Destroy(*forwarder);
    }
    // Searched afresh rather than taken from the forwarders: those are replaced just once, but a
    // cell that lies below a second view needs that view's flag too.
    std::vector<UIGridTableDragScroller*> scrollers;
    scrollView.Object().GetAllInChildren(scrollers);
    for (UIGridTableDragScroller* scroller : scrollers) {
        (scrollView.movement == UIScrollView::Movement::Horizontal ? scroller->canMoveHorizontal : scroller->canMoveVertical) = true;
        // The hooks test this reference, as a cell may be disabled after the table's scroller has
        // gone.
        const Ref<UIGridTableScroller> self = this;
        scroller->onPress = [self](bool down) {
            if (self) self->OnPressEvent(down);
        };
        scroller->onDrag = [self](Vec2 delta) {
            if (self) self->OnDragEvent(delta);
        };
        scroller->onScroll = [self](float wheel) {
            if (self) self->OnScrollEvent(wheel);
        };
        scroller->onDisable = [self](bool horizontal, bool vertical) {
            if (self) self->OnDisableEvent(horizontal, vertical);
        };
    }
}

void UIGridTableScroller::OnPressEvent(bool pressed) {
    // The next drag then chooses its direction anew.
    if (!pressed) _isStartedDrag = false;
    Press(_horizontalScrollViews, pressed);
    Press(_verticalScrollViews, pressed);
}

void UIGridTableScroller::OnDragEvent(Vec2 delta) {
    if (!std::exchange(_isStartedDrag, true)) {
        // (0.03, 0.01) is horizontal, as 0.03 > 0.02; (0.03, 0.025) is vertical, as 0.03 < 0.035.
        // Nearly equal movements thus scroll the rows.
        _isHorizontal = std::abs(delta.x) > std::abs(delta.y) + 0.01f;  // touches come as shares of the window
        Press(_isHorizontal ? _verticalScrollViews : _horizontalScrollViews, false);
    }
    for (const Ref<UIScrollView>& view : _isHorizontal ? _horizontalScrollViews : _verticalScrollViews)
        if (view) view->Drag(delta);
}

void UIGridTableScroller::OnScrollEvent(float wheel) {
    for (const Ref<UIScrollView>& view : _verticalScrollViews)
        if (view) view->Scroll(wheel);
}

void UIGridTableScroller::OnDisableEvent(bool canMoveHorizontal, bool canMoveVertical) {
    // Views in a direction that the cell can't move keep their press.
    if (canMoveHorizontal) Press(_horizontalScrollViews, false);
    if (canMoveVertical) Press(_verticalScrollViews, false);
}

}  // namespace game
