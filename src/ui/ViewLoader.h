#pragma once

#include "core/Singleton.h"
#include "engine/object/Event.h"
#include "engine/object/Routine.h"
#include "ui/ViewBase.h"

namespace game {

/// One entry of the view stack. Copies of the stack share their entries.
struct ViewStackDesc {
    bool shouldRemoveWhenPush = false;  // dropped by the next push
    ViewType viewType = ViewType::NoView;
    Ptr<ViewParam> viewParam;
};
using ViewStack = List<Ptr<ViewStackDesc>>;  // the top is the last

/// One edit of the stack, with the question that the current view is asked before it.
struct ViewStackUpdater {
    bool shouldCheckWhenBack = false;
    bool shouldCheckWhenPush = false;
    Func<void(ViewStack& stack)> updater;
};

struct ViewStackUpdaterCreator {
    static ViewStackUpdater Push(ViewType type, Ptr<ViewParam> param = nullptr);
    /// The entry beneath the new one is dropped as soon as anything is pushed over the new one. Hubs never are.
    static ViewStackUpdater PushAndRemoveCurViewWhenNextPush(ViewType type, Ptr<ViewParam> param = nullptr);
    static ViewStackUpdater BackTo(ViewType type);
    static ViewStackUpdater BackToPrev();
    static ViewStackUpdater ChangeCurrent(ViewType type, Ptr<ViewParam> param = nullptr);
};

struct ViewLoaderParam {
    float transitionDuration = -1;  // -1: as the loading screen likes
    bool ignoreCheckCurrentViewToBackOrPush = false;
};
/// For whoever leaves the current view whatever it says.
Ptr<ViewLoaderParam> Unasked();

/// The one navigator: keeps the stack of views that the player has walked through, and turns every request into edits of a copy of it,
/// one question to the current view, one loading screen and one load of the final top.
///
/// A request made while another one loads is dropped; so is one whose question is answered after another one has begun to load.
class ViewLoader : public Component, public Singleton<ViewLoader> {
    COMPONENT(ViewLoader, Component)
public:
    static constexpr const char* ObjectName = "~ViewLoader";
    using Callback = Func<void()>;
    using Options = Ptr<ViewLoaderParam>;

    // ---- requests ----
    void Push(ViewType type, Ptr<ViewParam> param = nullptr, Options options = nullptr, Callback callback = nullptr);
    void PushAndRemoveCurViewWhenNextPush(ViewType type, Ptr<ViewParam> param = nullptr, Options options = nullptr,
                                          Callback callback = nullptr);
    void ChangeCurrent(ViewType type, Ptr<ViewParam> param = nullptr, Options options = nullptr, Callback callback = nullptr);
    void BackTo(ViewType type, Options options = nullptr, Callback callback = nullptr);
    void BackToPrev(Options options = nullptr);  // asks whether to quit when there is nothing to go back to
    void ProcessQueue(List<ViewStackUpdater> edits, Options options = nullptr, Callback callback = nullptr);

    // ---- questions ----
    ViewType CurrentViewType() const;
    /// Only what is built in may be shown: no content has been brought in yet.
    static bool IsBeforeContent();
    ViewBase* CurrentView() const;
    ViewType PrevViewType() const;
    bool HasViewInStack(ViewType type) const;
    /// A way to a view that there is not (yet) leads nowhere: the player is told, and stays where he is.
    bool CanShow(ViewType type) const;
    void TraverseStackFromTopToBottom(const Func<bool(ViewType, const Ptr<ViewParam>&)>& visit) const;
    template <class T>
    T* GetView(ViewType type) const {
        return dynamic_cast<T*>(FindView(type));
    }
    template <class T>
    T* GetViewParam(ViewType type) const {
        for (size_t i = _viewStack.size(); i-- > 0;)
            if (_viewStack[i]->viewType == type) return dynamic_cast<T*>(_viewStack[i]->viewParam.get());
        return nullptr;
    }
    bool IsLoading() const { return _isLoading; }
    const game::ViewStack& ViewStack() const { return _viewStack; }

    // ---- without question, cover or load: for a scene that starts ----
    void PushStackForce(ViewType type, Ptr<ViewParam> param = nullptr);
    void SetViewInstanceForce(ViewBase& view);
    void ClearStack() { _viewStack.clear(); }

    // ---- hooks, in the order in which they fire ----
    Event<ViewBase&> onBeforeCleanupView, onAfterCleanupView;
    Event<ViewType, const Ptr<ViewParam>&, ViewType, const Ptr<ViewParam>&> onBeginChangeView;  // previous, then target
    Event<ViewBase&> onBeforeStartupView, onAfterStartupView;
    Event<ViewType, const Ptr<ViewParam>&, ViewType, const Ptr<ViewParam>&> onEndChangeView;
    Event<> onCompleteLoadingView;
    Event<> onRefreshOptions;           // a view of the game itself has started: options and quality settings apply
    Func<bool()> isBackgroundChanging;  // a 3D background that is being exchanged is waited for

protected:
    void OnQuit() override { _isLoading = true; }

private:
    struct Navigation;
    struct ScenesNeedsToLoadResult {
        List<String> sceneNames;  // null: nothing to load
        bool doAdditive = false;
    };

    Routine ProcessQueue_Internal(Ptr<Navigation> navigation);
    Routine Load_Internal(Ptr<Navigation> navigation);
    void Begin(const Ptr<Navigation>& navigation);
    void Complete(const Ptr<Navigation>& navigation);
    void CheckCurrentView(bool back, Func<void(bool)> callback);
    ScenesNeedsToLoadResult GetScenesNeedsToLoad(ViewType type, const Ptr<ViewParam>& param) const;
    void CleanupViews();
    void DestroyOldViews();
    ViewBase* MakeView(ViewType type);
    void EndChangeView(ViewBase& view, const Ptr<ViewParam>& param);
    ViewBase* FindView(ViewType type) const;

    Dict<int32_t, Ref<ViewBase>> _views;
    game::ViewStack _viewStack;
    uint32_t stackVersion = 0;
    bool _doPassFirstSceneLoad = true, _isLoading = false, _isChanging = false;
};

}  // namespace game
