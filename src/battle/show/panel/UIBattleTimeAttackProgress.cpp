/*
 * Counts down a battle's time limit on a gauge and a clock. OnUpdate works out the seconds left
 * from the mode's progress; the gauge moves with each update, the label only when the whole second
 * changes. Hurry has to run before `shown` takes the new value, because it compares the two to
 * notice that a second has just begun.
 */
#include <cmath>

#include "battle/rules/stage/Stage.h"
#include "battle/show/panel/Shaking.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "ui/OptionalParts.h"

namespace game {

/// The time that is left. In the last minute the gauge flickers, and the clock trembles every ten seconds.
class UIBattleTimeAttackProgress : public UIBattleSubUi {
    COMPONENT(UIBattleTimeAttackProgress, UIBattleSubUi)
public:
    bool IsCourse() const override { return true; }

protected:
    void OnUpdate() override {
        const GameMode& mode = Stage::CurrentMode();
        const float gone = Clamp01(mode.Progress()), whole = mode.TimeAttackDuration();
        if (progressGauge) progressGauge->Set(1 - gone);
        // With 200 seconds in all and a quarter gone, 150 are left. Fractions are cut off, so 59.9
        // already counts as 59 and as the last minute.
        const int left = std::max(0, int(whole - gone * whole));
        // A mode with no duration has 0 seconds left from the start; the second condition keeps it
        // from hurrying.
        if (left < 60 && whole > 0) Hurry(left);
        if (left == shown) return;
        shown = left;
        // 75 seconds are written as 01:15, 9 seconds as 09.
        Write(labelRemainTime, left < 60 ? Format("{0:00}", left) : Format("{0:00}:{1:00}", left / 60, left % 60));
    }

private:
    void Hurry(int left) {
        // `left` stays the same for many frames; comparing it with `shown` gives one shake at 50,
        // 40 and so on, not one per frame.
        if (icon && left % 10 == 0 && left != shown) Shake(icon->Object());
        if (flickers || !progressGauge || !progressGauge->Front()) return;
        // Nothing clears this flag, so the tween is started once in the panel's life.
        flickers = true;
        TweenOptions options;
        options.seconds = 0.5f;
        options.times = 0;
        options.thereAndBack = true;
        UISprite* front = progressGauge->Front();
        // The starting colour is taken once, here. Read inside the tween, it would already be a
        // mixed one.
        GetWorld().GetTweens().Run(front, 0, 1, options, [front, from = front->GetColor(), to = flickerColor](float share) {
            front->SetColor(Lerp(from, to, share));
        });
    }

    Ref<UISprite> icon;
    Ref<UIProgressBar> progressGauge;
    Ref<UILabel> labelRemainTime;
    Color flickerColor{1, 0.42f, 0.3f, 1};
    bool flickers = false;
    int shown = -1;
};
MEMBERS(UIBattleTimeAttackProgress, icon, progressGauge, labelRemainTime, flickerColor)

}  // namespace game
