#pragma once

#include "screens/hero/ActorRatings.h"
#include "screens/hero/CollectionView.h"

namespace game {

/// A hero's playbill: his picture, his story, and what the house thinks of him.
class CollectionViewContextHeroStory : public CollectionViewContext {
    COMPONENT(CollectionViewContextHeroStory, CollectionViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnShowActorRatingInfoPopup();

protected:
    void ResetPrivateVariables() override { questions = 0; }

private:
    void ShowRating();
    void LearnRating();
    void AskForRating(Func<void()> then);

    Ref<UIActorRatingRow> rating;
    Ref<UILabel> labelRate, labelActorThemeBgmName;
    Ptr<UISwitcherByBool> switcherCanRate;
    Ptr<ActorRatingContext> ratings = std::make_shared<ActorRatingContext>();
    int32_t race = 0, questions = 0;
};

}  // namespace game
