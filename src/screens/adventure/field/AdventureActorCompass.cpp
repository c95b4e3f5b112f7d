/*
 * Keeps an arrow under the leading actor turned towards the current goal of the last
 * AdventureAutoPathFinder, and hides it while finder, goal or leader is missing.
 */
#include "screens/adventure/field/AdventureActorCompass.h"

#include <cmath>

#include "battle/rules/actor/IActor.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/effect/EffectLoader.h"
#include "engine/object/Members.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/field/AdventureEntityObject.h"

namespace game {

MEMBERS(AdventureActorCompass)

void AdventureActorCompass::OnLateUpdate() {
    const AdventureAutoPathFinder* way = AdventureAutoPathFinder::LastFinder();
    const AdventureEntityObject* goal = way ? way->CurrEntitiyObject() : nullptr;
    const IActor* leader = Stage::PlayerActor();
    const bool shows = goal && leader;
    // Spawned when first needed and then kept; later trips just switch it on again.
    if (shows && !_arrow) _arrow = EffectLoader::SpawnNormalEffectByPath("Effect/Common/Effect_Common_TargetDirection_01");
    if (!_arrow) return;
    _arrow->SetActive(shows);
    if (!shows) return;
    const Vec3 place = leader->Position(), ahead = goal->Object().Position() - place;
    _arrow->SetPosition(place);
    // Measured from +z around the y axis: a goal along +z gives 0, one along +x gives 90.
    _arrow->SetRotation(Euler({0, std::atan2(ahead.x, ahead.z) * 180 / Pi, 0}));
}

void AdventureActorCompass::OnDestroy() {
    if (_arrow) EffectLoader::Despawn(_arrow.Get());
}

}  // namespace game
