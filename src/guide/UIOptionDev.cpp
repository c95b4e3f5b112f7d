/*
 * Connects two developer toggles with their settings. The frame rate display is kept by
 * GameOptionManager, the recording mode by ViewRoot, which may not exist.
 */
#include "guide/UIOptionDev.h"

#include "engine/object/Members.h"
#include "guide/OptionControls.h"
#include "team/GameOptionManager.h"
#include "ui/ViewRoot.h"

namespace game {

MEMBERS(UIOptionDev, toggleFps, toggleRecording)
METHODS(UIOptionDev, ToggleFps, ToggleRecording)

static GameOptionManager& Options() { return GameOptionManager::Instance(); }

void UIOptionDev::OnStart() {
    using C = OptionControls;
    C::Show(toggleFps, Options().ShowFps());
    // Shown as off while there is no ViewRoot.
    C::Show(toggleRecording, ViewRoot::Instance() && ViewRoot::Instance()->IsRecodingMode());
    C::Follow(*this, toggleFps, [this] { ToggleFps(); });
    C::Follow(*this, toggleRecording, [this] { ToggleRecording(); });
}

void UIOptionDev::ToggleFps() { Options().SetShowFps(OptionControls::IsOn(toggleFps)); }
void UIOptionDev::ToggleRecording() {
    // Without a ViewRoot the toggle moves but nothing is stored.
    if (ViewRoot* root = ViewRoot::Instance()) root->SetIsRecodingMode(OptionControls::IsOn(toggleRecording));
}

}  // namespace game
