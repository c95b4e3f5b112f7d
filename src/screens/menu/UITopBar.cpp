/*
 * Keeps one bar over the changing screens and fits it to each. UITopBarManager spawns the bar
 * before a screen that wants it, destroys it before screens that precede the game, and counts the
 * locks that hide it. UITopBar follows ViewLoader: InvalidateContext chooses the layout for a
 * view's type, then RefreshUI writes title and battle power into it, so they have to run in that
 * order. UITopbarMoneySwitcherByViewType chooses and lines up purses by view and context name.
 */
#include "screens/menu/UITopBar.h"

#include "account/economy/AccountChanges.h"
#include "account/team/Session.h"
#include "core/VantorHelper.h"
#include "data/TeamRecords.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISystem.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/parts/menu/UIMoney.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UILoader.h"
#include "ui/UISlide.h"
#include "ui/UISpawnPool.h"
#include "ui/ViewLoader.h"

namespace game {

RECORD_ENUM_NAMED(UITopBar::ContextType, "ContextType", None, Portrait, Backable, GuildPortrait)
RECORD_IN(UITopBar, Context, contextType, target, labelName, labelBattlePower, types)
MAY_LACK(UITopBar.Context, labelName, labelBattlePower)
RECORD_IN(UITopBar, ViewBackFadeDurationPair, viewType, fadeDuration)
MEMBERS(UITopBar, defaultContext, contexts, viewBackFadeDurations)
METHODS(UITopBar, BackToPrev, MoveToTeamView)
MEMBERS(UITopBarManager)

String UITopBar::GetTitleName(game::ViewType type) {
    // A ready text wins over a key, and with neither a general title is looked up.
    const ScreenTitle title = Screens::Of(type).title(Screens::StateOf(type));
    if (!title.text.IsNull()) return title.text;
    return Localizer::LT(title.key ? title.key : "code.uitopbar.14");
}

bool UITopBar::IsNotUseTopBar(game::ViewType type) { return Screens::Of(type).bar == Bar::None; }

// ---- the bar ----

void UITopBar::OnCreate() {
    _slide = Object().Get<UISlide>();
    std::vector<UIMoney*> moneys;
    Object().GetAllInChildren(moneys, true);
    _moneyUis.assign(moneys.begin(), moneys.end());
    std::vector<UIPanel*> panels;
    Object().GetAllInChildren(panels);
    // Each panel's first alpha is kept as its full value, because SetAlphaInternal overwrites the
    // panel's own.
    for (UIPanel* panel : panels) _panels.push_back({panel, panel->Alpha()});

    ViewLoader& loader = ViewLoader::Instance();
    loader.onAfterStartupView.Add(this, [this](ViewBase& view) {
        _cachedBattlePower = 0;
        InvalidateContext(view.ViewType());
        RefreshUI(view.ViewType());
        // The title can depend on the screen's state, so it is written again whenever a context is
        // entered or left. The power isn't counted anew for that.
        const auto retitle = [this, type = view.ViewType()](ViewContext&) { RefreshUI(type); };
        view.onAfterEnterViewContext.Add(this, retitle);
        view.onAfterExitViewContext.Add(this, retitle);
    });
    AccountChanges::Instance().Told.Add(this, [this](uint32_t parts) {  // festivals and letters bring heroes into the camp
        // Equality, not a bit test: a change of Seen alone leaves the power as it is, but Seen
        // together with another part goes on to the recount.
        if (parts == uint32_t(AccountPart::Seen)) return;
        _cachedBattlePower = 0;
        if (_curContext && _curContext->labelBattlePower) Write(_curContext->labelBattlePower, Format("{0:N0}", BattlePower()));
    });
    // The handlers on the view hold this bar, so they are taken off before the view is cleaned up.
    loader.onBeforeCleanupView.Add(this, [this](ViewBase& view) {
        view.onAfterEnterViewContext.RemoveAllOf(this);
        view.onAfterExitViewContext.RemoveAllOf(this);
    });
}

bool UITopBar::SlideIn() const { return _slide && _slide->SlideIn(); }

void UITopBar::InvalidateContext(game::ViewType type) {
    const bool isForced = _overrideContextType != ContextType::None;
    // Bar's value is taken over as a ContextType, so both enums have to number their kinds alike.
    const ContextType kind = isForced ? _overrideContextType : ContextType(Screens::Of(type).bar);
    Ptr<Context> choice;
    for (const auto& context : contexts) {
        if (choice || !context) continue;
        const bool fits = kind != ContextType::None && context->contextType == kind;
        // A context fits by its kind or, while none is forced, by listing the view's type. Both
        // are tested in one pass, so an earlier context that lists the type beats a later one of
        // the right kind.
        if (fits || (!isForced && context->types.Contains(type))) choice = context;
    }
    // A screen without a bar may end with no choice at all; then each target is switched off
    // below.
    if (!choice && !IsNotUseTopBar(type)) choice = defaultContext;
    if (choice == _curContext) return;
    _curContext = choice;
    const auto show = [&](const Ptr<Context>& context) {
        // Each context needs a target of its own: if two shared one, the later in the list would
        // decide whether it shows.
        if (context && context->target) context->target->SetActive(context == choice);
    };
    show(defaultContext);
    for (const auto& context : contexts) show(context);
}

void UITopBar::RefreshUI(game::ViewType type) {
    // Purses don't depend on the context, so they are switched before the early return.
    for (const Ref<UIMoney>& money : _moneyUis)
        if (money) money->Object().SetActive(Screens::Of(type).hasPurses);
    if (!_curContext) return;
    Write(_curContext->labelName, GetTitleName(type));
    Write(_curContext->labelBattlePower, Format("{0:N0}", BattlePower()));
}

void UITopBar::RefreshCurrent() {
    const game::ViewType type = ViewLoader::Instance().CurrentViewType();
    InvalidateContext(type);
    RefreshUI(type);
}

int32_t UITopBar::BattlePower() {
    constexpr size_t Best = 5;
    // Zero stands for "not counted yet"; setting the cache to 0 is how the handlers above ask for
    // a recount.
    if (!_cachedBattlePower) _cachedBattlePower = HeroPower::OfBest(Best);
    return _cachedBattlePower;
}

void UITopBar::BackToPrev() {
    ViewLoader& loader = ViewLoader::Instance();
    // The screen being left decides: the first pair with its type sets the duration, and without
    // one the loader goes back in its usual way.
    for (const auto& pair : viewBackFadeDurations)
        if (pair && pair->viewType == loader.CurrentViewType())
            return loader.BackToPrev(std::make_shared<ViewLoaderParam>(ViewLoaderParam{.transitionDuration = pair->fadeDuration}));
    loader.BackToPrev();
}

void UITopBar::MoveToTeamView() {
    if (onViewLoadCallback) onViewLoadCallback();
    ViewLoader::Instance().Push(ViewType::TeamView);
}

void UITopBar::ShowInternal(bool force) {
    if (!_slide) return;
    // A hidden bar skips the refresh when its override changes, so it has to catch up before it
    // slides in.
    RefreshCurrent();
    if (force) _slide->BeginSlideForce(true);
    else _slide->BeginSlide(true);
}

void UITopBar::HideInternal(bool force) {
    if (!_slide) return;
    if (force) _slide->BeginSlideForce(false);
    else _slide->BeginSlide(false);
}

void UITopBar::SetAlphaInternal(float alpha) {
    // Scales from the kept alpha, not the present one: a panel at 0.8 gets 0.4 for 0.5, and 0.8
    // again for 1.
    for (const PanelInfo& info : _panels)
        if (info.panel) info.panel->SetAlpha(info.alpha * alpha);
}

void UITopBar::SetOverrideContextTypeInternal(ContextType type) {
    _overrideContextType = type;
    if (SlideIn()) RefreshCurrent();
}

// ---- who has it ----

void UITopBarManager::OnCreate() {
    // Before the view starts, so that a new bar is already listening when onAfterStartupView fills
    // it.
    ViewLoader::Instance().onBeforeStartupView.Add(this, [this](ViewBase& view) {
        if (Screens::Of(view.ViewType()).isBeforeGame) {
            if (_topBar) _topBar->Object().Destroy();
            _topBar = nullptr;
            _lock = 0;
        } else if (!UITopBar::IsNotUseTopBar(view.ViewType()) && (!_topBar || _topBar->IsDying())) {
            Init();
        }
    });
}

void UITopBarManager::Init() {
    if (_topBar && !_topBar->IsDying()) return;
    UICamera* camera = GetWorld().Service<UISystem>().CameraOf(LayerUi);
    GameObject* object = camera ? UISpawnPool::Spawn(UILoader::LoadPrefab("Ui/Prefab/TopBar"), &camera->Object()) : nullptr;
    _topBar = object ? object->Get<UITopBar>() : nullptr;
    if (!_topBar) return;
    // The override is kept in the manager, so it outlives a bar and also reaches one that is
    // spawned later.
    _topBar->SetOverrideContextTypeInternal(forced);
    // Locks taken while there was no bar still count: the new one is hidden at once, without
    // sliding.
    if (_lock > 0) _topBar->HideInternal(true);
}

void UITopBarManager::SetAlpha(float alpha) {
    if (_topBar) _topBar->SetAlphaInternal(alpha);
}
void UITopBarManager::Lock(bool force) {
    // Locks nest. Two locks and one unlock take the count through 1, 2, 1: the first hides the
    // bar, and only the unlock that reaches 0 shows it.
    if (_lock++ == 0 && _topBar) _topBar->HideInternal(force);
}
void UITopBarManager::Unlock(bool force) {
    if (--_lock == 0 && _topBar) _topBar->ShowInternal(force);
}
void UITopBarManager::SetOverrideContextType(UITopBar::ContextType type) {
    // None passes even under a lock, so an override can be taken back at any time.
    if (_lock > 0 && type != UITopBar::ContextType::None) return;  // whoever has the whole screen decides later
    forced = type;
    if (_topBar) _topBar->SetOverrideContextTypeInternal(type);
}

// ---- purses ----

RECORD_IN(UITopbarMoneySwitcherByViewType, ConfigValue, viewType, contextName)
RECORD_IN(UITopbarMoneySwitcherByViewType, Config, values, targets)
MEMBERS(UITopbarMoneySwitcherByViewType, defaultConfig, customConfigs, allTargets, _spacing, _anchorX)

void UITopbarMoneySwitcherByViewType::OnEnable() {
    // The hooks are added once only; enabling again would otherwise double them.
    if (std::exchange(hooked, true)) return;
    ViewLoader& loader = ViewLoader::Instance();
    loader.onAfterStartupView.Add(this, [this](ViewBase& view) { Follow(view); });
    loader.onBeforeCleanupView.Add(this, [this](ViewBase& view) { view.onAfterEnterViewContext.RemoveAllOf(this); });
    const game::ViewType current = loader.CurrentViewType();
    ViewBase* view = loader.CurrentView();
    // Enabled in mid-screen, it has missed that view's start and catches up below. Without a
    // settled view it leaves that to the next start.
    if (current == ViewType::NoView || current == ViewType::Changing || !view) return;
    Follow(*view);
    if (const auto* context = view->GetCurrentViewContext<ViewContext>()) Switch(current, context->Object().Name());
}

void UITopbarMoneySwitcherByViewType::Follow(ViewBase& view) {
    view.onAfterEnterViewContext.Add(
        this, [this](ViewContext& context) { Switch(ViewLoader::Instance().CurrentViewType(), context.Object().Name()); });
    Switch(view.ViewType(), Empty);
}

void UITopbarMoneySwitcherByViewType::Switch(game::ViewType type, const String& contextName) {
    for (const Ref<GameObject>& target : allTargets) Show(target, false);
    const auto fits = [&](const Ptr<Config>& config) {
        // One fitting value is enough, and an empty contextName fits any context of its view. The
        // first fitting config wins, so one for a certain context has to stand before one for the
        // whole view.
        for (const auto& value : config->values)
            if (value->viewType == type && (value->contextName.empty() || value->contextName == contextName)) return true;
        return false;
    };
    Ptr<Config> choice;
    for (const auto& config : customConfigs)
        if (!choice && config && fits(config)) choice = config;
    if (!choice) choice = defaultConfig;
    if (!choice) return;

    // Purses are laid from right to left, and x is the right edge of the next. With an anchor of
    // 100, spacing 10 and widths 40 and 60, the last is centred at 70, x drops to 30, and the
    // first is centred at 10.
    float x = _anchorX;
    for (size_t i = choice->targets.size(); i-- > 0;) {
        GameObject* target = choice->targets[i].Get();
        if (!target) continue;
        const UIWidget* widget = target->Get<UIWidget>();
        const float width = widget ? float(widget->Width()) : 0;
        target->SetLocalPosition({x - width / 2, 0, 0});
        target->SetActive(true);
        x -= width + _spacing;
    }
}

}  // namespace game
