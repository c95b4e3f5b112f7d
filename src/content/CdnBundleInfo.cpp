/*
 * Turns the text of a patch's list into checked CdnBundleInfo records. A single unusable entry
 * throws and so refuses the whole list; the caller gets all of it or nothing.
 */
#include "content/CdnBundleInfo.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_set>

#include "engine/base/Zip.h"
#include "engine/json/Json.h"

namespace game {

List<CdnBundleInfo> CdnBundleInfo::ParseBundleInfoList(std::string_view text) {
    String error;
    const Ptr<const Json> json = Json::Parse(text, &error);
    if (!json) throw std::runtime_error("the list of bundles is no JSON: " + error);
    if (!(*json)["bundles"].IsList()) throw std::runtime_error("the list of bundles has no \"bundles\"");

    List<CdnBundleInfo> infos = Empty;
    std::unordered_set<std::string_view> names;
    for (const Json& entry : (*json)["bundles"]) {
        for (const char* key : {"name", "af_hash", "size", "downSize"})
            if (!entry.Has(key)) throw std::runtime_error(std::string("a bundle of the list has no \"") + key + "\"");
        CdnBundleInfo& info = infos.emplace_back();
        info.bundleName = entry["name"].Text();
        info.fileHash = entry["af_hash"].Text();
        info.originalSize = entry["size"].Int();
        info.compressedSize = entry["downSize"].Int();
        info.refRev = entry["ref"].Text();
        // The hash is part of the file name: "ui/atlas" with the hash "ab12" becomes
        // "ui/atlas_ab12", so a build with another hash gets a file of its own.
        info.filePath = info.bundleName + "_" + info.fileHash;

        // Either empty or exactly four digits: "0123" passes, "123" and "12a4" don't.
        const bool isRev = info.refRev.empty() || (info.refRev.size() == 4 && std::all_of(info.refRev.begin(), info.refRev.end(),
                                                                                          [](char c) { return c >= '0' && c <= '9'; }));
        if (info.bundleName.empty() || !isRev || !IsSafeRelativePath(info.filePath) || info.originalSize < 0 || info.compressedSize < 0)
            throw std::runtime_error("the list of bundles has an entry that can't be used: \"" + info.bundleName + "\"");
        // The set holds views, so they are taken from the JSON, which stays unchanged until the
        // return. Views of the strings in `infos` could dangle when that list grows.
        if (!names.insert(entry["name"].Text()).second)
            throw std::runtime_error("the list of bundles names \"" + info.bundleName + "\" twice");
    }
    return infos;
}

}  // namespace game
