#pragma once

#include "data/EventRecords.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

class UIActorFilterPopup;
class UIModelViewer;

/// One long night of practice: the player chooses any hero, sees what he will be and wear, and has him at once.
class UIJumpingEventPopup : public UIPopupBase {
    COMPONENT(UIJumpingEventPopup, UIPopupBase)
public:
    /// Closes with Ok when somebody was chosen and has come. `leaves` hears when the player goes to look at a hero elsewhere, and about
    /// whom he only reads before he chooses; 0: nobody. `first`: whom he has read about.
    static void Show(const JumpingEventData& event, int32_t unitIdx, int32_t first, Func<void(int32_t reads)> leaves,
                     UIPopupCallback callback);
    void OnActorSelected(UIActorListElem& elem);
    void OnReceive();
    void MoveToCollectionView();

private:
    void Init(const JumpingEventData& event, int32_t unitIdx);
    void SetupFilter();

    Ref<UIActorList> listActor;
    Ref<UIActorFilterPopup> actorFilter;
    Ref<UIModelViewer> modelViewer;
    Ref<UILabel> labelTitle, labelDesc, labelSkill;
    Ref<UIRewardGenList> listReward;
    Ptr<UISwitcherByBool> selectedElem;

    Func<void(int32_t)> _leaves;
    const JumpingEventData* _jumpingEventData = nullptr;
    int32_t _jumpingEventUnitIdx = 0, _raceType = 0;
};

}  // namespace game
