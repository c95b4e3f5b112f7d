/*
 * Shows the mode's progress as a gauge, a thumb on a track and a percentage, all from one clamped
 * share read in each update. Init subscribes to the Damaged event of the actor the panel is about,
 * and each hit goes to Alarm, which shakes the icon and tints it.
 */
#include "battle/rules/actor/IActor.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/panel/Shaking.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"

namespace game {

/// How far the one has come whom the heroes lead. It trembles and reddens when he is struck.
class UIBattleEscortProgress : public UIBattleSubUi {
    COMPONENT(UIBattleEscortProgress, UIBattleSubUi)
public:
    bool IsCourse() const override { return true; }
    void Init(const BattleSubUi& panel) override {
        // A repeat with the actor already held ends here, so it doesn't subscribe again.
        if (!panel.about || target == panel.about) return;
        target = panel.about;
        target->Events().Damaged.Add(this, [this](IActor&, const DamageInfo&) { Alarm(); });
    }

protected:
    void OnUpdate() override {
        const float share = Clamp01(Stage::CurrentMode().Progress());
        if (progressGauge) progressGauge->Set(share);
        if (progressThumb) {
            const Vec3 at = progressThumb->LocalPosition();
            // With a range from -100 to 100, a share of 0.25 puts the thumb at -50.
            progressThumb->SetLocalPosition({range.x + share * (range.y - range.x), at.y, at.z});
        }
        // Cut, not rounded: a share of 0.999 reads 99%.
        const int percent = int(share * 100);
        if (labelProgress && percent != shown) labelProgress->SetText(Format("{0}%", shown = percent));
    }

private:
    static constexpr Color Calm{1, 1, 1, 1}, Alarmed{1, 0.3f, 0.22f, 1};
    void Alarm() {
        if (!shakeIcon) return;
        Shake(shakeIcon->Object());
        TweenOptions options;
        options.seconds = 0.5f;
        UISprite* icon = shakeIcon.Get();
        // Runs from 1 down to 0, so the icon turns red at once and fades back to white.
        GetWorld().GetTweens().Run(icon, 1, 0, options, [icon](float share) { icon->SetColor(Lerp(Calm, Alarmed, share)); });
    }

    Vec2 range;  // of the thumb, along its track
    Ref<UIProgressBar> progressGauge;
    Ref<GameObject> progressThumb;
    Ref<UILabel> labelProgress;
    Ref<UISprite> shakeIcon;
    Ref<IActor> target;
    int shown = -1;
};
MEMBERS(UIBattleEscortProgress, range, progressGauge, progressThumb, labelProgress, shakeIcon)

}  // namespace game
