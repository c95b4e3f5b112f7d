#pragma once

#include "screens/inn/UIAlchemyInfo.h"
#include "ui/UISwitcher.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

class InnViewContextAlchemy;

/// At work at one kettle: what it shall brew, who stirs, what it takes. While it boils one can wait, or hurry it.
class InnViewContextModeCraft : public Component {
    COMPONENT(InnViewContextModeCraft, Component)
public:
    void Init(InnViewContextAlchemy& tab, int32_t slotIdx);
    void Exit();
    void RememberForTheWayBack();

    void SelectRecipe();
    void OnSelectedActorSlot(UIAlchemyActorSlotListElem& elem);
    void AutoSlotAssign();
    void AllSlotEmpty();
    void OnSelectedCostMaterial(UIGameResourceListElem& elem);
    void StartAlchemy();
    void ImmediateComplete();

private:
    Ptr<AlchemySchema> Kettle() const;
    const game::AlchemyData* AlchemyData() const { return AlchemyDeals::RecipeOf(Kettle().get()); }
    KettleState State() const;
    void RenewForCraftMode();
    void RenewSlotList();
    void RenewCostList();
    void RefreshStart();
    void RefreshAmountInfo();
    void SetTimeEventSystem();
    void ChangeActors(const List<AlchemyDeals::Seat>& seats, size_t next);
    List<AlchemyDeals::Seat> EmptySeats() const;
    bool IsTaken(const AlchemyDeals::Seat& seat) const;  // by that very hero, or nobody
    bool Changes(const List<AlchemyDeals::Seat>& seats) const;
    bool IsBetter(const List<AlchemyDeals::Seat>& seats) const;  // more would come out than now

    Ref<UIAlchemyActorSlotList> listActorSlots;
    Ref<UIAlchemyRecipeInfo> infoAlchemyRecipe;
    Ref<UIProgressBar> barProgress;
    Ref<UILabel> labelTotalAmount, labelAmountBonus, labelAmountBonusDesc, labelCostPoint, labelProgressInfo;
    Ref<UIGameResourceList> listCosts;
    Ptr<UISwitcherByBool> switcherSlotIsNull, switcherHasAmountBonus, switcherIsBeforeCraft, switcherCanStart, switcherCanDoBetter,
        switcherHasAnybody;

    Ref<InnViewContextAlchemy> _tab;
    int32_t _slotIdx = 0;
    int32_t _selectedMaterial = -1;  // whose places the player looks at
};

}  // namespace game
