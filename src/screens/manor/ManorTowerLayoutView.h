#pragma once

#include "battle/rules/manor/Tower.h"
#include "screens/manor/TowerWidgets.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace engine {
struct UITouch;
}

namespace game {

class LayoutCameraStrategy;

struct ManorTowerLayoutViewParam : ViewParam {
    int32_t type = 1;    // the manor
    int32_t degree = 0;  // from 0
};

/// Where the towers of one manor stand at one step. They are moved about on its ground; all of it happens to a copy, which the server gets
/// when the player leaves.
///
/// A tower in hand holds no squares. Put down where it can't stand, it goes back to where it was, or away if it is new.
class ManorTowerLayoutView : public ViewBaseEx<ManorTowerLayoutViewParam> {
    COMPONENT(ManorTowerLayoutView, ViewBaseEx<ManorTowerLayoutViewParam>)
public:
    game::ViewType ViewType() const override { return game::ViewType::ManorTowerLayoutView; }

    void OnSelectedTowerListElem(UITowerListElem& elem);
    void RotateTower();
    void DeleteTower();
    void ResetLayout();
    void ToggleCameraDistance();
    void Done();

    void CheckWhenBack(Func<void(bool)> callback) override { Leave(std::move(callback)); }
    void CheckWhenPush(Func<void(bool)> callback) override { Leave(std::move(callback)); }

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;
    void OnUpdate() override;

private:
    // ---- fingers ----
    void OnTouched(const UITouch& touch);
    void OnDragged(const UITouch& touch);
    void OnReleased(const UITouch& touch);
    UITowerListElem* ElemUnder(const UITouch& touch) const;
    Tower* TowerUnder(Vec2 position) const;

    // ---- the tower in hand ----
    void Select(Tower& tower);
    void MoveTower(Vec2 position);
    bool ApplyEdit();
    void EndEdit();
    void ShowCells();
    void ShowMenu();

    void Refresh();
    Tower* FindTower(int32_t type) const;
    const ManorData& Manor() const { return *_manor->CachedData(); }
    LayoutCameraStrategy* Camera() const;
    bool CanSave() const;
    void Leave(Func<void(bool)> callback);

    Ref<UILabel> labelName, labelDegree, labelCost;
    List<Ref<GameObject>> costPlaces, costMarks;  // what may be spent, and what is
    Ref<UITowerList> towerList;
    Ref<UITowerInfo> towerInfo;
    Ref<GameObject> towerEditMenu;  // beside the tower in hand
    Ptr<UISwitcherByBool> switcherIsClose;

    Ptr<ManorSchema> _manor;
    Ptr<ManorLayoutSchema> _layout;  // the copy
    Ref<Tower> _editTower;
    int32_t _editTowerType = -1;  // also of one that is still to be dragged out of the list
    int _finger = NoFinger;
    bool _towerMoved = false;
    int _refusals = 0;  // of the server, in a row

    static constexpr int NoFinger = -999;
};

}  // namespace game
