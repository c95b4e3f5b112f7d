/*
 * Describes what can stand in a fort and binds it to a figure. A context is made either from a row
 * of the balance data or from a hero's own record, and Init hands its size, turning range and
 * sight to the PlacedActor base. The unit keeps the context, which GuildFortress reads when it
 * counts a room.
 */
#include "battle/rules/fort/GuildFortressUnit.h"

#include "battle/rules/fort/GuildFortress.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(GuildFortressUnit)

Ptr<GuildFortressUnitContext> GuildFortressUnitContext::Create(int32_t type, const String& id) {
    const GuildWarBalanceData* rules = BalanceManager::GetGuildWarBalanceData();
    const GuildFortressUnitData* data = rules ? rules->FindUnit(type) : nullptr;
    // Callers have to expect null: the rules may not be loaded, or the type may have no row.
    if (!data) return nullptr;
    const auto made = std::make_shared<GuildFortressUnitContext>();
    made->type = type;
    made->id = id;
    made->category = GuildFortressUnitCategoryType(data->category);
    made->actorSchema = GameCharacterMaker::MakeStranger(data->raceType, data->level);
    made->actorSchema->grade = data->grade;
    made->star = data->star;
    made->population = data->population;
    made->cellWidth = data->cellWidth;
    made->cellHeight = data->cellHeight;
    made->angleConstraint = data->angleConstraint;
    if (data->sensor) made->sight = Sight::Of(*data->sensor);
    return made;
}
// The record must not be null. It is shared, not copied, and the rest keeps its defaults: category
// Hero, 2 by 2 squares, population 1.
Ptr<GuildFortressUnitContext> GuildFortressUnitContext::Create(const Ptr<ActorSchema>& hero) {
    const auto made = std::make_shared<GuildFortressUnitContext>();
    made->id = hero->_id;
    made->actorSchema = hero;
    return made;
}

void GuildFortressUnit::Init(Ptr<const GuildFortressUnitContext> context) {
    _ctx = std::move(context);
    // A negative constraint means no constraint in the data, but the base wants a real range, so
    // it becomes AllAround.
    Place(_ctx->id, _ctx->cellWidth, _ctx->cellHeight, _ctx->angleConstraint < 0 ? AllAround : _ctx->angleConstraint, _ctx->sight);
}
bool GuildFortressUnit::IsInWrongPlace() const {
    // The room is counted only if the base finds nothing wrong. His own weight is in that count,
    // so a room that is exactly full is still right for him.
    return PlacedActor::IsInWrongPlace() || GuildFortress::Instance().IsOverPupulation(_ctx->category, Position());
}

}  // namespace game
