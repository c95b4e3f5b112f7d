#pragma once

#include "battle/show/report/ReportViewParam.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
class UIWidget;
}  // namespace engine

namespace game {

class UIActorBattleReportList;
class UIGameResourceList;
class UIGameResourceListElem;
class UINumberCounter;
struct UISwitcherByBool;
class UITeamInfo;

/// After a battle: which lamp burns again, what the company has learned and what it found. It has a page for each ReportType.
///
/// Another kind of battle brings a class derived from ReportViewContext, its layout "ReportViewContext" + the type's name, and a line in
/// `contextConfigs` of ReportView.json.
class ReportView : public ViewBaseEx<ReportViewParam> {
    COMPONENT(ReportView, ViewBaseEx<ReportViewParam>)
public:
    /// Not before everything has been shown.
    void CheckWhenBack(Func<void(bool)> callback) override;
    void MakeBackable();
    /// By the key one comes out where the page's own button leads, for others may wait there. False: he can't go yet.
    bool LeaveByKey();

protected:
    void ResetPrivateVariables() override { _backable = false; }
    void OnStartup() override;
    void OnCleanup() override;
    String GetTargetViewContextName() const override;

private:
    void PlaceHeroes();
    bool _backable = false;
};

/// What the pages have in common: who fought, what was learned and found, and the ways from here.
///
/// A page fills its parts in OnEnter, then calls this class's own. The ReportViewSequence on its object then reveals them step by step; a
/// page without one shows all at once.
class ReportViewContext : public ViewContextEx<ReportView, ReportViewParam> {
    COMPONENT(ReportViewContext, ViewContextEx<ReportView, ReportViewParam>)
public:
    // ---- buttons, and what runs battles by itself ----
    virtual void ExitStage();
    /// Once: a second try comes with its own report.
    void RetryStage();
    /// Until its battle opens, or doesn't.
    bool IsRetrying() const { return _retried; }
    void ShowBattleRecord();
    /// All has been shown: whoever repeats battles or goes on by himself waits for it.
    bool IsLastSequenceDone() const;

    // ---- the steps of ReportViewSequence ----
    using FinishCallback = Func<void(int index, Func<void()> goOn)>;  // as UINumberCounter has it
    /// Tells of the company's new level. `callback` hears in any case.
    void CheckAndShowLevelUpPopup(float levelUpPopupDelay, Func<void()> callback);
    void PlayTeamLevelUpAnim(UINumberCounter& counter, float duration, FinishCallback finishCallback);
    void PlayActorExpAnim(UIActorBattleReportList& heroes, float duration);
    /// One after the other. With `showChestAnim` a chest opens before the first thing that isn't money.
    void PlayRewardAnim(UIGameResourceList& rewards, float interval, float duration, bool showChestAnim, Func<void()> finishCallback);

protected:
    void ResetPrivateVariables() override { _retried = _exited = false; }
    void OnStartup() override;
    void OnEnter() override;
    void OnUpdate() override;
    virtual bool OnRetryStage() { return false; }
    /// Whether the chest of `PlayRewardAnim` holds this, too.
    virtual bool LiesInChest(const Ptr<GameResourceData>&) const { return true; }

    void SetTeamInfo(const Ref<UITeamInfo>& teamInfo, const Ref<UINumberCounter>& teamExpCounter,
                     const Ref<UIActorBattleReportList>& listActors);
    /// Nothing found reads otherwise with a full bag.
    void SetRewards(const Ref<UIGameResourceList>& list, const Ref<GameObject>& stateBagIsFull, const Ref<GameObject>& stateNoRewards,
                    bool useDefaultSorter = true);
    /// An effect by its template's path: nothing when there is none.
    void AttachEffect(const String& path, const Ref<GameObject>& root);
    /// Grows by `curve` while it fades in.
    void PopIn(const Ref<UIWidget>& widget, const Ptr<Curve>& curve, float duration);
    void SetupAnchorMaster(const List<Ref<UIWidget>>& anchorMasters, const List<int32_t>& anchorWidths) const;

    bool _retried = false, _exited = false;

private:
    Routine AwaitRetry();
    Routine RevealRewards(Ref<UIGameResourceList> list, float interval, float duration, bool showChestAnim, Func<void()> finishCallback);
    void DoRewardAnim(UIGameResourceListElem& element, float duration);
    void CountGold(UIGameResourceListElem& element, Func<void()> done);
    static Routine PlayBoxAnim(GameResources rewards);
    List<Ptr<ActorSchema>> WhoFought() const;

    Ref<UITeamInfo> _company;
    Ptr<UISwitcherByBool> switcherMayLeave;
};

}  // namespace game
