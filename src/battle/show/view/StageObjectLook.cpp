#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageObject.h"
#include "battle/rules/stage/StagePart.h"
#include "battle/show/effect/BattleEffectPool.h"
#include "data/tables/BattleTables.h"
#include "data/tables/SoundTables.h"
#include "engine/model/Figure.h"

namespace game {
namespace {

using Phase = StageObject::Phase;

struct Sounds {
    UISoundType dropped, taken;
};
Sounds SoundsOf(StageObjectType type) {
    switch (type) {
        case StageObjectType::Potion:
            return {UISoundType::PotionDrop, UISoundType::PotionAbsorb};
        case StageObjectType::Chest:
            return {UISoundType::NoSound, UISoundType::BoxOpen};
        default:
            return {UISoundType::NoSound, UISoundType::Gold};
    }
}

/// Chests open, all else is gone with him who took it.
void ShowTaken(StageObject& object) {
    if (object.Type() == StageObjectType::Chest) {
        if (Figure* figure = object.Object().GetInChildren<Figure>()) figure->GetAnimator().Play("action2");
        return;
    }
    if (object.Type() == StageObjectType::Potion)
        BattleEffectUtil::Spawn(BattleEffectTable::Instance().potionUse, object.Object().Position());
    if (Stage* stage = Stage::Instance()) stage->GetTweens().Scale(object.Object(), {}, {.seconds = object.activatingTime});
}

const StagePart<StageObject> look([](StageObject& object) {
    object.PhaseChanged.Add([&object](Phase phase) {
        const auto [dropped, taken] = SoundsOf(object.Type());
        if (phase == Phase::Appear) UISoundTable::PlaySound(dropped);
        if (phase != Phase::Activating) return;
        UISoundTable::PlaySound(taken);
        ShowTaken(object);
    });
});

}  // namespace
}  // namespace game
