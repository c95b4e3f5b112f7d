#pragma once

#include "battle/rules/actor/AnimationState.h"
#include "engine/object/Component.h"

namespace engine {
class Figure;
struct Model;
struct ModelState;
}  // namespace engine

namespace game {

/// What battles have to know of a model: its body, its pace, and the states that it has. It stands beside the model's Figure.
class ModelData : public Component {
    COMPONENT(ModelData, Component)
public:
    String modelName;
    float scale = 1;
    float radius = 0.5f, height = 1.75f;
    float moveSpeed = 2.5f;
    float attackDelay = 0.9f;
    float turnSpeed = 720;
    bool shakeOnHited = true, large = false;
    int32_t impactSound = -1;

    float colliderWeight = 1, pickingColliderWeight = 1;  // shares of the radius

    /// The body that blows and areas meet, and the one that fingers do. Both stay as they are when the model's size changes later.
    void SetupColliders();
    void DisableColliders();
    /// The spine that blows aim at; null for what has none.
    GameObject* Spine() const { return Bone("Bone001 Spine"); }
    /// Any that others follow, where it is now.
    GameObject* Bone(std::string_view name) const;
    bool HasState(AnimationStateType type) const;
    float GetAnimationLength(AnimationStateType type) const;  // seconds; 0 for a state that it hasn't
    float GetRoundLength(AnimationStateType type) const;      // after which it begins anew; 0 for one that is played once
    float GetAnimationSpeed(AnimationStateType type) const;   // 1 for a state that it hasn't
    bool IsMovable(AnimationStateType type) const;
    /// Only skills say so: whatever else he does gives way by itself.
    bool IsInterruptable(AnimationStateType type) const;

private:
    bool disableColliders = false;
    const ModelState* Find(AnimationStateType type) const;

    // Which states the figure has: asked for in every step of a battle.
    mutable Ref<Figure> figure;
    mutable const Model* known = nullptr;
    mutable PerState<const ModelState*> states;
};

}  // namespace game
