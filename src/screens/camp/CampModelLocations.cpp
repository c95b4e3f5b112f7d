/*
 * Puts heroes on the camp's spots and remembers them, so that they can all be destroyed together.
 */
#include "screens/camp/CampModelLocations.h"

#include "battle/rules/actor/ModelData.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(CampModelLocations, locations)

CampModelLocations* CampModelLocations::Instance() { return Application::Instance()->GetWorld().Find<CampModelLocations>(); }

Character* CampModelLocations::CreateActor(int index, const Ptr<ActorSchema>& schema) {
    if (index < 0 || size_t(index) >= locations.size() || !locations[size_t(index)]) return nullptr;
    Character* hero = CampCharacterMaker::Create(CampActorCreateParam::CreateCampParam(schema));
    if (!hero) return nullptr;
    GameObject& object = hero->Object();
    object.SetParent(locations[size_t(index)].Get());
    // Position and angles are relative to the parent, so zero means exactly on the spot and turned
    // as it is.
    object.SetLocalPosition({});
    object.SetLocalAngles({});
    object.SetLocalScale(hero->ModelData().scale);
    actors.push_back(hero);
    return hero;
}

void CampModelLocations::ClearActors() {
    for (const auto& actor : actors)
        if (actor) actor->DestroyActor(0);
    // The list is emptied too, so a second call, such as the one from OnDestroy, finds nobody to
    // destroy again.
    actors.clear();
}

}  // namespace game
