#pragma once

#include "data/TimeEventSystem.h"
#include "screens/progress/UIAchievementInfo.h"
#include "ui/UIAlert.h"
#include "ui/UIPopupBase.h"
#include "ui/UITab.h"

namespace game {

/// What each of the house's people can reach in a week by the standing that he wins for it.
class UIGuildChallengeAchievementPopup : public UIPopupBase {
    COMPONENT(UIGuildChallengeAchievementPopup, UIPopupBase)
public:
    static void Show(UIPopupCallback callback);
    void OnCompleteAllAchievement();

protected:
    /// The first one's times count.
    virtual std::vector<AchievementSetType> Kinds() const { return {AchievementSetType::GuildMemberWeeklyAchievement}; }
    virtual String Standing() const;
    virtual void Refresh();
    AchievementSources All() const;
    bool CanTake() const;  // something is reached, and nobody has taken its reward yet
    Ref<UIAchievementList> listAchievements;
    Ref<GameObject> objTakeAll;
    int32_t wantedDeed = 0;  // stands first

private:
    const AchievementSetData* Set() const;
    void RenewAchievementList();
    void Taken();
    void RefreshCurScoreLabel();
    void SetTimeEventSystem();
    void RequestResetAchievementsByTime();

    Ref<UILabel> labelHow, labelCurScore, labelResetTime;
};

/// What the house has reached together, by which its purse is paid, and what each of its people does for it.
class UIGuildAchievementPopup : public UIGuildChallengeAchievementPopup {
    COMPONENT(UIGuildAchievementPopup, UIGuildChallengeAchievementPopup)
public:
    /// Somebody has come for that deed: it stands first, though its turn may come later. 0: for none.
    static void Show(int32_t wanted = 0);
    void ChangeTab(const String& tab);
    void OnCompleteAllAchievement();

protected:
    std::vector<AchievementSetType> Kinds() const override;
    String Standing() const override;
    void Refresh() override;

private:
    Ref<UITabString> tabMode;  // "Default", "GuildMember", and "Complete" for what has been taken
    Ref<GameObject> objNothing, objAllDone;
};

/// Tells that one of them has been reached, and by how much housework.
class UIGuildMemberWeeklyAchievementAlert : public UIAlertBase {
    COMPONENT(UIGuildMemberWeeklyAchievementAlert, UIAlertBase)
public:
    static void Show(int32_t points);

private:
    Ref<UILabel> labelDone;
};

}  // namespace game
