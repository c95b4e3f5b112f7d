/*
 * Plays the sound of coming or of going and puts the same puff at the place for both; without a
 * pooled effect just the sound remains.
 */
#include "screens/adventure/field/AdventureEffectHelper.h"

#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "data/tables/SoundTables.h"

namespace game {

void AdventureEffectHelper::Announce(Vec3 place, bool comes) {
    UISoundTable::PlaySound(comes ? UISoundType::NpcSpawn : UISoundType::NpcDespawn);
    if (PoolingEffect* puff = EffectLoader::SpawnPoolingEffectByPath("Effect/Common/Effect_Common_NPCSpawn_01"))
        puff->Object().SetPosition(place);
}

}  // namespace game
