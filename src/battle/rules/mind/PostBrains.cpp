// Those who fight for a side without being anybody's heroes: guardians of a post, and minions who walk from post to post.

#include <algorithm>
#include <optional>
#include <utility>

#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/fog/FogOfWar.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/mind/Brain.h"

namespace game {
namespace {

/// Chooses once a second, and stays with whom it has while there is nobody else.
class PostBrain : public Brain {
public:
    using Brain::Brain;

protected:
    void UpdateAutoTarget(float seconds) override {
        if ((_targetSwitchDelayTime = std::max(0.0f, _targetSwitchDelayTime - seconds)) > 0) return;
        IActor* chosen = Choose();
        if (!chosen) return;
        if (chosen != GetAutoTarget() && MustBeginAnew()) _body.AISystem().Restart();
        SetAutoTarget(chosen);
        _targetSwitchDelayTime = TargetSwitchDelay;
    }
    virtual IActor* Choose() = 0;
    virtual bool MustBeginAnew() const { return true; }

    float DistanceTo(const IActor& other) const { return MathHelper::Distance2D(_body.Position(), other.Position()); }
    /// The first of those whom it may fight by that rank; of equal ones whoever came first.
    template <class Rank>
    IActor* Least(Rank rank) const {
        const ActorFinder::Query query{.actor = _body};
        IActor* best = nullptr;
        decltype(rank(_body)) least;
        for (const auto& actor : ActorManager::Instance().Actors()) {
            if (!actor || !ActorFinder::IsValidTarget(query, *actor)) continue;
            const auto own = rank(*actor);
            if (!own || (best && *own >= *least)) continue;
            best = actor.Get();
            least = own;
        }
        return best;
    }
};

/// Goes for whoever has hurt it, else for the nearest that its side sees. Guardians never move: everybody knows of them.
class MinionBrain : public PostBrain {
public:
    using PostBrain::PostBrain;

private:
    bool IsKnown(const IActor& enemy) const {
        return enemy.ActorType == ActorType::Guardian || FogOfWar::VisibleManager::IsVisible(_body.TeamFlag, enemy);
    }
    IActor* Choose() override {
        if (IActor* attacker = Recognized(GetAggroTarget()); attacker && IsKnown(*attacker)) return attacker;
        return Least([this](const IActor& enemy) -> std::optional<float> {
            const bool isWorthIt =
                enemy.ActorType == ActorType::Guardian || enemy.ActorType == ActorType::Minion || enemy.ActorType == ActorType::Hero;
            return isWorthIt && IsKnown(enemy) ? std::optional(DistanceTo(enemy)) : std::nullopt;
        });
    }
    bool MustBeginAnew() const override { return _body.ActionSystem().IsMoving(); }
};

/// Strikes only whom it reaches: first who has hurt its side's heroes most, then whoever is no hero.
class GuardianBrain : public PostBrain {
public:
    using PostBrain::PostBrain;

private:
    bool Reaches(const IActor& enemy) const { return DistanceTo(enemy) <= _body.ActionSystem().DefaultAttackRange(); }
    /// What all heroes of its side hold against somebody.
    int AnimosityTo(const IActor& enemy) const {
        int points = 0;
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor && actor->ActorType == ActorType::Hero && actor->TeamFlag == _body.TeamFlag && !actor->HasTag(ModelViewerActor))
                points += actor->AISystem().GetAggroPoint(enemy);
        return points;
    }
    IActor* Choose() override {
        return Least([this](const IActor& enemy) -> std::optional<std::pair<int, bool>> {
            if (!Reaches(enemy)) return std::nullopt;
            const bool isHero = enemy.ActorType == ActorType::Hero;
            return std::pair(isHero ? -AnimosityTo(enemy) : -GetAggroPoint(enemy), isHero);
        });
    }
};

const BrainOf<MinionBrain> minion("minion");
const BrainOf<GuardianBrain> guardian("guardian");

}  // namespace
}  // namespace game
