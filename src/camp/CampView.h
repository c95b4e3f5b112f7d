#pragma once

#include "camp/CampViewParam.h"
#include "engine/object/Routine.h"
#include "ui/ViewBase.h"

namespace game {

class Character;
struct UISwitcherByBool;

/// Home: the squad around the fire, the companion and the pet, and the ways to everything else.
class CampView : public ViewBaseEx<CampViewParam> {
    COMPONENT(CampView, ViewBaseEx<CampViewParam>)
public:
    game::ViewType ViewType() const override { return game::ViewType::CampView; }
    void CheckWhenBack(Func<void(bool)> callback) override;

    // ---- the buttons ----
    void GoToPackageShop();
    void GoToTeam();
    void ShowSeasonPass();
    void TouchRozo();

protected:
    void OnStartup() override;
    void OnCleanup() override;
    void OnUpdate() override;

private:
    Routine LoadCampModelAndPreload();
    void ProcessPicking();

    Ptr<UISwitcherByBool> seasonPassBtnSwitcher;
    RoutineHandle placing;
};

}  // namespace game
