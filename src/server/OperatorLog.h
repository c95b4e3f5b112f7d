#pragma once

#include "content/CdnConfig.h"
#include "core/DeviceInfo.h"
#include "engine/net/Http.h"
#include "engine/record/RecordJson.h"
#include "server/ClientInfo.h"
#include "server/ServerSettings.h"

namespace game {

/// Tells the people who run the game what a player has met, and on what device. Nobody waits for an answer.
template <class Log>
void TellOperator(const String& address, const CdnRegionConfig* region, Log log) {
    log.udid = DeviceInfo::UniqueIdentifier();
    log.channel = ServerSettings::Instance().channel;
    log.regionId = region ? region->region_id : String("none");
    log.version = GameRequestAppInfo::Info()->appVersion;
    log.deviceModel = GameRequestSysInfo::Info()->deviceModel;
    log.os = GameRequestSysInfo::Info()->os;

    HttpRequest request;
    request.method = HttpRequest::Method::Post;
    request.url = address;
    request.headers = {{"Content-Type", "application/json"}};
    request.body = ToJson(log);
    SendHttp(std::move(request));
}

}  // namespace game
