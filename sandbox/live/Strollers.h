#pragma once

#include <span>
#include <vector>

#include "engine/base/Func.h"
#include "engine/base/Math.h"
#include "engine/base/String.h"

namespace game {

namespace Arena::Virtual {
class World;
}

/// The road's companies in a channel of the yard, or in their house's: they stroll from one fire to the next, and sometimes show a medal.
/// Others come each hour.
class Strollers {
public:
    /// Where people stand about. Whoever stops there is that far from its middle.
    struct Place {
        float x, z, around;
        bool isFire = false;
    };
    using Expected = Func<List<String>(int64_t now)>;  // who is there, by their teams

    Strollers(Arena::Virtual::World& world, std::span<const Place> places, Expected expected)
        : world(world), places(places), expected(std::move(expected)) {}
    void Step(int64_t now);
    /// Of all who stroll there.
    String houseName = Empty;
    /// The house's yard, once it is known: not all have their middle free.
    void ComeTo(int32_t square);

    /// How far the next of those who stand there is from a spot, but for one of them, as it looks from the yard's front.
    static float RoomAt(const Arena::Virtual::World& world, Vec2 spot, int32_t but = 0);
    /// So much leaves room for what they carry, too.
    static constexpr float Room = 3.2f;

    static const std::span<const Place> InCommonYard, InHouse;

private:
    struct Stroller {
        String teamId;
        int32_t actor = 0, place = 0;
        Vec2 spot = {};
        int64_t next = 0;  // when he goes on
    };
    void Change(int64_t now);
    void Add(const String& teamId);
    void GoOn(Stroller& stroller, int64_t now);
    /// A spot at the first place from there on where he has room; the one with the most, when all are taken.
    void FindRoom(Stroller& stroller, int32_t from) const;

    Arena::Virtual::World& world;
    std::span<const Place> places;
    const Expected expected;
    std::vector<Stroller> all;
    int32_t lastNumber = 0;
    int64_t hour = -1;
};

}  // namespace game
