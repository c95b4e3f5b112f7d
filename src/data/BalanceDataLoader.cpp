/*
 * Turns raw balance files into records, one at a time or with several workers sharing one job.
 * Workers draw names from a common counter, decode without the lock and store results under it.
 * The last worker to finish publishes the request.
 */
#include "data/BalanceDataLoader.h"

#include <algorithm>
#include <mutex>
#include <system_error>
#include <thread>

#include "data/BalanceDataSerializer.h"
#include "engine/base/Background.h"
#include "engine/base/Log.h"
#include "engine/base/Sort.h"
#include "engine/record/Type.h"

namespace game {

Ptr<void> BalanceDataLoader::Load(const String& fileName, const List<uint8_t>& bytes) {
    try {
        // This file carries no record type to compare with its name, so it goes round the
        // serializer.
        if (fileName == AdventureCoreData) return adventureReader ? adventureReader(bytes) : std::make_shared<List<uint8_t>>(bytes);
        const RecordType* type = nullptr;
        const Ptr<void> record = BalanceDataSerializer::Read(bytes, &type);
        // Read sets `type` whenever it returns a record, so the name is there to compare.
        if (!record || fileName == type->name) return record;
        LogError("the file " + fileName + " holds " + type->name);
    } catch (const std::exception& error) {
        LogError(fileName + ": " + error.what());
    }
    return nullptr;
}

Ptr<BalanceDataLoader::LoadRequest> BalanceDataLoader::LoadMulti(RawBalanceData source, int workers) {
    struct Job {
        RawBalanceData source;
        List<String> names;
        std::atomic<size_t> next = 0;
        std::atomic<int> running = 0;
        std::mutex mutex;
        Ptr<LoadRequest> request = std::make_shared<LoadRequest>();
    };
    const auto job = std::make_shared<Job>();
    job->source = std::move(source);
    for (const auto& [name, bytes] : job->source) job->names.push_back(name);
    // Starting the largest first keeps a big file from being left to one worker at the end.
    Sort(job->names, [&](const String& a, const String& b) { return job->source.Find(a)->size() > job->source.Find(b)->size(); });
    if (workers <= 0) workers = std::clamp(int(std::thread::hardware_concurrency()), 1, 16);
    // An empty set still gets one worker, as otherwise nobody would set isDone.
    workers = std::clamp(workers, 1, std::max(1, int(job->names.size())));

    const auto work = [job] {
        for (size_t i; (i = job->next++) < job->names.size();) {
            const String& name = job->names[i];
            Ptr<void> record = Load(name, *job->source.Find(name));
            const std::lock_guard lock(job->mutex);
            if (record) {
                job->request->outDataSet.Add(name, std::move(record));
            } else {
                job->request->errorFileName = name;
                job->next = job->names.size();  // nothing further is begun
            }
        }
        // The last one to leave hands over, whatever the others met.
        if (--job->running != 0) return;
        job->request->isDone.store(true, std::memory_order_release);
        job->request->isDone.notify_all();
    };
    // Must be set in full before the first start, or an early finisher could reach 0 while others
    // are still to come.
    job->running = workers;
    for (int i = 0; i < workers; ++i) {
        try {
            InBackground(work);
        } catch (const std::system_error&) {  // no more threads to be had: this one does the rest
            // The call also brings `running` down, without which the request would never be done.
            work();
        }
    }
    return job->request;
}

}  // namespace game
