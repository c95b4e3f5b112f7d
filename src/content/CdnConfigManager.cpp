/*
 * Fetches the configuration once, decodes and parses it, and remembers which of its regions was
 * chosen. Startup runs DownloadAndProcessConfig and passes its outcome to the callback; the Select
 * methods find something only after that has succeeded. A failed attempt counts as done too, so
 * Cleanup has to be called before Startup will try again.
 */
#include "content/CdnConfigManager.h"

#include "content/CdnDecryptor.h"
#include "content/WebExceptionHandler.h"
#include "engine/app/Application.h"
#include "engine/json/Json.h"
#include "engine/text/Format.h"

namespace game {

CdnConfigManager& CdnConfigManager::Instance() { return Application::Instance()->GetWorld().Service<CdnConfigManager>(); }

void CdnConfigManager::Startup(const String& configUrl, Func<void(const Exception&)> callback) {
    if (_isStarted) return;
    _isStarted = true;
    StartAndReport(DownloadAndProcessConfig(configUrl), [this, callback](const Exception& exception) {
        // Set before the callback, so that IsLoaded is already true inside it and Cleanup takes
        // effect there.
        _isDone = true;
        callback(exception);
    });
}

void CdnConfigManager::Cleanup() {
    if (!_isDone) return;
    _isStarted = _isDone = false;
    // The selection points into _config and must not outlive it.
    _selectedRegionConfig = nullptr;
    _config = nullptr;
}

static Ptr<const Json> ReadConfig(const String& url, const std::string& body) {
    String plain = body;
    // The address decides: one that ends in ".json" is taken as plain text, any other goes through
    // CdnDecryptor.
    if (!url.ends_with(".json")) {
        try {
            const Bytes bytes = CdnDecryptor::Decrypt(BytesOf(body));
            // Decrypt reports a digest that doesn't fit by returning nothing, not by throwing.
            if (bytes.empty()) throw std::runtime_error("the configuration is damaged");
            plain = TextOf(bytes);
        } catch (const CryptoError& error) {
            // The size of the body is added to the message, which helps to tell a cut-off download
            // from a wrong file.
            throw CryptoError(Format("{0} ({1})", error.what(), body.size()));
        }
    }
    String error;
    Ptr<const Json> json = Json::Parse(plain, &error);
    if (!json || !json->IsObject()) throw std::runtime_error("the configuration is no JSON object: " + error);
    return json;
}

Routine CdnConfigManager::DownloadAndProcessConfig(String url) {
    InternetNotRechableException::Check(url);
    const auto web = WebExceptionHandler::InCoroutine([url] { return HttpFileDownloader::DownloadToBuffer(url, 0); });
    co_await web->Run();
    // Assigned only after reading and parsing have succeeded, so a failure leaves _config null.
    Instance()._config = CdnConfig::ParseCdnConfig(*ReadConfig(url, web->DownloadResult()->Bytes()));
}

bool CdnConfigManager::Select(const CdnRegionConfig* region) {
    // A null region leaves an earlier selection as it is.
    if (region) _selectedRegionConfig = region;
    return region != nullptr;
}
bool CdnConfigManager::SelectRegionByRegionId(std::string_view regionId) {
    return Select(_config ? _config->FindConfigRegionByRegionId(regionId) : nullptr);
}
bool CdnConfigManager::SelectRegionByCountryCode(std::string_view countryCode) {
    return Select(_config ? _config->FindConfigRegionByCountryCode(countryCode) : nullptr);
}
bool CdnConfigManager::SelectDefaultRegion() { return Select(_config ? _config->GetDefaultConfigRegion() : nullptr); }

}  // namespace game
