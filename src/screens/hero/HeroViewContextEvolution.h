/*
 * A tab of the hero view that prices the next star, starts the evolution and celebrates it. It
 * redraws through RefreshByChange, whatever the occasion, and leads on to the tabs for refining
 * and awakening.
 */
#pragma once

#include "screens/hero/HeroView.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

/// Another star, once the hero is fully refined.
class HeroViewContextEvolution : public HeroViewContext {
    COMPONENT(HeroViewContextEvolution, HeroViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnAccountChanged() override { RefreshByChange(); }
    bool UseActorSelectVoice() const override { return true; }
    void RefreshByTutorialReward() { RefreshByChange(); }
    void OnEvolve();
    void RefineFirst();
    void AwakenNext();

protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    // Can be called at any time: without a hero or his race data it leaves the page alone.
    void RefreshByChange();
    void ShowGain(const ActorSchema& hero) const;
    /// He was otherwise before.
    Routine Celebrate(Ptr<ActorSchema> hero, int32_t oldGrade, int32_t oldEncLevel, int32_t oldCostume);
    // Takes both grades, as the hero himself knows just the new one by then.
    Routine LightStars(int32_t oldGrade, int32_t newGrade);

    // In order from the first star; the index is the grade less one.
    List<Ref<GameObject>> stars;  // of the row on the sheet
    Ref<UIActorInfo> infoActor;
    Ref<UIGameResourceList> listItemForEvolution;
    Ref<UILabel> labelCost, labelGain;
    Ptr<UISwitcherByBool> switcherIsMaxGrade, switcherIsMaxAwakening, switcherIsMaxEnchant, switcherCanEvolution, switcherCanAwaken;
};

}  // namespace game
