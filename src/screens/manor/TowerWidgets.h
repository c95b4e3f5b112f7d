/*
 * Describes one kind of tower, with its upgrades and its place in a layout, and declares the views
 * that show it. A view gets the tower as its source; ValueOf, Holds and Feature are its private
 * answers about texts and conditions. The list element adds nothing to the single view, so both
 * show a tower by the same code.
 */
#pragma once

#include "data/ManorRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UISprite;
}

namespace game {

class UIActorRaceTagList;
class UIModelViewer;

/// A kind of tower: by itself, or as it may be placed in a layout.
struct UITowerInfoSource {
    const TowerData* data = nullptr;
    int32_t upgradeCount = 0;
    const ManorData* manor = nullptr;  // null: it is only told about
    Ptr<ManorLayoutSchema> layout;

    // Without a layout nothing counts as placed. With one, data must be set, as its type is what
    // the layout is searched for.
    bool IsPlaced() const { return layout && layout->FindTower(data->type); }
    bool IsCostOver() const;
    // Without a manor this is true at once, and neither layout nor cost is asked.
    bool IsPlaceable() const { return !manor || (!IsPlaced() && !IsCostOver()); }
};

class UITowerInfo : public UIInfo<UITowerInfoSource> {
    COMPONENT(UITowerInfo, UIInfo<UITowerInfoSource>)
    LAYOUT_ASKS((None, NameWithLevel, Cost, Size, Desc, Level, Name, FeatureTitle, FeatureDesc, DisableReason, FirstStep),
                (Always, IsPlaced, IsDisabled, HasFeature))
public:
    void OnDragModelViewer(Vec2 delta);

protected:
    void OnRefresh() override;

private:
    FormatValue ValueOf(LabelFormatterValueType value) const;
    bool Holds(LabelFormatterConditionType condition) const;
    String Feature(bool title) const;

    Ref<UIModelViewer> modelViewer;
    Ref<UISprite> sprIcon;
    Ref<UIActorRaceTagList> listStrongTag, listWeakTag;
    List<Ref<GameObject>> costMarks;  // one for each point that it costs
    float modelViewerRotationSensitivity = 0.6f;
};
class UITowerListElem : public UITowerInfo {
    COMPONENT(UITowerListElem, UITowerInfo)
};
class UITowerList : public UIList<UITowerListElem, UITowerInfoSource> {
    COMPONENT(UITowerList, UIList<UITowerListElem, UITowerInfoSource>)
};

}  // namespace game
