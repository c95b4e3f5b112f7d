#pragma once

namespace game {

class IActor;

/// Something that an actor does over time beside its animation: walk a path, fly through the air, charge a blow.
///
/// The actor's action system has at most one of each class (IActionSystem::Task) and advances those that are active, the latest
/// first, in every tick of the actor.
class ActionTask {
public:
    virtual ~ActionTask() = default;
    virtual bool IsActive() const = 0;
    virtual void Update(IActor& body, float seconds) = 0;
    /// At once, without whatever waits for the end.
    virtual void Stop() = 0;
};

}  // namespace game
