/*
 * Shows a blocking wall as looping effects, one at each place that the wall names. The look is
 * added to the wall's own object and listens to its raising and lowering.
 */
#include "battle/rules/stage/Blocker.h"
#include "battle/rules/stage/StagePart.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "engine/object/Members.h"

namespace game {
namespace {

/// A pane of light for each part of the wall.
class BlockerLook : public Component {
    COMPONENT(BlockerLook, Component)
public:
    void Show(const Blocker& wall, bool isUp) {
        for (const Ref<PoolingEffect>& pane : _effect)
            if (pane) pane->Stop(false);
        // The old panes are dropped whichever way the wall goes, so raising it twice doesn't
        // double them.
        _effect.clear();
        if (!isUp) return;
        for (const Vec3 place : wall.Panes()) {
            PoolingEffect* pane = EffectLoader::SpawnPoolingEffectByPath("Effect/Common/Effect_Common_BattleAreaWall_01");
            if (!pane) return;
            pane->SetLoop(true);
            pane->Object().SetPosition(place);
            // Places differ, but all panes share the wall's rotation.
            pane->Object().SetRotation(wall.Object().Rotation());
            _effect.push_back(pane);
        }
    }

private:
    std::vector<Ref<PoolingEffect>> _effect;
};
MEMBERS(BlockerLook)

const StagePart<Blocker> walls([](Blocker& wall) {
    BlockerLook& look = wall.Object().Add<BlockerLook>();
    wall.Raised.Add(&look, [&look, &wall](bool isUp) { look.Show(wall, isUp); });
});

}  // namespace
}  // namespace game
