/*
 * Turns requests into edits of a copy of the view stack and loads what ends up on top.
 * ProcessQueue_Internal applies the edits, asks the current view and refuses targets that can't be
 * shown. Begin raises the loading screen, whose callback puts the copy in place and starts
 * Load_Internal, which cleans up the old views, loads scenes and starts the target; Complete ends
 * it. _isLoading drops requests from acceptance to Complete, and _isChanging makes the current
 * type answer Changing while views are exchanged.
 */
#include "ui/ViewLoader.h"

#include <stdexcept>

#include "battle/rules/actor/ModelLoader.h"
#include "core/MemoryUtility.h"
#include "engine/base/Guard.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UIPanel.h"
#include "text/Localizer.h"
#include "ui/LoadingScreen.h"
#include "ui/SceneLoader.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIClosePopup.h"
#include "ui/UILoader.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewParamCreator.h"
#include "ui/ViewRoot.h"
#include "ui/ViewSceneSelector.h"

namespace game {

MEMBERS(ViewLoader)

// ---- edits ----

namespace {

// The new entry goes on first, then the stack is rebuilt without the marked ones. With [A, B
// marked], pushing C gives [A, C], and pushing A gives just the new A. markCurrent is applied
// after the rebuild, so that mark takes effect at the following push.
void PushTo(ViewStack& stack, ViewType type, Ptr<ViewParam> param, bool markCurrent) {
    if (type == ViewType::Back) throw std::logic_error("Cannot push ViewType.Back. Use BackToPrev() instead.");
    if (!param && Screens::Of(type).param) param = ViewParamCreator::CreateDefaultViewParam(type);
    stack.push_back(std::make_shared<ViewStackDesc>(ViewStackDesc{false, type, std::move(param)}));
    ViewStack left = Empty;
    bool isGap = false;
    for (const auto& entry : stack) {
        const bool repeats = isGap && !left.empty() && left.back()->viewType == entry->viewType;
        isGap = entry->shouldRemoveWhenPush;
        if (isGap) continue;
        if (repeats) left.pop_back();  // the way back from a page to the same one would seem to do nothing
        left.push_back(entry);
    }
    stack = left;
    ViewStackDesc* current = stack.size() > 1 ? stack[stack.size() - 2].get() : nullptr;
    if (markCurrent && current && Screens::Of(current->viewType).ground != ScreenGround::Base) current->shouldRemoveWhenPush = true;
}

// At least one entry goes, even if the top already has the type asked for: [A, B, A] back to A
// gives [A]. A type that isn't in the stack empties it, and ProcessQueue_Internal throws if it is
// still empty after the last edit.
void GoBack(ViewStack& stack, ViewType type) {
    if (stack.empty()) throw std::logic_error("there is no view to go back from");
    stack.pop_back();
    while (type != ViewType::Back && !stack.empty() && stack.back()->viewType != type) stack.pop_back();
    if (!stack.empty()) stack.back()->shouldRemoveWhenPush = false;
}

}  // namespace

ViewStackUpdater ViewStackUpdaterCreator::Push(ViewType type, Ptr<ViewParam> param) {
    return {false, true, [type, param](ViewStack& stack) { PushTo(stack, type, param, false); }};
}
ViewStackUpdater ViewStackUpdaterCreator::PushAndRemoveCurViewWhenNextPush(ViewType type, Ptr<ViewParam> param) {
    return {false, true, [type, param](ViewStack& stack) { PushTo(stack, type, param, true); }};
}
ViewStackUpdater ViewStackUpdaterCreator::BackTo(ViewType type) {
    return {true, false, [type](ViewStack& stack) { GoBack(stack, type); }};
}
ViewStackUpdater ViewStackUpdaterCreator::BackToPrev() { return BackTo(ViewType::Back); }
ViewStackUpdater ViewStackUpdaterCreator::ChangeCurrent(ViewType type, Ptr<ViewParam> param) {
    // Going back first clears the mark of the entry beneath, so the push doesn't drop it: [A, B
    // marked, C] changed to D gives [A, B, D].
    return {true, false, [type, param](ViewStack& stack) {
        GoBack(stack, ViewType::Back);
        PushTo(stack, type, param, false);
    }};
}

Ptr<ViewLoaderParam> Unasked() { return std::make_shared<ViewLoaderParam>(ViewLoaderParam{.ignoreCheckCurrentViewToBackOrPush = true}); }

// ---- requests ----

struct ViewLoader::Navigation {
    List<ViewStackUpdater> edits;
    ViewLoaderParam options;
    Callback callback;
    game::ViewStack stack;  // the working copy
    ViewType prevViewType = ViewType::NoView;
    Ptr<ViewParam> prevViewParam;
    Ptr<ViewStackDesc> target;
    bool failed = false;  // it leads back again
};

void ViewLoader::Push(ViewType type, Ptr<ViewParam> param, Options options, Callback callback) {
    ProcessQueue({ViewStackUpdaterCreator::Push(type, std::move(param))}, std::move(options), std::move(callback));
}
void ViewLoader::PushAndRemoveCurViewWhenNextPush(ViewType type, Ptr<ViewParam> param, Options options, Callback callback) {
    ProcessQueue({ViewStackUpdaterCreator::PushAndRemoveCurViewWhenNextPush(type, std::move(param))}, std::move(options),
                 std::move(callback));
}
void ViewLoader::ChangeCurrent(ViewType type, Ptr<ViewParam> param, Options options, Callback callback) {
    ProcessQueue({ViewStackUpdaterCreator::ChangeCurrent(type, std::move(param))}, std::move(options), std::move(callback));
}
void ViewLoader::BackTo(ViewType type, Options options, Callback callback) {
    ProcessQueue({ViewStackUpdaterCreator::BackTo(type)}, std::move(options), std::move(callback));
}
void ViewLoader::BackToPrev(Options options) {
    if (_viewStack.size() < 2) UIClosePopup::Show();
    else ProcessQueue({ViewStackUpdaterCreator::BackToPrev()}, std::move(options));
}

// A dropped request gives no sign: its callback isn't called. Nor is that of one refused before
// Begin.
void ViewLoader::ProcessQueue(List<ViewStackUpdater> edits, Options options, Callback callback) {
    if (_isLoading || edits.empty()) return;
    const auto navigation = std::make_shared<Navigation>();
    navigation->edits = std::move(edits);
    if (options) navigation->options = *options;
    navigation->callback = std::move(callback);
    GetWorld().Start(*this, ProcessQueue_Internal(navigation));
}

Routine ViewLoader::ProcessQueue_Internal(Ptr<Navigation> n) {
    n->stack = _viewStack;
    if (!_viewStack.empty()) {
        n->prevViewType = _viewStack.back()->viewType;
        n->prevViewParam = _viewStack.back()->viewParam;
    }
    const uint32_t version = stackVersion;
    bool alreadyCheckBackOrPush = false;
    for (const ViewStackUpdater& edit : n->edits) {
        // The current view is concerned as long as the top of the copy still has its type; later
        // edits of the same request don't ask it a second time.
        const bool leavesCurrent = !_viewStack.empty() && !n->stack.empty() && n->stack.back()->viewType == CurrentViewType();
        if (!n->options.ignoreCheckCurrentViewToBackOrPush && !alreadyCheckBackOrPush && leavesCurrent) {
            struct Answer {
                bool wait = true, allow = false;
            };
            // Shared with the callback, as the view may answer at once or many frames later.
            const auto answer = std::make_shared<Answer>();
            alreadyCheckBackOrPush = true;
            CheckCurrentView(edit.shouldCheckWhenBack, [answer](bool allow) { *answer = {false, allow}; });
            co_await Until([answer] { return !answer->wait; });
            if (!answer->allow) co_return;
            // _isLoading isn't set while the question is open, so another request can get in, and
            // this older copy would overwrite its stack.
            if (_isLoading || stackVersion != version) co_return;  // another one was faster
        }
        edit.updater(n->stack);
    }
    if (n->stack.empty()) throw std::logic_error("a navigation that leads to no view");
    n->target = n->stack.back();
    const char* name = NameOf(n->target->viewType);
    // The first navigation skips the test, as there is no view to stay in; a missing template then
    // shows in Load_Internal.
    const bool exists = _viewStack.empty() || CanShow(n->target->viewType);
    if (!exists || !n->target->viewParam) {
        LogWarning(exists ? std::string(name) + " can't be opened without a parameter" : std::string("there is no ") + name + " to go to");
        UIAlert::Refuse("ui.viewloader.notyet");
        co_return;
    }
    // Set before the wait for the background, so that no second request slips in. From here on the
    // way has to end in Complete, or requests would stay blocked; the refusals therefore come
    // earlier.
    _isLoading = true;
    if (isBackgroundChanging) co_await Until([this] { return !isBackgroundChanging(); });
    Begin(n);
}

void ViewLoader::Begin(const Ptr<Navigation>& n) {
    const ScenesNeedsToLoadResult scenes = GetScenesNeedsToLoad(n->target->viewType, n->target->viewParam);
    LoadingScreen::Begin(n->prevViewType, n->target->viewType, n->target->viewParam, scenes.sceneNames, scenes.doAdditive,
                         n->options.transitionDuration, [this, n] {
        _viewStack = n->stack;
        // _isLoading alone wouldn't do: a question answered after this navigation has completed
        // finds it false again, but the number changed.
        ++stackVersion;
        GetWorld().Start(*this, Load_Internal(n));
    });
}

// _isLoading falls first, so that the callback and the hook can start the next navigation. The
// callback runs after a failed one too.
void ViewLoader::Complete(const Ptr<Navigation>& n) {
    _isLoading = false;
    GetWorld().Service<SceneSystem>().isCovered = false;
    LoadingScreen::End();
    if (n->failed) UIAlert::Refuse("ui.viewloader.notyet");
    if (n->callback) Guarded("navigation's callback", [&] { n->callback(); });
    onCompleteLoadingView();
}

// Without a view there is nobody to ask: a push is allowed, a way back is refused.
void ViewLoader::CheckCurrentView(bool back, Func<void(bool)> callback) {
    ViewBase* view = CurrentView();
    if (!view) callback(!back);
    else if (back) view->CheckWhenBack(callback);
    else view->CheckWhenPush(callback);
}

// ---- loading ----

Routine ViewLoader::Load_Internal(Ptr<Navigation> n) {
    const ViewType type = n->target->viewType;
    const Ptr<ViewParam> param = n->target->viewParam;

    _isChanging = true;
    GetWorld().Service<SceneSystem>().isCovered = true;
    CleanupViews();
    UIPopupBase::ForceDestroyAllPopup();
    if (ModelLoader::HasInstance()) ModelLoader::Instance().UnloadUnusedModels();
    onBeginChangeView(n->prevViewType, n->prevViewParam, type, param);

    // Worked out here again, since the way back after a failure enters this routine without Begin.
    const ScenesNeedsToLoadResult scenes = GetScenesNeedsToLoad(type, param);
    if (!scenes.sceneNames.IsNull()) {
        const auto loaded = std::make_shared<bool>(false);
        SceneLoader::Instance().Load(scenes.sceneNames, scenes.doAdditive, [](float progress) { LoadingScreen::SetProgress(progress); },
                                     [loaded] {
            LoadingScreen::SetProgress(1);
            *loaded = true;
        });
        co_await Until([loaded] { return *loaded; });
        for (int i = 0; i < 3; ++i) co_await NextFrame();
    }
    // Cleared after Begin and this routine have both worked out the scenes of the first
    // navigation, so that both go by the same flag.
    _doPassFirstSceneLoad = false;

    ViewBase* view = FindView(type);
    if (!view) view = MakeView(type);
    if (!view) {
        LogError(std::string("no view can be made for ") + NameOf(type));
        // Each failure takes an entry off, so the retries end at the latest with a stack of one.
        // `failed` stays set until Complete tells the player: [A, B] without a view for B leads to
        // A, then to the alert.
        _isChanging = false;
        n->failed = true;
        if (_viewStack.size() < 2) {
            Complete(n);
            co_return;
        }
        // Back to where the player came from, with its world if that has gone meanwhile.
        _viewStack.pop_back();
        n->target = _viewStack.back();
        GetWorld().Start(*this, Load_Internal(n));
        co_return;
    }
    view->Object().SetActive(true);
    if (!view->Object().Get<UIPanel>()) view->Object().Add<UIPanel>();
    EndChangeView(*view, param);
    onEndChangeView(n->prevViewType, n->prevViewParam, type, param);
    const auto isUncovered = [](Cover cover) { return cover == Cover::Nowhere || cover == Cover::NowhereAndBack; };
    const bool hasNewWorld = n->prevViewType == ViewType::NoView || !scenes.sceneNames.IsNull();
    // Completion waits three frames with a new world and otherwise one, then for the scene to be
    // finished. It comes at once if the world stays and the target is uncovered or the previous
    // view's cover is NowhereAndBack.
    if (hasNewWorld || !(isUncovered(Screens::Of(type).cover) || Screens::Of(n->prevViewType).cover == Cover::NowhereAndBack)) {
        // The screen may have a stage of its own.
        if (isBackgroundChanging) co_await Until([this] { return !isBackgroundChanging(); });
        for (int i = 0; i < (hasNewWorld ? 3 : 1); ++i) co_await NextFrame();
        co_await Until([this] { return !GetWorld().Service<SceneSystem>().WasUnfinished(); });
    }
    Complete(n);
}

static Ptr<const Template> ViewPrefab(ViewType type) { return UILoader::LoadPrefab(std::string("Ui/Prefab/View/") + NameOf(type)); }

bool ViewLoader::CanShow(ViewType type) const { return FindView(type) || ViewPrefab(type); }

// Null means that there is no template, no view root to hang it under, or no ViewBase on the
// object, which is then destroyed again.
ViewBase* ViewLoader::MakeView(ViewType type) {
    const Ptr<const Template> prefab = ViewPrefab(type);
    if (!prefab || !ViewRoot::Instance()) return nullptr;
    GameObject& object = prefab->Instantiate(GetWorld(), &ViewRoot::Instance()->Object());
    ViewBase* view = object.Get<ViewBase>();
    if (!view) {
        object.Destroy();
        return nullptr;
    }
    object.SetLocalPosition({});
    object.SetLocalScale(1);
    if (view->ViewType() != type)
        LogError(std::string(view->GetType().name) + "::ViewType() has to answer its own: title and music go by it");
    _views[int32_t(type)] = view;
    return view;
}

void ViewLoader::EndChangeView(ViewBase& view, const Ptr<ViewParam>& param) {
    // Falls before the hooks and Startup, so that they already find the new view through
    // CurrentView.
    _isChanging = false;
    onBeforeStartupView(view);
    Guarded(view.GetType().name, [&] { view.Startup(param); });
    onAfterStartupView(view);
    Guarded(view.GetType().name, [&] { view.UpdateContext(); });
    // The parameter stays in the stack and comes again when the player returns to this entry;
    // clearing keeps the actions from running twice.
    if (param) param->DoAndClearStartupActions(view);
    DestroyOldViews();
    const ViewType type = CurrentViewType();
    if (!Screens::Of(type).isBeforeGame && type != ViewType::Changing && type != ViewType::NullView) onRefreshOptions();
}

void ViewLoader::CleanupViews() {
    // A copy is walked, as hooks and Cleanup may change _views. Each reference is tested on its
    // turn, since an earlier cleanup may have destroyed a later view.
    List<Ref<ViewBase>> views;
    for (const auto& [type, view] : _views) views.push_back(view);
    for (const Ref<ViewBase>& view : views) {
        if (!view || view->IsDying()) continue;
        if (view->IsStarted()) {
            onBeforeCleanupView(*view);
            view->Cleanup();
            onAfterCleanupView(*view);
        }
        view->Object().SetActive(false);
    }
}

// Of five views the two started longest ago go, and on low memory all five are up for it. The
// current and the preloaded ones are spared wherever they stand, but count among the three if they
// were started recently.
void ViewLoader::DestroyOldViews() {
    const size_t kept = MemoryUtility::IsLowMemory() ? 0 : 3;
    List<int32_t> gone;
    List<ViewBase*> views;
    for (const auto& [type, view] : _views) {
        if (view && !view->IsDying()) views.push_back(view.Get());
        else gone.push_back(type);
    }
    for (const int32_t type : gone) _views.Remove(type);
    if (views.size() <= kept) return;
    Sort(views, [](const ViewBase* a, const ViewBase* b) { return a->LastStartedTime() > b->LastStartedTime(); });
    for (size_t i = kept; i < views.size(); ++i) {
        ViewBase* view = views[i];
        if (view == CurrentView() || (ViewRoot::Instance() && ViewRoot::Instance()->IsPreloadedView(*view))) continue;
        _views.Remove(int32_t(view->ViewType()));
        view->Object().Destroy();
    }
}

// If names[0] isn't loaded or has to be reloaded, the whole list is loaded, not additively. For
// [M, S] with M loaded and no reload that gives nothing, even if S is missing. On the first load,
// what is there stays and the missing scenes are added: the same case gives [S], additive, while a
// single name gives nothing.
ViewLoader::ScenesNeedsToLoadResult ViewLoader::GetScenesNeedsToLoad(ViewType type, const Ptr<ViewParam>& param) const {
    const List<String> names = ViewSceneSelector::GetSceneNames(type, param);
    if (names.empty()) return {};
    for (const String& name : names)
        if (name.empty()) return {};
    const List<String> loaded = ViewSceneSelector::LoadedSceneNames();
    if (!_doPassFirstSceneLoad && (ViewSceneSelector::ShouldReloadScene(type) || !loaded.Contains(names[0]))) return {names, false};
    if (_doPassFirstSceneLoad && names.size() > 1) {
        List<String> missing;
        for (const String& name : names)
            if (!loaded.Contains(name)) missing.push_back(name);
        if (!missing.empty()) return {missing, true};
    }
    return {};
}

// ---- questions ----

ViewType ViewLoader::CurrentViewType() const {
    // An empty stack wins over _isChanging, so NoView is answered even during an exchange.
    return _viewStack.empty() ? ViewType::NoView : _isChanging ? ViewType::Changing : _viewStack.back()->viewType;
}
bool ViewLoader::IsBeforeContent() {
    const ViewType view = HasInstance() ? Instance().CurrentViewType() : ViewType::NoView;
    return Screens::Of(view).isBeforeGame || view == ViewType::NoView;
}
ViewBase* ViewLoader::CurrentView() const { return FindView(CurrentViewType()); }
ViewType ViewLoader::PrevViewType() const { return _viewStack.size() < 2 ? ViewType::NoView : _viewStack[_viewStack.size() - 2]->viewType; }

bool ViewLoader::HasViewInStack(ViewType type) const {
    for (const auto& entry : _viewStack)
        if (entry->viewType == type) return true;
    return false;
}

void ViewLoader::TraverseStackFromTopToBottom(const Func<bool(ViewType, const Ptr<ViewParam>&)>& visit) const {
    for (size_t i = _viewStack.size(); i-- > 0;)
        if (!visit(_viewStack[i]->viewType, _viewStack[i]->viewParam)) return;
}

// A view that is being destroyed counts as none, so that a new one is made in its place.
ViewBase* ViewLoader::FindView(ViewType type) const {
    ViewBase* view = _views.ValueOf(int32_t(type)).Get();
    return view && !view->IsDying() ? view : nullptr;
}

// Unlike PushTo, this neither drops marked entries nor merges repeated ones. The new number makes
// a navigation whose question is still open give up.
void ViewLoader::PushStackForce(ViewType type, Ptr<ViewParam> param) {
    if (!param) param = ViewParamCreator::CreateDefaultViewParam(type);
    _viewStack.push_back(std::make_shared<ViewStackDesc>(ViewStackDesc{false, type, std::move(param)}));
    ++stackVersion;
}
// Filed under the type that the view itself answers; an earlier view of that type is replaced
// here, not destroyed.
void ViewLoader::SetViewInstanceForce(ViewBase& view) { _views[int32_t(view.ViewType())] = &view; }

}  // namespace game
