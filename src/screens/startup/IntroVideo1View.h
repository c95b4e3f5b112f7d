#pragma once

#include "engine/base/List.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
class UITexture;
class VideoPlayer;
}  // namespace engine

namespace game {

class VideoPlayerHelper;

struct IntroVideo1ViewParam : ViewParam {};

struct IntroVideo1ViewUtil {
    static constexpr const char* videoFilename = "s3intro_wide.mp4";
    /// Without a content network, the film that is built in.
    static String GetVideoRemoteUrl();
};

/// The film after the introductory battle, with words below it. The player is asked first, because it is streamed. However it ends, the
/// player leaves the introduction.
class IntroVideo1View : public ViewBaseEx<IntroVideo1ViewParam> {
    COMPONENT(IntroVideo1View, ViewBaseEx<IntroVideo1ViewParam>)
public:
    struct Caption {
        float playTime = 0;  // seconds of the film
        float keepTime = 0;  // seconds; 0: until shortly before the next
        String text;         // "\n" begins a line
        static const RecordType Type;
    };
    /// Seconds. The blank is what remains dark before the next caption.
    struct CaptionTimes {
        float blank = 0, fadeIn = 0, fadeOut = 0;
    };
    struct CaptionMoment {
        int32_t index = -1;  // none yet
        float alpha = 0;
    };
    /// Of captions in the order of their times.
    static CaptionMoment CaptionAt(const List<Caption>& captions, float time, CaptionTimes times);

    void CheckWhenBack(Func<void(bool)> callback) override;

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;
    void OnUpdate() override;

private:
    void LoadCaptions();
    void UpdateCaption();
    void Play();
    void Stop();
    void AskToPlayAgain();
    void StopAndExit();

    Ref<VideoPlayer> videoPlayer;  // set by the template
    Ref<UITexture> videoTexture;
    int32_t textureWidth = 1280, textureHeight = 720;
    bool useCaption = true;
    Ref<UILabel> labelCaption;
    float captionBlankTime = 0.5f, captionFadeInTime = 0.25f, captionFadeOutTime = 0.25f;

    Ref<VideoPlayerHelper> _videoPlayerHelper;
    String _videoPlayerError;
    int64_t _videoPlayTime = 0;  // when it was asked for; 0: not yet
    bool _isTerminating = false, _isStopStreamingPopupOpen = false;
    int32_t _captionIndex = -1;
    List<Caption> _sortedCaptions;
};

}  // namespace game
