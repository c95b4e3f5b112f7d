/*
 * Posts an empty body to the /test address of a host until some pair of host and transport answers
 * with 200, then hands that pair to the callback. Check starts the StartCheck routine, which runs
 * one Probe at a time. They share a Run: Probe writes what it found there, and the loop and the
 * final handler read it. Failed probes and the success are each reported to LogHost if it is set.
 */
#include "server/GameClientEnvChecker.h"

#include "content/CdnConfigManager.h"
#include "content/CdnSetting.h"
#include "core/RandomGenerator.h"
#include "engine/app/Application.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"
#include "server/OperatorLog.h"
#include "server/PlayerVoice.h"
#include "server/ServerSettings.h"
#include "text/Localizer.h"

namespace game {
namespace {

struct ConnectTestLog {
    String udid;
    int32_t channel = 0;
    String regionId, version, deviceModel, os;
    bool done = false;
    String module, url, error;
    int32_t statusCode = 0;
    static const RecordType Type;
};

}  // namespace

RECORD(ConnectTestLog, udid, channel, regionId, version, deviceModel, os, done, module, url, error, statusCode)

struct GameClientEnvChecker::Run {
    HostConfig first;
    List<HostConfig> others;
    float connectTimeout, timeout;
    bool found = false;
    HostConfig host;
    GameClientHttpModuleType module = GameClientHttpModuleType::Plugin;
};

String GameClientEnvChecker::BuildUrl(const String& host, int32_t port) {
    return Format("{0}://{1}:{2}/test", ServerSettings::Instance().scheme, host, port);
}

void GameClientEnvChecker::Check(const HostConfig& defaultHostConfig, List<HostConfig> emergencyHostConfigs, float connectTimeout,
                                 float timeout, Callback callback) {
    // The values fill Run in the order of its fields, so a field added in the middle shifts them.
    // `module` isn't given and stays Plugin, which the callback gets along with null when no host
    // answered.
    const auto run = std::make_shared<Run>(Run{defaultHostConfig, std::move(emergencyHostConfigs), connectTimeout, timeout, false, {}});
    const int32_t block = PlayerVoice::Current().Block(Localizer::LT("code.gameclientenvchecker.1"));
    // The handler holds `run`, so the pointer given to the callback is good during that call; a
    // callback that needs the host later must copy it. The block is released first, so whatever
    // the callback shows or blocks comes after it. The exception isn't looked at: `found` alone
    // decides the outcome.
    StartAndReport(StartCheck(run), [run, block, callback](const Exception&) {
        PlayerVoice::Current().Release(block);
        if (run->found) RecordConnectTestLog(true, run->module, run->host.host, run->host.port, Empty, 200);
        callback(run->found ? &run->host : nullptr, run->module);
    });
}

Routine GameClientEnvChecker::StartCheck(Ptr<Run> run) {
    using Module = GameClientHttpModuleType;
    List<HostConfig> hosts = {run->first};
    // One of the others is drawn by cutting the product down to an index: with three of them, a
    // draw of 0.5 gives 1.5 and so index 1. The index stays inside the list only while the draw is
    // below 1.
    if (!run->others.empty()) hosts.push_back(run->others[size_t(Well512Generator().NextDouble() * double(run->others.size()))]);
    // With two hosts this makes up to four probes, one after another: the default through Plugin,
    // then WebRequest, then the drawn host in the same way. Their waiting times add up while the
    // player is blocked.
    for (const HostConfig& host : hosts)
        for (const Module module : {Module::Plugin, Module::WebRequest}) {
            co_await Probe(run, host, module);
            if (run->found) co_return;
        }
    // Each failed probe has left its own record by now; this one sums them up, and is left out
    // when the default was the only host.
    if (hosts.size() > 1) RecordConnectTestLog(false, Module::Plugin, Empty, 0, "FailAll", 0);
}

Routine GameClientEnvChecker::Probe(Ptr<Run> run, HostConfig host, GameClientHttpModuleType module) {
    // The transfer keeps to these times itself; it always ends.
    const auto transfer =
        std::make_shared<GameClientHttp>(module, BuildUrl(host.host, host.port), "", run->connectTimeout, run->timeout, 64 << 10);
    co_await Until([transfer] { return transfer->IsDone(); });
    const String error = transfer->Error();
    // The status is tested besides the error because Plugin takes all of 200 to 299 for good: a
    // 204 passes its status test in Error, yet doesn't count as reachable here.
    if (!error.empty() || transfer->StatusCode() != 200) {
        // `done` means that this one probe came to its end, even if badly; only the FailAll record
        // carries false.
        RecordConnectTestLog(true, module, host.host, host.port, error, transfer->StatusCode());
        co_return;
    }
    run->found = true;
    run->host = host;
    run->module = module;
}

void GameClientEnvChecker::RecordConnectTestLog(bool done, GameClientHttpModuleType module, const String& host, int32_t port,
                                                const String& error, int32_t statusCode) {
    if (LogHost.empty()) return;
    // Without downloaded content there is no region to name; TellOperator writes "none" for null.
    const CdnRegionConfig* region = CdnSetting::UseCdn() ? CdnConfigManager::Instance().SelectedRegionConfig() : nullptr;
    ConnectTestLog log;
    log.done = done;
    log.module = module == GameClientHttpModuleType::Plugin ? "Plugin" : "WebRequest";
    log.url = Format("{0}:{1}", host, port);
    log.error = error.empty() ? String(Empty) : error;
    log.statusCode = statusCode;
    TellOperator(LogHost + "/RecordConnectTest", region, std::move(log));
}

}  // namespace game
