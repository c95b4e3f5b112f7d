#include "content/WordLists.h"

#include "content/CdnCacheFileDownloader.h"
#include "content/CdnDecryptor.h"
#include "content/CdnSetting.h"

namespace game {

static void FetchList(const char* file, String& list) {
    CdnCacheFileDownloader::DownloadBytes(CdnSetting::BuildTextUrl(file), [&list](const Exception& exception, const std::string& bytes) {
        if (exception) return;  // a region without lists; those from before stay
        try {
            const Bytes plain = CdnDecryptor::Decrypt(BytesOf(bytes));
            if (!plain.empty()) list = std::string(plain.begin(), plain.end());
        } catch (const std::exception&) {
            return;  // damaged
        }
    });
}

void WordLists::Fetch() {
    if (!CdnSetting::UseCdn()) return;
    FetchList("BannedWords.bytes", banned);
    FetchList("WhiteWords.bytes", allowed);
}

}  // namespace game
