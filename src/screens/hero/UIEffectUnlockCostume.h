#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/object/Routine.h"

namespace game {

class ViewBackground;
struct ActorSchema;

/// A hero gets another look. On the stage behind the screen he turns round in what he wore, the light goes, and when it is back he stands
/// there as he is now.
class UIEffectUnlockCostume {
public:
    /// `actorSchema` wears the new one. `callback` hears once, also when there is no stage to play on; he stays there.
    static void Play(const Ptr<ActorSchema>& actorSchema, int32_t oldCostume, Func<void()> callback);

private:
    static engine::Routine PlayOn(Ref<ViewBackground> stage, Ptr<ActorSchema> hero, int32_t oldCostume, Func<void()> callback);
};

}  // namespace game
