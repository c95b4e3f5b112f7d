#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"
#include "engine/object/Ease.h"
#include "engine/object/Tween.h"

namespace game {

/// Lets all figures below its object glow, more and less, without end: by itself, or when a trigger of the stage says so.
class EmissionController : public Component {
    COMPONENT(EmissionController, Component)
public:
    struct Animation {
        String name;
        float from = 0, to = 1, time = 1;  // seconds from one to the other
        Ease tween = Ease::InOutSine;
        bool playOnStart = false;
        static const RecordType Type;
    };
    List<Animation> animations = Empty;

    const Animation* FindAnimation(const String& aniName) const;
    /// In place of what plays. False: there is none of that name, and all stays as it is.
    bool Play(const String& aniName);

protected:
    void OnStart() override;

private:
    TweenHandle _animDescr;
};

/// Scenery that does the same for ever.
class SimpleAnimatedStageObject : public Component {
    COMPONENT(SimpleAnimatedStageObject, Component)
public:
    String initialState;
    bool randomInitialTime = false;  // so that copies don't move in step

protected:
    void OnStart() override;
};

}  // namespace game
