/*
 * Connects the controls of the graphics page with the options that GameOptionManager keeps.
 * Invalidate shows all values, at the start and again after a preset; the Toggle and Change
 * methods store one value each. What touches the blur also has the background behind the popups
 * made again.
 */
#include "screens/option/UIOptionGraphics.h"

#include "account/team/GameOptionManager.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "screens/option/OptionControls.h"
#include "ui/PopupLayer.h"

namespace game {

MEMBERS(UIOptionGraphics, toggleRealTimeShadow, toggleSimplifyEffect, toggleBloom, toggleBlur, switcherByFrameLimit, switcherByResolution,
        switcherByTextureQuality)
METHODS(UIOptionGraphics, ToggleRealTimeShadow, ToggleSimplifyEffect, ToggleBloom, ToggleBlur, ChangeResolution, ChangeTextureQuality,
        ChangeFrameLimit, UsePreset, Invalidate)

static GameOptionManager& Options() { return GameOptionManager::Instance(); }

/// Behind this page, too.
static void BlurAsWanted() {
    PopupLayer* popups = PopupLayer::Instance();
    if (!popups) return;
    // The old background is hidden before a new one is asked for. The option must be stored by
    // then, so callers change it first.
    popups->CheckAllPopupsAndHideBlurredBackground(0, nullptr);
    popups->BlurAgain();
}

void UIOptionGraphics::OnStart() {
    using C = OptionControls;
    // Shows the values while nobody listens yet; the handlers are added after it.
    Invalidate();
    C::Follow(*this, toggleRealTimeShadow, [this] { ToggleRealTimeShadow(); });
    C::Follow(*this, toggleSimplifyEffect, [this] { ToggleSimplifyEffect(); });
    C::Follow(*this, toggleBloom, [this] { ToggleBloom(); });
    C::Follow(*this, toggleBlur, [this] { ToggleBlur(); });
}

// Only reads the options, so it can be called whenever they were changed by something other than
// these controls.
void UIOptionGraphics::Invalidate() {
    using C = OptionControls;
    C::Show(toggleRealTimeShadow, Options().UseRealTimeShadow());
    C::Show(toggleSimplifyEffect, Options().SimplifyEffect());
    C::Show(toggleBloom, Options().UseBloom());
    C::Show(toggleBlur, Options().UseBlur());
    C::Show(switcherByFrameLimit, Options().FrameLimit());
    C::Show(switcherByResolution, Options().Resolution());
    C::Show(switcherByTextureQuality, Options().TextureQuality());
}

void UIOptionGraphics::ToggleRealTimeShadow() { Options().SetUseRealTimeShadow(OptionControls::IsOn(toggleRealTimeShadow)); }
void UIOptionGraphics::ToggleSimplifyEffect() { Options().SetSimplifyEffect(OptionControls::IsOn(toggleSimplifyEffect)); }
void UIOptionGraphics::ToggleBloom() { Options().SetUseBloom(OptionControls::IsOn(toggleBloom)); }
void UIOptionGraphics::ToggleBlur() {
    Options().SetUseBlur(OptionControls::IsOn(toggleBlur));
    // Comes after the setter, so that the background follows the new choice.
    BlurAsWanted();
}

void UIOptionGraphics::ChangeResolution(const String& name) {
    OptionControls::Choose<ResolutionType>(switcherByResolution, name, [](auto type) { Options().SetResolution(type); });
}
void UIOptionGraphics::ChangeTextureQuality(const String& name) {
    OptionControls::Choose<TextureQualityType>(switcherByTextureQuality, name, [](auto type) { Options().SetTextureQuality(type); });
}
// A name that is no member of FrameLimitType leaves the kept limit as it was.
void UIOptionGraphics::ChangeFrameLimit(const String& name) {
    OptionControls::Choose<FrameLimitType>(switcherByFrameLimit, name, [](auto type) { Options().SetFrameLimit(type); });
}

void UIOptionGraphics::UsePreset() {
    Options().UsePreset();
    // The preset changes the options behind the controls' back, so they are read anew. The blur
    // may be among what changed, so it is renewed as well.
    Invalidate();
    BlurAsWanted();
}

}  // namespace game
