#include "screens/minigame/UIMiniGameAddedScore.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "ui/OptionalParts.h"
#include "ui/UILoader.h"
#include "ui/UISpawnPool.h"

namespace game {

MEMBERS(UIMiniGameAddedScore, rootAlphaWidget, labelScore, switcherAccuracy)

void UIMiniGameAddedScore::Create(GameObject& place, int32_t added, const char* accuracy) {
    GameObject* object = UISpawnPool::Spawn(UILoader::LoadPrefab("Ui/Prefab/UIMiniGameAddedScore"), &place);
    auto* score = object ? object->Get<UIMiniGameAddedScore>() : nullptr;
    if (!score) return;
    object->SetLocalPosition({});
    object->SetLocalScale(1);
    Write(score->labelScore, Format("+{0}", FormatValue(added).Text("#,##0")));
    Switch(score->switcherAccuracy, accuracy);
    score->Rise();
}

void UIMiniGameAddedScore::Rise() {
    constexpr float Seconds = 0.9f, Height = 70, Visible = 0.6f;
    GetWorld().GetTweens().Run(&Object(), 0, 1,
                               {.seconds = Seconds,
                                .ease = Ease::OutQuad,
                                .clock = TweenClock::Unscaled,
                                .done = [self = Ref<GameObject>(&Object())] { UISpawnPool::Despawn(self.Get()); }},
                               [self = Ref<UIMiniGameAddedScore>(this)](float share) {
        self->Object().SetLocalPosition({0, share * Height, 0});
        if (self->rootAlphaWidget) self->rootAlphaWidget->SetAlpha(share < Visible ? 1 : (1 - share) / (1 - Visible));
    });
}

}  // namespace game
