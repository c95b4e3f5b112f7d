#pragma once

#include "core/Game.h"
#include "engine/audio/AudioClip.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"

namespace game {

/// A touch sounds by a clip of its own, which no table knows.
class UIButtonSoundClip : public Component {
    COMPONENT(UIButtonSoundClip, Component)
protected:
    void OnStart() override;

private:
    AssetRef<AudioClip> clip;
};

}  // namespace game
