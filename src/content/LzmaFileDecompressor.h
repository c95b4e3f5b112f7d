#pragma once

#include <atomic>
#include <list>
#include <mutex>
#include <thread>
#include <vector>

#include "content/Exception.h"
#include "content/HttpFileDownloader.h"

namespace game {

/// Unpacks files on threads of its own, so many at a time, and checks what comes out before it gets its name.
///
/// The first failure ends it: nothing further is begun. A container that doesn't give the right file is deleted, so that the next
/// download brings a sound one. Used by the main thread; destroying it waits for its threads.
class LzmaFileDecompressor {
public:
    explicit LzmaFileDecompressor(int numThread) : _numThread(numThread) {}
    ~LzmaFileDecompressor();

    /// `hash` is checked when it is a SHA-256 in 64 hexadecimal digits. Nothing begins before ProcessQueue.
    void QueueDecompress(const String& srcPath, const String& dstPath, int64_t requiredLength, const String& hash = Empty);
    /// Begins what there is room for. False once all is over.
    bool ProcessQueue();
    /// What runs ends soon, with LzmaFileDecompressorAbortException.
    void Abort();

    Exception GetException() const;
    int64_t CurDecompressSize() const { return _curDecompressSize; }  // of finished files

private:
    struct DecompressState {
        String srcPath, dstPath;
        int64_t requiredLength;
        String hash;
        std::atomic<bool> done{false};
        std::thread thread;
    };
    void Decompress(DecompressState& state);
    void Unpack(const DecompressState& state, const String& tempPath) const;

    const int _numThread;
    std::list<DecompressState> _pendingStates, _workingStates;  // the main thread's
    mutable std::mutex _stateLock;
    Exception _exception;  // under the lock
    std::atomic<int64_t> _curDecompressSize{0};
    std::atomic<bool> _aborted{false}, _failed{false};
};

class LzmaFileDecompressorAbortException : public std::runtime_error {
public:
    LzmaFileDecompressorAbortException() : std::runtime_error("Aborted") {}
};
class LzmaFileDecompressorDifferentFileLengthException : public DifferentLengthException {
    using DifferentLengthException::DifferentLengthException;
};
/// Its content is not what the list of bundles promises.
class LzmaFileDecompressorDifferentHashException : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

}  // namespace game
