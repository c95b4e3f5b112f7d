/*
 * Shows one fort, one area at a time, and lets its units be placed, turned, carried to another
 * area or taken away. The handling of a unit in hand comes from PlacementEditor, which calls back
 * into the private overrides here for the ground, the card touched and the unit brought out. A
 * unit kept and a unit gone both end in Refresh. MakePlan turns the fort into request data, Save
 * sends it, and Leave stands in front of both ways out of the screen.
 */
#pragma once

#include "screens/guildwar/FortressWidgets.h"
#include "screens/guildwar/GuildWarFortressViewParam.h"
#include "screens/manor/PlacementEditor.h"
#include "server/requests/GuildWarRequests.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace game {

class GuildFortressUnit;
class UIFollowTarget;

/// One's fort for tomorrow, room by room: heroes who hold it, towers, and hired hands. Leaving it, or a pause, keeps it. Other people's can
/// be looked at.
class GuildWarFortressView : public ViewBaseEx<GuildWarFortressViewParam>, PlacementEditor {
    COMPONENT(GuildWarFortressView, ViewBaseEx<GuildWarFortressViewParam>)
public:
    void OnSelectedUnitListElem(UIGuildFortressUnitListElem& elem);
    void OnUnitCategoryChanged(int32_t category);
    void RotateUnit() { TurnHeld(); }
    void DeleteUnit() { TakeHeldAway(); }
    void MoveToPrevGrid() { MoveBy(-1); }
    void MoveToNextGrid() { MoveBy(1); }
    void ToggleRefuseAssign();

    // Going back and pushing another screen share one Leave, so a change to what happens on the
    // way out holds for both.
    void CheckWhenBack(Func<void(bool)> callback) override { Leave(std::move(callback)); }
    void CheckWhenPush(Func<void(bool)> callback) override { Leave(std::move(callback)); }

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;
    void OnUpdate() override;

private:
    // The editor knows no areas: it gets whichever grid is current at the moment it asks, so a
    // change of area changes the ground under it.
    StageGrid* Ground() const override { return _curGrid.Get(); }
    bool TakeCard(const GameObject& touched) override;
    PlacedActor* BringOut(Vec3 at) override;
    bool CanHold(PlacedActor& one) override;
    void Keep(PlacedActor&) override { Refresh(); }
    void Gone() override { Refresh(); }
    void ShowHand() override;
    void ShowGround() override;

    const Ptr<GuildWarFortressSchema>& Fortress() const { return Param()->_fortress; }
    // Worked out from the param on each call and not stored, so it can't drift from the mode the
    // screen was opened in.
    bool CanEdit() const { return !Param()->IsReadOnlyMode(); }
    static GuildFortressUnit* FindUnit(const String& id);

    void ChangeArea(StageGrid* grid, float seconds);
    void MoveBy(int32_t areas);
    void RenewUnitList();
    void RefreshUnitList();
    void DismissedLeave();
    void ShowMenu(const Ptr<UIGuildFortressUnitInfoSource>& unit);  // null: for nobody
    void Refresh();
    int32_t CalcBattlePower() const;
    void Leave(Func<void(bool)> callback);
    using Plan = GameRequest::SaveGuildWarFortressLayout::RequestData;
    Plan MakePlan() const;
    void Save(const Plan& plan, Func<void()> kept, Func<bool()> refused);

    float areaMoveTime = 0.6f;
    Ref<UILabel> labelSeason, labelRemainedTime, labelOwnerName, labelBattlePower;
    Ref<UITabInt> tabUnitCategory;
    Ref<UIGuildFortressAreaInfo> areaInfo;
    Ref<UIGuildFortressUnitList> unitList;
    Ref<UIFollowTarget> foesComeFrom;
    Ref<UIGuildFortressUnitEditMenu> unitEditMenu;
    Ptr<UISwitcherByBool> switcherByCanEdit, switcherByIsEmpty, switcherByRefuseAssign, switcherByHasPrevGrid, switcherByHasNextGrid;

    Ref<StageGrid> _curGrid;
    Ptr<GuildFortressUnitContext> _chosen;  // whose card was touched last
};

}  // namespace game
