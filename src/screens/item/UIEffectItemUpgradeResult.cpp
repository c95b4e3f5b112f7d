/*
 * Shows the materials of an upgrade flying to the thing that is worked on. Run puts pictures on as
 * many sprites as there are item costs and starts the routine Ani with that count. Ani first
 * brings them up into their places, waits, then sends them into the thing one by one.
 */
#include "screens/item/UIEffectItemUpgradeResult.h"

#include "account/economy/RewardPictures.h"
#include "data/RewardRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UISprite.h"
#include "showcase/UIEffectUtil.h"

namespace game {

MEMBERS(UIEffectItemUpgradeResult, materials, itemRoot, startMatMoveDuration, startMatMoveDelay, upgradeDelay, matRotationDelay,
        matRotationDuration)

void UIEffectItemUpgradeResult::Run(const GameResources& costs) {
    size_t count = 0;
    for (const auto& cost : costs) {
        if (!cost->item || count == materials.size()) continue;
        materials[count++]->SetSprite(RewardPictures::OfItem(cost->item->type, cost->item->rarity));
    }
    GetWorld().Start(*this, Ani(count));
}

Routine UIEffectItemUpgradeResult::Ani(size_t count) {
    constexpr float Below = 420;  // they come from the row beneath
    Tweens& tweens = GetWorld().GetTweens();
    for (size_t i = 0; i < count; ++i) {
        GameObject& material = materials[i]->Object();
        // The place from the layout is the goal, so it must be read before the sprite is moved
        // down.
        const Vec3 place = material.LocalPosition();
        material.SetLocalPosition(place - Vec3{0, Below, 0});
        material.SetActive(true);
        tweens.Move(material, place, {.seconds = startMatMoveDuration, .ease = Ease::OutCubic});
        co_await Seconds(startMatMoveDelay);
    }
    // With the default times and three materials, the last sets off at 0.16 s and arrives at 0.56;
    // the first goes in at 0.84.
    co_await Seconds(startMatMoveDuration + upgradeDelay);
    for (size_t i = 0; i < count; ++i) {
        GameObject& material = materials[i]->Object();
        // Runs when the tween ends, maybe after this routine, so it holds its own references and
        // checks them.
        const auto gone = [picture = materials[i], root = itemRoot] {
            if (picture) picture->Object().SetActive(false);
            if (root) UIEffectUtil::PushMotion(*root, 1.08f, 0.25f, Ease::OutCubic);
        };
        if (itemRoot)
            tweens.MoveInWorld(material, itemRoot->Position(), {.seconds = matRotationDuration, .ease = Ease::InCubic, .done = gone});
        tweens.Scale(material, {0.4f, 0.4f, 1}, {.seconds = matRotationDuration, .ease = Ease::InCubic});
        co_await Seconds(matRotationDelay);
    }
}

}  // namespace game
