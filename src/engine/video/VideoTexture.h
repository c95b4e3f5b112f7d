#pragma once

#include "engine/object/Component.h"
#include "engine/render/Renderer.h"

namespace engine {

/// Shows the VideoPlayer on the same object, or the one below it, in the UITexture beside it.
class VideoTexture : public Component {
    COMPONENT(VideoTexture, Component)
protected:
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    Renderer* _renderer = nullptr;
    Texture _texture;
    int _width = 0, _height = 0;
    uint32_t _shown = 0;  // number of the picture
};

}  // namespace engine
