#include "screens/minigame/UIMiniGameTimeAttackProgress.h"

#include <algorithm>

#include "engine/object/Members.h"
#include "engine/object/Tween.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "ui/OptionalParts.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(UIMiniGameTimeAttackProgress, clock, icon, range, progressGauge, labelRemainTime, shakeConfig, flickerColor)

UIMiniGameTimeAttackProgress* UIMiniGameTimeAttackProgress::Show(GameObject& parent, float duration) {
    GameObject* object = UILoader::Instantiate("Ui/Prefab/MiniGame/Sub/UIMiniGameTimeAttackProgress");
    UIMiniGameTimeAttackProgress* gauge = object ? object->Get<UIMiniGameTimeAttackProgress>() : nullptr;
    if (!gauge) {
        if (object) object->Destroy();
        return nullptr;
    }
    object->SetParent(&parent, true);
    gauge->SetProgress(0, duration);
    return gauge;
}

void UIMiniGameTimeAttackProgress::SetProgress(float progress, float duration) {
    const float left = 1 - std::clamp(progress, 0.0f, 1.0f);
    if (clock) {
        const Vec3 place = clock->LocalPosition();
        clock->SetLocalPosition({range.x + left * (range.y - range.x), place.y, place.z});
    }
    if (progressGauge) progressGauge->Set(left);

    const int32_t seconds = std::max(0, int32_t(duration * left));
    if (seconds == _seconds) return;
    _seconds = seconds;
    const int32_t minutes = seconds / 60;
    Write(labelRemainTime, minutes > 0 ? Format("{0:00}:{1:00}", minutes, seconds % 60) : Format("{0:00}", seconds));
    if (minutes > 0 || !icon) return;
    if (!_flickers) Flicker();
    if (seconds % 10 == 0 && icon->Object().Parent() && shakeConfig) ShakeManager::Instance().Shake(*icon->Object().Parent(), *shakeConfig);
}

void UIMiniGameTimeAttackProgress::Flicker() {
    UIWidget* gauge = progressGauge ? progressGauge->Front() : nullptr;
    if (!gauge) return;
    _flickers = true;
    GetWorld().GetTweens().Run(&icon->Object(), 0, 1, {.seconds = 0.5f, .ease = Ease::InCirc, .times = 0, .thereAndBack = true},
                               [gauge = Ref<UIWidget>(gauge), from = gauge->GetColor(), to = flickerColor](float share) {
        if (gauge) gauge->SetColor(Lerp(from, to, share));
    });
}

}  // namespace game
