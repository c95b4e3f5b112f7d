#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Routine.h"
#include "engine/object/Tween.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
class UITexture;
class UIWidget;
}  // namespace engine

namespace game {

class IActor;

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

/// Who has defeated whom.
class UIFlagPvpKillNotice : public Component {
    COMPONENT(UIFlagPvpKillNotice, Component)
public:
    void Set(const IActor& killer, const IActor& target);

private:
    Ref<UILabel> labelKillerName, labelTargetName, labelKillCount;
    Ref<UITexture> texKillerPort, texTargetPort;
};
/// Such notices slide in from the side, the newest on top, rest for a while and leave again. They keep their pace whatever the battle's is.
class UIFlagPvpNotification : public Component {
    COMPONENT(UIFlagPvpNotification, Component)
public:
    /// A master answers for whom he has called. Nobody hears of the fall of somebody called.
    static void ShowKill(const IActor& killer, const IActor& target);

protected:
    void OnUpdate() override;

private:
    enum class Step { Entering, Resting, Leaving };
    struct Desc {
        Ref<GameObject> obj;
        float xVel = 0, yVel = 0, desiredY = 0, elapsed = 0;
        Step step = Step::Entering;
    };
    void Add(const IActor& killer, const IActor& target);
    bool Move(Desc& notice, float seconds) const;  // false: it has gone

    static inline PerWorld<Ref<UIFlagPvpNotification>> instance;
    Ref<GameObject> container;
    float spacing = 52, keepDuration = 3, smoothTime = 0.15f, startX = 420, warpThresholdX = 300;
    std::vector<Desc> _descs;  // the oldest first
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
