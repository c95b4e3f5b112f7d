#pragma once

#include <vector>

#include "engine/base/String.h"

namespace game {

namespace Arena::Virtual {
class World;
}

/// The road's companies in a channel of the yard: they stroll from one fire to the next, and sometimes show a medal. Others come each hour.
class Strollers {
public:
    Strollers(Arena::Virtual::World& world, int32_t channel) : world(world), channel(channel) {}
    void Step(int64_t now);
    /// Whether that company is in a channel at this hour.
    static bool IsOut(const String& teamId, int64_t now);

private:
    struct Stroller {
        String teamId;
        int32_t number = 0, actor = 0, place = 0;
        int64_t next = 0;  // when he goes on
    };
    void Change(int64_t hour);
    void Add(const String& teamId);
    void GoOn(Stroller& stroller, int64_t now);

    Arena::Virtual::World& world;
    const int32_t channel;
    std::vector<Stroller> all;
    int32_t lastNumber = 0;
    int64_t hour = -1;
};

}  // namespace game
