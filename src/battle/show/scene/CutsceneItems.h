#pragma once

#include "battle/show/speech/Narration.h"
#include "battle/show/speech/Speech.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "engine/timeline/Items.h"

// What scenes of the story can do beside what every timeline can.

namespace game {

class PoolingEffect;

/// Somebody says something. While he waits for the player's touch, the scene waits, too.
class ShowSpeechAction : public TimelineAction {
    COMPONENT(ShowSpeechAction, TimelineAction)
public:
    bool waitForInput = true;
    void Fire(Timeline& timeline) override;
    void Stopped(Timeline&) override { reading.Stop(); }
    bool Lasts() const override { return false; }

private:
    Routine GoOnWhenRead();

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

/// A sound of the game.
class PlaySoundEvent : public TimelineItem {
    COMPONENT(PlaySoundEvent, TimelineItem)
public:
    void Fire(Timeline&) override;
    bool Lasts() const override { return false; }

private:
    String clip;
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

/// The game runs slower or faster, until the scene is over.
class TimeControlEvent : public TimelineItem {
    COMPONENT(TimeControlEvent, TimelineItem)
public:
    void Fire(Timeline&) override;
    void Reverse(Timeline& timeline) override { Stopped(timeline); }
    void Stopped(Timeline&) override;

private:
    float TimeScale = 1;
};

}  // namespace game
