#pragma once

#include "engine/base/Hook.h"

namespace Arena::Protocol {
class ActorInfo;
}

namespace game {

class IActor;
class NetworkService;

/// Makes a fighter of what a live server tells of him. Every such fighter comes this way, so all machines have the same one.
struct NetworkActorBuilder {
    /// In place of whoever had his number. `firstCreated`: he makes an entrance. Null when there is no stage, or nothing to make him of.
    static IActor* Build(const ::Arena::Protocol::ActorInfo& info, NetworkService& service, bool firstCreated);
    /// What he has left on the ground goes on: once everybody is there with whom it may go.
    static void MakeAreas(const ::Arena::Protocol::ActorInfo& info, const NetworkService& service, IActor& actor);
    /// Takes him out at once, so that his number and his place in the company are free.
    static void Remove(IActor& actor);
    /// All whom this line has brought; null: those of every line.
    static void RemoveAll(const NetworkService* service);

    /// Some company's hero is there, for whoever remembers whom the player has met.
    static inline Hook<void(IActor&)> met{"NetworkActorBuilder::met", "the yard"};
};

}  // namespace game
