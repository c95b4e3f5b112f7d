/*
 * Fetches and unpacks the bundles that its parameter names, while a slideshow, a game or a music
 * video passes the time. OnStartup starts Prepare, which cleans, measures and shows the panel;
 * Confirm hides the panel and starts Download, which returns to the previous screen on success. A
 * failure is shown by HandleCdnException and leads through Prepare back to the panel, so the
 * player confirms the next try. OnUpdate polls the same downloader for the bar, the text and the
 * reported marks, and the slideshow runs beside it in `showing`.
 */
#include "screens/startup/PatchView.h"

#include <algorithm>
#include <cmath>

#include "account/hero/ActorDescTool.h"
#include "content/CdnBundleManager.h"
#include "content/CdnBundleTools.h"
#include "content/CdnConfigManager.h"
#include "content/CdnExceptionLogger.h"
#include "content/ContentFiles.h"
#include "content/FileExceptionHandler.h"
#include "content/StorageUtil.h"
#include "core/GlobalSaveData.h"
#include "core/KnockBackLottery.h"
#include "core/Reply.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "screens/startup/UICdnExceptionPopup.h"
#include "screens/startup/UIPatchViewInteraction.h"
#include "screens/startup/UIPatchViewMusicVideo.h"
#include "screens/startup/UserProgress.h"
#include "text/Localizer.h"
#include "text/StringResourceManager.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/ViewLoader.h"

namespace game {

RECORD_IN(PatchView, BgConfig, texPath, embedded)
MEMBERS(PatchView, objPatchInfoRoot, labelPatchInfo, labelPatchInfoDescription, labelPatchInfoProceedButton, labelPatchProgressPercent,
        stateQuiet, barPatchProgress, interaction, musicVideo, switchByDownloadingLargeSize, bgConfigs, texBg, labelActorName,
        labelActorNickname, labelActorDesc, durationOfDescFadeIn, durationOfDescFadeOut, durationOfActorIdle)
METHODS(PatchView, Confirm, ShowActorBg)

namespace {

using Step = CdnBundleDownloader::Step;

const Screen<PatchView> screen({.bar = Bar::None, .isBeforeGame = true});

String Text(const char* key) { return Localizer::LT(key); }
// Counts in thousands, not 1024: 1,234,567 bytes become 1234 and then 1.234. InAll would keep
// that, Room would make it 2, and InAll lifts 30,000 bytes from 0.03 to 0.1.
float Megabytes(int64_t bytes) { return float(bytes / 1000) / 1000; }
/// A few changed words are no "0.0 MB" either.
float InAll(int64_t bytes) { return std::max(0.1f, Megabytes(bytes)); }

/// Whoever has to make room needs no thousandths.
float Room(int64_t bytes) { return std::ceil(Megabytes(bytes)); }

/// What the server is told of the way, so that it knows where players give up.
struct Mark {
    float share;
    int32_t progress;
};
constexpr Mark DownloadMarks[] = {{0.8f, 50}, {0.6f, 40}, {0.4f, 30}, {0.2f, 20}, {0.1f, 15}, {0.05f, 13}, {0.01f, 11}};
constexpr Mark UnpackMarks[] = {{0.8f, 67}, {0.6f, 66}, {0.4f, 65}, {0.2f, 64}, {0.1f, 63}, {0.01f, 62}};

// The tables must fall from high to low, since the first mark reached wins: a download share of
// 0.45 passes 0.8 and 0.6 by and reports 30. Below the last mark nothing is reported, nor at 1,
// where the change of step speaks for itself.
void Report(std::span<const Mark> marks, float share) {
    if (share >= 1) return;
    for (const Mark& mark : marks)
        if (share >= mark.share) return RaiseUserProgress(mark.progress);
}

}  // namespace

void PatchView::OnStartup() {
    RaiseUserProgress(UserProgressType::CdnDownloadReady);
    isSpaceChecked = false;
    shown = {};
    known = 0;
    _downloadingLargeSize = _showActorBg = false;
    SetBgAlpha(0);
    if (interaction) interaction->OnStartup();
    GetWorld().Start(*this, Prepare());
    static const BgConfig Default{"Tex_LoadingBG_Loading_Default", true};
    // The first picture introduces no hero, hence the 0. It runs beside Prepare, so something is
    // on show while files are cleaned and measured.
    showing = GetWorld().Start(*this, ProcessBg(LoadBg(&Default), 0));
}
void PatchView::OnCleanup() {
    if (interaction) interaction->OnCleanup();
    if (musicVideo) musicVideo->CleanUp();
    // The slideshow has to stop before its picture and the loaded textures are let go, or it could
    // go on to set another.
    showing.Stop();
    if (texBg) texBg->SetPicture(Ptr<TextureAsset>());
    _texsLoaded = Empty;
    if (downloader) CdnBundleDownloader::Destroy(downloader.Get());
    downloader = nullptr;
}

// Goes round until cleaning and measuring have both succeeded; after each failure the player reads
// a popup first. A downloader that has finished, well or badly, is reset here before it is used
// again.
Routine PatchView::Prepare() {
    Show(objPatchInfoRoot, false);
    for (;;) {
        if (!downloader) downloader = &CdnBundleDownloader::Create(this);
        else if (downloader->IsDone()) downloader->Reset();

        const Reply<Exception> cleaned, measured;
        const Func<void(Exception)> clean = cleaned, measure = measured;
        const auto sizes = std::make_shared<Sizes>();
        CdnBundleCleaner::Clean(CdnBundleManager::BundleInfos(), StorageUtil::DownloadDir(), StorageUtil::OriginalDir(),
                                [clean](const Exception& exception) { clean(exception); });
        Exception failure = co_await cleaned;
        // Sizes are measured after cleaning, so that they count what is really left in the
        // folders.
        if (!failure) {
            co_await Measure([sizes, measure](const Exception& exception, Sizes found) {
                *sizes = found;
                measure(exception);
            });
            failure = co_await measured;
        }
        if (!failure) {
            ShowPatchInfo(*sizes);
            co_return;
        }
        co_await HandleCdnException(failure);
    }
}

// Both sizes reach the callback before the routine ends, so a caller that awaits it can use them
// on the next line. On failure the callback gets the exception as well, and the caller has to look
// at it.
Routine PatchView::Measure(Func<void(const Exception&, Sizes)> callback) {
    List<CdnBundleInfo> bundles;
    for (const auto& [name, bundle] : Param()->bundleInfosToDownload) bundles.push_back(bundle);
    const Done measured;
    const Func<void()> done = measured;
    CdnBundleCalculator::CalculateDownloadAndDecompressSize(bundles, StorageUtil::DownloadDir(), StorageUtil::OriginalDir(),
                                                            [callback, done](const Exception& exception, int64_t download, int64_t unpack) {
        callback(exception, {download, unpack});
        done();
    });
    co_await measured;
}

void PatchView::ShowPatchInfo(Sizes sizes) {
    Show(objPatchInfoRoot, true);
    // A download is named with its size even if there is also something to unpack. With neither,
    // the text for the video is shown.
    if (labelPatchInfo)
        labelPatchInfo->SetText(sizes.download > 0 ? Format(Text("code.patchview.10"), InAll(sizes.download))
                                : sizes.unpack > 0 ? Text("Cdn_Msg_Decompress")
                                                   : Text("Cdn_Msg_DownloadVideo"));
    Write(labelPatchInfoDescription, Text("code.patchview.14"));
    Write(labelPatchInfoProceedButton, Text("login.patchview.download.button_now"));

    constexpr float Large = 500;
    const Ptr<const CdnConfig>& config = CdnConfigManager::Instance().Config();
    // Above 500 MB, and if the configuration allows it, the music video takes the place of both
    // the game and the slideshow. Exactly 500 is not yet large.
    _downloadingLargeSize = config && config->PlayMusicVideoDuringPatch() && Megabytes(sizes.download) > Large;
    Switch(switchByDownloadingLargeSize, _downloadingLargeSize);
}

void PatchView::Confirm() {
    // The panel is also the lock: once it is hidden, a second tap can't start a second download.
    if (!objPatchInfoRoot || !objPatchInfoRoot->ActiveSelf()) return;
    RaiseUserProgress(UserProgressType::CdnDownloadTouch);
    objPatchInfoRoot->SetActive(false);
    GetWorld().Start(*this, Download());
}

Routine PatchView::Download() {
    // Space is checked once for each opening of the view; a new try after a failure goes straight
    // to the download.
    if (!std::exchange(isSpaceChecked, true)) {
        const Reply<Sizes> measured;
        const Func<void(Sizes)> answer = measured;
        const auto failure = std::make_shared<Exception>();
        co_await Measure([answer, failure](const Exception& exception, Sizes sizes) {
            *failure = exception;
            answer(sizes);
        });
        const Sizes sizes = co_await measured;
        if (*failure) {
            co_await HandleCdnException(*failure);
            co_await Prepare();
            co_return;
        }
        // This is a warning and no barrier: when it has been read, the download starts all the
        // same. If the disk does fill up, that comes back as a failure and is handled like the
        // others.
        if (StorageUtil::GetFreeSpace() < sizes.unpack) {
            const Done read;
            UICdnDiskFullWarningPopup::Show(Format(Text("Cdn_DiskFullWarning"), Room(sizes.unpack)), read);
            co_await read;
        }
    }

    if (interaction && interaction->IsGameStarted()) {  // after a failure it simply goes on
    } else if (_downloadingLargeSize) {
        if (musicVideo) {
            musicVideo->CleanUp();
            musicVideo->Play();
        }
    } else if (interaction) {
        const Done ranIn;
        interaction->StartGame(ranIn);
        // The download waits until the game has reported that it is ready.
        co_await ranIn;
    }
    ShowActorBg();
    const CdnRegionConfig& region = *CdnConfigManager::Instance().SelectedRegionConfig();
    const bool wantsLess = GlobalSaveData::Instance().CdnQuality() == GlobalSaveData::CdnQualityType::Low;
    const Reply<Exception> ended;
    const Func<void(Exception)> end = ended;
    downloader->Download(region.patch_type, wantsLess ? region.patch_url_low : region.patch_url, StorageUtil::DownloadDir(),
                         StorageUtil::OriginalDir(), Targets(), [end](const Exception& exception) { end(exception); });
    if (const Exception failure = co_await ended) {
        co_await HandleCdnException(failure);
        // Prepare brings the panel back and this routine ends; the next Confirm starts a new one.
        co_await Prepare();
        co_return;
    }
    // A running game is ended and waited for before the view is left.
    if (interaction && interaction->IsGameStarted()) {
        const Done ranOff;
        interaction->EndGame(ranOff);
        co_await ranOff;
    }
    // Texts read before the download are dropped first, so that the screen returned to finds the
    // new ones.
    StringResourceManager::ClearAndReload();
    ViewLoader::Instance().BackToPrev(Unasked());
}

/// The pictures of loading screens first: they are wanted while the rest still comes.
List<CdnBundleInfo> PatchView::Targets() const {
    List<CdnBundleInfo> bundles;
    // Each still goes to the very front, so stills end up in reverse order and the rest keep
    // theirs: a, still 1, b, still 2 become still 2, still 1, a, b.
    for (const auto& [name, bundle] : Param()->bundleInfosToDownload)
        bundles.insert(name.starts_with("film/stills") ? bundles.begin() : bundles.end(), bundle);
    return bundles;
}

Routine PatchView::HandleCdnException(Exception exception) {
    if (musicVideo) musicVideo->CleanUp();
    const Done closed;
    if (!FileExceptionHandler::IsDiskFullException(exception)) {
        UICdnExceptionPopup::Show(exception, closed);
    } else {
        const auto needed = std::make_shared<int64_t>(0);
        // The size is measured anew, because a download that broke off may already have changed
        // what is left to unpack.
        co_await Measure([needed](const Exception&, Sizes sizes) { *needed = sizes.unpack; });
        UICdnExceptionPopup::Show(exception, closed, {Room(*needed)});
    }
    co_await closed;
}

void PatchView::OnUpdate() {
    BaseComponent::OnUpdate();
    ShowProgress();
    if (interaction) interaction->Advance(GetWorld().Clock().delta);
    if (!downloader) return;
    // A maximum of 0 means that there is no amount yet to take a share of. As this runs every
    // frame, the same mark is raised again until the next one is reached.
    if (downloader->MaxDownloadProgress() > 0) Report(DownloadMarks, downloader->DownloadProgressRate());
    if (downloader->MaxDecompressProgress() > 0) Report(UnpackMarks, downloader->DecompressProgressRate());
}

void PatchView::ShowProgress() {
    const CdnBundleDownloader* d = downloader.Get();
    const bool succeeded = d && d->CurStep() == Step::Success;
    const int64_t current = d ? d->CurDownloadProgress() + d->CurDecompressProgress() : 0;
    const int64_t whole = d ? d->MaxDownloadProgress() + d->MaxDecompressProgress() : 0;
    // The bar spans both phases, while the percentage below belongs to the current one. With 300
    // of 300 downloaded and 100 of 200 unpacked the bar stands at 0.8 and the text says 50.
    // Success fills the bar even when there was nothing to count.
    if (barPatchProgress) barPatchProgress->Set(succeeded ? 1 : whole > 0 ? float(double(current) / double(whole)) : 0);

    const bool downloads = d && d->CurDownloadProgress() < d->MaxDownloadProgress();
    const bool unpacks = d && !downloads && d->CurDecompressProgress() < d->MaxDecompressProgress();
    // Cut off, not rounded: 0.999 is shown as 99, so 100 doesn't appear too early.
    const int percent = int((downloads ? d->DownloadProgressRate() : unpacks ? d->DecompressProgressRate() : 0) * 100);
    ShowQuiet(downloads && d->CurStep() == Step::DownloadBundleFiles);
    constexpr int64_t Tenth = 100'000;  // of a megabyte: whoever has a slow line sees that it goes on
    const Shown now{downloads ? 'd' : unpacks ? 'u' : succeeded ? 's' : 'r', percent, downloads ? d->CurDownloadProgress() / Tenth : 0};
    // The text is built again only when the phase, the percentage or the tenth changes. 12,345,678
    // bytes give 123 tenths, shown as 12.3 MB, and the label rests until 12,400,000.
    if (std::exchange(shown, now) == now || !labelPatchProgressPercent) return;
    labelPatchProgressPercent->SetText(
        downloads ? Format(Text("code.patchview.7"), percent, Megabytes(now.tenths * Tenth), InAll(d->MaxDownloadProgress()))
        : unpacks ? Format(Text("code.patchview.8"), percent)
                  : Text(succeeded ? "Cdn_Success" : "Cdn_Ready"));
}

/// Where a line breaks, its bundle begins anew, and there is less than a frame ago: that is no news.
void PatchView::ShowQuiet(bool downloads) {
    constexpr float Long = 5;  // seconds
    const int64_t before = std::exchange(known, downloads ? downloader->CurDownloadProgress() : 0);
    // Time adds up while the count is no higher than a frame ago, and one new byte sets it back to
    // 0. At 60 frames a second about 300 silent frames bring up the sign. Outside the download
    // step both values stay 0, so unpacking never counts as quiet.
    quietFor = downloads && known <= before ? quietFor + GetWorld().Clock().delta : 0;
    Show(stateQuiet, quietFor >= Long);
}

// ---- the slideshow ----

void PatchView::ShowActorBg() {
    // Download calls this on each try; the flag keeps a slideshow that already runs from starting
    // over.
    if (_showActorBg || _downloadingLargeSize) return;
    _showActorBg = true;
    showing.Stop();
    showing = GetWorld().Start(*this, ShowActors());
}

// Draws one picture by lot, or null if none qualifies. Each has the same base chance: with four it
// is 25, so a draw of 60 gives index 2, and the limit keeps a draw of 100 from running past index
// 3.
const PatchView::BgConfig* PatchView::Draw(bool onlyEmbedded) {
    List<const BgConfig*> pictures;
    for (const auto& config : bgConfigs)
        if (config && (config->embedded || !onlyEmbedded)) pictures.push_back(config.get());
    if (pictures.empty()) return nullptr;
    if (!lottery) lottery = std::make_unique<Lottery>();
    const int count = int(pictures.size());
    const float chance = 100.0f / float(count);
    // The two selections can differ in length, so each has its own table, built for its count on
    // the first draw and kept for later ones.
    List<float>& modifiers = onlyEmbedded ? lottery->embedded : lottery->all;
    const auto draw = [&] {
        constexpr float Scale = 1.005f;
        return KnockBackLottery::Oracle(false, count, [chance](int) { return chance; }, modifiers, Scale, lottery->generator);
    };
    if (modifiers.empty()) {
        modifiers = KnockBackLottery::GenerateModTable(count);
        for (int i = 0; i < 100; ++i) draw();  // until the drum has turned
    }
    return pictures[size_t(std::min(int(draw() / chance), count - 1))];
}

Ptr<TextureAsset> PatchView::LoadBg(const BgConfig* config) {
    if (!config) return nullptr;
    if (const auto* loaded = _texsLoaded.Find(config->texPath)) return *loaded;
    const String path = LoadingScreenBgTable::PathOfStill(config->texPath);
    const Ptr<TextureAsset> picture = ContentFiles::Exists(path) ? LoadAsset<TextureAsset>(path) : nullptr;
    // Only pictures that were found are remembered; one that is still being downloaded is looked
    // for again at its next draw.
    if (picture) _texsLoaded[config->texPath] = picture;
    return picture;
}

Routine PatchView::ShowActors() {
    for (;;) {
        const BgConfig* config = Draw(false);
        Ptr<TextureAsset> picture = LoadBg(config);
        // `config` changes together with the picture, so the hero introduced below is the one on
        // the picture shown. If no built-in picture loads either, the slideshow ends, which also
        // keeps a null `config` from being used.
        if (!picture) picture = LoadBg(config = Draw(true));  // the others are on their way
        if (!picture) co_return;
        co_await ProcessBg(picture, LoadingScreenBgTable::HeroOn(config->texPath));
    }
}

Routine PatchView::ProcessBg(Ptr<TextureAsset> picture, int32_t race) {
    if (!texBg || !picture) co_return;
    // The same picture drawn twice in a row just stays for another idle time. Otherwise picture
    // and texts are exchanged between the fades, while they are invisible; the very first one has
    // nothing to fade out.
    if (texBg->GetPicture() != picture) {
        if (texBg->GetPicture()) co_await Fade(0, durationOfDescFadeOut);
        texBg->SetPicture(picture);
        const auto introduce = [race](const Ref<UILabel>& label, String (*text)(int32_t)) {
            if (!label) return;
            // Without a hero the labels are hidden and emptied, so nothing of the previous hero
            // remains.
            label->Object().SetActive(race != 0);
            label->SetText(race ? text(race) : String(Empty));
        };
        introduce(labelActorName, ActorDescTool::GetActorName);
        introduce(labelActorNickname, ActorDescTool::BuildActorNickname);
        introduce(labelActorDesc, ActorDescTool::GetLoadingBgActorDesc);
        co_await Fade(1, durationOfDescFadeIn);
    }
    co_await Seconds(durationOfActorIdle);
}

Routine PatchView::Fade(float to, float seconds) {
    Tweens& tweens = GetWorld().GetTweens();
    tweens.CancelAllOf(texBg.Get());  // the slideshow may begin while the first picture still appears
    // Starts from the present alpha, so a fade that was interrupted halfway goes on from there
    // without a jump.
    tweens.Run(texBg.Get(), texBg->Alpha(), to, {.seconds = seconds}, [this](float alpha) { SetBgAlpha(alpha); });
    co_await Seconds(seconds);
    // Sets the exact end value, wherever the last step of the tween came to rest.
    SetBgAlpha(to);
}

void PatchView::SetBgAlpha(float alpha) {
    if (texBg) texBg->SetAlpha(alpha);
    for (const Ref<UILabel>& label : {labelActorName, labelActorNickname, labelActorDesc})
        if (label) label->SetAlpha(alpha);
}

// ---- what the download tells ----

void PatchView::OnStepChanged(CdnBundleDownloader&, Step step) {
    // Fail isn't kept, so that an exception is recorded under the step in which it arose.
    if (step != Step::Fail) reached = step;
    if (step == Step::DownloadBundleFiles) RaiseUserProgress(UserProgressType::CdnDownloadStart);
    else if (step == Step::DecompressBundleFiles) RaiseUserProgress(UserProgressType::CdnDecompressStart);
    else if (step == Step::Success) RaiseUserProgress(UserProgressType::CdnDone);
}

void PatchView::OnException(CdnBundleDownloader&, const Exception& exception, CdnBundleDownloader::ExceptionHandlingMode) {
    // Indexed by the number of the step, so the names must stay in the order of Step, and a new
    // step needs its name here.
    static constexpr const char* Names[] = {"none", "internetcheck", "downloadbundlefiles", "decompressbundlefiles", "success"};
    CdnExceptionLogger::RecordException(std::string("patch-") + Names[int(reached)], exception);
}

}  // namespace game
