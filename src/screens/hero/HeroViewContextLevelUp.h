#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "screens/hero/HeroView.h"
#include "screens/parts/flow/PauseAfterDeeds.h"
#include "screens/parts/item/UIItemList.h"

namespace game {

class UIActorAbilityCompareInfo;
class UIProgressBarFiller;

/// Polish is poured over the hero until the number jumps.
///
/// Every jar is applied to the account at once and told to the server later: when the hero changes, when the tab closes, or when something
/// counts the jars. Holding one therefore causes no traffic. What the server refuses is taken back.
class HeroViewContextLevelUp : public HeroViewContext {
    COMPONENT(HeroViewContextLevelUp, HeroViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnAccountChanged() override;
    String GetCameraZoomOutConfigName() const override { return "HeroView"; }
    bool ShowAppearAnim() const override { return false; }
    bool UseActorSelectVoice() const override { return true; }

    /// The story has just given jars.
    void RefreshByTutorialReward();
    /// Asks how many.
    void OnShowUseActorExpPotionPopup();
    /// There is none left.
    void FindPotion();
    void UseItems(const Ptr<ItemSchema>& potion, int32_t useCount);

protected:
    void ResetPrivateVariables() override;
    void OnEnter() override;
    void OnExit() override;
    void OnCleanup() override { RequestLevelUpActor(); }
    void OnUpdate() override;

private:
    void RenewExpPotionList();
    void UseOne(UIItemListElem& element);
    void UseItemEnd();
    void RequestLevelUpActor();
    bool IsAwaitedByAchievement() const;
    void Refresh();

    Ref<UIItemList> listItem;
    Ref<UIActorInfo> infoActor;
    Ref<UIActorAbilityCompareInfo> infoNextLevel;  // what it would bring
    Ref<UIProgressBarFiller> barExp;
    Ptr<UISwitcherByBool> switcherCanLevelUp, switcherHasExpPotion;

    Ptr<ActorSchema> hero;
    /// What the server hasn't heard of yet, and the hero before it.
    struct Uses {
        Ptr<ActorSchema> before;
        GameResources potions = Empty;
    };
    Uses unsent;
    PauseAfterDeeds pause;
    static void TakeBack(const Ptr<ActorSchema>& hero, const Uses& uses);

    Ptr<ActorSchema> prevActor;  // before the jar that is being held; null between two of them
    int32_t incExp = 0;          // what that has given so far
    float levelUpDelay = 0;      // seconds until the next burst of light
};

}  // namespace game
