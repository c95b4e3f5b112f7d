#include "ui/ViewRoot.h"

#include <algorithm>

#include "core/MemoryUtility.h"
#include "engine/app/Application.h"
#include "engine/input/DoubleClick.h"
#include "engine/object/Members.h"
#include "engine/object/RoutineFailure.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UIScrollView.h"
#include "engine/ui/UISystem.h"
#include "text/Localizer.h"
#include "ui/SceneLoader.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIEnterButton.h"
#include "ui/UILoader.h"
#include "ui/UINoticePopup.h"
#include "ui/UIPopupBase.h"
#include "ui/UITooltipBase.h"
#include "ui/UITurnedByArrows.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

PerWorld<Ref<ViewRoot>> _instance;
Func<bool()> backHandlers[size_t(ViewRoot::BackOrder::Count)];
List<Func<bool()>> backLocks;

/// A screen may wait for what has failed: its player should know that it's no use.
void TellFailure(Living& owner, const std::exception_ptr&) {
    const ViewBase* view = ViewLoader::Instance().CurrentView();
    if (!view || ViewLoader::IsBeforeContent()) return;  // the login says so itself, and begins anew
    if (&owner == view || dynamic_cast<ViewContext*>(&owner) || dynamic_cast<UIPopupBase*>(&owner)) UIAlert::Refuse("ui.viewloader.failed");
}

}  // namespace

MEMBERS(ViewRoot, mainViewType, preloadedViews)

ViewRoot* ViewRoot::Instance() { return _instance && !_instance->IsDying() ? _instance.Get() : nullptr; }
void ViewRoot::SetBackHandler(BackOrder order, Func<bool()> handler) { backHandlers[size_t(order)] = std::move(handler); }
void ViewRoot::AddBackLock(Func<bool()> isLocked) { backLocks.push_back(std::move(isLocked)); }

bool ViewRoot::IsPreloadedView(const ViewBase& view) const {
    for (const Ref<ViewBase>& preloaded : preloadedViews)
        if (preloaded == &view) return true;
    return false;
}

void ViewRoot::OnStart() {
    _instance = this;
    GetWorld().Service<UISystem>().AnyKey.Add(this, [this](Key key) { OnKey(key); });
    Application::Instance()->SystemEvent.Add(this, [this](const InputEvent& event) {
        if (event.kind == InputEvent::Kind::LowMemory) OnLowMemory();
        if (event.kind == InputEvent::Kind::KeyDown) Note(event.key);  // also what somebody writes
    });
    UIPopupBase::onShowPopup().Add(this, [this](UIPopupBase&) { cameAt = GetWorld().Clock().unscaledTime; });
    UIPopupBase::onClosePopup().Add(this, [this](UIPopupBase&) {
        if (lastKey == Key::Escape || lastKey == Key::Back) return;  // one hurries out of several
        cameAt = GetWorld().Clock().unscaledTime;
    });
    RoutineFailed().Add(this, TellFailure);
    ViewLoader& loader = ViewLoader::Instance();
    loader.onCompleteLoadingView.Add(this, [this] { cameAt = GetWorld().Clock().unscaledTime; });
    for (const Ref<ViewBase>& view : preloadedViews) {
        if (!view) continue;
        view->Object().SetActive(false);
        loader.SetViewInstanceForce(*view);
    }
    if (mainViewType == ViewType::NoView || loader.CurrentViewType() != ViewType::NoView) return;
    for (const ViewType beneath : Screens::Of(mainViewType).beneath)  // so that there is a way back
        if (beneath != mainViewType && Screens::Of(beneath).param) loader.PushStackForce(beneath);
    loader.Push(mainViewType);
}

void ViewRoot::OnDestroy() {
    if (_instance == this) _instance = nullptr;
}

void ViewRoot::OnUpdate() {
    constexpr double Usual = 0.1;  // what is pressed while a scene is loaded is heard after that long frame
    thumbRestedFor += std::min<double>(GetWorld().Clock().unscaledDelta, Usual);
    const bool isPaused = ViewLoader::Instance().CurrentViewType() == ViewType::BattleView && isBattlePaused && isBattlePaused();
    if (!std::exchange(wasPaused, isPaused) && isPaused) cameAt = GetWorld().Clock().unscaledTime;
    const bool hides = _isRecordingMode && !isPaused;
    if (hides) {
        const std::vector<UICamera*> shown = GetWorld().Service<UISystem>().Cameras();  // switching one off takes it out of the list
        for (UICamera* camera : shown) {
            camera->SetEnabled(false);
            hiddenCameras.push_back(camera);
        }
    } else {
        for (const Ref<UICamera>& camera : std::exchange(hiddenCameras, {}))
            if (camera) camera->SetEnabled(true);
    }
}

void ViewRoot::OnLowMemory() {
    constexpr double Pause = 10;  // a system that is short of memory says so again and again
    const double now = GetWorld().Clock().unscaledTime;
    if (ViewLoader::Instance().IsLoading() || now - _lastLowMemoryCleanupTime < Pause) return;
    _lastLowMemoryCleanupTime = now;
    GetWorld().Start(*this, CleanupMemory());
}

Routine ViewRoot::CleanupMemory() {
    SceneLoader::Instance().onReleaseCaches();
    UILoader::ClearCache();
    co_await NextFrame();
    MemoryUtility::GC(true);
}

/// What covers the whole window, and takes touches first.
static Ref<UICollider> Uppermost(World& world) { return world.Service<UISystem>().Pick({0.01f, 0.99f}); }

/// Some go on by a touch anywhere, and answer none beside them.
static void TouchBeside(const UIPopupBase& popup) {
    if (std::ranges::any_of(backLocks, [](const Func<bool()>& isLocked) { return isLocked(); })) return;
    const Ref<UICollider> place = Uppermost(popup.GetWorld());
    if (place && place->Object().IsBelow(popup.Object())) place->Clicked();
}

/// A tooltip goes by a touch anywhere. False: none lies over everything else.
static bool EndTooltip(World& world) {
    const Ref<UICollider> place = Uppermost(world);
    UITooltipBase* tooltip = place ? place->Object().GetInParent<UITooltipBase>() : nullptr;
    if (tooltip) tooltip->DestroySelf();
    return tooltip != nullptr;
}

/// A lesson may speak over the popup that it tells of.
static bool IsTalkedOver(const UIPopupBase& popup) {
    const Ref<UICollider> place = Uppermost(popup.GetWorld());
    return place && !popup.allowBackTouch && !place->Object().IsBelow(popup.Object());
}

/// In a battle, and on the road, arrows lead.
static bool IsForLists(Key key) {
    const bool isArrow = key == Key::Up || key == Key::Down || key == Key::Left || key == Key::Right;
    const bool leads = isArrow && !UIPopupBase::GetLastPopup() && ViewRoot::isHeroLed && ViewRoot::isHeroLed();
    return !leads && !ViewLoader::Instance().IsLoading() && !UIBlockerManager::IsBlocked();
}

/// What keys are for.
static const Component* Page() {
    const Component* popup = UIPopupBase::GetLastPopup();
    return popup ? popup : ViewLoader::Instance().CurrentView();
}

/// The next line of a talk; what has only been said goes; what shines is pressed where it does no harm. In a battle the blank strikes,
/// and turns lines only once the thumb has rested.
static void GoOn(Key key, bool isStriking) {
    const ViewLoader& views = ViewLoader::Instance();
    if (views.IsLoading() || UIBlockerManager::IsBlocked()) return;
    const auto turnsLine = [](ViewRoot::BackOrder whose) {
        const Func<bool()>& turn = backHandlers[size_t(whose)];
        return turn && turn();
    };
    UIPopupBase* popup = UIPopupBase::GetLastPopup();
    if (key == Key::Space && views.CurrentViewType() == ViewType::BattleView) {
        if (!popup && !isStriking) turnsLine(ViewRoot::BackOrder::Speech);
        return;
    }
    if (dynamic_cast<UINoticePopup*>(popup)) return popup->CloseWithResult(popup->outsideTouchResult);
    if (!popup && turnsLine(ViewRoot::BackOrder::Speech)) return;
    const Component* page = Page();
    const bool isStillFighting = key == Key::Space && views.CurrentViewType() == ViewType::ReportView;  // his thumb is
    if (page && !isStillFighting && UIEnterButton::Press(page->Object())) return;  // a lesson's words would lie over it
    if (turnsLine(ViewRoot::BackOrder::Tutorial)) return;
    if (popup && popup->outsideTouchResult == UIPopupResult::None) TouchBeside(*popup);
}

void ViewRoot::Note(Key key) {
    const double now = GetWorld().Clock().unscaledTime, before = std::exchange(lastKeyAt, now);
    isEcho = std::exchange(lastKey, key) == key && now - before < DoubleClick && cameAt >= before;
    if (key != Key::Space) return;
    constexpr double Rest = 2;
    const double restedFor = std::exchange(thumbRestedFor, 0);
    isStriking = (isHeroLed && isHeroLed()) || (isStriking && restedFor < Rest);
}

void ViewRoot::OnKey(Key key) {
    if (isEcho) return;
    if (key == Key::Enter || key == Key::Space) return GoOn(key, isStriking);
    UISystem& ui = GetWorld().Service<UISystem>();
    if (IsForLists(key)) {
        const Component* page = Page();
        const bool isTurned = (page && UITurnedByArrows::TurnFirst(page->Object(), key)) || TurnList(key, ui, GetWorld());
        if (!isTurned && page) UITurnedByArrows::Turn(page->Object(), key);
    }
    const auto& cameras = ui.Cameras();
    for (const Ref<UICamera>& hidden : hiddenCameras)
        if (hidden && (key == hidden->cancelKey || key == hidden->cancelKey2)) return SetIsRecodingMode(false);
    if (_ignoreKey || cameras.empty()) return;
    if (key == cameras.back()->cancelKey || key == cameras.back()->cancelKey2) GetWorld().Start(*this, DoBackButton());
}

Routine ViewRoot::DoBackButton() {
    _ignoreKey = true;
    co_await NextFrame();
    _ignoreKey = false;
    OnBackButton();
}

void ViewRoot::OnBackButton() {
    if (ViewLoader::Instance().IsLoading() || UIBlockerManager::IsBlocked()) return;
    for (const Func<bool()>& isLocked : backLocks)
        if (isLocked()) return;
    if (EndTooltip(GetWorld())) return;  // and not the page that it stands on
    if (UIPopupBase* popup = UIPopupBase::GetLastPopup()) {
        const Func<bool()>& lesson = backHandlers[size_t(BackOrder::Tutorial)];
        if (IsTalkedOver(*popup) && lesson && lesson()) return;
        if (popup->outsideTouchResult != UIPopupResult::None) popup->CloseWithResult(popup->outsideTouchResult);
        else TouchBeside(*popup);
        return;
    }
    for (const Func<bool()>& handler : backHandlers)
        if (handler && handler()) return;
    ViewLoader::Instance().BackToPrev();
}

}  // namespace game
