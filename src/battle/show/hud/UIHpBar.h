#pragma once

#include "core/Game.h"
#include "engine/ui/UIWidget.h"

namespace game {

/// One fighter's health in a single widget: what he has, the shields before it, and for a moment what the last blows took. All bars on the
/// screen are one batch.
class UIHpBar : public UIWidget {
    COMPONENT(UIHpBar, UIWidget)
public:
    /// Ends of the stretches, as shares of the bar.
    struct Shares {
        float hp = 1, usableShield = 1, total = 1, trail = 1;
        float end = 1;  // the bar itself is shorter for whoever has lost some of his full health
        bool operator==(const Shares&) const = default;
    };
    /// Health and shields as shares of full health. What would go beyond the bar's end is taken off the front.
    static Shares Fit(float hp, float allShield, float usableShield, float trail, float end = 1);

    /// What the last blows took is seen for a second.
    class Trail {
    public:
        void Begin(float life);
        /// How far it reaches beyond what is left.
        float Follow(float life, float seconds);

    private:
        float desired = 1, current = 1, velocity = 0, time = 0;
    };

    void Show(const Shares& value);
    const Shares& Shown() const { return shares; }

protected:
    void Draw(UIQuads& quads) override;

private:
    Shares shares;
};

}  // namespace game
