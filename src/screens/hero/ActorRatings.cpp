/*
 * Shows what players think of a hero and lets the player give marks of their own.
 * UIActorRatingInfoPopup reads averages and waiting time from a shared ActorRatingContext, and
 * opens UISetActorRatingPopup when Check allows it. That popup edits copies of the marks, sends
 * them, and writes them into the context only once the server has answered; its Ok then makes the
 * first popup refresh and ask for new totals. UIActorRatingRow draws a mark as hearts and reports
 * wished changes through Changed, without altering the mark itself.
 */
#include "screens/hero/ActorRatings.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RankRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UISystem.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/HeroRequests.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/LessAndMore.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIActorRatingRow, label, hearts)
METHODS(UIActorRatingRow, Add, Subtract, TapHeart)
MEMBERS(UIActorRatingInfoPopup, labelHeroName, labelCondition, infoActor, total, rows, switcherCanRate)
METHODS(UIActorRatingInfoPopup, OnShowActorRatingPopup, OnCloseActorRatingInfoPopup)
MEMBERS(UISetActorRatingPopup, labelTitle, rows)
METHODS(UISetActorRatingPopup, OnSendActorRating)

namespace {

// With fewer than two votes the total already is the average, which also keeps a count of 0 out of
// the division. A total of 17 from 2 votes gives 8.5.
float Average(const ActorTotalRatingSchema& total) {
    return total.count < 2 ? float(total.totalRating) : float(total.totalRating) / float(total.count);
}

}  // namespace

float ActorRatingContext::GetCategoryTotalRating(int32_t race, int32_t category) const {
    if (const Totals* known = totals.Find(race))
        for (const auto& total : *known)
            if (total->type == category) return Average(*total);
    return 0;
}

// The mean of the averages, so each kind weighs the same however many votes it has: 8, 6 and 7
// give 7.
float ActorRatingContext::GetFinalTotalRating(int32_t race) const {
    const Totals* known = totals.Find(race);
    if (!known || known->empty()) return 0;
    float sum = 0;
    for (const auto& total : *known) sum += Average(*total);
    return sum / float(known->size());
}

int64_t ActorRatingContext::TimeLeft(int32_t race) const {
    const ActorRatingData* rules = ActorRows().actorRatingData.get();
    const int64_t* since = ownSince.Find(race);
    if (!rules || !rules->setResetPlan || !since) return 0;
    const int64_t now = Now();
    // A rating from before the current period no longer blocks; one from within it blocks until
    // the next period starts.
    if (*since < PlanSchemaUtil::GetPeriodStart(rules->setResetPlan, now)) return 0;
    return std::max<int64_t>(0, PlanSchemaUtil::GetNextTimeRangeOfPlan(rules->setResetPlan.get(), now).start - now);
}

void UIActorRatingRow::Show(float mark, const char* format) {
    label->SetText(mark > 0 ? Format(format, mark) : String("–"));  // the lowest mark is 1: nobody has given any
    const float shown = std::round(mark * 10) / 10;                 // as the number says
    for (size_t i = 0; i < hearts.size(); ++i) {
        const float over = shown - 2 * float(i);
        // A heart covers two marks and is full above one, half above zero. A mark of 7 gives three
        // full hearts, a half fourth (7 - 6 = 1) and an empty fifth.
        hearts[i]->SetFillAmount(over > 1 ? 1.0f : over > 0 ? 0.5f : 0.0f);
    }
    full = int32_t(shown);
    ShowEnds(Object(), mark > 1, mark < 2 * float(hearts.size()));  // where it can be changed
}

void UIActorRatingRow::TapHeart() {
    const engine::UITouch* touch = GetWorld().Service<engine::UISystem>().CurrentTouch();
    if (!touch || !touch->camera) return;
    const float at = touch->camera->ToWorld(touch->position).x;
    const auto apart = [at](const Ref<UISprite>& heart) { return std::abs(heart->Object().Position().x - at); };
    // The heart nearest in x gives an even mark, and tapping the one that ends at the current mark
    // takes one off. At 6, the third heart gives 5 and reports -1, the fifth gives 10 and reports
    // +4.
    const int32_t wanted = 2 * int32_t(std::ranges::min_element(hearts, {}, apart) - hearts.begin() + 1);
    Changed((full == wanted ? wanted - 1 : wanted) - full);
}

// ---- the playbill ----

// ---- what others say ----

void UIActorRatingInfoPopup::Show(bool unownedActor, const Ptr<ActorSchema>& actorSchema, const Ptr<ActorRatingContext>& ratings,
                                  UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIActorRatingInfoPopup>("Ui/Popup/ActorRatingPopup/ActorRatingInfoPopup", std::move(callback));
    if (!popup) return;
    popup->hero = actorSchema;
    popup->ratings = ratings;
    popup->isUnowned = unownedActor;
    popup->labelHeroName->SetText(ActorDescTool::GetActorName(actorSchema->race));
    popup->infoActor->SetSource(actorSchema);
    popup->Refresh();
}

UIActorRatingInfoPopup::ConditionCheckType UIActorRatingInfoPopup::Check() const {
    using enum ConditionCheckType;
    const ActorRatingData* rules = ActorRows().actorRatingData.get();
    if (!rules) return SatisfyCondition;
    // Whoever has rated this hero before only has to wait for the period; owning and grade are no
    // longer asked.
    if (ratings->own.Find(hero->race)) return ratings->TimeLeft(hero->race) > 0 ? WaitTime : SatisfyCondition;
    return isUnowned || hero->grade < rules->reqActorGrade ? LackCondition : SatisfyCondition;
}

void UIActorRatingInfoPopup::Refresh() {
    using enum ConditionCheckType;
    total->Show(ratings->GetFinalTotalRating(hero->race));
    // The row's index is the kind of mark, so the rows must stand in the order of the types.
    for (size_t i = 0; i < rows.size(); ++i) rows[i]->Show(ratings->GetCategoryTotalRating(hero->race, int32_t(i)));
    const ConditionCheckType condition = Check();
    switcherCanRate->Switch(condition == SatisfyCondition);
    // An earlier countdown must end first, or it would go on writing over the text chosen below.
    waiting.Stop();
    if (condition == LackCondition)
        labelCondition->SetText(Localizer::LTFormat("code.uiactorratinginfopopup.1", ActorDescTool::GetActorName(hero->race),
                                                    ActorRows().actorRatingData->reqActorGrade));
    else if (condition == WaitTime) waiting = GetWorld().Start(*this, Wait());
    else labelCondition->SetText(Empty);
}

Routine UIActorRatingInfoPopup::Wait() {
    // Ends when TimeLeft reaches 0, then opens the switch itself, without another Refresh.
    while (const int64_t left = ratings->TimeLeft(hero->race)) {
        labelCondition->SetText(Localizer::LTFormat("code.uiactorratinginfopopup.2", TimeFormatter::GetSpecifiedTimeString(left, 2)));
        co_await Seconds(1);
    }
    switcherCanRate->Switch(true);
    labelCondition->SetText(Empty);
}

void UIActorRatingInfoPopup::OnShowActorRatingPopup() {
    if (Check() != ConditionCheckType::SatisfyCondition) return UIAlert::Show(labelCondition->Text());
    UISetActorRatingPopup::Show(hero->race, ratings, [self = Ref<UIActorRatingInfoPopup>(this)](UIPopupResult result) {
        if (!self || result != UIPopupResult::Ok) return;
        self->isRated = true;
        // The context already holds the new marks, so the countdown can start at once; the second
        // Refresh brings the new totals.
        self->Refresh();
        AskServer<GameRequest::GetActorTotalRatings>({self->hero->race}, [self](const auto& answer) {
            if (!self) return;
            self->ratings->totals[self->hero->race] = answer.ratings;
            self->Refresh();
        });
    });
}

// ---- the player's own ----

void UISetActorRatingPopup::Show(int32_t race, const Ptr<ActorRatingContext>& ratings, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UISetActorRatingPopup>("Ui/Popup/ActorRatingPopup/SetActorRatingPopup", std::move(callback));
    if (!popup) return;
    popup->race = race;
    popup->ratings = ratings;
    popup->labelTitle->SetText(Localizer::LTFormat("code.uisetactorratingpopup.1", ActorDescTool::GetActorName(race)));
    constexpr int32_t Middle = 5;
    const ActorRatingContext::Own* own = ratings->own.Find(race);
    for (size_t i = 0; i < popup->rows.size(); ++i) {
        // A copy, so marks changed but not sent leave the context as it was. Without an earlier
        // mark the row starts at the middle.
        const auto mark = std::make_shared<ActorRatingSchema>(
            own && i < own->size() ? *(*own)[i] : ActorRatingSchema{.type = int32_t(i), .rating = Middle});
        popup->marks.push_back(mark);
        UIActorRatingRow& row = *popup->rows[i];
        row.Show(float(mark->rating), "{0:0}");
        row.Changed = [&row, mark](int32_t by) {
            constexpr int32_t Most = 10;
            mark->rating = std::clamp(mark->rating + by, 1, Most);
            row.Show(float(mark->rating), "{0:0}");
        };
    }
}

void UISetActorRatingPopup::OnSendActorRating() {
    // The context, race and marks are held apart from the popup, so an accepted rating is kept
    // even if the popup is gone by then.
    AskServer<GameRequest::SetActorRatings>({race, marks}, [self = Ref(this), known = ratings, race = race, marks = marks] {
        // own and ownSince belong together: Check looks for the first, TimeLeft counts from the
        // second. Both must be set before Ok, whose callback reads them.
        known->own[race] = marks;
        known->ownSince[race] = GameClient::Instance().LastTimestamp();
        if (self) self->Ok();
    }, [self = Ref(this)] {
        if (self) self->Close();
    });
}

}  // namespace game
