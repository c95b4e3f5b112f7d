/*
 * Runs the speech box of the story, one at a time. SpeechManager takes a box from the pool, asks
 * it at each update through Process whether it goes on, and finishes it in Hide when it doesn't.
 * Speech chooses the SpeechContext for the type of speech and passes updates and taps on to it;
 * the context fills in face, name, pages and voice and leaves the pace to a behaviour for
 * cutscenes or for other times. The end travels down the same chain and then reaches the caller's
 * callback, which may already show the next speech.
 */
#include "battle/show/speech/Speech.h"

#include "battle/show/camera/CameraContext.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "battle/show/speech/Fingers.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "battle/show/speech/SpeechContextBehaviour.h"
#include "core/SystemLanguageUtil.h"
#include "core/VantorHelper.h"
#include "data/tables/SceneTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UISystem.h"
#include "sound/SoundManager.h"
#include "sound/VoicePlayer.h"
#include "text/CutsceneDescTool.h"
#include "text/Localizer.h"
#include "ui/TextPages.h"
#include "ui/UIBlockerManager.h"
#include "ui/UILoader.h"
#include "ui/UISpawnPool.h"

namespace game {

RECORD_ENUM(SpeechType, Empty, Model, ModelMini, NoPortraitAndModel, Portrait, ModelNoSideKick)
MEMBERS(Speech, uiBlockSec, speechContexts, bgTextures, btnJump, endOfSpeechAudio, endOfSpeechAudioDelay, endOfSpeechAudioVolume)
METHODS(Speech, OnClick)
MEMBERS(SpeechContext, speechType, objArrow, knownSpeakerState, unknownSpeakerState, texturePortrait, labelName, labelName2, labelText,
        maxLine)
MAY_LACK(SpeechContext, texturePortrait)
MEMBERS(SpeechManager)

// ---- the one that is shown ----

/// For so long what is said first after a silence can't be tapped away: fingers were still at what lay there before, a fight's buttons
/// above all. After a fight, fingers that strike on without a pause are believed only after a while.
constexpr double Moment = 1, Insistence = 6;

// Null for an empty key or when no box can be made; the callback isn't called then. A box that is
// still current is refilled instead of spawned, and a callback it still held is replaced unheard.
Speech* SpeechManager::Show(const SpeechParam& param, Speech::Callback callback) {
    if (param.localKey.empty()) return nullptr;
    if (!_curSpeech) {
        const double now = GetWorld().Clock().unscaledTime;
        // Lines that follow each other closely count as one talk. After a Hide at 10.0, a Show at
        // 10.4 keeps _beganAt, so taps work at once; a Show at 12 starts anew, and taps wait
        // again.
        if (now - _silentSince > Moment) _beganAt = now;
        const bool isEnglish = Localizer::CurLanguage() == SystemLanguageId::English;
        const auto prefab = UILoader::LoadPrefab(isEnglish ? "Ui/Prefab/Speech_En" : "Ui/Prefab/Speech_Kr");
        const UICamera* camera = GetWorld().Service<UISystem>().CameraOf(LayerUi);
        GameObject* object = prefab ? UISpawnPool::Spawn(prefab, camera ? &camera->Object() : nullptr) : nullptr;
        _curSpeech = object ? object->Get<Speech>() : nullptr;
        if (!_curSpeech) return nullptr;
        if (!CutsceneEventManager::IsPlaying()) SpeechBalloonManager::Instance().RemoveAllBalloons();  // others let him speak
    }
    _curSpeech->Show(param, std::move(callback));
    return _curSpeech.Get();
}

// Goes by when the finger came down, so a press begun before the box doesn't count when it is
// released. For a talk begun at 100, a touch at 100.5 is refused; one at 102 counts if the fingers
// have been calm since 100, otherwise only touches after 106 do.
bool SpeechManager::IsTapMeantForIt() const {
    const UITouch* touch = GetWorld().Service<UISystem>().CurrentTouch();
    const double since = (touch ? touch->downTime : GetWorld().Clock().unscaledTime) - _beganAt;
    return since > Moment && (_calmAt >= _beganAt || since > Insistence);
}

void SpeechManager::Hide() {
    const Ref<Speech> speech = _curSpeech;
    if (!speech) return;
    _silentSince = GetWorld().Clock().unscaledTime;
    // Cleared before OnFinished, so that a Show from within the callback spawns a box of its own
    // instead of refilling the one about to be despawned. With DontDespawn it stays current, and
    // that Show refills it.
    if (!speech->DontDespawn()) _curSpeech = nullptr;
    speech->OnFinished();  // it may bring the next one, which takes the present one's place
    // Tested again because the callback may have destroyed the box. One that is still current is
    // kept.
    if (speech && speech != _curSpeech) UISpawnPool::Despawn(&speech->Object());
}

void SpeechManager::OnUpdate() {
    const bool hasFought = Stage::CurrentMode().IsPlayed();
    // Outside a played mode this follows the clock at each update, so only the first second of a
    // talk is closed to taps. In a played one it stands still until the fingers have rested for
    // more than 1.2 seconds.
    if (!hasFought || FingersRestFor(GetWorld()) > FingersCalm) _calmAt = GetWorld().Clock().unscaledTime;
    if (_curSpeech && !_curSpeech->Process(GetWorld().Clock().delta)) Hide();
}

// ---- the box ----

void Speech::Show(const SpeechParam& param, Callback callback) {
    _finishCallback = std::move(callback);
    _dontDespawn = param.dontDespawn;
    _waitForInput = param.waitForInput;
    if (btnJump) btnJump->SetActive(param.clickToNext);
    // An index outside the list, such as -1, switches all backgrounds off.
    for (size_t i = 0; i < bgTextures.size(); ++i)
        if (bgTextures[i]) bgTextures[i]->SetActive(int32_t(i) == param.bgTextureType);
    // ModelNoSideKick shares the layout of Model. Only this local changes: param keeps its type,
    // so showSpeaker can still tell the two apart.
    const SpeechType type = param.type == SpeechType::ModelNoSideKick ? SpeechType::Model : param.type;
    for (const auto& context : speechContexts) {
        if (!context) continue;
        context->Object().SetActive(context->speechType == type);
        if (context->speechType == type) _curContext = context;
    }
    if (_curContext) _curContext->Reset(param);
}
// False without a context, so the manager closes such a box at its next update and the callback is
// still heard.
bool Speech::Process(float deltaTime) { return _curContext && _curContext->Process(deltaTime); }
void Speech::OnClick() {
    if (_curContext && SpeechManager::Instance().IsTapMeantForIt()) _curContext->OnSpeechClicked(closeSound);
}

void Speech::OnFinished() {
    if (_curContext) _curContext->OnFinished();
    // Blocks input for a moment only after a speech that waited for a tap and gives up its box;
    // between lines that keep the box, taps go on.
    if (!_dontDespawn && _waitForInput && uiBlockSec > 0) UIBlockerManager::BlockForSeconds(uiBlockSec);
    // Comes last, since the callback may call Show on this very box. Emptying the member first
    // makes each callback heard once and leaves alone the one that such a Show stores.
    if (const Callback callback = std::exchange(_finishCallback, nullptr)) callback(*this);
}
void Speech::StopSpeechRelatedCoroutines() {
    for (RoutineHandle& routine : std::exchange(_speechRelatedCoroutines, {})) routine.Stop();
}

Routine Speech::PlayAudioAfterVoiceStop(Ptr<SoundHandle> voice) {
    if (endOfSpeechAudio.empty() || endOfSpeechAudioVolume <= 0) co_return;
    // A missing voice counts as one that has ended, so then only the delay is waited for.
    co_await Until([voice] { return !voice || !voice->IsPlaying(); });
    co_await Seconds(endOfSpeechAudioDelay);
    SoundManager::Instance().Play2D(endOfSpeechAudio, false, endOfSpeechAudioVolume);
}

// ---- a layout ----

SpeechContext::~SpeechContext() = default;

void SpeechContext::OnCreate() {
    if (labelText)
        labelText->Typed.Add(this, [this] {
            UISoundTable::StopLoop(UISoundType::Typing);
            if (_behaviour) _behaviour->OnTypewriterEffectFinished(*this);
        });
}

void SpeechContext::Reset(const SpeechParam& param) {
    // Chosen anew for each speech, so no state is carried over from the last one, and a cutscene
    // that starts meanwhile matters only from the next Reset on.
    if (CutsceneEventManager::IsPlaying()) _behaviour = std::make_unique<SpeechContextBehaviour_Cutscene>();
    else _behaviour = std::make_unique<SpeechContextBehaviour_Normal>();
    SetPortrait(param);
    SetName(param);
    _visibleDuration = param.duration;
    _waitForInput = param.waitForInput;
    _clickToNext = param.clickToNext;
    _dontUseAutoJump = param.dontUseAutoJump;
    _autoHideWhenPlayingVoice = param.autoHideWhenPlayingVoice;
    _waitForMoveToNextPage = _waitForEndVoice = false;

    constexpr std::string_view AutoPaging = "/ap/";
    String text = Localizer::LT(param.localKey);
    _autoPaging = text.View().starts_with(AutoPaging);
    // The mark is cut off before the text is split, so it neither shows nor takes up room:
    // "/ap/Hello" becomes "Hello" with _autoPaging on.
    if (_autoPaging) text = text.View().substr(AutoPaging.size());
    _msgList = TextPages::Split(*labelText, text, maxLine);
    _voiceHandle = VoicePlayer::Instance().Play(VoiceLayer::Speech, param.localKey);
    // A line with a voice doesn't page by itself, even if marked for it.
    if (_voiceHandle) _autoPaging = false;
    // Last, because the behaviour gets the context itself and may read the pages, flags and voice
    // set above.
    _behaviour->SetText(*this, 0);
}

void SpeechContext::SetPortrait(const SpeechParam& param) {
    const bool showsFace =
        param.type == SpeechType::Model || param.type == SpeechType::ModelMini || param.type == SpeechType::ModelNoSideKick;
    if (knownSpeakerState) knownSpeakerState->SetActive(!param.isUnknownSpeaker);
    if (unknownSpeakerState) unknownSpeakerState->SetActive(param.isUnknownSpeaker);
    // The hook may be unset and is asked only for the three model types. If it answers true, the
    // speaker is shown by other means and the flat picture stays off; otherwise the picture of
    // race and costume stands in.
    const bool isAlive = showsFace && showSpeaker && showSpeaker(Object(), param);
    if (!texturePortrait) return;
    texturePortrait->Object().SetActive(showsFace && !isAlive);
    if (showsFace && !isAlive) texturePortrait->SetPicture(PortraitTable::Instance().GetTexture(param.race, param.costume));
}

void SpeechContext::SetName(const SpeechParam& param) {
    if (!labelName) return;
    const auto trimmed = [](std::string_view text) {
        const size_t from = text.find_first_not_of(' '), to = text.find_last_not_of(' ');
        return from == std::string_view::npos ? String(Empty) : String(text.substr(from, to - from + 1));
    };
    // An empty custom name falls back on the race; one that is a known key is localized, and any
    // other is shown as written.
    const String name = param.customActorName.empty()                ? ActorDescTool::GetActorName(param.race)
                        : Localizer::Contains(param.customActorName) ? Localizer::LT(param.customActorName)
                                                                     : param.customActorName;
    // "Knight // of Dawn" gives "Knight" and "of Dawn". Without the mark cut is npos: the first
    // label gets the whole name and the second is hidden.
    const size_t cut = name.View().find("//");
    labelName->SetText(trimmed(name.View().substr(0, cut)));
    if (!labelName2) return;
    labelName2->Object().SetActive(cut != std::string_view::npos);
    if (cut != std::string_view::npos) labelName2->SetText(trimmed(name.View().substr(cut + 2)));
}

bool SpeechContext::Process(float deltaTime) { return _behaviour && _behaviour->Process(*this, deltaTime); }
void SpeechContext::OnSpeechClicked(UISoundType nextSound) {
    if (_behaviour) _behaviour->OnSpeechClicked(*this, nextSound);
}
void SpeechContext::OnFinished() {
    // Needed here as well as in the Typed handler, for a speech may end before its text is typed
    // out.
    UISoundTable::StopLoop(UISoundType::Typing);
    // The behaviour hears of the end while _voiceHandle is still set; only then is the handle
    // dropped and the routines stopped.
    if (_behaviour) _behaviour->OnFinished(*this);
    _voiceHandle = nullptr;
    GetSpeech().StopSpeechRelatedCoroutines();
}

void SpeechContext::StopVoice() {
    if (!_voiceHandle || !_voiceHandle->IsPlaying()) return;
    // The handle is emptied before the voice stops, so a WaitForEndVoice still under way sees that
    // its voice is no longer the current one.
    std::exchange(_voiceHandle, nullptr)->Stop();
    _waitForEndVoice = false;
    GetSpeech().StopSpeechRelatedCoroutines();
}
// Waits for the voice that is current at the start, then for a delay, and tells the behaviour. It
// holds that voice itself and compares it with _voiceHandle after each wait: if StopVoice,
// OnFinished or a new Reset has changed the handle, it ends silently, so an old voice can't move a
// newer speech on.
Routine SpeechContext::WaitForEndVoice() {
    _waitForEndVoice = true;
    const Ptr<SoundHandle> voice = _voiceHandle;
    co_await Until([this, voice] { return voice != _voiceHandle || !voice || (_waitForEndVoice && !voice->IsPlaying()); });
    if (voice != _voiceHandle || !voice) co_return;
    co_await Seconds(CutsceneDescTool::GetVoiceDelay());
    if (voice != _voiceHandle) co_return;
    // Cleared before the behaviour is told, so it finds the wait already over.
    _waitForEndVoice = false;
    _behaviour->OnWaitForEndVoice(*this);
}

static const Fills clears([] {
    // Lets the camera ask whether a speech is showing. HasInstance comes first, so Instance()
    // isn't reached while there is no manager.
    CameraContext::isTold = [] { return SpeechManager::HasInstance() && SpeechManager::Instance().IsShowing(); };
});

}  // namespace game
