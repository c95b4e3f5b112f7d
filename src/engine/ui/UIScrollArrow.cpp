/*
 * Runs an arrow at one end of a sideways scroll view. Each late update first narrows the view so
 * that the right arrow covers no small entries, then fades entries that leave the view, then shows
 * or hides the button. A touch on the button turns the view by whole entries. The narrowing works
 * from measurements taken once, before anything was changed.
 */
#include "engine/ui/UIScrollArrow.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Members.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UIScrollView.h"

namespace engine {

MEMBERS(UIScrollArrow, view, button, leadsBack)

namespace {

/// From the first entry's middle to the last one's.
float Length(const UIGrid& entries) {
    float last = 0;
    for (const auto& entry : entries.Object().Children())
        if (entry->ActiveSelf()) last = std::max(last, entry->LocalPosition().x);
    return last;
}

}  // namespace

void UIScrollArrow::OnStart() {
    if (button) button->OnClick.Add(this, [this] { Turn(); });
}

bool UIScrollArrow::HasMore() const {
    constexpr float Sliver = 12;  // rings and shadows reach beyond the last one
    if (!view || !view->IsActive() || view->Fits()) return false;
    const float spare = view->Bounds().Size().x - view->Object().Get<UIPanel>()->ClipSize().x, at = view->DragAmount().x;
    // The way still left, in units: at 0.95 of a spare 200 only 10 remain to the right, which is
    // no more than a sliver.
    if ((leadsBack ? at : 1 - at) * spare <= Sliver) return false;
    const UIGrid* entries = view->Object().GetInChildren<UIGrid>();
    if (!entries || entries->Object().Parent() != &view->Object()) return true;
    // Figures may reach far beyond their own places: an entry is missed when a good part of its place is out of sight.
    const Rect seen = view->Object().Get<UIPanel>()->ClipRect();
    const float begin = entries->Object().LocalPosition().x, part = entries->cellWidth / 4;
    // An entry counts as missed when a quarter of a cell beyond its middle lies past the edge.
    // With cells of 100 and an edge at 400, a last middle at 380 gives 405, so there is more.
    return leadsBack ? begin - part < seen.x : begin + Length(*entries) + part > seen.x + seen.width;
}

void UIScrollArrow::KeepClear() {
    constexpr float Gap = 10;  // between entries, more or less
    UIPanel* panel = view ? view->Object().Get<UIPanel>() : nullptr;
    const UIGrid* entries = view ? view->Object().GetInChildren<UIGrid>() : nullptr;
    const UIWidget* arrow = button ? button->Object().widget : nullptr;
    if (leadsBack || !panel || !entries || !arrow) return;
    const Vec2 middle = panel->ClipCenter(), size = panel->ClipSize();
    const float edge = panel->ClipSoftness().x, half = float(arrow->Width()) / 2, step = entries->cellWidth;
    // Measured once, as clip and button are changed below and would spoil later measurements. The
    // clip offset is taken off so that a scrolled view measures the same.
    if (whole.width <= 0) {
        whole = {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
        home = button->Object().LocalPosition();
        reach = view->Object().WorldMatrix().Inverted().Point(button->Object().Position()).x - panel->ClipOffset().x - whole.x - edge;
    }
    // Entries that end before the arrow begins: with reach 360, half 20 and step 100 it is
    // floor(350 / 100) = 3.
    const float room = whole.width - 2 * edge + Gap, clear = std::floor((reach - half + Gap) / step);
    // Narrows only if the entries overflow the view, are less than three arrows wide, at least one
    // stays clear, and more than 0.3 of another would have been in view.
    const bool covers = Length(*entries) + step - Gap > whole.width + 1 && step < 6 * half && clear >= 1 && (clear + 0.3f) * step < room;
    const float width = covers ? clear * step - Gap + 2 * edge : whole.width;
    if (width == size.x) return;
    panel->SetClip({whole.x + width / 2, middle.y}, {width, size.y});
    // The arrow moves in beside the last clear entry. In the example above it goes by 300 + 20 -
    // 360 = -40.
    button->Object().SetLocalPosition(home + Vec3{covers ? clear * step + half - reach : 0, 0, 0});
}

void UIScrollArrow::HideWhatIsPast() {
    const UIGrid* entries = view ? view->Object().GetInChildren<UIGrid>() : nullptr;
    if (!entries || entries->Object().Parent() != &view->Object()) return;
    const Rect seen = view->Object().Get<UIPanel>()->ClipRect();
    const float step = entries->cellWidth, middle = seen.x + seen.width / 2;
    for (const auto& entry : entries->Object().Children()) {
        const float at = entries->Object().LocalPosition().x + entry->LocalPosition().x;
        // Each arrow cares for the entries on its own side of the middle, so two arrows don't set
        // the same alpha.
        if (!entry->widget || (at < middle) != leadsBack) continue;
        const float inSight = (leadsBack ? at - seen.x : seen.x + seen.width - at) + step / 2;
        // Full once a quarter of the place is in sight: with a step of 100, a middle 40 beyond the
        // edge leaves 10 in sight and gives 10 / 25 = 0.4.
        const float alpha = Clamp01(inSight / (step / 4));  // it comes as the strip moves
        if (entry->widget->Alpha() != alpha) entry->widget->SetAlpha(alpha);
    }
}

void UIScrollArrow::OnLateUpdate() {
    // Comes first, because the other two read the clip region that it may change.
    KeepClear();
    HideWhatIsPast();
    if (const bool shown = HasMore(); button && button->Object().ActiveSelf() != shown) button->Object().SetActive(shown);
}

/// By as many entries as are in view, so that none is passed over or cut at its beginning, also while it still turns.
void UIScrollArrow::Turn() {
    const Rect seen = view->Object().Get<UIPanel>()->ClipRect();
    const UIGrid* entries = view->Object().GetInChildren<UIGrid>();
    const float step = entries ? entries->cellWidth : seen.width * 0.8f;
    const float by = step * std::max(1.0f, std::floor(seen.width / step));
    // What a running turn has still to go is taken off, so a second touch counts from where the
    // first will end.
    view->CenterOn({seen.x + seen.width / 2 - view->Ahead().x + (leadsBack ? -by : by), seen.y + seen.height / 2});
}

}  // namespace engine
