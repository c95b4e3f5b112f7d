#pragma once

#include <deque>
#include <vector>

#include "engine/base/Dict.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"

namespace engine {
struct FigureMeshes;
class Renderer;
class World;
}  // namespace engine

namespace game {

/// Gets ready what fighters and their actions look and sound like: made in the middle of a fight, it would hold the picture up.
class ActionPreload {
public:
    void Add(int32_t raceType, int32_t costumeType);
    /// Works for so long. False: there was nothing left to do.
    bool GoOn(World& world, Renderer& renderer, float seconds);

private:
    struct Who {
        int32_t race, costume;
    };
    struct Thing {
        String path;
        int32_t count;  // of an effect; a sound has none
    };
    void MakeFigure(const Who& who, World& world, Renderer& renderer);

    List<int64_t> _known;  // race and costume
    std::deque<Who> _waiting;
    std::deque<Thing> _things;  // of those who don't wait any more
    std::vector<Ptr<const FigureMeshes>> _figures;
    Dict<String, int32_t> _effects;  // how many of each there are
};

}  // namespace game
