#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Routine.h"
#include "engine/object/Tween.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
class UIWidget;
}  // namespace engine

namespace game {

/// Everybody strikes harder from now on: a line over the battle that goes by itself. A new one replaces it.
class UIFlagPvpBuffNotification : public Component {
    COMPONENT(UIFlagPvpBuffNotification, Component)
public:
    static void ShowTimeBuffs(float time, const List<int32_t>& ops);

private:
    void Init(float time, const List<int32_t>& ops);

    static inline PerWorld<Ref<UIFlagPvpBuffNotification>> instance;
    Ref<UILabel> labelMessage, labelBuff;
    Ref<UIWidget> widget;
    TweenHandle fade;
};

/// Between the rounds of a battle in several: who has won which, and how long it is until the next.
class UIBattleFlagPvpGrandRoundResult : public Component {
    COMPONENT(UIBattleFlagPvpGrandRoundResult, Component)
public:
    /// `done` in any case: without a template at once.
    static void Show(int totalRound, const std::vector<bool>& wins, Func<void()> done);

private:
    Routine Play(int totalRound, std::vector<bool> wins, Func<void()> done);

    static inline PerWorld<Ref<UIBattleFlagPvpGrandRoundResult>> instance;
    List<Ref<GameObject>> marksWon, marksLost;  // one for each round
    Ref<GameObject> rootResult, rootWaitTime;
    Ptr<UISwitcherByBool> switcherByIsVictory;
    Ref<UILabel> labelWaitTime;
    float aniDelay = 1.6f, waitTime = 3;
};

}  // namespace game
