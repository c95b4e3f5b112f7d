/*
 * Tests settings that are stored with encrypted names and values, and the file beneath them.
 * Settings opens LocalSaveData's accessors to the tests, and KeyValueStore holds the raw entries,
 * so a test can look at or spoil what lies below. Changes reach the disk through Flush, and Finish
 * tells whether that worked; a second store on the same path plays the part of a restart.
 */
#include "core/LocalSaveData.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <filesystem>
#include <fstream>

#include "core/FileUtil.h"
#include "engine/base/Log.h"

using namespace game;

namespace {

// The using declarations make the inherited accessors callable from the tests. Prefix and secret
// can be chosen, so that several settings can share one store.
class Settings : public LocalSaveData {
public:
    explicit Settings(KeyValueStore& store, const char* prefix = "Global_", const char* secret = "0123456789abcdefgh")
        : LocalSaveData(store, secret), prefix(prefix) {}
    String Prefix() const override { return prefix; }
    using LocalSaveData::GetBool;
    using LocalSaveData::GetInt;
    using LocalSaveData::GetLong;
    using LocalSaveData::GetString;
    using LocalSaveData::RemoveKey;
    using LocalSaveData::SetBool;
    using LocalSaveData::SetInt;
    using LocalSaveData::SetLong;
    using LocalSaveData::SetString;

private:
    String prefix;
};

class StoredSettings : public testing::Test {
protected:
    void SetUp() override {
        // The process number keeps test processes that run at the same time out of each other's
        // folder.
        folder = std::filesystem::path(testing::TempDir()) / ("settings" + std::to_string(getpid()));
        std::filesystem::create_directories(folder);
        path = folder / "settings";
    }
    void TearDown() override { std::filesystem::remove_all(folder); }
    std::filesystem::path folder;
    std::string path;
};

}  // namespace

// Name and value are compared in their stored form. A change to the prefix, the secret's use or
// the cipher would make existing settings unreadable, and this is where it shows.
TEST_F(StoredSettings, KeepTheFormThatOtherVersionsRead) {
    KeyValueStore store(path);
    Settings settings(store);
    settings.SetBool("GameOption", true);
    EXPECT_EQ(store.GetString("2mHUgt+NgN8qGBJpfDG4bg=="), "SACahBevgKI=");
    // An empty text is still an entry with encrypted content, not a missing one.
    settings.SetString("GameOption", "");
    EXPECT_EQ(store.GetString("2mHUgt+NgN8qGBJpfDG4bg=="), "JWep9roPnDg=");
}

TEST_F(StoredSettings, ComeBackAfterARestart) {
    {
        KeyValueStore store(path);
        Settings settings(store);
        settings.SetInt("int", INT32_MIN);
        settings.SetLong("long", INT64_MAX);
        settings.SetBool("bool", true);
        settings.SetString("string", "Löwe\n\t\\");
        settings.SetInt("gone", 3);
        settings.RemoveKey("gone");
        // The same name under another prefix is another entry: 5 here must not replace INT32_MIN
        // above.
        Settings(store, "Team_1_").SetInt("int", 5);
        // Tabs, newlines and backslashes must survive in names and values. The value begins with
        // two backslashes and a t; undoing escapes in the wrong order could turn the second
        // backslash and the t into a tab.
        store.SetString("a name\twith\\n everything\n", "\\\\t\n\n");
        store.Flush();
    }
    KeyValueStore store(path);
    Settings settings(store);
    EXPECT_EQ(settings.GetInt("int", 0), INT32_MIN);
    EXPECT_EQ(settings.GetLong("long", 0), INT64_MAX);
    EXPECT_TRUE(settings.GetBool("bool", false));
    EXPECT_EQ(settings.GetString("string"), "Löwe\n\t\\");
    EXPECT_EQ(settings.GetInt("gone", 7), 7);
    EXPECT_EQ(Settings(store, "Team_1_").GetInt("int", 0), 5);
    EXPECT_EQ(store.GetString("a name\twith\\n everything\n"), "\\\\t\n\n");

    struct stat facts{};
    ASSERT_EQ(stat(path.c_str(), &facts), 0);
    // Only the owner may read or write the file.
    EXPECT_EQ(facts.st_mode & 0777, 0600u);
}

TEST_F(StoredSettings, ADefaultHoldsUntilTheKeyIsSetOrRemoved) {
    KeyValueStore store(path);
    Settings settings(store);
    EXPECT_EQ(settings.GetInt("key", 5), 5);
    // The first default asked for is remembered, so a later call with 7 still gets 5 until the key
    // is set or removed.
    EXPECT_EQ(settings.GetInt("key", 7), 5);
    settings.SetInt("key", 9);
    EXPECT_EQ(settings.GetString("key"), "9");
    settings.RemoveKey("key");
    EXPECT_EQ(settings.GetInt("key", 7), 7);
    settings.SetString("text", "abc");
    // A text that isn't a number reads as 0 and not as the default, because the key does exist.
    EXPECT_EQ(settings.GetInt("text", 7), 0);
}

TEST_F(StoredSettings, ADamagedEntryReadsAsAbsentAndTheOthersStay) {
    {
        KeyValueStore store(path);
        Settings settings(store);
        settings.SetString("GameOption", "{}");
        settings.SetInt("other", 4);
        // Puts a value that was never encrypted under the stored name of GameOption, beneath the
        // settings' own layer.
        store.SetString("2mHUgt+NgN8qGBJpfDG4bg==", "1");
        store.Flush();
    }
    LogCapture log;
    KeyValueStore store(path);
    Settings settings(store);
    EXPECT_EQ(settings.GetString("GameOption"), "");
    EXPECT_TRUE(log.Has("GameOption"));
    EXPECT_EQ(settings.GetInt("other", 0), 4);
    // With another secret the entry can't be read, so the default comes back.
    EXPECT_EQ(Settings(store, "Global_", "another secret").GetInt("other", 8), 8);
    settings.SetString("GameOption", "{1}");
    EXPECT_EQ(Settings(store).GetString("GameOption"), "{1}");
}

TEST_F(StoredSettings, OneDamagedCopyCostsNoMoreThanTheLastChange) {
    // Overwrites the fourth byte in place, so the file keeps its length and only its content is
    // wrong.
    const auto damage = [](const std::string& file) {
        std::fstream bytes(file, std::ios::in | std::ios::out);
        bytes.seekp(3);
        bytes << 'X';
    };
    {
        KeyValueStore store(path);
        // Each state is finished before the next one begins. The copies take turns: "one" goes to
        // the first, "two" to the second and "three" to the first again.
        for (const char* value : {"one", "two", "three"}) {
            store.SetString("name", value);
            store.Flush();
            EXPECT_TRUE(store.Finish());
        }
    }
    const LogCapture log;
    EXPECT_EQ(KeyValueStore(path).GetString("name"), "three");
    damage(path);  // the first copy has the first and the third state
    EXPECT_EQ(KeyValueStore(path).GetString("name"), "two");
    // One readable copy is enough for the settings not to count as lost.
    EXPECT_FALSE(KeyValueStore(path).IsLost());
    damage(path + ".2");
    EXPECT_TRUE(KeyValueStore(path).IsLost());
    std::filesystem::remove(path + ".2");  // or there never was one: settings were saved once
    EXPECT_TRUE(KeyValueStore(path).IsLost());
    std::filesystem::remove(path);
    // With no file at all there is nothing to lose: that is how a first start looks.
    EXPECT_FALSE(KeyValueStore(path).IsLost());
}

TEST_F(StoredSettings, AFileThatCantBeReadOrWrittenIsNotLost) {
    std::filesystem::create_directories(path);  // a folder in its place: neither read nor replaced
    LogCapture log;
    KeyValueStore store(path);
    Settings settings(store);
    settings.SetInt("key", 1);
    // The value holds in memory although it can't be saved.
    EXPECT_EQ(settings.GetInt("key", 0), 1);
    EXPECT_FALSE(store.Finish());
    EXPECT_TRUE(log.Has(path));

    KeyValueStore nowhere(folder / "missing" / "settings");
    nowhere.SetString("a", "b");
    nowhere.Flush();
    EXPECT_FALSE(nowhere.Finish());
    std::filesystem::create_directories(folder / "missing");
    // Nothing was set in between, so the change that couldn't be written must still be waiting for
    // this second attempt.
    nowhere.Flush();
    EXPECT_TRUE(nowhere.Finish());
}
