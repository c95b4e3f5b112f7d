#pragma once

#include "battle/rules/actor/GameModeType.h"
#include "engine/base/Ptr.h"

namespace game {

class Character;
class IActor;
struct ActorSchema;

/// A stage on which nobody fights: people walk about, and the player leads his own hero by hand.
struct YardStage {
    static void Open(GameModeType mode);
    static void Close();

    /// The player's, as the yard's server has brought him. Null: he isn't there (yet).
    static IActor* OwnHero();
    /// Where no server brings anybody, he walks alone.
    static Character* AddOwnHero();
};

}  // namespace game
