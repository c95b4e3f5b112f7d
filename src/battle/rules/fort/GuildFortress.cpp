/*
 * Furnishes a fort from its record and keeps count of who stands in its rooms. Load clears what
 * stood there before, remembers the limits of the fort's season and sends each known unit and hero
 * through CreateUnit, after which he takes his squares on the grid. The population questions
 * compare those limits with a fresh count over the ActorManager, so there is no total to keep up
 * to date when somebody is added or moved.
 */
#include "battle/rules/fort/GuildFortress.h"

#include <algorithm>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StagePart.h"
#include "data/BalanceManager.h"
#include "data/GuildWarRecords.h"
#include "data/ItemTypeUtil.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(GuildFortress)
MEMBERS(GuildFortressAreaEntryPoint, areaId, index)
MEMBERS(GuildFortressAreaCameraPoint, areaId)

bool GuildFortressAreaEntryPoint::IsEmpty(const IActor* actor) const {
    // Null references don't count as somebody, so a list that holds nothing else is as free as an
    // empty one. Without an actor only this first test decides.
    return std::ranges::none_of(_actors, [](const auto& one) { return bool(one); }) ||
           (actor && std::ranges::find(_actors, actor, [](const auto& one) { return one.Get(); }) != _actors.end());
}

void GuildFortress::OnStart() { StagePart<GuildFortress>::AddAll(*this); }

// The old units go and the grids are reset before anybody new is put up, because TakePlace needs
// the squares to be free.
void GuildFortress::Load(const GuildWarFortressSchema& fortress) {
    // Only fort units are removed; other actors stay in the battle.
    ActorManager::Instance().DestroyAll([](const IActor& actor) { return dynamic_cast<const GuildFortressUnit*>(&actor) != nullptr; });
    for (StageGrid* grid : StageGridManager::Grids()) grid->Reset();
    _data = GuildWarRows().FindSeason(fortress.season);
    // A missing kind or a place outside each room just leaves a gap; the rest of the fort is still
    // put up. Nobody made here gets a mind, since this fort is only looked at or furnished.
    const auto put = [](const Ptr<GuildFortressUnitContext>& context, Vec3 at, float angle) {
        if (GuildFortressUnit* unit = context ? CreateUnit(context, at, angle, false) : nullptr) unit->TakePlace();
    };
    for (const auto& place : fortress.unitLocations)
        if (const Ptr<GuildWarFortressUnitSchema> unit = place ? fortress.FindUnit(place->id) : nullptr)
            put(GuildFortressUnitContext::Create(unit->type, unit->id), {place->x, 0, place->z}, place->angle);
    // Heroes are put up facing 0, whereas a unit keeps the angle of its place.
    for (const auto& place : fortress.heroLocations)
        if (const Ptr<ActorSchema> hero = place ? fortress.FindActor(place->id) : nullptr)
            put(GuildFortressUnitContext::Create(hero), {place->x, 0, place->z}, 0);
}

// Doesn't touch the grid's squares: Load calls TakePlace itself afterwards, while an attacked room
// uses the figure as it is.
GuildFortressUnit* GuildFortress::CreateUnit(const Ptr<const GuildFortressUnitContext>& context, Vec3 position, float angle, bool fights) {
    if (!StageGridManager::Get(position)) return nullptr;
    GameCharacterCreateParam param;
    param.type = context->category == GuildFortressUnitCategoryType::Hero ? ActorType::Hero : ActorType::Npc;
    param.schema = context->actorSchema;
    param.equipPresetIdx = int32_t(EquipPresetIdx::Pvp);
    param.teamFlag = TeamFlagType::Blue;
    param.pos = position;
    param.useAI = fights;
    if (const BattleViewParam* battle = Stage::Instance() ? Stage::Instance()->Battle() : nullptr) param.extraBuffOps = battle->teamBuffOps;
    // The cast below holds only as long as this callback makes a GuildFortressUnit. It borrows the
    // context by reference, so it has to run before CreateUnit returns.
    param.body = [&context](GameObject& figure) -> Character& {
        GuildFortressUnit& unit = figure.Add<GuildFortressUnit>();
        unit.Init(context);
        return unit;
    };
    auto* unit = static_cast<GuildFortressUnit*>(GameCharacterMaker::Create(param));
    if (!unit) return nullptr;
    unit->SetPosition(position);  // also where nobody could walk
    unit->SetBaseAngle(angle);
    return unit;
}

// ---- how many ----

int32_t GuildFortress::GetMaxPopulation(GuildFortressUnitCategoryType category) const {
    if (!_data) return 0;
    // A kind without an entry in the season's list has no limit, which is told apart from a limit
    // of 0 by -1.
    const int32_t* most = _data->populations.At(size_t(category));
    return most ? *most : -1;
}
// Adds up weights, not heads: two units of population 3 make 6. A position outside the rooms gives
// 0.
int32_t GuildFortress::GetPopulation(GuildFortressUnitCategoryType category, Vec3 position) {
    const StageGrid* room = StageGridManager::Get(position);
    int32_t count = 0;
    for (const auto& actor : ActorManager::Instance().Actors()) {
        const auto* unit = dynamic_cast<const GuildFortressUnit*>(actor.Get());
        if (room && unit && unit->Context().category == category && StageGridManager::Get(unit->Position()) == room)
            count += unit->Context().population;
    }
    return count;
}
bool GuildFortress::IsOverPupulation(GuildFortressUnitCategoryType category, Vec3 position) const {
    const int32_t most = GetMaxPopulation(category);
    // With a limit of 5 and a population of 5 this is still false, while IsMaxPupulation is
    // already true; at 6 both are true.
    return !_data || (most >= 0 && GetPopulation(category, position) > most);
}
bool GuildFortress::IsMaxPupulation(GuildFortressUnitCategoryType category, Vec3 position) const {
    const int32_t most = GetMaxPopulation(category);
    return !_data || (most >= 0 && GetPopulation(category, position) >= most);
}

}  // namespace game
