#pragma once

#include "screens/parts/mission/MissionViewParams.h"
#include "ui/ViewBase.h"

namespace game {

class UIMissionList;
class UIMissionListElem;

/// The everyday missions, of which the player chooses one.
class NormalMissionView : public ViewBaseEx<NormalMissionViewParam> {
    COMPONENT(NormalMissionView, ViewBaseEx<NormalMissionViewParam>)
public:
    void OnSelectedMissionElem(UIMissionListElem& element);

protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    void WatchPlans();

    Ref<UIMissionList> missionList;
};

}  // namespace game
