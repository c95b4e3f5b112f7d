/*
 * Checks the way of game data from a zip archive to the tables the game reads. The fixture builds
 * a complete archive in memory, hands it to the updater, which stores its files in a folder, then
 * reads that folder back and registers the result with BalanceManager. The folder and the
 * manager's tables are shared state, so the fixture clears both around a test. Most tests install
 * a good archive first, then disturb the archive or the stored files and look at what Load reports
 * and which version is in force. The last test needs no fixture and covers the header in front of
 * a file.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "account/adventure/AdventureCoreData.h"
#include "data/ArenaRecords.h"
#include "data/BalanceDataLoader.h"
#include "data/BalanceDataSerializer.h"
#include "data/BalanceDataUpdateHelper.h"
#include "data/CommonRecords.h"
#include "data/FeatureRecords.h"
#include "data/ForgeRecords.h"
#include "data/GotchaRecords.h"
#include "data/ItemRecords.h"
#include "data/SkillRecords.h"
#include "engine/base/Log.h"
#include "engine/base/Zip.h"
#include "engine/record/Type.h"

namespace game {
namespace {

// Install has to succeed before Load can, since Load reads only what was stored in the folder.
class BalanceDataTest : public testing::Test {
protected:
    // A run that was killed may have left a folder behind under the same process id, so it is
    // removed before the helper is pointed there.
    BalanceDataTest() {
        std::filesystem::remove_all(folder.c_str());
        BalanceDataUpdateHelper::SetFolder(folder);
    }
    // The manager and the folder setting are static and outlive the test, so both are put back
    // before the files go.
    ~BalanceDataTest() override {
        BalanceManager::Reset();
        BalanceDataUpdateHelper::SetFolder(nullptr);
        std::filesystem::remove_all(folder.c_str());
    }

    // Builds one compiled entry for each name the manager lists, each from a freshly created
    // record, so that the set is complete though its tables hold defaults. Tests alter entries by
    // position, which makes the order matter.
    static std::vector<ZipEntry> Archive(int version) {
        std::vector<ZipEntry> entries;
        for (const String& name : BalanceManager::GetFileNames()) {
            const RecordType& type = *RecordType::Find(name);
            const Ptr<void> record = type.create();
            // The version lives in a record of its own. Giving each archive another number lets a
            // test tell which one is loaded.
            if (&type == &BalanceVersion::Type) static_cast<BalanceVersion*>(record.get())->version = version;
            entries.push_back({name + ".compiled.bytes", BalanceDataSerializer::WriteCompiled(type, record.get())});
        }
        // The story data isn't a record container and has its own writer. It goes in last, and the
        // case that drops the story relies on that with pop_back.
        entries.push_back({"AdventureCoreData.bytes", AdventureTool::FileHandler::Save({})});
        return entries;
    }
    // Waits for the request by spinning. The acquire load of isDone comes before the read of
    // result, so that what was written before the flag was set is visible here.
    static bool Install(std::span<const uint8_t> zip) {
        const auto request = BalanceDataUpdateHelper::UpdateBalanceData({zip.begin(), zip.end()});
        while (!request->isDone.load(std::memory_order_acquire)) std::this_thread::yield();
        return request->result;
    }
    /// The name of what is wrong, or "".
    static String Load() {
        RawBalanceData files;
        String wrong = Empty;
        // A failure here ends the load early with the name that LoadStoredFiles put into wrong;
        // nothing is parsed or registered then.
        if (!BalanceDataUpdateHelper::LoadStoredFiles(files, wrong)) return wrong;
        const auto request = BalanceDataLoader::LoadMulti(files);
        while (!request->isDone.load(std::memory_order_acquire)) std::this_thread::yield();
        if (request->IsError()) return request->errorFileName;
        // The returned bool can be dropped because wrong stays empty unless registering names a
        // container.
        BalanceManager::RegisterBalanceDatas(request->outDataSet, wrong);
        return wrong;
    }
    // The process id keeps test processes that run side by side out of each other's folders.
    const String folder = (std::filesystem::temp_directory_path() / ("balance-data-" + std::to_string(getpid()))).string();
};

}  // namespace

TEST_F(BalanceDataTest, ArchiveIsInstalledLoadedAndReplaced) {
    // With nothing installed the load stops at a missing container and names it, and the version
    // reads -1 because no set is registered.
    EXPECT_EQ(Load(), "FeatureBalanceData");
    EXPECT_EQ(BalanceManager::Version(), -1);
    ASSERT_TRUE(Install(WriteZip(Archive(7))));
    EXPECT_EQ(Load(), "");
    EXPECT_EQ(BalanceManager::Version(), 7);
    const auto* items = BalanceManager::GetItemBalanceData();
    ASSERT_TRUE(items);
    ASSERT_TRUE(Install(WriteZip(Archive(8))));
    EXPECT_EQ(Load(), "");
    EXPECT_EQ(BalanceManager::Version(), 8);
    // The tables are replaced as whole objects, so a pointer taken before a reload doesn't lead to
    // the new data. Here the old one is compared, not followed.
    EXPECT_NE(BalanceManager::GetItemBalanceData(), items);
}

TEST_F(BalanceDataTest, FileWorkThatFailedMidwayIsRepeated) {
    ASSERT_TRUE(Install(WriteZip(Archive(7))));
    // The hook receives the file work of an install and decides when and how often it runs. This
    // one first stages an interrupted install, then runs the work twice, which must end as if it
    // had run once.
    BalanceDataUpdateHelper::fileWork = [this](const Func<void()>& work) {
        // The old set was put aside already when something went wrong.
        std::filesystem::rename(folder.c_str(), (folder + ".old").c_str());
        // Load has to bring the set back from the ".old" folder. The rename after it depends on
        // that, as it throws when its source folder doesn't exist.
        EXPECT_EQ(Load(), "");
        std::filesystem::rename(folder.c_str(), (folder + ".old").c_str());
        work();
        work();
    };
    EXPECT_TRUE(Install(WriteZip(Archive(8))));
    // The hook is static and its lambda holds this fixture, so it must be gone before the fixture
    // is.
    BalanceDataUpdateHelper::fileWork = nullptr;
    EXPECT_EQ(Load(), "");
    EXPECT_EQ(BalanceManager::Version(), 8);
}

TEST_F(BalanceDataTest, NoBadArchiveCostsTheDataThatWorked) {
    const LogCapture log;
    ASSERT_TRUE(Install(WriteZip(Archive(7))));
    std::vector<uint8_t> cut = WriteZip(Archive(8));
    cut.resize(cut.size() / 2);
    EXPECT_FALSE(Install(cut));
    // The entry's path climbs out of the folder. The whole archive must be refused, and no file
    // may appear beside the folder.
    auto hostile = Archive(8);
    hostile.push_back({"../escaped.bytes", {1}});
    EXPECT_FALSE(Install(WriteZip(hostile)));
    EXPECT_FALSE(std::filesystem::exists(std::filesystem::path(folder.c_str()).parent_path() / "escaped.bytes"));
    // A server's error page can arrive in place of the archive; bytes that are no zip must fail
    // like a damaged one.
    const std::string_view words = "<html>Bad gateway</html>";
    EXPECT_FALSE(Install({reinterpret_cast<const uint8_t*>(words.data()), words.size()}));

    // Each case damages one thing in an otherwise good version 8, so a refusal can be put down to
    // that damage. The lambdas capture nothing, which lets them convert to plain function
    // pointers.
    const struct {
        const char* what;
        void (*spoil)(std::vector<ZipEntry>& entries);
    } cases[] = {{"a container is missing", [](auto& entries) { entries.erase(entries.begin() + 5); }},
                 {"the story is missing", [](auto& entries) { entries.pop_back(); }},
                 {"a container ends early", [](auto& entries) { entries[4].bytes.resize(entries[4].bytes.size() - 3); }},
                 {"a file holds another container", [](auto& entries) { entries[2].bytes = entries[3].bytes; }},
                 {"two rows have one key",
                  [](auto& entries) {
        ItemBalanceData items;
        // Two default rows have equal keys, which is enough for a clash.
        for (int i = 0; i < 2; ++i) items.itemUpgradeDatas.push_back(std::make_shared<ItemUpgradeData>());
        for (ZipEntry& entry : entries)
            if (entry.name.starts_with("ItemBalanceData"))
                entry.bytes = BalanceDataSerializer::WriteCompiled(ItemBalanceData::Type, &items);
    }},
                 {"two draws have one number",
                  [](auto& entries) {
        GotchaBalanceData draws;
        for (int i = 0; i < 2; ++i) draws.gotchas.push_back(std::make_shared<GotchaData>());
        for (ZipEntry& entry : entries)
            if (entry.name.starts_with("GotchaBalanceData"))
                entry.bytes = BalanceDataSerializer::WriteCompiled(GotchaBalanceData::Type, &draws);
    }},
                 {"a row is absent", [](auto& entries) {
        ItemBalanceData items;
        // The null is written into the list as a row without a record, which the install must
        // refuse too.
        items.itemUpgradeDatas.push_back(nullptr);
        for (ZipEntry& entry : entries)
            if (entry.name.starts_with("ItemBalanceData"))
                entry.bytes = BalanceDataSerializer::WriteCompiled(ItemBalanceData::Type, &items);
    }}};
    for (const auto& c : cases) {
        auto entries = Archive(8);
        c.spoil(entries);
        EXPECT_FALSE(Install(WriteZip(entries))) << c.what;
    }
    // After all those refusals the stored files still load, and they are still version 7.
    EXPECT_EQ(Load(), "");
    EXPECT_EQ(BalanceManager::Version(), 7);
}

TEST_F(BalanceDataTest, WhatFightsAndPagesNeedIsThereThoughFilesLeaveItOut) {
    SkillBalanceData skills;
    const auto skill = std::make_shared<SkillData>();
    // Null is written out explicitly, as a file may do, where a default record could bring its own
    // object.
    skill->passiveOpGroup = nullptr;
    skills.skillDataMap.Add(1001, skill);
    ArenaBalanceData arena;
    arena.raidCardCommon = nullptr;
    auto entries = Archive(1);
    for (ZipEntry& entry : entries) {
        if (entry.name.starts_with("Skill")) entry.bytes = BalanceDataSerializer::WriteCompiled(SkillBalanceData::Type, &skills);
        if (entry.name.starts_with("Arena")) entry.bytes = BalanceDataSerializer::WriteCompiled(ArenaBalanceData::Type, &arena);
    }
    ASSERT_TRUE(Install(WriteZip(entries)));
    ASSERT_EQ(Load(), "");
    EXPECT_TRUE((*SkillRows().skillDataMap.Find(1001))->passiveOpGroup);
    ASSERT_TRUE(ArenaRows().raidCardCommon);
    // The group that was put in has its own parts as well, so readers can follow both pointers
    // without a check.
    EXPECT_TRUE(ArenaRows().raidCardCommon->paidJoinCost);
}

TEST_F(BalanceDataTest, StoredFileThatHoldsAnotherContainerIsNamed) {
    const LogCapture log;
    ASSERT_TRUE(Install(WriteZip(Archive(1))));
    const String name = BalanceManager::GetFileNames()[2];
    // The copy is well formed in itself; what is wrong is that its contents don't belong to its
    // name. Load must answer with the name of the file, and no set may become ready.
    std::filesystem::copy_file((folder + "/FeatureBalanceData.bytes").c_str(), (folder + "/" + name + ".bytes").c_str(),
                               std::filesystem::copy_options::overwrite_existing);
    EXPECT_EQ(Load(), name);
    EXPECT_FALSE(BalanceManager::IsReady());
}

TEST_F(BalanceDataTest, AWrongByteInAFilesMiddleIsNoticed) {
    ASSERT_TRUE(Install(WriteZip(Archive(1))));
    const String name = BalanceManager::GetFileNames()[7];
    std::fstream file((folder + "/" + name + ".bytes").c_str(), std::ios::binary | std::ios::in | std::ios::out);
    // Counting from the end lands among the contents, behind the header at the front, whatever the
    // file's length, provided it has at least 40 bytes.
    file.seekg(-40, std::ios::end);
    const int byte = file.get();
    // Reading moved the position on by one. Seeking back aims at the same byte, and a file stream
    // also needs a seek between a read and a write.
    file.seekp(-40, std::ios::end);
    // Flipping the lowest bit changes the byte whatever its value was, where writing a fixed value
    // might not.
    file.put(char(byte ^ 1));
    file.close();
    EXPECT_EQ(Load(), name);
    // A damaged store doesn't block the next install, which replaces it.
    ASSERT_TRUE(Install(WriteZip(Archive(2))));
    EXPECT_EQ(Load(), "");
}

TEST(BalanceDataSerializer, FrontOfAFileInAllItsForms) {
    const struct {
        std::string text;
        int lib;  // -1: an error
        // The bytes left in the span after the call. A digit is taken without the star behind it,
        // so "***Lib:1*x" leaves the 2 bytes "*x", while a name is taken with its star and
        // "***Lib:Compiled*x" leaves 1.
        size_t body;
    } cases[] = {{"***Lib:", 0, 7},
                 {"***Lib:1*x", 1, 2},
                 {"***Lib:Compiled*x", 1, 1},
                 {"***Lib:Binary*", 0, 0},
                 {"***Lib:compiled*x", -1, 0},
                 {"***Lib:*x", -1, 0},
                 {"something else", 0, 14},
                 {"***Lib:" + std::string(129, 'a') + "*", -1, 0}};
    for (const auto& c : cases) {
        // The span is passed by reference and its front is moved past the header, so each case
        // needs a fresh one.
        std::span<const uint8_t> bytes(reinterpret_cast<const uint8_t*>(c.text.data()), c.text.size());
        if (c.lib < 0) {
            EXPECT_THROW(BalanceDataSerializer::GetCodingAndSkipHeader(bytes), std::runtime_error) << c.text;
        } else {
            EXPECT_EQ(int(BalanceDataSerializer::GetCodingAndSkipHeader(bytes)), c.lib) << c.text;
            EXPECT_EQ(bytes.size(), c.body) << c.text;
        }
    }
}

}  // namespace game
