#pragma once

#include <variant>

#include "core/Game.h"
#include "engine/object/Event.h"
#include "engine/object/Members.h"
#include "engine/object/Template.h"
#include "engine/text/Format.h"
#include "engine/text/TextLayout.h"
#include "ui/UISwitcher.h"

namespace engine {
class UICollider;
class UILabel;
class UISprite;
}  // namespace engine

namespace game {

/// What a cell shows. Rows are sorted by texts and by whole and broken numbers of single size; all others count as equal.
using UIGridTableValue = std::variant<std::monostate, String, int32_t, float, FormatValue>;

/// One column of a table.
struct UIGridTableColumn {
    String name;
    Ptr<const Template> headerPrefab, cellPrefab;
    String fmt;              // for each value: "{0:N0}"; empty: as it is
    int32_t fixedWidth = 0;  // 0: as wide as what stands in it
    TextAlignment labelAlignment = TextAlignment::Center;
    /// Below 0: `a` stands first when the column ascends.
    Func<int32_t(const UIGridTableValue& a, const UIGridTableValue& b)> customSorter;
};

class UIGridTableCell : public Component {
    COMPONENT(UIGridTableCell, Component)
public:
    UIGridTableValue data;

    virtual void Refresh(const UIGridTableColumn& column);
    virtual void SetCellBgSize(const UIGridTableColumn& column, float cellWidth, float cellHeight);
    void PrepareLabel(const UIGridTableColumn& column);
    /// The backgrounds as the template has them: what was fitted to a column must not widen it.
    void RestoreBgSize();

private:
    Ref<UILabel> labelData;
    int32_t labelBorder = 0;  // room on each side of a label in a column of fixed width
    Ref<UISprite> spriteBg, spriteBgSelected;
    Vec2 bgSize, bgSelectedSize;
};

/// Above a column: its name, and a touch on it sorts the rows.
class UIGridTableHeader : public UIGridTableCell {
    COMPONENT(UIGridTableHeader, UIGridTableCell)
public:
    void Refresh(const UIGridTableColumn& column) override;
    void SetCellBgSize(const UIGridTableColumn& column, float cellWidth, float cellHeight) override;

    /// What the template's button calls.
    void SwitchingSortOrder();
    Event<bool> OnSwitchingSortOrder;  // descending from now on?
    bool IsSelected() const { return _isSelected; }
    void SetIsSelected(bool value);
    bool IsDescending() const { return _isDescending; }
    void SetIsDescending(bool value);

private:
    UISwitcherByBool switcherIsDescending, switcherIsSelected;
    Ref<UICollider> colliderSortingBtn;
    bool _isDescending = false, _isSelected = false;
};

/// Rows of values below headers that sort them. The first columns can be frozen: theirs is a parent of their own, so that the others
/// scroll beside them (see UIGridTableScroller).
///
///     table->SetHeaders(columns);
///     table->SetRowDatas({{"Lyra", 12, 0.5f}, {"Otto", 7, 0.25f}});
///     table->Renew();
class UIGridTable : public Component {
    COMPONENT(UIGridTable, Component)
public:
    using Row = List<UIGridTableValue>;

    void SetHeaders(const List<UIGridTableColumn>& headerDescs);
    /// A row may be shorter than there are columns; what is beyond the last one is left out.
    void SetRowDatas(const List<Row>& rowDatas);
    /// Sorts by the first column, writes, measures and places everything.
    void Renew();
    void SortByHeaderIdx(int headerIdx, bool isDescending);

    int SortedHeaderIdx() const;
    bool IsDescendingSort() const;
    const List<Vec2>& ColumnCellSizes() const { return _columnCellSizes; }

private:
    void RefreshCellSizes();
    void ResetPosition();
    void Sort(int column, bool isDescending);
    template <class Visit>
    void ForEachCell(Visit&& visit);  // with its column's index; headers first

    Ref<GameObject> gridFixed, gridHeader;        // headers: frozen, and the others
    Ref<GameObject> gridLeftCell, gridRightCell;  // cells
    Vec2 defaultCellPadding;
    int32_t fixedHeaderNum = 0;

    List<UIGridTableColumn> _descs;
    List<Ref<UIGridTableHeader>> _headers;
    List<List<Ref<UIGridTableCell>>> _rows;
    List<Vec2> _columnCellSizes;
};

}  // namespace game
