/*
 * Keeps a looping pool of light on the ground at an actor while his object is on the focus layer
 * and the mode is played and not ended. Whether it is wanted is worked out anew in the late
 * update, and an effect is spawned or stopped only when that answer changes.
 */
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/effect/BattleEffectPool.h"
#include "battle/show/effect/PoolingEffect.h"
#include "core/VantorHelper.h"
#include "data/tables/BattleTables.h"
#include "engine/object/Members.h"

namespace game {

/// Whoever stands in the light, in a great moment or while the battle rests, has a pool of it under his feet.
class FocusLight : public Component {
    COMPONENT(FocusLight, Component)
public:
    void Follow(IActor& actor) { body = &actor; }

protected:
    void OnLateUpdate() override {
        static const BattleEffectSpawner Pool{
            .attachPosition = EffectAttachPosition::Ground, .prefabPath = "Effect/Common/focus_light", .loop = true};
        const GameMode& mode = Stage::CurrentMode();
        const bool wanted = body && Object().Layer() == LayerFocus && mode.IsPlayed() && !mode.IsEnded();
        if (wanted == lit) return;
        // Noted before the spawn: if Spawn gives nothing, it isn't tried again until the light has
        // been unwanted for a while.
        lit = wanted;
        if (light) light->Stop(true);
        light = lit ? BattleEffectUtil::Spawn(Pool, *body) : nullptr;
        if (light) VantorHelper::SetLayer(light->Object(), LayerFocus);
    }

private:
    Ref<IActor> body;
    Ref<PoolingEffect> light;
    bool lit = false;
};
MEMBERS(FocusLight)

static const FighterPart focusLight([](IActor& actor) { actor.Object().Add<FocusLight>().Follow(actor); });

}  // namespace game
