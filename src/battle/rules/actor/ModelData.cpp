/*
 * Gives a model's body its colliders and answers what its animation states allow. State questions
 * go through one table, refilled whenever the figure shows another model. Missing states yield
 * neutral answers, so callers needn't check first.
 */
#include "battle/rules/actor/ModelData.h"

#include "core/VantorHelper.h"
#include "engine/model/Figure.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"

namespace game {

MEMBERS(ModelData, modelName, scale, radius, height, moveSpeed, attackDelay, turnSpeed, shakeOnHited, large, impactSound, colliderWeight,
        pickingColliderWeight)

void ModelData::SetupColliders() {
    const auto setup = [this](GameObject& object, float weight) {
        Collider& body = object.GetOrAdd<Collider>();
        // Sizes are divided by the scale, which mustn't be 0, to cancel the object's own. At scale
        // 2, height 1.75 and radius 0.5 give a centre at 0.4375 and a length of 1.375.
        body.SetCapsule({0, height * 0.5f / scale, 0}, radius * weight / scale, (height + 2 * radius) / scale);
        body.SetEnabled(!disableColliders);
    };
    setup(Object(), colliderWeight);
    // An existing box is used again, so a second call resizes it and adds no other.
    GameObject* box = Object().Find("PickingBox");
    if (!box) {
        box = &GetWorld().Create("PickingBox", &Object());
        box->SetLayer(LayerPicking);
    }
    setup(*box, pickingColliderWeight);
}
void ModelData::DisableColliders() {
    // Remembered, so that a later SetupColliders doesn't switch them on again.
    disableColliders = true;
    for (const auto& component : Object().Components())
        if (auto* collider = dynamic_cast<Collider*>(component.get())) collider->SetEnabled(false);
}

GameObject* ModelData::Bone(std::string_view name) const {
    // Bones are placed first, or the caller would get a position from an earlier pose.
    if (Figure* figure = Object().Get<Figure>()) figure->PlaceBones();
    return Object().FindDeep(name);
}

const ModelState* ModelData::Find(AnimationStateType type) const {
    if (!figure || figure->IsDying()) figure = Object().Get<Figure>();
    const Model* model = figure ? figure->GetModel() : nullptr;
    // The table points into the model's own states, so it must be refilled when the model changes.
    // States that the model lacks are stored as null.
    if (known != model) {
        known = model;
        states.Fill([model](AnimationStateType type) {
            const int state = model && type != AnimationStateType::None ? model->FindState(AnimationStateUtility::Str(type)) : -1;
            return state < 0 ? nullptr : &model->states[size_t(state)];
        });
    }
    return states[type];
}
bool ModelData::HasState(AnimationStateType type) const { return Find(type) != nullptr; }
float ModelData::GetAnimationLength(AnimationStateType type) const {
    const ModelState* state = Find(type);
    return state ? state->length : 0;
}
float ModelData::GetRoundLength(AnimationStateType type) const {
    const ModelState* state = Find(type);
    // A state that doesn't loop gives 0 here, though GetAnimationLength still tells its length.
    return state && state->loop ? state->length : 0;
}
float ModelData::GetAnimationSpeed(AnimationStateType type) const {
    const ModelState* state = Find(type);
    return state ? state->speed : 1;
}
bool ModelData::IsMovable(AnimationStateType type) const {
    // Moving states pass without a look at the model; others need its movable mark.
    if (AnimationStateUtility::IsMovingState(type)) return true;
    const ModelState* state = Find(type);
    return state && state->movable;
}
bool ModelData::IsInterruptable(AnimationStateType type) const {
    const ModelState* state = AnimationStateUtility::IsSkillState(type) ? Find(type) : nullptr;
    return state && state->interruptable;
}

}  // namespace game
