/*
 * Fills the two word lists, first from the built-in table and then, where a content network is
 * used, from downloads that replace them one by one as they arrive.
 */
#include "content/WordLists.h"

#include "content/CdnCacheFileDownloader.h"
#include "content/CdnDecryptor.h"
#include "content/CdnSetting.h"
#include "content/ContentFiles.h"

namespace game {

// The callback keeps a reference to the list, so the list must outlive the download; the static
// ones do.
static void FetchList(const char* file, String& list) {
    CdnCacheFileDownloader::DownloadBytes(CdnSetting::BuildTextUrl(file), [&list](const Exception& exception, const std::string& bytes) {
        if (exception) return;  // a region without lists; those from before stay
        try {
            const Bytes plain = CdnDecryptor::Decrypt(BytesOf(bytes));
            // The list is replaced only after decryption has succeeded, and an empty result leaves
            // the old one.
            if (!plain.empty()) list = std::string(plain.begin(), plain.end());
        } catch (const std::exception&) {
            return;  // damaged
        }
    });
}

String WordLists::Joined(const Json& lines) {
    std::string list;
    for (const Json& line : lines) list.append(line.Text()).append("\n");
    return list;
}

void WordLists::Fetch() {
    // Read only while both lists are empty, so a later Fetch doesn't put the built-in words over
    // downloaded ones.
    if (const Ptr<const Json> lists = banned.empty() && allowed.empty() ? ContentFiles::ReadJson(BuiltIn) : nullptr) {
        banned = Joined((*lists)["banned"]);
        allowed = Joined((*lists)["allowed"]);
    }
    if (!CdnSetting::UseCdn()) return;
    FetchList(BannedFile, banned);
    FetchList(AllowedFile, allowed);
}

}  // namespace game
