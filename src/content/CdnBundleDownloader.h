#pragma once

#include "content/CdnBundleInfo.h"
#include "content/Exception.h"
#include "content/WebExceptionHandler.h"
#include "engine/base/Dict.h"
#include "engine/object/Component.h"

namespace game {

class LzmaFileDecompressor;

/// Brings bundles into the ready folder: downloads what isn't there yet and has it unpacked. What an earlier run has finished is
/// not done again.
class CdnBundleDownloader : public Component {
    COMPONENT(CdnBundleDownloader, Component)
public:
    enum class Step : int32_t { None, InternetCheck, DownloadBundleFiles, DecompressBundleFiles, Success, Fail };
    enum class ExceptionHandlingMode : int32_t { WillStop, WillRetry, JustWarning };

    class IListener {
    public:
        virtual ~IListener() = default;
        virtual void OnStepChanged(CdnBundleDownloader& downloader, Step step) = 0;
        virtual void OnException(CdnBundleDownloader& downloader, const Exception& exception, ExceptionHandlingMode mode) = 0;
    };

    /// The listener, which may be null, must outlive the downloader.
    static CdnBundleDownloader& Create(IListener* listener);
    static void Destroy(CdnBundleDownloader* downloader);

    /// `patchType` 1: up to four downloads at once, as many as the line is quick enough for, the largest first, unpacked as they come. Any
    /// other: one after the other, then unpacked.
    /// The callback comes when nothing of the run is working any more.
    void Download(int32_t patchType, const String& patchUrl, const String& downloadDir, const String& originalDir,
                  List<CdnBundleInfo> targetBundleInfos, Func<void(const Exception&)> callback);
    void Pause();
    void Resume();
    void Abort();
    /// After the callback: ready for another Download.
    void Reset();

    Step CurStep() const { return _curStep; }
    bool IsDone() const { return _curStep == Step::Success || _curStep == Step::Fail; }
    // In bytes.
    int64_t CurDownloadProgress() const;
    int64_t MaxDownloadProgress() const { return _maxDownloadProgress; }
    float DownloadProgressRate() const { return Rate(CurDownloadProgress(), _maxDownloadProgress); }
    int64_t CurDecompressProgress() const { return _tmpDecompressProgress; }
    int64_t MaxDecompressProgress() const { return _maxDecompressProgress; }
    float DecompressProgressRate() const { return Rate(_tmpDecompressProgress, _maxDecompressProgress); }

    /// Where a bundle is served. Throws std::invalid_argument for an address that doesn't end in a patch's four digits.
    static String BuildBundleUrl(const String& patchUrl, const CdnBundleInfo& bundleInfo);

protected:
    void OnDestroy() override;

private:
    struct Run;
    Routine Process(Ptr<Run> run, Func<void(const Exception&)> callback);
    Routine StartDownload(Ptr<Run> run);
    Routine DownloadWithBundleInfo(Ptr<Run> run, CdnBundleInfo bundleInfo);
    bool Unpack(Run& run);
    void MeasureLine(Run& run) const;
    static bool IsLineFree(Run& run);
    void ChangeStep(Step step);
    void HandleException(const Exception& exception, ExceptionHandlingMode mode);
    bool IsWorking() const { return _curStep != Step::None && !IsDone(); }
    static float Rate(int64_t current, int64_t all) { return all > 0 ? float(double(current) / double(all)) : 0; }

    IListener* _listener = nullptr;
    Step _curStep = Step::None;
    bool _isRunning = false;  // also for a while after a failure
    int64_t _curDownloadProgress = 0, _maxDownloadProgress = 0, _tmpDecompressProgress = 0, _maxDecompressProgress = 0;
    Dict<String, Ptr<WebExceptionHandler::CoroutineHandler>> _tmpDownloadProgresses;  // running or failed, by bundle
    bool _pause = false, _abort = false;
};

class CdnBundleDownloaderDifferentDownloadLength : public DifferentLengthException {
    using DifferentLengthException::DifferentLengthException;
};
class CdnBundleDownloaderDifferentDecompressLength : public DifferentLengthException {
    using DifferentLengthException::DifferentLengthException;
};

}  // namespace game
