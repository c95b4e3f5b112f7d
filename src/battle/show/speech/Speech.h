#pragma once

#include <memory>

#include "core/Singleton.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Func.h"
#include "engine/object/Routine.h"
#include "sound/SoundHandle.h"

namespace engine {
class UILabel;
class UITexture;
}  // namespace engine

namespace game {

class SpeechContext;
class SpeechContextBehaviour;

enum class SpeechType : int32_t { Empty = -1, Model, ModelMini, NoPortraitAndModel, Portrait, ModelNoSideKick = 10 };
const EnumType* EnumNames(const SpeechType*);

/// Somebody says something, to be read across the whole screen.
struct SpeechParam {
    SpeechType type = SpeechType::Model;
    int32_t race = 0, costume = 0;
    String localKey;            // of the text, and of its recording
    float duration = 1;         // seconds, unless it waits
    bool waitForInput = false;  // a tap ends its last page
    String animationStateName = "nstay1", facialName = Empty;
    String customActorName;    // words or their key; behind "//" stands a second name
    bool dontDespawn = false;  // stays until the next one takes its place
    bool isUnknownSpeaker = false;
    int32_t bgTextureType = 0;
    bool clickToNext = false;
    bool dontUseAutoJump = false;  // a cutscene stays where it is
    bool autoHideWhenPlayingVoice = false;
};

/// The box at the screen's edge, in the layout that a speech asks for.
class Speech : public Component {
    COMPONENT(Speech, Component)
public:
    using Callback = Func<void(Speech&)>;

    void Show(const SpeechParam& param, Callback callback);
    /// False: it is over.
    bool Process(float deltaTime);
    void OnClick();
    void OnFinished();
    bool DontDespawn() const { return _dontDespawn; }
    SpeechContext* CurContext() const { return _curContext.Get(); }

    // ---- for the page logic: what runs for this speech ends with it ----
    void OnSpeechRelatedCoroutine(RoutineHandle routine) { _speechRelatedCoroutines.push_back(std::move(routine)); }
    void StopSpeechRelatedCoroutines();
    Routine PlayAudioAfterVoiceStop(Ptr<SoundHandle> voice);

private:
    UISoundType closeSound = UISoundType::ClickSub_4;
    float uiBlockSec = 0;
    List<Ref<SpeechContext>> speechContexts;
    List<Ref<GameObject>> bgTextures;
    Ref<GameObject> btnJump;
    String endOfSpeechAudio;  // a clip's name
    float endOfSpeechAudioDelay = 0, endOfSpeechAudioVolume = 0;

    bool _dontDespawn = false, _waitForInput = false;
    std::vector<RoutineHandle> _speechRelatedCoroutines;
    Callback _finishCallback;
    Ref<SpeechContext> _curContext;
};

/// One layout of the box: who speaks, and the pages of what he says.
class SpeechContext : public Component {
    COMPONENT(SpeechContext, Component)
public:
    ~SpeechContext() override;
    SpeechType speechType = SpeechType::Model;
    /// The speaker as a live figure, where the sheet has a place for one. Otherwise his portrait stands there.
    static inline Func<bool(GameObject& sheet, const SpeechParam&)> showSpeaker;

    void Reset(const SpeechParam& param);
    bool Process(float deltaTime);
    void OnSpeechClicked(UISoundType nextSound);
    void OnFinished();
    void StopVoice();
    Routine WaitForEndVoice();
    Speech& GetSpeech() const { return *Object().GetInParent<Speech>(); }

protected:
    void OnCreate() override;

private:
    friend class SpeechContextBehaviour;
    friend class SpeechContextBehaviour_Normal;
    friend class SpeechContextBehaviour_Cutscene;

    void SetPortrait(const SpeechParam& param);
    void SetName(const SpeechParam& param);

    Ref<GameObject> objArrow, knownSpeakerState, unknownSpeakerState;
    Ref<UITexture> texturePortrait;
    Ref<UILabel> labelName, labelName2, labelText;
    int32_t maxLine = 2;

    List<String> _msgList = Empty;
    int32_t _msgIdx = 0;
    bool _waitForInput = false, _typeWriterFinished = false, _clickToNext = false, _dontUseAutoJump = false;
    bool _waitForMoveToNextPage = false, _waitForEndVoice = false, _autoHideWhenPlayingVoice = false, _autoPaging = false;
    float _visibleDuration = 0, _autoMoveDelay = 0;
    Ptr<SoundHandle> _voiceHandle;
    std::unique_ptr<SpeechContextBehaviour> _behaviour;
};

/// Shows one speech at a time.
class SpeechManager : public Component, public Singleton<SpeechManager> {
    COMPONENT(SpeechManager, Component)
public:
    static constexpr const char* ObjectName = "~SpeechManager";

    /// Null without words or without a template; the callback then never hears.
    Speech* Show(const SpeechParam& param, Speech::Callback callback = nullptr);
    void Hide();
    void Hide(const Speech& speech) {
        if (&speech == _curSpeech.Get()) Hide();
    }
    bool IsShowing() const { return _curSpeech.Get() != nullptr; }
    /// Whoever was striking when the first word fell still taps, and means no page.
    bool IsTapMeantForIt() const;
    Speech* CurSpeech() const { return _curSpeech.Get(); }

protected:
    void OnUpdate() override;

private:
    Ref<Speech> _curSpeech;
    double _silentSince = -1e9, _beganAt = -1e9, _calmAt = -1e9;  // unscaled
};

}  // namespace game
