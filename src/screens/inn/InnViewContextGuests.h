#pragma once

#include "screens/inn/InnView.h"
#include "screens/inn/UIInnRelationInfo.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UISprite;
}

namespace game {

struct InnRelationSchema;
class UIActorSkillList;
class UIModelViewer;

/// The inn's tab with the player's own guests, and their free chairs.
class InnViewContextInteraction : public InnViewContext {
    COMPONENT(InnViewContextInteraction, InnViewContext)
public:
    bool HasGuests() const override;
    void OnSelectedActor(UIInnRelationListElem& elem);

protected:
    void OnEnter() override;

private:
    static void RemoveOldRelations();
    void RenewActorList();

    Ref<UIInnRelationList> listActorRelation;
    Ptr<UISwitcherByBool> switcherHasRelationActor;
};

/// The inn's tab with all who might become guests: those who would come along now are in front.
class InnViewContextRelation : public InnViewContext {
    COMPONENT(InnViewContextRelation, InnViewContext)
public:
    bool HasGuests() const override;
    void OnSelectedActor(UIInnRelationListElem& elem);

protected:
    void OnEnter() override;
    void OnExit() override;

private:
    void RenewActorList();
    engine::Routine LoadModels();
    void Closed(UIPopupResult result, int32_t race);

    Ref<UIInnRelationList> listActorRelation;
    Ptr<UISwitcherByBool> switcherCanRelationActor;
    engine::RoutineHandle loading;
};

/// Somebody whom the company doesn't know yet: what he says, what he waits for, and what it takes.
class UIInnRelationPopup : public UIPopupBase {
    COMPONENT(UIInnRelationPopup, UIPopupBase)
public:
    using Sources = List<Ptr<UIInnRelationInfoSource>>;
    /// `sources`: whom one can leaf through. Yes: they know each other now. No: the player has gone to read his story.
    static UIInnRelationPopup* Show(int32_t race, const Sources& sources, UIPopupCallback callback);
    int32_t SelectedRace() const { return _race; }

    void OnCreateInnRelation();
    void OnMoveToCollection();
    void OnPrevBtn() { Leaf(-1); }
    void OnNextBtn() { Leaf(1); }
    void OpenCashShopProductPopup();

private:
    void Init(int32_t race);
    void ShowCost();
    void Leaf(int step);

    Ref<UINpcSpeech> npcSpeech;
    Ref<UIInnRelationInfo> infoInnRelation;
    Ref<UIInnRelationConditionList> listInnRelationCondtion;
    List<Ref<UISprite>> spriteCost;  // on the button as it is while the purse holds that, and otherwise
    Ref<UILabel> labelCost, labelWhyNot;
    Ptr<UISwitcherByBool> switcherCanCreate, switcherCanPay, switcherHasConditions, switcherHasPackage;

    int32_t _race = -1;
    Sources _sources;
};

/// A guest could come along now: as he is, and as he might be one day.
class UIActorScoutPopup : public UIPopupBase {
    COMPONENT(UIActorScoutPopup, UIPopupBase)
public:
    /// Yes: he is one of the company.
    static void Show(const InnRelationSchema& relation, UIPopupCallback callback);

    void ScoutInnActor();
    void OpenCashShopProductPopup();

private:
    Ref<UILabel> labelActorName, labelRole, labelStar1Cost;
    Ref<UISprite> spriteScoutCost;
    Ref<UIModelViewer> star1ModelViewer, awkModelViewer;
    Ref<UIActorSkillList> listSkill;
    Ptr<UISwitcherByBool> switcherHasPackage;

    int32_t _race = -1;
};

}  // namespace game
