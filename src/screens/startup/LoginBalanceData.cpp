/*
 * Loads the stored balance data, asks the game server for a newer archive, and installs and loads
 * that one if it comes. Reading and installing run beside the routines, which wait by polling an
 * atomic flag and touch a request's other fields after it is set. GetBalanceData strings the two
 * public routines together and takes their results through Reply objects, so that a failed first
 * load still leads to a request to the server.
 */
#include "screens/startup/LoginBalanceData.h"

#include "core/Reply.h"
#include "data/BalanceDataLoader.h"
#include "data/BalanceDataUpdateHelper.h"
#include "data/BalanceManager.h"
#include "data/CommonRecords.h"
#include "engine/base/Background.h"
#include "engine/base/Guard.h"
#include "engine/object/Component.h"
#include "engine/object/World.h"
#include "screens/startup/LoginViewUtil.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "ui/ProgressBlock.h"

namespace game {
namespace {

/// The stored files, read on a thread of their own.
struct ReadRequest {
    std::atomic<bool> isDone = false;
    bool result = false;
    RawBalanceData files;
    String wrong;
};
Ptr<ReadRequest> ReadStoredFiles() {
    const auto request = std::make_shared<ReadRequest>();
    // The request is captured as a shared pointer, so the thread can still write to it when the
    // waiting routine has ended with its owner.
    InBackground([request] {
        Guarded("stored data", [&] { request->result = BalanceDataUpdateHelper::LoadStoredFiles(request->files, request->wrong); });
        request->isDone.store(true, std::memory_order_release);
    });
    return request;
}

template <class Request>
RoutineWait Finished(const Ptr<Request>& request) {
    // The acquire pairs with the release store in ReadStoredFiles: whoever sees true also sees the
    // files and the error text written before it.
    return Until([request] { return request->isDone.load(std::memory_order_acquire); });
}

/// Rows that are there already stay: what stands on the screen refers to them, be it this client's or another one's.
bool Register(const Dict<String, Ptr<void>>& dataSet, String& wrong) {
    const Ptr<void>* found = dataSet.Find(BalanceVersion::Type.name);
    const auto* version = found ? static_cast<const BalanceVersion*>(found->get()) : nullptr;
    // Both have to match: the same version with another date is registered again.
    if (version && version->version == BalanceManager::Version() && version->date == BalanceManager::ModifiedDate()) return true;
    return BalanceManager::RegisterBalanceDatas(dataSet, wrong);
}

LoadServerBalanceDataResult Fail(const String& errorMsg) { return {false, errorMsg, nullptr, {}}; }

}  // namespace

void LoginBalanceData::RequestGetBalanceData(Component& owner, Callback callback) {
    owner.GetWorld().Start(owner, GetBalanceData(std::move(callback)));
}

Routine LoginBalanceData::GetBalanceData(Callback callback) {
    const Reply<LoadServerBalanceDataResult> stored;
    co_await LoadServerBalanceData(stored);
    const LoadServerBalanceDataResult local = co_await stored;

    const Reply<std::shared_ptr<RawBytes>> answered;
    const Func<void(std::shared_ptr<RawBytes>)> answer = answered;
    AskServer<GameRequest::GetBalanceData>({!local.success}, answer, LoginViewUtil::Refused);
    const std::shared_ptr<RawBytes> archive = co_await answered;
    // The local result goes out as it is, so a failed load without an archive reaches the callback
    // as a failure.
    if (!archive || archive->empty()) {  // nothing newer
        callback(local);
        co_return;
    }
    const Reply<LoadServerBalanceDataResult> installed;
    co_await UpdateBalanceData(List<uint8_t>(archive->begin(), archive->end()), installed);
    const LoadServerBalanceDataResult update = co_await installed;
    // A failed installation is reported even if the first load succeeded; otherwise the second
    // load's result is the answer.
    if (update.success) co_await LoadServerBalanceData(callback);
    else callback(update);
}

Routine LoginBalanceData::LoadServerBalanceData(Callback callback) {
    LoadServerBalanceDataResult result;
    {
        // The inner scope ends the block before the callback runs, so nothing that the callback
        // shows has to stand under it.
        const ProgressBlock block(Localizer::LT("code.loginview.8"));
        const Ptr<ReadRequest> read = ReadStoredFiles();
        co_await Finished(read);
        if (read->result) {
            const Ptr<BalanceDataLoader::LoadRequest> load = BalanceDataLoader::LoadMulti(std::move(read->files));
            co_await Finished(load);
            String wrong;
            if (load->IsError()) result = Fail(load->errorFileName);
            else if (!Register(load->outDataSet, wrong)) result = Fail(wrong);
            else result = {true, Empty, load->outDataSet.ValueOf(BalanceDataLoader::AdventureCoreData), {}};
        } else {
            result = Fail(read->wrong);
        }
    }
    callback(result);
}

Routine LoginBalanceData::UpdateBalanceData(List<uint8_t> archive, Callback callback) {
    LoadServerBalanceDataResult result;
    {
        const ProgressBlock block(Localizer::LT("code.loginview.7"));
        const Ptr<BalanceDataUpdateHelper::UpdateRequest> update = BalanceDataUpdateHelper::UpdateBalanceData(std::move(archive));
        co_await Finished(update);
        result = {update->result, update->result ? Empty : String("UpdateError"), nullptr, Exception::Of(update->failure)};
    }
    callback(result);
}

}  // namespace game
