#pragma once

#include "core/Game.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Func.h"
#include "engine/base/Math.h"

namespace game {

/// A place that an ambience comes from.
class Ambience3DPoint : public Component {
    COMPONENT(Ambience3DPoint, Component)
};

/// Sound of a brook, a mill, a fire: one source that is heard from several places at once, as loud and from as far left or right as they
/// lie from where the player looks. The source stands on an object of its own, as it moves with the hero.
class Ambience3D : public Component {
    COMPONENT(Ambience3D, Component)
public:
    struct Hearer {
        Vec3 center;        // what the camera looks at
        Vec3 right;         // of the camera
        Vec3 controlActor;  // where the player's hero stands
    };
    /// Null while there is no camera or no hero, and then nothing is heard. Set by whoever has them.
    static inline Func<const Hearer*()> findHearer;

    AudioSource* Audio();
    void Init();
    void OnUpdateAmbience();  // by the background sound, once a frame while its category plays
    void GetVolume(const Hearer& hearer, float& left, float& right);

private:
    float factor = 1;  // set by the template: how loud every point is
    List<Ref<Ambience3DPoint>> _points;

    Ref<AudioSource> _AudioSource;
    bool _isStarted = false;
};

}  // namespace game
