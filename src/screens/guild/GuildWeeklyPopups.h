#pragma once

#include "core/TimeEventSystem.h"
#include "screens/progress/UIAchievementInfo.h"
#include "ui/UIAlert.h"
#include "ui/UIPopupBase.h"

namespace game {

/// What each of the house's people can reach in a week by the standing that he wins for it.
class UIGuildChallengeAchievementPopup : public UIPopupBase {
    COMPONENT(UIGuildChallengeAchievementPopup, UIPopupBase)
public:
    static void Show(UIPopupCallback callback);
    void OnCompleteAllAchievement();

protected:
    virtual AchievementSetType Kind() const { return AchievementSetType::GuildMemberWeeklyAchievement; }
    virtual String Standing() const;
    void Refresh();

private:
    const AchievementSetData* Set() const;
    void RenewAchievementList();
    void RefreshCurScoreLabel();
    void SetTimeEventSystem();
    void RequestResetAchievementsByTime();

    Ref<UILabel> labelCurScore, labelResetTime;
    Ref<UIAchievementList> listAchievements;
};

/// What the house has reached together. Its purse is paid by it.
class UIGuildAchievementPopup : public UIGuildChallengeAchievementPopup {
    COMPONENT(UIGuildAchievementPopup, UIGuildChallengeAchievementPopup)
public:
    static void Show();

protected:
    AchievementSetType Kind() const override { return AchievementSetType::GuildAchievement; }
    String Standing() const override;
};

/// Tells that one of them has been reached.
class UIGuildMemberWeeklyAchievementAlert : public UIAlertBase {
    COMPONENT(UIGuildMemberWeeklyAchievementAlert, UIAlertBase)
public:
    static void Show();
};

}  // namespace game
