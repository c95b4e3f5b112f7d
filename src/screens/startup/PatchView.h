#pragma once

#include "content/CdnBundleDownloader.h"
#include "core/RandomGenerator.h"
#include "engine/ui/UISprite.h"
#include "screens/startup/PatchViewParam.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
class UIProgressBar;
}  // namespace engine

namespace game {

class UIPatchViewInteraction;
class UIPatchViewMusicVideo;

/// Brings in what the game lacks before the player may enter, then gives way to the login screen, which goes on where it was.
///
/// A failure tells what it was and begins again at the sizes; what has arrived is not fetched twice. Meanwhile heroes are shown, and the
/// player has something to catch, or to watch when it takes very long.
class PatchView : public ViewBaseEx<PatchViewParam>, public CdnBundleDownloader::IListener {
    COMPONENT(PatchView, ViewBaseEx<PatchViewParam>)
public:
    /// A picture of the slideshow. "Tex_LoadingBG_Hero_3" shows hero 3, who is introduced beside it.
    struct BgConfig {
        String texPath;
        bool embedded = false;  // is there before anything was downloaded
        static const RecordType Type;
    };

    /// The button beside the sizes.
    void Confirm();
    /// Begins the slideshow, unless it runs or something is to be watched in its place.
    void ShowActorBg();
    void CheckWhenBack(Func<void(bool)> callback) override { callback(false); }

    void OnStepChanged(CdnBundleDownloader& downloader, CdnBundleDownloader::Step step) override;
    void OnException(CdnBundleDownloader& downloader, const Exception& exception, CdnBundleDownloader::ExceptionHandlingMode mode) override;

protected:
    void OnStartup() override;
    void OnCleanup() override;
    void OnUpdate() override;

private:
    struct Sizes {
        int64_t download = 0, unpack = 0;  // bytes
    };
    Routine Prepare();
    Routine Measure(Func<void(const Exception&, Sizes)> callback);
    Routine Download();
    Routine HandleCdnException(Exception exception);
    void ShowPatchInfo(Sizes sizes);
    void ShowProgress();
    void ShowQuiet(bool downloads);
    List<CdnBundleInfo> Targets() const;

    // ---- the slideshow ----
    /// The same picture rarely comes again soon.
    struct Lottery {
        MersenneTwisterGenerator generator;
        List<float> all, embedded;  // modifiers of the two drums
    };
    const BgConfig* Draw(bool onlyEmbedded);
    Ptr<TextureAsset> LoadBg(const BgConfig* config);
    Routine ShowActors();
    Routine ProcessBg(Ptr<TextureAsset> picture, int32_t race);
    Routine Fade(float to, float seconds);
    void SetBgAlpha(float alpha);

    Ref<GameObject> objPatchInfoRoot, stateQuiet;
    Ref<UILabel> labelPatchInfo, labelPatchInfoDescription, labelPatchInfoProceedButton, labelPatchProgressPercent;
    Ref<UIProgressBar> barPatchProgress;
    Ref<UIPatchViewInteraction> interaction;  // to pass the time
    Ref<UIPatchViewMusicVideo> musicVideo;
    Ptr<UISwitcherByBool> switchByDownloadingLargeSize;
    List<Ptr<BgConfig>> bgConfigs;
    Ref<UITexture> texBg;
    Ref<UILabel> labelActorName, labelActorNickname, labelActorDesc;
    float durationOfDescFadeIn = 0.8f, durationOfDescFadeOut = 0.5f, durationOfActorIdle = 6;  // seconds

    Ref<CdnBundleDownloader> downloader;
    CdnBundleDownloader::Step reached = CdnBundleDownloader::Step::None;  // the last one before it failed
    bool isSpaceChecked = false;
    struct Shown {
        char step = 0;
        int percent = 0;
        int64_t tenths = 0;  // of a megabyte
        bool operator==(const Shown&) const = default;
    };
    Shown shown;        // the text is made anew only when it changes
    int64_t known = 0;  // bytes that had come a frame ago
    float quietFor = 0;
    bool _downloadingLargeSize = false, _showActorBg = false;
    Dict<String, Ptr<TextureAsset>> _texsLoaded;
    std::unique_ptr<Lottery> lottery;
    RoutineHandle showing;
};

}  // namespace game
