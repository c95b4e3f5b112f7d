#pragma once

#include "battle/rules/actor/AnimationState.h"

namespace engine {
class GameObject;
}

namespace game {

/// She stands in her tent, behind her table and behind the cards.
struct Orrela {
    /// The eyes of her stage: on herself, on the cushion beside her, and on her with room for cards.
    enum Camera : int32_t { OnHer, OnCushion, BesideCards };

    /// Greets once she is there.
    static void Enter(Camera camera, AnimationStateType greeting);
    static void LookThrough(Camera camera);
    /// One of hers, on the table, with all due ceremony.
    static void TurnCard();
    /// A lump of Amber on the cushion. Something is asleep in it. Null while there is no stage.
    static engine::GameObject* LayAmber();
    static void BurstAmber();
    static void Leave();
};

}  // namespace game
