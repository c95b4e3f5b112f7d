#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"

namespace engine {
class UITexture;
class VideoPlayer;
class VideoTexture;
}  // namespace engine

namespace game {

/// Plays what a VideoPlayer has in a picture of the interface. Survives changes of scenes, and tidies up once either of the two is gone.
class VideoPlayerHelper : public Component {
    COMPONENT(VideoPlayerHelper, Component)
public:
    enum class PlayerStep : int32_t { Error = -1, Stop, PrepareRequest, PlayRequest, PlayOk };

    /// Both sides of the picture from 1 to 7680; else it never plays anything.
    static VideoPlayerHelper& Create(VideoPlayer* videoPlayer, UITexture* videoTexture, int videoWidth, int videoHeight);
    void Init(VideoPlayer* videoPlayer, UITexture* videoTexture, int videoWidth, int videoHeight);

    /// From the beginning, unless it plays already. After an error Stop comes first.
    void Play();
    void Stop();
    void CleanupAndDestroy();
    PlayerStep Step() const { return _step; }

protected:
    void OnUpdate() override;
    void OnDestroy() override { Release(); }

private:
    Routine Cleanup();
    void Release();  // of player and picture

    Ref<VideoPlayer> _videoPlayer;
    Ref<VideoTexture> _videoTexture;
    PlayerStep _step = PlayerStep::Stop;
    bool _isDestroying = false;
};

}  // namespace game
