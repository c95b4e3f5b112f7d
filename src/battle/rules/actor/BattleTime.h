#pragma once

#include <memory>
#include <tuple>

#include "core/MersenneTwister.h"
#include "core/Singleton.h"
#include "engine/base/PerWorld.h"
#include "engine/object/Event.h"

namespace game {

class ActorParameterBase;
class IActor;
enum class TeamFlagType : int32_t;

/// How long the present step of a battle is.
struct BattleTime {
    static float DeltaTime();
};

/// Every random decision of a battle is drawn here, in the order in which it is made: the same seed gives the same battle. What only
/// shows draws elsewhere.
class BattleRandom {
    struct Dice {
        std::unique_ptr<MersenneTwister> random;
        uint32_t draws = 0;
    };

public:
    static void InitSeed(int32_t seed) { *dice = {std::make_unique<MersenneTwister>(seed), 0}; }
    /// Since the seed. Two runs of one battle part where these do.
    static uint32_t DrawCount() { return dice->draws; }
    /// Draws from the common generator again.
    static void Clear() { dice->random = nullptr; }
    static float Range(float min, float max) { return (max - min) * NextFloat() + min; }
    static int32_t Range(int32_t min, int32_t max) { return Source().Next(min, max - 1); }  // without max
    static float NextFloat() { return Source().NextFloat(); }
    static Vec3 Direction();

    /// Whatever is drawn while one lives is as if it had never been.
    class Aside {
    public:
        Aside() : before{dice->random ? std::make_unique<MersenneTwister>(*dice->random) : nullptr, dice->draws} {}
        ~Aside() { *dice = std::move(before); }
        Aside(const Aside&) = delete;

    private:
        Dice before;
    };

private:
    static MersenneTwister& Source() {
        Dice& own = *dice;
        ++own.draws;
        return own.random ? *own.random : MersenneTwister::Instance();
    }
    static inline PerWorld<Dice> dice;
};

/// While there is one, battles advance in fixed steps and not by frames, and so repeat exactly. Ends with its scene.
class BattleManualUpdator : public Component, public Singleton<BattleManualUpdator> {
    COMPONENT(BattleManualUpdator, Component)
public:
    static constexpr const char* ObjectName = "~BattleManualUpdator";
    static constexpr bool DiesWithItsScene = true;
    static constexpr float DefaultUpdateInterval = 0.02f;
    enum class UpdateOrderType : int32_t { Default, LowerAttack };

    static bool IsActivating() { return HasInstance(); }

    int32_t Speed = 0;  // 1: double, 2: half
    UpdateOrderType UpdateOrder = UpdateOrderType::Default;
    /// By LowerAttack: lower values act first.
    static std::tuple<int32_t, TeamFlagType, int32_t> TurnOf(const ActorParameterBase& parameter, TeamFlagType team);
    /// One step of everything that plays: the stage's, then the actors'.
    void Step(float seconds);

    /// Told in every step once the actors have acted: here moves what else belongs to the battle, from arrows to the actors' animations.
    Event<float> ActorsStepped;

protected:
    void OnUpdate() override;

private:
    void Sort();

    float _elapsed = 0;
    std::vector<Ref<IActor>> _actors;
};

}  // namespace game
