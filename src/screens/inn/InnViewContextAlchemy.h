#pragma once

#include "screens/inn/InnView.h"
#include "screens/inn/UIAlchemyInfo.h"

namespace game {

class InnViewContextModeCraft;

/// The inn's kettles: the one that is ready in front, the others behind it over their fires. From here one goes to work at one of them.
class InnViewContextAlchemy : public InnViewContext {
    COMPONENT(InnViewContextAlchemy, InnViewContext)
public:
    bool UseModelViewer() const override { return !IsAtWork(); }
    void OnViewCheckWhenBack(Func<void(bool)> callback) override;

    void OnSelectedAlchemyList(UIAlchemyListElem& elem);
    void StartAllAlchemy();
    void GetRewardAllAlchemy();
    /// Back from the work at one kettle.
    void ShowKettles() { PlayInternal(false, -1); }

protected:
    void ResetPrivateVariables() override { _craftMode = nullptr; }
    void OnEnter() override;
    void OnExit() override;
    void OnCleanup() override;

private:
    bool IsAtWork() const;
    void RenewAlchemyList();
    void OpenWhereThePlayerWas();
    void RefreshAlchemyInfo();
    void SetTimeEventSystem();
    void Renew();
    const char* WhyNotStartAll() const;
    void GetReward(const List<int32_t>& slotIdxs);
    void PlayInternal(bool isCraftMode, int32_t slotIdx);
    void SwitchCraftMode(bool isCraftMode, int32_t slotIdx);

    Ref<UIAlchemyList> listAlchemy;
    Ref<UILabel> labelLevel, labelExp, labelInProgressCount, labelCompleteCount;
    Ref<UIProgressBar> barExp;
    Ref<GameObject> craftModeRoot;
    Ptr<UISwitcherByBool> switcherIsCraftMode, switcherIsMaxLevel, switcherCanGetReward, switcherCanStart, switcherIsMinded;

    Ref<InnViewContextModeCraft> _craftMode;
};

}  // namespace game
