#pragma once

#include "account/social/MailSchemaUtil.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "ui/UISwitcher.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

/// One letter: who wrote what, for how long it is kept, and what lies in it.
class UIMailInfo : public UIInfo<MailSchema> {
    COMPONENT(UIMailInfo, UIInfo<MailSchema>)
public:
    void SetRemainedExpiredTimeString(int64_t remainedTime);
    /// Counts down as long as the component lives, and says so when the letter has faded. Nothing for letters that are kept for good.
    void CountDown();

protected:
    void OnRefresh() override;

private:
    void ShowRewards(bool canTake);

    Ref<UILabel> labelTitle, labelSender, labelMsg, labelNoticeMsg, labelRemainTime, labelYesBtn;
    Ref<UIRewardGenInfo> infoBest;  // the best of what is in it; the list has the rest
    Ref<GameObject> rootAlone;      // where the best stands when there is no rest
    Ref<UIRewardGenList> rewardGenList;
    Ref<UILabel> labelRest;  // in the box, where there is room for the best only
    Ref<UIMailContextNotifier> notifier;
    Ptr<UISwitcherByBool> switcherIsCashShopProduct, switcherHasNotReward, switcherHasExpiredTime, switcherIsNoticeMail;
};

class UIMailListElem : public UIMailInfo {
    COMPONENT(UIMailListElem, UIMailInfo)
public:
    using UIMailInfo::SetSourceOnly;
    UISource<MailSchema>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIMailInfo::SetSourceOnly(source, param);
    }
};
class UIMailList : public UIList<UIMailListElem, MailSchema> {
    COMPONENT(UIMailList, UIList<UIMailListElem, MailSchema>)
};

}  // namespace game
