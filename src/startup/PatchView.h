#pragma once

#include "content/CdnBundleDownloader.h"
#include "startup/PatchViewParam.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
class UIProgressBar;
}  // namespace engine

namespace game {

class UIPatchViewInteraction;

/// Brings in what the game lacks before the player may enter, then gives way to the login screen, which goes on where it was.
///
/// A failure tells what it was and begins again at the sizes; what has arrived is not fetched twice.
class PatchView : public ViewBaseEx<PatchViewParam>, public CdnBundleDownloader::IListener {
    COMPONENT(PatchView, ViewBaseEx<PatchViewParam>)
public:
    game::ViewType ViewType() const override { return game::ViewType::PatchView; }
    /// The button beside the sizes.
    void Confirm();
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
    List<CdnBundleInfo> Targets() const;

    Ref<GameObject> objPatchInfoRoot;
    Ref<UILabel> labelPatchInfo, labelPatchInfoDescription, labelPatchInfoProceedButton, labelPatchProgressPercent;
    Ref<UIProgressBar> barPatchProgress;
    Ref<UIPatchViewInteraction> interaction;  // to pass the time

    Ref<CdnBundleDownloader> downloader;
    bool isSpaceChecked = false;
    int shownPercent = -1;  // the text is made anew only when it changes
};

}  // namespace game
