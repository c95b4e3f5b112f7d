#pragma once

#include "battle/rules/actor/IActor.h"
#include "engine/object/World.h"

namespace game {

/// An actor that stands, falls and gets up, without a model.
class Fighter : public IActor {
    COMPONENT(Fighter, IActor)
public:
    bool IsDead() const override { return dead; }
    void Dead(IActor* killer) override {
        dead = true;
        Events().Died(*this, killer);
    }
    void Revive(float) override {
        dead = false;
        Events().Revived(*this);
    }
    void DestroyActor(float) override { GetWorld().Destroy(Object()); }
    bool dead = false;
};

}  // namespace game
