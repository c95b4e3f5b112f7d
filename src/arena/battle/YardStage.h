#pragma once

#include "battle/rules/actor/GameModeType.h"

namespace game {

class Character;

/// A stage on which nobody fights: people walk about, and the player leads his own hero by hand.
struct YardStage {
    static void Open(GameModeType mode);
    static void Close();

    /// Where no server brings anybody, the player's hero walks alone.
    static Character* AddOwnHero();
};

}  // namespace game
