#pragma once

#include <memory>
#include <vector>

#include "battle/rules/stage/BattleResult.h"
#include "core/Game.h"
#include "data/LayoutRecords.h"
#include "engine/app/Application.h"
#include "engine/object/Ref.h"
#include "engine/render/Renderer.h"

namespace game {

class Character;
class IActor;

/// Rows, figures and actions so plain that every blow can be reckoned by hand, whatever the authors change:
/// heroes (races 3, 4, 5, 9) have 1,000 health and strike an enemy for 150; enemies (10001) have 600 and strike for 25;
/// one of 10002 fells a hero at a blow. 20003 is a chest.
class PlainContent {
public:
    /// Heroes have so many times their stamina, and the weakest blow is so many percent of the strongest.
    explicit PlainContent(float stamina = 1, int32_t weakestBlow = 100);
    ~PlainContent();
};

/// An empty field on which time goes in fixed steps. Needs a PlainContent. One at a time.
class PlainField {
public:
    explicit PlainField(int32_t seed);
    ~PlainField();

    Character& Add(int32_t race, TeamFlagType side, Vec3 place, bool useAI = true);
    void Begin();
    void Step();
    void Frame(float seconds) { app.Frame(seconds); }
    BattleResult Result() const;

private:
    std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Application app{*renderer};
};

/// Five heroes against five, each side by itself.
class LeagueBattle {
public:
    explicit LeagueBattle(int32_t seed);

    void Step();
    int Steps() const { return steps; }
    BattleResult Result() const { return field.Result(); }
    /// Of everything that play depends on, after each step. Equal battles have equal ones, on every machine.
    uint64_t Hash() const { return hash; }

private:
    template <class T>
    void Fold(T value) {
        const auto* bytes = reinterpret_cast<const uint8_t*>(&value);
        for (size_t i = 0; i < sizeof value; ++i) hash = (hash ^ bytes[i]) * 0x100000001b3u;
    }
    void FoldAll();

    uint64_t hash = 0xcbf29ce484222325u;
    int steps = 0;
    PlainField field;
    std::vector<Ref<IActor>> fighters;  // in the order of coming
};

}  // namespace game
