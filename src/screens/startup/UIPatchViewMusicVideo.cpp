/*
 * Plays a film in a loop with the background sound paused. Play creates the helper on its first
 * call and hooks the restart to the player's Ended event; CleanUp unhooks it, destroys the helper
 * and lets the sound go on.
 */
#include "screens/startup/UIPatchViewMusicVideo.h"

#include "content/ContentFiles.h"
#include "engine/object/Members.h"
#include "engine/ui/UISprite.h"
#include "engine/video/VideoPlayer.h"
#include "screens/startup/VideoPlayerHelper.h"
#include "sound/BackgroundSoundManager.h"

namespace game {

MEMBERS(UIPatchViewMusicVideo, videoPlayer, videoTexture)

void UIPatchViewMusicVideo::OnEnable() {
    if (videoTexture) videoTexture->Object().SetActive(false);
}

void UIPatchViewMusicVideo::Play() {
    if (!videoPlayer || !videoTexture) return;
    // A source that is already set is kept.
    if (videoPlayer->Source().empty()) videoPlayer->SetSource(ContentFiles::folder + "/film/music-video.mp4");
    videoTexture->Object().SetActive(true);
    if (BackgroundSoundManager::HasInstance()) BackgroundSoundManager::Instance().PauseSoundFor(*this);
    if (!_videoPlayerHelper) {
        _videoPlayerHelper =
            &VideoPlayerHelper::Create(videoPlayer.Get(), videoTexture.Get(), videoTexture->Width(), videoTexture->Height());
        // Added together with the helper, so that repeated calls of Play do not add the handler
        // twice.
        videoPlayer->Ended.Add(this, [this](VideoPlayer&) {
            if (!_videoPlayerHelper) return;
            _videoPlayerHelper->Stop();
            _videoPlayerHelper->Play();
        });
    }
    _videoPlayerHelper->Play();
}

void UIPatchViewMusicVideo::CleanUp() {
    // Cleared first, so a second call returns at once and does not resume the sound again.
    const Ref<VideoPlayerHelper> helper = std::exchange(_videoPlayerHelper, nullptr);
    if (!helper) return;
    if (videoPlayer) videoPlayer->Ended.RemoveAllOf(this);
    helper->Stop();
    helper->CleanupAndDestroy();
    if (BackgroundSoundManager::HasInstance()) BackgroundSoundManager::Instance().ResumeSoundFor(*this);
}

}  // namespace game
