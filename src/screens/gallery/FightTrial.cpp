#include <cmath>
#include <cstdlib>
#include <set>

#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/stage/Stage.h"
#include "engine/app/Application.h"
#include "engine/app/Driver.h"
#include "engine/object/World.h"

namespace game {
namespace {

/// A player at the keys, who has played for a while: he goes for whoever is nearest or still to come, strikes twice a second, and tries a
/// skill every few seconds.
class Player {
public:
    /// False: the battle or the time is over.
    bool Plays(double until) {
        const GameMode& mode = Stage::CurrentMode();
        const double now = Application::Instance()->Seconds();
        const IActor* hero = mode.IsPlayed() && now < until ? Stage::PlayerActor() : nullptr;
        if (!hero || hero->IsDead()) {
            Hold({});
            return now < until && !mode.IsEnded();
        }
        const IActor* foe = ActorFinder::FindNearestActorInRange({.actor = *hero}, hero->Position(), Sight);
        const float reach = hero->ActionSystem().DefaultAttackRange() * 0.85f;
        const bool isThere = foe && MathHelper::ActorDistanceWithRadius(hero->Position(), *foe) <= reach;
        const auto next = foe ? std::optional(foe->Position()) : Stage::Instance()->NextWavePosition(hero->Position());
        std::set<Key> keys;
        if (next && !isThere) keys = Towards(*next - hero->Position());
        if (isThere && int(now / Tap) % 2 == 0)
            keys.insert(int(now / Tap) % 10 == 0 ? Skills[size_t(now / Tap / 10) % std::size(Skills)] : Key::Space);
        Hold(std::move(keys));
        return true;
    }

private:
    static constexpr float Sight = 14;
    static constexpr double Tap = 0.25;
    static constexpr Key Skills[] = {Key::E, Key::R, Key::Q};

    static std::set<Key> Towards(Vec3 way) {
        std::set<Key> keys;
        const float least = Length(Vec3{way.x, 0, way.z}) * 0.38f;
        if (std::abs(way.x) > least) keys.insert(way.x < 0 ? Key::A : Key::D);
        if (std::abs(way.z) > least) keys.insert(way.z < 0 ? Key::W : Key::S);
        return keys;
    }
    void Hold(std::set<Key> keys) {
        const auto tell = [](InputEvent::Kind kind, Key key) {
            InputEvent event;
            event.kind = kind;
            event.key = key;
            Application::Instance()->Handle(event);
        };
        for (const Key key : held)
            if (!keys.contains(key)) tell(InputEvent::Kind::KeyUp, key);
        for (const Key key : keys)
            if (!held.contains(key)) tell(InputEvent::Kind::KeyDown, key);
        held = std::move(keys);
    }
    std::set<Key> held;
};

/// fight 5: leads by hand for five seconds, or until the battle is over. While something else is asked, the battle stands, and they pass.
const DriverStep fight("fight", [](const std::vector<std::string>& words) {
    static Player player;
    static double until = 0;
    if (until == 0) until = Application::Instance()->Seconds() + (words.size() > 1 ? std::atof(words[1].c_str()) : 600);
    if (player.Plays(until)) return false;
    until = 0;
    return true;
});

}  // namespace
}  // namespace game
