/*
 * Makes the storage folders below the persistent data path, measures the free space and lists
 * files by pattern. Init starts a coroutine that creates the folders first and fills the shared
 * _dirs last, so whoever needs a folder's name must wait for the callback.
 */
#include "content/StorageUtil.h"

#include <fnmatch.h>

#include <filesystem>
#include <limits>

#include "content/FileExceptionHandler.h"
#include "core/AppPath.h"
#include "engine/base/Sort.h"

namespace game {

namespace fs = std::filesystem;

void StorageUtil::Init(Func<void(const Exception&)> callback) { StartAndReport(StartInit(), std::move(callback)); }

Routine StorageUtil::StartInit() {
    const String root = AppPath::persistentDataPath() + "/";
    const String download = root + "abstmp/", original = root + "abs/", balance = root + "Update/", video = root + "video/";
    co_await FileExceptionHandler::InCoroutine([=] {
        for (const String& folder : {download, original, balance, video}) fs::create_directories(folder.c_str());
    });
    *_dirs = {download, original, balance, video};
}

int64_t StorageUtil::GetFreeSpace() {
    std::error_code failed;
    const fs::space_info space = fs::space(AppPath::persistentDataPath().c_str(), failed);
    // A failed query counts as endless space, so that it doesn't forbid a download.
    return failed ? std::numeric_limits<int64_t>::max() : int64_t(space.available);  // the download itself will tell
}

template <class Iterator>
static void Collect(const String& folder, const char* pattern, List<String>& files) {
    // The pattern sees the file's name alone, not its folders: "*.hash" also finds "a/b.hash" when
    // the search goes deeper. Folders themselves are passed over.
    for (const fs::directory_entry& entry : Iterator(folder.c_str()))
        if (entry.is_regular_file() && fnmatch(pattern, entry.path().filename().c_str(), 0) == 0) files.push_back(entry.path().string());
}

List<String> DirectoryFiles::GetFiles(const String& folder, const char* pattern, bool includeSubDirectory) {
    List<String> files = Empty;
    if (includeSubDirectory) Collect<fs::recursive_directory_iterator>(folder, pattern, files);
    else Collect<fs::directory_iterator>(folder, pattern, files);
    // Directory iterators promise no order; comparing whole paths makes it the same for the same
    // files.
    Sort(files, [](const String& a, const String& b) { return a.View() < b.View(); });
    return files;
}

}  // namespace game
