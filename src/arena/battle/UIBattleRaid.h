#pragma once

#include "battle/rules/actor/IActor.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
class UIProgressBar;
class UITexture;
}  // namespace engine

namespace game {

class UIArenaBuffList;
class UIBattleHeroList;

/// Of a battle of several against one boss: him and his one bar, who fights beside the player, and how long it still goes.
class UIBattleRaid : public UIBattleSubUi {
    COMPONENT(UIBattleRaid, UIBattleSubUi)
public:
    void Init(const BattleSubUi&) override;
    bool IsCourse() const override { return true; }

protected:
    void OnUpdate() override;

private:
    void RefreshHeroes();
    void RefreshBoss();
    void RefreshBuffs();
    void ShowCountdown();
    void ShowBoss();
    void ShowTime();

    Ref<GameObject> objBossInfo;
    Ref<UILabel> labelBossName, labelBossHp, labelBossHpPercent, labelRemainTime, stateWaitForStart;
    Ref<UITexture> texBoss;
    Ref<UIProgressBar> barBossHp;
    // Of the true boss, of whoever stands in for him, and while nobody can hit him.
    Color bossHpForegroundColor{1, 1, 1, 1}, fakeBossHpForegroundColor{0.8f, 0.65f, 1, 1},
        cantBeTargetStateHpForegroundColor{0.6f, 0.75f, 0.85f, 1};
    Ref<UIBattleHeroList> heroList;
    Ref<UIArenaBuffList> buffList;
    Ptr<UISwitcherByBool> switcherByBossCantBeTarget;

    bool shouldRefresh = true, listens = false;
    Ref<IActor> boss;
    // What stands there: texts are written anew only when it changes.
    struct Shown {
        int32_t hp = -1, maxHp = -1, waits = -1, left = -1;
        int safe = -1;
    } shown;
};

}  // namespace game
