/*
 * Packs a failed step, with the class and message of its exception, into a record and hands it to
 * TellOperator for the address in Host.
 */
#include "content/CdnExceptionLogger.h"

#include "content/CdnConfigManager.h"
#include "engine/record/Record.h"
#include "server/OperatorLog.h"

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
    ExceptionLog log;
    log.step = step;
    log.type = exception.TypeName();
    log.msg = exception.Message();
    // The region is null as long as none has been selected, for instance when fetching the
    // configuration itself failed.
    TellOperator(Host + "/RecordException", CdnConfigManager::Instance().SelectedRegionConfig(), std::move(log));
}

}  // namespace game
