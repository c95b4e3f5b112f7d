#pragma once

#include "battle/show/panel/UIBattleSubUi.h"
#include "engine/object/Routine.h"
#include "screens/mission/StartMissionBattleUtil.h"

namespace engine {
class UILabel;
}

namespace game {

class UIPopupBase;

/// The sign over a battle that is fought again and again, and over its report, from which it begins the next one. Its button ends the
/// series; what is being fought is fought to its end.
///
/// Every screen of the series makes its own: the flag in the battle's parameter is the series, and goes from one to the next.
class UIBattleContinuousInfo : public UIBattleSubUi {
    COMPONENT(UIBattleContinuousInfo, UIBattleSubUi)
public:
    void Init(const BattleSubUi&) override;
    void Stop();

    /// The player begins one. What he stopped before is forgotten.
    static void Begin();

private:
    void Refresh();
    void MakeRoom(ControlState state);
    Routine CheckContinuousBattle();
    void OnShowPopup(UIPopupBase& popup);

    float popupWaitDuration = 2.5f, retryWaitDuration = 2;
    Ref<UILabel> currentEnergyCount;
    Vec3 placeInReport, placeInPause, placeInManor;  // from where it stands in other battles
};

}  // namespace game
