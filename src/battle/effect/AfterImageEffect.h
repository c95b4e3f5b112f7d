#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"
#include "engine/object/Ease.h"

namespace engine {
class Figure;
}

namespace game {

class IActor;

/// A ghost of one colour that stays behind in the pose that an actor had.
class AfterImageEffect : public Component {
    COMPONENT(AfterImageEffect, Component)
public:
    struct Look {
        Color color{1, 1, 1, 0.5f};
        float duration = 0.1f, fadeInDuration = 0.1f, fadeOutDuration = 0.1f;
        float scale = 1, scaleDuration = 0;  // to which it grows; 1: it stays as it is
        Ease scaleTweenType = Ease::Linear;
        Vec3 offset;
    };
    /// Null for an actor without a figure, and where nobody looks.
    static AfterImageEffect* Create(const IActor& actor, const Look& look);

protected:
    void OnUpdate() override;

private:
    Look _look;
    Ref<Figure> _figure;
    Vec3 _originalScale;
    float _elapsed = 0;
};

}  // namespace game
