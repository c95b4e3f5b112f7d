#pragma once

#include "screens/parts/hero/UIActorInfo.h"
#include "ui/UIPopupBase.h"

namespace game {

struct ActorRatingSchema;
struct ActorTotalRatingSchema;

/// What players think of heroes: asked once for each, and kept as long as the book is open.
class ActorRatingContext {
public:
    using Totals = List<Ptr<ActorTotalRatingSchema>>;
    using Own = List<Ptr<ActorRatingSchema>>;

    /// A mark of 0 to 10 in one kind (ActorRatingSchema::type), and over all of them.
    float GetCategoryTotalRating(int32_t race, int32_t category) const;
    float GetFinalTotalRating(int32_t race) const;
    /// Until the next period, in which the player may rate that hero anew; 0: he may now, or never did.
    int64_t TimeLeft(int32_t race) const;

    Dict<int32_t, Totals> totals;
    Dict<int32_t, Own> own;           // the player's; absent: he never rated
    Dict<int32_t, int64_t> ownSince;  // when he did last
};

/// Five hearts and a number. Each heart is two marks.
class UIActorRatingRow : public Component {
    COMPONENT(UIActorRatingRow, Component)
public:
    void Show(float mark, const char* format = "{0:0.0}");
    void Add() { Changed(+1); }
    void Subtract() { Changed(-1); }
    void TapHeart();  // as good as so many touches of the two buttons; a full one becomes half full
    Func<void(int32_t)> Changed;

private:
    Ref<UILabel> label;
    List<Ref<UISprite>> hearts;
    int32_t full = 0;  // halves
};

/// What others say, and whether the player may have a say now.
class UIActorRatingInfoPopup : public UIPopupBase {
    COMPONENT(UIActorRatingInfoPopup, UIPopupBase)
public:
    static void Show(bool unownedActor, const Ptr<ActorSchema>& actorSchema, const Ptr<ActorRatingContext>& ratings,
                     UIPopupCallback callback);
    void OnShowActorRatingPopup();
    void OnCloseActorRatingInfoPopup() { isRated ? Ok() : Close(); }

private:
    enum class ConditionCheckType : int32_t { None, SatisfyCondition, LackCondition, WaitTime };
    ConditionCheckType Check() const;
    void Refresh();
    engine::Routine Wait();

    Ref<UILabel> labelHeroName, labelCondition;
    Ref<UIActorInfo> infoActor;
    Ref<UIActorRatingRow> total;
    List<Ref<UIActorRatingRow>> rows;  // one for each kind of mark
    Ptr<UISwitcherByBool> switcherCanRate;

    Ptr<ActorSchema> hero;
    Ptr<ActorRatingContext> ratings;
    bool isUnowned = false, isRated = false;
    engine::RoutineHandle waiting;
};

/// Three marks from one to ten.
class UISetActorRatingPopup : public UIPopupBase {
    COMPONENT(UISetActorRatingPopup, UIPopupBase)
public:
    static void Show(int32_t race, const Ptr<ActorRatingContext>& ratings, UIPopupCallback callback);
    void OnSendActorRating();

private:
    Ref<UILabel> labelTitle;
    List<Ref<UIActorRatingRow>> rows;

    int32_t race = 0;
    Ptr<ActorRatingContext> ratings;
    ActorRatingContext::Own marks;
};

}  // namespace game
