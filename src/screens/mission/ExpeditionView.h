#pragma once

#include "data/MissionRecords.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/parts/mission/MissionViewParams.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace engine {
class UITexture;
}

namespace game {

/// A squad on its way, or one that could be; each has a layout of its own.
class UIExpeditionListElem : public UIInfo<ExpeditionSchema> {
    COMPONENT(UIExpeditionListElem, UIInfo<ExpeditionSchema>)
public:
    void ClickStartExpedition();
    void ClickSquadInfo();
    Func<void()> onStartExpedition;
    /// How far they have come, and how long they will be.
    void RefreshTime(int64_t now);

protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelDesc, labelDegree, labelTime, labelEnergy;
    Ref<UITexture> textureLeader;
    Ref<GameObject> rootLeader;   // walks along the line
    Ref<UIActorList> listActors;  // who would go
};
/// Everyday missions before guests, and guests before manors; of those the latest, and the hardest, first.
struct UIExpeditionListSorter {
    static void ExpeditionDefaultSorter(List<Ptr<ExpeditionSchema>>& expeditions);
};
/// Of squads for guests, and of those for manors, no more than may still fight; those who are out come first.
struct UIExpeditionListFilter {
    static void ExpeditionDefaultFilter(List<Ptr<ExpeditionSchema>>& expeditions);
};
class UIExpeditionList : public UIList<UIExpeditionListElem, ExpeditionSchema> {
    COMPONENT(UIExpeditionList, UIList<UIExpeditionListElem, ExpeditionSchema>)
};

/// Squads that know the way go by themselves. Who is back stands in the light; beside him the others on their way, and who could be
/// walking.
class ExpeditionView : public ViewBaseEx<ExpeditionViewParam> {
    COMPONENT(ExpeditionView, ViewBaseEx<ExpeditionViewParam>)
public:
    void ChangeTab(const String& tabName);
    void ShowLockAlert(const String& tabName);
    void OnPrevPage() { Turn(-1); }
    void OnNextPage() { Turn(1); }
    void OnClickExpeditionInfo();
    void ClickBackSquadInfo();
    void ClickComplete();
    void ClickCompleteAll();
    void ClickStartAllExpedition();

protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    void Renew();
    const char* WhyNotSendAll() const;
    void ShowInReady(int32_t uid);
    void Turn(int32_t pages);
    void RefreshLabelPage();
    void OnStarted();
    void Collect(const List<Ptr<ExpeditionSchema>>& expeditions);
    void ShowBack();
    void WatchTimes();

    Ref<UITabString> tabMode;
    Ref<UIExpeditionList> listStarted, listReady;
    Ref<UILabel> labelBack, labelBackDesc, labelPage, labelAllEnergy;
    List<Ref<UILabel>> labelsNewBattles;
    Ptr<UISwitcherByBool> switcherIsBack, switcherHasMoreBack, switcherHasStarted, switcherHasReady, switcherHasPages, switcherHasPrevPage,
        switcherHasNextPage, switcherHasAny, switcherIsUsedUp, switcherCanSendAll;
    String openTab = Empty;
    List<Ptr<ExpeditionSchema>> back = Empty;
    int32_t shownBack = 0;  // whose heroes stand on the stage
};

}  // namespace game
