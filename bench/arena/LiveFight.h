#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Func.h"
#include "engine/base/Ptr.h"

namespace game {

struct ActorSchema;
namespace Arena::Virtual {
class Server;
}

/// A live battle of heroes who are all led by minds, so often as one likes: what measurements of them have in common.
struct LiveFight {
    int32_t won = 0, fell = 0;
    float seconds = 0;               // in which the boss has fallen, or would have at that rate
    double dealt = 0, suffered = 0;  // by the first side

    bool operator==(const LiveFight&) const = default;

    /// Adds up what the blows of the battle that goes on take.
    void Listen();

    /// Nobody wears anything: levels make him as strong as gear would.
    static Ptr<ActorSchema> HeroOf(int32_t race, int32_t power);

    /// One more, against a boss. The first `each` heroes are one's own, so are as many friends' each. Who has fallen gets up where that is
    /// free. `create` makes the game.
    void Raid(const std::vector<Ptr<ActorSchema>>& heroes, size_t each, int32_t seed, const Func<void(Arena::Virtual::Server&)>& create);
    /// One more, of two.
    void Duel(const Ptr<ActorSchema>& hero, const Ptr<ActorSchema>& rival, int32_t seed);
};

}  // namespace game
