#pragma once

#include "engine/base/List.h"
#include "engine/object/Component.h"
#include "engine/ui/UISprite.h"

namespace engine {

/// Pictures that follow each other on the texture beside it. Their files' names say which belong together: "run_0", "run_1", "jump_0".
class UIPictureAnimation : public Component {
    COMPONENT(UIPictureAnimation, Component)
public:
    float framesPerSecond = 12;

    /// Goes on with those whose names begin so, from the first. The same again goes on where it is.
    void Play(const String& namePrefix, bool again = false);
    void Pause() { playing = false; }

protected:
    void OnUpdate() override;

private:
    void Show();

    List<AssetRef<TextureAsset>> pictures;
    String prefix;
    List<int> chosen;
    bool playing = false;
    double time = 0;
    int shown = -1;
};

}  // namespace engine
