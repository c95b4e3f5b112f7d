#pragma once

#include "core/Game.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"
#include "engine/object/Template.h"

namespace game {

/// The very first picture: a sign with its sound, for a few seconds, then the login screen.
class LogoScene : public Component {
    COMPONENT(LogoScene, Component)
protected:
    void OnStart() override;

private:
    Routine Show();

    String clip;
    AssetRef<const Template> logoTemplate;
    float preDelay = 1, postDelay = 5;
};

}  // namespace game
