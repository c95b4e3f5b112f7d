#pragma once

#include <memory>

#include "battle/rules/stage/Stage.h"
#include "engine/app/Application.h"
#include "engine/object/Asset.h"
#include "engine/render/Renderer.h"

namespace engine {
struct Model;
}

namespace game {

/// The rows, figures and minds of the authors' own sources, for as long as it lives.
class BattleContent {
public:
    BattleContent();
    ~BattleContent();

    /// Puts one of the places for battles, as the content tool names them, into the world.
    static void AddGround(World& world, const char* name);
};

struct BattleViewParam;

/// A new player's heroes fight a stage by themselves, in fixed steps. Needs a BattleContent. One at a time.
class BattleRunner {
public:
    /// Any battle, as a screen would begin it, on one of the places that the content tool makes.
    /// `level`: a new player's heroes come, too; 0: the battle brings its own; below 0: they come as they are.
    BattleRunner(const Ptr<BattleViewParam>& battle, const char* ground, int32_t level = 0);
    /// `ground`: of the places for battles, as the content tool names them.
    /// `level`: of the heroes; 0: as they begin.
    /// `isLed`: the first is the player's, who lays his hands in his lap.
    BattleRunner(int32_t stageId, int32_t seed, const char* ground = "Yard", int32_t level = 0, bool isLed = false);
    ~BattleRunner();

    /// Before the first step: as if their gear made them, together, as strong as that.
    void Equip(int32_t battlePower);
    /// As strong as players are advised to be for this stage.
    void EquipAsAdvised(float share = 1);

    /// One step of the battle and nothing else.
    void Step();
    /// A frame of the whole application, as a player has it.
    void Frame(float seconds) { app.Frame(seconds); }

    BattleResult Result() const { return Stage::Instance()->Result(); }  // None: it goes on
    float Seconds() const;                                               // of the battle, so far
    /// Of everybody's health and place in each step, and of every blow and death, until the end. Equal battles have equal ones.
    uint64_t Hash() const { return hash; }

private:
    bool IsOver() const { return Result() != BattleResult::None; }  // a frame's last steps may come after the end
    void Begin(int32_t stageId, const char* ground, int32_t level, bool isLed);
    void Prepare(const char* ground);
    void BringHeroes(int32_t level, bool isLed);
    void Fold(const void* bytes, size_t size);
    template <class T>
    void Fold(const T& value) {
        Fold(&value, sizeof value);
    }
    void FoldActors();

    uint64_t hash = 14695981039346656037u;
    int steps = 0;
    std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Application app{*renderer};
};

}  // namespace game
