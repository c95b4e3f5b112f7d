#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class UITexture;
class VideoPlayer;
}  // namespace engine

namespace game {

class VideoPlayerHelper;

/// A film with music for downloads that take longer than a game. It begins again until the download is over.
class UIPatchViewMusicVideo : public Component {
    COMPONENT(UIPatchViewMusicVideo, Component)
public:
    void Play();
    void CleanUp();

protected:
    void OnEnable() override;

private:
    Ref<VideoPlayer> videoPlayer;
    Ref<UITexture> videoTexture;
    Ref<VideoPlayerHelper> _videoPlayerHelper;
};

}  // namespace game
