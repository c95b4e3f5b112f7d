/*
 * Finds, loads and plays cutscenes, and takes the battle off the stage while one runs. Play ends
 * what was playing, raises `turn` and starts Load, which covers the screen, awaits the scene and
 * reports to OnLoaded. A result of the present turn goes to OnCutsceneBegan, which takes the
 * stage; the timeline's Finished event then leads through OnFinished to OnCutsceneEnd, which gives
 * it back. These steps share `_playingCutscene`, `_ended`, `turn` and `hasStage`, and callbacks
 * may come back in while they run, so the order in which these are cleared matters.
 */
#include "battle/show/speech/CutsceneEventManager.h"

#include <algorithm>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/FocusCamera.h"
#include "battle/show/effect/EffectHelper.h"
#include "battle/show/scene/CutsceneItems.h"
#include "battle/show/scene/CutsceneObjects.h"
#include "battle/show/scene/UICutsceneFrame.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/screen/BattleViewController.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/speech/Narration.h"
#include "battle/show/speech/Speech.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "battle/show/speech/ToldBefore.h"
#include "data/StageRecords.h"
#include "engine/base/Hook.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "sound/BackgroundSoundManager.h"
#include "ui/UIScreenFade.h"

namespace game {

MEMBERS(CutsceneEventManager)

static const Fills tellsCamera([] { CameraController::isSceneTold = &CutsceneEventManager::IsPlaying; });

// ---- which scenes there are ----

void CutsceneEventManager::Register(CutsceneEventGroup& group) {
    // A group that registers twice is kept once, so its events do not turn up twice in
    // GetCutscenesByStageId.
    if (std::ranges::find(_groups, &group, &Ref<CutsceneEventGroup>::Get) == _groups.end()) _groups.push_back(&group);
}

template <class Test>
static CutsceneEvent* FindEvent(const std::vector<Ref<CutsceneEventGroup>>& groups, Test fits) {
    // Goes through the groups in the order they registered and returns the first event that fits.
    // Groups and events that no longer exist are stepped over.
    for (const auto& group : groups)
        if (group)
            for (const auto& event : group->Events())
                if (event && fits(*event)) return event.Get();
    return nullptr;
}
CutsceneEvent* CutsceneEventManager::FindCutscene(CutsceneType type, int32_t stageId) const {
    // A stage id of -1 fits any stage.
    return FindEvent(
        _groups, [&](const CutsceneEvent& event) { return event.cutsceneType == type && (stageId == -1 || event.StageId() == stageId); });
}
CutsceneEvent* CutsceneEventManager::FindCutsceneByName(const String& name) const {
    return FindEvent(_groups, [&](const CutsceneEvent& event) { return event.cutsceneName == name; });
}
List<CutsceneEvent*> CutsceneEventManager::GetCutscenesByStageId(int32_t stageId) const {
    List<CutsceneEvent*> events = Empty;
    // The test always says no, which makes FindEvent walk through all events; it is used here to
    // collect, and its own result is null.
    FindEvent(_groups, [&](CutsceneEvent& event) {
        if (event.StageId() == stageId) events.push_back(&event);
        return false;
    });
    return events;
}

CutsceneEvent* CutsceneEventManager::FindUnseen(CutsceneType type, const BattleViewParam& battle) {
    if (!HasInstance() || battle.contentsType != BattleContentsType::Adventure || !battle.stageData) return nullptr;
    CutsceneEvent* event = Instance().FindCutscene(type, battle.stageData->stageId);
    // A cleared point counts as heard for each type, while ToldBefore is asked for an Intro alone.
    // Null thus means either that there is no such scene or that it is known already.
    const bool isHeard = event && (event->IsPointCleared() || (type == CutsceneType::Intro && ToldBefore::Has(event->cutsceneName)));
    return isHeard ? nullptr : event;
}

// ---- playing ----

bool CutsceneEventManager::PlayByName(const String& name, float fadeOutDuration, float fadeInDuration, bool forceReload,
                                      Func<void()> ended) {
    // For an unknown name nothing starts and `ended` is not called; the caller learns it only from
    // the false that is returned.
    CutsceneEvent* event = FindCutsceneByName(name);
    if (event) Play(*event, fadeOutDuration, fadeInDuration, forceReload, std::move(ended));
    return event != nullptr;
}

void CutsceneEventManager::Play(CutsceneEvent& event, float fadeOutDuration, float fadeInDuration, bool forceReload, Func<void()> ended) {
    if (_playingCutscene) {
        // Held by its own reference, because both Stop and End may empty `_playingCutscene` before
        // the name is compared. The old scene's callback has its turn here, before `_ended` is
        // overwritten. A scene of the same name is not unloaded by this line, as it is about to be
        // played.
        const Ref<CutsceneEvent> before = _playingCutscene;
        if (Timeline* timeline = Playing()) timeline->Stop();  // which ends it as it would end by itself
        if (_playingCutscene) End();                           // it was still loading
        if (before && before->cutsceneName != event.cutsceneName) before->Unload();
    }
    _playingCutscene = &event;
    _ended = std::move(ended);
    // Tells a late Load that it is outdated: if Play for A makes it 1 and Play for B makes it 2,
    // A's Load comes back with 1 and OnLoaded drops it.
    ++turn;
    // Load lowers the same two flags once when its loading is over, also when its turn has passed,
    // so each raise here has its counterpart.
    BattleViewController::IncFlag(BattleViewController::DisablePlayerController | BattleViewController::DisablePlayable);
    GetWorld().Start(*this, Load(&event, fadeOutDuration, fadeInDuration, forceReload));
}

Routine CutsceneEventManager::Load(Ref<CutsceneEvent> event, float fadeOutDuration, float fadeInDuration, bool forceReload) {
    // Taken before the first wait, since `turn` may rise during any of them. The event comes as a
    // Ref by value because the routine lives on after Play has returned.
    const uint32_t own = turn;
    const Ref<UIScreenFade> cover = UIScreenFade::Create(UIScreenFade::Type::Empty, false);
    if (cover) {
        // Shared with the callback, which may outlive this routine. The wait also ends when the
        // cover is destroyed; otherwise the flags raised in Play would stay up.
        const auto isCovered = std::make_shared<bool>(false);
        cover->FadeOut([isCovered] { *isCovered = true; }, fadeOutDuration);
        co_await Until([isCovered, cover] { return *isCovered || !cover; });
    }
    // Stays empty if the callback is never called, for instance without an event, and then counts
    // as not found.
    const auto isThere = std::make_shared<std::optional<bool>>();
    if (event) co_await event->LoadCutscene(forceReload, [isThere](bool found) { *isThere = found; });
    if (cover) cover->FadeIn(nullptr, fadeInDuration);
    BattleViewController::DecFlag(BattleViewController::DisablePlayerController | BattleViewController::DisablePlayable);
    OnLoaded(event, own, isThere->value_or(false));
}

void CutsceneEventManager::OnLoaded(const Ref<CutsceneEvent>& event, uint32_t own, bool isThere) {
    if (own != turn) {  // another one was asked for meanwhile
        // A scene that arrives too late is unloaded, unless the one now playing has the same name
        // and so needs it.
        if (event && event->Cutscene() && (!_playingCutscene || _playingCutscene->cutsceneName != event->cutsceneName)) event->Unload();
        return;
    }
    if (event && isThere) return OnCutsceneBegan(*event);
    if (event) LogError("there is no scene \"" + event->cutsceneName + "\"");
    // A scene that could not be loaded still calls `ended`, so whoever waits for its end goes on.
    End();
}

void CutsceneEventManager::End() {
    _playingCutscene = nullptr;
    // Both fields are emptied before the call, because the callback may start another scene;
    // clearing them afterwards would wipe out what that one has just set.
    if (const Func<void()> ended = std::exchange(_ended, nullptr)) ended();
}

void CutsceneEventManager::StopCurCutscene() {
    Timeline* timeline = Playing();
    if (!_playingCutscene) return;
    // Makes a Load that is still under way outdated. Unlike a regular end, this drops the callback
    // without calling it.
    ++turn;
    const Ref<CutsceneEvent> event = std::exchange(_playingCutscene, nullptr);
    _ended = nullptr;
    // Stopped only after `_playingCutscene` was emptied, so that OnFinished does not take this for
    // a regular end. The timeline was fetched above while it could still be found, and `event`
    // keeps hold of the scene for the last steps.
    if (timeline) timeline->Stop();
    if (hasStage) TakeStage(false, *event);
    event->Unload();
}

void CutsceneEventManager::OnCutsceneBegan(CutsceneEvent& event) {
    CutsceneBeginEvent(event);
    event.Cutscene()->Finished.Add(this, [this](Timeline& sender) { OnFinished(sender); });
    // A timeline that is already inactive has no end left to report, so it is finished here by
    // hand. The stage has not been taken at that point, which is why OnCutsceneEnd asks for
    // `hasStage`.
    if (event.Cutscene()->GetState() == Timeline::State::Inactive) return OnFinished(*event.Cutscene());
    TakeStage(true, event);
    if (BattleView* view = BattleView::Instance()) view->HideUI(*this);
}

void CutsceneEventManager::OnFinished(Timeline& sender) {
    // The end of a timeline that is no longer the present one changes nothing.
    if (&sender != Playing()) return;
    CutsceneEvent& event = *_playingCutscene;
    sender.Finished.RemoveAllOf(this);
    const Func<void()> ended = std::exchange(_ended, nullptr);
    _playingCutscene = nullptr;
    OnCutsceneEnd(event);
    event.Unload();
    // Comes last, when the stage is given back and the scene unloaded, so the callback can start
    // the next one from a settled state.
    if (ended) ended();
}

void CutsceneEventManager::OnCutsceneEnd(CutsceneEvent& event) {
    CutsceneEndEvent(event);
    SpeechManager::Instance().Hide();
    SpeechBalloonManager::Instance().RemoveAllBalloons();
    if (hasStage) TakeStage(false, event);
    if (BattleView* view = BattleView::Instance()) view->ShowUI(*this);
}

/// The battle stands still, unseen and unheard; and goes on.
void CutsceneEventManager::TakeStage(bool takes, const CutsceneEvent& event) {
    hasStage = takes;
    // The flags are raised and lowered, not set, so taking and giving back must come in pairs;
    // callers check `hasStage` before they give back.
    takes ? BattleViewController::IncFlag(BattleViewController::All) : BattleViewController::DecFlag(BattleViewController::All);
    std::vector<SceneCamera*> cameras;
    if (CameraController* camera = CameraController::Instance()) cameras.push_back(&camera->Eye());
    if (FocusCamera::HasInstance()) cameras.push_back(FocusCamera::Instance().Object().Get<SceneCamera>());
    for (SceneCamera* camera : cameras)
        if (camera) takes ? void(camera->heldOff.Add(*this)) : void(camera->heldOff.Remove(*this));
    // Giving back needs the same event as taking did, because its `pauseDefaultMusic` decides both
    // times whether the music is touched.
    if (event.pauseDefaultMusic) {
        BackgroundSoundManager& music = BackgroundSoundManager::Instance();
        takes ? music.PauseSoundFor(*this) : music.ResumeSoundFor(*this);
    }
    EffectHelper::SetHideAndPauseAll(takes);
    takes ? Blocker::HideAllEffects() : Blocker::ShowAllEffects();
    if (takes) {
        if (PlayerController::HasInstance()) PlayerController::Instance().SetControlState(ControlState::Playing);
        // Area effects are destroyed and not merely hidden, so they do not return when the battle
        // goes on.
        ActorManager::Instance().DestroyAll([](const IActor& actor) { return actor.ActorType == game::ActorType::AoE; });
        _frame = UICutsceneFrame::Create([this] { Skip(); });
    } else {
        if (_frame) _frame->Object().Destroy();
        if (CameraController* camera = CameraController::Instance()) camera->Invalidate();
    }
}

void CutsceneEventManager::OnDestroy() {
    // The effects are switched through a static call, not through this object, so they would stay
    // hidden and paused after it is gone.
    if (hasStage) EffectHelper::SetHideAndPauseAll(false);
}

// ---- while it plays ----

Timeline::State CutsceneEventManager::State() const { return Playing() ? Playing()->GetState() : Timeline::State::Inactive; }

void CutsceneEventManager::Hold() {
    if (Timeline* timeline = HasInstance() ? Instance().Playing() : nullptr) timeline->Hold();
}
void CutsceneEventManager::Resume() {
    if (Timeline* timeline = HasInstance() ? Instance().Playing() : nullptr) timeline->Play();
}
void CutsceneEventManager::Skip() {
    if (Timeline* timeline = Playing()) timeline->Skip();
    // A narration is hidden even when no timeline is playing.
    if (NarrationManager::HasInstance()) NarrationManager::Instance().Hide();
}

std::optional<CutsceneEventManager::JumpPoint> CutsceneEventManager::FindNextJumpPoint() {
    Timeline* timeline = Playing();
    if (!timeline) return std::nullopt;
    for (TimelineItem* item : timeline->Items()) {
        // What fires at this very moment is passed over, so repeated jumps move on: at 4 s, with
        // items at 2, 4 and 7, the next is 7. The first match is the nearest only if the items are
        // in order of time.
        if (item->firetime <= timeline->RunningTime()) continue;
        if (const auto* speech = dynamic_cast<const ShowSpeechAction*>(item)) return JumpPoint{item->firetime, speech->waitForInput};
        if (dynamic_cast<const ShowNarrationEvent*>(item)) return JumpPoint{item->firetime, false};
    }
    return std::nullopt;
}
bool CutsceneEventManager::JumpToNextPoint() {
    const auto point = HasInstance() ? Instance().FindNextJumpPoint() : std::nullopt;
    if (point) Instance().JumpTo(*point);
    return point.has_value();
}
void CutsceneEventManager::JumpTo(JumpPoint point) {
    // Words on the screen belong to the moment that is left, so they go before the timeline moves.
    SpeechManager::Instance().Hide();
    SpeechBalloonManager::Instance().RemoveAllBalloons();
    Timeline* timeline = Playing();
    if (!timeline) return;
    timeline->ScrubToTime(point.fireTime);
    // A point that waits for input stays paused here until something else plays the timeline; the
    // others run on at once.
    timeline->Pause();
    if (!point.waitForInput) timeline->Play();
}

}  // namespace game
