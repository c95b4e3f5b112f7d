/*
 * Works out and draws a health bar of stretches laid end to end: life, usable shield, other shield
 * and the trail of recent losses. Trail turns the changing life into a delayed end, Fit squeezes
 * the values into the bar, and Show stores the shares that Draw paints. Only differences that can
 * be noticed reach the stored shares.
 */
#include "battle/show/hud/UIHpBar.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Members.h"
#include "engine/ui/Atlas.h"
#include "engine/ui/UISprite.h"

namespace game {

MEMBERS(UIHpBar)

UIHpBar::Shares UIHpBar::Fit(float hp, float allShield, float usableShield, float trail, float end) {
    // Life 0.9 with shields 0.3, of which 0.1 usable, makes 1.2, so 0.2 is beyond. Life then ends
    // at 0.7, the usable part at 0.7 + 1/3 * 0.3 = 0.8, and the total at 1. Shields larger than
    // the bar push hp below 0, and Draw leaves out that stretch.
    const float total = hp + allShield, beyond = std::max(total - end, 0.0f);
    Shares fit{hp - beyond, hp - beyond, total - beyond, trail - beyond, end};
    if (allShield > 0) fit.usableShield += usableShield / allShield * (fit.total - fit.hp);
    fit.trail = std::clamp(fit.trail, fit.total, end);
    return fit;
}

void UIHpBar::Trail::Begin(float life) {
    *this = {};
    // Both start at the same life, so a new bar shows no trail.
    desired = current = life;
}
// Returns where the trail ends, on the scale of `life`, not the excess over it. The clock restarts
// at 1 with each loss above 0.001; healing past the trail lifts it at once.
float UIHpBar::Trail::Follow(float life, float seconds) {
    constexpr float Smooth = 1;
    time = std::max(0.0f, time - seconds);
    if (life < desired - 0.001f) time = Smooth;
    desired = life;
    current = desired >= current ? desired : SmoothDamp(current, desired, velocity, Smooth, 1e9f, seconds);
    // Damping alone would only creep towards the goal. The blend gives `current` just after a blow
    // and exactly `desired` when the clock reaches 0.
    return Lerp(current, desired, 1 - time / Smooth);
}

void UIHpBar::Show(const Shares& value) {
    const auto differs = [](float a, float b) { return std::abs(a - b) > 0.002f; };
    // Compared with the last stored shares, not the last call's, so slow changes add up until they
    // pass 0.002.
    if (!differs(shares.hp, value.hp) && !differs(shares.usableShield, value.usableShield) && !differs(shares.total, value.total) &&
        !differs(shares.trail, value.trail) && !differs(shares.end, value.end))
        return;
    shares = value;
    Changed();
}

void UIHpBar::Draw(UIQuads& quads) {
    const Ptr<Atlas>& atlas = *UISprite::defaultAtlas;
    if (!atlas) return;
    const auto add = [&](const char* sprite, Rect place, float from, float to, Color tint) {
        const AtlasSprite* picture = to > from ? atlas->Find(sprite) : nullptr;
        if (!picture) return;
        SpriteQuad cut[9];
        // The sprite is cut for the full place first and clipped afterwards, so its borders keep
        // their shape however short the stretch is.
        const int count = picture->Cut(place, cut);
        const float x0 = place.x + place.width * from, x1 = place.x + place.width * to;
        for (const SpriteQuad& quad : std::span(cut, size_t(count))) {
            const float left = std::max(quad.place.x, x0), right = std::min(quad.place.x + quad.place.width, x1);
            if (right <= left) continue;
            // Picture per unit of width: a piece 10 wide clipped to 4 shows 0.4 of its uv width.
            // Pieces without width were skipped above, so this never divides by zero.
            const float perUnit = quad.uv.width / quad.place.width;
            quads.Add(atlas->PageTexture(picture->page), {left, quad.place.y, right - left, quad.place.height},
                      {quad.uv.x + (left - quad.place.x) * perUnit, quad.uv.y, (right - left) * perUnit, quad.uv.height}, tint);
        }
    };
    constexpr Color White{1, 1, 1, 1}, Usable{0.93f, 0.95f, 1, 1}, Held{0.66f, 0.74f, 0.92f, 1};
    constexpr float Rim = 2;
    const Rect all = LocalRect(), inner{all.x + Rim, all.y + Rim, all.width - 2 * Rim, all.height - 2 * Rim};
    add("trough", all, 0, shares.end, White);
    add("fill-late", inner, shares.total, shares.trail, White);
    add("fill-plain", inner, shares.usableShield, shares.total, Held);
    add("fill-plain", inner, shares.hp, shares.usableShield, Usable);
    add("fill-plain", inner, 0, shares.hp, Tint());
}

}  // namespace game
