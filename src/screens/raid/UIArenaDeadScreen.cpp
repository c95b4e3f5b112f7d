/*
 * Runs what a player sees while his hero lies fallen in a live battle: a countdown with the ways
 * to be mended, or just watching. Functions put into LiveBattle's hooks open it, replace it by the
 * observer view or close both once somebody rises. One screen per world is kept in shownScreen,
 * and Show fills it through Init. From then on OnUpdate compares the client clock with the end
 * that Init worked out and closes the screen when the battle is over, the hero stands again or his
 * time to choose has run out.
 */
#include "screens/raid/UIArenaDeadScreen.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/modes/ArenaRule.h"
#include "account/team/Session.h"
#include "arena/battle/ArenaLink.h"
#include "arena/battle/ArenaSystem.h"
#include "arena/net/NetworkService.h"
#include "arena/room/LiveBattle.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/BattleView.h"
#include "core/TimeUtil.h"
#include "data/ArenaGameRecords.h"
#include "data/BalanceManager.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Hook.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/raid/ArenaUtil.h"
#include "ui/OptionalParts.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(UIArenaDeadScreen, labelActorName, labelCountdown, labelReviveCrystal, labelFreeReviveCount, labelCrystalReviveCount, btnRevive,
        switcherByIsLast, uiToHideWhenSlide)
METHODS(UIArenaDeadScreen, RequestRevive, Retire, Slide)

namespace {

PerWorld<Ref<UIArenaDeadScreen>> shownScreen;

constexpr const char* Watching = "UIBattleObserverMode";

// Bots and the player's own entry don't count as company. While the game info isn't there yet,
// company is assumed, so that nobody is taken for alone too early.
bool HasCompany(const NS_Arena& arena) {
    const Arena_GameInfo* game = arena.GameInfo();
    return !game || std::ranges::any_of(game->entries, [](const auto& entry) { return !entry->isBot && entry->id != Team()._id; });
}
/// Whoever only comes along doesn't go on by himself: with the last hero that somebody leads, the battle is lost.
bool IsLast(const IActor& fallen) {
    // Searches for a living hero of the same side whom no bot leads. The fallen one can't be found
    // himself, as OnUpdate asks only while he is dead.
    return !ActorManager::Instance().FindActorByFilter([&fallen](const IActor& other) {
        const ArenaSystem* system = ArenaSystem::Of(other);
        return other.ActorType == ActorType::Hero && other.TeamFlag == fallen.TeamFlag && !other.IsDead() && system && !system->IsBot;
    });
}
/// He only watches from now on. Between two rounds there is nothing to watch, and whoever was alone has lost.
void Watch() {
    // Comes before the checks below, so the dead screen goes even when nothing is opened in its
    // place.
    UIArenaDeadScreen::Hide();
    const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
    if (arena && ((arena->Rule() && arena->Rule()->round > 0) || !HasCompany(*arena))) return;
    if (BattleView* view = BattleView::Instance()) view->ShowSubUI(BattleSubUi{.name = Watching});
}
// Closes both, because either may be open: the dead screen while the time runs, the observer view
// once it has run out.
void FightOn() {
    UIArenaDeadScreen::Hide();
    if (BattleView* view = BattleView::Instance()) view->HideSubUI(Watching);
}

const Fills filled([] {
    LiveBattle::fell = [](IActor& fallen, bool canRevive) {
        if (canRevive) UIArenaDeadScreen::Show(fallen);
        else Watch();
    };
    LiveBattle::rose = [](IActor&) { FightOn(); };
    LiveBattle::retired = Watch;
    LiveBattle::mend = [](IActor& fallen) { ArenaUtil::RequestRevive(fallen, true); };
});

}  // namespace

void UIArenaDeadScreen::Show(IActor& fallen) {
    // The old screen goes first, even if no new one can be opened. That keeps shownScreen to one
    // screen at most.
    Hide();
    BattleView* view = BattleView::Instance();
    // Init dereferences the service without asking, so this check has to come before it.
    GameObject* object = view && ArenaLink::ServiceOf(fallen) ? UILoader::Instantiate(Path) : nullptr;
    auto* screen = object ? object->Get<UIArenaDeadScreen>() : nullptr;
    if (!screen) return;
    object->SetParent(&view->Object(), true);
    shownScreen = screen;
    screen->Init(fallen);
}
void UIArenaDeadScreen::Hide() {
    // This may destroy the very screen whose OnUpdate is running, which is why OnUpdate returns at
    // once after calling it.
    if (shownScreen) shownScreen->Object().Destroy();
    shownScreen = nullptr;
}

void UIArenaDeadScreen::Init(IActor& fallen) {
    _actor = &fallen;
    const NetworkService& service = *ArenaLink::ServiceOf(fallen);
    const ArenaSystem& system = *ArenaSystem::Of(fallen);
    const ArenaBalanceData& rows = ArenaRows();
    const int32_t type = service.GameType(), free = rows.GetFreeReviveCount(type);
    // The time of death is brought to the client's clock, since OnUpdate compares with that. A
    // death at client tick 50000 with a reviveDuration of 10000 gives 60000. Without a rule the
    // end is the death itself, and mayChoose stays false.
    end = service.ToClientTick(system.LastDeadTime) + (service.Rule() ? service.Rule()->reviveDuration : 0);
    mayChoose = service.Rule() && Arena_ReviveType(service.Rule()->reviveType) == Arena_ReviveType::Select;
    Write(labelActorName, ActorDescTool::GetActorName(fallen.Parameter().RaceType()));
    const Ptr<GameResourceData> cost = system.GetReviveCost();
    Write(labelReviveCrystal, Format("{0}", cost ? cost->point : 0));
    Write(labelFreeReviveCount, Format("{0}/{1}", system.GetRemainFreeReviveCount(), free));
    // The greatest count includes the free revivals, so these are taken off: 5 in all with 2 free
    // shows 3 after the slash.
    Write(labelCrystalReviveCount, Format("{0}/{1}", system.GetRemainCrystalReviveCount(), rows.GetMaxReviveCount(type) - free));
    // Where nothing may be chosen that decides alone, whatever free revivals are left. The paid
    // state comes only when no free one can be had.
    Switch(btnRevive, !mayChoose ? 0 : system.CanFreeRevive() ? 1 : 2);
}

void UIArenaDeadScreen::OnUpdate() {
    const bool isOver = !Stage::Instance() || Stage::CurrentMode().IsEnded();
    const int64_t left = end - TimeUtil::GetCurrentClientTick();
    // Asked before the time limit, so a hero who is up again or a battle that has ended closes the
    // screen without opening the observer view.
    if (isOver || !_actor || !_actor->IsDead()) return Hide();
    // Without a choice the screen stays past the end and shows 0 until one of the checks above
    // closes it.
    if (mayChoose && left <= 0) return Watch();
    // Rounds up to whole seconds: 1 ms left gives 1, 1000 gives 1, 1001 gives 2. Only when nothing
    // is left does it come to 0.
    const auto seconds = int32_t((std::max<int64_t>(0, left) + 999) / 1000);  // "0" would say that it is too late
    // Stores the new second and compares it with the old one, so the label and the search in
    // IsLast run once a second, not every frame. The initial -1 equals no countdown value, so the
    // first update gets through.
    if (std::exchange(shown, seconds) == seconds) return;
    Write(labelCountdown, Format("{0}", seconds));
    Switch(switcherByIsLast, IsLast(*_actor));
}

void UIArenaDeadScreen::RequestRevive() {
    if (_actor) ArenaUtil::RequestRevive(*_actor, true);
}
void UIArenaDeadScreen::Retire() {
    if (Stage::Instance()) Stage::CurrentMode().AskBeforeExit();
}

void UIArenaDeadScreen::Slide() {
    isAside = !isAside;
    for (const auto& part : uiToHideWhenSlide) game::Show(part, !isAside);
}

}  // namespace game
