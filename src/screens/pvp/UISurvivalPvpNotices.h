#pragma once

#include "battle/rules/survival/SurvivalPvpContext.h"
#include "ui/UIAlert.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

/// Who has brought down whom, and what there was to win: two faces and a sentence that go by themselves.
class UISurvivalPvpNotification : public UIAlertBase {
    COMPONENT(UISurvivalPvpNotification, UIAlertBase)
public:
    /// `extraBuff`: the strength that was found in him; -1: none. False: there is nothing to tell.
    bool ShowKill(const IActor& target, const IActor* killer, int32_t extraBuff);

private:
    Ref<UILabel> labelKillerName, labelTargetName, labelKillDescMain, labelKillDescSub;
    Ref<UITexture> texKillerPort, texTargetPort;
};

/// What is about to come up in the ring. Before the last curtain it counts.
class UISurvivalPvpSpawnAlarm : public UIAlertBase {
    COMPONENT(UISurvivalPvpSpawnAlarm, UIAlertBase)
public:
    void ShowAlarm(const SurvivalPvpContext::SpawnCtx& alarm);
    void HideWorldBossCountdown();
    /// Every frame.
    void Count(const SurvivalPvpContext& run);

private:
    Ref<UILabel> labelSpawnDesc, labelWorldBossCntdown;
    Ptr<UISwitcherByBool> switcherIsEnemyAlarm;
    Ref<GameObject> worldbossCntdownObj;
    float _falls = -1;  // when the last curtain does, in the time of the door's fight
    int _second = -1;
};

/// The strengths that a run has found, as packed options.
class UISurvivalPvpBuffListElem : public UIInfo<int32_t> {
    COMPONENT(UISurvivalPvpBuffListElem, UIInfo<int32_t>)
protected:
    void OnRefresh() override;

private:
    Ref<UISprite> sprIcon;
    Ref<UILabel> labelAmt;
};
class UISurvivalPvpBuffList : public UIList<UISurvivalPvpBuffListElem, int32_t> {
    COMPONENT(UISurvivalPvpBuffList, UIList<UISurvivalPvpBuffListElem, int32_t>)
};

}  // namespace game
