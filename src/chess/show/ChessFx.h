#pragma once

#include <vector>

#include "core/Game.h"
#include "data/tables/ChessAnimatorDataTable.h"
#include "engine/object/GameObject.h"

namespace game {

class ChessActorBody;

/// The effects of skills: each ends when its time is over, and some fly and burst where they arrive.
class ChessFxManager {
public:
    ~ChessFxManager() { Clear(); }
    /// At the piece, at those whom it means, or amid them.
    void Emit(const ChessFxData& fx, ChessActorBody& self);
    void Advance(float dt);
    void Clear();

private:
    struct Fx {
        Ref<GameObject> object;
        ChessFxData data;
        Vec3 from, to;
        float elapsed = 0, duration = 0;
        enum class Move : uint8_t { Idle, Moving, Arrived } move = Move::Idle;
    };
    void Add(const ChessFxData& fx, ChessActorBody& self, ChessActorBody* target, Vec3 middle);
    bool Step(Fx& fx, float dt);  // false: it is over
    void Burst(const Fx& fx);
    std::vector<Fx> _fxs;
};

}  // namespace game
