#include "content/CdnExceptionLogger.h"

#include "content/CdnConfigManager.h"
#include "core/DeviceInfo.h"
#include "engine/net/Http.h"
#include "engine/record/Record.h"
#include "engine/record/RecordJson.h"
#include "server/ClientInfo.h"
#include "server/ServerSettings.h"

namespace game {
namespace {

struct ExceptionLog {
    String udid;
    int32_t channel = 0;
    String regionId, version, deviceModel, os, step, type, msg, stack;
    static const RecordType Type;
};

}  // namespace

RECORD(ExceptionLog, udid, channel, regionId, version, deviceModel, os, step, type, msg, stack)

void CdnExceptionLogger::RecordException(const String& step, const Exception& exception) {
    if (Host.empty()) return;
    const CdnRegionConfig* region = CdnConfigManager::Instance().SelectedRegionConfig();
    ExceptionLog log;
    log.udid = DeviceInfo::UniqueIdentifier();
    log.channel = ServerSettings::Instance().channel;
    log.regionId = region ? region->region_id : String("none");
    log.version = GameRequestAppInfo::Info()->appVersion;
    log.deviceModel = GameRequestSysInfo::Info()->deviceModel;
    log.os = GameRequestSysInfo::Info()->os;
    log.step = step;
    log.type = exception.TypeName();
    log.msg = exception.Message();

    HttpRequest request;
    request.method = HttpRequest::Method::Post;
    request.url = Host + "/RecordException";
    request.headers = {{"Content-Type", "application/json"}};
    request.body = ToJson(log);
    SendHttp(std::move(request));
}

}  // namespace game
