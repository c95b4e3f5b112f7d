#pragma once

#include "screens/hero/HeroGrowthPopups.h"
#include "screens/parts/hero/UIActorFilterPopup.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

struct BattleViewOutput;
struct SquadSchema;
struct SquadSlotSchema;

/// The battle that wakes a hero further. His squad goes by his number.
struct StartAwakeningBattleUtil {
    /// Nothing happens while his temple is shut.
    static void StartAwakeningBattle(const Ptr<ActorSchema>& actor, const Ptr<BattleViewOutput>& battleViewOutput);
};

/// Before the battle that wakes a hero further: who goes with him.
class UIAwakeningEntryPopup : public UIPopupBase {
    COMPONENT(UIAwakeningEntryPopup, UIPopupBase)
public:
    /// Yes: the battle has begun.
    static void Show(const Ptr<ActorSchema>& hero, UIPopupCallback callback);
    /// Somebody else may go in his place, but for the hero whose battle it is.
    void OnSelectedActor(UIActorListElem& element);
    void StartBattle();

    /// Made of the everyday squad when there is none yet. The company keeps it until it signs out.
    static Ptr<SquadSchema> SquadFor(const ActorSchema& hero);

private:
    void Refresh();
    Ptr<SquadSlotSchema> SlotOf(const String& actorId) const;

    Ref<UILabel> labelTitle, labelDegree, labelSuggestedBattlePower, labelBattlePower;
    Ptr<UISwitcherByBool> switcherIsWeak;
    Ref<UIActorInfo> infoActor;
    Ref<UIActorList> listSquad;
    Ptr<ActorSchema> hero;
};

/// A hero has awoken further.
class UIAwakeningResultPopup : public UIGrowthPopup {
    COMPONENT(UIAwakeningResultPopup, UIGrowthPopup)
public:
    static void Show(const Ptr<ActorSchema>& prevActor, const Ptr<ActorSchema>& curActor, UIPopupCallback callback);
    /// By one level: what he was before is told from what he is.
    static void ShowStep(const Ptr<ActorSchema>& curActor);

private:
    Ref<UILabel> labelTitle, labelPrevAwkLevel, labelCurAwkLevel, labelPrevMaxLevel, labelCurMaxLevel, labelAwkSkill;
    Ptr<UISwitcherByBool> switcherIsFirstAwakening, switcherIsMaxLevelUp, switcherUnlockAwkSkillSlot;
};

/// The temple's doors stand open: a short banner, one at a time.
class UIAwakeningOpenAlert : public Component {
    COMPONENT(UIAwakeningOpenAlert, Component)
public:
    static void Show(int32_t roleType);

private:
    engine::Routine Play();
    Ref<UILabel> labelTitle;
};

/// How much a hero can carry in runes, before and after another level.
class UIActorRuneCostLevelUpPopup : public UIPopupBase {
    COMPONENT(UIActorRuneCostLevelUpPopup, UIPopupBase)
public:
    /// Yes: it has been raised.
    static void Show(int32_t raceType, UIPopupCallback callback);
    void OnLevelUpBtnClicked();
    /// Where it can be got.
    void OnSelectedGameResource(UIGameResourceListElem& element);

private:
    void RefreshCostsList();

    Ref<UIActorInfo> infoActor;
    Ref<UILabel> labelCurRuneCostLevel, labelCurTotalRuneCost, labelNextRuneCostLevel, labelNextTotalRuneCost, labelDesc, labelCost;
    Ref<UIGameResourceList> listCosts;
    Ptr<UISwitcherByBool> switcherCanLevelUp;
    int32_t _raceType = 0;
};

class UIActorRuneCostLevelUpResultPopup : public UIPopupBase {
    COMPONENT(UIActorRuneCostLevelUpResultPopup, UIPopupBase)
public:
    static void Show(int32_t raceType, int32_t runeCostLevel);

private:
    Ref<UILabel> labelRuneCostLv, labelPrevRuneCost, labelCurRuneCost, labelDesc;
};

}  // namespace game
