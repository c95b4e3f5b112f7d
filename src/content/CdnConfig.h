#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"

namespace engine {
class Json;
}

namespace game {

struct CdnConfigMaintenanceMsg {
    String language, msg;
};

/// One region's servers and rules, as the configuration names them.
struct CdnRegionConfig {
    String region_id, region_name, timezone;
    List<String> country_list;
    String name_policy, voice;
    String entry_server_host, entry_server_ips;  // further addresses, parted by commas
    int32_t entry_server_port = 0;
    String game_server_host, game_server_ips;
    int32_t game_server_port = 0;
    String chat_server_host;
    int32_t chat_server_port = 0;
    String patch_url, patch_url_low;
    int32_t patch_type = 0;
    String market_url;
    bool has_required_update = false, has_optional_update = false, show_payment_policy = false;
};

/// What the content network tells every client before it talks to any server.
struct CdnConfig {
    bool maintenance = false;
    List<CdnConfigMaintenanceMsg> maintenance_msgs;
    int64_t maintenance_endtime = 0;  // milliseconds since 1970 by the server's clock
    float ping_factor = 0, server_connect_timeout = 0, server_timeout = 0;
    List<CdnRegionConfig> region_list;
    int32_t default_region_index = -1;
    bool play_music_video_during_patch = true;

    /// Throws std::runtime_error for a file that lacks what it must have, or says something that can't be meant.
    static Ptr<const CdnConfig> ParseCdnConfig(const Json& json);

    bool HasMaintenanceMsg() const { return maintenance; }
    /// In that language, or in English.
    String GetMaintenanceMsg(std::string_view languageCode) const;
    int64_t GetMaintenanceEndTime() const { return maintenance_endtime; }

    const List<CdnRegionConfig>& RegionList() const { return region_list; }
    const CdnRegionConfig* FindConfigRegionByRegionId(std::string_view regionId) const;
    const CdnRegionConfig* FindConfigRegionByCountryCode(std::string_view countryCode) const;
    /// Null only when there is no region at all.
    const CdnRegionConfig* GetDefaultConfigRegion() const;

    float PingFactor() const { return ping_factor; }
    float ServerConnectTimeout() const { return server_connect_timeout > 0 ? server_connect_timeout : 10; }
    float ServerTimeout() const { return server_timeout > 0 ? server_timeout : 10; }
    bool PlayMusicVideoDuringPatch() const { return play_music_video_during_patch; }
};

}  // namespace game
