#pragma once

#include "account/hero/GrowthAdvice.h"
#include "screens/hero/HeroView.h"
#include "ui/UISwitcher.h"

namespace game {

class IllustTransformHelper;
class UIActorRaceTagList;
class UIActorRaceTagListElem;
class UIActorSkillList;

/// Who the hero is: his numbers, his skills, his picture.
class HeroViewContextBasic : public HeroViewContext {
    COMPONENT(HeroViewContextBasic, HeroViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnAccountChanged() override {
        if (infoActor) infoActor->Refresh();
        ShowAdvice();
    }
    bool UseActorSelectVoice() const override { return !useIllustration; }
    /// Whoever is touched in his picture speaks.
    void OnTouchPlace() override;

    /// The full picture in place of the figure.
    void ToggleActorIllustration();
    /// As tall as the screen is wide.
    void ChangeOrientationPortrait();
    void GoToCollectionViewRanking();
    /// What he alone can do, and what he gets for it.
    void OnChallengeClicked();
    /// To where he grows most.
    void FollowAdvice();
    void OnClickedActorRaceTagListElem(UIActorRaceTagListElem& element);

protected:
    void OnStartup() override;
    void OnEnter() override;
    void OnExit() override;
    void OnCleanup() override;

private:
    void ShowAdvice();
    void ShowIllustration(bool shown);
    void OpenChallenges(int32_t race);

    Ref<UIActorInfo> infoActor;
    Ref<UIActorSkillList> listSkill;
    Ref<UIActorRaceTagList> listAttrTag;
    Ref<UITexture> texIllust;
    Ref<UILabel> labelActorCostumeName;
    List<Ref<UILabel>> labelAdvice = Empty;  // on the amber button, and on the plain one
    Ptr<UISwitcherByBool> switcherHelpsNow;
    Ref<GameObject> rootAdvice;
    bool useIllustration = false;
    GrowthAdvice advice;
};

}  // namespace game
