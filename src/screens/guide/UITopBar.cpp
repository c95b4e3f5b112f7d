/*
 * Drives the bar at the top of the screen: its title, battle power, purses and the sliding in and
 * out. UITopBarManager creates the bar before the first view that uses one, counts the locks that
 * hide it and keeps the forced context for bars made later. The bar itself listens to ViewLoader:
 * when a view has started it chooses a context for that view, then fills the labels, and it
 * refills them when the view changes its inner context. UITopbarMoneySwitcherByViewType listens to
 * the same events on its own and lays out the purses that fit.
 */
#include "screens/guide/UITopBar.h"

#include "account/hero/ActorPower.h"
#include "account/team/Session.h"
#include "arena/FlagPvpViewParam.h"
#include "core/VantorHelper.h"
#include "data/MissionRecords.h"
#include "data/PvpRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISystem.h"
#include "screens/economy/ShopViewParam.h"
#include "screens/guide/UIMoney.h"
#include "screens/item/ForgeViewParam.h"
#include "screens/mission/MissionViewParams.h"
#include "text/Localizer.h"
#include "ui/UILoader.h"
#include "ui/UISlide.h"
#include "ui/UISpawnPool.h"
#include "ui/ViewLoader.h"

namespace game {

RECORD_ENUM_NAMED(UITopBar::ContextType, "ContextType", None, Portrait, Backable, GuildPortrait)
RECORD_IN(UITopBar, Context, contextType, target, labelName, labelBattlePower, types)
RECORD_IN(UITopBar, ViewBackFadeDurationPair, viewType, fadeDuration)
MEMBERS(UITopBar, defaultContext, contexts, viewBackFadeDurations)
METHODS(UITopBar, BackToPrev, MoveToTeamView)
MEMBERS(UITopBarManager)

// ---- titles ----

namespace {

// One row of the title table. A tab of 0 stands for whatever tab is open, so such a row fits the
// view as a whole.
struct Title {
    ViewType view;
    int key;  // code.uitopbar.<key>
    int tab = 0;
};
// The key used when neither the parameter nor the table has a title for the view.
constexpr int Anything = 14;
// GetTitleName takes the first row that fits, so rows with a tab must stand before the row without
// one for the same view. ForgeView on tab 5 gives 61, and on tab 1 it falls through to 49. With
// the general row first, the tab rows would never be reached.
constexpr Title titles[] = {
    {ViewType::HeroView, 29},
    {ViewType::AdventureView, 11},
    {ViewType::ShopView, 4},
    {ViewType::BagView, 32},
    {ViewType::WorldBossView, 47},
    {ViewType::ForgeView, 50, 3},
    {ViewType::ForgeView, 50, 4},
    {ViewType::ForgeView, 61, 5},
    {ViewType::ForgeView, 61, 7},
    {ViewType::ForgeView, 62, 6},
    {ViewType::ForgeView, 62, 8},
    {ViewType::ForgeView, 49},
    {ViewType::SquadView, 3},
    {ViewType::FlagPvpSquadView, 3},
    {ViewType::AchievementView, 6},
    {ViewType::FriendView, 33},
    {ViewType::CollectionView, 5},
    {ViewType::WorldBossRoomView, 48},
    {ViewType::RaidView, 18},
    {ViewType::RaidRoomView, 19},
    {ViewType::GuildJoinView, 21},
    {ViewType::TeamView, 22},
    {ViewType::NormalMissionView, 13},
    {ViewType::DominionView, 20},
    {ViewType::DominionRoomView, 20},
    {ViewType::InnView, 25, 1},
    {ViewType::InnView, 52, 2},
    {ViewType::InnView, 53, 3},
    {ViewType::InnView, 55, 4},
    {ViewType::InnView, 31},
    {ViewType::InnInteractionView, 25},
    {ViewType::RaidOfficeView, 35},
    {ViewType::PackageShopView, 36},
    {ViewType::CutsceneCollectionView, 12},
    {ViewType::GuildSquareView, 38},
    {ViewType::GuildMgrView, 39},
    {ViewType::GuildSquareMgrView, 40},
    {ViewType::SurvivalPvpView, 51},
    {ViewType::ManorTowerLayoutView, 46},
    {ViewType::ManorDefenseView, 44},
    {ViewType::ManorDefenseMercenarySlotView, 45},
    {ViewType::ExpeditionView, 54},
    {ViewType::GuildWarMainView, 56},
    {ViewType::GuildWarMgrView, 57},
    {ViewType::GuildWarOffenseView, 60},
    {ViewType::GuildWarDefenseView, 59},
    {ViewType::GuildWarFortressView, 58},
    {ViewType::ChessMainView, 67},
    {ViewType::ChessMgrView, 65},
    {ViewType::ChessShopView, 66},
};

String TitleText(int key) { return Localizer::LT(Format("code.uitopbar.{0}", key)); }

template <class ParamT>
ParamT* ParamOf(ViewType view) {
    return ViewLoader::Instance().GetViewParam<ParamT>(view);
}

/// Titles that depend on what the view was opened with. Null: the table says it.
String TitleByParam(ViewType view) {
    // Returns Empty rather than a null String for a missing parameter or another type.
    // GetTitleName accepts an empty title as final, so the bar stays blank instead of falling back
    // to the table.
    const auto flagPvp = [](const auto* param) {
        if (!param) return String(Empty);
        return param->type == FlagPvpType::Normal ? TitleText(9) : param->type == FlagPvpType::Grand ? TitleText(30) : String(Empty);
    };
    switch (view) {
        // A shop opened in the "GuildPub" mode has its own title. In the other cases the null
        // String sends the search on to the table, which has key 4 for ShopView.
        case ViewType::ShopView: {
            const auto* param = ParamOf<ShopViewParam>(view);
            return param && param->startupMode == "GuildPub" ? TitleText(37) : String();
        }
        case ViewType::FlagPvpView:
            return flagPvp(ParamOf<FlagPvpViewParam>(view));
        case ViewType::FlagPvpMatchingView:
            return flagPvp(ParamOf<FlagPvpMatchingViewParam>(view));
        // Title 16 is a pattern that takes the localised name of the mission's type. Without a
        // parameter or a mission there is no type to name, so the general title is used.
        case ViewType::NormalMissionEntryView: {
            const auto* param = ParamOf<NormalMissionEntryViewParam>(view);
            if (!param || !param->missionSchema) return TitleText(Anything);
            const MissionType mission{param->missionSchema->type};
            return Format(TitleText(16), Localizer::LT(Format("MissionType_{0}", mission)));
        }
        case ViewType::AdventMissionView: {
            const auto* param = ParamOf<AdventMissionViewParam>(view);
            if (!param) return Empty;
            return param->selectedMissionSetType == MissionSetType::Advent  ? TitleText(17)
                   : param->selectedMissionSetType == MissionSetType::Event ? TitleText(43)
                                                                            : String(Empty);
        }
        case ViewType::EquipCollectionView: {
            constexpr int keys[] = {41, 42, 63, 64};
            const auto* param = ParamOf<EquipCollectionViewParam>(view);
            // The mask keeps the index within the four keys whatever the parameter holds: 2 gives
            // 63, and 5 would wrap to 1 and give 42. Without a parameter it is the first key.
            return TitleText(keys[param ? int(param->mainViewType) & 3 : 0]);
        }
        default:
            return {};
    }
}

}  // namespace

String UITopBar::GetTitleName(game::ViewType type) {
    // Tests for null and not for emptiness, since an empty title is a deliberate answer from
    // TitleByParam.
    if (const String title = TitleByParam(type); !title.IsNull()) return title;
    const ViewBase* view = ViewLoader::Instance().GetView<ViewBase>(type);
    // While the view isn't loaded the tab counts as 0, and then only rows without a tab can fit.
    const int tab = view ? view->GetCurTabMenuType() : 0;
    for (const Title& title : titles)
        if (title.view == type && (!title.tab || title.tab == tab)) return TitleText(title.key);
    return TitleText(Anything);
}

// Asked in two places: UITopBarManager makes no bar for these views, and InvalidateContext gives
// them no default context. A context that lists such a view, or a forced one, can still be chosen
// for it.
bool UITopBar::IsNotUseTopBar(game::ViewType type) {
    switch (type) {
        case ViewType::PatchView:
        case ViewType::GotchaPickView:
        case ViewType::InnInteractionEventView:
        case ViewType::PortraitModelView:
        case ViewType::TournamentSimView:
        case ViewType::BattleView:
        case ViewType::ReportView:
        case ViewType::RaidFinaleView:
        case ViewType::MobDivisionView:
        case ViewType::EllaDefenseView:
        case ViewType::CookingRecipeView:
        case ViewType::KnifeHitView:
        case ViewType::IntroVideo1View:
        case ViewType::ChessBattleView:
        case ViewType::ChessMatchingView:
            return true;
        default:
            return false;
    }
}

// ---- the bar ----

void UITopBar::OnCreate() {
    _slide = Object().Get<UISlide>();
    std::vector<UIMoney*> moneys;
    Object().GetAllInChildren(moneys, true);
    _moneyUis.assign(moneys.begin(), moneys.end());
    std::vector<UIPanel*> panels;
    Object().GetAllInChildren(panels);
    // Keeps the alpha each panel had at creation as its base. SetAlphaInternal multiplies from
    // this base, so repeated calls don't darken the panels step by step.
    for (UIPanel* panel : panels) _panels.push_back({panel, panel->Alpha()});

    ViewLoader& loader = ViewLoader::Instance();
    loader.onAfterStartupView.Add(this, [this](ViewBase& view) {
        // Zero means not calculated yet, so the power is worked out afresh once per started view.
        // Heroes may have grown stronger in the view before.
        _cachedBattlePower = 0;
        InvalidateContext(view.ViewType());
        RefreshUI(view.ViewType());
        // Entering or leaving an inner context can change the tab, and the title with it. The
        // choice of the bar's context depends only on the view and the override, so it needn't be
        // made again here.
        const auto retitle = [this, type = view.ViewType()](ViewContext&) { RefreshUI(type); };
        view.onAfterEnterViewContext.Add(this, retitle);
        view.onAfterExitViewContext.Add(this, retitle);
    });
    // Takes back the two subscriptions made at startup. Without this a view that starts again
    // would call the bar twice for each change.
    loader.onBeforeCleanupView.Add(this, [this](ViewBase& view) {
        view.onAfterEnterViewContext.RemoveAllOf(this);
        view.onAfterExitViewContext.RemoveAllOf(this);
    });
}

bool UITopBar::SlideIn() const { return _slide && _slide->SlideIn(); }

// Chooses the context for a view and switches its target on and the others off. A forced type is
// compared with the contexts' own type and leaves their view lists out of account; otherwise the
// view must be in the list. The first fit in the order of `contexts` wins.
void UITopBar::InvalidateContext(game::ViewType type) {
    Ptr<Context> choice;
    for (const auto& context : contexts)
        if (!choice && context &&
            (_overrideContextType != ContextType::None ? context->contextType == _overrideContextType : context->types.Contains(type)))
            choice = context;
    // The default also steps in when a type is forced that no context has. For views without a bar
    // the choice stays null, which switches the targets off and makes RefreshUI stop before the
    // labels.
    if (!choice && !IsNotUseTopBar(type)) choice = defaultContext;
    if (choice == _curContext) return;
    _curContext = choice;
    const auto show = [&](const Ptr<Context>& context) {
        if (context && context->target) context->target->SetActive(context == choice);
    };
    show(defaultContext);
    for (const auto& context : contexts) show(context);
}

void UITopBar::RefreshUI(game::ViewType type) {
    // Runs before the check for a context, so the purses follow the view even when no context is
    // chosen.
    for (const Ref<UIMoney>& money : _moneyUis)
        if (money) money->Object().SetActive(type != ViewType::DominionRoomView);
    if (!_curContext) return;
    if (_curContext->labelName) _curContext->labelName->SetText(GetTitleName(type));
    if (_curContext->labelBattlePower) _curContext->labelBattlePower->SetText(Format("{0:N0}", BattlePower()));
}

void UITopBar::RefreshCurrent() {
    const game::ViewType type = ViewLoader::Instance().CurrentViewType();
    InvalidateContext(type);
    RefreshUI(type);
}

// Adds up the five strongest heroes of the team, or fewer if it has fewer. Powers of 900, 700,
// 500, 400, 300 and 200 give 2800. The sum is kept until the next view has started; a team with a
// sum of 0 is simply calculated again.
int32_t UITopBar::BattlePower() {
    constexpr size_t Best = 5;
    if (_cachedBattlePower) return _cachedBattlePower;
    List<int32_t> powers;
    for (const auto& actor : Session::Instance().Team().actors)
        if (actor) powers.push_back(ActorPower::current->CalcActorBattlePower(*actor, {}));
    Sort(powers, [](int32_t a, int32_t b) { return a > b; });
    for (size_t i = 0; i < std::min(powers.size(), Best); ++i) _cachedBattlePower += powers[i];
    return _cachedBattlePower;
}

// A view listed in `viewBackFadeDurations` goes back with its own fade time, and the first pair
// that fits decides. The others use the loader's default.
void UITopBar::BackToPrev() {
    ViewLoader& loader = ViewLoader::Instance();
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
    // While the bar is out of sight, a change of override doesn't redraw it. So it is brought up
    // to date here, before it slides in.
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
    // With a base of 0.8 and an alpha of 0.5 the panel gets 0.4. An alpha of 1 restores what it
    // had at creation.
    for (const PanelInfo& info : _panels)
        if (info.panel) info.panel->SetAlpha(info.alpha * alpha);
}

void UITopBar::SetOverrideContextTypeInternal(ContextType type) {
    _overrideContextType = type;
    // A hidden bar only remembers the type, and ShowInternal applies it later.
    if (SlideIn()) RefreshCurrent();
}

// ---- who has it ----

void UITopBarManager::OnCreate() {
    ViewLoader::Instance().onBeforeStartupView.Add(this, [this](ViewBase& view) {
        // Back at the login the bar goes and the lock count starts again from 0, so locks left
        // over from the last session can't keep the next bar hidden. The forced context is not
        // reset here.
        if (view.ViewType() == ViewType::LoginView) {
            if (_topBar) _topBar->Object().Destroy();
            _topBar = nullptr;
            _lock = 0;
        } else if (!UITopBar::IsNotUseTopBar(view.ViewType()) && (!_topBar || _topBar->IsDying())) {
            Init();
        }
    });
}

// Makes the bar under the camera of the UI layer. It may be called at any time: a living bar is
// kept, and if the camera, the prefab's object or the component is missing, `_topBar` stays null
// and the next suitable view tries again.
void UITopBarManager::Init() {
    if (_topBar && !_topBar->IsDying()) return;
    UICamera* camera = GetWorld().Service<UISystem>().CameraOf(LayerUi);
    GameObject* object = camera ? UISpawnPool::Spawn(UILoader::LoadPrefab("Ui/Prefab/TopBar"), &camera->Object()) : nullptr;
    _topBar = object ? object->Get<UITopBar>() : nullptr;
    if (!_topBar) return;
    // A new bar has missed what was said before it existed. It gets the forced context first, and
    // is then hidden at once if somebody holds a lock.
    _topBar->SetOverrideContextTypeInternal(forced);
    if (_lock > 0) _topBar->HideInternal(true);
}

void UITopBarManager::SetAlpha(float alpha) {
    if (_topBar) _topBar->SetAlphaInternal(alpha);
}
// Locks are counted, so several owners can hide the bar independently. Only the step from 0 to 1
// hides it. The count rises even without a bar, and Init reads it later.
void UITopBarManager::Lock(bool force) {
    if (_lock++ == 0 && _topBar) _topBar->HideInternal(force);
}
// Answers exactly one Lock. After two locks the first Unlock changes nothing on screen and the
// second shows the bar, so an Unlock without its Lock would upset the count.
void UITopBarManager::Unlock(bool force) {
    if (--_lock == 0 && _topBar) _topBar->ShowInternal(force);
}
// Under a lock a new type is dropped and not kept for later, but None still gets through, so an
// override can be lifted at any time.
void UITopBarManager::SetOverrideContextType(UITopBar::ContextType type) {
    if (_lock > 0 && type != UITopBar::ContextType::None) return;  // whoever has the whole screen decides later
    forced = type;
    if (_topBar) _topBar->SetOverrideContextTypeInternal(type);
}

// ---- purses ----

RECORD_IN(UITopbarMoneySwitcherByViewType, ConfigValue, viewType, contextName)
RECORD_IN(UITopbarMoneySwitcherByViewType, Config, values, targets)
MEMBERS(UITopbarMoneySwitcherByViewType, defaultConfig, customConfigs, allTargets, _spacing, _anchorX)

void UITopbarMoneySwitcherByViewType::OnEnable() {
    // OnEnable can run many times for one component, and the loader's events must be subscribed to
    // just once.
    if (std::exchange(hooked, true)) return;
    ViewLoader& loader = ViewLoader::Instance();
    loader.onAfterStartupView.Add(this, [this](ViewBase& view) { Follow(view); });
    loader.onBeforeCleanupView.Add(this, [this](ViewBase& view) { view.onAfterEnterViewContext.RemoveAllOf(this); });
    // The view that is open now started before the subscription, so its event has passed. It is
    // followed by hand, and then the inner context it already stands in is applied, because Follow
    // begins without one.
    const game::ViewType current = loader.CurrentViewType();
    ViewBase* view = loader.CurrentView();
    if (current == ViewType::NoView || current == ViewType::Changing || !view) return;
    Follow(*view);
    if (const auto* context = view->GetCurrentViewContext<ViewContext>()) Switch(current, context->Object().Name());
}

void UITopbarMoneySwitcherByViewType::Follow(ViewBase& view) {
    view.onAfterEnterViewContext.Add(
        this, [this](ViewContext& context) { Switch(ViewLoader::Instance().CurrentViewType(), context.Object().Name()); });
    // No inner context is known yet, so for now only values that name no context can fit.
    Switch(view.ViewType(), Empty);
}

// Switches off the targets, then lays out those of the first custom config that fits, or of the
// default one. If there is neither, no purse is shown.
void UITopbarMoneySwitcherByViewType::Switch(game::ViewType type, const String& contextName) {
    for (const Ref<GameObject>& target : allTargets)
        if (target) target->SetActive(false);
    const auto fits = [&](const Ptr<Config>& config) {
        // A value without a context name fits the view in whatever inner context it is. With a
        // name, both must agree.
        for (const auto& value : config->values)
            if (value->viewType == type && (value->contextName.empty() || value->contextName == contextName)) return true;
        return false;
    };
    Ptr<Config> choice;
    for (const auto& config : customConfigs)
        if (!choice && config && fits(config)) choice = config;
    if (!choice) choice = defaultConfig;
    if (!choice) return;

    // Places the purses from right to left, the last target outermost, with `_anchorX` as the
    // right edge. With an anchor of 0, a spacing of 10 and widths of 100 and 80, the last one is
    // centred at -40 and the one before it at -140.
    float x = _anchorX;
    for (size_t i = choice->targets.size(); i-- > 0;) {
        GameObject* target = choice->targets[i].Get();
        // A missing target takes no room, so the others close up.
        if (!target) continue;
        const UIWidget* widget = target->Get<UIWidget>();
        const float width = widget ? float(widget->Width()) : 0;
        target->SetLocalPosition({x - width / 2, 0, 0});
        target->SetActive(true);
        x -= width + _spacing;
    }
}

}  // namespace game
