#pragma once

#include "data/RewardRecords.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
}

namespace game {

class UIActorInfo;
class UIItemInfo;
class UIModelViewer;

/// A new hero's moment. Heroes wait in a queue until a screen has shown all else that came with them.
class UIActorRewardPopup : public UIPopupBase {
    COMPONENT(UIActorRewardPopup, UIPopupBase)
public:
    /// `actorCard`: the company has him already, and gets these in his place.
    static void Push(const Ptr<ActorSchema>& actorReward, const Ptr<ItemSchema>& actorCard);
    static void ClearAll();
    /// One after the other. `complete` hears at once when nobody waits.
    static void ShowAll(Func<void()> complete);
    /// The next one alone.
    static void Show(UIPopupCallback callback);

private:
    void Init(const Ptr<ActorSchema>& hero, const Ptr<ItemSchema>& card);

    Ref<UIActorInfo> actorNormalRewardInfo, actorExchangeRewardInfo;
    Ref<UIItemInfo> actorCardInfo;
    Ref<GameObject> stateNormal, stateExchange;
    Ref<UILabel> labelTitle;
    List<Ref<UIModelViewer>> company;  // who makes room at the fire
};

}  // namespace game
