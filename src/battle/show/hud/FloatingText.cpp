/*
 * A text lives from Begin, which sets back all state because objects are used again, to the
 * Advance that returns false. Advance finds the place in the world, has HudSight project it, and
 * lets the curves set position, scale and alpha. Climb and Yield only change numbers that the next
 * Advance reads.
 */
#include "battle/show/hud/FloatingText.h"

#include <algorithm>
#include <cmath>

#include "battle/show/hud/HudSight.h"
#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIWidget.h"

namespace game {

MEMBERS(FloatingText, label)

static constexpr float UnitsPerMetre = 85;  // as the battle's camera usually stands

// Counts UTF-8 characters by skipping continuation bytes: ASCII is taken as 0.55 of the height
// wide, others as the full height. "120" at size 34 is 1.65 * 0.4 = 0.66 wide and 0.4 high.
Vec2 FloatingText::RoomOf(const String& words, float size) {
    float letters = 0;
    for (const char letter : words.View())
        if ((uint8_t(letter) & 0xc0) != 0x80) letters += uint8_t(letter) < 0x80 ? 0.55f : 1;
    return Vec2{letters, 1} * (size / UnitsPerMetre);
}
Rect FloatingText::OnScreen() const {
    const Vec2 size = room * (UnitsPerMetre * look.scale / UnitsPerWorld);
    const Vec3 at = Object().Position();
    return {at.x - size.x / 2, at.y - size.y / 2, size.x, size.y};
}
void FloatingText::Yield(bool yields, float seconds) {
    constexpr float Speed = 9;
    clear = yields ? std::max(0.0f, clear - Speed * seconds) : std::min(1.0f, clear + Speed * seconds);
}

void FloatingText::Begin(const Look& newLook, const String& text, GameObject* followed, Vec3 from, const Pile& inPile, int32_t ownId,
                         double now) {
    room = RoomOf(text, newLook.size);
    look = newLook;
    pile = inPile;
    id = ownId;
    target = followed;
    offset = followed ? from - followed->Position() : Vec3{};
    place = from;
    began = now;
    raised = 0;
    clear = 1;
    if (!label) label = Object().GetInChildren<UILabel>();
    if (!label) return;
    label->SetFontSize(look.size);
    label->SetLetterSpacing(float(look.letterSpacing));
    label->SetColor(look.color);
    label->SetText(text);
}

String FloatingText::Words() const { return label ? label->Text() : String(Empty); }
bool FloatingText::IsInLight() const { return pile.of && pile.of->Layer() == LayerFocus; }

bool FloatingText::Advance(const HudSight& sight, double now, float alpha) {
    const auto last = [](const Curve* curve) { return curve ? curve->LastTime() : 0; };
    const auto at = [](const Curve* curve, float time, float otherwise) {
        return curve && !curve->keys.empty() ? curve->At(time) : otherwise;
    };
    // Drifts don't count towards the end. The 0.1 keeps fmod from dividing by 0 where there are no
    // curves.
    const float duration = std::max({last(look.rises), last(look.grows), last(look.fades), 0.1f});
    const float age = float(now - began);
    // Below 0 while it stays. With stays 0.5 and a duration of 1 it ends after age 1.5; a looping
    // one is at 0.3 again at age 1.8.
    float time = age - look.stays;
    if (time > duration && !look.loops) return false;
    if (time > duration) time = std::fmod(time, duration);

    const bool follows = target && (look.follows < 0 || age < look.follows);
    if (follows) place = target->Position() + offset;
    float distance = 0;
    const Vec3 seen = sight.Place(place, &distance);
    constexpr float Unit = 1 / UnitsPerWorld;
    Object().SetPosition(seen + Vec3{at(look.drifts, time, 0) * look.driftWeight * Unit, (at(look.rises, time, 0) + raised) * Unit, 0});
    // Growth goes by age, not by time, so it starts at once even while the text stays.
    Object().SetLocalScale(std::max(0.001f, at(look.grows, age, 1) * look.scale));
    if (sight.IsInside(place)) {  // words over whoever stands at the picture's edge are read to their end
        const Rect words = OnScreen();
        Object().SetPosition(Object().Position() + Vec3{sight.Inside(words).x - words.x, 0, 0});
    }
    // What lies behind the eye is projected too, so only a distance above 0 may show.
    if (label) label->SetAlpha(distance > 0 ? at(look.fades, time, 1) * alpha * clear : 0);
    return true;
}

}  // namespace game
