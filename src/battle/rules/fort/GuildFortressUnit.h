#pragma once

#include "battle/rules/manor/PlacedActor.h"
#include "data/GuildRecords.h"

namespace game {

/// What stands in a fort, or could: a tower, a hired hand, or one of the defender's heroes.
struct GuildFortressUnitContext {
    int32_t type = -1;  // of a tower or a hired hand: its row
    String id = Empty;  // the unit's, or the hero's. Empty: a kind that nobody owns yet
    GuildFortressUnitCategoryType category = GuildFortressUnitCategoryType::Hero;
    Ptr<ActorSchema> actorSchema;
    int32_t star = 0, population = 1;
    int32_t cellWidth = 2, cellHeight = 2;
    float angleConstraint = -1;  // below 0: he turns as he likes
    Sight sight;

    bool IsEmpty() const { return id.empty(); }

    /// Null: there is no such kind.
    static Ptr<GuildFortressUnitContext> Create(int32_t type, const String& id = Empty);
    static Ptr<GuildFortressUnitContext> Create(const Ptr<ActorSchema>& hero);
};

/// Somebody in his place in a fort. GuildFortress puts him there.
class GuildFortressUnit : public PlacedActor {
    COMPONENT(GuildFortressUnit, PlacedActor)
public:
    void Init(Ptr<const GuildFortressUnitContext> context);

    const GuildFortressUnitContext& Context() const { return *_ctx; }
    /// Also where his room holds more of his kind than it may.
    bool IsInWrongPlace() const override;

private:
    Ptr<const GuildFortressUnitContext> _ctx;
};

}  // namespace game
