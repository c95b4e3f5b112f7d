/*
 * Shows three switches for developers and stores their changes. Two of them are kept in the
 * options, while the recording mode belongs to ViewRoot. Their state is shown before the page
 * begins to listen.
 */
#include "screens/option/UIOptionDev.h"

#include "account/team/GameOptionManager.h"
#include "engine/object/Members.h"
#include "screens/option/OptionControls.h"
#include "ui/ViewRoot.h"

namespace game {

MEMBERS(UIOptionDev, toggleFps, toggleRecording, toggleShowActorState)
METHODS(UIOptionDev, ToggleFps, ToggleRecording, ToggleShowActorState)

static GameOptionManager& Options() { return GameOptionManager::Instance(); }

void UIOptionDev::OnStart() {
    using C = OptionControls;
    C::Show(toggleFps, Options().ShowFps());
    // Without a ViewRoot the toggle shows off.
    C::Show(toggleRecording, ViewRoot::Instance() && ViewRoot::Instance()->IsRecodingMode());
    C::Show(toggleShowActorState, Options().ShowActorState());
    C::Follow(*this, toggleFps, [this] { ToggleFps(); });
    C::Follow(*this, toggleRecording, [this] { ToggleRecording(); });
    C::Follow(*this, toggleShowActorState, [this] { ToggleShowActorState(); });
}

void UIOptionDev::ToggleFps() { Options().SetShowFps(OptionControls::IsOn(toggleFps)); }
void UIOptionDev::ToggleShowActorState() { Options().SetShowActorState(OptionControls::IsOn(toggleShowActorState)); }
void UIOptionDev::ToggleRecording() {
    // The mode is set on the living ViewRoot; when there is none, the change is dropped.
    if (ViewRoot* root = ViewRoot::Instance()) root->SetIsRecodingMode(OptionControls::IsOn(toggleRecording));
}

}  // namespace game
