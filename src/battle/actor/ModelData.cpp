/*
 * Answers questions about an actor's model: where its spine bone is, which animation states it has
 * and how long they last. Both state queries rest on one lookup through the Figure of the same
 * object.
 */
#include "battle/actor/ModelData.h"

#include "engine/model/Figure.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(ModelData, modelName, scale, radius, height, moveSpeed, attackDelay, turnSpeed, shakeOnHited, large, impactSound)

GameObject* ModelData::Spine() const { return Object().FindDeep("Bone001 Spine"); }

const ModelState* ModelData::Find(AnimationStateType type) const {
    const Figure* figure = Object().Get<Figure>();
    const Model* model = figure ? figure->GetModel() : nullptr;
    // A missing figure, a missing model and None all end as -1, so callers get null, false or a
    // length of 0.
    const int state = model && type != AnimationStateType::None ? model->FindState(AnimationStateUtility::Str(type)) : -1;
    return state < 0 ? nullptr : &model->states[size_t(state)];
}
bool ModelData::HasState(AnimationStateType type) const { return Find(type) != nullptr; }
float ModelData::GetAnimationLength(AnimationStateType type) const {
    const ModelState* state = Find(type);
    return state ? state->length : 0;
}

}  // namespace game
