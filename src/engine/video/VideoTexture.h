#pragma once

#include "engine/object/Component.h"
#include "engine/render/Renderer.h"

namespace engine {

class VideoPlayer;

/// Shows a VideoPlayer in the UITexture beside it: the given one, else that on the same object or below it.
class VideoTexture : public Component {
    COMPONENT(VideoTexture, Component)
public:
    void SetPlayer(VideoPlayer* value);

protected:
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    Ref<VideoPlayer> _player;
    bool _isGiven = false;
    Renderer* _renderer = nullptr;
    Texture _texture;
    int _width = 0, _height = 0;
    uint32_t _shown = 0;  // number of the picture
};

}  // namespace engine
