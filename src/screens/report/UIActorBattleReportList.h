#pragma once

#include "screens/parts/hero/UIActorInfo.h"

namespace game {

class UINumberCounter;

/// What a battle has made of one hero. Whoever shows the report fills it; it has the tags "Dead", "MaxExp", "Levelup" and "Full":
/// whoever was at his highest level before has nothing to gain.
class UIActorBattleReportListElem : public UIActorListElem {
    COMPONENT(UIActorBattleReportListElem, UIActorListElem)
public:
    Ref<UILabel> labelLevel, labelGainedReward;
    Ref<UINumberCounter> counter;  // of his experience
    Ref<UIProgressBar> barBefore;  // what of it he had already
};
class UIActorBattleReportList : public UIList<UIActorBattleReportListElem, ActorSchema> {
    COMPONENT(UIActorBattleReportList, UIList<UIActorBattleReportListElem, ActorSchema>)
};

}  // namespace game
