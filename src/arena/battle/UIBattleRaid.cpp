/*
 * Fills the panel of a boss battle: allies, boss, buffs, countdown and remaining time. Init and
 * arriving actors only raise `shouldRefresh`; the next OnUpdate then collects heroes, boss and
 * buffs anew. The countdown, the boss's bar and the clock are looked at on every update, but
 * `shown` holds what was last written, so unchanged values cost no new text.
 */
#include "arena/battle/UIBattleRaid.h"

#include <cmath>

#include "account/hero/ActorDescTool.h"
#include "account/team/Session.h"
#include "arena/battle/ActorNotices.h"
#include "arena/battle/ArenaLink.h"
#include "arena/battle/ArenaSystem.h"
#include "arena/battle/UIArenaBuffList.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/screen/UIBattleHeroList.h"
#include "core/TimeUtil.h"
#include "data/ArenaGameRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIBattleRaid, objBossInfo, labelBossName, labelBossHp, labelBossHpPercent, labelRemainTime, stateWaitForStart, texBoss, barBossHp,
        bossHpForegroundColor, fakeBossHpForegroundColor, cantBeTargetStateHpForegroundColor, heroList, buffList,
        switcherByBossCantBeTarget)

static NS_Arena* Line() { return NetworkServiceManager::Find<NS_Arena>(); }

// May run more than once: the refresh is asked for each time, the handlers are registered once.
// The arena is tested before `listens` is raised, so an Init without a service leaves a later one
// free to register.
void UIBattleRaid::Init(const BattleSubUi&) {
    shouldRefresh = true;
    NS_Arena* arena = Line();
    if (!arena || std::exchange(listens, true)) return;
    // Only the flag is raised, so several arrivals between two updates cost one refresh.
    arena->GetResponse<ArenaNet::OnActorAppear>().Register(this, [this](const auto&) { shouldRefresh = true; });
    arena->GetResponse<ArenaNet::OnActorAddBuff>().Register(this, [this](const auto&) { RefreshBuffs(); });
}

void UIBattleRaid::OnUpdate() {
    if (std::exchange(shouldRefresh, false)) {
        RefreshHeroes();
        RefreshBoss();
        RefreshBuffs();
    }
    ShowCountdown();
    ShowBoss();
    ShowTime();
}

// ---- who is there ----

void UIBattleRaid::RefreshHeroes() {
    if (!heroList || !ActorManager::HasInstance()) return;
    const NS_Arena* arena = Line();
    // Without an arena service the heroes of team flag 0 are asked for.
    heroList->Set(ArenaLink::HeroesOf(arena ? arena->MyTeamFlag() : 0));
    if (BattleView* view = BattleView::Instance()) view->ShowsHeroesIn(*heroList);
}

// The marks are searched in order and a later find replaces an earlier one, so "$boss" beats
// "$fakeboss" wherever they stand among the actors. With neither there, the boss block is hidden.
void UIBattleRaid::RefreshBoss() {
    boss = nullptr;
    if (ActorManager::HasInstance())
        for (const char* mark : {"$fakeboss", "$boss"})  // the true one counts
            for (const auto& actor : ActorManager::Instance().Actors())
                if (actor && actor->ActorName == mark) boss = actor;
    Show(objBossInfo, bool(boss));
    if (!boss) return;
    const int32_t race = boss->Parameter().RaceType();
    const bool isGreat = Stage::CurrentMode().Type == GameModeType::WorldBoss;
    Write(labelBossName, (isGreat ? ActorDescTool::GetActorSubName(race) + " " : String(Empty)) + ActorDescTool::GetActorName(race));
    if (texBoss) texBoss->SetPicture(PortraitTable::Instance().GetTexture(race));
    // No real value equals -1, so ShowBoss writes bar and colour again even if the new boss has
    // the same hit points as the last.
    shown.hp = shown.safe = -1;
}

void UIBattleRaid::RefreshBuffs() {
    if (!buffList || !ActorManager::HasInstance()) return;
    // The first actor of the player's team that has an ArenaSystem supplies the buffs; with none,
    // the list is given null.
    const ArenaSystem* system = nullptr;
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && !system && actor->Parameter().TeamId() == Team()._id) system = ArenaSystem::Of(*actor);
    buffList->Show(system ? &system->Buffs() : nullptr);
}

// ---- how it goes ----

/// To the beginning, and from the boss's fall to the end.
void UIBattleRaid::ShowCountdown() {
    const NS_Arena* arena = Line();
    const Arena_GameInfo* game = arena ? arena->GameInfo() : nullptr;
    const int64_t now = TimeUtil::GetCurrentClientTick();
    // Server times are turned into client ticks first, since `now` comes from the client's clock.
    const int64_t toStart = game ? arena->ToClientTick(game->startTime) - now : 0;
    const int64_t toEnd = game && game->bossKillTime > 0 ? arena->ToClientTick(game->endTime) - now : 0;
    // Whole seconds, cut off: 4500 ms give 4, and the last 999 ms still show 0. The start goes
    // before the end, and -1 means there is nothing to wait for and hides the label.
    const int32_t waits = toStart > 0 ? int32_t(toStart / 1000) : toEnd > 0 ? int32_t(toEnd / 1000) : -1;
    if (!stateWaitForStart || std::exchange(shown.waits, waits) == waits) return;
    stateWaitForStart->Object().SetActive(waits >= 0);
    if (waits >= 0) stateWaitForStart->SetText(Localizer::LTFormat(toStart > 0 ? "code.uibattleraid.2" : "code.uibattleraid.3", waits));
}

void UIBattleRaid::ShowBoss() {
    if (!boss) return;
    const auto hp = int32_t(boss->CurHp()), maxHp = int32_t(boss->MaxHp());
    if (shown.hp != hp || shown.maxHp != maxHp) {
        shown.hp = hp;
        shown.maxHp = maxHp;
        if (barBossHp) barBossHp->Set(boss->CurHpRatio());
        Write(labelBossHp, Format("{0:N0} / {1:N0}", hp, maxHp));
        const float percent = boss->CurHpRatio() * 100;
        const bool isGreat = Stage::CurrentMode().Type == GameModeType::WorldBoss;  // of them it is rounded
        // At 45.7 percent a world boss shows 46%, any other boss 45%.
        Write(labelBossHpPercent, Format("{0}%", int32_t(isGreat ? std::nearbyint(percent) : std::floor(percent))));
    }
    // Kept apart from the hit points, because this state can change while they stay the same.
    if (const int safe = boss->CantBeTarget; std::exchange(shown.safe, safe) != safe) {
        Switch(switcherByBossCantBeTarget, boss->CantBeTarget);
        const Color& usual = boss->ActorName == "$boss" ? bossHpForegroundColor : fakeBossHpForegroundColor;
        if (UISprite* filling = barBossHp ? barBossHp->Front() : nullptr)
            filling->SetColor(boss->CantBeTarget ? cantBeTargetStateHpForegroundColor : usual);
    }
}

void UIBattleRaid::ShowTime() {
    constexpr int32_t Step = 10;  // hundredths: each tenth of a second is enough
    const NS_Arena* arena = Line();
    // After the boss's fall the clock keeps its last written value. If none above zero has been
    // written yet, it goes on below.
    if (arena && arena->GameInfo() && arena->GameInfo()->bossKillTime > 0 && shown.left > 0) return;  // what was to spare counts
    const int32_t left = int32_t(Stage::CurrentMode().RemainTime() * 100);
    // `shown.left` holds tenths, `left` hundredths. With 83.5 seconds remaining, `left` is 8350
    // and reads 01:23:50; the text is next written when 835 becomes 834.
    if (!labelRemainTime || std::exchange(shown.left, left / Step) == left / Step) return;
    // Paler hundredths: elsewhere three numbers are hours, minutes and seconds.
    labelRemainTime->SetText(Format("{0:00}:{1:00}[8088b8]:{2:00}[-]", left / 6000, left / 100 % 60, left % 100));
}

}  // namespace game
