#pragma once

#include "data/AchievementRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UIProgressBar;
}

namespace game {

class UIAchievementLocationInfo;
class UIEffectTexture;
class UIRewardGenInfo;
class UIRewardGenList;

/// An achievement and how far it is, as AchievementContSchemaUtil packs it.
struct UIAchievementInfoSource {
    int64_t achievement = 0;
    /// How far the player is with it.
    static Ptr<UIAchievementInfoSource> OfTeam(const AchievementData& data);
    const AchievementData* CachedAchievementData() const;  // null when the data has no such achievement

private:
    mutable const AchievementData* _cachedAchievementData = nullptr;
};

struct UIAchievementInfoParam : UIParam {
    int32_t maxStarNum = 0;
};

/// An achievement with its rewards. What was reached glows, and its button takes the reward.
class UIAchievementInfo : public UIInfo<UIAchievementInfoSource> {
    COMPONENT(UIAchievementInfo, UIInfo<UIAchievementInfoSource>)
    LAYOUT_ASKS((None, Name, Desc, CurProgress, TargetProgress, MaxStarNum, WhyClosed),
                (Always, IfIsInProgress, IfIsWaitComplete, IfIsCompleted, IfIsWorldPointClearAchievement, IfIsTotalStarInAreaAchievement,
                 IfHasWay, IfIsClosed))
public:
    void OnCompleteAchievement();
    void NotifyNotComplete();
    /// To where it is done. Some are done nowhere in particular.
    void GoThere();
    Func<void()> onCompleteAchievement;  // the reward was taken

protected:
    void OnRefresh() override;

private:
    Ref<UIRewardGenList> listReward;
    Ref<UIRewardGenInfo> infoMainReward;
    Ref<UIProgressBar> barProgress;
    Ref<UIAchievementLocationInfo> locationInfo;
    Ref<UIEffectTexture> glowEffect;  // plays "glow"
};

class UIAchievementListElem : public UIAchievementInfo {
    COMPONENT(UIAchievementListElem, UIAchievementInfo)
public:
    using UIAchievementInfo::SetSourceOnly;
    UISource<UIAchievementInfoSource>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIAchievementInfo::SetSourceOnly(source, param);
    }
};
class UIAchievementList : public UIList<UIAchievementListElem, UIAchievementInfoSource> {
    COMPONENT(UIAchievementList, UIList<UIAchievementListElem, UIAchievementInfoSource>)
public:
    /// Otherwise it shows all at once.
    void SetPaged(bool isPaged) { usePage = isPaged; }
};

using AchievementSources = List<Ptr<UIAchievementInfoSource>>;

/// Which achievements of the player a list shows now.
struct UIAchievementListFilter {
    /// Neither those that are to stay hidden, nor steps of a group whose turn hasn't come.
    static AchievementSources DefaultFilter(const AchievementSources& sources);
    /// What the default filter hides because it is done.
    static AchievementSources AfterCompleteFilter(const AchievementSources& sources);

    static bool FilterHide(const UIAchievementInfoSource& source);
    static bool FilterHideGroupAchievement(const UIAchievementInfoSource& source);
    static bool FilterAfterComplete(const UIAchievementInfoSource& source);
    static bool FilterHideWorldAchievement(const UIAchievementInfoSource& source);
};

/// What waits for its reward comes first, what was taken last.
struct UIAchievementListSorter {
    static void AchievementDefaultSorter(AchievementSources& sources);
    static void AchievementCompleteTabSorter(AchievementSources& sources);  // the last ids first
    /// What is counted at other hours only, or where he can't go yet, doesn't stand before what can be done now.
    static void PutDoableFirst(AchievementSources& sorted);
};

}  // namespace game
