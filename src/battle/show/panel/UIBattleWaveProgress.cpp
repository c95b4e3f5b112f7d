/*
 * Shows the course of a battle whose waves come by the clock, and the life of what is defended.
 * OnUpdate polls the stage and compares it with `_prevWave` and `shownLife`, which hold what was
 * last drawn. A new wave goes to ChangeWave, which sets label and dividing lines and then leaves
 * gauge and thumb to a single tween that lasts as long as the wave.
 */
#include "battle/rules/stage/Stage.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "ui/OptionalParts.h"
#include "ui/UISwitcher.h"

namespace game {

/// Waves that come by the clock: how near the next one is, and, where something is defended, how much life it has left.
class UIBattleWaveProgress : public UIBattleSubUi {
    COMPONENT(UIBattleWaveProgress, UIBattleSubUi)
public:
    bool IsCourse() const override { return true; }
    void SkipWave() {
        if (Stage* stage = Stage::Instance()) stage->SkipWave();
    }

protected:
    void OnUpdate() override {
        const Stage* stage = Stage::Instance();
        if (!stage) return;
        const GameMode& mode = stage->Mode();
        const int wave = stage->CurWave();
        switcherBySkippableWave.Switch(mode.IsSkippableWave(wave));
        // Wave 0 means that none has begun, and nothing is drawn for it. The exchange stores the
        // new wave and hands on the old one in one step.
        if (wave > 0 && wave != _prevWave) ChangeWave(mode, std::exchange(_prevWave, wave), wave);
        // Without a maximum there is nothing to defend; leaving here also keeps the division below
        // from a zero.
        if (mode.MaxLife() <= 0 || mode.Life() == shownLife) return;
        shownLife = mode.Life();
        Write(labelLife, Format("{0}/{1}", shownLife, mode.MaxLife()));
        if (lifeGauge) lifeGauge->Set(float(shownLife) / float(mode.MaxLife()));
        // With 3 lives left the lights 0, 1 and 2 stay on and those after them go out.
        for (size_t i = 0; i < lifeLights.size(); ++i) lifeLights[i]->SetActive(int(i) < shownLife);
    }

private:
    void ChangeWave(const GameMode& mode, int from, int to) {
        // At least 1, since it divides the shares below.
        const int last = std::max(mode.MaxWave(), 1);
        Write(labelWave, Format("{0}/{1}", to, last));
        for (size_t i = 0; i < progressLines.size(); ++i) {  // between one wave and the next
            // Four waves need three lines, at 1/4, 2/4 and 3/4 of the track. Lines beyond that are
            // hidden.
            const bool parts = int(i) + 1 < last;
            progressLines[i]->SetActive(parts);
            if (parts) Place(*progressLines[i], float(i + 1) / float(last));
        }
        if (from == 0) from = to - 1;  // made anew amid the battle, it begins where it is
        Tweens& tweens = GetWorld().GetTweens();
        // If a wave was cut short its tween may still be running, and two of them would pull the
        // thumb to different places.
        tweens.CancelAllOf(this);
        TweenOptions options;
        // The pause before the next wave belongs to this stretch, so the thumb reaches the line as
        // that wave begins. The last wave has no pause after it.
        options.seconds = mode.CalcWaveLength(to) + (to < last ? mode.GetWaveDelay(to) : 0);
        // Wave 2 of 4, coming after wave 1, runs from 0.25 to 0.5.
        tweens.Run(this, float(from) / float(last), float(to) / float(last), options, [this](float share) {
            if (progressGauge) progressGauge->Set(share);
            if (progressThumb) Place(*progressThumb, share);
        });
    }
    void Place(GameObject& object, float share) const {
        // Only x changes. With a range from 100 to 300, a share of 0.25 lands at 150.
        const Vec3 at = object.LocalPosition();
        object.SetLocalPosition({range.x + share * (range.y - range.x), at.y, at.z});
    }

    Vec2 range;  // of the thumb, along its track
    Ref<UIProgressBar> progressGauge, lifeGauge;
    Ref<GameObject> progressThumb;
    List<Ref<GameObject>> progressLines;
    List<Ref<GameObject>> lifeLights;  // which go out one by one
    UISwitcherByBool switcherBySkippableWave;
    Ref<UILabel> labelWave, labelLife;
    int _prevWave = 0, shownLife = -1;
};
MEMBERS(UIBattleWaveProgress, range, progressGauge, lifeGauge, progressThumb, progressLines, lifeLights, switcherBySkippableWave, labelWave,
        labelLife)
MAY_LACK(UIBattleWaveProgress, lifeLights, labelLife)
METHODS(UIBattleWaveProgress, SkipWave)

}  // namespace game
