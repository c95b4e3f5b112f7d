/*
 * Shows one caption at a time at full strength, then fades it out and hides its panel, with the
 * static calls acting on the instance set in OnCreate.
 */
#include "chess/show/UIChessGameCaption.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIChessGameCaption, alphaPanel, duration, label)

static PerWorld<Ref<UIChessGameCaption>> instance;

void UIChessGameCaption::OnCreate() {
    instance = this;
    HideImmediately();
}
void UIChessGameCaption::HideImmediately() {
    GetWorld().GetTweens().Cancel(_alphaDesc);
    if (alphaPanel) alphaPanel->Object().SetActive(false);
}
void UIChessGameCaption::Close() {
    if (instance) instance->HideImmediately();
}

void UIChessGameCaption::Show(const String& text) {
    if (!instance || !instance->alphaPanel) return;
    UIChessGameCaption& self = *instance;
    // Cancels a fade still running from the caption before, which would otherwise dim and hide the
    // new text.
    self.HideImmediately();
    Write(self.label, text);
    self.alphaPanel->Object().SetActive(true);
    self.alphaPanel->SetAlpha(1);
    // Unscaled time keeps the caption's length independent of the game's speed: with a duration of
    // 2 it is gone after 2.2 seconds.
    TweenOptions fade{.seconds = 0.2f, .delay = self.duration, .clock = TweenClock::Unscaled};
    fade.done = [&self] { self.HideImmediately(); };
    self._alphaDesc = self.GetWorld().GetTweens().Run(&self, 1, 0, fade, [&self](float alpha) { self.alphaPanel->SetAlpha(alpha); });
}

}  // namespace game
