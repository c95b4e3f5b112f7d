/*
 * Takes a zip archive of data files, tries the set out in memory, puts it on the device and reads
 * it back later. Install runs on a background thread: it picks the entries with known names, gives
 * each a coding header, has them all decoded and prepared, and only then lets Replace write and
 * swap folders. LoadStoredFiles goes the other way and checks the digest that Replace put at each
 * file's end. Both directions build their paths from the same folder, so SetFolder has to come
 * before either.
 */
#include "data/BalanceDataUpdateHelper.h"

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <system_error>

#include "core/AppPath.h"
#include "core/crypto/Cipher.h"
#include "data/BalanceDataLoader.h"
#include "data/BalanceDataSerializer.h"
#include "engine/base/Background.h"
#include "engine/base/Log.h"
#include "engine/base/Zip.h"

namespace game {
namespace fs = std::filesystem;
namespace {

// Empty means the default below the persistent folder. The background work reads it too, so it
// mustn't change while an update runs.
String folder;
// The first ends with the second, so it has to be tested first: "ItemBalanceData.compiled.bytes"
// would otherwise give the name "ItemBalanceData.compiled", which nobody knows.
constexpr std::string_view CompiledSuffix = ".compiled.bytes", Suffix = ".bytes";

// The story's file is added by hand, as it has no container in BalanceManager's table.
List<String> FileNames() {
    List<String> names = BalanceManager::GetFileNames();
    names.push_back(BalanceDataLoader::AdventureCoreData);
    return names;
}

/// Wrong bytes in a row's middle would read as other prices and other strength. False when the end of the file doesn't fit the rest.
bool TakeSum(List<uint8_t>& bytes) {
    // Of a file of 100 bytes the first 68 are hashed and compared with the last 32, which are then
    // cut off.
    constexpr size_t Size = sizeof(Digest32);
    if (bytes.size() < Size) return false;
    const Digest32 sum = Sha256({bytes.data(), bytes.size() - Size});
    if (!std::equal(sum.begin(), sum.end(), bytes.end() - ptrdiff_t(Size))) return false;
    bytes.resize(bytes.size() - Size);
    return true;
}

}  // namespace

void BalanceDataUpdateHelper::SetFolder(const String& path) { folder = path; }
String BalanceDataUpdateHelper::extractPath() { return folder.empty() ? String(AppPath::persistentDataPath() + "/Update") : folder; }

// Returns at once. The work holds its own share of the request, so the caller may drop his before
// the end.
Ptr<BalanceDataUpdateHelper::UpdateRequest> BalanceDataUpdateHelper::UpdateBalanceData(List<uint8_t> archive) {
    const auto request = std::make_shared<UpdateRequest>();
    InBackground([request, archive = std::move(archive)] {
        try {
            request->result = Install(archive);
        } catch (const std::exception& error) {
            LogError(std::string("the new data can't be installed: ") + error.what());
            request->failure = std::current_exception();
        }
        // Must come last: whoever reads true here with acquire may also read result and failure.
        // After an exception result is still false.
        request->isDone.store(true, std::memory_order_release);
    });
    return request;
}

bool BalanceDataUpdateHelper::Install(const List<uint8_t>& archive) {
    using Lib = BalanceDataSerializer::Lib;
    const List<String> names = FileNames();
    RawBalanceData files;
    for (const ZipEntry& entry : ReadZip(archive)) {
        std::string_view name = entry.name;
        const bool compiled = name.ends_with(CompiledSuffix);
        if (!compiled && !name.ends_with(Suffix)) continue;
        name.remove_suffix((compiled ? CompiledSuffix : Suffix).size());
        if (!names.Contains(name)) continue;  // nobody would read it
        // "X.bytes" and "X.compiled.bytes" share the key X, so the later entry in the archive
        // wins.
        files[String(name)] = BalanceDataSerializer::AddCodingHeaderToBytes(entry.bytes, compiled ? Lib::Compiled : Lib::Binary);
    }
    // A set that is refused gives false without an exception, and the disk hasn't been touched
    // yet.
    if (!IsFit(files)) return false;
    const auto replace = [&files] {
        try {
            Replace(files);
        } catch (...) {  // half a set is no use, and where the disk is full others need its room
            // A failing clean-up must not hide the first error, which is what gets thrown on.
            std::error_code ignored;
            fs::remove_all((extractPath() + ".new").c_str(), ignored);
            throw;
        }
    };
    // May run `replace` several times; that works because Replace begins by clearing what an
    // earlier try left.
    if (fileWork) fileWork(replace);
    else replace();
    return true;
}

void BalanceDataUpdateHelper::Replace(const RawBalanceData& files) {
    // Siblings of the target, such as "Update.new" and "Update.old", so that a swap is a mere
    // rename within one parent folder.
    const fs::path target = extractPath().c_str(), fresh = target.string() + ".new", old = target.string() + ".old";
    fs::remove_all(fresh);
    fs::create_directories(fresh);
    for (const auto& [name, bytes] : files) {
        std::ofstream out(fresh / (name + std::string(Suffix)).c_str(), std::ios::binary);
        out.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
        const Digest32 sum = Sha256(bytes);
        out.write(reinterpret_cast<const char*>(sum.data()), std::streamsize(sum.size()));
        // Failures to open or write stay in the stream's state, so one test after the flush covers
        // them all, before any folder is swapped.
        if (!out.flush()) throw std::system_error(errno, std::generic_category(), name + " can't be written");
    }
    if (fs::exists(target)) {  // else `old` is the one whole set that there is
        // A folder can't be renamed onto one that still has files.
        fs::remove_all(old);
        fs::rename(target, old);
    }
    // Until this succeeds there is no target, only `old`; LoadStoredFiles renames that back if the
    // program ends here.
    fs::rename(fresh, target);
    fs::remove_all(old);
}

bool BalanceDataUpdateHelper::IsFit(const RawBalanceData& files) {
    const Ptr<BalanceDataLoader::LoadRequest> load = BalanceDataLoader::LoadMulti(files);
    // Blocks until the loader is done, then reads its results.
    load->isDone.wait(false, std::memory_order_acquire);
    String wrong = load->errorFileName;
    // Prepare looks only at the containers in its table, so the story's data need a test of their
    // own.
    if (load->IsSuccess() && !load->outDataSet.Contains(BalanceDataLoader::AdventureCoreData)) wrong = BalanceDataLoader::AdventureCoreData;
    // A rehearsal on the freshly decoded set; the registered rows stay as they are.
    if (wrong.IsNull() && BalanceManager::Prepare(load->outDataSet, wrong)) return true;
    LogError("the new data aren't fit for use: " + wrong);
    return false;
}

List<uint8_t> BalanceDataUpdateHelper::LoadFile(const String& path) {
    std::ifstream in(path, std::ios::binary);
    if (!in) return nullptr;
    // Not null, so that a file without bytes differs from one that can't be opened.
    List<uint8_t> bytes = Empty;
    bytes.assign(std::istreambuf_iterator<char>(in), {});
    return in.bad() ? List<uint8_t>() : bytes;
}

bool BalanceDataUpdateHelper::LoadStoredFiles(RawBalanceData& files, String& wrong) {
    // The program may have ended between the two renames of an update.
    const fs::path target = extractPath().c_str(), old = target.string() + ".old";
    std::error_code ignored;
    // If the rename fails, the loop below finds no file and reports the first name as wrong.
    if (!fs::exists(target) && fs::exists(old)) fs::rename(old, target, ignored);

    for (const String& name : FileNames()) {
        List<uint8_t> bytes = LoadFile(extractPath() + "/" + name + std::string(Suffix));
        // The digest has to go first, as it covers the header too. On false, `files` already holds
        // the ones read before.
        if (!TakeSum(bytes) || !BalanceDataSerializer::IsStartingWithCodingHeader(bytes)) {
            wrong = name;
            return false;
        }
        files.Add(name, std::move(bytes));
    }
    return true;
}

}  // namespace game
