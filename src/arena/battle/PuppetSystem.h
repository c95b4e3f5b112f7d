#pragma once

#include "battle/rules/actor/IActor.h"
#include "engine/base/Hook.h"

namespace game {

namespace ArenaNet {
struct OpenRoom;
}

/// Marks a figure in the yard that stands for an open room: it looks like whoever has opened it, and does nothing.
class PuppetSystem : public ActorSystem {
public:
    void InitGame(const String& gameId) { _gameId = gameId; }
    const String& GameId() const { return _gameId; }

    /// Null for everybody else.
    static const PuppetSystem* Of(const IActor& actor) {
        return actor.ActorType == ActorType::Puppet ? actor.FindSystem<PuppetSystem>() : nullptr;
    }
    /// Somewhere around the yard's middle, with his face to whoever looks. Null when there is nothing to make him of.
    static IActor* Build(const ArenaNet::OpenRoom& room);
    /// He leaves as he has come.
    static void Remove(IActor& puppet);

    /// What is written over him.
    static inline Hook<void(IActor&, const ArenaNet::OpenRoom&)> showBalloon{"PuppetSystem::showBalloon", "the yard"};

private:
    String _gameId;
};

}  // namespace game
