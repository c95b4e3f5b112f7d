/*
 * Runs queued unpacking jobs on worker threads, at most _numThread together. ProcessQueue has to
 * be called again and again: it joins finished threads and moves waiting entries to
 * _workingStates, each with a new thread. There Decompress unpacks to a temporary name, checks,
 * renames and then deletes the container. The lists stay with the calling thread; workers report
 * through atomics and, under _stateLock, _exception, while _aborted tells them to stop.
 */
#include "content/LzmaFileDecompressor.h"

#include <openssl/evp.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <system_error>

#include "content/FileExceptionHandler.h"
#include "content/LzmaUtil.h"
#include "core/crypto/BasicCrypto.h"

namespace game {

namespace fs = std::filesystem;

LzmaFileDecompressor::~LzmaFileDecompressor() {
    // Set before joining, so that Unpack leaves at its next piece instead of finishing a large
    // file. A std::thread destroyed while joinable would end the program.
    _aborted = true;
    for (DecompressState& state : _workingStates) state.thread.join();
}

void LzmaFileDecompressor::QueueDecompress(const String& srcPath, const String& dstPath, int64_t requiredLength, const String& hash) {
    DecompressState& state = _pendingStates.emplace_back();
    state.srcPath = srcPath;
    state.dstPath = dstPath;
    state.requiredLength = requiredLength;
    state.hash = hash;
}

bool LzmaFileDecompressor::ProcessQueue() {
    for (auto i = _workingStates.begin(); i != _workingStates.end();) {
        if (!i->done) {
            ++i;
            continue;
        }
        i->thread.join();
        i = _workingStates.erase(i);
    }
    if (_failed) _pendingStates.clear();
    while (!_pendingStates.empty() && int(_workingStates.size()) < _numThread) {
        // splice moves the list node itself, so the state keeps its address for the lambda. With
        // _numThread 2 and five queued files, two run and three wait for a later call.
        _workingStates.splice(_workingStates.end(), _pendingStates, _pendingStates.begin());
        DecompressState& state = _workingStates.back();
        state.thread = std::thread([this, &state] {
            Decompress(state);
            state.done = true;
        });
    }
    return !_pendingStates.empty() || !_workingStates.empty();
}

void LzmaFileDecompressor::Abort() {
    if (_aborted) return;
    if (!_pendingStates.empty() || !_workingStates.empty()) {
        _pendingStates.clear();
        const std::lock_guard guard(_stateLock);
        // Stored before _aborted is set, because Decompress keeps an exception that is already
        // there.
        _exception = LzmaFileDecompressorAbortException();
        _failed = true;
    }
    _aborted = true;
}

Exception LzmaFileDecompressor::GetException() const {
    const std::lock_guard guard(_stateLock);
    return _exception;
}

void LzmaFileDecompressor::Decompress(DecompressState& state) {
    const String tempPath = state.dstPath + "._";
    try {
        FileExceptionHandler::InThread([&] { fs::create_directories(fs::path(state.dstPath.c_str()).parent_path()); }, _aborted);
        FileExceptionHandler::InThread([&] { Unpack(state, tempPath); }, _aborted);
        FileExceptionHandler::InThread([&] { fs::rename(tempPath.c_str(), state.dstPath.c_str()); }, _aborted);
        // Comes last, so that a failed rename leaves the container for another try.
        FileExceptionHandler::InThread([&] { fs::remove(state.srcPath.c_str()); }, _aborted);
        _curDecompressSize += state.requiredLength;
    } catch (...) {
        const Exception exception = Exception::Current();
        std::error_code ignored;
        // Only wrong content condemns the container; after a full disk or an abort it can be
        // unpacked again. The error_code overload reports a failed remove without throwing inside
        // the handler.
        if (exception.As<LzmaDataException>() || exception.As<LzmaFileDecompressorDifferentFileLengthException>() ||
            exception.As<LzmaFileDecompressorDifferentHashException>())
            fs::remove(state.srcPath.c_str(), ignored);
        fs::remove(tempPath.c_str(), ignored);
        const std::lock_guard guard(_stateLock);
        if (!_exception) _exception = exception;
        _failed = true;
    }
}

void LzmaFileDecompressor::Unpack(const DecompressState& state, const String& tempPath) const {
    LzmaReader reader(state.srcPath);
    // Checked before the output is created. The reader throws unless it gives exactly Length()
    // bytes, so the finished output has requiredLength bytes too.
    if (reader.Length() != state.requiredLength)
        throw LzmaFileDecompressorDifferentFileLengthException(reader.Length(), state.requiredLength);

    const std::unique_ptr<FILE, int (*)(FILE*)> file(std::fopen(tempPath.c_str(), "wbe"), std::fclose);
    const std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> digest(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    const auto fail = [&] { throw std::system_error(errno, std::generic_category(), "can't write " + tempPath); };
    if (!file) fail();
    EVP_DigestInit_ex(digest.get(), EVP_sha256(), nullptr);
    for (ByteView part; !(part = reader.Next()).empty();) {
        if (_aborted) throw LzmaFileDecompressorAbortException();
        EVP_DigestUpdate(digest.get(), part.data(), part.size());
        if (std::fwrite(part.data(), 1, part.size(), file.get()) != part.size()) fail();
    }
    // Buffered bytes may first fail here; the fclose in the deleter would lose that error.
    if (std::fflush(file.get()) != 0) fail();

    // Text of another form isn't compared, and then only the length is checked.
    const bool isDigest = state.hash.size() == 64 && state.hash.find_first_not_of("0123456789abcdefABCDEF") == state.hash.npos;
    Bytes found(32);
    EVP_DigestFinal_ex(digest.get(), found.data(), nullptr);
    if (isDigest && found != BasicCrypto::HexStringToBytes(state.hash))
        throw LzmaFileDecompressorDifferentHashException(state.dstPath + " is not what the list promises");
}

}  // namespace game
