/*
 * Asks the player whether to stream the film, plays it with captions and then leaves the
 * introduction. Play notes when the film was asked for; from then on OnUpdate moves the captions
 * and watches whether the film still plays. When it stands still, OnUpdate either leaves or, after
 * an error, offers another attempt. The answer No, the back button and the end of the film meet in
 * StopAndExit, which starts the way out once.
 */
#include "screens/startup/IntroVideo1View.h"

#include <algorithm>

#include "battle/show/intro/IntroTutorial.h"
#include "content/CdnSetting.h"
#include "content/ContentFiles.h"
#include "core/SystemLanguageUtil.h"
#include "core/TimeUtil.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/record/RecordJson.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "engine/video/VideoPlayer.h"
#include "screens/progress/UIAchievementAlert.h"
#include "screens/startup/VideoPlayerHelper.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {

RECORD_IN(IntroVideo1View, Caption, playTime, keepTime, text)
MEMBERS(IntroVideo1View, videoPlayer, videoTexture, textureWidth, textureHeight, useCaption, labelCaption, captionBlankTime,
        captionFadeInTime, captionFadeOutTime)

namespace {

const Screen<IntroVideo1View> screen({.music = SoundCategory::None, .bar = Bar::None});

/// Only one request for another screen is heard at a time: waits for its turn.
Routine Leave() {
    co_await Until([] { return !ViewLoader::Instance().IsLoading(); });
    IntroTutorial::ExitIntroTutorial();
}

}  // namespace

String IntroVideo1ViewUtil::GetVideoRemoteUrl() {
    return CdnSetting::UseCdn() ? CdnSetting::BuildVideoUrl(videoFilename) : ContentFiles::folder + "/film/" + videoFilename;
}

void IntroVideo1View::ResetPrivateVariables() {
    _videoPlayerHelper = nullptr;
    _videoPlayerError = Empty;
    _videoPlayTime = 0;
    _isTerminating = _isStopStreamingPopupOpen = false;
    _captionIndex = -1;
    _sortedCaptions = Empty;
}

void IntroVideo1View::OnStartup() {
    UIAchievementAlert::Suppress(*this);  // deeds are told once the film has ended
    ViewBackgroundManager::Instance().UnloadAllViewBackgrounds();
    Write(labelCaption, Empty);
    if (useCaption && labelCaption) LoadCaptions();
    const Ref<IntroVideo1View> self = this;
    UIMessagePopup::Show(Empty, Localizer::LT("code.introvideo1view.1"), Localizer::LT("commonstring.word.AnswerType_Yes"),
                         Localizer::LT("commonstring.word.AnswerType_No"), [self](UIPopupResult result) {
        // The answer may come when the view is gone or no longer started; then nothing happens.
        if (!self || !self->IsStarted()) return;
        if (result == UIPopupResult::Yes) self->Play();
        else self->StopAndExit();
    });
}

void IntroVideo1View::OnCleanup() {
    UIAchievementAlert::Unsuppress(*this);
    if (const Ref<VideoPlayerHelper> helper = std::exchange(_videoPlayerHelper, nullptr)) helper->CleanupAndDestroy();
}

void IntroVideo1View::CheckWhenBack(Func<void(bool)> callback) {
    StopAndExit();
    callback(false);  // the way out leads past the battle
}

// ---- the film ----

void IntroVideo1View::Play() {
    _videoPlayerError = Empty;
    // Set before the parts are checked: without a player, OnUpdate finds no error and nothing
    // playing after its wait, and leaves the view.
    _videoPlayTime = TimeUtil::GetCurrentClientTick();
    if (!videoPlayer || !videoTexture) return;  // counts as a film that has ended
    videoPlayer->Failed.RemoveAllOf(this);
    videoPlayer->Failed.Add(this, [this](const String& error) { _videoPlayerError = error; });
    if (!_videoPlayerHelper)
        _videoPlayerHelper = &VideoPlayerHelper::Create(videoPlayer.Get(), videoTexture.Get(), textureWidth, textureHeight);
    videoPlayer->SetSource(IntroVideo1ViewUtil::GetVideoRemoteUrl());
    _videoPlayerHelper->Play();
}

void IntroVideo1View::Stop() {
    if (videoPlayer) videoPlayer->Failed.RemoveAllOf(this);
    if (_videoPlayerHelper) _videoPlayerHelper->Stop();
}

void IntroVideo1View::OnUpdate() {
    ViewBaseEx::OnUpdate();
    if (_videoPlayTime == 0) return;
    UpdateCaption();
    constexpr int64_t Patience = 5000;
    // That nothing plays means little until the film has had time to load: asked for at 20000, it
    // is judged from 25000 on. An open popup or a begun exit also holds this back, or each frame
    // would ask again.
    if (_isTerminating || _isStopStreamingPopupOpen || TimeUtil::GetCurrentClientTick() < _videoPlayTime + Patience) return;
    if (videoPlayer && videoPlayer->IsPlaying()) return;
    if (_videoPlayerError.empty()) StopAndExit();
    else AskToPlayAgain();
}

void IntroVideo1View::AskToPlayAgain() {
    _isStopStreamingPopupOpen = true;
    const Ref<IntroVideo1View> self = this;
    UIMessagePopup::Show(Empty, Localizer::LT("code.introvideo1view.2"), Localizer::LT("code.loginview_sdk.10"),
                         Localizer::LT("PopupBtn_Stop"), [self](UIPopupResult result) {
        if (!self || !self->IsStarted()) return;
        // Lowered so that OnUpdate watches the new attempt, which gets a full wait of its own from
        // Play.
        self->_isStopStreamingPopupOpen = false;
        if (result != UIPopupResult::Yes) return self->StopAndExit();
        self->Stop();
        self->Play();
    });
}

void IntroVideo1View::StopAndExit() {
    Stop();
    // The film is stopped on each call, but the steps below run once, whichever way led here
    // first.
    if (std::exchange(_isTerminating, true)) return;
    if (UIBlockerManager::IsBlocked()) UIBlockerManager::Unblock();  // the battle's end may have left one
    ViewLoader& loader = ViewLoader::Instance();
    // Run by the loader and not by this view, so that the wait doesn't hang on the view's own
    // life.
    loader.GetWorld().Start(loader, Leave());
}

// ---- the words ----

void IntroVideo1View::LoadCaptions() {
    const char* language = EnumNames(static_cast<SystemLanguageId*>(nullptr))->NameOf(int32_t(Localizer::CurLanguage()));
    const Ptr<const Json> captions = ContentFiles::ReadJson(std::string("text/IntroVideoCaption") + (language ? language : "") + ".json");
    // Without a file for this language the list stays empty, and the film runs without words.
    if (!captions) return;
    for (const Json& json : *captions) ReadJson(json, Caption::Type, &_sortedCaptions.emplace_back());
    // CaptionAt does a binary search, which needs this order.
    Sort(_sortedCaptions, [](const Caption& a, const Caption& b) { return a.playTime < b.playTime; });
}

IntroVideo1View::CaptionMoment IntroVideo1View::CaptionAt(const List<Caption>& captions, float time, CaptionTimes times) {
    constexpr float ToTheEnd = 2047;
    // Finds the first caption that begins after `time`; the one before it is shown. With captions
    // at 2 and 6, time 3 finds the one at 6 and shows the one at 2.
    const auto next = std::upper_bound(captions.begin(), captions.end(), time,
                                       [](float moment, const Caption& caption) { return moment < caption.playTime; });
    if (next == captions.begin()) return {};
    const Caption& shown = *(next - 1);
    // A keepTime of its own goes first. Otherwise the caption lasts until the blank before the
    // next one: with captions at 2 and 6 and a blank of 0.5, that is 3.5 seconds.
    const float keep = shown.keepTime > 0       ? shown.keepTime
                       : next == captions.end() ? ToTheEnd
                                                : next->playTime - shown.playTime - times.blank;
    const float since = time - shown.playTime;
    // The end is tested first, so a fadeOut of 0 never becomes a divisor. With keep 3.5 and both
    // fades 0.25, alpha is 0.4 after 0.1 seconds, 4 after one second, which is cut to 1 below, 0.4
    // again after 3.4, and 0 from 3.5 on.
    const float alpha = since >= keep                  ? 0
                        : since > keep - times.fadeOut ? (keep - since) / times.fadeOut
                        : times.fadeIn > 0             ? since / times.fadeIn
                                                       : 1;
    // The index stays with a caption that has faded out; -1 is left for the time before the first
    // one.
    return {int32_t(next - captions.begin()) - 1, std::clamp(alpha, 0.0f, 1.0f)};
}

void IntroVideo1View::UpdateCaption() {
    if (!useCaption || !labelCaption || !videoPlayer) return;
    const CaptionMoment now =
        CaptionAt(_sortedCaptions, float(videoPlayer->Time()), {captionBlankTime, captionFadeInTime, captionFadeOutTime});
    labelCaption->SetAlpha(now.alpha);
    // Alpha is written every frame, the text only when another caption begins.
    if (std::exchange(_captionIndex, now.index) == now.index || now.index < 0) return;
    std::string text = _sortedCaptions[size_t(now.index)].text;
    // The file's text holds a backslash and an n as two characters. The line break put in their
    // place can't form a new pair, so the loop ends.
    for (size_t at; (at = text.find("\\n")) != text.npos;) text.replace(at, 2, "\n");
    labelCaption->SetText(text);
}

}  // namespace game
