/*
 * Builds a table from templates, with a header and cells for each column, and keeps it sorted,
 * measured and laid out. The calls go in order: headers set the columns, rows fill them, and Renew
 * then sorts, writes, measures and places. Cells hold their values as data, so sorting compares
 * these and not what the labels show. A touch on a header comes back through its event to
 * SortByHeaderIdx, which reorders the rows and places them again without measuring, since each
 * column still has the same cells.
 */
#include "ui/UIGridTable.h"

#include <algorithm>
#include <cmath>

#include "core/VantorHelper.h"
#include "engine/base/Sort.h"
#include "engine/object/MayLack.h"
#include "engine/object/World.h"
#include "engine/ui/UIBounds.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "ui/UIGridTableScroller.h"

namespace game {

MEMBERS(UIGridTableCell, labelData, labelBorder, spriteBg, spriteBgSelected)
MAY_LACK(UIGridTableCell, labelData, spriteBgSelected)
MEMBERS(UIGridTableHeader, switcherIsDescending, switcherIsSelected, colliderSortingBtn)
MAY_LACK(UIGridTableHeader, switcherIsDescending, switcherIsSelected)
METHODS(UIGridTableHeader, SwitchingSortOrder)
MEMBERS(UIGridTable, gridFixed, gridHeader, gridLeftCell, gridRightCell, defaultCellPadding, fixedHeaderNum)

namespace {

/// As people sort names: capitals count only between words that are otherwise equal.
int CompareTexts(std::string_view a, std::string_view b) {
    // Bytes are compared unsigned, so those of letters beyond ASCII come after all ASCII ones;
    // only A to Z are folded.
    const auto folded = [](char c) { return c >= 'A' && c <= 'Z' ? uint8_t(c + 32) : uint8_t(c); };
    for (size_t i = 0; i < std::min(a.size(), b.size()); ++i)
        if (folded(a[i]) != folded(b[i])) return folded(a[i]) < folded(b[i]) ? -1 : 1;
    // If one text begins with the whole other, the shorter is first. At equal length the negated
    // comparison puts small letters before capitals: "lyra" before "Lyra".
    return a.size() != b.size() ? (a.size() < b.size() ? -1 : 1) : -a.compare(b);
}

int CompareValues(const UIGridTableValue& a, const UIGridTableValue& b) {
    if (a.index() != b.index()) return 0;
    if (const String* text = std::get_if<String>(&a)) return CompareTexts(text->View(), std::get<String>(b).View());
    if (const int32_t* whole = std::get_if<int32_t>(&a)) return *whole < std::get<int32_t>(b) ? -1 : *whole > std::get<int32_t>(b);
    if (const float* real = std::get_if<float>(&a)) {
        const float other = std::get<float>(b);
        // NaN comes before all numbers and equals itself: NaN against 5 gives 0 - 1. Plain
        // comparisons would call it equal to every number, which breaks the order that sorting
        // relies on.
        if (std::isnan(*real) || std::isnan(other)) return int(std::isnan(other)) - int(std::isnan(*real));
        return *real < other ? -1 : *real > other;
    }
    return 0;
}

FormatValue Formattable(const UIGridTableValue& value) {
    return std::visit([](const auto& v) {
        if constexpr (std::is_same_v<std::decay_t<decltype(v)>, std::monostate>) return FormatValue();
        else return FormatValue(v);
    }, value);
}

template <class Cell>
Cell& Make(const Ptr<const Template>& prefab, World& world, const Ref<GameObject>& parent) {
    GameObject& object = prefab ? prefab->Instantiate(world, parent.Get()) : world.Create("Cell", parent.Get());
    if (parent) VantorHelper::SetLayer(object, parent->Layer());
    if (Cell* cell = object.Get<Cell>()) return *cell;
    LogError(object.Name() + ": no " + Cell::StaticType().name + " on its root");
    return object.Add<Cell>();  // an empty cell keeps the others in their columns
}

float Even(float value) { return std::nearbyint(value); }  // a half goes to the even neighbour

}  // namespace

// ---- cells ----

void UIGridTableCell::PrepareLabel(const UIGridTableColumn& column) {
    // A fixed column fits the text to itself; in others the text keeps its size and the column is
    // measured from it.
    if (labelData) labelData->SetOverflow(column.fixedWidth > 0 ? TextOverflow::Shrink : TextOverflow::ResizeFreely);
    const auto size = [](const Ref<UISprite>& sprite) { return sprite ? Vec2{float(sprite->Width()), float(sprite->Height())} : Vec2(); };
    // Taken before SetCellBgSize first changes the sprites; a later call would note the stretched
    // sizes as the template's.
    bgSize = size(spriteBg);
    bgSelectedSize = size(spriteBgSelected);
}

void UIGridTableCell::RestoreBgSize() {
    if (spriteBg) spriteBg->SetSize(int(bgSize.x), int(bgSize.y));
    if (spriteBgSelected) spriteBgSelected->SetSize(int(bgSelectedSize.x), int(bgSelectedSize.y));
}

void UIGridTableCell::Refresh(const UIGridTableColumn& column) {
    if (!labelData) return;
    const FormatValue value = Formattable(data);
    labelData->SetPlainText(column.fmt.empty() ? value.Text() : Format(column.fmt.View(), value));
}

void UIGridTableCell::SetCellBgSize(const UIGridTableColumn& column, float cellWidth, float cellHeight) {
    if (labelData) {
        labelData->SetAlignment(column.labelAlignment);
        // A column 120 wide with a border of 8 leaves 104 for the text.
        if (column.fixedWidth > 0) labelData->SetWidth(int(cellWidth) - 2 * labelBorder);
    }
    if (spriteBg) spriteBg->SetSize(int(cellWidth), int(cellHeight));
    if (spriteBgSelected) spriteBgSelected->SetSize(int(cellWidth), int(cellHeight));
}

void UIGridTableHeader::Refresh(const UIGridTableColumn& column) {
    UIGridTableCell::Refresh(column);
    switcherIsDescending.Switch(_isDescending);
}

void UIGridTableHeader::SetCellBgSize(const UIGridTableColumn& column, float cellWidth, float cellHeight) {
    UIGridTableCell::SetCellBgSize(column, cellWidth, cellHeight);
    if (!colliderSortingBtn) return;
    colliderSortingBtn->fitsWidget = false;
    colliderSortingBtn->size = {cellWidth, cellHeight};
}

void UIGridTableHeader::SetIsSelected(bool value) {
    _isSelected = value;
    switcherIsSelected.Switch(value);
}
void UIGridTableHeader::SetIsDescending(bool value) {
    _isDescending = value;
    switcherIsDescending.Switch(value);
}
// Sort leaves descending off on the headers it doesn't select, so the first touch on another
// column sorts it descending and the next one ascending.
void UIGridTableHeader::SwitchingSortOrder() {
    SetIsDescending(!_isDescending);
    OnSwitchingSortOrder(_isDescending);
}

// ---- the table ----

void UIGridTable::SetHeaders(const List<UIGridTableColumn>& headerDescs) {
    // Clearing the list alone would leave the old header objects standing in the grids. Rows stay
    // until SetRowDatas replaces them.
    for (const Ref<UIGridTableHeader>& header : _headers)
        if (header) header->Object().Destroy();
    _headers.clear();
    _descs = headerDescs;
    _columnCellSizes = List<Vec2>::Sized(_descs.size());
    for (size_t i = 0; i < _descs.size(); ++i) {
        // With fixedHeaderNum 1, column 0 goes to the frozen parent and the others to the
        // scrolling one; SetRowDatas makes the same choice for cells.
        auto& header = Make<UIGridTableHeader>(_descs[i].headerPrefab, GetWorld(), int(i) < fixedHeaderNum ? gridFixed : gridHeader);
        header.data = _descs[i].name;
        header.PrepareLabel(_descs[i]);
        header.OnSwitchingSortOrder.Add(this, [this, i](bool isDescending) { SortByHeaderIdx(int(i), isDescending); });
        _headers.push_back(&header);
    }
}

void UIGridTable::SetRowDatas(const List<Row>& rowDatas) {
    // Columns bring the templates for the cells, so without them the call leaves the rows as they
    // are.
    if (_descs.empty()) return;
    for (const auto& row : _rows)
        for (const Ref<UIGridTableCell>& cell : row)
            if (cell) cell->Object().Destroy();
    _rows.clear();
    for (const Row& values : rowDatas) {
        auto& row = _rows.emplace_back();
        for (size_t i = 0; i < std::min(values.size(), _descs.size()); ++i) {
            auto& cell = Make<UIGridTableCell>(_descs[i].cellPrefab, GetWorld(), int(i) < fixedHeaderNum ? gridLeftCell : gridRightCell);
            cell.data = values[i];
            cell.PrepareLabel(_descs[i]);
            row.push_back(&cell);
        }
    }
}

template <class Visit>
void UIGridTable::ForEachCell(Visit&& visit) {
    const auto each = [&](const auto& cells) {
        // Rows may be shorter than the columns, or longer if they come from before a change of
        // headers.
        for (size_t i = 0; i < std::min(cells.size(), _descs.size()); ++i)
            if (cells[i]) visit(*cells[i], i);
    };
    each(_headers);
    for (const auto& row : _rows) each(row);
}

void UIGridTable::Renew() {
    if (!_headers.empty()) Sort(0, false);
    // Labels must be written before they are measured, and sizes known before anything is placed.
    // The scroller comes last because it measures the placed grids.
    ForEachCell([this](UIGridTableCell& cell, size_t column) { cell.Refresh(_descs[column]); });
    RefreshCellSizes();
    ResetPosition();
    if (UIGridTableScroller* scroller = Object().Get<UIGridTableScroller>()) scroller->Init();
}

void UIGridTable::RefreshCellSizes() {
    // Starting from zero lets a column become narrower when its texts do.
    std::fill(_columnCellSizes.begin(), _columnCellSizes.end(), Vec2());
    ForEachCell([this](UIGridTableCell& cell, size_t column) {
        cell.RestoreBgSize();
        const Vec2 size = BoundsOf(cell.Object(), cell.Object(), !cell.Object().IsActive()).Size();
        Vec2& largest = _columnCellSizes[column];
        largest = {std::max(largest.x, size.x), std::max(largest.y, size.y)};
    });
    for (size_t i = 0; i < _columnCellSizes.size(); ++i) {
        // Measured across the world's scale: 75 comes as 74.99999, which would be cut to 74.
        const Vec2 size{std::round(_columnCellSizes[i].x * 64) / 64, std::round(_columnCellSizes[i].y * 64) / 64};
        // 74.99999 * 64 rounds to 4800, and 4800 / 64 is 75. Padding of 10 makes 85; a fixed width
        // of 120 then replaces that, padding included.
        _columnCellSizes[i] = size + defaultCellPadding;
        if (_descs[i].fixedWidth > 0) _columnCellSizes[i].x = float(_descs[i].fixedWidth);
    }
    ForEachCell([this](UIGridTableCell& cell, size_t column) {
        cell.SetCellBgSize(_descs[column], _columnCellSizes[column].x, _columnCellSizes[column].y);
    });
}

/// Columns and rows go by whole units from the first ones, so that letters stay sharp.
void UIGridTable::ResetPosition() {
    if (_columnCellSizes.empty()) return;
    // Places are cell centres, so half a cell's size to the right and down puts the first cell's
    // corner at the grid's origin.
    const Vec2 first{_columnCellSizes[0].x / 2, -_columnCellSizes[0].y / 2};
    float offset = 0;
    for (size_t column = 0; column < _columnCellSizes.size(); ++column) {
        // From centre to centre it is half of each neighbour: widths 85 and 120 give 102.5, which
        // goes to 102.
        if (column > 0) offset = Even(offset + _columnCellSizes[column - 1].x / 2 + _columnCellSizes[column].x / 2);
        if (_headers[column]) _headers[column]->Object().SetLocalPosition({first.x + offset, first.y, 0});
        float down = 0;
        for (const auto& row : _rows) {
            down = Even(down - _columnCellSizes[column].y);
            if (column < row.size() && row[column]) row[column]->Object().SetLocalPosition({first.x + offset, first.y + down, 0});
        }
    }
}

void UIGridTable::SortByHeaderIdx(int headerIdx, bool isDescending) {
    if (headerIdx < 0 || headerIdx >= int(_descs.size())) return;
    Sort(headerIdx, isDescending);
    ResetPosition();
    if (UIGridTableScroller* scroller = Object().Get<UIGridTableScroller>()) scroller->ToFirstRow();  // that's what one sorts for
}

void UIGridTable::Sort(int column, bool isDescending) {
    for (size_t i = 0; i < _headers.size(); ++i) {
        if (!_headers[i]) continue;
        // SortedHeaderIdx and IsDescendingSort read these flags; the chosen column is stored
        // nowhere else.
        _headers[i]->SetIsSelected(int(i) == column);
        _headers[i]->SetIsDescending(int(i) == column && isDescending);
    }
    const auto& custom = _descs[size_t(column)].customSorter;
    using Cells = List<Ref<UIGridTableCell>>;
    engine::Sort(_rows, [&](const Cells& a, const Cells& b) {
        const UIGridTableCell *cellA = a.ValueAt(column).Get(), *cellB = b.ValueAt(column).Get();
        // Decided before the swap below, or descending order would bring the empty rows to the
        // top. If both lack a value, neither goes first.
        if (!cellA || !cellB) return cellA && !cellB;  // rows without a value stand last, whatever the direction
        // Swapping the cells keeps equal ones equal; turning the result round would put each
        // before the other.
        if (isDescending) std::swap(cellA, cellB);
        return (custom ? custom(cellA->data, cellB->data) : CompareValues(cellA->data, cellB->data)) < 0;
    });
}

int UIGridTable::SortedHeaderIdx() const {
    for (size_t i = 0; i < _headers.size(); ++i)
        if (_headers[i] && _headers[i]->IsSelected()) return int(i);
    return 0;
}
bool UIGridTable::IsDescendingSort() const {
    const UIGridTableHeader* header = _headers.ValueAt(SortedHeaderIdx()).Get();
    // An index of 0 can also mean that no header is selected, hence the second look at IsSelected.
    return header && header->IsSelected() && header->IsDescending();
}

}  // namespace game
