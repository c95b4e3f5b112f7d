#pragma once

#include "content/Exception.h"
#include "engine/base/List.h"
#include "engine/base/PerWorld.h"

namespace game {

/// Where downloaded things lie on this device. The folders' names end with a slash; they are empty until Init has succeeded.
class StorageUtil {
public:
    /// Makes the folders that are missing. The callback gets nothing, or what stood in the way.
    static void Init(Func<void(const Exception&)> callback);

    static const String& DownloadDir() { return _dirs->download; }  // as they came: packed
    static const String& OriginalDir() { return _dirs->original; }  // ready to be read
    static const String& BalanceDir() { return _dirs->balance; }
    static const String& VideoDir() { return _dirs->video; }

    /// Bytes that the game may still write.
    static int64_t GetFreeSpace();

private:
    static Routine StartInit();
    struct Dirs {
        String download, original, balance, video;
    };
    static inline PerWorld<Dirs> _dirs;
};

struct DirectoryFiles {
    /// Paths of the files whose names match the pattern ("*", "*.hash"), in a stable order. Throws when there is no such folder.
    static List<String> GetFiles(const String& folder, const char* pattern, bool includeSubDirectory);
};

}  // namespace game
