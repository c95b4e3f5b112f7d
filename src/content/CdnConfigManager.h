#pragma once

#include "content/CdnConfig.h"
#include "content/Exception.h"

namespace engine {
class World;
}

namespace game {

/// Fetches the configuration and keeps it, with the region that this player belongs to.
class CdnConfigManager {
public:
    static CdnConfigManager& Instance();
    explicit CdnConfigManager(World&) {}

    /// Ignored, callback and all, until Cleanup when it was called before.
    void Startup(const String& configUrl, Func<void(const Exception&)> callback);
    /// It has been tried: also after a failure.
    bool IsLoaded() const { return _isStarted && _isDone; }
    /// Forgets everything, unless it is still being fetched.
    void Cleanup();

    const Ptr<const CdnConfig>& Config() const { return _config; }  // null before success

    // False, and the selection stays, when there is no such region.
    bool SelectRegionByRegionId(std::string_view regionId);
    bool SelectRegionByCountryCode(std::string_view countryCode);
    bool SelectDefaultRegion();
    const CdnRegionConfig* SelectedRegionConfig() const { return _selectedRegionConfig; }

private:
    static Routine DownloadAndProcessConfig(String url);
    bool Select(const CdnRegionConfig* region);

    bool _isStarted = false, _isDone = false;
    Ptr<const CdnConfig> _config;
    const CdnRegionConfig* _selectedRegionConfig = nullptr;  // in _config
};

}  // namespace game
