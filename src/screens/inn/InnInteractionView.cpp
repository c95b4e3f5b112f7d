/*
 * Runs the table where the player sits with a guest of the inn, and the scene that follows when
 * their friendship takes a step. The table starts deeds, scouting and parting through sequences,
 * then shows the new closeness with bars, effects, a spoken line and countdowns until each deed
 * can be done again. PlayEvent leads from the table to the scene, which plays its lines, shows
 * rewards if there are some, and goes back. Both views share the background and seat the guest
 * with Seat, and both must hand the stage back with Leave. Callbacks may come after a view has
 * closed, so they check IsStarted.
 */
#include "screens/inn/InnInteractionView.h"

#include <algorithm>
#include <map>
#include <string>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/inn/InnDeals.h"
#include "account/team/Session.h"
#include "battle/show/speech/Speech.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UISystem.h"
#include "screens/hero/CollectionViewParam.h"
#include "screens/inn/InnSequences.h"
#include "screens/inn/UIInnRelationInfo.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/menu/UIMoney.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "screens/progress/UIAchievementAlert.h"
#include "showcase/Reaction.h"
#include "showcase/UIEffectSpawner.h"
#include "showcase/ViewActorCameraController.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/GameResourceDescTool.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIMessagePopup.h"
#include "ui/UINpcSpeech.h"
#include "ui/UIProgressBarFiller.h"
#include "ui/ViewLoader.h"
#include "ui/resource/OwnLook.h"

namespace game {

MEMBERS(InnInteractionView, infoInnRelation, listInnInteractions, labelDialogue, closenessBarFiller, closenessIntervalBarFiller,
        effectSpawner, increaseEffectRoot, decreaseEffectRoots, spriteScoutCost, labelStar1Cost, labelNextFare, switcherIsFriend)
METHODS(InnInteractionView, OnSelectedInnInteraction, OnScoutInnActor, OnDestroyInnRelation, OnMoveToCollection, OnRefreshDialogue, OnTouch,
        OnDrag, OnZoom)
MEMBERS(InnInteractionEventView)

namespace {

// Without a param there is no guest to name, and the general title of the inn stands in.
ScreenTitle Title(const ScreenState& state) {
    const auto* param = state.Param<InnInteractionViewParam>();
    return param ? ScreenTitle(ActorDescTool::GetActorName(param->race)) : ScreenTitle("code.uitopbar.25");
}
const Screen<InnInteractionView> table({.needsParam = true, .title = Title, .music = SoundCategory::InnView});
const Screen<InnInteractionEventView> scene({.needsParam = true, .music = SoundCategory::InnView, .bar = Bar::None});

ViewBackgroundManager& Stage() { return ViewBackgroundManager::Instance(); }

/// The guest sits down at the table by the fire. Gives the camera that looks at him; null: he has no figure, and his chair stays empty.
ViewActorCameraController* Seat(int32_t race, const char* framing, const char* nearest) {
    if (!Stage().Current()) return nullptr;
    Stage().Current()->ShowPlace("stage-table");
    // Whoever sat there before has to go, since the new guest takes place 0.
    Stage().ClearActors();
    // A schema with only race and costume is made up for the figure, so the guest need not belong
    // to the team.
    const auto hero = std::make_shared<ActorSchema>();
    hero->race = race;
    hero->costume = OwnLook::CostumeOf(race);
    Character* guest = Stage().CreateActor(0, hero, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default));
    if (!guest) return nullptr;
    guest->AnimationSystem().SetNormalState(AnimationNormalState::Normal);
    ViewActorCameraControllerCreatorParam param;
    // The lambdas keep only the pointers, so framing and nearest must outlive the camera. Both
    // callers pass literals.
    param.getCameraZoomOutConfigNameFunc = [framing] { return String(framing); };
    param.getCameraZoomInConfigNameFunc = [nearest] { return String(nearest); };
    ViewActorCameraController& camera = ViewActorCameraController::Create(param);
    camera.ChangeActor(*guest);
    return &camera;
}
void Leave(Ref<ViewActorCameraController>& camera) {
    // The reference is emptied before the object is destroyed, so a second call finds nothing to
    // destroy.
    if (const auto old = std::exchange(camera, nullptr)) old->Object().Destroy();
    ViewBackgroundManager::Leave();
}

}  // namespace

/// Whoever has left the table meanwhile misses it: the account is right all the same.
void InnInteractionView::PlayEvent(int32_t race, int32_t order, const GameResources& rewards, const Func<void()>& done) {
    auto* view = dynamic_cast<InnInteractionView*>(ViewLoader::Instance().CurrentView());
    // With another view open, or another guest at the table, there is nothing to play, and done is
    // called at once so that the caller can go on.
    if (!view || !view->IsStarted() || view->Param()->race != race) return done();
    // Has to be set before done(), because the callback of the deed reads it and then leaves out
    // his usual answer.
    view->Param()->moveToInnInteractionEventView = true;
    // Keeps the player from starting something else during the pause. It is released when the
    // pause ends, or in OnCleanup if the view closes sooner.
    UIBlockerManager::HoldFor(*view);
    done();
    const auto param = std::make_shared<InnInteractionEventViewParam>();
    param->race = race;
    param->eventOrder = order;
    param->rewards = rewards;
    constexpr float Breath = 1;  // first one sees how much closer one has come
    view->GetWorld().GetTweens().After(view, Breath, [view, param] {
        UIBlockerManager::ReleaseFor(*view);
        if (!view->IsStarted()) return;
        // Without rewards the scene is pushed on top and going back leads to the table again. With
        // rewards it takes the place of the table.
        if (param->rewards.empty()) ViewLoader::Instance().Push(ViewType::InnInteractionEventView, param);
        else ViewLoader::Instance().ChangeCurrent(ViewType::InnInteractionEventView, param);
    });
}

const InnRelationData& InnInteractionView::Guest() const {
    // Stands in for a race without a record, so that callers always get a valid reference.
    static const InnRelationData nobody;
    const InnRelationData* guest = InnRows().FindRelationData(Param()->race);
    return guest ? *guest : nobody;
}
// Looks the guest up anew each time and is null once he has gone, while _relation keeps what was
// found last.
Ptr<InnRelationSchema> InnInteractionView::Relation() const { return Team().inn ? Team().inn->FindRelation(Param()->race) : nullptr; }
// The target counts as at least 1, so a missing one does not divide by zero. Closeness 30 with a
// target of 120 gives 0.25.
float InnInteractionView::Rate() const { return _relation ? float(_relation->closeness) / float(std::max(1, Guest().targetCloseness)) : 0; }

// ---- the visit ----

void InnInteractionView::ResetPrivateVariables() {
    _relation = nullptr;
    _shellTaps = 0;
    _actor = nullptr;
    _camera = nullptr;
}

void InnInteractionView::OnStartup() {
    UIAchievementAlert::Suppress(*this);  // nothing slides over what he says
    const int32_t race = Param()->race;
    // The flag is cleared as it is read, so the alert does not come again when the player returns
    // to this view with the same param.
    if (std::exchange(Param()->startupShowInnRelationPopup, false)) UIInnRelationAlert::Show(race);
    _relation = Relation();
    if (infoInnRelation) infoInnRelation->SetSource(std::make_shared<UIInnRelationInfoSource>(UIInnRelationInfoSource{race}));
    if (listInnInteractions) {
        const auto with = std::make_shared<UIInnInteractionInfoParam>(race);
        // The elements know only their deed, so each is also given the race of the guest.
        listInnInteractions->postProcessor = [with](UIInnInteractionListElem& elem) { elem.SetParamOnly(with); };
        // Leaves out deeds marked tapOnly, and adverts where no advert unit is set up.
        listInnInteractions->customFilter = [](const List<Ptr<InnInteractionData>>& ways) {
            const bool hasAdverts = InnRows().admobAdUnit && !InnRows().admobAdUnit->aos.empty();
            List<Ptr<InnInteractionData>> listed = Empty;
            for (const auto& way : ways)
                if (!way->tapOnly && (hasAdverts || way->type != int32_t(InnInteractionType::Admob))) listed.push_back(way);
            return listed;
        };
        listInnInteractions->SetSourceList(Guest().interactionDatas).Renew();
    }
    for (const auto& filler : {closenessBarFiller, closenessIntervalBarFiller})
        if (filler) filler->Fill(Rate(), UIProgressBarFiller::FillType::None, true);
    SetupViewBackground();
    SetTimeEventSystem();
    Refresh();
    Greet();
    // Bought points can change what the player can afford. OnCleanup has to take this callback
    // away again.
    UIMoney::AddOnBuyPointSuccessCallback(this, [this] { Refresh(); });
}

void InnInteractionView::SetupViewBackground() {
    // The background may be ready only after the view has closed, hence the weak check on view.
    // Until then _camera and _actor stay null, and touches and gestures that need them do nothing.
    Stage().ChangeBackground("Inn", [view = Ref<InnInteractionView>(this)] {
        if (!view || !view->IsStarted()) return;
        view->_camera = Seat(view->Param()->race, "Inn_InterAction", "Inn_InterActionZoomIn");
        view->_actor = Stage().FindActorByRaceType(view->Param()->race);
    });
}

// Undoes what OnStartup and PlayEvent have set up outside this view: held alerts, the input block,
// timers, the purchase callback and the stage.
void InnInteractionView::OnCleanup() {
    UIAchievementAlert::Unsuppress(*this);
    UIInnInteractionAlert::Destroy();
    UIBlockerManager::ReleaseFor(*this);
    TimeEventSystem::Attach(Object()).Clear();
    UIMoney::RemoveOnBuyPointSuccessCallback(this);
    Leave(_camera);
}

void InnInteractionView::Refresh() {
    if (!Relation()) return;  // he is about to come along: the table stays as it was
    if (infoInnRelation) infoInnRelation->Refresh();
    if (listInnInteractions) listInnInteractions->Refresh();
    const GameResources costs = InnDeals::CalcScoutCosts(Guest(), _relation->closeness);
    // No costs, or a first cost of zero, means that he comes for free and is shown as a friend.
    Switch(switcherIsFriend, costs.empty() || costs[0]->point == 0);
    // The price labels can only show points, so any other kind of cost leaves them as they are.
    if (costs.empty() || !GameResourceDataUtil::IsPointType(costs[0]->type)) return;
    for (const auto& label : labelStar1Cost) Write(label, Format("{0:N0}", costs[0]->point));
    // Finds the closeness at which scouting next gets cheaper. 0 leaves the label empty, and
    // reaching the target or having no fare there reads as free. Only after these cases is fare[0]
    // read, so the order of the choices matters.
    const int32_t next = InnDeals::GetNextCheaperCloseness(Guest(), _relation->closeness);
    const GameResources fare = InnDeals::CalcScoutCosts(Guest(), next);
    const bool isFree = next == Guest().targetCloseness || fare.empty();
    Write(labelNextFare, next == 0 ? String(Empty)
                         : isFree  ? Localizer::LTFormat("ui.inn.nextfree", next)
                                   : Localizer::LTFormat("ui.inn.nextfare", next, fare[0]->point));
    for (const auto& sprite : spriteScoutCost)
        if (sprite) sprite->SetSprite(GameResourceDescTool::BuildPointSmallSprName(GameResourceType(costs[0]->type)));
}

// ---- what he says ----

/// Nobody says a line again before he has said his others of that mood.
static String LineOf(int32_t race, int32_t favor) {
    constexpr int32_t Lines = 3;
    static PerWorld<std::map<std::string, int>> said;  // when, counted in lines
    static PerWorld<int> lines;
    const int32_t first = MersenneTwister::Instance().Next(Lines - 1);
    // Starts at a random line and goes round the three: first = 1 gives 2, 3, 1. As the comparison
    // below is strict, the earliest in this round wins a tie, so the random start decides among
    // lines that are equally old.
    const auto key = [=](int32_t i) { return Format("InnSpeech_Actor{0}_Favor{1}_{2}", race, favor, (first + i) % Lines + 1); };
    String oldest = key(0);
    for (int32_t i = 1; i < Lines; ++i)
        if ((*said)[key(i)] < (*said)[oldest]) oldest = key(i);
    (*said)[oldest] = ++*lines;
    return Localizer::LT(oldest);
}

void InnInteractionView::Greet() {
    if (!labelDialogue || !_relation) return;
    // The mood of a greeting comes from the records, while answers to deeds take theirs from
    // GetFavor.
    const int32_t favor = InnRows().GetDialogGrade(Param()->race, _relation->closeness, MersenneTwister::Instance());
    labelDialogue->Begin(LineOf(Param()->race, favor));
    React(true);
}
void InnInteractionView::React(bool isGlad) {
    // Without a figure at the table he still speaks, but nothing moves.
    if (_actor) game::React(*_actor, isGlad ? AnimationStateType::Victory1 : AnimationStateType::Damage1, isGlad);
}

// Picks a mood from 1 to 5, with the row from the closeness as a share of the target and the
// column from the change. The columns are below -5, -5 to 0, 1 to 19, and 20 or more. A closeness
// of 0.5 and a change of 20 give row 1, column 3, so mood 4.
int32_t InnInteractionView::GetFavor(float closeness, int32_t change) {
    constexpr int32_t Favors[3][4] = {{1, 1, 2, 3}, {1, 2, 3, 4}, {2, 2, 4, 5}};
    const int friendship = closeness < 0.36f ? 0 : closeness < 0.71f ? 1 : 2;
    return Favors[friendship][change < -5 ? 0 : change < 1 ? 1 : change <= 19 ? 2 : 3];
}

/// Some have words for just that deed, the others say how they like one.
String InnInteractionView::AnswerTo(int32_t deed, int32_t change) const {
    const auto own = [&](int32_t number) { return Format("InnSpeech_Actor{0}_Deed{1}_{2}", Param()->race, deed, number); };
    const String second = own(2);
    // Even counts take the second line if there is one, so that doing the same deed repeatedly
    // does not bring the same words each time.
    const bool isSecondTime = _relation->CalcInteractionCnt(deed, Now()) % 2 == 0;
    const String fits = change < 1 ? own(0) : isSecondTime && Localizer::Contains(second) ? second : own(1);
    return Localizer::Contains(fits) ? Localizer::LT(fits) : LineOf(Param()->race, GetFavor(Rate(), change));
}
void InnInteractionView::Answer(int32_t deed, int32_t change) {
    if (labelDialogue) labelDialogue->Begin(AnswerTo(deed, change));
    React(change > 0);
}

// ---- what one does for him ----

bool InnInteractionView::IsStillHere() {
    // The relation can end while the table is open, so deeds, scouting and parting ask here before
    // they send anything.
    if (Relation()) return true;
    // The player is taken back only after he has closed the message, and only if this view is
    // still open by then.
    UIMessagePopup::Show(Localizer::LT("code.inninteractionview.2"), [view = Ref<InnInteractionView>(this)](UIPopupResult) {
        if (view && view->IsStarted()) ViewLoader::Instance().BackToPrev();
    });
    return false;
}

/// What a deed takes and the bag hasn't got comes from somewhere.
static void ShowWhereToFind(int32_t race, int32_t deed, UIPopupCallback closed) {
    // If something else stands in the way of the deed, a missing cost is not what matters, and no
    // place is shown.
    if (InnDeals::ToInteract(Team(), race, deed, Now())) return;
    const auto things = GameResourceDataUtil::GetItemCostsToGameResource(InnDeals::FindInteraction(race, deed)->costs);
    // Only the first missing thing is shown. If nothing is missing, as when the player simply
    // changed his mind, no popup opens and closed is not called.
    const auto lacking =
        std::ranges::find_if(things, [](const auto& thing) { return !GameResourceDataUtil::CanPayCost(thing, Team(), Now()); });
    if (lacking != things.end()) UIGameResourceLocationInfoPopup::Show(*lacking, nullptr, std::move(closed));
}

void InnInteractionView::OnSelectedInnInteraction(UIInnInteractionListElem& elem) {
    if (!IsStillHere()) return;
    // Fetched again, as the change in closeness is measured on this object.
    _relation = Relation();
    // Cleared before each deed, so that a step from an earlier one does not swallow the answer to
    // this one.
    Param()->moveToInnInteractionEventView = false;
    const int32_t deed = elem.Source()->type;
    // Keeps the closeness from before the request. If it was 40 and is 46 when the callback runs,
    // the change is 6.
    const auto show = [this, deed, before = _relation->closeness](bool done) {
        if (!IsStarted()) return;
        if (!done)
            return ShowWhereToFind(Param()->race, deed, [self = Ref<InnInteractionView>(this)](UIPopupResult) {
                // He may have got the missing thing in the popup, so the costs have to be drawn
                // again.
                if (self && self->IsStarted()) self->Refresh();  // some can be had on the spot
            });
        const int32_t change = _relation->closeness - before;
        PlayClosenessEffectAnim(change);
        PlayClosenessBarAnim();
        Refresh();
        SetTimeEventSystem();
        // When a step of the friendship follows, the scene does the talking, and an answer here
        // would only cut into it.
        if (!Param()->moveToInnInteractionEventView) Answer(deed, change);
    };
    InteractionWithInnActorSequence::Run(Param()->race, deed, {this, show});
}

void InnInteractionView::PlayClosenessBarAnim() {
    if (!closenessIntervalBarFiller || !closenessBarFiller) return;
    // One bar runs ahead to the new value, and the other follows once it has arrived, so the
    // player sees the difference between them.
    closenessIntervalBarFiller->Fill(Rate()).OnComplete([this] { closenessBarFiller->Fill(Rate()); });
}

void InnInteractionView::PlayClosenessEffectAnim(int32_t change) {
    if (!effectSpawner) return;
    const auto play = [this](const char* key, const Ref<GameObject>& root) {
        GameObject* effect = root ? effectSpawner->Spawn(key, *root) : nullptr;
        constexpr float Lasts = 3;
        // Spawned effects do not stay: each is destroyed after three seconds.
        if (effect) GetWorld().GetTweens().After(effect, Lasts, [effect] { effect->Destroy(); });
        return effect;
    };
    if (change < 1) {
        // A change below -5 shows three effects, one from -5 to 0 a single one, but no more than
        // there are roots to hang them on.
        const size_t count = std::min<size_t>(change < -5 ? 3 : 1, decreaseEffectRoots.size());
        for (size_t i = 0; i < count; ++i) play("OnDecreaseCloseness", decreaseEffectRoots[i]);
    } else if (GameObject* hearts = play("OnIncreaseCloseness", increaseEffectRoot)) {
        // Limits the hearts to 7 for a change below 20 and to 15 from there on. An effect with a
        // smaller burst keeps its own.
        if (ParticleSystem* particles = hearts->GetInChildren<ParticleSystem>())
            particles->burst = std::min(particles->burst, change < 20 ? 7 : 15);
    }
}

void InnInteractionView::OnScoutInnActor() {
    if (IsStillHere()) ScoutInnActorSequence::Run(Param()->race, {});
}
void InnInteractionView::OnDestroyInnRelation() {
    if (!IsStillHere()) return;
    DestroyInnRelationSequence::Run(Param()->race, {this, [this](bool done) {
        if (!done || !IsStarted()) return;
        // The timers stop before the view is left, so no countdown renews the table for a guest
        // who has gone.
        TimeEventSystem::Attach(Object()).Clear();
        ViewLoader::Instance().BackToPrev();
    }});
}
void InnInteractionView::OnMoveToCollection() {
    const auto param = std::make_shared<CollectionViewParam>();
    param->startupActorRaceType = Param()->race;
    ViewLoader::Instance().Push(ViewType::CollectionView, param);
}

void InnInteractionView::OnTouch(bool isDown) {
    if (_camera) isDown ? _camera->OnTouchEnter() : _camera->OnTouchExit();
    // A tap counts on release, when it is clear whether the finger was dragging.
    if (!isDown && IsShellTouched()) AnswerForShell();
}

/// Burrel's snail sits on his shoulder, and whoever is asked not to tap her taps her.
bool InnInteractionView::IsShellTouched() const {
    constexpr int32_t Burrel = 9;
    constexpr Vec3 FromSpine{0.73f, 1.39f, 0};
    constexpr float Reach = 70;  // units
    const UISystem& ui = GetWorld().Service<UISystem>();
    const UITouch* touch = ui.CurrentTouch();
    // For any other guest, or without a figure, spine stays null. Then eye is null too, and the
    // check below ends the search.
    const GameObject* spine = _actor && Param()->race == Burrel ? _actor->Object().Find("Bone001 Spine") : nullptr;
    const SceneCamera* eye = spine ? GetWorld().Service<SceneSystem>().CameraOf(spine->Layer()) : nullptr;
    if (!touch || touch->dragging || !eye) return false;
    const Vec2 away = eye->FromWorld(spine->WorldMatrix().Point(FromSpine)) - touch->position;
    // Positions are shares of the window, so they are scaled to its size before measuring;
    // otherwise the reach would be an ellipse. In a window of 1280 by 720, a miss of 0.03 and 0.05
    // is 38.4 and 36 units, about 53 in all, and still counts as a hit.
    return Length(Vec2{away.x * ui.WindowSize().x, away.y * ui.WindowSize().y}) < Reach;
}
void InnInteractionView::AnswerForShell() {
    constexpr int32_t Answers = 3;  // the last one is hers
    // Counts 1, 2, 3 and then 1 again. Only the third answer comes with a glad gesture.
    _shellTaps = _shellTaps % Answers + 1;
    if (labelDialogue) labelDialogue->Begin(Localizer::LT(Format("InnSpeech_Actor{0}_Shell_{1}", Param()->race, _shellTaps)));
    React(_shellTaps == Answers);
}
void InnInteractionView::OnDrag(Vec2 delta) {
    if (_camera) _camera->OnDrag(delta);
}
void InnInteractionView::OnZoom(float delta) {
    if (_camera) _camera->OnZoom(delta);
}

// ---- when he has time again ----

void InnInteractionView::SetTimeEventSystem() {
    // Everything is built anew on each call, so old timers have to go first, or they would run
    // beside the new ones.
    TimeEventSystem::Attach(Object()).Clear();
    const Ptr<InnRelationSchema> guest = Relation();
    if (!guest || !listInnInteractions) return;
    // Also where nothing is used up: each deed says how often it can still be done today.
    TimeEventSystem::Attach(Object())
        .SetPlanStartTime("NewDay", TimeEventPriority::High, InnRows().interactionCntResetPlan)
        .SetOnTime([this](int64_t) { return BeginAgain(); });
    // The index only keeps the timer names apart from each other within one build.
    int index = 0;
    for (UIInnInteractionListElem* elem : listInnInteractions->ContElems())
        if (elem) SetTimes(*elem, index++, *guest);
}

TimeEventOnTimeResult InnInteractionView::BeginAgain() {
    // Puts new timers in place of all the old ones, so the one that has just fired is told to
    // stop.
    SetTimeEventSystem();
    Refresh();
    return TimeEventOnTimeResult::StopRunning;
}

void InnInteractionView::SetTimes(UIInnInteractionListElem& elem, int index, const InnRelationSchema& guest) {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    const InnInteractionData& way = *elem.Source();
    // The moment when the pause after the last time is over. It may already lie in the past.
    const int64_t now = Now(), ready = guest.GetLastInteractionTime(way.type) + way.delay;
    const Ptr<PlanSchema>& plan = InnRows().interactionCntResetPlan;
    const bool isOften = guest.IsInteractionCntMax(way.type, now), waits = guest.IsInteractionInWaitTime(way.type, now);
    // The element may be gone before its timer, so it is held by a Ref that is checked on each
    // tick.
    const auto count = [elem = Ref<UIInnInteractionListElem>(&elem)](int64_t left) {
        if (elem) elem->SetRemainedDelayTimeLabel(TimeFormatter::GetRemainTimeString(left), true);
    };
    elem.SetRemainedDelayTimeLabel(Empty, false);
    // A deed can be held up by its pause, by its daily limit, or by both, and then the later end
    // counts. With the pause over in 3 hours and the reset in 1, the pause is shown. With the
    // pause over in 2 and the reset in 5, the reset is.
    if (waits && (!isOften || PlanSchemaUtil::GetNextTimeRangeOfPlan(plan.get(), now).start < ready)) {
        // Writes the time at once, so the label does not stay empty until the first tick.
        count(ready - now);
        times.SetTimeout(Format("InnInteractionDelay_{0}", index), TimeEventPriority::VeryHigh, ready - now)
            .SetOnUpdate(count)
            .SetOnTime([this](int64_t) { return BeginAgain(); });
    } else if (isOften) {
        count(PlanSchemaUtil::GetNextTimeRangeOfPlan(plan.get(), now).start - now);
        // Needs no SetOnTime of its own: the NewDay timer runs on the same plan and renews all
        // elements.
        times.SetPlanStartTime(Format("interactionCntReset_{0}", index), TimeEventPriority::VeryHigh, plan).SetOnUpdate(count);
    }
}

// ---- a new step of a friendship ----

void InnInteractionEventView::ResetPrivateVariables() {
    _isOpendRewardPopup = false;
    _camera = nullptr;
}

void InnInteractionEventView::OnStartup() {
    // The scene does not wait for the background, so the first line may be spoken before the guest
    // is seated.
    Stage().ChangeBackground("Inn", [view = Ref<InnInteractionEventView>(this)] {
        if (view && view->IsStarted()) view->_camera = Seat(view->Param()->race, "Bag", "Bag");
    });
    GetWorld().Start(*this, Play());
}
void InnInteractionEventView::OnCleanup() {
    // A line may still be waiting for a tap when the player leaves.
    SpeechManager::Instance().Hide();
    Leave(_camera);
}

Routine InnInteractionEventView::Play() {
    const InnInteractionEventViewParam& param = *Param();
    // Lines are numbered from 1 and end at the first missing key, so a gap in the texts cuts off
    // all that follow it.
    for (int32_t line = 1;; ++line) {
        SpeechParam speech;
        speech.type = SpeechType::NoPortraitAndModel;
        speech.race = param.race;
        speech.localKey = Format("InnSpeech_Actor{0}_FavorLevelUp{1}_{2}", param.race, param.eventOrder, line);
        speech.waitForInput = true;
        if (!Localizer::Contains(speech.localKey)) break;
        // Shared by the speech and this routine, so the callback can still write to it after the
        // routine has ended.
        const auto isSaid = std::make_shared<bool>(false);
        // If the line cannot be shown, its callback may not come, and waiting for it would hold up
        // the scene.
        if (!SpeechManager::Instance().Show(speech, [isSaid](Speech&) { *isSaid = true; })) break;
        co_await Until([isSaid] { return *isSaid; });
    }
    // Higher steps have lower text numbers: step 1 takes text 3, step 2 text 2, and from step 3 on
    // it is text 1. Step 0 has no alert.
    if (param.eventOrder > 0) UIAlert::Tell(Format("code.inninteractioneventview.{0}", std::max(1, 4 - param.eventOrder)));
    co_await Seconds(1.5f);
    if (!param.rewards.empty()) UIAlert::Close();  // whoever joins has something to say
    const auto leave = [] {
        // The reward popups may close after the player has gone elsewhere, and going back then
        // would close the wrong screen.
        if (ViewLoader::Instance().CurrentViewType() == ViewType::InnInteractionEventView) ViewLoader::Instance().BackToPrev();
    };
    // Play and CheckWhenBack both want to show the rewards. Whoever sets the flag first does it,
    // and the other leaves them alone.
    if (std::exchange(_isOpendRewardPopup, true)) co_return;
    if (param.rewards.empty()) leave();
    else UIRewardPopupUtil::ShowRewardPopupsInSequence(param.rewards, leave);
}

/// What he brings is shown all the same, on the screen to which the player goes.
void InnInteractionEventView::CheckWhenBack(Func<void(bool)> callback) {
    const auto& stack = ViewLoader::Instance().ViewStack();
    // The flag is set even if there are no rewards, which also keeps Play from going back a second
    // time. The rewards are handed to the screen below this one on the stack, so there must be at
    // least two.
    if (!std::exchange(_isOpendRewardPopup, true) && !Param()->rewards.empty() && stack.size() > 1)
        stack[stack.size() - 2]->viewParam->ReserveStartupAction(
            [rewards = Param()->rewards](ViewBase&) { UIRewardPopupUtil::ShowRewardPopupsInSequence(rewards, nullptr); });
    // Leaving is never refused; this method only sees to the rewards first.
    callback(true);
}

}  // namespace game
