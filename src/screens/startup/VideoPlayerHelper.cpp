/*
 * Takes a video player step by step from preparing to playing and shows it through a VideoTexture
 * on a UITexture's object. Play asks for preparation, the Prepared event starts playback, and
 * Started confirms it; Stop leads back to the beginning from any step. OnUpdate notices when
 * player or texture has gone and starts the cleanup, which ends with the helper's own object being
 * destroyed.
 */
#include "screens/startup/VideoPlayerHelper.h"

#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UISprite.h"
#include "engine/video/VideoPlayer.h"
#include "engine/video/VideoTexture.h"
#include "sound/SoundManager.h"

namespace game {

MEMBERS(VideoPlayerHelper)

VideoPlayerHelper& VideoPlayerHelper::Create(VideoPlayer* videoPlayer, UITexture* videoTexture, int videoWidth, int videoHeight) {
    World& world = Application::Instance()->GetWorld();
    GameObject& object = world.Create("~VideoPlayerHelper");
    world.Keep(object);
    auto& helper = object.Add<VideoPlayerHelper>();
    helper.Init(videoPlayer, videoTexture, videoWidth, videoHeight);
    return helper;
}

void VideoPlayerHelper::Init(VideoPlayer* videoPlayer, UITexture* videoTexture, int videoWidth, int videoHeight) {
    constexpr int Largest = 7680;
    const auto fits = [](int side) { return side >= 1 && side <= Largest; };
    // After a refusal both references stay null, so Play does nothing and the next OnUpdate starts
    // the cleanup. The helper that Create returned then lives only a little longer.
    if (!videoPlayer || !videoTexture || !fits(videoWidth) || !fits(videoHeight)) return;
    _videoPlayer = videoPlayer;
    _videoTexture = &videoTexture->Object().GetOrAdd<VideoTexture>();
    _videoTexture->SetPlayer(videoPlayer);
    videoPlayer->SetPlayOnAwake(false);
    videoPlayer->SetSize(videoWidth, videoHeight);
    videoPlayer->SetGroup(SoundManager::Instance().GetMixerGroup("bgm"));  // whoever wants no music wants none here

    videoPlayer->Prepared.Add(this, [this](VideoPlayer& player) {
        // Preparation may finish after Stop was called. The step is no longer PrepareRequest then,
        // and playback must not begin.
        if (_isDestroying || _step != PlayerStep::PrepareRequest) return;
        _step = PlayerStep::PlayRequest;
        player.Play();
    });
    videoPlayer->Started.Add(this, [this](VideoPlayer&) {
        if (_step == PlayerStep::PlayRequest) _step = PlayerStep::PlayOk;
    });
    videoPlayer->Failed.Add(this, [this](const String&) { _step = PlayerStep::Error; });
}

void VideoPlayerHelper::Play() {
    if (_isDestroying || !_videoPlayer || _step != PlayerStep::Stop) return;
    _step = PlayerStep::PrepareRequest;
    _videoPlayer->Prepare();
}

void VideoPlayerHelper::Stop() {
    if (!_videoPlayer) return;
    _videoPlayer->Stop();
    // Set after the player's own Stop, so that the step ends here whatever an event has set during
    // that call.
    _step = PlayerStep::Stop;
}

void VideoPlayerHelper::OnUpdate() {
    if (!_isDestroying && (!_videoPlayer || !_videoTexture)) CleanupAndDestroy();
}

void VideoPlayerHelper::CleanupAndDestroy() {
    // OnUpdate calls this in each frame until the object is gone; the exchange lets only the first
    // call start the routine.
    if (std::exchange(_isDestroying, true)) return;
    GetWorld().Start(*this, Cleanup());
}

Routine VideoPlayerHelper::Cleanup() {
    // Stop has to come before Release, which empties _videoPlayer and would leave Stop with
    // nothing to halt.
    Stop();
    Release();
    co_await NextFrame();  // what is drawn now may still show the last picture
    Object().Destroy();
}

void VideoPlayerHelper::Release() {
    // The handlers hold this, so they must be taken off before the helper dies. Cleanup and
    // OnDestroy both come here; the second call finds null and does nothing.
    if (const Ref<VideoPlayer> player = std::exchange(_videoPlayer, nullptr)) {
        player->Prepared.RemoveAllOf(this);
        player->Started.RemoveAllOf(this);
        player->Failed.RemoveAllOf(this);
    }
    if (const Ref<VideoTexture> picture = std::exchange(_videoTexture, nullptr)) GetWorld().Destroy(*picture);
}

}  // namespace game
