#pragma once

#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/ui/UIWidget.h"

namespace engine {

enum class UISorting : int32_t { None, Name, Custom };  // None: the order in the tree

const EnumType* EnumNames(const UISorting*);

/// Lays out the active children of its object. What differs is where each goes.
///
/// `Reposition` lays out at once, or when the object becomes active; then `Repositioned` is told. A handler may remove itself.
class UILayout : public Component {
    COMPONENT(UILayout, Component)
public:
    UISorting sorting = UISorting::None;
    Func<bool(const GameObject& a, const GameObject& b)> customSort;
    Event<> Repositioned;

    void Reposition();
    /// At the next update: for many changes in one frame.
    void RepositionLater();

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    virtual void Place(std::vector<GameObject*>& /*children*/) {}

private:
    void PlaceAll();

    bool due = false;
};

/// Equal cells in lines. Empty active objects take a cell too.
class UIGrid : public UILayout {
    COMPONENT(UIGrid, UILayout)
public:
    enum class Arrangement : int32_t { Horizontal, Vertical };
    Arrangement arrangement = Arrangement::Horizontal;
    int32_t perLine = 0;  // 0: one line without end
    float cellWidth = 100, cellHeight = 100;
    Pivot pivot = Pivot::TopLeft;  // which place of the whole lies on the object

protected:
    void Place(std::vector<GameObject*>& children) override;
};

const EnumType* EnumNames(const UIGrid::Arrangement*);

/// Columns as wide and rows as high as what stands in them.
class UITable : public UILayout {
    COMPONENT(UITable, UILayout)
public:
    int32_t columns = 0;  // 0: one row
    Vec2 padding;
    bool upwards = false;

protected:
    void Place(std::vector<GameObject*>& children) override;
};

}  // namespace engine
