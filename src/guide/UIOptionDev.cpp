#include "guide/UIOptionDev.h"

#include "engine/object/Members.h"
#include "guide/OptionControls.h"
#include "team/GameOptionManager.h"

namespace game {

MEMBERS(UIOptionDev, toggleFps)
METHODS(UIOptionDev, ToggleFps)

static GameOptionManager& Options() { return GameOptionManager::Instance(); }

void UIOptionDev::OnStart() {
    using C = OptionControls;
    C::Show(toggleFps, Options().ShowFps());
    C::Follow(*this, toggleFps, [this] { ToggleFps(); });
}

void UIOptionDev::ToggleFps() { Options().SetShowFps(OptionControls::IsOn(toggleFps)); }

}  // namespace game
