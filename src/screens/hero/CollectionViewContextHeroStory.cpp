/*
 * Shows the name of a hero's theme music and the rating he has been given, and opens the popup
 * about his ratings. The chosen race drives all of it: totals are fetched once per race and kept
 * in a context shared with the popup, and for a hero the company has, its own ratings are fetched
 * before the popup opens. ShowRating draws the row on selection, after an answer and when the
 * popup closes.
 */
#include "screens/hero/CollectionViewContextHeroStory.h"

#include "account/hero/ActorDescTool.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/HeroRequests.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(CollectionViewContextHeroStory, rating, labelRate, labelActorThemeBgmName, switcherCanRate)
METHODS(CollectionViewContextHeroStory, OnShowActorRatingInfoPopup)

void CollectionViewContextHeroStory::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    CollectionViewContext::OnSelectedActor(hero);
    race = hero->race;
    if (labelActorThemeBgmName && MusicTable::Instance().FindNamedRow(SoundCategoryType::HeroTheme_Base, race))
        labelActorThemeBgmName->SetText(Localizer::LT(Format("Bgm_ActorTheme_{0}", race)));
    ShowRating();
    LearnRating();
}

/// He may turn on to the next hero meanwhile: then that one's is asked for next, and not those of all he has passed.
void CollectionViewContextHeroStory::LearnRating() {
    // With heroes 3, 4 and 5 passed while 3 is asked for, the answer to 3 leads to a question for
    // 5 and none for 4. A failed question is not repeated from here.
    if (questions > 0 || ratings->totals.Find(race)) return;
    const GameClient::Glance glance;
    AskForRating([this] { LearnRating(); });
}
void CollectionViewContextHeroStory::AskForRating(Func<void()> then) {
    ++questions;
    // The race is copied, for the member may name another hero by the time the answer comes.
    AskServer<GameRequest::GetActorTotalRatings>(this, {race}, [this, race = race, then](const auto& answer) {
        --questions;
        ratings->totals[race] = answer.ratings;
        ShowRating();
        then();
    }, [this] { --questions; });
}

void CollectionViewContextHeroStory::ShowRating() {
    rating->Show(ratings->GetFinalTotalRating(race));
    const Ptr<ActorSchema> own = Team().FindActorByRaceType(race);
    const ActorRatingData* rules = ActorRows().actorRatingData.get();
    const bool canRate = own && (!rules || own->grade >= rules->reqActorGrade) && ratings->TimeLeft(race) == 0;  // else he only reads
    switcherCanRate->Switch(canRate);
    labelRate->SetText(canRate ? Localizer::LTFormat("code.uisetactorratingpopup.1", ActorDescTool::GetActorName(race))
                               : Localizer::LT("ui.hero.ratings"));
}

void CollectionViewContextHeroStory::OnShowActorRatingInfoPopup() {
    // The answer fills totals and calls this method again, which then gets past this line, unless
    // the player has turned to another hero whose totals are not known yet.
    if (!ratings->totals.Find(race)) return AskForRating([this] { OnShowActorRatingInfoPopup(); });
    const Ptr<ActorSchema> own = Team().FindActorByRaceType(race);
    const auto open = [self = Ref<CollectionViewContextHeroStory>(this), own, known = ratings] {
        if (!self || !self->View()) return;
        UIActorRatingInfoPopup::Show(!own, own ? own : self->View()->SelectedActorSchema(), known, [self](UIPopupResult) {
            if (self) self->ShowRating();  // also after a touch beside it: he may have rated before
        });
    };
    if (!own || ratings->own.Find(race)) return open();
    AskServer<GameRequest::GetActorRatings>({race}, [open, known = ratings, race = race](const auto& answer) {
        // An empty answer is not kept, so the next opening asks again.
        if (!answer.ratings.empty()) {
            known->own[race] = answer.ratings;
            known->ownSince[race] = answer.updateTime;
        }
        open();
    });
}

}  // namespace game
