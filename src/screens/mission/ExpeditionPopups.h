#pragma once

#include "data/MissionRecords.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace game {

class UIRewardGenList;

/// "Night of Ink", "Night of Ink, squad 2", and "Step 3".
String PlaceOfExpedition(const ExpeditionSchema& expedition);
String NameOfExpedition(const ExpeditionSchema& expedition);
String DegreeOfExpedition(const ExpeditionSchema& expedition);
/// Who goes, or went.
List<Ptr<ActorSchema>> HeroesOfExpedition(const ExpeditionSchema& expedition);
void ShowHeroesOf(const ExpeditionSchema& expedition, UIActorList& list);

/// Asks before a squad goes: who, how long, and what it costs. Closes with Yes once they are on their way.
class UIExpeditionStartPopup : public UIPopupBase {
    COMPONENT(UIExpeditionStartPopup, UIPopupBase)
public:
    static void Show(const Ptr<ExpeditionSchema>& expedition, UIPopupCallback callback);
    void StartRepeatExpedition();

private:
    void Init(const Ptr<ExpeditionSchema>& expedition);

    Ref<UILabel> labelDesc, labelRepeatTime, labelRepeatEnergy, labelRemainCnt;
    Ref<UIActorList> listActors;
    Ref<UIRewardGenList> listRewards;          // of a victory
    Ptr<UISwitcherByBool> switcherHasRewards;  // missions tell them
    Ptr<UISwitcherByBool> switcherKnowsLess;   // than they are strong enough for: the day's battles would go there
    Ptr<ExpeditionSchema> _schema;
    int32_t _battles = 0;
};

/// Asks before all go that can.
class UIExpeditionAllStartPopup : public UIPopupBase {
    COMPONENT(UIExpeditionAllStartPopup, UIPopupBase)
public:
    static void Show(const List<Ptr<ExpeditionSchema>>& expeditions, UIPopupCallback callback);
    void ClickStartAll();

private:
    Ref<UILabel> labelDesc, labelEnergyCost;
    List<Ptr<ExpeditionSchema>> _expeditions = Empty;
    int32_t _totalEnergyCost = 0;
};

/// Who is out, or would go, and the way to where they fight.
class UIExpeditionSquadInfoPopup : public UIPopupBase {
    COMPONENT(UIExpeditionSquadInfoPopup, UIPopupBase)
public:
    static void Show(const Ptr<ExpeditionSchema>& expedition, UIPopupCallback callback);
    void MoveView();

private:
    void Init(const Ptr<ExpeditionSchema>& expedition);

    Ref<UILabel> labelDesc, labelSuggestedBattlePower, labelTeamBattlePower, labelMoveView;
    Ref<UIActorList> listActors;
    Ptr<ExpeditionSchema> _expedition;
};

/// How it works.
class UIExpeditionInfoPopup : public UIPopupBase {
    COMPONENT(UIExpeditionInfoPopup, UIPopupBase)
public:
    static void Show(UIPopupCallback callback);
};

}  // namespace game
