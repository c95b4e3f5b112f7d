#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"

namespace engine {
class UIPanel;
class UIScrollView;
class UIWidget;
}  // namespace engine

namespace game {

/// On whatever is touched in a table: hands the touch to the table's scroller.
class UIGridTableDragScroller : public Component {
    COMPONENT(UIGridTableDragScroller, Component)
public:
    bool canMoveHorizontal = false, canMoveVertical = false;
    Func<void(bool canMoveHorizontal, bool canMoveVertical)> onDisable;
    Func<void(bool down)> onPress;
    Func<void(Vec2 delta)> onDrag;
    Func<void(float wheel)> onScroll;

protected:
    void OnEnable() override;
    void OnDisable() override;
};

/// Moves the scroll views of a table as one: a drag goes sideways or up and down, as it began, and all views of that direction follow.
///
/// Each panel below the table with a child "Grid" is cut to what of it lies within `widgetLimitArea`. Cells that move both ways lie in a
/// horizontal view inside a vertical one.
class UIGridTableScroller : public Component {
    COMPONENT(UIGridTableScroller, Component)
public:
    /// After the table's cells have changed.
    void Init();
    void ToFirstRow();

private:
    void FindPanels();
    void SettingPanels();
    void FitPanel(UIPanel& panel);  // to the limit
    void CreateTableDragScroller(UIScrollView& scrollView);
    void OnPressEvent(bool pressed);
    void OnDragEvent(Vec2 delta);
    void OnScrollEvent(float wheel);
    void OnDisableEvent(bool canMoveHorizontal, bool canMoveVertical);

    Ref<UIWidget> widgetLimitArea;
    Ref<UIPanel> panelFixed;  // the frozen corner: as large as what stands in it

    List<Ref<UIPanel>> _panels;
    List<Ref<UIScrollView>> _horizontalScrollViews, _verticalScrollViews;
    bool _isStartedDrag = false, _isHorizontal = false;
};

}  // namespace game
