#pragma once

#include "content/Exception.h"
#include "engine/base/Dict.h"
#include "engine/base/Ptr.h"

namespace engine {
struct Pixels;
class World;
}  // namespace engine

namespace game {

/// Single files of the content network that change now and then: banners, pictures, word lists.
///
/// A copy stays on the device. For ten minutes it is given without asking; later the server is asked whether it has changed.
class CdnCacheFileDownloader {
public:
    static constexpr int64_t CacheRefreshDelay = 600000;  // milliseconds
    static constexpr int RetryCnt = 5;                    // for pictures that can't be read

    class IHandler {
    public:
        virtual ~IHandler() = default;
        virtual void Abort() = 0;
        virtual void AbortWithoutCallback() = 0;
    };
    /// The callback comes in a later frame.
    static Ptr<IHandler> DownloadBytes(const String& url, Func<void(const Exception&, const std::string& bytes)> callback);
    static Ptr<IHandler> DownloadTexture(const String& url, Func<void(const Exception&, const Ptr<const Pixels>&)> callback);

    /// Where the copy lies: only the address's path counts. Throws for one that would lead out of the cache.
    static String CachePath(const String& url);
};

/// Pictures of the content network as they are seen, until the next scene is there.
class CdnTextureMemoryCacher {
public:
    static CdnTextureMemoryCacher& Instance();
    explicit CdnTextureMemoryCacher(World&) {}

    /// For a picture that is in memory, the callback comes inside this call.
    Ptr<CdnCacheFileDownloader::IHandler> DownloadTexture(const String& url,
                                                          Func<void(const Exception&, const Ptr<const Pixels>&)> callback);
    void ClearCachedTexture(const String& url) { _cachedTextureMap.Remove(url); }
    void ClearAllTexture() { _cachedTextureMap.clear(); }

private:
    Dict<String, Ptr<const Pixels>> _cachedTextureMap;
};

}  // namespace game
