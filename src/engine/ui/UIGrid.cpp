/*
 * Places the children of an object, in equal cells or in rows and columns measured from what
 * stands in them. A request sets `due`, and the next update runs Reposition: it gathers and sorts
 * the children, hands them to the virtual Place, then tells Repositioned.
 */
#include "engine/ui/UIGrid.h"

#include <algorithm>

#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/ui/UIBounds.h"

namespace engine {

RECORD_ENUM(UISorting, None, Name, Custom)
RECORD_ENUM_NAMED(UIGrid::Arrangement, "Arrangement", Horizontal, Vertical)

MEMBERS(UILayout, sorting, Repositioned)
METHODS(UILayout, Reposition)
MEMBERS(UIGrid, arrangement, perLine, cellWidth, cellHeight, pivot)
MEMBERS(UITable, columns, padding, upwards)

void UILayout::Reposition() {
    // The request outlives the time in which the object is inactive; OnUpdate finds it later.
    if (!Object().IsActive()) {
        due = true;
        return;
    }
    // Cleared before placing, so that a handler which calls RepositionLater gets its own pass at
    // the next update.
    due = false;
    PlaceAll();
    Repositioned();
}

void UILayout::PlaceAll() {
    std::vector<GameObject*> children;
    for (const auto& child : Object().Children())
        if (child->ActiveSelf() && !child->IsDying()) children.push_back(child.get());
    if (sorting == UISorting::Name)
        Sort(children, [](const GameObject* a, const GameObject* b) { return a->Name().View() < b->Name().View(); });
    else if (sorting == UISorting::Custom && customSort)
        Sort(children, [this](const GameObject* a, const GameObject* b) { return customSort(*a, *b); });
    Place(children);
}

void UILayout::RepositionLater() { due = true; }

void UILayout::OnEnable() { due = true; }

void UILayout::OnUpdate() {
    if (due) Reposition();
}

/// What a routine has shown since isn't drawn on one heap until the next update, which measures it anew: by then labels know their size.
void UILayout::OnLateUpdate() {
    // `due` stays set, so the next update places again and tells Repositioned then.
    if (due) PlaceAll();
}

void UIGrid::Place(std::vector<GameObject*>& children) {
    const int count = int(children.size());
    // At least 1, or no children would mean a division by zero below. Seven children with perLine
    // 3 make lines = (7 + 2) / 3 = 3.
    const int line = perLine > 0 ? perLine : std::max(count, 1);
    const int along = std::min(line, count), lines = (count + line - 1) / line;
    const bool across = arrangement == Arrangement::Horizontal;
    const int columns = across ? along : lines, rows = across ? lines : along;
    // Cells are centred on their place; the pivot says where the whole lies.
    const Vec2 share = PivotOffset(pivot);
    // Three columns of 100 with share.x 0.5 start at -100 and end at 100. Rows run downwards from
    // startY, so share.y 1 puts the first row at 0.
    const float startX = -share.x * float(std::max(columns - 1, 0)) * cellWidth;
    const float startY = (1 - share.y) * float(std::max(rows - 1, 0)) * cellHeight;
    for (int i = 0; i < count; ++i) {
        const int column = across ? i % line : i / line, row = across ? i / line : i % line;
        const float z = children[size_t(i)]->LocalPosition().z;
        children[size_t(i)]->SetLocalPosition({startX + float(column) * cellWidth, startY - float(row) * cellHeight, z});
    }
}

void UITable::Place(std::vector<GameObject*>& children) {
    const size_t perRow = columns > 0 ? size_t(columns) : std::max<size_t>(children.size(), 1);
    std::vector<UIBounds> bounds;
    std::vector<float> widths(perRow), heights((children.size() + perRow - 1) / perRow);
    for (size_t i = 0; i < children.size(); ++i) {
        // Measured as the child stands in the table, with its own scale.
        const UIBounds b = BoundsOf(*children[i], Object());
        bounds.push_back(b);
        widths[i % perRow] = std::max(widths[i % perRow], b.Size().x);
        heights[i / perRow] = std::max(heights[i / perRow], b.Size().y);
    }
    float y = 0;
    for (size_t row = 0; row < heights.size(); ++row) {
        float x = 0;
        y += upwards ? padding.y : -padding.y;
        for (size_t column = 0; column < perRow && row * perRow + column < children.size(); ++column) {
            GameObject& child = *children[row * perRow + column];
            const UIBounds& b = bounds[row * perRow + column];
            x += padding.x;
            if (!b.empty) {
                // Moved by the gap between the wanted edge and the measured one: a child at 10
                // whose bounds begin at -20 goes to 35 to begin at 5.
                const Vec3 at = child.LocalPosition();
                const float top = upwards ? y + heights[row] : y;
                child.SetLocalPosition({at.x + x - b.min.x, at.y + top - b.max.y, at.z});
            }
            // Padding lies on both sides, so neighbours stand two paddings apart. An empty child
            // isn't moved but keeps its column.
            x += widths[column] + padding.x;
        }
        y += upwards ? heights[row] + padding.y : -heights[row] - padding.y;
    }
}

}  // namespace engine
