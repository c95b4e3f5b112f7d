#pragma once

#include "battle/rules/manor/Tower.h"
#include "screens/manor/PlacementEditor.h"
#include "screens/manor/TowerWidgets.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace game {

class UIFollowTarget;

struct ManorTowerLayoutViewParam : ViewParam {
    int32_t type = 1;    // the manor
    int32_t degree = 0;  // from 0
};

/// Where the towers of one manor stand at one step. They are moved about on its ground; all of it happens to a copy, which the server gets
/// when the player pauses or leaves.
class ManorTowerLayoutView : public ViewBaseEx<ManorTowerLayoutViewParam>, PlacementEditor {
    COMPONENT(ManorTowerLayoutView, ViewBaseEx<ManorTowerLayoutViewParam>)
public:
    void OnSelectedTowerListElem(UITowerListElem& elem);
    void RotateTower() { TurnHeld(); }
    void DeleteTower();
    void ResetLayout();
    void ToggleCameraDistance();
    void ShowQuickMenu();
    void Done();

    void CheckWhenBack(Func<void(bool)> callback) override { Leave(std::move(callback)); }
    void CheckWhenPush(Func<void(bool)> callback) override { Leave(std::move(callback)); }

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;
    void OnUpdate() override;

private:
    StageGrid* Ground() const override { return StageGrid::Instance(); }
    bool TakeCard(const GameObject& touched) override;
    PlacedActor* BringOut(Vec3 at) override;
    void Keep(PlacedActor& placed) override;
    bool PutBack(PlacedActor& placed) override;
    void ShowHand() override;
    void ShowGround() override;

    void TurnWheel(const InputEvent& event);
    void ShowWays();
    void Refresh();
    Tower* FindTower(int32_t type) const;
    void LookToRoad(Tower& tower) const;
    const ManorData& Manor() const { return *_manor->CachedData(); }
    bool CanSave() const;
    void Leave(Func<void(bool)> callback);
    void Save(Func<void()> kept, Func<bool()> refused);

    Ref<UILabel> labelName, labelDegree, labelCost;
    List<Ref<GameObject>> costPlaces, costMarks;  // what may be spent, and what is
    Ref<UITowerList> towerList;
    Ref<UITowerInfo> towerInfo;
    Ref<GameObject> towerEditMenu;  // beside the tower in hand
    Ref<GameObject> howTo;          // while nothing stands yet
    List<Ref<UIFollowTarget>> foesComeFrom;
    Ref<UIFollowTarget> ourDoor;
    Ptr<UISwitcherByBool> switcherIsClose, switcherHasTowers;

    Ptr<ManorSchema> _manor;
    Ptr<ManorLayoutSchema> _layout;  // the copy
    int32_t _chosenType = 0;         // whose card was touched last
};

}  // namespace game
