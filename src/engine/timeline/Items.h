#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/base/List.h"
#include "engine/model/Figure.h"
#include "engine/timeline/Timeline.h"

namespace engine {

// What timelines can do by themselves. Games add kinds of their own.

/// An object comes or goes.
class ObjectItem : public TimelineItem {
    COMPONENT(ObjectItem, TimelineItem)
public:
    void Fire(Timeline&) override;
    void Reverse(Timeline&) override;

private:
    Ref<GameObject> target;
    bool active = true, wasActive = false;
};

/// The camera stands elsewhere, from one picture to the next. What carries it is moved, so that it can tremble by itself.
class ShotItem : public TimelineItem {
    COMPONENT(ShotItem, TimelineItem)
public:
    void Fire(Timeline&) override;

private:
    Ref<SceneCamera> camera;
    Ref<GameObject> arm;
    Vec3 eye, lookAt;
    float fieldOfView = 27;
};

/// Somebody goes along points, below what holds him, and looks where he goes; then he turns. Without points he only turns.
class MoveAction : public TimelineAction {
    COMPONENT(MoveAction, TimelineAction)
public:
    void Fire(Timeline&) override;
    void Process(Timeline&, float seconds) override;
    void Reverse(Timeline&) override;

private:
    Ref<GameObject> target;
    List<Vec3> points;
    float turnTo = 0;  // degrees
    Vec3 start;
    float startTurn = 0;
};

/// A figure does something.
class StateItem : public TimelineItem {
    COMPONENT(StateItem, TimelineItem)
public:
    void Fire(Timeline&) override;

private:
    Ref<Figure> figure;
    String state;
    float fade = 0.12f;  // seconds; 0: at once
    float at = 0;        // share of the state that has passed already
    String parameter;    // set, or not, with it: who lies down stays there while it is
    bool value = false;
};

class SoundItem : public TimelineItem {
    COMPONENT(SoundItem, TimelineItem)
public:
    void Fire(Timeline&) override;
    bool Lasts() const override { return false; }

private:
    AssetRef<AudioClip> sound;
    float volume = 1;
};

/// The light goes, until little more than what glows is seen, or comes back.
class LightAction : public TimelineAction {
    COMPONENT(LightAction, TimelineAction)
public:
    void Fire(Timeline&) override;
    void Process(Timeline&, float seconds) override;

private:
    Ref<GameObject> place;  // that has the light
    float from = 1, to = 0;
    Ref<SceneLighting> lighting;
    Color darks, brights;  // of the picture by full light
};

/// The camera trembles.
class ShakeAction : public TimelineAction {
    COMPONENT(ShakeAction, TimelineAction)
public:
    void Process(Timeline&, float seconds) override;
    void End(Timeline&) override;
    bool Lasts() const override { return false; }

private:
    Ref<GameObject> camera;
    float intensity = 0.05f;  // units
};

}  // namespace engine
