/*
 * Runs the menu that lies over a base screen and the groups in it, with one instance per world.
 * Show spawns the prefab when there is none, and ShowInternal fades the widgets in and then
 * reopens the group that is remembered. What is remembered lives as metadata in the parameter of
 * the topmost view, so it has to be written before another view is pushed. Open ties a group
 * together: it finds the key in the groups table, writes the memory, highlights the panel and
 * hands the entries to UIQuickSubMenu. LoadBaseView stands apart and rebuilds the view stack so
 * that base screens don't pile up.
 */
#include "screens/menu/UIQuickMenu.h"

#include "account/progress/UnlockManager.h"
#include "account/social/MailSchemaUtil.h"
#include "account/team/Session.h"
#include "content/CdnConfig.h"
#include "content/CdnConfigManager.h"
#include "content/CdnSetting.h"
#include "core/TimeUtil.h"
#include "core/VantorHelper.h"
#include "data/BalanceManager.h"
#include "data/CommonRecords.h"
#include "data/FeatureRecords.h"
#include "data/MissionRecords.h"
#include "data/PlanRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISystem.h"
#include "screens/menu/UIQuickSubMenu.h"
#include "screens/menu/UITopBar.h"
#include "screens/parts/menu/Tutorials.h"
#include "screens/parts/menu/Ways.h"
#include "screens/progress/UIUnlockInfo.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/UILoader.h"
#include "ui/UISpawnPool.h"
#include "ui/ViewLoader.h"

namespace game {

RECORD_ENUM_NAMED(UIQuickMenu::QuickMenuType, "QuickMenuType", None, Normal, GuildSquare)
RECORD_ENUM_NAMED(UIQuickMenu::DepthMenuType, "DepthMenuType", Hero, Event, Community, Challenge, Pvp, Raid, Shop, GuildMgr, GuildRanking,
                  GuildRaid, GuildAchievement, Forge, Inn, Move, GuildWar_Guild, GuildWar_Normal, Collection, Chess)
RECORD_ENUM_NAMED(UIQuickMenu::ConditionViewType, "ConditionViewType", None, CampView, AdventureView, PlazaView, ManorLayoutView,
                  GuildSquareView)
RECORD_IN(UIQuickMenu, UnlockConfig, unlockId, unlockInfo)
RECORD_IN(UIQuickMenu, DepthMenuConfig, type, panel, effectRoot)
RECORD_IN(UIQuickMenu, ConditionMenuConfig, type, switcherByCondition)
RECORD_IN(UIQuickMenu, FadeInSequenceConfig, type, fadeInSequence)
MEMBERS(UIQuickMenu, fadeInInterval, fadeInTime, fadeOutTime, fadeInSequenceByQuickMenuType, unlockConfigs, depthMunuConfigs,
        conditionMenuConfigs, switcherQuickMenuType, backgroundFadeInTime, panelBackground)
METHODS(UIQuickMenu, ClickHero, ClickEvent, ClickCommunity, ClickChallenge, ClickPvp, ClickRaid, ClickShop, ClickForge, ClickCollection,
        ClickInn, ClickGuildRanking, ClickGuildMgr, ClickGuildRaid, ClickGuildAchievement, ClickGuildWarNormal, ClickGuildWarGuild,
        ClickMove, ClickChess, ClickMail, ClickPackage, ClickSeasonPass, ClickGuildInfo, ClickGuildShop, ClickGuildMail, Close)

namespace {

// May still point to a menu that is being destroyed, so Instance() filters that case. Code here
// uses _instance directly only after Instance() or Show has vouched for it.
PerWorld<Ref<UIQuickMenu>> _instance;
constexpr int FrontDepth = 102, DefaultDepth = 100;
constexpr const char* OpenMenu = "openQuickMenuType";
constexpr const char* IsStraight = "isStraightToGroup";  // what stands open was never chosen in the menu

/// One whose battles can be fought, or that is about to begin.
bool IsEventMissionOn() {
    // Balance data, the event set and a mission's plan may each be missing; all of these count as
    // no event. A mission's window opens waitTime before startDate and shuts at endDate itself:
    // with startDate 1000, waitTime 300 and endDate 2000 it is on from 700 to 1999.
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    const MissionSetData* set = stages ? stages->FindMissionSetData(MissionSetType::Event) : nullptr;
    const int64_t now = Now();
    if (set)
        for (const auto& mission : set->missionDatas)
            if (mission->isLive && mission->plan && mission->plan->startDate - mission->plan->waitTime <= now &&
                now < mission->plan->endDate)
                return true;
    return false;
}

// One row per group, joining the key, the panel type and the entries. The entries are a function
// and not a list, because some depend on features and events that can change between two openings.
// Their order is also the order on screen, as the sub-menu numbers its entries by it.
struct Group {
    const char* key;  // under which the base screen remembers it; empty: not at all
    UIQuickMenu::DepthMenuType depth;
    List<QuickSubType> (*entries)();
};

/// In the order in which a remembered one is looked for.
const Group groups[] = {
    {"clickHero", UIQuickMenu::DepthMenuType::Hero,
     [] { return List<QuickSubType>{QuickSubType::Growth, QuickSubType::Equip, QuickSubType::Bag}; }},
    {"clickEvent", UIQuickMenu::DepthMenuType::Event,
     [] {
    List<QuickSubType> all{QuickSubType::Achievement, QuickSubType::Attendance};
    if (Ways::adverts.IsOpen()) all.push_back(QuickSubType::AdmobShop);
    // The hook may be unset, which counts as no unified events.
    if (Ways::hasUnifiedEvents && Ways::hasUnifiedEvents()) all.push_back(QuickSubType::UnifiedEvent);
    return all;
}},
    {"clickCommunity", UIQuickMenu::DepthMenuType::Community, [] { return List<QuickSubType>{QuickSubType::Friend, QuickSubType::Guild}; }},
    {"clickChallenge", UIQuickMenu::DepthMenuType::Challenge,
     [] {
    List<QuickSubType> all{QuickSubType::Expedition, QuickSubType::NormalMission, QuickSubType::AdventMission};
    if (UnlockManager::IsFeatureOpen(FeatureType::ManorDefense)) all.push_back(QuickSubType::ManorDefense);
    if (IsEventMissionOn()) all.push_back(QuickSubType::EventMission);
    return all;
}},
    {"clickPvp", UIQuickMenu::DepthMenuType::Pvp,
     [] {
    // The second entry is in use despite its name: MethodOf turns it into "ClickFlagPvpGrand".
    List<QuickSubType> all{QuickSubType::FlagPvpNormal, QuickSubType::_NotUsed_FlagPvpGrand};
    if (UnlockManager::IsFeatureOpen(FeatureType::Tournament)) all.push_back(QuickSubType::Tournament);
    if (UnlockManager::IsFeatureOpen(FeatureType::SurvivalPvp)) all.push_back(QuickSubType::SurvivalPvp);
    return all;
}},
    {"clickRaid", UIQuickMenu::DepthMenuType::Raid,
     [] {
    List<QuickSubType> all{QuickSubType::Plaza, QuickSubType::RaidOffice, QuickSubType::Raid};
    if (UnlockManager::IsFeatureOpen(FeatureType::WorldBoss)) all.push_back(QuickSubType::WorldBoss);
    return all;
}},
    {"clickShop", UIQuickMenu::DepthMenuType::Shop,
     [] { return List<QuickSubType>{QuickSubType::Gotcha, QuickSubType::Shop, QuickSubType::SpecialShop, QuickSubType::Package}; }},
    {"clickForge", UIQuickMenu::DepthMenuType::Forge,
     [] {
    return List<QuickSubType>{QuickSubType::EquipForge, QuickSubType::RuneForge, QuickSubType::ElStoneForge, QuickSubType::PetForge};
}},
    {"clickCollection", UIQuickMenu::DepthMenuType::Collection,
     [] {
    return List<QuickSubType>{QuickSubType::Collection, QuickSubType::EquipCollection, QuickSubType::RuneCollection,
                              QuickSubType::ElStoneCollection, QuickSubType::PetCollection};
}},
    {"clickInn", UIQuickMenu::DepthMenuType::Inn,
     [] {
    return List<QuickSubType>{QuickSubType::ActorScout, QuickSubType::SpecialQuest, QuickSubType::StoryQuest, QuickSubType::AlchemyAndCook};
}},
    {"clickGuildRanking", UIQuickMenu::DepthMenuType::GuildRanking,
     [] { return List<QuickSubType>{QuickSubType::GuildRanking, QuickSubType::GuildRankReward}; }},
    {"clickGuildMgr", UIQuickMenu::DepthMenuType::GuildMgr,
     [] { return List<QuickSubType>{QuickSubType::GuildMgr, QuickSubType::GuildSquareMgr}; }},
    {"clickGuildRaid", UIQuickMenu::DepthMenuType::GuildRaid,
     [] { return List<QuickSubType>{QuickSubType::Raid, QuickSubType::WorldBoss}; }},
    {"clickGuildAchievement", UIQuickMenu::DepthMenuType::GuildAchievement,
     [] { return List<QuickSubType>{QuickSubType::GuildMemberWeeklyAchievement, QuickSubType::GuildAchievement}; }},
    {"clickGuildWar_normal", UIQuickMenu::DepthMenuType::GuildWar_Normal,
     [] { return List<QuickSubType>{QuickSubType::GuildWar, QuickSubType::GuildWarFortress, QuickSubType::GuildWarMgr}; }},
    {"clickGuildWar_guild", UIQuickMenu::DepthMenuType::GuildWar_Guild,
     [] { return List<QuickSubType>{QuickSubType::GuildWar, QuickSubType::GuildWarFortress, QuickSubType::GuildWarMgr}; }},
    {"", UIQuickMenu::DepthMenuType::Move,
     [] { return List<QuickSubType>{QuickSubType::Adventure, QuickSubType::Camp, QuickSubType::Plaza, QuickSubType::Guild}; }},
};

// The parameter of the topmost view, or null when the stack is empty or that view has none. The
// answer changes as soon as another view is on top, so callers fetch it afresh and don't keep it.
ViewParam* Remembered() {
    const auto& stack = ViewLoader::Instance().ViewStack();
    return stack.empty() ? nullptr : stack.back()->viewParam.get();
}

// Turns false as soon as the sub-menu starts to hide, while its entries may still be fading.
bool IsSubMenuOpen() { return UIQuickSubMenu::Instance() && UIQuickSubMenu::Instance()->Visible(); }

bool IsOnBaseView(UIQuickMenu::ConditionViewType type) {
    // Indexed by the value of ConditionViewType, so both lists must keep the same order:
    // ManorLayoutView is 4 and finds ManorTowerLayoutView. A type added to the enum needs its view
    // added here at the same place.
    constexpr ViewType views[] = {
        ViewType::NoView,         ViewType::CampView, ViewType::AdventureView, ViewType::PlazaView, ViewType::ManorTowerLayoutView,
        ViewType::GuildSquareView};
    // None is ruled out first, or it would match whenever the current view is NoView.
    return type != UIQuickMenu::ConditionViewType::None && ViewLoader::Instance().CurrentViewType() == views[int(type)];
}

/// Runs while the game is paused, too.
TweenOptions Real(float seconds, float delay = 0, Func<void()> done = nullptr) {
    return {.seconds = seconds, .delay = delay, .clock = TweenClock::Unscaled, .done = std::move(done)};
}

}  // namespace

// Asks the entries in turn. The first open one settles it with null; if all are closed, the reason
// of the first is given, so the order in the table also decides which message is seen.
String UIQuickMenu::WhyClosed(DepthMenuType depth) {
    String why;
    for (const Group& group : groups) {
        if (group.depth != depth) continue;
        // A team that has unlocked guilds but belongs to none is told just that. While guilds are
        // still locked, the entries give their own reasons below.
        const bool needsHouse = depth == DepthMenuType::GuildWar_Normal && UnlockManager::IsUnlock(Team(), UnlockId::Guild);
        if (needsHouse && !Team().guild) return Localizer::LT("Error_Guild_NotMember");
        for (const QuickSubType entry : group.entries()) {
            const String closed = UIQuickWays::WhyClosed(MethodOf(entry));
            if (closed.IsNull()) return nullptr;
            if (why.IsNull()) why = closed;
        }
        return why;
    }
    // Chess has a panel but no row in the table, since it opens a screen directly, so its one
    // method is asked here.
    return depth == DepthMenuType::Chess ? UIQuickWays::WhyClosed("ClickChessMain") : String();
}

// ---- what the base screen remembers ----

void UIQuickMenu::SetAutoOpenFlag(QuickMenuType type) {
    if (ViewParam* param = Remembered()) param->SetMetaData(OpenMenu, type);
}
// Clears every group before setting one, so at most one key is true at a time. This also clears
// IsStraight; whoever needs that mark must set it after this call.
void UIQuickMenu::SetAutoOpenFlag(const String& group, bool value) {
    ResetSubMenuAutoOpenFlag();
    if (ViewParam* param = Remembered()) param->SetMetaData(group, value);
}
void UIQuickMenu::ResetSubMenuAutoOpenFlag() {
    ViewParam* param = Remembered();
    // The row with the empty key is skipped, as it is never remembered.
    for (const Group& group : groups)
        if (param && *group.key) param->SetMetaData(group.key, false);
    if (param) param->SetMetaData(IsStraight, false);
}
void UIQuickMenu::ResetAutoOpenFlag() {
    SetAutoOpenFlag(QuickMenuType::None);
    ResetSubMenuAutoOpenFlag();
}

// ---- showing and hiding ----

UIQuickMenu* UIQuickMenu::Instance() { return _instance && !_instance->IsDying() ? _instance.Get() : nullptr; }

// Compares first, so that a menu destroyed late doesn't clear the entry of one that has already
// taken its place.
void UIQuickMenu::OnDestroy() {
    if (_instance == this) _instance = nullptr;
}

// Spawns each prefab and gives it straight back to the pool, so that the loading is done before
// the first Show. _instance stays untouched.
void UIQuickMenu::Preload() {
    UISpawnPool::Despawn(UISpawnPool::Spawn(UILoader::LoadPrefab("Ui/Prefab/QuickMenu")));
    UIQuickSubMenu::Preload();
}

// Without a UI camera, or with a prefab that lacks this component, nothing is shown and the next
// call tries again.
void UIQuickMenu::Show(QuickMenuType type, bool force) {
    if (type == QuickMenuType::None) return;
    if (!Instance()) {
        UICamera* camera = Application::Instance()->GetWorld().Service<UISystem>().CameraOf(LayerUi);
        GameObject* object = camera ? UISpawnPool::Spawn(UILoader::LoadPrefab("Ui/Prefab/QuickMenu"), &camera->Object()) : nullptr;
        _instance = object ? object->Get<UIQuickMenu>() : nullptr;
        if (!_instance) return;
        // A fresh object starts switched off and with a clear background, so nothing flashes up
        // before ShowInternal has set the alphas.
        object->SetActive(false);
        if (_instance->panelBackground) _instance->panelBackground->SetAlpha(0);
    }
    _instance->ShowInternal(force, type);
}

void UIQuickMenu::ShowGroup(const String& group) {
    // The order matters: setting the group clears IsStraight, so the mark follows it. Show then
    // finds both in the parameter and opens the group itself. Without a parameter the menu comes
    // up with no group.
    SetAutoOpenFlag(group, true);
    if (ViewParam* param = Remembered()) param->SetMetaData(IsStraight, true);
    Show(QuickMenuType::Normal, false);
}

void UIQuickMenu::Hide(bool force) {
    if (!Instance()) return;
    // The sub-menu goes at once even when the menu fades. After Close it is already hiding, so
    // this second call does nothing and its fade runs on.
    _instance->HideInternal(force);
    UIQuickSubMenu::Hide(true);
}

void UIQuickMenu::HideQuickSubMenu(bool force) {
    // With no group open nothing is touched, not even what is remembered.
    if (!Instance() || !IsSubMenuOpen()) return;
    ResetAutoOpenFlag();
    _instance->RevertHighlightAnim(force);
    UIQuickSubMenu::Hide(force);
}

bool UIQuickMenu::GoBack() {
    if (!Instance() || !_instance->Visible()) return false;
    const ViewParam* param = Remembered();
    // A group chosen in the menu closes alone and leaves the menu standing. One opened by
    // ShowGroup takes the menu with it, since the player never saw the menu without it.
    if (IsSubMenuOpen() && !(param && param->GetMetaData<bool>(IsStraight))) HideQuickSubMenu(false);
    else Instance()->Close();
    return true;
}

void UIQuickMenu::Close() {
    // The group is closed first, while the menu still counts as open, so that it fades and is
    // forgotten. Hide alone would cut it off and leave its key set.
    HideQuickSubMenu(false);
    Hide(false);
}

void UIQuickMenu::ShowInternal(bool force, QuickMenuType type) {
    // While the menu is visible, a second call changes nothing: neither another type nor a newly
    // remembered group is looked at.
    if (_visible) return;
    _type = type;
    switcherQuickMenuType->Switch(EnumNames(&type)->NameOf(int32_t(type)));
    for (const auto& config : unlockConfigs)
        if (config && config->unlockInfo) config->unlockInfo->SetSource(std::make_shared<UIUnlockInfoSource>(config->unlockId));
    for (const auto& config : conditionMenuConfigs)
        if (config && config->switcherByCondition) config->switcherByCondition->Switch(IsOnBaseView(config->type));
    _visible = true;
    Tweens& tweens = GetWorld().GetTweens();
    // A hide shortly before may still have its delayed switch-off pending on this object. Left
    // alone, it would turn the menu off again just after it was shown.
    tweens.CancelAllOf(&Object());
    Object().SetActive(true);

    float delay = 0;
    for (const Ref<UIWidget>& widget : GetFadeInSequenceByQuickMenuType(type)) {
        if (!widget) continue;
        tweens.CancelAllOf(widget.Get());
        widget->SetAlpha(force ? 1 : 0);
        if (!force) tweens.Run(widget.Get(), 0, 1, Real(fadeInTime, delay), [widget](float alpha) { widget->SetAlpha(alpha); });
        // Each widget starts one interval after the one before. With the default 0.1 and 0.5
        // seconds the third starts at 0.2 and is done at 0.7. Missing widgets leave no gap, as
        // they are skipped before this.
        delay += fadeInInterval;
    }
    // HideInternal unlocks again. The _visible checks in both methods keep the two calls in pairs.
    UITopBarManager::Instance().Lock(false);

    ViewParam* param = Remembered();
    if (!param) return;
    // An open menu by itself isn't remembered. Open and LeaveGroup write the type back once a
    // group is opened or another screen is entered.
    SetAutoOpenFlag(QuickMenuType::None);
    // Read before the loop because Open clears the mark through SetAutoOpenFlag, and written back
    // after it. Otherwise GoBack would stop at a menu that was never shown on its own.
    const bool isStraight = param->GetMetaData<bool>(IsStraight);
    for (const Group& group : groups)
        if (*group.key && param->GetMetaData<bool>(group.key)) {
            Open(group.key, true);
            return param->SetMetaData(IsStraight, isStraight);
        }
}

// Uses the type from the last ShowInternal, so the same widgets that were faded in are faded out,
// each from whatever alpha it has reached.
void UIQuickMenu::HideInternal(bool force) {
    if (!_visible) return;
    _visible = false;
    Tweens& tweens = GetWorld().GetTweens();
    for (const Ref<UIWidget>& widget : GetFadeInSequenceByQuickMenuType(_type)) {
        if (!widget) continue;
        tweens.CancelAllOf(widget.Get());
        if (force) widget->SetAlpha(0);
        else tweens.Run(widget.Get(), widget->Alpha(), 0, Real(fadeOutTime), [widget](float alpha) { widget->SetAlpha(alpha); });
    }
    RevertHighlightAnim(true);
    UITopBarManager::Instance().Unlock(force);
    // The object stays active until the fades are over, as they all take fadeOutTime. The timer
    // hangs on the object, which is how ShowInternal can cancel it.
    if (force) Object().SetActive(false);
    else tweens.After(&Object(), fadeOutTime, [self = Ref<UIQuickMenu>(this)] { self->Object().SetActive(false); }, TweenClock::Unscaled);
}

// The pointer belongs to the list, and StartHighlightAnim compares it by address. Null when the
// prefab has no panel for the group.
const UIQuickMenu::DepthMenuConfig* UIQuickMenu::GetDepthMenuConfig(DepthMenuType type) const {
    for (const auto& config : depthMunuConfigs)
        if (config && config->type == type) return config.get();
    return nullptr;
}
const List<Ref<UIWidget>>& UIQuickMenu::GetFadeInSequenceByQuickMenuType(QuickMenuType type) const {
    // Static because a reference is returned: a type without a sequence gets this lasting empty
    // list, and its loops simply do nothing.
    static const List<Ref<UIWidget>> none;
    for (const auto& config : fadeInSequenceByQuickMenuType)
        if (config && config->type == type) return config->fadeInSequence;
    return none;
}

// ---- groups ----

void UIQuickMenu::Open(const String& key, bool force) {
    // The key must be one from the table, as the result is used without a check. The empty key is
    // valid and finds Move.
    const Group* group = std::find_if(std::begin(groups), std::end(groups), [&](const Group& g) { return key == g.key; });
    if (group->depth == DepthMenuType::GuildWar_Normal && !Ways::IsGuildAvailable()) return;
    if (key.empty() || Tutorials::HasRunningOrDelayedTutorial()) {  // who was led through it hasn't opened it to find it again
        ResetAutoOpenFlag();
    } else {
        // Both are needed to come back here: the type tells which menu to show, the key which
        // group to open in it.
        SetAutoOpenFlag(_type);
        SetAutoOpenFlag(key, true);
    }
    // Must run before the sub-menu is shown, because it takes an open sub-menu to mean that the
    // background is already up.
    StartHighlightAnim(force, GetDepthMenuConfig(group->depth));
    // The entries are worked out now, so a feature unlocked since the last opening appears.
    UIQuickSubMenu::Show(force, group->depth, group->entries());
    if (group->depth != DepthMenuType::Shop || !CdnSetting::UseCdn()) return;
    const CdnRegionConfig* region = CdnConfigManager::Instance().SelectedRegionConfig();
    // Has to follow Show, which hides this button again each time.
    if (region && region->region_id == "jp") UIQuickSubMenu::ShowCommercialLawButton();  // the law there asks for it
}

void UIQuickMenu::StartHighlightAnim(bool force, const DepthMenuConfig* chosen) {
    if (!chosen) return;
    for (const auto& config : depthMunuConfigs) {
        if (!config) continue;
        if (config->panel) config->panel->SetDepth(config.get() == chosen ? FrontDepth : DefaultDepth);
        if (config->effectRoot) config->effectRoot->SetActive(config.get() == chosen);
    }
    // When changing from one group to another the background stays as it is; fading it in again
    // from 0 would make it blink.
    if (!panelBackground || IsSubMenuOpen()) return;
    Tweens& tweens = GetWorld().GetTweens();
    tweens.CancelAllOf(panelBackground.Get());
    if (force) panelBackground->SetAlpha(1);
    else
        tweens.Run(panelBackground.Get(), 0, 1, Real(backgroundFadeInTime),
                   [panel = panelBackground](float alpha) { panel->SetAlpha(alpha); });
}

// Puts out the effects at once but lowers the panels only when the background has faded, so the
// chosen panel doesn't drop behind it halfway. With force, or without a background, everything
// happens immediately.
void UIQuickMenu::RevertHighlightAnim(bool force) {
    const auto lower = [self = Ref<UIQuickMenu>(this)] {
        for (const auto& config : self->depthMunuConfigs)
            if (config && config->panel) config->panel->SetDepth(DefaultDepth);
    };
    for (const auto& config : depthMunuConfigs)
        if (config && config->effectRoot) config->effectRoot->SetActive(false);
    if (!panelBackground) return lower();
    Tweens& tweens = GetWorld().GetTweens();
    tweens.CancelAllOf(panelBackground.Get());
    if (force) {
        panelBackground->SetAlpha(0);
        return lower();
    }
    tweens.Run(panelBackground.Get(), panelBackground->Alpha(), 0, Real(fadeInTime, 0, lower),
               [panel = panelBackground](float alpha) { panel->SetAlpha(alpha); });
}

// ---- what opens at once ----

/// To another screen: the menu comes back with the base screen, but no group.
void UIQuickMenu::LeaveGroup() {
    SetAutoOpenFlag(_type);
    ResetSubMenuAutoOpenFlag();
    RevertHighlightAnim(true);
    UIQuickSubMenu::Hide(true);
}

void UIQuickMenu::ClickChess() {
    // Checked here because chess doesn't pass through a group's entries.
    if (!UnlockManager::IsFeatureOpen(FeatureType::Chess)) return UIAlert::Refuse("Error_ContentsLocked");
    // Comes before the Push, while the base screen is still on top and its parameter is the one
    // written to.
    LeaveGroup();
    ViewLoader::Instance().Push(ViewType::ChessMainView);
}
void UIQuickMenu::ClickMail() { Ways::mailBox(MailSchemaType::TeamMail); }
void UIQuickMenu::ClickPackage() {
    LeaveGroup();
    ViewLoader::Instance().Push(ViewType::PackageShopView);
}
void UIQuickMenu::ClickSeasonPass() { Ways::SeasonPass(); }
void UIQuickMenu::ClickGuildInfo() { Ways::guildInfo(); }
void UIQuickMenu::ClickGuildShop() {
    if (!Ways::IsGuildAvailable()) return;
    LeaveGroup();
    Ways::guildShop();
}
void UIQuickMenu::ClickGuildMail() { Ways::guildMail(); }

/// Whoever asks for a base view itself is through with the menu that was open over it.
static void ForgetMenuOver(ViewType base) {
    // Walks the whole stack, since the base screen asked for may lie several views below the
    // current one.
    for (const auto& view : ViewLoader::Instance().ViewStack()) {
        if (view->viewType != base || !view->viewParam) continue;
        view->viewParam->SetMetaData(OpenMenu, UIQuickMenu::QuickMenuType::None);
        for (const Group& group : groups)
            if (*group.key) view->viewParam->SetMetaData(group.key, false);
    }
}

// Goes back to a base screen that is already in the stack where it can, and pushes one where it
// must. Asking for the current view does nothing and keeps its memory.
void UIQuickMenu::LoadBaseView(ViewType type, Ptr<ViewParam> param) {
    ViewLoader& loader = ViewLoader::Instance();
    const ViewType current = loader.CurrentViewType();
    if (type == current) return;
    ForgetMenuOver(type);
    using Edit = ViewStackUpdaterCreator;
    const auto isBase = [](ViewType view) {
        return view == ViewType::CampView || view == ViewType::AdventureView || view == ViewType::ManorTowerLayoutView;
    };

    // Whoever has just placed towers keeps them: their page is asked, as on every other way out.
    const ViewLoader::Options options = current == ViewType::ManorTowerLayoutView ? nullptr : Unasked();

    if (type == ViewType::CampView) return loader.BackTo(type, options);
    if (type == ViewType::AdventureView) {
        if (current == ViewType::CampView) return loader.Push(type, param);
        // The adventure is looked for first, then the tower layout, and whichever is found is
        // returned to. The current view is left out because it is in the stack itself, and going
        // back to it would lead nowhere.
        for (const ViewType there : {ViewType::AdventureView, ViewType::ManorTowerLayoutView})
            if (there != current && loader.HasViewInStack(there)) return loader.BackTo(there, options);
    } else if (isBase(current)) {
        return loader.Push(type, param);
    }
    // The adventure is kept beneath if it is there. From camp, adventure, plaza a call for the
    // guild square gives camp, adventure, guild square; with no adventure in the stack it gives
    // camp, guild square.
    const bool overRoad = type != ViewType::AdventureView && loader.HasViewInStack(ViewType::AdventureView);
    // Both steps go in as one queue, so that the way back and the push are handled together.
    loader.ProcessQueue({Edit::BackTo(overRoad ? ViewType::AdventureView : ViewType::CampView), Edit::Push(type, param)}, options);
}

}  // namespace game
