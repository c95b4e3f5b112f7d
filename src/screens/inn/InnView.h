#pragma once

#include "screens/inn/InnViewParam.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace game {

class InnViewContext;
class UIModelViewer;
class UINpcSpeech;
class UIUnlockInfo;

/// Posset's inn. One visit shows the tabs of one group: her guests, their quests, or kettles and kitchen. She greets whoever opens one.
///
/// A sub-screen is an InnViewContext with a layout `InnViewContext<Name>.json`, a line in the table of `InnView.cpp`, and a tab's key in
/// `InnView.json`. Until it has a layout, its tab says so.
class InnView : public ViewBaseEx<InnViewParam> {
    COMPONENT(InnView, ViewBaseEx<InnViewParam>)
public:
    using TabMenuType = InnViewParam::TabMenuType;
    struct TabConfig {
        TabMenuType tabMenuType = TabMenuType::None;
        Ref<UITabString> tab;
        static const RecordType Type;
    };

    int32_t GetCurTabMenuType() const override { return int32_t(curTabMenuType); }
    String CurMode() const;
    void Select(const String& contextName);
    static TabMenuType GetTabMenuTypeByContextName(const String& name);
    static bool HasContext(const String& name);
    /// Why a sub-screen can't be opened. Null: it can.
    static String WhyClosed(const String& contextName);

    /// The player goes away to get what his work at kettle or stove lacks. It lies open when he comes back, whatever is between.
    static void GoForThings();

    void CheckWhenBack(Func<void(bool)> callback) override;
    /// The current sub-screen has changed its mind about the host.
    void RefreshModelViewerState();
    /// Badges are counted anew when a guest has time again.
    void SetTimeEventSystem();

    void OnChangeTab(const String& tab);
    void OnClickModel() { ForcePlayModelAction("action2"); }
    void ShowLockedTab(const String& tab);

protected:
    void ResetPrivateVariables() override { curTabMenuType = TabMenuType::None; }
    void OnStartup() override;
    void OnCleanup() override;
    void OnContextEntered(ViewContext& context) override;
    void OnContextExited(ViewContext& context) override;
    String GetTargetViewContextName() const override { return CurMode(); }

private:
    UITabString* FindCurTab() const;
    String LockTabs(const String& wanted);
    void ShowPlace(const String& contextName);
    void PlayModelAction1() { ForcePlayModelAction("action1"); }
    void ForcePlayModelAction(const String& stateName);

    List<Ptr<TabConfig>> tabConfigs;
    Ptr<UISwitcherByString> switcherByTabMenu;
    Ref<UIUnlockInfo> interactionUnlockInfo, relationUnlockInfo, specialQuestUnlockInfo, alchemyUnlockInfo, cookUnlockInfo;
    Ref<UIModelViewer> modelViewer;
    Ref<UINpcSpeech> npcSpeech;
    Ptr<UISwitcherByBool> switcherUseModelViewer;

    TabMenuType curTabMenuType = TabMenuType::None;
};
const EnumType* EnumNames(const InnViewParam::TabMenuType*);

/// A sub-screen of the inn. All of them keep in the view's parameter what is to be found again on the way back.
class InnViewContext : public ViewContextEx<InnView, InnViewParam> {
    COMPONENT(InnViewContext, ViewContextEx<InnView, InnViewParam>)
public:
    /// Whether Posset stands beside it.
    virtual bool UseModelViewer() const { return true; }
    virtual bool HasGuests() const { return true; }
    /// May the inn be left? False: the sub-screen has taken the step back itself.
    virtual void OnViewCheckWhenBack(Func<void(bool)> callback) { callback(true); }
};

}  // namespace game
