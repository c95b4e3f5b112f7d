/*
 * Fetches packed bundles into one directory and unpacks them into another, as routines that
 * advance frame by frame. Download starts Process, which awaits StartDownload; that counts the
 * work, starts a routine for each bundle and waits until all is unpacked. They share a Run, whose
 * exception stops further bundles from starting. Process then lets everything wind down before it
 * calls back. A bundle that is already unpacked costs nothing, and one that is only downloaded
 * goes straight to the decompressor.
 */
#include "content/CdnBundleDownloader.h"

#include <algorithm>
#include <filesystem>
#include <thread>
#include <utility>
#include <vector>

#include "content/ContentFiles.h"
#include "content/FileExceptionHandler.h"
#include "content/LzmaFileDecompressor.h"
#include "engine/app/Application.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"

namespace game {

namespace fs = std::filesystem;

MEMBERS(CdnBundleDownloader)

/// One call of Download, shared by the routines that work on it.
struct CdnBundleDownloader::Run {
    bool parallel;
    String patchUrl, downloadDir, originalDir;
    List<CdnBundleInfo> bundles;
    // hardware_concurrency may return 0 when the number isn't known.
    LzmaFileDecompressor decompressor{std::max(1, int(std::thread::hardware_concurrency()))};
    int downloading = 0;
    std::vector<std::pair<Ptr<IDownloadResult>, int64_t>> onWay;  // and how long each will be
    int64_t known = 0;                                            // bytes that had come a frame ago
    double speed = 0;                                             // bytes a second, of late
    Exception exception;

    String ReadyFile(const CdnBundleInfo& info) const { return originalDir + info.filePath; }
    String Container(const CdnBundleInfo& info) const { return downloadDir + info.filePath; }
};

/// Of a download that hasn't begun when another one fails for good: that one tells why.
struct NeverBegun {};

CdnBundleDownloader& CdnBundleDownloader::Create(IListener* listener) {
    World& world = Application::Instance()->GetWorld();
    GameObject& object = world.Create("~CdnBundleDownloader");
    world.Keep(object);
    CdnBundleDownloader& downloader = object.Add<CdnBundleDownloader>();
    downloader._listener = listener;
    return downloader;
}

void CdnBundleDownloader::Destroy(CdnBundleDownloader* downloader) {
    if (downloader) downloader->Object().Destroy();
}

String CdnBundleDownloader::BuildBundleUrl(const String& patchUrl, const CdnBundleInfo& bundleInfo) {
    std::string patch = patchUrl;
    if (patch.ends_with('/')) patch.pop_back();
    const bool isWeb = patch.starts_with("http://") || patch.starts_with("https://");
    const size_t slash = patch.rfind('/');
    // The last part has to be a slash and four digits, five characters in all. The test against
    // "://" refuses digits that stand where the host belongs: with https the scheme ends in the
    // slash at 7, and 5 + 2 is 7.
    if (!isWeb || slash == patch.npos || patch.size() - slash != 5 || patch.find_first_not_of("0123456789", slash + 1) != patch.npos ||
        slash <= patch.find("://") + 2)
        throw std::invalid_argument("Invalid patch url: " + patchUrl);
    // Only the four digits give way, so a bundle can come from another revision under the same
    // path.
    if (!bundleInfo.refRev.empty()) patch.replace(slash + 1, 4, bundleInfo.refRev);
    return patch + "/" + bundleInfo.bundleName + ".zip2";
}

void CdnBundleDownloader::Download(int32_t patchType, const String& patchUrl, const String& downloadDir, const String& originalDir,
                                   List<CdnBundleInfo> targetBundleInfos, Func<void(const Exception&)> callback) {
    // A run that has ended leaves its step at Success or Fail, so Reset has to come before the
    // next Download.
    if (_curStep != Step::None) {
        const Exception exception = std::logic_error("the downloader is in use");
        HandleException(exception, ExceptionHandlingMode::WillStop);
        return callback(exception);
    }
    const auto run = std::make_shared<Run>();
    // Type 1 has up to four bundles on their way and unpacks meanwhile. Any other takes one at a
    // time and unpacks after the last.
    run->parallel = patchType == 1;
    run->patchUrl = patchUrl;
    run->downloadDir = downloadDir;
    run->originalDir = originalDir;
    run->bundles = std::move(targetBundleInfos);
    // Stays set until Process has wound down. A failed run shows Fail earlier than that, and Reset
    // must not clear its state yet.
    _isRunning = true;
    GetWorld().Start(*this, Process(run, std::move(callback)));
}

// Holds back unpacking and the bundles that haven't come to their transfer. Transfers already
// begun go on.
void CdnBundleDownloader::Pause() { _pause |= IsWorking() && !_abort; }
void CdnBundleDownloader::Resume() {
    if (IsWorking() && !_abort) _pause = false;
}

void CdnBundleDownloader::Abort() {
    if (!IsWorking()) return;
    // A bundle that waits out a pause looks at _abort only afterwards, so a pause left standing
    // would keep it waiting.
    _pause = false;
    _abort = true;
    for (const auto& [name, download] : _tmpDownloadProgresses) download->Abort();
}

void CdnBundleDownloader::OnDestroy() {
    for (const auto& [name, download] : _tmpDownloadProgresses) download->Abort();
}

void CdnBundleDownloader::Reset() {
    if (!IsDone() || _isRunning) return;
    _curStep = Step::None;
    _curDownloadProgress = _maxDownloadProgress = _tmpDecompressProgress = _maxDecompressProgress = 0;
    _tmpDownloadProgresses.clear();
    _pause = _abort = false;
}

int64_t CdnBundleDownloader::CurDownloadProgress() const {
    // Finished bundles count with their listed size, those under way with the bytes that have come
    // so far.
    int64_t sum = _curDownloadProgress;
    for (const auto& [name, download] : _tmpDownloadProgresses)
        if (download->DownloadResult()) sum += download->DownloadResult()->DownloadedLength();
    return sum;
}

void CdnBundleDownloader::ChangeStep(Step step) {
    _curStep = step;
    if (_listener) _listener->OnStepChanged(*this, step);
}

void CdnBundleDownloader::HandleException(const Exception& exception, ExceptionHandlingMode mode) {
    // The step changes first, so a listener that hears of the exception already finds Fail. A
    // warning leaves the step as it is.
    if (mode == ExceptionHandlingMode::WillStop) ChangeStep(Step::Fail);
    if (_listener) _listener->OnException(*this, exception, mode);
}

Routine CdnBundleDownloader::Process(Ptr<Run> run, Func<void(const Exception&)> callback) {
    try {
        co_await StartDownload(run);
    } catch (...) {
        if (!run->exception) {  // else the bundle has told it itself
            run->exception = Exception::Current();
            HandleException(run->exception, ExceptionHandlingMode::WillStop);
        }
    }
    // Another run may follow at once: nothing of this one may still write.
    while (run->downloading > 0) co_await NextFrame();
    // After a failure the files still queued are given up; the loop below then runs until the
    // decompressor has nothing left to do.
    if (run->exception) run->decompressor.Abort();
    while (run->decompressor.ProcessQueue()) co_await NextFrame();
    // Cleared before Success and the callback, so that a Reset called from there isn't turned away
    // by this flag.
    _isRunning = false;
    ContentFiles::Changed();
    if (!run->exception) ChangeStep(Step::Success);
    callback(run->exception);
}

/// Lets the next files be unpacked. False when all are.
bool CdnBundleDownloader::Unpack(Run& run) {
    // A pause reports work left, or StartDownload would take the unpacking for finished.
    if (_pause) return true;
    const bool working = run.decompressor.ProcessQueue();
    _tmpDecompressProgress = run.decompressor.CurDecompressSize();
    return working;
}

void CdnBundleDownloader::MeasureLine(Run& run) const {
    const double seconds = std::max(GetWorld().Clock().unscaledDelta, 0.001f);
    const int64_t before = std::exchange(run.known, CurDownloadProgress());
    // A running average that leans to the newest frame by twice its length in seconds. From 0, a
    // frame of 0.1 s with 100000 bytes measures 1000000 a second and moves the speed by a fifth,
    // to 200000. Progress that falls back counts as 0.
    run.speed += (double(std::max<int64_t>(0, run.known - before)) / seconds - run.speed) * std::min(1.0, 2 * seconds);
}

/// Where a line breaks, all that was on its way begins anew. So on a slow one a bundle waits until the others are nearly here.
bool CdnBundleDownloader::IsLineFree(Run& run) {
    constexpr double Soon = 3;        // seconds
    constexpr double Little = 50000;  // bytes
    std::erase_if(run.onWay, [](const auto& download) { return download.first->IsDone(); });
    int64_t left = 0;
    for (const auto& [download, length] : run.onWay) left += length - download->DownloadedLength();
    // At 200000 bytes a second the next bundle may start once 600000 or fewer are left. Below
    // about 16667 a second the fixed 50000 decides. With nothing on its way the line is free, so
    // the first one starts at once.
    return double(left) <= std::max(Little, run.speed * Soon);
}

Routine CdnBundleDownloader::StartDownload(Ptr<Run> run) {
    // Called only for its check: a bad patch url throws here, before any step is announced.
    BuildBundleUrl(run->patchUrl, {});
    ChangeStep(Step::InternetCheck);
    InternetNotRechableException::Check(run->patchUrl);

    if (run->parallel)
        Sort(run->bundles, [](const CdnBundleInfo& a, const CdnBundleInfo& b) { return a.compressedSize > b.compressedSize; });
    for (const CdnBundleInfo& info : run->bundles)
        co_await FileExceptionHandler::InCoroutine([this, run, info] {
            // Both totals are complete before the first download starts. Each exists may throw,
            // and they come before the additions, so a failed look has added nothing.
            if (fs::exists(run->ReadyFile(info).c_str())) return;
            const bool isHere = fs::exists(run->Container(info).c_str());
            _maxDecompressProgress += info.originalSize;
            if (!isHere) _maxDownloadProgress += info.compressedSize;
        });

    ChangeStep(Step::DownloadBundleFiles);
    const int most = run->parallel ? 4 : 1;
    // An exception ends this loop at once, even with downloads still running; Process waits for
    // those.
    for (size_t next = 0; !run->exception && (next < run->bundles.size() || run->downloading > 0);) {
        if (next < run->bundles.size() && run->downloading < most) {
            ++run->downloading;
            GetWorld().Start(*this, DownloadWithBundleInfo(run, run->bundles[next++]));
        } else {
            co_await NextFrame();
            MeasureLine(*run);
            if (run->parallel) Unpack(*run);
        }
    }
    if (run->exception) run->exception.Throw();
    if (CurDownloadProgress() != _maxDownloadProgress)
        HandleException(CdnBundleDownloaderDifferentDownloadLength(CurDownloadProgress(), _maxDownloadProgress),
                        ExceptionHandlingMode::JustWarning);

    ChangeStep(Step::DecompressBundleFiles);
    while (Unpack(*run)) {
        // Abort itself reaches only the transfers; the unpacking hears of it here.
        if (_abort) run->decompressor.Abort();
        co_await NextFrame();
    }
    if (const Exception exception = run->decompressor.GetException()) exception.Throw();
    if (_tmpDecompressProgress != _maxDecompressProgress)
        HandleException(CdnBundleDownloaderDifferentDecompressLength(_tmpDecompressProgress, _maxDecompressProgress),
                        ExceptionHandlingMode::JustWarning);
}

Routine CdnBundleDownloader::DownloadWithBundleInfo(Ptr<Run> run, CdnBundleInfo info) {
    try {
        const String ready = run->ReadyFile(info), container = run->Container(info);
        // The lambda copies what it captures, so its answers come back through shared pointers.
        const auto isReady = std::make_shared<bool>(), isHere = std::make_shared<bool>();
        co_await FileExceptionHandler::InCoroutine([=] {
            *isReady = fs::exists(ready.c_str());
            *isHere = fs::exists(container.c_str());
        });
        if (!*isReady && !*isHere) {
            while (_pause) co_await NextFrame();
            if (_abort) throw HttpFileDownloaderAbortException();
            const String url = BuildBundleUrl(run->patchUrl, info);
            const auto web = WebExceptionHandler::InCoroutine([=, length = info.compressedSize]() -> Ptr<IDownloadResult> {
                // Asked before the line is, so that a bundle still waiting gives up once another
                // has failed.
                if (run->exception) throw NeverBegun();
                if (!IsLineFree(*run)) return nullptr;
                return run->onWay.emplace_back(HttpFileDownloader::DownloadToFile(url, container, length), length).first;
            });
            // Entered before it runs, so that Abort and the progress can find it.
            _tmpDownloadProgresses[info.bundleName] = web;
            co_await web->Run();
            // No frame passes between this and the next line, so the bundle is counted neither
            // twice nor not at all.
            _tmpDownloadProgresses.Remove(info.bundleName);
            _curDownloadProgress += info.compressedSize;
        }
        if (!*isReady) run->decompressor.QueueDecompress(container, ready, info.originalSize, info.fileHash);
    } catch (const NeverBegun&) {
    } catch (...) {
        run->exception = Exception::Current();
        HandleException(run->exception, ExceptionHandlingMode::WillStop);
    }
    // Failed bundles come by here as well. Without that, StartDownload and Process would wait for
    // a count that never reaches 0.
    --run->downloading;
}

}  // namespace game
