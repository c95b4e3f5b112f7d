/*
 * Shows the entries of one menu group beside the quick menu, again with one instance per world.
 * UIQuickMenu passes the group and its entry types to Show. ShowInternal clears what stood there,
 * picks the matching configs from the prefab in the order given, and fades them in one after
 * another. HideInternal fades out that same selection, so _visibleMenuConfigs must stay unchanged
 * between the two.
 */
#include "screens/menu/UIQuickSubMenu.h"

#include "core/TimeUtil.h"
#include "core/VantorHelper.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UISystem.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/notifier/UINotifier.h"
#include "screens/progress/UIUnlockInfo.h"
#include "ui/UILoader.h"
#include "ui/UISpawnPool.h"
#include "ui/ViewLoader.h"

namespace game {

// MethodOf builds method names from these names, so renaming one also changes the method that is
// asked for.
RECORD_ENUM(QuickSubType, Growth, NotUsed, Equip, Bag, Collection, Achievement, Attendance, Friend, Guild, NormalMission, AdventMission,
            FlagPvpNormal, _NotUsed_FlagPvpGrand, Plaza, RaidOffice, Raid, Shop, Package, SpecialShop, _NotUsed1, PetCollection,
            ElStoneCollection, EquipCollection, ManorDefense, Tournament, WorldBoss, RuneCollection, EventMission, SurvivalPvp, GuildMgr,
            GuildSquareMgr, GuildRanking, Deprecated_GuildMemberRanking, GuildRankReward, GuildMemberWeeklyAchievement, GuildAchievement,
            GuildWar, GuildWarMgr, GuildWarFortress, EquipForge, RuneForge, ElStoneForge, PetForge, ActorScout, SpecialQuest,
            AlchemyAndCook, Expedition, _NotUsed3, _NotUsed4, StoryQuest, Adventure, Camp, UnifiedEvent, AdmobShop, Gotcha)
RECORD_IN(UIQuickSubMenu, MenuConfig, type, group, fadeIn)
MEMBERS(UIQuickSubMenu, grid, fadeInInterval, fadeInTime, fadeOutTime, menuConfigs, unlockConfigs, switcherCurView, stateCrystalShopEvent,
        statePacakageShopEvent, stateShopEvent, stateCommercialLaw)

namespace {

PerWorld<Ref<UIQuickSubMenu>> _instance;
constexpr const char* PrefabPath = "Ui/Prefab/QuickSubMenu";

TweenOptions Real(float seconds, float delay = 0) { return {.seconds = seconds, .delay = delay, .clock = TweenClock::Unscaled}; }

}  // namespace

// Names the click method behind an entry, by which UIQuickMenu::WhyClosed asks whether it is open.
// The usual case puts "Click" before the enum's name, so Growth gives "ClickGrowth"; the cases
// above the default are those whose method is called otherwise.
std::string MethodOf(QuickSubType type) {
    switch (type) {
        case QuickSubType::_NotUsed_FlagPvpGrand:
            return "ClickFlagPvpGrand";
        case QuickSubType::Plaza:
            return "ClickRaidLobby";
        case QuickSubType::UnifiedEvent:
            return "ClickUnifiedEventReward";
        case QuickSubType::AdmobShop:
            return "ClickAdmobShopPopup";
        default:
            return std::string("Click") + EnumNames(&type)->NameOf(int32_t(type));
    }
}

UIQuickSubMenu* UIQuickSubMenu::Instance() { return _instance && !_instance->IsDying() ? _instance.Get() : nullptr; }
void UIQuickSubMenu::OnDestroy() {
    // An older object destroyed late must not clear the entry of its successor.
    if (_instance == this) _instance = nullptr;
}
void UIQuickSubMenu::Preload() { UISpawnPool::Despawn(UISpawnPool::Spawn(UILoader::LoadPrefab(PrefabPath))); }

void UIQuickSubMenu::Show(bool force, UIQuickMenu::DepthMenuType group, const List<QuickSubType>& types) {
    if (!Instance()) {
        UICamera* camera = Application::Instance()->GetWorld().Service<UISystem>().CameraOf(LayerUi);
        GameObject* object = camera ? UISpawnPool::Spawn(UILoader::LoadPrefab(PrefabPath), &camera->Object()) : nullptr;
        _instance = object ? object->Get<UIQuickSubMenu>() : nullptr;
        if (!_instance) return;
    }
    _instance->ShowInternal(force, group, types);
}
void UIQuickSubMenu::Hide(bool force) {
    if (Instance()) _instance->HideInternal(force);
}
// Holds until the next Show, which switches the button off again, so it has to be called after
// each one.
void UIQuickSubMenu::ShowCommercialLawButton() {
    if (Instance() && _instance->stateCommercialLaw) _instance->stateCommercialLaw->SetActive(true);
}

void UIQuickSubMenu::ResetMenuConfigs() {
    // Drops the switch-off that a fading HideInternal may have left pending, which would otherwise
    // close the group just opened.
    GetWorld().GetTweens().CancelAllOf(&Object());
    for (const auto& config : menuConfigs) {
        if (!config || !config->fadeIn) continue;
        config->fadeIn->SetAlpha(0);
        config->fadeIn->Object().SetActive(false);
    }
    // The hook may be unset; then default marks are used.
    const Ways::ShopMarks marks = Ways::shopMarks ? Ways::shopMarks() : Ways::ShopMarks();
    const auto show = [](const Ref<GameObject>& mark, bool shown) {
        if (mark) mark->SetActive(shown);
    };
    // A mileage bonus marks both shops, a first-buy bonus the crystal shop alone.
    show(stateCrystalShopEvent, marks.firstBuyBonus || marks.mileageBonus);
    show(statePacakageShopEvent, marks.mileageBonus);
    show(stateShopEvent, false);
    show(stateCommercialLaw, false);
}

// Has no check for being visible already, because changing from one group to another comes
// straight here without a hide between.
void UIQuickSubMenu::ShowInternal(bool force, UIQuickMenu::DepthMenuType group, const List<QuickSubType>& types) {
    _visible = true;
    Object().SetActive(true);
    for (const auto& config : unlockConfigs)
        if (config && config->unlockInfo) config->unlockInfo->SetSource(std::make_shared<UIUnlockInfoSource>(config->unlockId));
    ResetMenuConfigs();
    _visibleMenuConfigs.clear();
    // The outer loop runs over the types, so the caller's order wins over the prefab's. The first
    // usable config of a type is taken, and a type without one is dropped.
    for (const QuickSubType type : types)
        for (const auto& config : menuConfigs)
            if (config && config->type == type && config->fadeIn) {
                _visibleMenuConfigs.push_back(config);
                break;
            }
    // Configs with a group but the zero type belong to the group as a whole and follow its
    // entries. With four entries found, the first of these stands at index 4.
    for (const auto& config : menuConfigs)
        if (config && config->fadeIn && config->group == group && config->type == QuickSubType{}) _visibleMenuConfigs.push_back(config);
    if (switcherCurView) switcherCurView->Switch(NameOf(ViewLoader::Instance().CurrentViewType()));

    Tweens& tweens = GetWorld().GetTweens();
    List<NotifierType> shown;
    for (size_t i = 0; i < _visibleMenuConfigs.size(); ++i) {
        const Ref<UIWidget> entry = _visibleMenuConfigs[i]->fadeIn;
        entry->Object().SetActive(true);
        // The grid lays out by sibling order, so the index is set before Reposition below.
        entry->Object().SetSiblingIndex(int(i));
        tweens.CancelAllOf(entry.Get());
        std::vector<UINotifier*> badges;
        entry->Object().GetAllInChildren(badges, true);
        // Collects each badge type once, however many entries carry it, so that one Invalidate at
        // the end covers them all.
        for (const UINotifier* badge : badges)
            for (const NotifierType type : badge->types)
                if (!shown.Contains(type)) shown.push_back(type);
        entry->SetAlpha(force ? 1 : 0);
        if (!force)
            tweens.Run(entry.Get(), 0, 1, Real(fadeInTime, float(i) * fadeInInterval), [entry](float alpha) { entry->SetAlpha(alpha); });
    }
    // Waits until all entries are active and in order, as both decide where they go.
    grid->Reposition();
    NotifierManager::Instance().Invalidate(shown);
}

void UIQuickSubMenu::HideInternal(bool force) {
    if (!_visible) return;
    _visible = false;
    Tweens& tweens = GetWorld().GetTweens();
    for (const auto& config : _visibleMenuConfigs) {
        // Needs no null check, since ShowInternal takes in no config without a fadeIn.
        const Ref<UIWidget> entry = config->fadeIn;
        tweens.CancelAllOf(entry.Get());
        if (force) entry->SetAlpha(0);
        else tweens.Run(entry.Get(), entry->Alpha(), 0, Real(fadeOutTime), [entry](float alpha) { entry->SetAlpha(alpha); });
    }
    // The object must stay active while the entries fade, so it is switched off after the same
    // time, on the unscaled clock that the fades use too.
    if (force) Object().SetActive(false);
    else
        tweens.After(&Object(), fadeOutTime, [self = Ref<UIQuickSubMenu>(this)] { self->Object().SetActive(false); }, TweenClock::Unscaled);
}

}  // namespace game
