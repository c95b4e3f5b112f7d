#pragma once

#include "battle/rules/actor/GameModeType.h"
#include "engine/object/GameObject.h"

namespace game {

class Character;

/// A stage on which nobody fights: people walk about, and the player leads his own hero by hand.
struct YardStage {
    /// Anew, with nobody there yet.
    static void Open(GameModeType mode, Component& screen, const Ref<GameObject>& stick);
    /// On the stage that is there. The stick is seen by whoever leads by one. `leads`: there is somebody to be led.
    static void Lead(Component& screen, const Ref<GameObject>& stick, bool leads);
    /// Everybody goes.
    static void Close(const Component& screen);

    /// Where no server brings anybody, the player's hero walks alone.
    static Character* AddOwnHero();
};

}  // namespace game
