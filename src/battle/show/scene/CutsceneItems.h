#pragma once

#include "battle/show/speech/Narration.h"
#include "battle/show/speech/Speech.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "engine/timeline/Items.h"
#include "engine/ui/UISprite.h"

// What scenes of the story can do beside what every timeline can.

namespace game {

class CutsceneCamera;
class CutsceneTargetViewer;
class IActor;
class PoolingEffect;
class SoundHandle;

/// Somebody says something. While he waits for the player's touch, the scene waits, too.
class ShowSpeechAction : public TimelineAction {
    COMPONENT(ShowSpeechAction, TimelineAction)
public:
    bool waitForInput = true;
    void Fire(Timeline& timeline) override;
    void Stopped(Timeline&) override { reading.Stop(); }
    bool Lasts() const override { return false; }
    bool IsSaidBy(const GameObject& figure) const { return speaker == &figure; }

private:
    /// `then`: when it has been read, unless the scene is over by then.
    void Say(Timeline& timeline, const String& key, Func<void(Timeline&)> then);
    SpeechParam MakeParam(const String& key) const;
    static Routine GoOnWhenRead(String key);

    SpeechType speechType = SpeechType::ModelMini;
    int32_t raceType = 0;     // with the costume
    Ref<GameObject> speaker;  // in the scene: the box points at him
    String customName, msg;
    bool goesOn = false;  // by itself, once there was time to read it
    String animationStateName = "nstay1", facialName = Empty;
    bool isUnknownSpeaker = false, clickToNext = false, dontUseAutoJump = false;
    RoutineHandle reading;
};

class ShowNarrationEvent : public TimelineItem {
    COMPONENT(ShowNarrationEvent, TimelineItem)
public:
    void Fire(Timeline&) override;
    bool Lasts() const override { return false; }

private:
    Narration::Type narrationType = Narration::Type::Normal;
    String msg;
    float fadeInTime = 0.5f, keepTime = 0, fadeOutTime = 0.5f;  // 0: as long as it takes to read
};

class ShowSpeechBalloonEvent : public TimelineItem {
    COMPONENT(ShowSpeechBalloonEvent, TimelineItem)
public:
    void Fire(Timeline&) override;
    bool Lasts() const override { return false; }

private:
    SpeechBalloonBgType bgType = SpeechBalloonBgType::Normal;
    Ref<GameObject> target;
    String text;  // or, after "#", its key
    int32_t labelSize = 18;
    float duration = 0, widthOffset = 0, heightOffset = 0;
    bool hideBg = false;
    String atlasName, sprName;  // a picture in place of words
    float sprScale = 1;
};

class ShowScrollingTextEvent : public TimelineItem {
    COMPONENT(ShowScrollingTextEvent, TimelineItem)
public:
    void Fire(Timeline&) override;
    bool Lasts() const override { return false; }

private:
    String text;  // its key
    Vec2 range{-250, 200};
    float scrollSpeed = 50, fadeOutTime = 1, fadeInTime = 1, spawnDelay = 1;
};

/// A sound of the game. One that loops, as a scene's tune does, goes with the scene.
class PlaySoundEvent : public TimelineItem {
    COMPONENT(PlaySoundEvent, TimelineItem)
public:
    void Fire(Timeline&) override;
    void Stopped(Timeline&) override { FadeOut(); }
    bool Lasts() const override { return false; }

protected:
    void OnDestroy() override { FadeOut(); }

private:
    void FadeOut();

    String clip;
    bool loop = false;
    float volume = 1;
    Ptr<SoundHandle> looping;
};

/// What a figure's blow looks like, from the hand that deals it.
class ShowEffectEvent : public TimelineItem {
    COMPONENT(ShowEffectEvent, TimelineItem)
public:
    void Fire(Timeline&) override;
    void Stopped(Timeline&) override;
    bool Lasts() const override { return false; }

private:
    Ref<Figure> figure;
    String boneName, effect;
    Ref<PoolingEffect> shown;
};

/// The game runs slower or faster, until the next of them or the scene's end.
class TimeControlEvent : public TimelineItem {
    COMPONENT(TimeControlEvent, TimelineItem)
public:
    void Fire(Timeline& timeline) override;
    void Reverse(Timeline& timeline) override { Set(timeline, previousTimescale); }
    void Stopped(Timeline& timeline) override { Set(timeline, 1); }

private:
    static void Set(Timeline& timeline, float scale);

    float TimeScale = 1, previousTimescale = 1;
};

// ---- the company, and the camera ----

/// The player's own heroes go, or are there again.
class HidePlayerTeamEvent : public TimelineItem {
    COMPONENT(HidePlayerTeamEvent, TimelineItem)
public:
    void Fire(Timeline&) override { Show(false); }
    void Reverse(Timeline&) override { Show(true); }

protected:
    static void Show(bool isThere);
};
class ShowPlayerTeamEvent : public HidePlayerTeamEvent {
    COMPONENT(ShowPlayerTeamEvent, HidePlayerTeamEvent)
public:
    void Fire(Timeline&) override { Show(true); }
    void Reverse(Timeline&) override { Show(false); }
};

/// From where it looks now, the camera turns to somebody and keeps him in its middle ...
class AttachCutsceneCameraTarget : public TimelineItem {
    COMPONENT(AttachCutsceneCameraTarget, TimelineItem)
public:
    void Fire(Timeline&) override;

private:
    Ref<CutsceneTargetViewer> cutsceneTargetViewer;
    Ref<GameObject> attachTo;
    float interpolateTime = 0;
};
/// ... until it stays as it is, and the next picture can be taken from elsewhere.
class DetachCutsceneCameraTarget : public TimelineItem {
    COMPONENT(DetachCutsceneCameraTarget, TimelineItem)
public:
    void Fire(Timeline&) override;

private:
    Ref<CutsceneTargetViewer> cutsceneTargetViewer;
};

/// The camera trembles: it swells, stays, and dies away.
class CameraShakeEvent : public TimelineItem {
    COMPONENT(CameraShakeEvent, TimelineItem)
public:
    void Fire(Timeline&) override;
    bool Lasts() const override { return false; }

private:
    Ref<CutsceneCamera> cutsceneCamera;
    float intensity = 0, increaseTime = 0, keepTime = 0, decreaseTime = 0;
};

/// Other colours for all that is seen, whichever camera shows it.
class ColorCorrectionAction : public TimelineAction {
    COMPONENT(ColorCorrectionAction, TimelineAction)
public:
    void Fire(Timeline& timeline) override { Process(timeline, 0); }
    void Process(Timeline&, float seconds) override;
    void End(Timeline&) override { ShowOn(nullptr, 0); }
    void Stopped(Timeline& timeline) override { End(timeline); }
    bool Lasts() const override { return false; }

private:
    void ShowOn(SceneCamera* camera, float amount);

    AssetRef<TextureAsset> lutTexture;
    float blendAmount = 0;  // what is left of the picture's own colours, as everywhere
    float fadeInDuration = 0, fadeOutDuration = 0;
    Ref<SceneCamera> _prevCam;
};

// ---- fighters that play ----

/// What a fighter does. `actor`: his object, or one that holds him. Nothing happens without one.
class ActorItem : public TimelineItem {
    COMPONENT(ActorItem, TimelineItem)
protected:
    IActor* Who() const;

private:
    Ref<GameObject> actor;
};

/// Somebody comes out of nothing, or crumbles into it. A figure that doesn't fight does so, too, in the item's time.
class PlayActorDissolve : public TimelineAction {
    COMPONENT(PlayActorDissolve, TimelineAction)
public:
    void Fire(Timeline&) override;
    void Process(Timeline&, float seconds) override;

private:
    Ref<GameObject> actor;
    String dissolveName = "appear";
};

class ChangeStateCharacterEvent : public ActorItem {
    COMPONENT(ChangeStateCharacterEvent, ActorItem)
public:
    void Fire(Timeline&) override;
    /// From then on he stands, walks and lies as that state does.
    static void Enter(IActor& actor, const String& state, float speed, float normalizedTime);

private:
    float NormalizedAnimTime = -1;  // below 0: from its start, faded to
    float Speed = 1;
    String Name, FacialName;
    bool DestroyAfterDie = false;
    bool EffectOff = false;  // only the figure moves
};

/// One state after the other, each for its own length.
class ChangeCharacterStatesInSeq : public TimelineAction {
    COMPONENT(ChangeCharacterStatesInSeq, TimelineAction)
public:
    void Fire(Timeline&) override { _curOrder = -1; }
    void Process(Timeline&, float seconds) override;

private:
    Ref<GameObject> actor;
    List<String> animationNames;
    int32_t _curOrder = -1;
};

/// What can break below it flies apart: things of a stage, and figures that only stand there.
class BreakFracturedObjectEvent : public TimelineItem {
    COMPONENT(BreakFracturedObjectEvent, TimelineItem)
public:
    void Fire(Timeline&) override;

private:
    Ref<GameObject> fracturedObjectRoot;
    float explosionPower = 0;
};

}  // namespace game
