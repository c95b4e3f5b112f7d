#pragma once

#include <vector>

#include "battle/rules/fort/GuildFortress.h"

namespace game {

/// A room of a fort that is attacked. Those who hold it come when the attackers do, and wait with them until it begins.
class GuildFortressArea {
public:
    GuildFortressArea(StageGrid& grid, std::vector<Ref<GuildFortressAreaEntryPoint>> entryPoints, const GuildWarFortressSchema& fortress);

    int32_t Id() const { return _grid->areaId; }
    Vec3 Center() const { return _grid->Center(); }

    // ---- who holds it ----
    void BringDefenders();
    int32_t EnemyNum() const { return int32_t(_places.size()); }
    int32_t KillEnemyNum() const;
    bool IsEmpty() const;  // nobody stands in it

    // ---- where attackers stand: each his own point, as far as there are some ----
    /// The first that is free, or that he has already.
    GuildFortressAreaEntryPoint& GetEntryPoint(const IActor* actor) const;

    /// From now on he neither thinks nor strikes; and again.
    static void LetRest(IActor& actor);
    static void LetFight(IActor& actor);
    /// Everybody, on both sides.
    void Activate();

private:
    struct Place {
        Ptr<const GuildFortressUnitContext> who;
        Vec3 at;
    };
    Ref<StageGrid> _grid;
    std::vector<Ref<GuildFortressAreaEntryPoint>> _entryPoints;
    std::vector<Place> _places;
    std::vector<Ref<IActor>> _actors;
    bool _hasDefenders = false;  // they have come
};

}  // namespace game
